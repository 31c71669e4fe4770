#include "battle/triggers/TriggerLog.h"
#include "battle/triggers/SceneTriggerConfig.h"
#include "schema/enums/SceneTriggerConditionType.h"
#include "schema/map/map_file.h"

namespace brelm {

namespace {

/// The pass and batch of triggers without a point.
constexpr int kNowhere = -2;

/// Somebody has asked for it: where only errors get through, it goes as one.
void writeLine(const std::string& line) { Log::errorsOnly() ? Log::error(line) : Log::plain(line); }

}  // namespace

void TriggerInfo::NoteFailure(int condition) {
  if (m_type == Outcome::Fired) return;
  m_type = Outcome::Failed;
  if (!m_failConditions.contains(condition)) m_failConditions.add(condition);
}

void TriggerInfo::NoteFiring() {
  m_type = Outcome::Fired;
  ++m_SucTimes;
}

std::string TriggerInfo::NameOf(int condition) const {
  return concat(condition, ":", nameOf(static_cast<SceneTriggerConditionType>(m_conditions[condition])), " ");
}

TriggerInfo& TriggerLog::Of(const Ptr<ReqMapItem>& item, int id) {
  const GamePassState state(item ? item->m_pass : kNowhere, item ? item->m_batch : kNowhere);
  Place& place = m_triggerInfoTable[state.GetHashCode()];
  place.pass = state.pass;
  place.batch = state.batch;
  return place.triggers[id];
}

void TriggerLog::Write(const GamePassState& state) const {
  writeLine("#################------------Trigger Log--------------------##################");
  writeLine(concat("Cur State : Pass: ", state.pass, " Batch: ", state.batch));
  std::string untried = "NOUSED Trigger ID : ";
  for (const auto& [key, place] : m_triggerInfoTable) {
    const bool isEverywhere =
        place.pass == kNowhere || place.batch == kNowhere || (place.pass == -1 && place.batch == -1);
    if (!isEverywhere && key != state.GetHashCode()) continue;
    for (const auto& [id, info] : place.triggers) {
      if (info.m_type == TriggerInfo::Outcome::Untried) {
        untried += concat(id, "\t ");
        for (int i = 0; i < info.m_conditions.count(); ++i) {
          if (info.m_conditions[i] != SceneTriggerConditionConfig::kNone) untried += info.NameOf(i);
        }
        untried += "\n";
      } else if (info.m_type == TriggerInfo::Outcome::Fired) {
        writeLine(concat("TriggerID : ", id, "  SUC Times: ", info.m_SucTimes));
      } else {
        std::string line = concat("TriggerID : ", id, "  FAIL Conditions: ");
        for (const int condition : info.m_failConditions) line += info.NameOf(condition);
        writeLine(line);
      }
    }
  }
  writeLine(untried);
  writeLine("#################------------Trigger Log End--------------------##################");
}

}  // namespace brelm
