#pragma once
#include "core/systems/BrMonobehaviour.h"
#include "engine/math/Vector2.h"
#include "engine/math/Vector3.h"
#include "engine/math/Vector4.h"

namespace brelm {

class BaseUIViewComponent;

/// A rectangle of the screen around a node, and what is to be called for touches in it.
class BrelmUIEventListener : public Object {
 public:
  using VoidCallback = Delegate<void(const Ptr<SceneObject>& go)>;
  using BoolCallback = Delegate<void(const Ptr<SceneObject>& go, bool pressed)>;
  using VectorCallback = Delegate<void(const Ptr<SceneObject>& go, const Vector2& delta)>;

  /// The size is in the node's own units.
  BrelmUIEventListener(const Ptr<BaseUIViewComponent>& view, const Ptr<Transform>& rootTrans, const Vector2& size);

  /// It hears only while this view is the top window; always without one.
  Ptr<BaseUIViewComponent> m_view;
  Ptr<Transform> m_rootTrans;
  /// Left, top, right and bottom, in pixels.
  Vector4 m_rect;
  /// Those of its kind are set.
  VoidCallback m_clickCB, m_dragStartCB, m_dragEndCB;
  VectorCallback m_dragCB;
  BoolCallback m_pressCB;

  bool IsOnTop() const;
  bool IsForDrags() const { return m_dragCB || m_dragStartCB || m_dragEndCB; }
  /// The pointer is inside, and the node is shown. The rectangle follows it first.
  bool CheckInRect();
  void Release();

 private:
  void SetRect();

  Vector2 m_size;
};

/// Hears of the touches in an area, whatever widget they land on: for models and lists that are turned by dragging. The
/// oldest area that fits takes a touch. One goes with its component, or when its node gets another.
class BrelmUIEventComponent : public BrMonobehaviour {
 public:
  using View = Ptr<BaseUIViewComponent>;
  using VoidCallback = BrelmUIEventListener::VoidCallback;
  using BoolCallback = BrelmUIEventListener::BoolCallback;
  using VectorCallback = BrelmUIEventListener::VectorCallback;

  /// For drags. The area in which a drag or a press begins hears of its end, wherever that is.
  static Ptr<BrelmUIEventComponent> Create(const View& view, const Ptr<Transform>& rootTrans, const Vector2& size,
                                           const VectorCallback& drag, const VoidCallback& dragStart,
                                           const VoidCallback& dragEnd);
  static Ptr<BrelmUIEventComponent> Create(const View& view, const std::string& transName, const Vector2& size,
                                           const VectorCallback& drag, const VoidCallback& dragStart,
                                           const VoidCallback& dragEnd);
  static Ptr<BrelmUIEventComponent> Create(const View& view, const Ptr<Transform>& rootTrans, const Vector2& size,
                                           const VoidCallback& click);
  static Ptr<BrelmUIEventComponent> CreatePress(const View& view, const Ptr<Transform>& rootTrans, const Vector2& size,
                                                const BoolCallback& press);
  /// Installs the hooks of the widgets that nobody has taken.
  static void InitCBs();
  static const List<Ptr<BrelmUIEventListener>>& m_listeners() { return Shared().m_listeners; }

  /// Its own, if that is one for drags.
  Ptr<BrelmUIEventListener> m_currentDragLister;

  /// The node gets a box of that size if it has none.
  void Init(const View& view, const Ptr<Transform>& rootTrans, const Vector2& size,
            const Ptr<BrelmUIEventListener>& listener);
  /// Drops the callbacks. The area keeps its place for new ones.
  void Release();
  void onDestroy() override;

 private:
  void Leave();

  struct State {
    List<Ptr<BrelmUIEventListener>> m_listeners;
  };
  static State& Shared() { return processState<State>(); }
  static Ptr<BrelmUIEventComponent> Add(const View& view, const Ptr<Transform>& rootTrans, const Vector2& size);

  Ptr<BrelmUIEventListener> m_listener;
};

}  // namespace brelm
