#include "net/lockstep/actions/ServerActions.h"

#include "battle/compete/CardCompeteTeamMgr.h"
#include "battle/flow/SceneGuildBossBattleComponent.h"
#include "core/events/EventSys.h"
#include "core/logging/FileLog.h"
#include "lua/CacheLuaVariable.h"
#include "net/lockstep/LockStepBattleField.h"
#include "net/lockstep/LockStepManager.h"
#include "net/lockstep/LockStepObjRefreshManager.h"
#include "schema/wire/battle.h"
#include "schema/wire/boss_battles.h"

namespace brelm {
namespace {

Ptr<SceneGuildBossBattleComponent> guildBossBattle() {
  return as<SceneGuildBossBattleComponent>(CacheLuaVariable::Shared().m_monsterComponent);
}

void playerEnters(const FrameAction* info) {
  FileLog::Push("Action PlayerEnter:");
  if (info) LockStepManager::Instance()->m_battleField->PlayerEnter(info->playerEnter);
}

void playerQuits(const FrameAction* info) {
  FileLog::Push("Action PlayerQuit begin:" + std::string(58, '-'));
  if (!info || !info->playerQuit) return;
  FileLog::Push("Action PlayerQuit impl:", info->playerQuit->rid);
  LockStepManager::Instance()->m_battleField->PlayerQuit(info->playerQuit->rid);
}

void battleStarts(const FrameAction* info) {
  FileLog::Push("Action eBattle_Start");
  if (!info) return;
  FileLog::Push("Action eBattle_Start time:", info->time);
  LockStepManager::Instance()->m_battleField->OnBattleStart(info->time);
  LockStepManager::Instance()->m_objRefresh->Init();
}

void battleEnds(const FrameAction* info) {
  FileLog::Push("Action eBattle_Terminate:");
  EventSys::AddEventNow(EEventType::OnPVPBattleTerminate, box(info && info->terminate ? info->terminate->reason : -1));
}

void bossHealthChanges(const FrameAction* info) {
  FileLog::Push("Action eGuildBoss_hp");
  if (!info || !info->guildBossHpUpdate || !guildBossBattle()) return;
  guildBossBattle()->UpdateBossHp(info->guildBossHpUpdate->boss_id, info->guildBossHpUpdate->hp);
}

void bossBuffsCome(const FrameAction* info) {
  if (!info || !info->guildBossBuffUpdatePush || !guildBossBattle()) return;
  for (const auto& buff : info->guildBossBuffUpdatePush->buffs)
    guildBossBattle()->AddBuffItem(buff->buff_id, buff->start_time);
}

void boxesAreFilled(const FrameAction* info) {
  if (info) CardCompeteTeamMgr::Instance()->ReFillBoxItemDic(info->box_items);
}

}  // namespace

bool applyServerAction(LockStepActionType type, const FrameAction* info) {
  using enum LockStepActionType;
  switch (type) {
    case ePlayer_Enter:
      playerEnters(info);
      break;
    case ePlayer_Quit:
      playerQuits(info);
      break;
    case eBattle_Start:
      battleStarts(info);
      break;
    case eBattle_Terminate:
      battleEnds(info);
      break;
    case eGuildBoss_hp:
      bossHealthChanges(info);
      break;
    case eGuildBossBuffUpdate:
      bossBuffsCome(info);
      break;
    case eBoxItem_Push:
      boxesAreFilled(info);
      break;
    case eItem_Push:
      FileLog::Push("Action ItemPush");
      break;
    case eItem_Delete:
      FileLog::Push("Action ItemDelete");
      break;
    case eSoldier_Generate:
      FileLog::Push("Action eSoldier_Generate");
      break;
    case eAllPlayer_Buff:
      FileLog::Push("Action eAllPlayer_Buff");
      break;
    case eRefreshMonstr_Push:
    case eGuildWar_Exploit:
      break;
    default:
      return false;
  }
  return true;
}

}  // namespace brelm
