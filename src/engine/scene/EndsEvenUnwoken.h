#pragma once

namespace engine {

/// A second base for components that scripts can set up while their object is inactive. They get `onDestroy` also when
/// they have never had `onWake`, so that they let go of what they were given; it must bear being called again.
class EndsEvenUnwoken {
 protected:
  ~EndsEvenUnwoken() = default;
};

}  // namespace engine
