/*
 * Checks speech bubbles, signs over heads, damage numbers and the points of the minimap as a
 * player meets them: events, script calls or blows go in, and the visible texts or the returned
 * points are compared. The helpers read bubbles and pop-ups below their own roots, while signs are
 * searched in the whole scene because they hang on their actors. Constants that a test needs are
 * added before it sits down. Many checks wait for a state with a time limit, since texts come and
 * go with the clock.
 */
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/kinds/NPCActor.h"
#include "lua/CacheLuaVariable.h"
#include "map/props/ScenePropComponent.h"
#include "ui/hud/DamagePopupMgr.h"
#include "ui/hud/HudStage.h"
#include "ui/hud/MinimapPointHelper.h"

namespace brelm {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

struct HeadMessages : testing::Test, HudStage {
  static constexpr int kElder = 204;

  static void say(SceneActor* actor, const char* text) {
    EventSys::AddEventNow(EEventType::UI_Msg_AddOrUpdateBubbleMsg, actor, box(text));
  }
  static List<std::string> bubbles() { return textsIn(hud().m_actorBubbleRoot()); }

  /// The names of the signs that are on.
  static List<std::string> tips() {
    List<std::string> on;
    for (const auto& label : SceneObject::findComponents<UiLabel>()) {
      // The parent tells that a label belongs to a sign, and the label's own object tells which
      // sign it is.
      if (label->transform()->parent()->object()->name().starts_with("HeadTipItem")) on.add(label->object()->name());
    }
    return on;
  }

  static List<std::string> popups() { return textsIn(SceneObject::find("popups")->transform()); }
  static void pop(SceneActor* actor, const Delegate<void(DamagePopupInfo&)>& fill) {
    const auto info = make<DamagePopupInfo>();
    // Set before the filling, so that a case can put another amount in its place.
    info->mDamage = 12;
    fill(*info);
    EventSys::AddEventNow(EEventType::UI_Msg_UpdateDamagePopup, actor, info);
  }
};

TEST_F(HeadMessages, InTheCityTheElderHasHisNameHisBubbleAndHisTips) {
  sitDown(kCity);
  // Puts the hero near the elder, who then speaks by himself; no event is sent for this bubble.
  hero()->moveComponent->SetPostion(25.5f, 1, 22, true);
  ASSERT_TRUE(runUntil([] { return !bubbles().empty(); }, 10));
  EXPECT_THAT(bubbles(), ElementsAre("A word, young general!"));
  SceneActor* elder = CacheLuaVariable::Shared().m_propComponent->GetSceneTableData(kElder);
  run(1);
  EXPECT_EQ(widgetOver<UiLabel>(elder, "name")->text(), "Elder");
  pictureIfWanted("city");

  // Beyond 10 units it fades, until the edge of the hero's sight.
  const auto fading = SceneObject::create("fading")->addComponent<UiWidget>();
  const float sight = GameActorMgr::Instance()->GetPolicy(ActorType::Player).m_SightRadius;
  const Vector3 home = elder->GetPosition();
  // The fade is even between the two limits. With a radius of 20, for instance, 15 is the middle
  // and gives 0.5; one step beyond the radius gives 0, and 9 is still near enough for 1.
  for (const auto& [distance, alpha] : {std::pair{(10 + sight) / 2, 0.5f}, {sight + 1, 0}, {9, 1}}) {
    float due = 1;
    elder->SetPosition(hero()->GetPosition() + Vector3::forward * distance);
    hud().UpdateWidgetAlpha(fading, elder, due);
    EXPECT_NEAR(fading->alpha(), alpha, 0.01) << distance;
  }
  elder->SetPosition(home);
  // The bubble has to run out by itself before the signs are tried.
  ASSERT_TRUE(runUntil([] { return bubbles().empty(); }, 4));

  EventSys::AddEventNow(EEventType::CreateNpcHeadTips, elder, box(true));
  EXPECT_THAT(tips(), ElementsAre("npcClick"));
  EventSys::AddEventNow(EEventType::UI_Msg_HideOrShowPlayUI, box(true));
  EXPECT_THAT(tips(), IsEmpty()) << "it hangs on him, and goes with the names all the same";
  EventSys::AddEventNow(EEventType::UI_Msg_HideOrShowPlayUI, box(false));
  EXPECT_THAT(tips(), ElementsAre("npcClick"));
  // Sends the event from a script with the elder's ID, so the way from the scripts to the signs is
  // tried as well.
  const auto tell = [](const char* event, int number) {
    script(concat("classes.EventSys.AddEventNow(classes.EEventType.", event, ", ", kElder, ", ", number, ")"));
  };
  tell("NpcHeadBuidingNotify", 3);
  EXPECT_THAT(tips(), testing::Contains("buildingCanUp"));
  // The sign of the task takes the place of the building's sign, but the building's state is
  // remembered beneath it.
  tell("NpcHeadTaskNotify", static_cast<int>(HeadTipEnum::Branch_TaskFinished));
  EXPECT_THAT(tips(), ElementsAre("branchtaskFinished"));
  pictureIfWanted("tip");
  for (const bool isHidden : {true, false}) {
    // The sign follows its actor: it goes when he is forced to hide and returns with him.
    elder->SetAcotrForceHide(isHidden);
    run(0.1);
    EXPECT_EQ(tips().empty(), isHidden);
  }
  // Clearing the task leaves the elder without a sign at first. Only the update below picks the
  // building's sign again, which shows that it was not forgotten.
  EventSys::AddEventNow(EEventType::NpcHeadTaskClear);
  EXPECT_THAT(tips(), IsEmpty());
  hud().AddOrUpdateHeadTip(kElder);
  EXPECT_THAT(tips(), ElementsAre("buildingCanUp"));
  tell("NpcHeadBuidingNotify", 4);
  EXPECT_THAT(tips(), IsEmpty());
  // For an NPC without any sign the answer is Max.
  EXPECT_EQ(hud().GetHeadNPCTipEnum(kElder), HeadTipEnum::Max);
}

TEST_F(HeadMessages, BubblesQueueOutsideTheCity) {
  addRows("ResConstantList", "- {ID: 2172703, value: 2}\n- {ID: 2172704, value: 3}");
  sitDown();
  SceneActor* speakers[] = {spawn(kSoldier, {-2, 0, 3}), spawn(kSoldier, {0, 0, 3}), spawn(kSoldier, {2, 0, 3})};
  // Four sentences from three speakers. With the constants above, the first two stand after 2
  // seconds and the third has joined them after 5, while the second sentence of the first speaker
  // has not replaced his "one" yet.
  say(speakers[0], "one"), say(speakers[1], "two"), say(speakers[2], "three"), say(speakers[0], "again");
  run(2);
  EXPECT_THAT(bubbles(), UnorderedElementsAre("one", "two"));
  run(3);
  EXPECT_THAT(bubbles(), UnorderedElementsAre("one", "two", "three"));
  // A speaker who disappears takes his bubble with him; the others keep theirs.
  GameActorMgrHelper::Instance()->Destroy(speakers[1]->m_SerialID, true);
  frame();
  EXPECT_THAT(bubbles(), UnorderedElementsAre("one", "three"));
  hud().Reset();
  EXPECT_EQ(hud().m_actorBubbleRoot()->childCount(), 0);
}

TEST_F(HeadMessages, APopUpIsOfTheFirstKindThatApplies) {
  sitDown();
  using Info = DamagePopupInfo;
  // Most cases set two marks at once to show which one wins: a block and a shield both go before a
  // critical hit, and extra damage goes before a block. A tip's text is shown only if the buffer
  // flag is set too; otherwise the amount stands. Healing of -250 is written as +250, and a prefix
  // adds a second label.
  const std::pair<Delegate<void(Info&)>, List<std::string>> cases[] = {
      {[](Info& info) { info.mIsBlock = info.mIsCrit = true; }, {"Blocked"}},
      {[](Info& info) { info.m_shieldDamage = 1, info.mIsCrit = true; }, {"吸收1"}},
      {[](Info& info) { info.m_tipStr = "Slowed", info.mIsCrit = true; }, {"12"}},
      {[](Info& info) { info.m_tipStr = "Slowed", info.m_buffer = true, info.buffPopColor = {"FF0000"}; }, {"Slowed"}},
      {[](Info& info) { info.m_addBlood = true, info.mDamage = -250; }, {"+250"}},
      {[](Info& info) { info.damageLabelType = DamagePopupType::extraAtk, info.mIsBlock = true; }, {"Extra 12"}},
      {[](Info& info) { info.m_prefix = 3; }, {"12", "Joint strike"}},
  };
  for (const auto& [fill, texts] : cases) {
    pop(hero(), fill);
    frame();
    EXPECT_EQ(popups(), texts);
    // Longer than a pop-up lasts, so each case starts with an empty screen.
    run(1.1);
    EXPECT_THAT(popups(), IsEmpty());
  }

  // The last text's colours stay with it.
  for (const List<std::string>& colours : {List<std::string>{"00FF00"}, List<std::string>{}}) {
    pop(hero(), [&](Info& info) { info.m_tipStr = "Slowed", info.m_buffer = true, info.buffPopColor = colours; });
    frame();
    int seen = 0;
    for (const auto& label : SceneObject::findComponents<UiLabel>()) {
      if (label->text() != "Slowed") continue;
      ++seen;
      // The first round wants green on the label. The second gives no colours and must not find
      // the green of the first one there.
      EXPECT_EQ(label->gradientTop() == Color(0, 1, 0, 1), !colours.empty());
    }
    // Without this count the loop would also pass if no such label were found.
    EXPECT_EQ(seen, 1);
    run(1.1);
  }
}

TEST_F(HeadMessages, PopUpsAreThinnedOutAndTheirLabelsServeAgain) {
  sitDown();
  const auto plain = [](DamagePopupInfo&) {};
  // Five in a single frame are too many, and one of them is dropped.
  for (int i = 0; i < 5; ++i) pop(hero(), plain);
  frame();
  EXPECT_EQ(popups().count(), 4);
  for (int i = 0; i < 30; ++i) {
    // New ones come faster than old ones run out, so the limit has to hold in every frame and not
    // just at the end.
    for (int k = 0; k < 6; ++k) pop(hero(), plain);
    frame();
    ASSERT_LE(popups().count(), DamagePopupMgr::MaxExistPopupNum);
  }
  run(2);
  EXPECT_THAT(popups(), IsEmpty());

  SceneActor* vanishing = spawn(kSoldier, {0, 0, 3});
  pop(vanishing, plain);
  frame();
  // The actor is switched off while his pop-up is still up; it has to go at once instead of
  // waiting for its time to end.
  vanishing->gameObject()->setActive(false);
  frame();
  EXPECT_THAT(popups(), IsEmpty());
  // Pop-ups over others must still work after one was cut short.
  pop(spawn(kSoldier, {2, 0, 3}), plain);
  frame();
  EXPECT_THAT(popups(), ElementsAre("12"));
}

TEST_F(HeadMessages, AFightShowsWhatEachBlowTakes) {
  sitDown();
  SceneActor* boss = spawnMarked(kBoss, {1.3f, 0, 2.2f});
  spawnMarked(kSoldier, {-1.2f, 0, 1.8f});
  spawnMarked(kArcher, {-3.5f, 0, 6});
  const VInt before = boss->CurrentHP();
  hero()->CastSkill("A");
  ASSERT_TRUE(runUntil([&] { return boss->CurrentHP() < before; }, 1));
  // The bar follows the health with a delay, so it gets a moment of its own.
  ASSERT_TRUE(runUntil([&] { return widgetOver<UiProgressBar>(boss, "progresshp")->value() < 1; }, 0.5));
  frame();
  // Other pop-ups may be up at the same time, so it is enough that the boss's loss is among them.
  EXPECT_THAT(popups(), testing::Contains(concat((before - boss->CurrentHP()).scalari())));
  pictureIfWanted("fight");
}

TEST_F(HeadMessages, TheMinimapGetsGroupsBossesAndARoute) {
  sitDown();
  for (const auto& [x, group] : {std::pair{-4.f, 1}, {-2, 1}, {5, 2}, {3, -1}})
    spawn(kSoldier, {x, 0, 6})->GetMonsterData()->m_miniMapGroup = group;
  // Stands in group 1 but is an item and no fighter, so that group still counts two enemies
  // instead of three.
  MonsterData& chest = *spawn(kSoldier, {-3, 0, 6})->GetMonsterData();
  chest.m_miniMapGroup = 1;
  chest.m_type = MonsterTypeEnum::Item;
  spawn(kBoss, {0, 0, 9});
  frame();
  // Kept in a global, so the two scripts that follow read the same result.
  script(concat("Points = classes.MinimapPointHelper.GetEnemyPointData(", hero()->attrCompCamp(), ")"));
  EXPECT_EQ(script("return Points.m_enemyBossList[0].name"), Value("Warlord"));
  EXPECT_EQ(script("return Points.m_enemySoldierGroupData[0].enemyCount"), Value(2));
  const Vector3 centre = hero()->GetPosition() + Vector3(-3, 0, 6);
  EXPECT_EQ(MinimapPointHelper::GetNearEnemyCount(centre.x, 50, centre.z, 0.5f), 2);
  EXPECT_EQ(MinimapPointHelper::GetNearEnemyCount(centre.x, 0, centre.z, 9), 3);

  // A point that the map lacks lies at the origin.
  const List<Vector3> route = MinimapPointHelper::GetMiniMapRoute(hero(), 99);
  // Has to hold before the ends of the list are read.
  ASSERT_GT(route.count(), 2);
  EXPECT_EQ(route.front(), hero()->GetPosition());
  EXPECT_EQ(route.back(), Vector3::zero);
  // The route is cut into steps of at most 2; the small rest allows for rounding.
  for (int i = 1; i < route.count(); ++i) EXPECT_LT(Vector3::distance(route[i - 1], route[i]), 2.001);
  EXPECT_TRUE(script("return classes.MinimapPointHelper.GetMiniMapRoute(nil, 99)").isNone());
}

}  // namespace
}  // namespace brelm
