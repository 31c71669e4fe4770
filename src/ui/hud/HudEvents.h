#pragma once

#include <utility>

#include "actors/SceneActor.h"
#include "core/events/EventArg.h"
#include "core/events/EventSys.h"
#include "engine/base/SharedLogic.h"

namespace brelm {

/// The head-up display only shows: what it does with an event changes no battle.
template <class Handler>
void Hear(EEventType event, const Object* listener, Handler handler) {
  EventSys::AddHandler(event, weakly(listener, [handler = std::move(handler)](EventArg param1, EventArg param2) {
                         const SharedLogic::ForTheView onlySeen;
                         handler(param1, param2);
                       }));
}

}  // namespace brelm
