#pragma once
#include "ui/lists/ItemPool.h"
#include "ui/lists/pooled/BrelmScrollViewBase.h"

namespace brelm {

/// The pool of one template of a pooled list. Clicks and presses on an item reach the callbacks with the index that it
/// has at that moment, and drags on it move the list.
class BrelmScrollViewBase::BrSVItem : public ItemPool {
 public:
  /// Gives the template a box collider of 100 by 100 and a widget, where it lacks them.
  BrSVItem(BrelmScrollViewBase* scrollView, const Ptr<SceneObject>& source, const InitItemCall& init,
           const OnClickItemCall& click);

  void SetPressedItemCallback(const OnPressedItemCall& pressed) { m_onPressedItemCall = pressed; }
  /// Filled by the init callback. With `needResetTween` the tweens of its opening stand at their end.
  Ptr<Transform> GetUnUseItem(int index, bool needResetTween, int group);
  /// Parks it tiny and on a layer that is not drawn. It stays active: the finger or its momentum may be moving the list
  /// through this very item.
  void ReturnUseItem(const Ptr<Transform>& item);
  /// Has an item in use filled again.
  void RunInitCallBack(const Ptr<Transform>& item) const;

  void ClearUsedItems() override;
  void Clear() override;

  /// The size of the template's collider.
  Vector2 m_itemBox;

 private:
  void InitBoxSize();
  void Connect(const Ptr<Transform>& item, const Ptr<SceneObject>& touchable) override;
  static void ResetTween(const Transform& item);

  /// The owner.
  BrelmScrollViewBase* m_scrollView;
  OnClickItemCall m_onClickItemCall;
  OnPressedItemCall m_onPressedItemCall;
};

}  // namespace brelm
