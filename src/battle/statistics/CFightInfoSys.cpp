// The system's life, its events and its tick, and what it counts for the level and the pass.
#include "battle/statistics/CFightInfoSys.h"
#include "actors/LockStepRoles.h"
#include "battle/Fight.h"
#include "battle/compete/FightLockTargetHelper.h"
#include "battle/flow/SceneBaseMonsterComponent.h"
#include "combat/damage/records/DamageInfo.h"
#include "core/settings/ConstantsData.h"
#include "core/systems/SystemManager.h"
#include "lua/calls/PvpCalls.h"
#include "lua/calls/ServiceCalls.h"
#include "net/lockstep/LockStepNetMsgLogic.h"

namespace brelm {

namespace {

constexpr int kStatisticsUpdateOrder = 110;
constexpr int kChainBreakTime = 2000003;

int currentPass() {
  const auto& flow = Fight::Map().m_monsterComponent;
  const auto state = flow ? flow->getCurrentState() : nullptr;
  return state ? state->pass : 1;
}

int sumOfCounts(const OrderedMap<int, int>& counts) {
  int sum = 0;
  for (const auto& [key, count] : counts) sum += count;
  return sum;
}

int countIn(const OrderedMap<int, OrderedMap<int, int>>& groups, int group, int key) {
  const auto* counts = groups.get(group);
  return counts ? counts->valueOr(key, 0) : 0;
}

int chainStep(bool isTriple) { return isTriple ? 3 : 1; }

}  // namespace

CFightInfoSys::CFightInfoSys() : m_lockTargetHelper(make<FightLockTargetHelper>()) {}
CFightInfoSys::~CFightInfoSys() = default;

void CFightInfoSys::Init() {
  SetExecuteOrder(SystemModuleType::Updateable, kStatisticsUpdateOrder);
  m_lockTargetHelper->Init();
  m_chainCombDur = ConstantsData::GetThousandthsVInt(kChainBreakTime);
  ObserveLevel();
  ObserveCards();
  SystemManager::Instance()->RegisterUpdateLogic(bind(this, &CFightInfoSys::UpdateLogic));
}

void CFightInfoSys::ObserveLevel() {
  using enum EEventType;
  const auto on = [this](EEventType event, auto handler) { EventSys::AddHandler(event, weakly(this, handler)); };
  const auto lock = [this](EventArg actor, EventArg) { SetLockTarget(argAs<SceneActor>(actor), true); };

  on(ComboAdd, [this](EventArg beHit, EventArg isTriple) {
    this->ComboAdd(argFlag(beHit).value_or(false), argFlag(isTriple).value_or(false));
  });
  on(ChangeActorTeam, lock);
  on(ActorInSight, lock);
  on(Dungeon_End, [this](EventArg, EventArg) {
    if (m_level.finish.m_gameEndTime == 0) saveGameEndTime();
  });
  on(UI_Msg_HideOrShowPlayUI, [this](EventArg hide, EventArg) {
    if (const auto isHidden = argFlag(hide)) m_level.m_isShowPlayUI = !*isHidden;
  });
  on(PlayMovie, [this](EventArg, EventArg) { m_level.m_isPlayingMovie = true; });
  on(SceneTrigger_MoviePlay_Finish, [this](EventArg, EventArg) { m_level.m_isPlayingMovie = false; });
  on(DamageStatistics, [this](EventArg damage, EventArg) {
    if (const auto* info = argAs<DamageInfo>(damage)) HandleAddDamageInfo(*info);
  });
  on(OnPlayerQuit, &CFightInfoSys::HandlePlayerQuit);
  on(SceneMarkButtonTrigger, &CFightInfoSys::HandleSceneMarkButtonTrigger);
}

void CFightInfoSys::Release() {
  m_lockTargetHelper->Release();
  EventSys::RemoveHander(this);
}

void CFightInfoSys::Reset() {
  resetFightType();
  Clear();
}

void CFightInfoSys::Clear() {
  m_lockTargetHelper->Clear();
  resetFinishLevelData();
  m_battle = {};
}

void CFightInfoSys::resetFinishLevelData() {
  const Level past = std::exchange(m_level, {});
  CSCallLua::FriendShipSys_ResetFightData();
  CSCallLua::BioAchFightInfoSys_Reset();
  for (const auto& [serialID, stay] : past.pets) Fight::Creator().Destroy(serialID);
}

// ---- The tick

void CFightInfoSys::Update() {
  if (!Fight::IsLockStep()) Step(Fight::FrameTime(), Fight::Map().m_showTacticSkill);
}

void CFightInfoSys::UpdateLogic(const VInt& deltaTime) { Step(deltaTime, true); }

void CFightInfoSys::Step(VInt deltaTime, bool refillsGauges) {
  CheckChainComb(deltaTime);
  UpdateSendEvent();
  if (refillsGauges) UpdateTacTicSkillValue1(deltaTime);
  UpdatePetActor1();
}

void CFightInfoSys::CheckChainComb(VInt deltaTime) {
  if (Fight::Level() != ELevelStateType::Level_Normal) return;
  CFinishLevelData& own = m_level.finish;
  const bool isWatching = m_level.m_isShowPlayUI && !m_level.m_isPlayingMovie;
  const bool hasBegun = own.m_gameStartTime != 0 || Fight::IsLockStep();

  // Buffs read these chains, so in lockstep they must not depend on what this client shows.
  if (hasBegun && (isWatching || Fight::IsLockStep())) {
    for (auto& [serialID, chain] : m_level.m_playerChainComboDic) {
      chain.m_noComboAddTime += deltaTime;
      if (chain.m_noComboAddTime >= m_chainCombDur) chain.m_chainCombo = 0;
    }
  }

  if (!isWatching) return;
  own.m_noComboAddTime += deltaTime;
  if (!hasBegun || own.m_noComboAddTime < m_chainCombDur || own.m_chainCombo <= 0) return;
  own.m_chainCombo = 0;
  if (!LockStepNetMsgLogic::IsInStartingPhase()) EventSys::AddEventNow(EEventType::UI_Msg_HideComboPopup);
  EventSys::AddEventNow(EEventType::ClearChainCombo);
}

void CFightInfoSys::UpdateSendEvent() {
  if (std::exchange(m_level.m_needSendUpdateDamageEvent, false)) {
    for (auto& [rid, player] : m_level.m_playerFightData) {
      if (std::exchange(player.m_needSendDamageEvent, false))
        EventSys::AddEventNow(EEventType::OnPlayerDamageChange, box(rid), box(player.m_totalTrueDamage));
    }
  }
  if (LockStepNetMsgLogic::IsInStartingPhase()) return;
  const CFinishLevelData& own = m_level.finish;
  if (std::exchange(m_level.m_needSendComboAddEvent, false))
    EventSys::AddEventNow(EEventType::UI_Msg_AddComboPopup, box(own.m_chainCombo), box(false));
  if (std::exchange(m_level.m_needSendBeHitComboAddEvent, false))
    EventSys::AddEventNow(EEventType::UI_Msg_AddComboPopup, box(own.m_playerBeHitTime), box(true));
  if (std::exchange(m_level.m_needSendKillMonsterEvent, false))
    EventSys::AddEventNow(EEventType::UI_Msg_KillMonsterAdd, box(own.m_killMonsterCount));
}

// ---- The level

void CFightInfoSys::FightInitOver() {
  m_level.finish.m_gameStartTime = Fight::Time().scalar();
  EventSys::AddEventNow(EEventType::BioAch_FightInitOver);
  CSCallLua::ShowBattleUI();
}

void CFightInfoSys::saveGameEndTime() { m_level.finish.m_gameEndTime = Fight::Time().scalar(); }

bool CFightInfoSys::CheckDungeonIsFinish() const {
  return Fight::Level() == ELevelStateType::Level_CountDown || Fight::Level() == ELevelStateType::Level_WaitAccount;
}

void CFightInfoSys::ComboAdd(bool beHit, bool isTriple) {
  CFinishLevelData& own = m_level.finish;
  if (beHit) {
    ++own.m_playerBeHitTime;
    EventSys::AddEvent(EEventType::PlayerBeHit);
    m_level.m_needSendBeHitComboAddEvent = true;
  } else {
    own.m_noComboAddTime = VInt::zero;
    own.m_chainCombo += chainStep(isTriple);
    m_level.m_needSendComboAddEvent = true;
  }
}

void CFightInfoSys::PlayerComboAdd(int64_t serialID, bool isTriple) {
  PlayerChainCombo& chain = m_level.m_playerChainComboDic[serialID];
  chain.m_noComboAddTime = VInt::zero;
  chain.m_chainCombo += chainStep(isTriple);
}

int CFightInfoSys::GetPlayerChainCombo(int64_t serialID) const {
  return m_level.m_playerChainComboDic.valueOr(serialID, {}).m_chainCombo;
}

void CFightInfoSys::HandlePlayerQuit(EventArg rid, EventArg) {
  if (argNumber(rid) != Fight::LocalRid() || !isOnMap(MapKind::CARDCOMPETE)) return;
  m_level.finish.m_killMonsterCount = 0;
  m_level.m_needSendKillMonsterEvent = true;
}

void CFightInfoSys::CountMonsterHit(int monsterID) {
  if (m_level.m_countedMonsterHitSet.add(monsterID))
    EventSys::AddEventNow(EEventType::MonsterBeAttacked, box(monsterID));
}

void CFightInfoSys::HandleSceneMarkButtonTrigger(EventArg mark, EventArg) {
  const Box* id = argAs<Box>(mark);
  if (id && id->isNumber()) m_battle.m_sceneMarkTriggerTable.add(static_cast<int>(id->toInt64()));
}

void CFightInfoSys::HandleAddDamageInfo(const DamageInfo& info) {
  m_battle.m_hurtDic[static_cast<int>(info.damageType)][info.ID] += info.DamageValue;
}

int CFightInfoSys::GetDamageValueToHero(DamageType damageType, int actorID) const {
  return countIn(m_battle.m_hurtDic, static_cast<int>(damageType), actorID);
}

void CFightInfoSys::HandelHeroFight() { m_lastFightTime = Fight::Time(); }

void CFightInfoSys::RecordPlayerLastHitTarget(BaseSceneActor* attacker, BaseSceneActor* attacked) {
  const auto* card = dynamic_cast<CardActor*>(attacker);
  if (!card || !attacked) return;
  m_lastFightTime = Fight::Time();
  if (isOnMap(MapKind::TEAMPVE_MJ)) m_battle.m_playerLastHitTarget[card->Rid()] = attacked->m_SerialID;
}

int CFightInfoSys::GetPlayerKillMonsterQualityCount(int quality) const {
  const Counts& kills = m_battle.m_playerkillMonsterQualityNum;
  return quality > 0 ? kills.valueOr(quality, 0) : sumOfCounts(kills);
}

// ---- The current pass

void CFightInfoSys::HandlePassCastSkillTimes(int skillBeigin) {
  ++m_battle.m_passCastSkillTimes[currentPass()][skillBeigin];
  EventSys::AddEventNow(EEventType::PassActorCastSkillTimes);
}

int CFightInfoSys::GetPassCastSkillTimes(int skillBeigin) const {
  return countIn(m_battle.m_passCastSkillTimes, currentPass(), skillBeigin);
}

void CFightInfoSys::HandlePassDamageBlockSuccessTimes(BaseSceneActor* sceneActor, int damageID) {
  const auto* card = dynamic_cast<CardActor*>(sceneActor);
  if (!LockStepRoles::IsHeroHere(card) || !Fight::Map().m_monsterComponent) return;
  ++m_battle.m_passDamageBlockSuccTimes[currentPass()][damageID];
  EventSys::AddEventNow(EEventType::PassDamageBlockSuccTimes);
}

int CFightInfoSys::GetPassDamageBlockSuccessTimes(int damageID) const {
  const Counts* blocks = m_battle.m_passDamageBlockSuccTimes.get(currentPass());
  if (!blocks) return 0;
  return damageID != 0 ? blocks->valueOr(damageID, 0) : sumOfCounts(*blocks);
}

void CFightInfoSys::HandlePassGuardCount() {
  ++m_battle.m_passGuardCount[currentPass()];
  EventSys::AddEventNow(EEventType::PassGuardCount);
}

int CFightInfoSys::GetPassGuardCount() const { return m_battle.m_passGuardCount.valueOr(currentPass(), 0); }

// ---- Lock targets

SceneActor* CFightInfoSys::GetNextLockTarget(bool lockTargetDistanceFirst, bool lockTargetReleaseMode) {
  return m_lockTargetHelper->GetNextTarget(lockTargetDistanceFirst, lockTargetReleaseMode);
}

void CFightInfoSys::ClearChooseTargetList() { m_lockTargetHelper->ClearChooseTargetList(); }

bool CFightInfoSys::JudgeIsInOutOfFight(SceneActor* actor, bool isLocked) const {
  return m_lockTargetHelper->JudgeIsInOutOfFight(actor, isLocked);
}

void CFightInfoSys::SetLockTarget(SceneActor* actor, bool isLock) {
  isLock ? m_lockTargetHelper->SetLockTarget(actor) : m_lockTargetHelper->SetUnLockTarget(actor);
}

}  // namespace brelm
