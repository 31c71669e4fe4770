#pragma once
#include "Ground.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"
#include "engine/scene/EndsEvenUnwoken.h"

namespace brelm {

class UIEventData;

/// A choice that unfolds. Its children:
///
///   selected          the header, with "label", "arrow_down" (shown while open) and "arrow_on"
///   dropList          optional: a scroll view with the items; otherwise they stand beside the header
///     btn_1           each with "selected" and "unselected", which have a "label"; the unselected one is clicked
///   otherTranRoot     optional: shown with the list
class BrelmDropDown : public Component, public EndsEvenUnwoken {
 public:
  using CallBack = Delegate<void(int index)>;
  /// Hears only of the header's doing.
  using ShowCallBack = Delegate<void(bool isShow)>;

  /// It begins closed.
  void InitDropDown(const CallBack& callBack, const ShowCallBack& showListCallback);
  /// Opens or closes it.
  void SetActiveButton(bool isShow);
  /// Only the first so many items are shown; all for 0.
  void SetActiveButtonNum(int useNum) { activeBtnNum = useNum; }
  /// Chooses without a click, and calls back last. An unknown number only takes the mark from the former choice.
  void SelectDrop(int curIndex);
  /// As a click on the first item, whatever its number is, with the number 1.
  void ClickFirstButton();

  // ---- These three need a "dropList"
  void AddOneBtn(const Ptr<Transform>& button);
  /// Destroys the item whose number is the count of the items.
  void RemoveOneBtn();
  void ReturnToTop();

  /// Destroys the items from 1 to their count, and forgets all others.
  void Clear();
  void onDestroy() override;

 private:
  void dropAwake();
  void RegisterBtnClick(const Ptr<Transform>& button);
  void OnHeaderClick(const Ptr<SceneObject>& header, const Ptr<UIEventData>& data);
  void OnItemClick(const Ptr<SceneObject>& mark, const Ptr<UIEventData>& data);
  void ClickButton(int index, const Ptr<Transform>& button);
  void Unmark() const;
  /// Marks the item, shows its text in the header and closes the list.
  void Choose(const Ptr<Transform>& button);

  CallBack m_callBack;
  ShowCallBack m_showListCallback;
  /// The items and the direct children.
  List<Ptr<Transform>> transList;
  OrderedMap<int, Ptr<Transform>> btnList;
  Ptr<Transform> selectTrans, arrow_down, arrow_up, selectlabel, otherTransRoot, dropListRootTrans;
  /// The marks of the chosen item, and the unselected one of the first.
  Ptr<Transform> lastSelect, lastUnSelect, firstSelect;
  Vector3 startPos;
  int activeBtnNum = 0;
  bool isButtonShow = false;
};

}  // namespace brelm
