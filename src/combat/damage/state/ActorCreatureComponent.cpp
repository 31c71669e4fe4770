#include "combat/damage/state/ActorCreatureComponent.h"

#include "actors/SceneActor.h"
#include "actors/creation/CreateActorParam.h"
#include "actors/data/MonsterData.h"
#include "actors/kinds/CardActor.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "battle/statistics/CFightInfoSys.h"
#include "battle/statistics/FightInfoReportHelper.h"
#include "battle/statistics/KillInfo.h"
#include "battle/teams/BattleTeamMgr.h"
#include "combat/damage/Fighter.h"
#include "combat/damage/records/HurtInfo.h"
#include "combat/damage/specials/ActorDriveComponent.h"
#include "core/events/EventSys.h"
#include "engine/base/SharedLogic.h"
#include "math/VInt.h"
#include "schema/enums/EEventType.h"
#include "schema/enums/FightInfoKey.h"

namespace brelm {

void ActorCreatureComponent::InitData(const Ptr<CreateActorParam>&) {
  m_monsterData = GetOwner()->GetMonsterData();
  m_hasCountKill = false;
}

void ActorCreatureComponent::UpdateHurt(const Ptr<HurtInfo>& hurt) {
  if (hurt && hurt->m_attackInfo) OnUpdateHurt(hurt->m_attacker, hurt);
}

void ActorCreatureComponent::OnUpdateHurt(SceneActor* attacker, const Ptr<HurtInfo>& hurt) {
  if (!m_monsterData) return;
  if (Fighter::IsHero(attacker)) CFightInfoSys::Instance()->CountMonsterHit(m_monsterData->m_ID);
  if (!GetOwner()->IsDead() || m_hasCountKill) return;
  HandleCountKillMsg(attacker, hurt);
  m_hasCountKill = true;
}

void ActorCreatureComponent::HandleCountKillMsg(SceneActor* killer, const Ptr<HurtInfo>& hurt) {
  if (!killer || m_hasCountKill || !m_monsterData) return;
  CardActor* card = Fighter::AsCard(killer->IsVehicle() ? killer->driveComponent->m_driverActor.get() : killer);
  const int skillNumber = hurt && hurt->m_attackInfo ? hurt->m_skillNumber() : 0;
  if (const SharedLogic::ForTheView onlyCounted; killer->IsFriend() || (card && card->m_isMyCard)) {
    const Ptr<PlayerKillMonsterInfo> kill = make<PlayerKillMonsterInfo>();
    kill->m_ID = m_monsterData->m_ID;
    kill->m_killSkill = skillNumber;
    EventSys::AddEventNow(EEventType::ActorKilledByMineTeam, kill);
  }
  if (!card) return;

  EventSys::AddEventNow(EEventType::KillComboAdd, GetOwner(), card);
  if (const CardActor* fallen = Fighter::AsMyCard(GetOwner()))
    FightInfoReportHelper::Instance()->AddReportCardDataValue(FightInfoKey::MonsterKillCount, fallen->m_cardID, 1);
  if (const SharedLogic::ForTheView onlyCounted; card->m_isMyCard) ReportPlayerKill(*card, skillNumber);
}

void ActorCreatureComponent::ReportPlayerKill(CardActor& killer, int skillNumber) const {
  const bool isHero = Fighter::IsHero(&killer);
  const CardActor* main = isHero ? BattleTeamMgr::Instance()->GetMainCard(killer.Rid()) : nullptr;
  const CardActor& caster = main ? *main : killer;
  const Ptr<PlayerKillMonsterInfo> kill = make<PlayerKillMonsterInfo>();
  kill->m_killerIsHero = isHero || Fighter::IsDriving(&killer);
  kill->m_killerCardID = killer.m_cardID;
  kill->m_casterCardID = caster.m_cardID;
  if (const MonsterData* data = caster.GetMonsterData().get()) {
    kill->m_killerWeapon = data->m_weaponID;
    kill->m_killerMonsterID = data->m_ID;
  }
  kill->m_killSkill = skillNumber;
  kill->m_quality = m_monsterData->m_quality;
  kill->m_ID = m_monsterData->m_ID;
  kill->m_name = m_monsterData->m_name;
  EventSys::AddEventNow(EEventType::UI_Msg_ActorKillMonsterSkillId, kill);
}

}  // namespace brelm
