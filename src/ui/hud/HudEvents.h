#pragma once

#include <utility>

#include "actors/SceneActor.h"
#include "core/events/EventSys.h"
#include "engine/base/Box.h"
#include "engine/base/SharedLogic.h"

// How the head-up display reads its events: what is of another type than expected counts as none.

namespace brelm {

using EventParam = const Ptr<Object>&;

template <class Handler>
void Hear(EEventType event, const Object* listener, Handler handler) {
  EventSys::AddHandler(event, weakly(listener, [handler = std::move(handler)](EventParam param1, EventParam param2) {
                         const SharedLogic::ForTheView onlySeen;
                         handler(param1, param2);
                       }));
}

inline SceneActor* ActorOf(EventParam parameter) { return dynamic_cast<SceneActor*>(parameter.get()); }

/// As scripts send one, in either width; else 0.
inline int WholeNumberOf(EventParam parameter) {
  return holds<int>(parameter) || holds<int64_t>(parameter) ? static_cast<int>(toInt64(parameter)) : 0;
}

}  // namespace brelm
