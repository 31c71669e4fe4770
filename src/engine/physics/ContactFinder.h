#pragma once

namespace engine {

/// Tells the components on two objects that their colliders have begun to touch, still touch, or touch no more, when at
/// least one of the two is a trigger.
///
/// What stands where it stood when its scene was opened does not touch its likes: the ground enters no zone. A collider
/// that is switched off or destroyed takes no leave, and enters anew when it is switched on again.
class ContactFinder {
 public:
  /// Once after each fixed step: first all that enter, then all that stay, then all that leave, each by creation.
  static void run();
};

}  // namespace engine
