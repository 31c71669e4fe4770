#include "net/lockstep/actions/LockStepAction.h"

#include "net/lockstep/actions/ActionMessage.h"

namespace brelm {

const FrameAction* LockStepActionData::Data() const { return SCItem ? SCItem->info.raw() : nullptr; }

Ptr<CSPackageBody> newActionBody(LockStepActionType type) {
  const auto body = make<CSPackageBody>();
  body->frameSync = make<FrameSyncItem>();
  body->frameSync->action = static_cast<int32_t>(type);
  if (type != LockStepActionType::eBattle_Surrender) body->frameSync->info = make<FrameAction>();
  return body;
}

}  // namespace brelm
