#include "battle/triggers/BaseSceneTrigger.h"
#include "battle/Fight.h"
#include "battle/triggers/SceneTriggerComponent.h"

namespace brelm {

List<int> BaseSceneTrigger::triggerConditionType() const {
  List<int> kinds;
  for (const auto& condition : m_config->condition) {
    if (condition->type != SceneTriggerConditionConfig::kNone) kinds.add(condition->type);
  }
  return kinds;
}

int BaseSceneTrigger::CompareTo(const BaseSceneTrigger& other) const {
  return m_config->index < other.m_config->index ? -1 : m_config->index > other.m_config->index;
}

void BaseSceneTrigger::EndExecute() {
  if (m_owner) m_owner->RemoveTrigger(this);
}

bool BaseSceneTrigger::CanRemove() {
  return m_config->m_limitExcuteTime >= 0 && m_excuteTime >= m_config->m_limitExcuteTime;
}

bool BaseSceneTrigger::IsCDTime() const {
  return m_config->m_excuteInterval > VInt::zero && Excuted() && m_nextExcuteTime > Fight::Time();
}

bool BaseSceneTrigger::BaseExecute(VInt delay) {
  PreExecute();
  m_firedAt = Fight::Time();
  m_isUpdate = delay >= delayExecuteTime;
  EventSys::AddEventNow(EEventType::Log_SceneTriggerExcute, box(m_config->ID));
  m_delayLastTime = m_isUpdate ? VInt::zero : delayExecuteTime;
  if (!m_isUpdate) return true;

  const bool runsOn = Execute();
  m_nextExcuteTime = Fight::Time() + m_config->m_excuteInterval;
  ++m_excuteTime;
  ClearParams();
  return runsOn;
}

void BaseSceneTrigger::BaseUpdate(VInt deltaTime) {
  if (m_delayLastTime > VInt::zero) {
    m_delayLastTime -= deltaTime;
    if (m_delayLastTime > VInt::zero) return;
    m_isUpdate = true;
    // What has declined to run, or is done, must not be updated on values that it never set.
    if (!Execute()) {
      EndExecute();
      // Those of the scripts only hear of their end.
      if (m_owner) m_owner->RemoveTrigger(this);
      return;
    }
  }
  if (m_isUpdate && m_owner) Update(deltaTime);
}

void BaseSceneTrigger::BaseSkipTrigger(VInt seconds) {
  if (!SceneTriggerConfig::MayScriptsChange(m_config->type)) return;
  seconds <= VInt::zero || m_isUpdate ? SkipTrigger() : BaseUpdate(seconds);
}

void BaseSceneTrigger::UpdateTaskKillCount(int killCount, int taskID) const {
  if (taskID == 0) taskID = m_config->m_taskID;
  if (taskID != 0) EventSys::AddEventNow(EEventType::RefreshMapTakView, box(taskID), box(killCount));
}

int BaseSceneTrigger::Number(int index, int otherwise) const {
  return index < m_config->numParam.count() ? m_config->numParam[index] : otherwise;
}

const std::string& BaseSceneTrigger::Text(int index) const {
  static const std::string none;
  return index < m_config->strParam.count() ? m_config->strParam[index] : none;
}

SceneTriggerComponent& BaseSceneTrigger::Owner() const {
  if (!m_owner) throwNullReference(typeid(SceneTriggerComponent).name());
  return *m_owner;
}

void BaseSceneTrigger::Listen(EEventType event, const EventSysCallBack& handler) {
  EventSys::RemoveHandleByEventType(event, handler);
  EventSys::AddHandler(event, handler);
}

void BaseSceneTrigger::StopListening() { EventSys::RemoveHander(this); }

}  // namespace brelm
