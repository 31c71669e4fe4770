#include "battle/flow/SceneGuildBossBattleComponent.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/kinds/NPCActor.h"
#include "battle/Fight.h"
#include "battle/statistics/PVPFightInfoSys.h"
#include "core/time/LockStep.h"
#include "engine/script/ScriptTable.h"
#include "lua/calls/BossCalls.h"
#include "net/lockstep/LockStepManager.h"

namespace brelm {

void SceneGuildBossBattleComponent::Init() {
  SceneStagedComponent::Init();
  InScene = false;
}

void SceneGuildBossBattleComponent::Enter() {
  EnterLogic();
  InScene = true;
}

void SceneGuildBossBattleComponent::EnterLogic() {
  m_currentTime = LockStepManager::Instance()->m_createTime;
  EventSys::AddHandler(EEventType::OnCreateMonster, bind(this, &SceneGuildBossBattleComponent::OnMonsterCreate));
  BeginEntry();
  StartLoading();
  m_allBuffList.clear();
  AddBuffItems(CSCallLua::GetGuildBossBuff());
  InitDoors();
  StartTicking();
}

void SceneGuildBossBattleComponent::Leave() {
  SceneStagedComponent::Leave();
  m_allBuffList.clear();
  m_currentTime = VInt::zero;
  m_waitingHealth.reset();
  InScene = false;
}

void SceneGuildBossBattleComponent::UpdateLogic(const VInt& deltaTime) {
  m_currentTime += deltaTime;
  if (TakeStart()) {
    CheckGameState();
    PVPFightInfoSys::Instance()->Init();
    AnnounceStart();
  }
  for (int i = 0; i < m_allBuffList.count(); ++i) m_allBuffList[i].UpdateBuff(m_currentTime);
  if (const auto waiting = m_waitingHealth; waiting && waiting->m_bossHp >= 0 && ApplyHealth(*waiting))
    m_waitingHealth.reset();
}

// ---- Buffs

void SceneGuildBossBattleComponent::AddBuffItem(int buffId, int startTime) {
  LockStep::Log("GuildBossAddBuff buffID:", buffId, " startTime:", startTime);
  const GuildBossBuffItem item(buffId, startTime);
  if (!m_allBuffList.contains(item)) m_allBuffList.add(item);
}

void SceneGuildBossBattleComponent::AddBuffItems(const Ptr<Object>& table) {
  const auto buffs = as<ScriptTable>(table);
  const auto list = buffs ? buffs->findTable("list") : nullptr;
  if (!list) return;
  for (int i = 1, count = buffs->get<int>("count", 0); i <= count; ++i) {
    const auto entry = as<ScriptTable>(boxed(list->get(i)));
    if (entry && entry->has("id") && entry->has("startTime"))
      AddBuffItem(entry->get<int>("id"), entry->get<int>("startTime"));
  }
}

// ---- Health

void SceneGuildBossBattleComponent::UpdateBossHp(int bossId, int64_t hp) {
  const BossHealth health{bossId, hp};
  if (!ApplyHealth(health)) {
    m_waitingHealth = health;
  } else if (m_waitingHealth && m_waitingHealth->m_bossId == bossId) {
    m_waitingHealth.reset();  // or the older value would follow the newer
  }
}

bool SceneGuildBossBattleComponent::ApplyHealth(const BossHealth& health) {
  bool isApplied = false;
  for (SceneActor* boss : List<SceneActor*>(Fight::Actors().GetCurrentBossList())) {
    if (boss->GetSceneActorType() != ActorType::NPC || !Fight::IsMonster(boss, health.m_bossId)) continue;
    boss->GetMonsterData()->SetCurrentHP(health.m_bossHp);
    SetMonsterDead(*boss);
    EventSys::AddEvent(EEventType::UI_Msg_UpdateBossHP, boss);
    isApplied = true;
  }
  return isApplied;
}

void SceneGuildBossBattleComponent::SetMonsterDead(SceneActor& boss) {
  if (!Fight::HasHealth(&boss)) Fight::ForceDeath(&boss);
}

void SceneGuildBossBattleComponent::OnMonsterCreate(EventArg actor, EventArg) {
  const auto* monster = argAs<NPCActor>(actor);
  if (monster && monster->attributeComponent && monster->CheckIsBoss()) monster->attributeComponent->SetMinHP(1);
}

}  // namespace brelm
