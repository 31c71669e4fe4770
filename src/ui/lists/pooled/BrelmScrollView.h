#pragma once
#include <cmath>

#include "ui/lists/STweenerItem.h"
#include "ui/lists/pooled/BrelmScrollViewBase.h"
#include "ui/lists/pooled/ScrollUIGrid.h"

namespace engine {
class Value;
}

namespace brelm {

/// The list that most windows use: cells of one size for each template, as many side by side as fit.
///
///   list:Init(template, fill, click, nil, classes.ViewDirection.Vertical)
///   list:RefreshScroll(1000, true, -1, false, true)
///
/// A cell is as large as the template's box collider. Indexes of callbacks count from 0, the numbers by which items are
/// asked for from 1. Parameters of type Object are functions of a script; none leaves an earlier one in place.
class BrelmScrollView : public BrelmScrollViewBase {
 public:
  // ---- Setting up

  /// With the template that `RefreshScroll` fills the list with.
  void Init(const Ptr<SceneObject>& item, const Ptr<Object>& init, const Ptr<Object>& click, const Ptr<Object>& select,
            ViewDirection direction);
  /// Scripts may pass ten more arguments, which have no effect.
  using Ignored = const Value&;
  void InitOfScripts(const Ptr<SceneObject>& item, const Ptr<Object>& init, const Ptr<Object>& click,
                     const Ptr<Object>& select, ViewDirection direction, Ignored, Ignored, Ignored, Ignored, Ignored,
                     Ignored, Ignored, Ignored, Ignored, Ignored) {
    Init(item, init, click, select, direction);
  }
  void HostInit(const Ptr<SceneObject>& item, const InitItemCall& init, const OnClickItemCall& click,
                const OnSelectItemCall& select, ViewDirection direction);
  void Init(ViewDirection direction) override;
  void HostAddItem(const Ptr<SceneObject>& item, const InitItemCall& init, const OnClickItemCall& click,
                   const OnSelectItemCall& select) {
    AddItemBase(item, init, click, select);
  }
  /// Off keeps an item for every entry.
  void SetNeedUnUseHide(bool recycles) { m_scrollGrid.SetNeedUnUseHide(recycles); }
  /// Without an effect, as `ReSetCameraViewPort` is.
  void SetNeedSpring(bool) {}
  /// Called after each fill.
  void SetAllItemInitCallback(const ScrollUIGrid::OnInitAllCall& call) { m_scrollGrid.SetAllItemInitCallback(call); }
  /// The view gets another length on its axis.
  void ReSetCameraContrainRect(int length, bool canDrag);

  // ---- Content

  /// Empties the list. `reset` also brings it back to its start.
  void RefreshScroll(bool reset, bool force);
  /// Fills it anew. The item `selectIndex` comes into view unless that is -1, at once with `toFirst`. While the opening
  /// tweens of the items play, the list stands still.
  void RefreshScroll(int count, bool reset, int selectIndex, bool toFirst, bool playTween);
  /// Appends items of any template.
  void AddScrollItem(const std::string& name, int count, bool toFirst, int group);
  /// A list of those that exist now; none for a group that never had any.
  Value GetGroupItems(int group) const;
  /// Has the item of that index filled again, if it exists now.
  void RunInitCallBackByName(const std::string& name, int index);
  /// In the next frame.
  void PlayOpenTween() { needPlayTween = InitTween(); }
  /// Called when the opening tweens of a fill are through, or in their place.
  void SetTweenerFinishCallback(const Ptr<Object>& function) { Keep(m_onTweenerFinishCallback, function); }

  // ---- Dragging

  /// Whether the finger may pull the content past its ends.
  void SetCanDrogOut(bool canDragOut) { m_canDrogOut = canDragOut; }
  /// Called at most every two seconds: by a horizontal list whenever it slides, by a vertical one when it is pulled far
  /// past its end.
  void SetSlideOverCall(const Ptr<Object>& function) { Keep(m_onSlideOverCall, function); }
  Vector2 CaculateContrainRect(const Vector2& minRect, const Vector2& maxRect, const Vector2& minArea,
                               const Vector2& maxArea) override;
  Vector2 CaculateDragOffset(const Vector2& offset) override;

  // ---- Moves that bring an item's line to the start of the view, as far as the ends allow unless told to ignore them.
  // For an item that the list does not have nothing moves.

  /// Eased. The item must exist now.
  void MoveTo(const Ptr<Transform>& item);
  void MoveTo(const std::string& name, int number, bool ignoreLimit);
  /// By `speed` units in each frame. Tells how far it is.
  float ScrollCameraMoveTo(const std::string& name, int number, bool ignoreLimit, float speed,
                           const Ptr<Object>& onArrival);
  void ScrollCameraImmediately(const std::string& name, int number, bool ignoreLimit);
  /// True while no move is under way.
  bool GetScrollCameraTargetPosIsNan() const { return std::isnan(m_targetPos); }
  /// Each is called once: when a move ends, and when less than the distance is left of it.
  void SetCameraMoveToCallback(const Ptr<Object>& function) { Keep(CameraMoveToCallback, function); }
  void SetCameraCallBackByDistance(const Ptr<Object>& function, float distance);

  /// To be switched on before a fill with reset.
  void SetDragToNextState(bool steps) { m_needDragToNext = steps; }
  /// One item on (1) or back (-1), if the list has so many.
  void DragCameraMoveToNext(int direction, int minCount);

  /// For horizontal lists of items wider than the view: brings one to the middle and forbids dragging, until
  /// `SetLimitDragCameraTrue` allows it across that one item.
  void MoveToPosition(const std::string& name, int number, float extraOffset, const Ptr<Object>& onNear,
                      bool ignoreLimit, float distance);
  void SetLimitDragCameraTrue() { m_limitDragCamera = m_canDrag = true; }

  /// Ends the wait for the tweens and any move.
  void OnReset() override;
  void ClearUsedItems() override;
  void Release() override;
  void onEnable() override { OnRemoveTimer(); }
  void onFrame() override;
  void onLateFrame() override;

  bool ReSetCameraViewPort = false;
  /// The next frame brings the list back to its start.
  bool m_resetCamera = false;

 private:
  void AddItemBase(const Ptr<SceneObject>& item, const InitItemCall& init, const OnClickItemCall& click,
                   const OnSelectItemCall& select) override;
  static void Keep(Delegate<void()>& callback, const Ptr<Object>& function);

  void Empty(bool reset);
  void FixInitOffset();
  /// Where the item root belongs, so that the view is filled as far as the list reaches.
  float RootPosInside() const;
  /// Content that has become shorter is not left beyond its end.
  void HoldInside();
  void UpdateGrid();
  void ShowSelected();

  void FinishTweens();
  bool InitTween();
  void PlayTween();
  void OnTweensThrough(int seq);
  void OnRemoveTimer();

  /// Of the item root, on the axis.
  float RootPos() const;
  void SetRootPos(float position);
  void StepToTarget();
  void CheckSlideOver();

  ScrollUIGrid m_scrollGrid;
  std::string m_defaultName;
  int m_itemCount = 0;
  /// Where the item root stands when the corners of content and view meet.
  Vector3 m_cameraStartPos;
  bool m_IsCaluatePos = false;
  bool m_isRefilled = false;
  int m_selectIndex = -1;
  bool m_toFirst = false;

  List<STweenerItem> m_twList;
  bool needPlayTween = false, m_havePlayTween = false;
  int tweenTimerSeq = 0;
  Delegate<void()> m_onTweenerFinishCallback;

  bool m_canDrogOut = true;
  double m_lastSlideOverTime = 0;
  Delegate<void()> m_onSlideOverCall;

  /// Not a number while no move is under way.
  float m_targetPos = NAN;
  /// The step of a frame; not a number for an eased move.
  float scrollFactor = NAN;
  float m_cameraCallBackDistance = 0;
  Delegate<void()> CameraMoveToCallback, CameraMoveToCallbackByDistance;
  bool m_needDragToNext = false;
  float m_useItemsLength = 0;
  bool m_limitDragCamera = false;
  float m_limitMin = NAN, m_limitMax = NAN;
};

}  // namespace brelm
