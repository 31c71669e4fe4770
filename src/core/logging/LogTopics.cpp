/*
 * Turns a comma-separated list of names into switches of one shared object, through a table that
 * pairs each name with its member.
 */
#include "core/logging/LogTopics.h"

#include "Ground.h"

namespace brelm {

LogTopics& LogTopics::Shared() { return processState<LogTopics>(); }

void LogTopics::Ask(const std::string& names) {
  constexpr std::pair<const char*, bool LogTopics::*> kTopics[] = {
      {"warnings", &LogTopics::warnings},
      {"triggers", &LogTopics::triggers},
      {"lockstep", &LogTopics::lockstep},
      {"blows", &LogTopics::blows},
      {"times", &LogTopics::times}};
  if (names.empty()) return;
  for (const std::string& name : splitText(names, ",")) {
    const auto known = std::ranges::find(kTopics, name, [](const auto& topic) { return std::string(topic.first); });
    if (known == std::end(kTopics))
      throw InvalidArgument(concat("there is no log topic \"", name, "\", only warnings, triggers, lockstep, blows and times"));
    this->*known->second = true;
  }
  // Reached only when each name was known: "triggers,foo" throws with triggers already on and
  // warnings still as it was.
  warnings = true;
}

}  // namespace brelm
