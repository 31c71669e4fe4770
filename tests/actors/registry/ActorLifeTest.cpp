/*
 * Drives actors through whole lives in the registry: creation, loading of the model, listing by
 * camp, kind and view, reuse from a pool, and destruction, also from inside an update or an event.
 * Tests begin with enter(), create through the fixture or helper(), let time pass with run(),
 * frame() or waitForModel(), and read the outcome through actors(). A LifePtr turns empty when its
 * actor ends and so tells whether it still lives, while a raw pointer is kept where the object
 * itself must be looked for afterwards.
 */
#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/ActorComponent.h"
#include "actors/containers/ActorMonsterContainer.h"
#include "actors/containers/BaseActorTypeContainer.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/registry/RegistryStage.h"
#include "battle/teams/BattleTeamMgr.h"
#include "combat/damage/FilterType.h"
#include "engine/render/Camera.h"
#include "engine/render/shapes/Renderer.h"
#include "map/MapDatas.h"
#include "resources/ResourceMgr.h"
#include "resources/instances/InstanceObject.h"
#include "sdk/account/CAccMgr.h"
#include "view/camera/follow/FollowCamera.h"

using namespace brelm;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

struct ActorLifeTest : RegistryStage {
  /// One of each kind that is not the player's.
  SceneActor* createOfKind(ActorType kind) {
    if (kind == ActorType::NPC) return create(kSoldier);
    if (kind == ActorType::Effect) return create(kWind);
    // The third argument is the actor from which the drop falls, so a hero has to be on the map
    // before this is called.
    if (kind == ActorType::Drop) return helper().CreateDrop(helper().NewCreateMonsterParam(kDrop, 1, hero()));
    if (kind == ActorType::Collection)
      return helper().CreateBattleFieldCollection(kChest, 7000, hero()->GetPosition() + Vector3(3, 0, 0));
    // Whatever kind is left ends here as a guest card beside the player's own. Its serial is set
    // by hand and differs from the chest's 7000, so that both could stand on one map.
    const auto param = helper().GenerateCreateCardParam(kSwordsman, pointOf(0, {0, 0, 3}), "Guest", false);
    param->m_SerialID = 7001;
    return helper().CreateCard(param);
  }

  /// Every place where the registry still knows of the actor.
  static std::string tracesOf(SceneActor* actor) {
    // Collects the names of the places, so an empty text means that nothing holds the actor, and a
    // failed comparison says which list was left behind. A name can come more than once, such as
    // "enemies" for each camp that may attack.
    std::string traces;
    const auto look = [&](const char* place, const auto& list) {
      if (std::ranges::count(list, actor) > 0) traces += concat(place, " ");
    };
    // The pointer is compared as well, because the serial may by now belong to a different actor.
    // The serial, the kind and the view type are read from the actor itself, so a destroyed one
    // may be passed only while its object still exists, as a pooled one does.
    if (actors().GetActorByID(actor->m_SerialID) == actor) traces += "id ";
    look("camp", actors().GetAllActors());
    look("type", actors().GetActorByType(actor->GetSceneActorType()));
    look("view", actors().GetSceneActorsByViewType(actor->ActorViewEnumType()));
    look("bosses", actors().GetCurrentBossList());
    look("buildings", actors().GetBuildings());
    look("map", MapDatas::Instance()->QueryMapActors(VInt3::zero, VInt(500)));
    for (const auto& inView : actors().GetInViewActors()) look("inView", inView);
    for (int camp = 0; camp < static_cast<int>(CampType::Num); ++camp)
      look("enemies", actors().GetEnemys(static_cast<CampType>(camp)));
    // An actor whose id is not in this list leaves no "monsters" trace; add the id here when
    // createOfKind begins to use another one.
    for (const int id : {kSoldier, kBoss, kWind, kDrop, kSwordsman})
      look("monsters", actors().GetActorsByMonsterID(id));
    look("collections", actors().GetCollectByID(kChest));
    return traces;
  }

  // The pool test and the observer test both walk through this list. A kind that is added here
  // needs its own branch in createOfKind, or it is tested as a guest card.
  static constexpr ActorType kKinds[] = {ActorType::Player, ActorType::NPC, ActorType::Drop, ActorType::Collection,
                                         ActorType::Effect};
};

bool holds(const SceneActor* actor, InstanceObjectParamsID hand) {
  // The weapon must exist, be switched on and hang below the actor's own transform; one that is
  // loaded but hangs elsewhere is not held.
  const Ptr<SceneObject> weapon = actor->m_ActorInstance->GetPart(hand);
  return weapon && weapon->isActive() && weapon->transform()->isChildOf(actor->gameObject()->transform());
}

bool isDrawn(const SceneActor* actor) {
  // One visible renderer is enough. The shift binds tighter than the &, so for layer 3 the mask
  // 0b1000 becomes 1 and the renderer counts, while 0b0100 becomes 0. This finds actors that are
  // hidden by their layer though their objects are active.
  return std::ranges::any_of(actor->gameObject()->componentsInChildren<Renderer>(), [](const Ptr<Renderer>& renderer) {
    return renderer->isActive() && (FollowCamera::Shared().m_Camera->cullingMask >> renderer->object()->layer() & 1);
  });
}

TEST_F(ActorLifeTest, TeamAndMonstersStandOnTheMapWithTheirWeaponsAndGoWithIt) {
  enter();
  const LifePtr<SceneActor> player = hero(), archer = spawn(kArcher, {2, 0, 4}), boss = spawn(kBoss, {-2, 0, 6});
  // Has the same monster id as the boss and differs by the type of its point, so the lists below
  // that name the boss alone prove that the type decides.
  const LifePtr<SceneActor> entrance = create(kBoss, {0, 0, 8}, PointType::PT_BossCome);
  const List<CardActor*> team = BattleTeamMgr::Instance()->GetFightCards();
  ASSERT_EQ(team.count(), 3);
  EXPECT_EQ(player->m_SerialID, CAccMgr::Instance()->RID);
  EXPECT_NEAR(Vector3::distance(player->GetPosition(), MapDatas::Instance()->GetPlayBornPos()), 0, 0.1f);
  EXPECT_FALSE(team[1]->IsInSight());
  EXPECT_TRUE(holds(player, InstanceObjectParamsID::RightWeapon));
  EXPECT_TRUE(holds(archer, InstanceObjectParamsID::LeftWeapon));

  run(0.5);
  // The two cards that wait are parked far from the fight. The logical position and the transform
  // are checked apart, as either could be left on the battlefield.
  for (const CardActor* waiting : {team[1], team[2]}) {
    EXPECT_GT(waiting->GetPosition().x, 1000);
    EXPECT_GT(waiting->gameObject()->transform()->position().x, 1000);
  }
  EXPECT_FALSE(isDrawn(entrance));
  EXPECT_TRUE(isDrawn(boss));
  EXPECT_EQ(actors().GetActorByGameObject(archer->gameObject()), archer.get());
  EXPECT_THAT(actors().GetEnemys(player), ElementsAre(archer.get(), boss.get()));
  EXPECT_THAT(actors().GetEnemys(archer), Contains(player.get()));
  // The player's friends are the whole team, with the cards that wait included.
  EXPECT_THAT(actors().GetFriends(player), testing::UnorderedElementsAreArray(team));
  EXPECT_THAT(actors().GetCurrentBossList(), ElementsAre(boss.get()));
  EXPECT_THAT(actors().GetEnemysByMonsterID(CampType::GreenCamp, kBoss), ElementsAre(boss.get()));
  EXPECT_THAT(actors().GetSerialList(kArcher), ElementsAre(archer->m_SerialID));
  // The archer's offset (2, 4) is about 4.5 long and the boss's (-2, 6) about 6.3, so a reach of 5
  // divides them.
  EXPECT_EQ(actors().GetMonsterAround(5, nullptr, {static_cast<int>(EnumActorViewType::Monster)}), archer.get());
  // The whole list goes in, friends too, and one actor comes out: Single cuts the result after
  // SortByDistance has put the nearer archer before the boss.
  EXPECT_THAT(
      actors().GetTargetList(player, actors().GetAllActors(), FilterType::Single | FilterType::SortByDistance, true),
      ElementsAre(archer.get()));
  // The double for a boss's entrance is known, but neither shown nor fought.
  EXPECT_EQ(entrance->attrCompCamp(), CampType::WhiteCamp);
  EXPECT_THAT(actors().GetActorByType(ActorType::NPC), ElementsAre(archer.get(), boss.get()));

  enter(kYard);
  // The hero of the first map ends as well. From here hero() is another actor, and the count of
  // three shows that the new team has replaced the old one instead of joining it.
  EXPECT_FALSE(player || archer || boss || entrance);
  EXPECT_EQ(actors().GetSceneActorAllPlayer().count(), 3);
  EXPECT_THAT(actors().GetEnemys(hero()), IsEmpty());
}

TEST_F(ActorLifeTest, AnActorFromThePoolIsLikeANewOne) {
  // Puts into one text what the next user of a pooled actor could notice. Comparing two such texts
  // finds leftovers without writing down expected values for each kind. Kinds without creature
  // data, attributes or an NPC part give zero or false instead of being read through null.
  const auto describe = [](SceneActor* actor) {
    const auto* npc = dynamic_cast<NPCActor*>(actor);
    const auto& attributes = actor->attributeComponent;
    return concat(actor->name, " camp ", actor->attrCompCamp(), " at ", actor->GetLogicPosition(), " state ",
                  actor->StateType, " hidden ", actor->IsForceHide(), actor->IsShield(), " shown ",
                  actor->gameObject()->isActive(), " layer ", actor->gameObject()->layer(), " under ",
                  actor->gameObject()->transform()->root()->object()->name(), " flags ", actor->m_isEnemy,
                  actor->m_isPendant, actor->canRemoveFromView, npc && npc->isForceShowNpc, " parts ",
                  actor->GetActorComponents().count(), "+", actor->GetDisplayActorComponents().count(), " hp ",
                  actor->GetCreatureData() ? actor->CurrentHP() : VInt::zero, " guarded ",
                  attributes && (attributes->IgnoreDamage || attributes->m_isInvincible()), " in ", tracesOf(actor));
  };
  enter();
  // A thinking actor could walk or change its state before it is described, and the texts would
  // then differ for a reason that has nothing to do with the pool.
  actors().EnableAI = false;
  for (const ActorType kind : kKinds) {
    SCOPED_TRACE(static_cast<int>(kind));
    SceneActor* first = createOfKind(kind);
    ASSERT_TRUE(waitForModel(first));
    run(0.2);
    const std::string asNew = describe(first);
    EXPECT_EQ(first->gameObject()->transform()->root(), actors().GetActorParentRootByType(kind)->transform());

    // From here the actor is spoilt in as many ways as its kind allows. A new piece of state that
    // must not survive the pool belongs both here and in describe.
    first->SetLogicPosition(first->GetLogicPosition() + VInt3(Vector3(1, 0, 1)), true);
    first->SetAttrCompCamp(CampType::DragonCamp);
    first->SetIsShield(true);
    first->SetAcotrForceHide(true);
    first->m_isEnemy = first->m_isPendant = true;
    if (first->attributeComponent) {
      first->GetCreatureData()->SetCurrentHP(1);
      first->attributeComponent->IgnoreDamage = true;
      first->attributeComponent->SetIsInvincible(true);
    }
    if (auto* npc = dynamic_cast<NPCActor*>(first)) {
      npc->isForceShowNpc = true;
      npc->SetNpcTalkintStatus(true);
    }
    // With true the actor leaves at once and its traces can be read in the next line. Without it
    // the end is put off, and a new request can still call it back.
    helper().Destroy(first->m_SerialID, true);
    EXPECT_EQ(tracesOf(first), "");

    SceneActor* second = createOfKind(kind);
    // The same object has to come back. A fresh one would match the first text without proving
    // anything, hence the assertion.
    ASSERT_EQ(second, first);
    ASSERT_TRUE(waitForModel(second));
    run(0.2);
    EXPECT_EQ(describe(second), asNew);
    helper().Destroy(second->m_SerialID, true);
  }
}

/// Does something in every update of its actor.
struct Meddler : ActorComponent {
  void UpdateLogic(VInt) override {
    // The deed is taken out before it runs, so it happens once, even if it throws or destroys the
    // actor that is being updated.
    if (const auto now = std::exchange(deed, nullptr)) now();
  }
  // Empty after it has been run, which lets a test see whether an update has come.
  Delegate<void()> deed;
};

TEST_F(ActorLifeTest, AnyoneMayBeDestroyedInTheMiddleOfAPassAndAnErrorStopsNobody) {
  enter();
  List<LifePtr<SceneActor>> row;
  List<Ptr<Meddler>> meddlers;
  for (int i = 0; i < 5; ++i) {
    row.add(spawn(kSoldier, {static_cast<float>(i) - 2, 0, 2}));
    meddlers.add(make<Meddler>());
    row.back()->AddActorComponent(meddlers.back());
  }
  LifePtr<SceneActor> heir;
  bool hasLastRun = false;
  meddlers[0]->deed = [] { throw InvalidOperation("a broken component"); };
  // Destroys one who has had its turn (0), the one whose turn it is (1) and one who is still to
  // come (2), then adds a newcomer while the pass goes on.
  meddlers[1]->deed = [&] {
    for (const int victim : {0, 1, 2}) helper().Destroy(row[victim]->m_SerialID, true);
    heir = create(kArcher);
  };
  meddlers[2]->deed = [] { ADD_FAILURE() << "a destroyed actor was updated"; };
  meddlers[4]->deed = [&] {
    // This end is put off, so row[3] must still be alive right after the call, and that is what
    // hasLastRun records.
    helper().Destroy(row[3]->m_SerialID);
    hasLastRun = static_cast<bool>(row[3]);
  };
  // All of them run in every frame, and so in this order.
  for (SceneActor* actor : row) actor->m_isMyCard = true;
  List<SceneActor*> objects(row.begin(), row.end());
  frame();
  // The deed has served for the one frame; left in place, it could report a failure in the frames
  // that waitForModel runs below.
  meddlers[2]->deed = nullptr;

  EXPECT_TRUE(hasLastRun);
  EXPECT_THAT(TestStage::takeErrors(), ElementsAre(HasSubstr("a broken component")));
  // Soldiers 0 to 2 went at once and 3 by the end of the frame. The one who threw an error was not
  // removed for it but by the second deed.
  EXPECT_THAT(actors().GetEnemys(hero()), ElementsAre(row[4].get(), heir.get()));
  EXPECT_TRUE(waitForModel(heir));
}

TEST_F(ActorLifeTest, AnObserverMayDestroyAnActorAtAnyStepOfItsLife) {
  enter();
  struct Assassin : Object {
    void Strike(const Ptr<Object>& victim, const Ptr<Object>&) {
      const auto actor = as<SceneActor>(victim);
      // The player's own cards may send the same events and must live on for the next round.
      if (actor->m_isMyCard) return;
      // Noted before the strike, since the pointer is needed afterwards to look for traces.
      struck = actor.get();
      helper().OnActorDestroy(struck);
    }
    SceneActor* struck = nullptr;
  };
  using enum EEventType;
  for (const EEventType step : {ActorCreate, ActorInSight, ActorInst, ActorOutSight, ActorDestroy}) {
    for (const ActorType kind : kKinds) {
      SCOPED_TRACE(concat("event ", step, ", kind ", kind));
      const auto assassin = make<Assassin>();
      // Registered before the creation, because the first steps are reported while createOfKind is
      // still running.
      EventSys::AddHandler(step, bind(assassin.get(), &Assassin::Strike));
      const LifePtr<SceneActor> actor = createOfKind(kind);
      // The actor may have died during its creation or while its model loaded. If it lives, this
      // ordinary end brings the last steps, and the observer then strikes inside a destruction
      // that has already begun.
      if (actor && waitForModel(actor)) helper().Destroy(actor->m_SerialID);
      run(0.2);
      // The handler is bound to a raw pointer, so it is removed before the assassin goes, and
      // ahead of the assertion that could leave the test early.
      EventSys::RemoveHander(assassin.get());
      EXPECT_FALSE(actor);
      ASSERT_TRUE(assassin->struck);
      EXPECT_EQ(tracesOf(assassin->struck), "");
      EXPECT_FALSE(assassin->struck->gameObject());
    }
  }
}

TEST_F(ActorLifeTest, AnActorWhoIsAskedForAgainStaysAndKeepsItsPlace) {
  enter();
  SceneActor* const row[] = {create(kSoldier), create(kSoldier), create(kSoldier)};
  const LifePtr<SceneActor> first = row[0];
  const auto param = as<CreateMonsterParam>(first->GetCreateActorParamData());
  // Put off, not immediate: the request in the next line, with the actor's own parameters, has to
  // find it still there and withdraw its end.
  helper().Destroy(first->m_SerialID);
  EXPECT_EQ(helper().CreateMonster(param), first.get());
  run(0.1);
  ASSERT_TRUE(first);
  // Had the actor been taken out and added again, it would stand last, as 1, 2, 0 instead of 0, 1,
  // 2.
  EXPECT_THAT(actors().GetEnemys(hero()), testing::ElementsAreArray(row));
  EXPECT_EQ(actors().GetSerialList(kSoldier).count(), 3);
  helper().Destroy(first->m_SerialID, true);
  EXPECT_EQ(tracesOf(row[0]), "");
  // One death, not two: the end that was withdrawn does not count.
  EXPECT_EQ(actors().GetDeadActorsList().valueOr(kSoldier, 0), 1);
}

TEST_F(ActorLifeTest, WhatIsMissingGivesALineInTheLogAndNoActor) {
  enter();
  const int before = actors().GetSceneActorAllPlayer().count();
  for (const int id : {kWithoutAttributes, 999}) {
    EXPECT_EQ(create(id), nullptr);
    EXPECT_THAT(TestStage::takeErrors(), Contains(HasSubstr(concat("monster ", id))));
  }
  // A missing model shows only when it is loaded, so here an actor is created first and is removed
  // later, together with its line in the log.
  const LifePtr<SceneActor> ghost = create(kWithoutModel);
  EXPECT_TRUE(runUntil([&] { return !ghost; }, 5));
  EXPECT_THAT(TestStage::takeErrors(), Contains(HasSubstr("its model cannot be loaded")));

  // Takes away the map's points, so the team has no place to be born. The callback must then stay
  // silent and the present cards must remain.
  MapDatas::Instance()->ClearAllDicOrList();
  helper().InitCardActorTeam({}, false, [] { ADD_FAILURE() << "a team without a born point"; });
  EXPECT_THAT(TestStage::takeErrors(), ElementsAre(HasSubstr("no point for players")));
  EXPECT_EQ(actors().GetSceneActorAllPlayer().count(), before);
}

TEST_F(ActorLifeTest, AWaveComesInStepsAndGoesOnPastABadPoint) {
  enter();
  auto& points = MapDatas::Instance()->GetCurrentReqMap()->m_mapItemList;
  for (int i = 0; i < 41; ++i) {
    // One point of the 41 cannot give a monster, which leaves 40 soldiers. It sits at index 3 so
    // that it falls into the first step.
    points.add(pointOf(i == 3 ? kWithoutAttributes : kSoldier, {0, 0, 5}));
    points.back()->m_pass = points.back()->m_batch = 7;
  }
  helper().InitNewMonster(7, 7);
  frame();
  // The bad point uses up one place of its step, hence one soldier fewer.
  EXPECT_EQ(actors().GetActorsByMonsterID(kSoldier).count(), GameActorMgrHelper::kMonstersPerStep - 1);
  run(0.2);
  EXPECT_EQ(actors().GetActorsByMonsterID(kSoldier).count(), 40);
  EXPECT_THAT(TestStage::takeErrors(), ElementsAre(HasSubstr("monster 904")));
}

TEST_F(ActorLifeTest, WhoWasToBeMarkedAsTheMapEndedLeavesTheMarkToTheNext) {
  const auto mark = [this] {
    auto* npc = dynamic_cast<NPCActor*>(spawn(kSoldier, {0, 0, 3}));
    npc->SetInteractiveFX(true);
    return npc;
  };
  enter();
  // Kept as a number, because the actor itself does not outlive the map.
  const int64_t former = mark()->m_SerialID;
  // As a map ends, before the mark has come.
  actors().ClearAll(true);
  ResourceMgr::Clear();
  enter();
  const NPCActor* next = mark();
  // The test needs the serial to be given out again: a request still remembered under it would
  // then meet the new actor.
  ASSERT_EQ(next->m_SerialID, former);
  EXPECT_TRUE(runUntil([&] { return next->viewComponent->ActorTransform()->find("fx_selectnpc_01(Clone)"); }, 2));
}

TEST_F(ActorLifeTest, AHeroWhoIsKeptGoesOnBeingUpdated) {
  enter();
  const LifePtr<SceneActor> soldier = spawn(kSoldier, {0, 0, 3});
  const auto meddler = make<Meddler>();
  hero()->AddActorComponent(meddler);
  script("classes.GameActorMgr.Instance:ClearAll(false)");
  EXPECT_FALSE(soldier);
  // Set after the clearing, so that an emptied deed can only come from a later update.
  meddler->deed = [] {};
  frame();
  EXPECT_FALSE(meddler->deed);
}

TEST_F(ActorLifeTest, ScriptsReachActorsAndTheirData) {
  enter();
  SceneActor* soldier = spawn(kSoldier, {0, 0, 3});
  // Lists are read from index 0 here, unlike Lua's own tables, and GetEnemys takes an actor as
  // well as a camp. The script writes 7 into the creature data, which the C++ side must then read
  // as the soldier's life.
  const Value answer = script(R"(
    local actors = classes.GameActorMgr.Instance
    local hero = actors:GetHeroPlayer()
    local foe = actors:GetEnemys(hero)[0]
    assert(foe == actors:GetActorsByMonsterID(201)[0] and foe == actors:GetActorByID(foe.m_SerialID))
    assert(foe == actors:GetActorByViewType(classes.EnumActorViewType.Monster)[0])
    assert(foe == actors:GetEnemys(hero.attrCompCamp)[0] and actors.m_fActorTime ~= nil)
    foe:GetCreatureData().m_currentHP = 7
    local data = foe:GetMonsterData()
    return table.concat({hero.m_cardID, tostring(hero.m_isHero), foe.name, data.m_ID, data.m_type, actors:GetWarHeroAvgHp()}, ' '))");
  EXPECT_EQ(Convert<std::string>::from(answer), "101 true Soldier 201 0 1.0");
  EXPECT_EQ(soldier->CurrentHP(), VInt(7));
}

}  // namespace
