/*
 * Keeps the current entry in one process-wide slot, filled before the routine starts, so that
 * IsUnderWay already speaks of the new entry.
 */
#include "core/states/StateEntry.h"

#include "core/start/GameRoot.h"

namespace brelm {
namespace {

struct Current {
  Routine entry;
};
Routine& current() { return processState<Current>().entry; }

}  // namespace

void StateEntry::Run(const Routine& entry) {
  End();
  current() = entry;
  GameRoot::StartMonoCoroutine(entry);
}

void StateEntry::End() { std::exchange(current(), {}).stop(); }
bool StateEntry::IsUnderWay() { return !current().isDone(); }

}  // namespace brelm
