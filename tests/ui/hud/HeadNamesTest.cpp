/*
 * Puts actors on a stage and checks the names, bars and marks over their heads, either through the
 * module that hands them out or on items that a test makes itself. Most tests sit down, spawn
 * marked actors, send events or change an actor's data, let some frames pass and then read widgets
 * by the names of their nodes. Items from itemFor are unknown to the module, so the tests destroy
 * them themselves. The last three tests need no player: they try the depth order, a buff tip and a
 * segmented bar on a bare TestStage.
 */
#include "combat/damage/state/ActorPABodyComponent.h"
#include "engine/ui/UiTools.h"
#include "engine/ui/widgets/UiPanel.h"
#include "engine/ui/widgets/UiSprite.h"
#include "lua/CacheLuaVariable.h"
#include "schema/wire/shared_cards.h"
#include "ui/hud/AbsoluteHpBar.h"
#include "ui/hud/HeadBuffTipText.h"
#include "ui/hud/HeadNameDepthMgr.h"
#include "ui/hud/HudStage.h"
#include "ui/hud/items/EnemyEliteHeadNameItems.h"
#include "ui/hud/items/FriendEliteHeadNameItems.h"
#include "ui/hud/items/MainCityHeadNameItems.h"
#include "ui/hud/items/PlainHeadNameItems.h"

namespace brelm {
namespace {

using testing::ElementsAre;

struct HeadNames : testing::Test, HudStage {
  /// An item that the module knows nothing of, over that actor.
  template <class Item>
  static Ptr<HeadNameItemBase> itemFor(SceneActor* actor) {
    const auto item = make<Item>();
    item->OnCreate(NewHeadItemType::None, hud().m_nameEliteRoot());
    item->Init(*actor);
    item->ShowName(true);
    item->ShowHP(true);
    return item;
  }
};

TEST_F(HeadNames, EachStandsOverItsActorAndShowsHisState) {
  sitDown();
  SceneActor* boss = spawnMarked(kBoss, {2, 0, 4});
  SceneActor* soldier = spawnMarked(kSoldier, {-2, 0, 3});
  SceneActor* guard = spawnMarked(205, {-1, 0, 1});
  // The hero himself gets no item from the module here, while each monster does.
  EXPECT_FALSE(itemOf(hero()));
  EXPECT_EQ(itemOf(soldier)->m_itemType, NewHeadItemType::NewEnemyNormalHeadNameItem);
  EXPECT_EQ(itemOf(guard)->m_itemType, NewHeadItemType::NewFriendNormalHeadNameItem);
  for (SceneActor* actor : {boss, soldier, guard}) {
    // Measured on the screen from a point 1.7 above the actor's position: the bar has to stand
    // above it by less than 160 and be off to the side by less than 25.
    const Vector3 way = camera().worldToScreen(nodeOver(actor, "HpRoot")->position()) -
                        camera().worldToScreen(actor->GetPosition() + Vector3::up * 1.7f);
    EXPECT_TRUE(std::abs(way.x) < 25 && way.y > 0 && way.y < 160) << actor->name << ": " << way.x << ", " << way.y;
  }
  EXPECT_EQ(widgetOver<UiLabel>(boss, "name")->text(), "Warlord");
  EXPECT_TRUE(nodeOver(boss, "markBoss")->object()->isActive());
  EXPECT_FALSE(nodeOver(boss, "markElite")->object()->isActive());

  // A quarter of the maximum, which the bar has to show as 0.25.
  boss->GetMonsterData()->SetCurrentHPVint(boss->GetMonsterData()->m_maxHP() / VInt(4));
  boss->PABodyComponent->StartCollapse(hero());
  // The second number of the pair, 7, is the text that the left icon shows afterwards.
  EventSys::AddEventNow(EEventType::UpdateCurTaskNum, boss, box(Vector2(1, 7)));
  run(0.3);
  EXPECT_NEAR(widgetOver<UiProgressBar>(boss, "progresshp")->value(), 0.25, 0.001);
  EXPECT_TRUE(nodeOver(boss, "CollapseIcon")->object()->isActive());
  EXPECT_FALSE(UiTools::isHidden(nodeOver(boss, "icon2")));
  EXPECT_THAT(textsIn(nodeOver(boss, "LeftIcon")), ElementsAre("7"));

  // Holds the item itself, since itemOf can no longer find it once its soldier is gone. The item
  // then has no actor, and the archer spawned next gets this very object again.
  const Ptr<HeadNameItemBase> bar = itemOf(soldier);
  GameActorMgrHelper::Instance()->Destroy(soldier->m_SerialID, true);
  frame();
  EXPECT_FALSE(bar->m_actor);
  EXPECT_EQ(itemOf(spawnMarked(kArcher, {0, 0, 5})), bar.get());
}

TEST_F(HeadNames, ASoldiersBarGrowsWithHisHealthAndThenDoubles) {
  sitDown();
  SceneActor* soldier = spawnMarked(kSoldier, {0, 0, 3});
  // One state of health and what the bar makes of it. Between the two sample limits the width
  // grows evenly: 550 is halfway from 100 to 1000, so it is halfway from 50 to 90, which is 70. A
  // maximum of 0 keeps the least width and gives empty bars.
  struct Case {
    int most, left, width;
    // The fill of the two layers. The values with a second layer fit a first layer of 1000 or half
    // the maximum, whichever is more: 1500 of 1500 fills 1000 and then 500 of 1000, while 2250 of
    // 3000 fills 1500 and then 750 of 1500.
    float lower, upper;
  };
  // The sample constants: 50 wide up to 100, 90 wide from 1000 on.
  for (const Case& one : {Case{100, 50, 50, 0.5f, 0},
                          {550, 550, 70, 1, 0},
                          {1000, 250, 90, 0.25f, 0},
                          {1500, 1500, 90, 1, 0.5f},
                          {3000, 1500, 90, 1, 0},
                          {3000, 2250, 90, 1, 0.5f},
                          {0, 0, 50, 0, 0}}) {
    SCOPED_TRACE(concat(one.left, " of ", one.most));
    // Only a bar of two layers follows a new maximum by itself.
    const bool follows = nodeOver(soldier, "progresshp2")->object()->activeSelf();
    // The flag above has to be read before this, because a new maximum can itself bring in or
    // remove the second layer.
    soldier->GetMonsterData()->SetMaxHP(one.most);
    soldier->GetMonsterData()->SetCurrentHP(one.left);
    if (!follows) itemOf(soldier)->Init(*soldier);
    names().UpdateActorHPItem(soldier);
    EXPECT_EQ(widgetOver<UiWidget>(soldier, "black_bg")->width(), one.width + 4);
    EXPECT_FLOAT_EQ(widgetOver<UiProgressBar>(soldier, "progresshp")->value(), one.lower);
    EXPECT_FLOAT_EQ(widgetOver<UiProgressBar>(soldier, "progresshp2")->value(), one.upper);
  }
}

TEST_F(HeadNames, HiddenPartsComeBackHoweverTheHidingsOverlap) {
  // Caps the soldiers' bars at two, which matters only at the end, when a third soldier comes.
  addRows("ResConstantList", "- {ID: 2181321, value: 2}");
  sitDown();
  SceneActor* boss = spawnMarked(kBoss, {2, 0, 4});
  // Gives "namebar" if both parts show, one of the two words if only that part does, and nothing
  // if both are hidden.
  const auto showing = [](SceneActor* actor) {
    return concat(itemOf(actor)->m_isShowingName ? "name" : "", itemOf(actor)->m_isShowingHP ? "bar" : "");
  };
  // False hides and true shows. The second soldier of the scene arrives between two hidings, so
  // one of the actors is hidden twice and the other is new to it; neither may show anything.
  EventSys::AddEventNow(EEventType::UI_Msg_HideAllHP, box(false));
  SceneActor* first = spawnMarked(kSoldier, {-2, 0, 3});
  EventSys::AddEventNow(EEventType::UI_Msg_HideAllHP, box(false));
  EXPECT_EQ(showing(boss) + showing(first), "");
  // The start of a dungeon's battle brings back the bars but leaves the names hidden.
  EventSys::AddEventNow(EEventType::EnterDungeonWaitBattle, box(1));
  EXPECT_EQ(showing(boss) + showing(first), "barbar");
  EventSys::AddEventNow(EEventType::UI_Msg_HideAllHP, box(true));
  EXPECT_EQ(showing(boss), "namebar");
  // Hides, resets the camera, which carries no value, and hides again. One showing must then be
  // enough: if the second hiding took the hidden state for the one to restore, the name and bar
  // would stay away.
  for (const EEventType next : {EEventType::UI_Msg_HideAllHP, EEventType::CameraReset, EEventType::UI_Msg_HideAllHP})
    EventSys::AddEventNow(next, next == EEventType::CameraReset ? nullptr : box(false));
  EventSys::AddEventNow(EEventType::UI_Msg_HideAllHP, box(true));
  EXPECT_EQ(showing(boss), "namebar") << "a card was switched between two hidings";

  // Only the address is compared: the third soldier must get the object that the first one had,
  // not a new one.
  const HeadNameItemBase* oldest = itemOf(first);
  spawnMarked(kSoldier, {-1, 0, 4});
  SceneActor* last = spawnMarked(kSoldier, {0, 0, 5});
  EXPECT_EQ(itemOf(last), oldest) << "beyond the cap";
  EXPECT_FALSE(itemOf(first));
  // With the newcomer gone a bar is free again, and it returns to the soldier who had lost his.
  GameActorMgrHelper::Instance()->Destroy(last->m_SerialID, true);
  EXPECT_TRUE(itemOf(first)) << "the crowd is smaller";
}

TEST_F(HeadNames, AFreeBarGoesToSomebodyWhoStands) {
  // With a cap of one, each soldier takes the bar from the one before him, so in the end only the
  // last has it and two are waiting.
  addRows("ResConstantList", "- {ID: 2181321, value: 1}");
  sitDown();
  SceneActor* slain = spawnMarked(kSoldier, {-2, 0, 3});
  SceneActor* standing = spawnMarked(kSoldier, {-1, 0, 4});
  SceneActor* last = spawnMarked(kSoldier, {0, 0, 5});
  // Only his health is set to 0 and he is not destroyed, so he remains on the stage as somebody
  // who could be given the bar.
  slain->GetCreatureData()->SetCurrentHP(0);
  // The freed bar has to pass over the first in line, who has no health left, and go to the
  // second.
  GameActorMgrHelper::Instance()->Destroy(last->m_SerialID, true);
  EXPECT_FALSE(itemOf(slain));
  EXPECT_TRUE(itemOf(standing));
}

TEST_F(HeadNames, StayAwayAsLongAsTheInterfaceDoesAndNoLongerThanTheirMap) {
  sitDown();
  // Counts the widgets that lie in the picture and less than 50 before the camera. It goes by
  // their place, so a widget that is merely moved away counts as hidden too.
  const auto seen = [] {
    return std::ranges::count_if(hud().m_nameRoot()->object()->componentsInChildren<UiWidget>(), [](const auto& one) {
      const Vector3 place = camera().worldToViewport(one->transform()->position());
      return place.z > 0 && place.z < 50 && std::abs(place.x - 0.5f) < 0.5f && std::abs(place.y - 0.5f) < 0.5f;
    });
  };
  const auto hide = [](bool isHidden) { EventSys::AddEventNow(EEventType::UI_Msg_HideOrShowPlayUI, box(isHidden)); };
  // Gives a boss a bar, a bubble and a tip at once. Each marked boss thus adds the same number of
  // widgets, which the sums below rely on.
  const auto mark = [&](const Vector3& place) {
    SceneActor* boss = spawnMarked(kBoss, place);
    EventSys::AddEventNow(EEventType::UI_Msg_AddOrUpdateBubbleMsg, boss, box("Ha!"));
    hud().AddOrUpdateHeadTip(boss, HeadTipEnum::CardStation);
    run(0.3);
  };
  mark({2, 0, 4});
  const auto before = seen();
  // If next to nothing were seen at first, the comparisons with this number would prove nothing.
  ASSERT_GT(before, 3);
  hide(true);
  run(0.2);
  EXPECT_EQ(seen(), 0);
  // What is added while the interface is hidden must stay out of sight as well, and come up
  // together with the rest.
  mark({-2, 0, 4});
  EXPECT_EQ(seen(), 0);
  hide(false);
  run(0.1);
  // Both bosses count now: the one marked before the hiding and the one marked during it.
  EXPECT_EQ(seen(), 2 * before);

  // The hiding is still on when the next map is entered. Seeing exactly one boss's widgets there
  // means two things: the hiding has ended, and nothing of the two earlier bosses is left.
  hide(true);
  enter();
  mark({2, 0, 4});
  EXPECT_EQ(seen(), before);
}

TEST_F(HeadNames, WhatAnActorCarriesDoesNotPassToAStrangerOnTheNextMap) {
  sitDown();
  const auto markOfTask = [](SceneActor* actor) { return !UiTools::isHidden(nodeOver(actor, "icon2")); };
  SceneActor* boss = spawnMarked(kBoss, {2, 0, 4});
  // Kept because the next map hands out the same numbers again. Anything still stored under this
  // number would then appear on the stranger, and the assertion below makes sure that the test
  // really meets this case.
  const int64_t number = boss->m_SerialID;
  EventSys::AddEventNow(EEventType::UpdateCurTaskNum, boss, box(Vector2(1, 7)));
  hud().AddOrUpdateHeadTip(boss, HeadTipEnum::CardStation);
  run(0.1);
  // Shows that the mark does appear on the first boss; without this, its absence on the stranger
  // would mean nothing.
  ASSERT_TRUE(markOfTask(boss));
  enter();
  SceneActor* stranger = spawnMarked(kBoss, {2, 0, 4});
  ASSERT_EQ(stranger->m_SerialID, number);
  run(0.1);
  EXPECT_FALSE(markOfTask(stranger));
  EXPECT_EQ(hud().GetHeadActorTipEnum(number, HeadTipEnum::None), HeadTipEnum::None);
}

TEST_F(HeadNames, TheNearerOfTwoCoversTheOther) {
  sitDown();
  SceneActor* far = spawnMarked(kBoss, {0, 0, 6});
  SceneActor* alone = spawnMarked(kBoss, {-5, 0, 6});
  SceneActor* near = spawnMarked(kBoss, {0.5f, 0, 4});
  run(0.1);
  const auto depth = [](SceneActor* actor) {
    return itemOf(actor)->m_topUIViewTrans()->object()->component<UiPanel>()->depth;
  };
  // The two in line cover each other, so the nearer gets 100 and the farther 90. The one far to
  // the left overlaps nobody and keeps 0.
  EXPECT_THAT((List<int>{depth(near), depth(far), depth(alone)}), ElementsAre(100, 90, 0));
}

TEST_F(HeadNames, TheKindsOfOtherMapsShowWhatTheyAreFor) {
  // Sign 1 is red and sign 2 green, so the colour of the logo tells which number of a badge was
  // used.
  addRows("ResGuildsignList", "- {ID: 1, color: FF0000, bg: none}\n- {ID: 2, color: 00FF00, bg: none}");
  sitDown();
  SceneActor* boss = spawn(kBoss, {2, 0, 4});
  // All five items exist over the same boss before the first is checked. Each is searched from its
  // own root, so their labels do not mix.
  for (const auto& item : {itemFor<NewEnemyArenaHeadNameItem>(boss), itemFor<NewFriendArenalHeadNameItem>(boss),
                           itemFor<NewFriendEliteHeadNameItem>(boss), itemFor<NewEnemyPVPHeadNameItem>(boss),
                           itemFor<NewFriendPVPHeadNameItem>(boss)}) {
    EXPECT_THAT(textsIn(item->m_topUIViewTrans()), ElementsAre("Warlord")) << typeid(*item).name();
    EXPECT_TRUE(BrelmUITools::GetTrans(item->m_hpItemTrans(), "hp")->object()->isActive());
    item->Destroy();
  }

  // What another player's client calls his badge is not taken on trust.
  hero()->name = "Me";
  const auto player = itemFor<MainCityPlayerHeadNameItem>(hero());
  // A badge has two numbers and a name, split at the first two bars. Too few parts, a first part
  // that is no number, a sign without a row such as 99, or empty parts leave only the player's own
  // name. In the last one the third bar belongs to the guild's name.
  for (const char* badge : {"1", "1|2", "x|2|Tigers", "1|99|Tigers", "||", "1|2|Tigers|East"}) {
    hero()->guildBadge = badge;
    player->ShowName(true);
    EXPECT_EQ(textsIn(player->m_topUIViewTrans()).count(), std::string_view(badge).ends_with("East") ? 2 : 1) << badge;
  }
  EXPECT_THAT(textsIn(player->m_topUIViewTrans()), ElementsAre("Me", "Tigers|East"));
  // The last badge is still bound. Its second number, 2, picks the green row.
  EXPECT_EQ(BrelmUITools::GetComponentInChild<UiWidget>(player->m_nameItemTrans(), "Guild_logo")->color(),
            Color::green);
  player->Destroy();
}

TEST_F(HeadNames, TheMapChoosesTheKindAndTheArenaMarksThePlayersCard) {
  using enum NewHeadItemType;
  sitDown();
  const auto enterAs = [&](const char* kind) {
    // Makes the type of the map that the test enters count as the wanted kind, so one map can
    // serve for both.
    script(concat("local Maps = require 'Maps'; Maps.kinds.", kind, " = {Maps.types.SINGLEDUNGEON}"));
    // The map types are cached from the scripts, so the change above would go unnoticed without
    // this; it has to come before entering.
    CacheLuaVariable::ForgetMapTypes();
    enter();
    return List<NewHeadItemType>{itemOf(spawnMarked(kSoldier, {2, 0, 4}))->m_itemType,
                                 itemOf(spawnMarked(205, {-1, 0, 1}))->m_itemType};
  };
  const auto arrow = [] {
    EventSys::AddEventNow(EEventType::UI_Msg_AddHeadItemByType, hero(), box(true));
    const auto children = hero()->gameObject()->transform()->children();
    // Only the hero's direct children are searched, and by the start of the name, since a copy may
    // have something added to it.
    const auto found = std::ranges::find_if(
        children, [](const auto& child) { return child->object()->name().starts_with("fx_icon_arrow_01"); });
    return found == children.end() ? nullptr : *found;
  };
  EXPECT_THAT(enterAs("BATTLEPVP"), ElementsAre(NewEnemyPVPHeadNameItem, NewFriendPVPHeadNameItem));
  EXPECT_FALSE(arrow());
  EXPECT_THAT(enterAs("ARENA"), ElementsAre(NewEnemyArenaHeadNameItem, NewFriendArenaHeadNameItem));
  const Ptr<Transform> mark = arrow();
  ASSERT_TRUE(mark);
  EXPECT_GT(mark->position().y, hero()->GetPosition().y + 1.5f);
  EventSys::AddEventNow(EEventType::ActorOutSight, hero());
  // The arrow may be destroyed or hang elsewhere; either will do, as long as it is no longer a
  // child of the hero.
  EXPECT_FALSE(mark && mark->parent() == hero()->gameObject()->transform()) << "it would go into the pool with him";
}

TEST_F(HeadNames, APlayersPositionFollowsHisNameAndTheScriptsWriteHisRank) {
  addRows("ResPositionList", R"(- {ID: {position: 3, order: 1}, positonName: Captain, colorCode: ""})");
  sitDown();
  // Replaces the script's function with one that writes down each call as card and rank, in the
  // order of the calls.
  script(R"(function BattlePVPSys.SetUFightTitle(node, card, title)
    Written = (Written or '') .. card .. ':' .. title.title_rank .. ' '
  end)");
  hero()->name = "Me";
  hero()->positionID = 3;
  hero()->m_ufightTitle = make<CardUFightTitleItem>();
  hero()->m_ufightTitle->title_rank = 7;
  const auto player = itemFor<MainCityPlayerHeadNameItem>(hero()), foe = itemFor<NewEnemyPVPHeadNameItem>(hero());
  const auto labelOf = [&](const char* name) {
    return BrelmUITools::GetComponentInChild<UiLabel>(player->m_nameItemTrans(), name);
  };
  EXPECT_EQ(labelOf("positionName")->text(), "<Captain>");
  // The position starts 5 behind the right edge of the name, which is centred, so half the name's
  // width leads to that edge.
  EXPECT_NEAR(labelOf("positionName")->transform()->localPosition().x, labelOf("name")->width() / 2 + 5, 2);
  EXPECT_TRUE(labelOf("PVP_Title")->object()->isActive());
  // Two entries, because both items, the player's and the foe's, are bound to the hero and each
  // calls the script once.
  EXPECT_EQ(script("return Written"), Value("101:7 101:7 "));

  // No row describes position 4. Together with the missing title, this has to clear both labels
  // that the earlier call filled.
  hero()->positionID = 4;
  hero()->m_ufightTitle = nullptr;
  player->ShowName(true);
  EXPECT_THAT(textsIn(player->m_topUIViewTrans()), ElementsAre("Me"));
  player->Destroy();
  foe->Destroy();
}

TEST_F(HeadNames, ATitlesEffectDoesNotPassToTheNextPlayer) {
  addRows("ResTitleList", R"(
- {ID: 5, text: Tiger, color: "[FF0000]", Icon: disc, Atlas: common, effect: fx_glint}
- {ID: 6, text: Crane, color: "", Icon: disc, Atlas: common})");
  sitDown();
  const auto player = itemFor<MainCityPlayerHeadNameItem>(hero());
  const Ptr<Transform> label = BrelmUITools::GetTrans(player->m_topUIViewTrans(), "title_label");
  // Binds the same item again, as happens when it passes from one player to another.
  const auto bind = [&](int title) {
    hero()->m_titleID = title;
    player->Init(*hero());
    player->ShowName(true);
  };
  // Title 6 follows at once, while the effect of title 5 is still being loaded. When that effect
  // arrives, it must not be hung on the label, which now belongs to another title.
  bind(5), bind(6);
  run(0.5);
  EXPECT_EQ(label->childCount(), 0) << "it was still loading";
  bind(5);
  // Given time, the effect does appear. This shows that the label was empty before because of the
  // change of title and not because the effect cannot be loaded.
  ASSERT_TRUE(runUntil([&] { return label->childCount() == 1; }, 2));
  EXPECT_EQ(label->object()->component<UiLabel>()->text(), "[FF0000]Tiger");
  bind(0);
  // The effect has to be gone at once, without a frame in between.
  EXPECT_EQ(label->childCount(), 0);
  player->Destroy();
}

TEST(HeadNameDepths, DistancesThatDifferByLessThanOneAreInOrder) {
  TestStage stage;
  HeadNameDepthMgr& depths = *HeadNameDepthMgr::Instance();
  List<Ptr<HeadNameDepthVo>> records;
  for (const Vector3& place :
       {Vector3(0, 0, 5.09f), {0, 0, 5.02f}, {0, 0, 7}, {0, 0, -5.05f}, {0, 0, 40}, {1, 0, 40}}) {
    records.add(depths.CreateHeadNameDepthVo(records.count() + 1));
    records.back()->Update(Vector3::zero, place);
  }
  depths.RefreshDepthSort();
  List<int> order;
  for (const auto& record : records) order.add(record->m_sortIndex);
  // 5.02 comes before 5.09 although both are 5 in whole units, and 7 follows. The place at
  // negative z and the two at 40 get no rank and have -1.
  EXPECT_THAT(order, ElementsAre(1, 0, 2, -1, -1, -1));
}

TEST(BuffTips, AReleasedOneIsEmptyAndHasNoWidget) {
  TestStage stage;
  HeadBuffTipText tip{7, "Fury"};
  const Ptr<SceneObject> widget = SceneObject::create("tip");
  tip.m_tipBuffText = widget->transform();
  tip.Release();
  // The widget is looked at only after a frame, as the removal of an object need not take effect
  // at once.
  stage.frame();
  EXPECT_FALSE(widget);
  EXPECT_EQ(tip.m_buffId, 0);
  EXPECT_EQ(tip.m_content, "");
}

TEST(SegmentedBar, FillsItsWidthAndReusesItsSegments) {
  TestStage stage;
  const auto parent = SceneObject::create("bar")->transform();
  registerModules();
  const auto bar = make<AbsoluteHpBar>(parent, SceneObject::create("cell")->addComponent<UiSprite>()->transform());
  // One segment for each point, so the tenth is child 9. Its place, 81, is nine steps of 9, and a
  // width of 7 leaves a gap of 2 in each step.
  bar->InitMaxHp(10);
  EXPECT_EQ(parent->child(9)->localPosition().x, 81);
  EXPECT_EQ(parent->child(9)->object()->component<UiSprite>()->width(), 7);
  bar->InitMaxHp(4);
  bar->SetHp(3);
  // Only active segments are counted: 3 for the health, though more of them hang under the parent.
  EXPECT_EQ(parent->object()->componentsInChildren<UiSprite>().count(), 3);
  bar->Clean();
  // Ten segments were made for the first maximum. After cleaning, six are left, as many as the
  // maximum of 4 had no use for.
  EXPECT_EQ(parent->childCount(), 6);
}

}  // namespace
}  // namespace brelm
