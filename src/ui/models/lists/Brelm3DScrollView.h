#pragma once
#include "Ground.h"
#include "engine/base/Containers.h"
#include "engine/base/ProcessState.h"
#include "resources/ResourceTypes.h"
#include "ui/models/lists/BrScrollViewMono.h"
#include "ui/models/lists/Brelm3DScrollViewData.h"

namespace brelm {

class BaseUIViewComponent;
class Brelm3DScrollViewItems;
class BrelmUIEventComponent;

/// A list along one axis, perhaps a ring, perhaps growing towards its middle. It gives an area of a view its camera and
/// items, and passes the finger and the scripts' wishes on to those; see `Brelm3DScrollViewItems`.
class Brelm3DScrollView : public BrScrollViewMono {
 public:
  using Notice = const Delegate<void()>&;

  Brelm3DScrollView();
  ~Brelm3DScrollView() override;

  /// On the view's node of that name.
  static Ptr<Brelm3DScrollView> Create(const Ptr<BaseUIViewComponent>& view, const std::string& rootName, int itemNum,
                                       const Brelm3DScrollViewItemInitCallBack& initCB, const Ptr<SceneObject>& itemGo,
                                       bool needScale, bool isCircle, bool isReverse, ScrollViewShowType showType,
                                       ViewDirection dir, Notice onDrag, Notice onDragStart, Notice onDragEnd,
                                       Notice onRollStop);
  /// The same with a template that is loaded, and given back with the list.
  static Ptr<Brelm3DScrollView> CreateFromResource(const Ptr<BaseUIViewComponent>& view, const std::string& rootName,
                                                   int itemNum, const Brelm3DScrollViewItemInitCallBack& initCB,
                                                   const std::string& ressName, RessType ressType,
                                                   RessStorgeType storeType, bool needScale, bool isCircle,
                                                   bool isReverse, ScrollViewShowType showType, ViewDirection dir,
                                                   Notice onDrag, Notice onDragStart, Notice onDragEnd,
                                                   Notice onRollStop);
  /// All lists of the view whose object has that name.
  static void SetActive(const std::string& viewName, bool active);
  /// Whether such a view ever had one.
  static bool CheckExistScrollView(const std::string& viewName) { return Shared().m_scrollViews.contains(viewName); }

  void Init(const Ptr<BaseUIViewComponent>& view, const Ptr<Transform>& area);
  /// Scripts call `Init` on all kinds of lists.
  void InitNothing() {}

  void DragOne();
  void DragEnd();
  bool IsDragToEnd() const;
  bool CanDrag(Vector2 delta) const;
  void Refresh();
  void RefreshFrom(int index);
  /// Listens to the finger again.
  void RefreshCallBack();
  void SelectIndex(int position);
  void SetCenter(int index);
  int GetIndex() const;
  /// The index of the entry that the biggest item shows.
  int GetBigIndex() const;
  void SetItemNum(int count);

  void Release() override;
  void onFrame() override;

  /// The area has moved on the screen: the camera follows in the next frame.
  bool ReSetCameraViewPort = false;

 private:
  struct State {
    OrderedMap<std::string, List<Ptr<Brelm3DScrollView>>> m_scrollViews;
  };
  static State& Shared() { return processState<State>(); }

  bool IsMeant(const Ptr<SceneObject>& touched) const;
  void OnDrag(const Ptr<SceneObject>& touched, const Vector2& delta);
  void OnDragStart(const Ptr<SceneObject>& touched);
  void OnDragEnd(const Ptr<SceneObject>& touched);

  Brelm3DScrollViewData m_data;
  bool m_ownsTemplate = false, m_isHeld = false;
  Ptr<Brelm3DScrollViewItems> m_items;
  Ptr<BrelmUIEventComponent> m_currentUIEventComponent;
};

}  // namespace brelm
