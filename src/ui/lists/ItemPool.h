#pragma once
#include "Ground.h"

namespace engine {
class SceneObject;
class Transform;
}  // namespace engine

namespace brelm {

/// Which entry of its list an item shows.
struct SItemID {
  int index = 0, group = 0;
};

/// The copies of one item template of a list. They are made when none is free, lent out oldest first, and never
/// destroyed: they go with their list. One in use is named "<template>_<index>", and scripts find it by that.
class ItemPool : public Object {
 public:
  using InitItemCall = Delegate<void(const Ptr<Transform>& item, int index, int group)>;

  /// In the order in which they were taken.
  const List<Ptr<Transform>>& UsedItems() const { return m_usedItems; }
  /// nullptr for one that is not in use.
  const SItemID* IdOf(const Ptr<Transform>& item) const { return m_itemIDDic.get(item); }

  /// Has the owner fill an item. An error in that is logged and costs only this one entry.
  void OnInitItemCallback(const Ptr<Transform>& item, int index, int group) const;
  /// All in use become free and inactive.
  virtual void ClearUsedItems();
  /// The end: destroys the template, and lets go of items, handlers and callbacks.
  virtual void Clear();

  InitItemCall m_initItemCall;

 protected:
  ItemPool(const Ptr<SceneObject>& source, const InitItemCall& init);

  /// A free or new item below the parent, active, named, and in use from now on. None once the template has gone.
  Ptr<Transform> Take(const SItemID& id, const Ptr<Transform>& parent);
  void Free(const Ptr<Transform>& item);
  /// Called for each object of a new item that has a box collider.
  virtual void Connect(const Ptr<Transform>& item, const Ptr<SceneObject>& touchable) = 0;

  Ptr<SceneObject> m_ItemObjSource;

 private:
  Ptr<Transform> CreateNewItem(const Ptr<Transform>& parent);

  std::string m_sourceItemName;
  List<Ptr<Transform>> m_unUsedItems, m_usedItems;
  OrderedMap<Ptr<Transform>, SItemID> m_itemIDDic;
  List<Ptr<SceneObject>> m_connected;
};

}  // namespace brelm
