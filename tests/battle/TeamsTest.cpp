#include "actors/components/ActorAttributeComponent.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "ai/ActorBehaviorComponent.h"
#include "battle/BattleStage.h"
#include "battle/compete/AutoBattleSys.h"
#include "battle/statistics/CFightInfoSys.h"
#include "battle/statistics/FightInfoReportHelper.h"
#include "battle/teams/BattleContextMgr.h"
#include "client/OnlineStage.h"
#include "combat/damage/DamageEvents.h"
#include "combat/damage/records/CAttackedInfo.h"
#include "combat/damage/records/HurtInfo.h"
#include "core/settings/LayerConstants.h"
#include "schema/wire/battle.h"
#include "schema/wire/cards.h"
#include "schema/wire/shared_cards.h"

namespace brelm {

namespace {

using testing::ElementsAre;

struct TeamsTest : testing::Test, BattleStage {
  static int64_t me() { return Fight::LocalRid(); }
  bool becomesHero(int cardID) {
    return runUntil([=] { return hero()->m_cardID == cardID && hero()->StateType == ActorStateType::Idle; }, 5);
  }
};

TEST_F(TeamsTest, ASwitchTradesPlacesAndTheCardThatLeftMustWait) {
  enter();
  const Vector3 place = hero()->GetPosition();
  ASSERT_TRUE(teams().TrySwitchCard(me(), kHalberdier));
  ASSERT_TRUE(runUntil([] { return hero()->m_cardID == kHalberdier; }, 5));
  EXPECT_THAT(teams().GetFightCardIDList(), ElementsAre(kHalberdier, kSwordsman, kSpearman));
  EXPECT_LT(Vector3::distance(hero()->GetPosition(), place), 0.5f);
  EXPECT_FALSE(teams().GetCardByCardID(kSpearman)->IsInSight());

  ASSERT_TRUE(becomesHero(kHalberdier));
  EXPECT_FALSE(teams().TrySwitchCard(me(), kSpearman));
  EXPECT_TRUE(teams().CheckCanSwitchCard(me(), kSpearman, true));
  run(teams().GetSwitchCardCD(kSpearman).scalar() + 0.1);
  EXPECT_TRUE(teams().TrySwitchCard(me(), kSpearman));
  EXPECT_FALSE(teams().TrySwitchCard(me(), 999));
}

TEST_F(TeamsTest, ACardThatIsStruckWhileItStepsOutKeepsNoMarkOfIt) {
  enter();
  CardActor* leaving = hero();
  SceneActor* soldier = spawn(kSoldier, {0, 0, 1.5f});
  ASSERT_TRUE(teams().TrySwitchCard(me(), kHalberdier));
  ASSERT_EQ(leaving->StateType, ActorStateType::Skill);
  const auto blow = CAttackedInfo::OfDamageRow(20101, soldier->attributeComponent.get());
  leaving->TryChangeState(DamageEvent(HurtInfo::Between(soldier, leaving, blow)));
  ASSERT_EQ(hero()->m_cardID, kHalberdier);
  EXPECT_EQ(leaving->StateType, ActorStateType::Idle);
  EXPECT_TRUE(leaving->attributeComponent->m_actorStateSnapshot.CheckInControll(EActorControllState::C_None));
}

TEST_F(TeamsTest, ACardThatIsSlainWhileItStepsOutHasFallen) {
  for (const bool byABlow : {false, true}) {
    SCOPED_TRACE(byABlow);
    enter();
    ear->forget();
    CardActor* leaving = hero();
    SceneActor* soldier = spawn(kSoldier, {0, 0, 1.5f});
    ASSERT_TRUE(teams().TrySwitchCard(me(), kHalberdier));
    leaving->GetCreatureData()->SetCurrentHP(0);
    const auto blow = CAttackedInfo::OfDamageRow(20101, soldier->attributeComponent.get());
    if (byABlow) leaving->TryChangeState(DamageEvent(HurtInfo::Between(soldier, leaving, blow)));
    ASSERT_TRUE(runUntil([] { return hero()->m_cardID == kHalberdier; }, 1));
    EXPECT_EQ(leaving->StateType, ActorStateType::Dead);
    EXPECT_EQ(heard(EEventType::CardActorFallDown).count(), 1);
  }
}

TEST_F(TeamsTest, WhoeverBecomesTheHeroIsDrawnAsTheHero) {
  enter();
  ASSERT_TRUE(teams().TrySwitchCard(me(), kHalberdier));
  ASSERT_TRUE(becomesHero(kHalberdier));
  CardActor* next = teams().GetCardByCardID(kSpearman);
  EventSys::AddEventNow(EEventType::SimpleSwitchCard, box(kSpearman));
  ASSERT_EQ(hero(), next);
  EXPECT_EQ(next->viewComponent->rendererLayer(), LayerConstants::SafeArea());
}

TEST_F(TeamsTest, WhereSeveralCardsFightOneTakesOverAlsoInAGameWithoutABuffForIt) {
  enter();
  CacheLuaVariable::Shared().m_isMultiActorGame = true;
  teams().MultiActorFightInScenes(me(), true);
  teams().MultiActorFightSwitchCard(me(), kHalberdier);
  EXPECT_EQ(hero()->m_cardID, kHalberdier);
  EXPECT_THAT(TestStage::takeErrors(), testing::IsEmpty());
}

TEST(ForcedSwitch, FetchesTheCardAndOutlivesRefusalsAndStaleAnswers) {
  constexpr CS_CMD kAttributes = CS_CMD::CS_LOGIC_CMD_GET_CARD_ATTR;
  OnlineStage client;
  client.Game().On(kAttributes, nullptr);
  ASSERT_TRUE(client.start());
  client.script("Account.PlayAlone(); PlayTeamMgr.cards = {101}");
  client.enter();
  BattleTeamMgr& teams = *BattleTeamMgr::Instance();
  const auto force = [&](int card) {
    return teams.TrySwitchCardForce(CardTeamType::MainTeam, Fight::LocalRid(), card, true);
  };
  const auto answer = [&](size_t request, int card, int error = 0) {
    ASSERT_TRUE(client.await([&] { return client.Game().Requests(kAttributes).size() == request; }));
    const auto body = make<SCPackageBody>();
    body->cardAttrInfoMsg = make<CardAttrInfoMsg>();
    body->cardAttrInfoMsg->cards = {BattleContextMgr::CreateNewCardItem(CardTeamType::MainTeam, card)};
    client.Game().Requests(kAttributes).back().Answer(body, error);
    // Answers come in order: once the next one is here, this one has been dealt with.
    const auto isThrough = std::make_shared<bool>();
    CNetSys::SendNetMsg(
        CS_CMD::CS_LOGIC_CMD_GET_ACC, nullptr, [=](const Ptr<SCPackage>&) { *isThrough = true; }, nullptr, true);
    ASSERT_TRUE(client.await([&] { return *isThrough; }));
  };
  EXPECT_FALSE(force(client.kSwordsman)) << "there is no server to ask";

  client.logIn();
  client.script("Account.PlayAlone()");
  ASSERT_TRUE(force(client.kSwordsman));
  EXPECT_FALSE(force(client.kHalberdier)) << "one at a time";
  answer(1, client.kSwordsman, 7);
  EXPECT_THAT(TestStage::takeErrors(), testing::Contains(testing::HasSubstr("GET_CARD_ATTR error:7")));

  ASSERT_TRUE(force(client.kSwordsman));
  answer(2, client.kSwordsman);
  ASSERT_TRUE(client.runUntil([&] { return client.hero()->m_cardID == client.kSwordsman; }, 3));

  ASSERT_TRUE(client.runUntil([&] { return force(client.kHalberdier); }, 3));
  teams.Clear();
  answer(3, client.kHalberdier);
  EXPECT_FALSE(BattleContextMgr::Instance()->GetCardServerAttribute(Fight::LocalRid(), client.kHalberdier));
  EXPECT_TRUE(BattleContextMgr::Instance()->GetCardServerAttribute(Fight::LocalRid(), client.kSpearman));
}

TEST(OwnCards, WithoutTheFirstOfThemABattleEndsInsteadOfLoadingForGood) {
  constexpr CS_CMD kAttributes = CS_CMD::CS_LOGIC_CMD_GET_CARD_ATTR;
  OnlineStage client;
  client.Game().On(kAttributes, [](const standin::GameServer::Request& request) {
    const auto body = make<SCPackageBody>();
    body->cardAttrInfoMsg = make<CardAttrInfoMsg>();
    body->cardAttrInfoMsg->cards = {make<cardItem>()};
    body->cardAttrInfoMsg->cards[0]->id = OnlineStage::kSwordsman;
    request.Answer(body);
  });
  ASSERT_TRUE(client.start());
  client.script("Account.PlayAlone(); PlayTeamMgr.cards = {101, 102}");
  client.enter();
  client.logIn();
  client.script("Account.PlayAlone()");
  bool hasEnded = false;
  EventSys::AddHandler(EEventType::Dungeon_End, [&](auto&&...) { hasEnded = true; });
  client.script("classes.WrapSys.CreateCardActorTeam(classes.CardTeamType.MainTeam, -1, false)");
  EXPECT_TRUE(client.await([&] { return hasEnded; }));
  EXPECT_EQ(client.Game().Requests(kAttributes).size(), 3u);
  EXPECT_THAT(TestStage::takeErrors(), testing::Contains(testing::HasSubstr("does not send the attributes")));
}

TEST_F(TeamsTest, TheFallenGoToTheBackAndTheLastOneLosesTheDungeon) {
  enter();
  slay(hero());
  ASSERT_TRUE(becomesHero(kSwordsman));
  EXPECT_THAT(teams().GetFightCardIDList(), ElementsAre(kSwordsman, kHalberdier, kSpearman));
  slay(hero());
  ASSERT_TRUE(becomesHero(kHalberdier));
  EXPECT_THAT(heard(EEventType::Dungeon_End), testing::IsEmpty());
  slay(hero());
  ASSERT_TRUE(runUntil([&] { return ear->has(EEventType::Dungeon_End, "1"); }));
  // An arrow that is still on its way, or poison, takes the last enemy; and the clock runs out.
  for (const int result : {0, 1}) EventSys::AddEventNow(EEventType::SceneFinish, box(result));
  run(1);
  EXPECT_THAT(heard(EEventType::Dungeon_End), ElementsAre("1")) << "a defeat stands";
  // As a combined skill hands its caster back, also if he has fallen in it.
  EventSys::AddEventNow(EEventType::EnableCard, hero(), box(true));
  EXPECT_EQ(hero()->m_attackedCampFlag, 0) << "nobody aims at a corpse";

  teams().StartReviveCardByType(0, 2);
  ASSERT_TRUE(runUntil([&] { return ear->has(EEventType::Dungeon_End, "0"); })) << "the victory has waited";
  EXPECT_EQ(hero()->m_cardID, kHalberdier);
  EXPECT_THAT(teams().GetFightCardIDList(), ElementsAre(kHalberdier, kSpearman, kSwordsman));
  EXPECT_EQ(hero()->HPRatio(), VInt::One);
  EXPECT_NE(hero()->m_attackedCampFlag, 0);
  const auto& report = FightInfoReportHelper::Instance()->GetReportDataTable();
  EXPECT_EQ(report.valueOr("MilitaryReliveCount", ""), "103:1.00");
  EXPECT_EQ(report.valueOr("MilitaryDeadCount", ""), "101:1.00,102:1.00,103:1.00");
}

TEST_F(TeamsTest, APlayersDataNamesHisFirstCardAndHisAccount) {
  enter();
  const auto player = make<AreaDetailInfo>();
  player->rid = 5'000'000'007;
  player->cur_cid = kSwordsman;
  for (const int id : {kSpearman, kSwordsman})
    player->cards.add(BattleContextMgr::CreateNewCardItem(CardTeamType::MainTeam, id));
  player->pets = {make<petItem>()};
  player->pets[0]->name = "Rex";
  BattleContextMgr& context = *BattleContextMgr::Instance();
  context.AddPlayerNetData(player);
  EXPECT_EQ(context.GetPlayerOpenID(player->rid), "");
  player->pets[0]->name = R"({"openid": "abc"})";
  EXPECT_EQ(context.GetRidByOpenID("abc"), player->rid);

  context.CreatePlayers();
  context.AddPlayerNetData(player);
  context.CreatePlayers();
  EXPECT_THAT(teams().GetFightCardIDList(player->rid), ElementsAre(kSwordsman, kSpearman));
  EXPECT_EQ(Fight::Actors().GetActorByType(ActorType::Player).count(), 5);

  EXPECT_EQ(teams().TeamLeader(), me());
  EventSys::AddEventNow(EEventType::OnPlayerOffLine, box(me()));
  EXPECT_EQ(teams().TeamLeader(), player->rid);
  EventSys::AddEventNow(EEventType::OnPlayerQuit, box(player->rid));
  run(0.1);
  EXPECT_EQ(Fight::Actors().GetActorByType(ActorType::Player).count(), 3);
}

TEST_F(TeamsTest, AutoBattleFightsYieldsToInputAndComesBack) {
  enter();
  AutoBattleSys& automatic = *AutoBattleSys::Instance();
  spawn(kSoldier, {0, 0, 4});
  script("classes.AutoBattleSys.Instance:ChangeAutoBattleState(true)");
  ASSERT_TRUE(runUntil([] { return CFightInfoSys::Instance()->GetPlayerKillCount(me()) == 1; }));
  EXPECT_GT(CFightInfoSys::Instance()->m_finishLevelData().m_chainCombo, 0);

  automatic.HandlePlayerInput(true);
  run(1.5);
  automatic.HandlePlayerInput(true);
  run(1.5);
  EXPECT_FALSE(hero()->behaviorComponent->EnableAI());
  run(0.6);
  EXPECT_TRUE(hero()->behaviorComponent->EnableAI());
  EXPECT_THAT(heard(EEventType::ChangeAutoBattleState), ElementsAre("false", "false", "true"));
  EXPECT_EQ(CFightInfoSys::Instance()->m_finishLevelData().m_chainCombo, 0) << "the chain has broken meanwhile";
}

TEST_F(TeamsTest, TheLockGoesRoundTheNearBosses) {
  enter();
  spawn(kSoldier, {1, 0, 1});
  SceneActor *second = spawn(kBoss, {0, 0, 6}), *first = spawn(kBoss, {3, 0, 2});
  spawn(kBoss, {0, 0, 11.5f});
  run(0.1);
  const auto next = [](bool goesRound) { return CFightInfoSys::Instance()->GetNextLockTarget(true, goesRound); };
  List<SceneActor*> locked;
  for (const bool goesRound : {true, true, true, false, false, false}) locked.add(next(goesRound));
  EXPECT_THAT(locked, ElementsAre(first, second, first, second, nullptr, first));
}

TEST_F(TeamsTest, TheReportHasEveryKeyAndSumsRoundedValues) {
  enter();
  FightInfoReportHelper& report = *FightInfoReportHelper::Instance();
  for (int i = 0; i < 3; ++i) report.AddReportDataValue(FightInfoKey::MonsterMoveTotal, 0.004);
  for (const double damage : {7.0, 3.0, 5.0})
    report.UpdateCardForMinValue({FightInfoSpecialKey::MilitaryATKMin, 2}, kSpearman, damage);
  const auto& table = report.GetReportDataTable();
  EXPECT_EQ(table.count(), 125 + 1);
  EXPECT_EQ(table.valueOr("MonsterMoveTotal", ""), "0.00");
  EXPECT_EQ(table.valueOr("MilitaryATKMin_2", ""), "101:3.00");
}

}  // namespace

}  // namespace brelm
