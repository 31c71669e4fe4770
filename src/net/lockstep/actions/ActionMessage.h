#pragma once
#include "net/lockstep/actions/LockStepAction.h"
#include "net/lockstep/actions/LockStepData.h"
#include "schema/wire/battle.h"
#include "schema/wire/envelope.h"

namespace brelm {

// What all actions do to fill and to read their messages.

/// A request to the server with an empty action of that type.
Ptr<CSPackageBody> newActionBody(LockStepActionType type);

/// The same with a new payload record of the given field.
template <class Payload>
struct ActionMessage {
  ActionMessage(LockStepActionType type, Ptr<Payload> FrameAction::* field) : body(newActionBody(type)) {
    payload = (*body->frameSync->info).*field = make<Payload>();
  }
  Payload* operator->() const { return payload.raw(); }

  Ptr<CSPackageBody> body;
  Ptr<Payload> payload;
};

/// None when the item has none.
template <class Payload>
Ptr<Payload> payloadOf(const LockStepActionData& received, Ptr<Payload> FrameAction::* field) {
  return received.Data() ? received.Data()->*field : nullptr;
}

template <class Data>
const Data& wishAs(const LockStepData& info) {
  const auto* data = dynamic_cast<const Data*>(&info);
  if (!data) throw InvalidArgument("The payload is that of another action");
  return *data;
}

}  // namespace brelm
