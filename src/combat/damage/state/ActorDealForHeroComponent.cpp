#include "combat/damage/state/ActorDealForHeroComponent.h"

#include <algorithm>
#include <utility>

#include "actors/GameActorMgr.h"
#include "actors/SceneActor.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/ActorController.h"
#include "actors/creation/CreateActorParam.h"
#include "actors/kinds/CardActor.h"
#include "battle/statistics/KillInfo.h"
#include "combat/buffs/ActorBuffComponent.h"
#include "combat/buffs/Buff.h"
#include "combat/damage/FightRecords.h"
#include "combat/damage/Fighter.h"
#include "combat/damage/records/HurtInfo.h"
#include "combat/damage/records/Thousandths.h"
#include "combat/damage/state/ActorCreatureComponent.h"
#include "core/events/EventSys.h"
#include "core/settings/ConstantsData.h"
#include "core/time/GameTime.h"
#include "engine/base/SharedLogic.h"
#include "engine/math/Vector3.h"
#include "lua/CSCallLua.h"
#include "lua/CacheLuaVariable.h"
#include "math/VInt.h"
#include "schema/enums/EEventType.h"
#include "schema/enums/MapKind.h"
#include "schema/enums/PointType.h"
#include "view/audio/AudioSys.h"

namespace brelm {

void ActorDealForHeroComponent::Initialize() {
  using enum EEventType;
  using Self = ActorDealForHeroComponent;
  m_arrow = {};
  _lastRuningTime = 0;
  IsFightLoading = !GetOwner()->m_isMyCard;
  if (IsFightLoading) return;
  for (const EEventType begin : {UI_Msg_PeerlessBegin, SceneTrigger_PlayerPlayAnim_Start})
    EventSys::AddHandler(begin, bind(this, &Self::HideArrow));
  for (const EEventType end : {UI_Msg_PeerlessEnd, SceneTrigger_PlayerPlayAnim_Finish})
    EventSys::AddHandler(end, bind(this, &Self::ShowArrow));
  EventSys::AddHandler(ChangeToFullSpeedRun, bind(this, &Self::HandleChangeToFullSpeed));
  EventSys::AddHandler(EnterMap, bind(this, &Self::LoadingEnder));
  EventSys::AddHandler(UI_Msg_LoadingComplete, bind(this, &Self::LoadingLeave));
}

void ActorDealForHeroComponent::UnInitialize() {
  ActorCreatureComponent::UnInitialize();
  EventSys::RemoveHander(this);
  if (GetOwner()->m_ActorController)
    GetOwner()->m_ActorController->UnRegisterLateUpdate(bind(this, &ActorDealForHeroComponent::UpdateArrow));
}

void ActorDealForHeroComponent::InitData(const Ptr<CreateActorParam>& data) {
  ActorCreatureComponent::InitData(data);
  m_getHurtTimeDic.clear();
  m_farBoss = nullptr;
}

void ActorDealForHeroComponent::Update(float) {
  if (!IsFightLoading) AudioSys::Instance()->PlayBattleNoisy();
  CheckBossBar();
}

// ---- Hurts and death

void ActorDealForHeroComponent::OnUpdateHurt(SceneActor* attacker, const Ptr<HurtInfo>& hurt) {
  FightRecords::TellCardHealth(GetOwner());
  if (attacker) m_getHurtTimeDic[attacker->m_SerialID] = GameActorMgr::m_fActorTime();
  ActorCreatureComponent::OnUpdateHurt(attacker, hurt);
}

void ActorDealForHeroComponent::HandleCountKillMsg(SceneActor* killer, const Ptr<HurtInfo>& hurt) {
  constexpr int kAssistKillTimeThreshold = 2092006;
  if (!killer || m_hasCountKill) return;
  ActorCreatureComponent::HandleCountKillMsg(killer, hurt);
  if (!Fighter::AsCard(killer)) return;

  const GameActorMgr& actors = *GameActorMgr::Instance();
  const Ptr<PlayerKillInfo> kill = make<PlayerKillInfo>();
  kill->m_killerActor = Fighter::AsCard(killer);
  kill->m_deadActor = Fighter::AsCard(GetOwner());
  const VInt earliest = GameActorMgr::m_fActorTime() - VInt(ConstantsData::GetValue(kAssistKillTimeThreshold));
  for (const auto& [serialID, time] : std::exchange(m_getHurtTimeDic, {})) {
    CardActor* helper = Fighter::AsCard(actors.GetActorByID(serialID));
    if (helper && helper != killer && time >= earliest) kill->m_damageAssistActor.add(helper);
  }
  for (const Ptr<Buff>& buff : killer->buffComponent ? killer->buffComponent->BuffList() : List<Ptr<Buff>>()) {
    CardActor* helper = Fighter::AsCard(buff->m_sourceActor);
    if (helper && helper != killer && !actors.CheckIsEnemy(helper, killer)) kill->m_buffAssistActor.add(helper);
  }
  EventSys::AddEventNow(EEventType::OnPlayerKillPlayer, kill);
}

void ActorDealForHeroComponent::HandleDeath() {
  constexpr int kHeroOnlyBuff = -2;
  if (!GetOwner()->m_isPlayer()) return;
  if (Fighter::IsHero(GetOwner())) EventSys::AddEventNow(EEventType::UI_Msg_SetUnLockAllTarget);
  GetOwner()->HanleRemoveBuff(kHeroOnlyBuff);
}

// ---- For the player

void ActorDealForHeroComponent::CheckBossBar() {
  const SharedLogic::ForTheView onlySeen;
  if (!Fighter::IsHero(GetOwner())) return;
  SceneActor* far = FarTargetBoss();
  if (far == m_farBoss) return;
  // One whom the scripts have locked keeps his bar until they let him go.
  if (far && CSCallLua::BattleFieldSys_GetLockTarget()) return;
  m_farBoss = far;
  if (far) EventSys::AddEvent(EEventType::UI_Msg_ShowBossHP, box(false), far);
}

SceneActor* ActorDealForHeroComponent::FarTargetBoss() const {
  constexpr int kBossBarDistance = 2008085;
  const GameActorMgr& actors = *GameActorMgr::Instance();
  SceneActor* boss = actors.CurrentTargetBoss();
  if (!boss) return nullptr;
  const float range = ConstantsData::GetThousandthsVInt(kBossBarDistance).scalar();
  const bool isNear = (boss->GetPosition() - GetOwner()->GetPosition()).lengthSquared() < range * range;
  return isNear && actors.CheckIsEnemy(boss) ? nullptr : boss;
}

void ActorDealForHeroComponent::HandleChangeToFullSpeed(const Ptr<Object>&, const Ptr<Object>&) {
  const SharedLogic::ForTheView onlyHeard;
  constexpr int kSprintSound = 1004;
  constexpr float kSoundInterval = 2;
  const double now = GameTime::Shared().m_gameTime;
  // All cards of the player hear of it.
  if (now - std::exchange(_lastRuningTime, now) > kSoundInterval && Fighter::IsHero(GetOwner()) &&
      !CacheLuaVariable::GetMapTypeState(MapKind::MAINCITY))
    AudioSys::Instance()->PlayEffect(kSprintSound, GameActorMgr::Instance()->GetControlActorLogicPos().vec3());
}

int ActorDealForHeroComponent::GetNearEnemyCount(int distance) {
  const SceneActor* owner = GetOwner();
  if (!owner->moveComponent || owner->attributeComponent->IsNav()) return 0;
  const float range = FromThousandths(distance).scalar();
  return static_cast<int>(
      std::ranges::count_if(GameActorMgr::Instance()->GetEnemys(owner), [&](const SceneActor* enemy) {
        return SceneActor::GetDisWithoutHeight(enemy->GetPosition(), owner->GetPosition()) <= range * range;
      }));
}

void ActorDealForHeroComponent::HandleArrowEvent(bool destroy, PointType type, const Vector3& destination) {
  ActorController* controller = GetOwner()->m_ActorController.get();
  const Delegate<void()> update = bind(this, &ActorDealForHeroComponent::UpdateArrow);
  if (controller) controller->UnRegisterLateUpdate(update);
  if (destroy) return m_arrow.Hide();
  if (controller && m_arrow.Show(type, destination)) controller->RegisterLateUpdate(update);
}

void ActorDealForHeroComponent::UpdateArrow() {
  if (GetOwner()) m_arrow.Update(GetOwner()->GetPosition());
}

}  // namespace brelm
