#pragma once
#include "Ground.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"
#include "engine/scene/EndsEvenUnwoken.h"
#include "ui/lists/ViewDirection.h"

namespace engine {
class BoxCollider;
class UiPanel;
class UiSpringPosition;
}  // namespace engine

namespace brelm {

class BrelmDragScrollView;
class UIEventData;

/// What all lists have in common that keep only the items near their view. It makes its object a clipping panel, as
/// large as its box collider if it has one, with three children:
///
///   UseItems      the items in use; scrolling moves this node
///   UnuseItems    where the others wait
///   Drag          catches the touches that hit no item
///
/// There is a pool for each item template, known by the template's name. Derived classes say where items go and how far
/// the content may move; the base alone never moves it.
class BrelmScrollViewBase : public Component, public EndsEvenUnwoken {
 public:
  class BrSVItem;

  /// An index counts the items of one template from 0. Clicks and presses name the object whose collider was hit.
  using InitItemCall = Delegate<void(const Ptr<Transform>& item, int index, int group)>;
  using OnClickItemCall = Delegate<void(const Ptr<Transform>& clicked, int index, const Ptr<UIEventData>& data)>;
  using OnPressedItemCall =
      Delegate<void(const Ptr<Transform>& pressed, int index, bool isPressed, const Ptr<UIEventData>& data)>;
  /// Accepted for the scripts' sake; no item event calls it.
  using OnSelectItemCall = OnPressedItemCall;

  /// Once: another call builds everything a second time and forgets the templates.
  virtual void Init(ViewDirection direction);
  /// Adds a template, in place of one of the same name. The callbacks are functions of a script, or none.
  virtual void AddItem(const Ptr<SceneObject>& item, const Ptr<Object>& init, const Ptr<Object>& click,
                       const Ptr<Object>& select);
  void SetPressedItemCallback(const std::string& name, const OnPressedItemCall& pressed);

  // ---- Items. A name that is no template's gives none and takes nothing.
  Ptr<Transform> GetUnUseItem(const std::string& name, int index, bool needResetTween, int group);
  void ReturnUseItem(const std::string& name, const Ptr<Transform>& item);
  List<Ptr<Transform>> GetAllUsedItems() const;
  /// The smallest and the largest index in use, whatever the template; 0 without any.
  int GetFirstUsedItemIndex() const { return UsedIndexes().first; }
  int GetLastUsedItemIndex() const { return UsedIndexes().second; }
  virtual void ClearUsedItems();

  // ---- Movement
  /// The way that brings the content back into the view. Corners and way are in the world.
  virtual Vector2 CaculateContrainRect(const Vector2& minRect, const Vector2& maxRect, const Vector2& minArea,
                                       const Vector2& maxArea);
  /// How much of a step of the finger the content follows.
  virtual Vector2 CaculateDragOffset(const Vector2& offset);
  void SetDragEnable(bool canDrag) { m_canDrag = canDrag; }
  bool CanDrag() const { return m_canDrag; }
  /// Stops content that is springing back.
  void OnDisableSpringPosition();
  /// Stops it also where it glides on, whichever item was flicked.
  void Halt();
  const Ptr<Transform>& mItemRootTrans() const { return m_useItemRoot; }
  ViewDirection mDirection() const { return m_direction; }

  virtual void OnReset() { m_canDrag = true; }
  /// Destroys the templates and forgets their callbacks.
  virtual void Release();
  void onDestroy() override { Release(); }

  Ptr<UiPanel> mUIPanel;

 protected:
  virtual void AddItemBase(const Ptr<SceneObject>& item, const InitItemCall& init, const OnClickItemCall& click,
                           const OnSelectItemCall& select);
  Ptr<BrSVItem> PoolOf(const std::string& name) const { return m_itemDic.valueOr(name, nullptr); }
  bool IsVertical() const { return m_direction == ViewDirection::Vertical; }
  bool HasItems() const;
  /// The part of a size or place that lies on the scroll axis.
  float Along(const Vector2& vector) const { return IsVertical() ? vector.y : vector.x; }
  Vector2 ViewSize() const { return {static_cast<float>(m_scrollViewWidth), static_cast<float>(m_scrollViewHeight)}; }

  Ptr<Transform> m_useItemRoot, m_unUsedRoot;
  Ptr<BrelmDragScrollView> m_dragScrollViewMono;
  Ptr<BoxCollider> m_dragScrollViewCollider;
  int m_scrollViewWidth = 0, m_scrollViewHeight = 0;
  bool m_canDrag = true;

 private:
  void InitPanel();
  void InitContent();
  std::pair<int, int> UsedIndexes() const;

  OrderedMap<std::string, Ptr<BrSVItem>> m_itemDic;
  Ptr<UiSpringPosition> m_SpringPositionMono;
  ViewDirection m_direction = ViewDirection::Horizontal;
};

}  // namespace brelm
