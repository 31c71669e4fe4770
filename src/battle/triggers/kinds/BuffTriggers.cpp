#include "battle/triggers/kinds/BuffTriggers.h"
#include "ai/ActorBehaviorComponent.h"
#include "ai/agent/BrBehaviorTree.h"
#include "battle/Fight.h"
#include "battle/teams/BattleTeamMgr.h"
#include "combat/buffs/BuffBaseData.h"
#include "map/MapPoint.h"

namespace brelm {

namespace {

constexpr int kEveryBoss = -1;

bool isEntranceCopy(const SceneActor* actor) { return actor->pointType() == PointType::PT_BossCome; }

}  // namespace

bool ChangeBuffTrigger::Execute() {
  List<SceneActor*> targets = Fight::Monsters(Number(1));
  if (Number(1) == 0) {
    // Each client of a lockstep battle does it for its own player, so all must do it for all.
    BattleTeamMgr& teams = *BattleTeamMgr::Instance();
    const List<CardActor*> cards = Fight::IsLockStep() ? teams.GetAllPlayerFightCards() : teams.GetFightCards();
    targets.assign(cards.begin(), cards.end());
  }
  targets.removeIf(isEntranceCopy);
  for (SceneActor* target : targets) Flag(0) ? Fight::AddBuff(target, Number(2)) : target->HanleRemoveBuff(Number(2));
  return false;
}

void BossBuffCountdown::Begin() {
  leftTime = countDown = Number(0);
  Show();
}

bool BossBuffCountdown::CountDown(VInt deltaTime) {
  leftTime -= deltaTime;
  if (std::exchange(countDown, Fight::WholeSeconds(leftTime)) != Fight::WholeSeconds(leftTime)) Show();
  return leftTime <= VInt::zero;
}

void BossBuffCountdown::Show() const {
  EventSys::AddEvent(EEventType::UI_Msg_BossAddBuffCountDown, box(countDown), box(static_cast<float>(Number(0))));
}

// ---- Once

bool BossAddBuffTimerTrigger::Prepare() {
  Listen(EEventType::UI_Msg_ClearBossAddBuffCountDown, &BossAddBuffTimerTrigger::HandleStopCountDown);
  Listen(EEventType::BossDoorActiveRid, &BossAddBuffTimerTrigger::SetBossDoorActiveRid);
  return true;
}

bool BossAddBuffTimerTrigger::AreMyBosses(EventArg ids) const {
  return argText(ids) && Fight::AreSameIDs(*argText(ids), Text(0));
}

void BossAddBuffTimerTrigger::HandleStopCountDown(EventArg ids, EventArg) {
  if (AreMyBosses(ids)) EndExecute();
}

void BossAddBuffTimerTrigger::SetBossDoorActiveRid(EventArg ids, EventArg player) {
  if (const int64_t opener = argNumber(player).value_or(0); opener != 0 && AreMyBosses(ids)) rid = opener;
}

bool BossAddBuffTimerTrigger::Execute() {
  EventSys::AddEventNow(EEventType::UI_Msg_Mijng_WarBegin);
  EventSys::AddEventNow(EEventType::MiJingDamageRankReSet);
  HandleActiveBoss();
  if (Number(0) <= 0) {
    CountDownReached();
    return false;
  }
  m_curState = Fight::State() ? Fight::State()->Copy() : nullptr;
  Begin();
  return true;
}

void BossAddBuffTimerTrigger::HandleActiveBoss() const {
  auto* opener = dynamic_cast<SceneActor*>(Fight::Actors().GetLockStepActorByUniqueID(rid));
  for (const int id : Fight::ParseList(Text(0))) {
    for (const SceneActor* boss : Fight::Monsters(id)) {
      if (BrBehaviorTree* agent = boss->behaviorComponent ? boss->behaviorComponent->AIAgent() : nullptr)
        agent->SetTarget(opener);
    }
  }
}

void BossAddBuffTimerTrigger::Update(VInt deltaTime) {
  const bool isBoundToState = m_mapItem && (m_mapItem->m_pass != -1 || m_mapItem->m_batch != -1);
  if (isBoundToState && m_curState && !m_curState->Equals(Fight::State().get())) return EndExecute();
  if (CountDown(deltaTime)) CountDownReached();
}

void BossAddBuffTimerTrigger::CountDownReached() {
  for (const int id : Fight::ParseList(Number(1) != 0 ? Text(0) : "")) {
    for (SceneActor* boss : Fight::Monsters(id)) Fight::AddBuff(boss, Number(1));
  }
  EndExecute();
}

// ---- At every stage

bool BaiHuaAddBuffToBossTrigger::Execute() {
  using Self = BaiHuaAddBuffToBossTrigger;
  for (const EEventType event : {EEventType::EnterNextGuanKa, EEventType::UI_Msg_BaiHuaReStartEnterNextState})
    Listen(event, &Self::HandleEnterNextGuanKa);
  for (const EEventType event : {EEventType::FinshLastGuanKa, EEventType::UI_Msg_BaiHuaClearBossInfo})
    Listen(event, &Self::ForceClearBuffInfo);
  Listen(EEventType::UI_Msg_RemoveBuff, &Self::ClearBuffInfo);
  return true;
}

void BaiHuaAddBuffToBossTrigger::HandleEnterNextGuanKa(EventArg, EventArg) {
  curStateIsOver = false;
  Begin();
}

void BaiHuaAddBuffToBossTrigger::Update(VInt deltaTime) {
  if (curStateIsOver || !CountDown(deltaTime)) return;
  curStateIsOver = true;
  for (const int id : Fight::ParseList(Number(1) != 0 ? Text(0) : "")) {
    for (SceneActor* boss :
         id == kEveryBoss ? Fight::Actors().GetAllBossEnemys(CampType::RedCamp) : Fight::Monsters(id)) {
      if (!isEntranceCopy(boss)) Fight::AddBuff(boss, Number(1));
    }
    m_hasGivenBuff |= id != 0;
  }
}

void BaiHuaAddBuffToBossTrigger::ClearBuffInfo(EventArg buff, EventArg actor) {
  const auto* lost = argAs<BuffBaseData>(buff);
  if (!m_hasGivenBuff || !lost || lost->m_id != Number(1)) return;
  const List<int> bosses = Fight::ParseList(Text(0));
  if (bosses.contains(kEveryBoss) || bosses.contains(Fight::MonsterID(argAs<BaseSceneActor>(actor))))
    ForceClearBuffInfo(nullptr, nullptr);
}

void BaiHuaAddBuffToBossTrigger::ForceClearBuffInfo(EventArg, EventArg) {
  curStateIsOver = true;
  m_hasGivenBuff = false;
  EventSys::AddEvent(EEventType::UI_Msg_ClearBossAddBuffCountDown);
  if (Fight::Type() == FightType::TYPE_Greatsecret) EndExecute();
}

void BaiHuaAddBuffToBossTrigger::EndExecute() {
  BaseSceneTrigger::EndExecute();
  StopListening();
}

}  // namespace brelm
