/*
 * Starting a load clears the progress, has the states unload and leave, and calls done before it
 * returns, in that order.
 */
#include "engine/base/Pending.h"
#include "core/states/GameStateMgr.h"
#include "resources/LoadingSys.h"

namespace brelm {

void LoadingSys::StartLoading(const std::string&, const Delegate<void()>& done) {
  pending("LoadingSys::StartLoading");
  const Ptr<GameStateMgr> states = GameStateMgr::Instance();
  states->ClearProgress();
  states->BeforeUnLoadScene();
  states->LeaveLastState();
  done();
}

}  // namespace brelm
