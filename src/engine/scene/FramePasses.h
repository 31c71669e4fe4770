#pragma once
#include "engine/scene/Component.h"

namespace engine {

/// Who gets `onStart` and the frame callbacks, and in which order. Inner part of this folder.
class FramePasses {
 public:
  /// The component has been switched on: it starts before the next pass, and joins the passes that its class overrides.
  static void join(Component& component);
  /// The component has been switched off or destroyed.
  static void leave(Component& component);

  /// `onStart` of everything new, until nothing new is left.
  static void startNew();
  /// One of the four frame callbacks, by order number and then by creation. Who joins meanwhile comes with the next
  /// pass.
  static void run(Callback callback);

 private:
  struct State;
  static void settle(Callback callback);
  static void joinLists(Component& component);
  static bool runsBefore(const Ptr<Component>& a, const Ptr<Component>& b);
};

}  // namespace engine
