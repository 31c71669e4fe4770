#pragma once
#include "Ground.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"
#include "engine/scene/EndsEvenUnwoken.h"

namespace engine {
class UiCenterOnChild;
class UiGrid;
class UiPanel;
}  // namespace engine

namespace brelm {

/// A carousel: a scroll view whose items shrink, fade and turn the further they are from its middle, and which comes
/// to rest with one of them there. It stands beside the scroll view and its panel; its first child holds the grid.
class UIScrollAnimationList : public Component, public EndsEvenUnwoken {
 public:
  using CenterScaleInitCallBack = Delegate<void(const Ptr<Transform>& item, int index)>;
  /// These two always get the index 1: the item tells which one it is.
  using CenterScaleOnCenterCallBack = CenterScaleInitCallBack;
  using CenterScaleOnLastCenterCallBack = CenterScaleInitCallBack;

  /// How fast items shrink and fade with their distance; an `alphaValue` of 0 is no fading.
  float scaleValue = 1.8f, alphaValue = 0;
  /// Strength and scale of the sideways curve of a vertical list.
  float curveValue = 0.8f, offsetValue = 0;
  /// Items turn about the vertical axis as they shrink.
  bool isUsedRote = false;
  /// The list is endless, if it has at least `loopCount` items.
  bool isLoop = false;
  int loopCount = 4;
  /// That of the first child, and the child "Item", unless set.
  Ptr<UiGrid> grid;
  Ptr<SceneObject> mItem;

  /// Once. Takes the template out of the content and destroys whatever else is there.
  void OnInit(const CenterScaleInitCallBack& onRefresh, const CenterScaleOnCenterCallBack& onCenter,
              const CenterScaleOnLastCenterCallBack& onLastCenter);
  /// Shows so many items, named "item_0" and so on, from the start.
  void OnRefresh(int totalCount, int index = 0);
  /// Nothing for an index that the list does not have.
  void JumpToCenter(int index);
  void JumpToCenter(const Ptr<SceneObject>& item);

  void onFrame() override;
  void onDestroy() override;

 private:
  struct Item {
    Ptr<Transform> trans;
    /// Along the axis: where the grid or the loop has put it, and where it is once the others have closed up.
    float basePos = 0, shownPos = 0;
  };

  float Along(const Vector3& position) const { return m_isHorizontal ? position.x : position.y; }
  /// From the middle, in screens of the design.
  float Distance(const Item& item) const;
  float ScaleOf(const Item& item) const;
  float CloseUpShift(const Item& item) const;
  Ptr<Transform> CloneItem() const;
  void MoveList(const Vector3& position);

  void ScaleStep();
  void Show(const Item& item) const;
  void DirectionStep();
  void LoopStep();
  void CenterStep();
  void OnCenter(const Ptr<SceneObject>& item);

  CenterScaleInitCallBack OnRefreshCallBack, OnCenterCallBack, OnLastCenterCallBack;
  Ptr<UiCenterOnChild> CenterOnChild;
  Ptr<UiPanel> m_panel;
  List<Item> m_items;
  /// The one in the middle.
  Ptr<SceneObject> lastOnClickItem;
  Vector2 panelOffset, initPos;
  /// Along the axis.
  float m_itemLength = 0, m_panelLength = 0, m_lastPos = 0;
  int m_itemDepth = 0;
  int minPosIndex = 0, maxPosIndex = 0;
  bool m_isHorizontal = false;
  bool isInited = false, isDrag = false, isCanLoop = false;
  /// The list last moved up or to the right.
  bool isBigDirection = false;
};

}  // namespace brelm
