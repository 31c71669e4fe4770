/*
 * Drives a running battle from Lua through the functions of `W` and checks what they return and
 * what they do to the actors. Tests enter a map, begin, and give actors names that the scripts use
 * as globals. Expressions that must hold at once are kept apart from those that may need some
 * frames to come true. Steps build on each other: cards, cooldowns, health and Lua globals left by
 * one are what the next expects.
 */
#include "actors/components/ActorAttributeComponent.h"
#include "actors/data/MonsterData.h"
#include "actors/equipment/Vehicles.h"
#include "battle/Fight.h"
#include "engine/animation/Animator.h"
#include "engine/render/Camera.h"
#include "lua/Families.h"

namespace brelm {
namespace {

TEST_F(Families, KnowAndSwitchTheCards) {
  enter();
  begin();
  // Set directly, so that the question for this skill below has a value of its own to return.
  hero()->m_c1skillID = 5;
  // Unknown players and cards give nil or -1 and raise no error. A card that was never switched
  // has been ready since time 0, so its remaining cooldown is minus the current game time.
  // `ChangeFightCard` must stay last, since the expressions before it expect 101 in front.
  expectAll(
      {"W.CCardCurrentTeam()[2] == 103 and W.GetFightTeamIDByRid(rid + 1) == nil",
       "W.GetCardActorList()[0] == hero and W.GetCurHeroActorByRID(-1) == hero and W.GetActorByCardID(101) == hero",
       "W.GetPlayerCard(rid, 102) == W.GetCardActorByCardID(102) and W.GetPlayerCard(rid, 7) == nil",
       "W.GetCardIdx(102, 0) == 1 and W.GetCardIdx(102, -1) == -1 and not W.IsAssistCard(rid, 102)",
       "W.GetPlayerRIDBySerialID(hero.m_SerialID) == rid and W.GetPlayerRIDBySerialID(-5) == -1",
       "W.GetTeammatesCount() == 1 and W.GetFriendsWithoutAssist().Count > 0",
       "W.GetPlayerCardC1SkillID(rid, 0) == 5 and W.GetPlayerCardWeaponInfo(rid, 7) == nil",
       "W.GetPlayCardFeatureResRatio(hero) == -1 and W.GetPlayCardFeatureResRatio(rid, 7) == -1",
       "near(W.GetCardSwitchCD(102), -W.GameRoot_GameTime)", "W.CheckCanSwitchFightCard()",
       "W.GetGuildBossTemaInfo()[1].rid == rid and W.GetGuildBossTemaInfo()[1].name == hero.name",
       "W.ChangeFightCard(102, 0)"});
  expectSoon("W.GetCurrentCardId() == 102 and W.CCardCurrentCard() == 102");
  run(1);
  // One second after the change 101 is still barred, and clearing its cooldown frees it at once.
  // Comparing with nil is a way to call a function without a result inside an expression.
  expectAll({"W.GetCardSwitchCD(101) > 0 and not W.TrySwitchCard(101, false)",
             "W.ClearSwitchCD(101, 0) == nil and W.TrySwitchCard(101, false)"});
  expectSoon("W.GetCurrentCardId() == 101");

  // The experience team is made from `PlayTeamMgr.cards`, which from here on holds 102 alone.
  script("PlayTeamMgr.cards = {102}; W.BaiHuaInBattleChangeTeam(classes.CardTeamType.ExperienceFightTeam)");
  expectSoon("W.GetCurrentCardId() == 102 and W.CCardCurrentTeam().Count == 1");
  run(0.5);
  // The key 2 is the number by which the switch below picks this team. The order in the text
  // matters: 103 is named first and comes to the front.
  script(R"(
    W.CreateMoreCardActorTeam(classes.CardTeamType.MainTeam, rid, {[2] = '103,101'})
    W.SwitchMoreCardActorTeam(rid, 2, false))");
  expectSoon("W.GetCurrentCardId() == 103 and W.CCardCurrentTeam().Count == 2");
  run(0.5);
  script("W.ClearPlayerAndFightInfo()");
  // Without a team the list is nil and the current card -1. Callers have to be ready for both.
  expectAll({"W.CCardCurrentTeam() == nil and W.GetCurrentCardId() == -1 and W.CheckCanCastCombineSkill()"});
  run(0.2);
  // No cards are named here: the team comes from the list set above, so 102 returns.
  script("W.CreateCardActorTeam(classes.CardTeamType.ExperienceFightTeam, -1, false)");
  expectSoon("W.GetCurrentCardId() == 102");

  // The model arrives through the callback, so `soul` is nil for a while and the condition has to
  // test that first. Of the parts looked at, only the one for this place is switched on.
  script("W.LoadCardSoulModel(thing 'frame', 1, 'bg_guajizhandou', function(model) soul = model.transform end)");
  expectSoon(
      "soul ~= nil and soul:find('head_hero').object.activeSelf and not soul:find('air_andi').object.activeSelf");
}

TEST_F(Families, DriveSkillsAndGaugesAndCountWhatTheyDo) {
  // The row is added before the map is entered, so that the battle has it from its beginning.
  addRows("ResComBoList",
          "- {ID: {ID: 104, ComboID: 1}, SkillID: 10106, NeedWeapon: 999, condition: [{type: 9, intParam: [60, 1]}, "
          "{type: 9, intParam: [15, 30]}]}");
  enter();
  begin();
  // The soldier stands within reach of a blow. The boss is further off, so the damage counted
  // below can be compared with the soldier's loss alone.
  name("soldier", spawn(kSoldier, {0, 0, 1.5}));
  name("boss", spawn(kBoss, {3, 0, 7}));
  expectAll(
      {"W.GetHeroSkillCD('B') == 4 and W.GetHeroSkillCD('A') == 0", "W.GetHeroSkillLevel(1) == 1",
       "W.GetCardSkillIsActiveByBeginID(101, 11) and not W.GetCardSkillIsActiveByBeginID(7, 11)",
       "W.GetActorAllSkillInfo(hero, 'A').Count == 4 and W.GetActorAllSkillInfo(hero, '?') == nil",
       "W.GetCSkillId(hero) == -1 and W.CheckCanGuideSkill() and not W.CheckCanRollUp()",
       "W.GetDodgeSkillNeedBlockValue() == 30", "W.GetHeroCurrentBlockValue() > 0",
       "B.ActorAttributeComponent_GetBlockRage(hero) == 1 and not B.ActorAttributeComponent_IsRecoveringBlock(hero)",
       "W.GetActorPABodyStarIDs(boss).Count > 0 and W.GetActorPABodyStarIDs(nil) == nil",
       "W.GetCurStateInfo(boss).m_state == classes.PABodyChangeState.Normal",
       "W.GetActorIsInSurperArmor(hero, boss, 0) and not W.GetActorIsInSurperArmor(hero, soldier, 0)"});

  // Each call moves on to the next target. Once the boss has come up, the following call gives
  // nil, the end of the round, and the one after it the boss again.
  expectSoon("W.GetNextLockTarget(true, false) == boss");
  expectAll({"W.GetNextLockTarget(true, false) == nil and W.GetNextLockTarget(true, false) == boss"});

  script("W.ActorCastSkillCombo(hero, W.GetActorAllSkillInfo(hero, 'B')[0], false)");
  expectSoon("W.GetCSkillId(hero) == 10104 and not W.CheckCanGuideSkill()");
  // Damage alone is not enough to wait for: the skill must also have ended, so that the numbers
  // below no longer change.
  expectSoon("W.CFightInfoSys_GetPlayerTrueDamage(rid) > 0 and W.CheckCanGuideSkill()");
  // An id of -1 is not treated alike everywhere: for the player's damage it is an unknown player
  // with 0, while for a card's level and health it stands for the player himself.
  expectAll(
      {"W.CFightInfoSys_GetPlayerCardTrueDamage(rid, 101) == W.GetActorMaxHp(soldier) - W.GetActorCurrentHp(soldier)",
       "W.CFightInfoSys_GetPlayerDamage(rid) > 0 and W.CFightInfoSys_GetPlayerDamage(-1) == 0",
       "W.CFightInfoSys_GetPlayerCardCastSkillCountData(rid, 101)[0].m_beginID == 11",
       "W.CFightInfoSys_GetPlayerCardFightTime(rid, 101) > 500 and W.CFightInfoSys_GetPlayerCardLevel(-1, 101) == 1",
       "W.CFightInfoSys_GetPlayerCardHP(-1, 101) == W.CFightInfoSys_GetPlayerCardMaxHP(rid, 101)",
       "W.CFightInfoSys_GetPlayerCardExskills(rid, 7).Count == 0", "next(W.GetFightReportInfo()) ~= nil"});

  // Starting from an emptied gauge, 50 fills it by half. That is not enough for 'O', so no skill
  // is running a moment later.
  script("W.ClearActorRage(101); W.AddRageComponentValue(hero, 50); W.HandleSkillByCardID(101, false, 'O')");
  run(0.1);
  expectAll({"W.GetRageProcess(hero) == 0.5 and W.GetCSkillId(hero) == -1"});
  // The same request succeeds once the gauge has been brought to its first step, which shows that
  // only the rage was lacking before.
  script("W.EnsureStageRageInStep(1); W.HandleSkillByCardID(101, false, 'O')");
  expectSoon("W.GetCSkillId(hero) == 10105 and W.GetHeroSkillCDLeft('O') > classes.VInt(7)");
  // A value far above the maximum shows that the gauge stops at full: the progress is 1 and no
  // more.
  script("W.ClearPlayerAttack(); W.SetCombineSkillRage(1 << 30, false)");
  expectAll({"hero.StateType == classes.ActorStateType.Idle", "W.GetCurrentCombineSkillRageProgress() == 1",
             "W.CheckCanCastCombineSkill()"});

  // Three icons stand ready for a combo of two keys. The two in use are centred around 0, which
  // puts the first at -25, and the third is switched off.
  script(R"(
    row = thing 'row'
    for i = 1, 3 do W.BrelmTools_GetOrAddComponent(thing('icon', thing('key' .. i, row)), 'UiSprite') end
    W.SetCombo(row, 'AG'))");
  expectAll({"row:find('key1').localPosition.x == -25 and not row:find('key3').object.activeSelf"});
  // The sample game has no pictures of keys.
  EXPECT_THAT(TestStage::takeErrors(), testing::Each(testing::HasSubstr("not find atlas : skillIcon")));
}

TEST_F(Families, FindActorsAndSteerThem) {
  enter();
  begin();
  SceneActor* soldier = spawn(kSoldier, {0, 0, 6});
  name("soldier", soldier);
  name("animator", soldier->gameObject()->componentInChildren<Animator>());
  name("camera", SceneObject::create("second eye")->addComponent<Camera>());
  // Without an actor the buff goes to the player's card with the given id, here 101, which is the
  // hero. With an actor it goes to that one.
  script(
      "W.AddBuffBySerialId(soldier.m_SerialID, 9001); W.AddBuffToTarget(9004, nil, 101); "
      "W.SetCurrentTargetBoss(soldier)");
  frame();
  // In single precision the cosine of 90 degrees is about -4.37e-8 and not 0. It is multiplied by
  // 1e8, since `near` could not tell it from 0 otherwise. An unknown player's position is
  // infinite, so that it cannot be mistaken for a place on the map.
  expectAll(
      {"W.GameActorManager_GetActorByID(soldier.m_SerialID) == soldier and W.GetActorMonsterData(soldier).m_ID == 201",
       "W.GetActorByBuffID(9001) == soldier and not W.CheckCardActorHasBuff(soldier, 9001) and "
       "W.CheckHeroHasBuff(9004)",
       "W.GetCurrentTargetBossBuffList()[0].m_id == 9001",
       "W.GetActorRootNodeTransform(201).object.name == 'Root_node'",
       "near(W.GetDesVec(soldier, hero).z, 6) and W.GetPlayerPosByRid(-5).x == math.huge",
       "W.GetActorOrignalAttrributeByID(hero, 1) == W.GetActorMaxHp(hero) and W.GetActorOrignalAttrributeByID(hero, "
       "-1) == 0",
       "math.abs(W.BaseUITools_HeroWorldToScreenPos().x) < 20", "near(W.GetBattleLockAngelCos() * 1e8, -4.37)",
       "W.GetAnimaLength(animator, 'idle') > 0 and W.GetAnimaLength(animator, '?') == 0"});
  // The buff list is fetched before the buff is removed, and the start is noted before the hero
  // sets off, as both are compared later.
  script(R"(
    buffs = W.GetActorBuffData(soldier); W.RemoveBuffByTarget(9001, soldier)
    start = W.GetPlayerPos(); W.ActorBehaviorSetNavState(soldier, hero); W.SetCameraTarget(camera))");
  // The list fetched earlier has become empty, so it is the actor's live list and not a copy.
  expectSoon("W.PlayerIsNav() and buffs.Count == 0");
  // The hero walks until he is near the soldier; the distance along z was 6 at first.
  expectSoon("not W.PlayerIsNav() and W.GetDesVec(soldier, hero).z < 2");
  script("W.TranferActor(hero, start.x + 3, start.y, start.z + 4); W.MakeHeroLookAtPos(201); W.HideBoss(false)");
  run(0.5);
  // `HideBoss` takes whether the figure is to be seen: after false the root node is switched off.
  expectAll({"near(W.GetPlayerPos().x, start.x + 3) and math.abs(hero:GetViewEulerAngelY() - 90) < 5",
             "not hero.GameObject.transform:find('Root_node').object.activeSelf"});
  script("W.HideBoss(true); W.SetMainCardToBornPos(rid)");
  expectSoon("near(W.GetPlayerPos().x, start.x)");

  // He comes for the hero, who takes no harm until he is open to it again.
  soldier->SetAIEnable(true);
  // The earlier buff is removed first, so that the invincibility set here is what protects the
  // hero.
  script("W.RemoveBuffByTarget(9004, hero); W.SetHeroInvincible(true, nil); W.SetAIAttackTarget(soldier, hero)");
  // Waiting for the beginning and then for the end of the skill makes sure that a whole blow has
  // been struck before the health is looked at. Otherwise full health would prove nothing.
  expectSoon("W.GetCSkillId(soldier) == 20101");
  expectSoon("W.GetCSkillId(soldier) == -1");
  expectAll({"W.GetActorHpPercent(hero) == 1 and W.GetCurrentTargetBoss() == hero"});
  script("W.SetHeroInvincible(false, hero)");
  EXPECT_TRUE(runUntil([] { return holds("W.GetSceneActorHPRatio(hero) < 1"); }));
  // The health is noted in the same script that stops the AI, so no blow can fall between the two.
  script("W.StopAllAI(true); health = W.GetActorCurrentHp(hero)");
  run(4);
  expectAll({"W.GetActorCurrentHp(hero) == health"});

  // The indices count from 1: 4 is the last of four points, and 5 makes the call fail below. One
  // colour is enough for all the points.
  script(R"(
    local C = classes.Vector2
    chart, points = W.BrelmTools_GetOrAddComponent(thing 'chart', 'UiSprite'), counted(C(0, 0), C(0, 1), C(1, 1), C(1, 0))
    W.DrawAttrMap(points, counted(1, 2, 3, 4), counted(classes.Vector4(1, 0, 0, 1)), chart))");
  expectAll({"not pcall(W.DrawAttrMap, points, counted(1, 2, 3, 5), counted(), chart)"});
}

TEST_F(Families, MakeKillAndReviveMonsters) {
  // The model scale is in thousandths: 1500 shows up below as a scale of 1.5.
  addRows("ResCollectionItemList", "- {ID: 402, canCollectModel: chest, modelScale: 1500}");
  // Borrows the attributes and model of 201 but has an id of its own, so that a search by id finds
  // the scout alone.
  addRows("ResMonsterList", "- {ID: 206, monsterAttrID: 201, monsterModelResourcesID: 201}");
  // Started by hand, since the script that cuts the team down to one card needs a running client
  // and must come before `enter`.
  ASSERT_TRUE(start());
  // Nobody takes over from him when he falls.
  script("Account.PlayAlone(); PlayTeamMgr.cards = {101}");
  enter();
  begin();
  SceneActor* first = spawn(kSoldier, {2, 0, 3});
  name("first", first), name("second", spawn(kSoldier, {-2, 0, 3}));
  name("boss", spawn(kBoss, {0, 0, 9})), name("scout", spawn(206, {0, 0, 5}));
  script("scout:GetMonsterData().m_miniMapGroup = 7");
  // Now one soldier with the id 201 has a single point of health and the other has all of it. So
  // both checks by this id hold, the one for 100 percent and the one for 50.
  first->GetCreatureData()->SetCurrentHP(1);
  // The scout is 5 units away, inside a radius of 6 and outside one of 4. The second argument may
  // be a group or a list of groups; with a further argument, even nil, the list holds monster ids
  // instead.
  expectAll(
      {"W.CheckBossQuality(boss, first) and W.CheckMonsterQuality(boss) and not W.CheckMonsterQuality(first)",
       "W.GetMonsterFightPower(203) > W.GetMonsterFightPower(201) and W.GetMonsterFightPower(7) == 0",
       "W.BioAchCheckMonsterHpValue(201, 100, true) and W.BioAchCheckMonsterHpValue(201, 50, false)",
       "not W.BioAchCheckMonsterHpValue(203, 100, false) and not W.BioAchCheckEnemyMonsterHpValue(203, 100, true)",
       "W.GetMonsterAround(6, 7) == scout and W.GetMonsterAround(4, 7) == nil",
       "W.GetMonsterAround(6, counted(9, 7)) == scout and W.GetMonsterAround(6, counted(206), nil) == scout"});

  // Killing goes by the id that both soldiers share, reviving by the serial ID that only one has.
  // The first therefore stays dead while the second stands with full health, until the next call
  // by id fells him too.
  script("W.SetActorDead(201); W.RebirthActor(second.m_SerialID)");
  expectAll({"W.ActorIsInDeadState(first) and not W.ActorIsInDeadState(second) and W.GetActorHpPercent(second) == 1",
             "W.SetActorDead(201) == nil and W.ActorIsInDeadState(second)"});
  // The scout's serial ID is kept before he is destroyed, as the look-up below needs it. The box
  // is placed 4 units to the left, which its vector from the hero must show.
  script(R"(
    local at = W.GetPlayerPos()
    W.CreateDrop(W.NewCreateMonsterParam(401, 1, boss))
    chest, box = W.CreateCollection(402, at.x + 4, at.y, at.z), W.CreateRogueLikeBoxActor(202, at.x - 4, at.y, at.z)
    coin, gone = thing 'coin', scout.m_SerialID
    W.SetDropRoot(coin.object, boss, '3', 0); W.DestroyActor(scout))");
  expectAll({"W.GameActorManager_GetActorByID(gone) == nil", "coin.object.name == boss.m_SerialID .. '_drop3'",
             "not pcall(W.CreateCollection, 7, 0, 0, 0)", "near(W.GetDesVec(box, hero).x, -4)"});
  // The actor is returned at once and its model follows later, so the game object has to be tested
  // before its scale.
  expectSoon("chest.GameObject ~= nil and near(chest.GameObject.transform.scale.x, 1.5)");
  // Only `CreateDrop` has added an actor of this type. The chest is none, and the coin merely got
  // a new name.
  EXPECT_EQ(GameActorMgr::Instance()->GetActorByType(ActorType::Drop).count(), 1);

  // Setting the health to 0 is followed by a forced death, so that the hero is really in the dead
  // state when the next calls ask about it.
  hero()->GetCreatureData()->SetCurrentHP(0);
  Fight::ForceDeath(hero());
  // The scout has gone: nothing that is said of him means the hero, whom the same calls mean without a name.
  script("W.SetActorIdealState(scout); W.SetHeroInvincible(true, scout); W.AddBuffToTarget(9004, scout, 101)");
  // Nil stands for the hero, who is dead, while a destroyed actor is nobody and gives false. If
  // the two were confused, the buff would have reached the hero.
  expectAll({"W.ActorIsInDeadState(nil) and not W.ActorIsInDeadState(scout) and not W.CheckHeroHasBuff(9004)"});
  // Asked of the actor himself, because `SetHeroInvincible` has no counterpart among the
  // expressions here that would show its effect on him.
  EXPECT_FALSE(hero()->attributeComponent->m_actorStateSnapshot.CheckInControll(EActorControllState::C_Invincible));
  expectAll({"W.ActorIsInDeadState(hero) and W.CFightInfoSys_GetPlayerCardHP(rid, 101) == 0"});
  // Reviving goes by card id and restores full health, not just a part.
  script("W.RebirthHero(101)");
  expectAll({"not W.ActorIsInDeadState(hero) and W.GetActorHpPercent(hero) == 1"});
}

TEST_F(Families, DriveAVehicle) {
  enter();
  begin();
  // The cart is described like a monster placed on a map, with the soldier's id. What makes it a
  // vehicle that the player may board are the last three fields: that it can be driven, its kind
  // and its driver.
  const auto point = make<ReqMapItem>();
  point->m_pointType = static_cast<int>(PointType::PT_Monster);
  point->m_id = kSoldier, point->m_level = 1;
  point->m_position = make<ReqVector3>(hero()->GetPosition() + Vector3(0, 0, 2));
  point->m_rotation = make<ReqVector3>(), point->m_scale = make<ReqVector3>(Vector3::one);
  point->m_canDrive = true;
  point->m_vehicle = static_cast<int>(VehicleType::HuZhanChe);
  point->m_controller = static_cast<int>(DriverType::Player);
  name("cart", GameActorMgrHelper::Instance()->InitNewMonster(point));
  // The vehicle's type is asked only after its game object exists, as the model comes some frames
  // after the actor.
  expectSoon("cart.GameObject ~= nil and W.GetVehicleType(cart) == 2");
  // An empty vehicle answers -1 for its driver and also for its power.
  expectAll({"W.CanDrive(hero, cart) and W.GetVehicleDriverCardId(cart) == -1 and W.GetVehicleCurrPower(cart) == -1"});
  script("W.SetActorDrive(hero, cart, true); W.VehicleFire(cart, '1')");
  run(0.2);
  // While the hero drives there is no current card, so `GetCurrentCardId` gives -1. His card is
  // then known through the vehicle alone, until he gets off and it is 101 again.
  expectAll({"not W.CanDrive(hero, cart) and W.GetVehicleDriverCardId(cart) == 101 and W.GetCurrentCardId() == -1"});
  script("W.SetActorDrive(hero, cart, false)");
  expectAll({"W.GetCurrentCardId() == 101 and W.GetVehicleType(hero) == -1"});
}

TEST_F(Families, RideAndMeetPeopleInTheCity) {
  logIn();
  enter(kCity);
  begin();
  // The people of the city arrive some time after the map, and the calls below take the first of
  // them.
  expectSoon("W.GetSceneNPCActorList().Count > 0");
  // The same card is put on duty twice. The single removal further down leaves none behind, so the
  // second call must not add another actor.
  script(R"(
    W.RotateBackNpc(204); W.PreSwitchScene()
    actors = classes.GameActorMgr.Instance
    for _ = 1, 2 do W.CreateStationCard(102, W.GetPlayerPos() + V(2, 0, 0), V(0, 90, 0)) end)");
  expectAll({"W.GetNPCIDByActor(W.GetSceneNPCActorList()[0]) == 204 and W.GetNPCIDByActor(hero) == 0",
             "actors.m_hasLastHeroMainCityPos", "W.GetMainCityCard() == 101"});
  // The name belongs to the actor on duty: 102 is found by its card id like a card of the team,
  // but carries an addition of its own.
  expectSoon("W.GetActorByCardID(102) ~= nil and W.GetActorByCardID(102).name == 'Swordswoman (on duty)'");
  script("W.RemoveStationCard(102)");
  expectSoon("W.GetActorByCardID(102) == nil");

  // Mounting and dismounting both take time, hence the waits on the flag. The second between them
  // lets the hero be fully mounted before he gets off.
  script("W.RideOnMount()");
  expectSoon("W.m_heroOnMount");
  run(1);
  script("W.RideOffMount()");
  expectSoon("not W.m_heroOnMount");
  script("W.UpSuit(101, 0)");
  // The hero may be missing or without a model while he is dressed anew, so both are tested.
  expectSoon("actors:GetHero() ~= nil and actors:GetHero().GameObject ~= nil");

  // The reply repeats the query, so the text that reaches the callback proves that the path was
  // right and the parameters came through unchanged. The handler must be in place before the
  // request is sent.
  standIn.Web().On("/mount/getgoodses", [](const auto& request) { return standin::WebServer::Reply{request.query}; });
  script("classes.ServersListMgr.Instance:GetServerListData().web_addr = 'http://standin:8080'");
  script("W.CSMountGetGoodsesWWWReq('page=2', function(text) goods = text end)");
  EXPECT_TRUE(await([] { return holds("goods == 'page=2'"); }));
}

}  // namespace

}  // namespace brelm
