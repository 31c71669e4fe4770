#pragma once
#include "Ground.h"

namespace engine { class SceneObject; }

namespace brelm {

/// Who hears of taps, presses and drags on an object.
class WindowEventLister {
 public:
  using Handler = Delegate<void(const Ptr<SceneObject>& go, const Ptr<Object>& eventData)>;

  /// In place of the object's earlier one. The object gets a trigger if it has none.
  static void RegisterOnClick(const Ptr<SceneObject>& go, const Handler& handler);
  /// Forgets all handlers of the object.
  static void OnGBDestroy(const Ptr<SceneObject>& go);
};

}  // namespace brelm
