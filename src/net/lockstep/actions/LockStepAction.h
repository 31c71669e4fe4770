#pragma once
#include "Ground.h"
#include "schema/enums/LockStepActionType.h"

namespace brelm {

class CardActor;
struct CSPackageBody;
struct FrameAction;
struct FrameSyncItem;
struct LockStepData;

/// An action as it has come back from the server.
struct LockStepActionData {
  /// What it carries; null without an item.
  const FrameAction* Data() const;

  /// The server frame at which it is applied.
  int m_nFrameIndex = 0;
  Ptr<FrameSyncItem> SCItem;
};

/// One kind of thing that a client can make happen in a lockstep battle. It puts the wish into a message, and carries
/// it out when the message comes back in a server frame: at the same point of the battle on every client, the sender
/// included. An item without its payload, or about somebody who is not there, changes nothing.
class LockStepAction : public Object {
 public:
  /// Throws InvalidArgument for a payload of another action's class.
  virtual Ptr<CSPackageBody> GetActionString(const LockStepData& info, LockStepActionType eType) = 0;
  virtual void RefreshAction(const LockStepActionData& info, int frame) = 0;
  virtual void UpdateLogic(int /*frame*/) {}
  /// The battle is over.
  virtual void Release() {}
  virtual void UpdateView(int /*frame*/) {}
};

}  // namespace brelm
