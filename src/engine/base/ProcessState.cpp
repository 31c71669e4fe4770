#include "engine/base/ProcessState.h"

#include <vector>

namespace engine {
namespace {

// The one list that cannot live in a process state itself.
std::mutex g_lock;
std::vector<Delegate<void()>>& undoList() {
  static std::vector<Delegate<void()>> list;
  return list;
}

}  // namespace

void onProcessReset(Delegate<void()> undo) {
  const std::lock_guard lock(g_lock);
  undoList().push_back(std::move(undo));
}

void resetProcessState() {
  for (;;) {
    Delegate<void()> undo;
    {
      const std::lock_guard lock(g_lock);
      if (undoList().empty()) return;
      undo = std::move(undoList().back());
      undoList().pop_back();
    }
    undo();
  }
}

}  // namespace engine
