#pragma once
#include "Ground.h"
#include "engine/math/Vector2.h"
#include "engine/scene/Component.h"

namespace brelm {

class UIEventData;

/// Passes what fingers do to a widget on to handlers, with the data that was put on the widget.
class WindowEventLister : public Component {
 public:
  using VoidDelegate = Delegate<void(const Ptr<SceneObject>& gb, const Ptr<UIEventData>& data)>;
  using BoolDelegate = Delegate<void(const Ptr<SceneObject>& gb, bool state, const Ptr<UIEventData>& data)>;
  using VectorDelegate = Delegate<void(const Ptr<SceneObject>& gb, const Vector2& delta, const Ptr<UIEventData>& data)>;

  /// In place of the widget's earlier one.
  static void RegisterOnClick(const Ptr<SceneObject>& gb, const VoidDelegate& handler);
  /// Forgets all its handlers.
  static void OnGBDestroy(const Ptr<SceneObject>& gb);
  static void RegisterOnPress(const Ptr<SceneObject>& gb, const BoolDelegate& handler);
  static void RegisterOnDrag(const Ptr<SceneObject>& gb, const VectorDelegate& handler);
  static void RegisterOnDragEnd(const Ptr<SceneObject>& gb, const VoidDelegate& handler);
};

}  // namespace brelm
