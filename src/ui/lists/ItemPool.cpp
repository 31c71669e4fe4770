#include "ui/lists/ItemPool.h"

#include "core/tools/BrelmTools/Scene.h"
#include "engine/physics/BoxCollider.h"
#include "resources/instances/LatePlace.h"
#include "ui/events/WindowEventLister.h"

namespace brelm {

ItemPool::ItemPool(const Ptr<SceneObject>& source, const InitItemCall& init)
    : m_initItemCall(init), m_ItemObjSource(source), m_sourceItemName(source->name()) {}

Ptr<Transform> ItemPool::CreateNewItem(const Ptr<Transform>& parent) {
  if (!m_ItemObjSource) return nullptr;
  const Ptr<SceneObject> made = m_ItemObjSource->clone(parent);
  for (const auto& collider : made->componentsInChildren<BoxCollider>(true)) {
    Connect(made->transform(), collider->object());
    m_connected.add(collider->object());
  }
  TurnMark::Next(made);
  return made->transform();
}

Ptr<Transform> ItemPool::Take(const SItemID& id, const Ptr<Transform>& parent) {
  // A script may have destroyed one.
  Ptr<Transform> item;
  while (!item && !m_unUsedItems.empty()) {
    item = m_unUsedItems[0];
    m_unUsedItems.removeAt(0);
  }
  if (!item) item = CreateNewItem(parent);
  if (!item) return nullptr;

  m_usedItems.add(item);
  m_itemIDDic[item] = id;
  BrelmTools::SetParent(item, parent);
  item->object()->setName(concat(m_sourceItemName, "_", id.index));
  item->object()->setActive(true);
  return item;
}

void ItemPool::Free(const Ptr<Transform>& item) {
  if (item) TurnMark::Next(item->object());
  m_usedItems.remove(item);
  m_itemIDDic.remove(item);
  m_unUsedItems.add(item);
}

void ItemPool::OnInitItemCallback(const Ptr<Transform>& item, int index, int group) const {
  if (m_initItemCall) guard([&] { m_initItemCall(item, index, group); }, item);
}

void ItemPool::ClearUsedItems() {
  const List<Ptr<Transform>> used = std::exchange(m_usedItems, {});
  m_itemIDDic.clear();
  m_unUsedItems.addRange(used);
  for (const auto& item : used) {
    if (item) TurnMark::Next(item->object());
    BrelmTools::SetActive(item, false);
  }
}

void ItemPool::Clear() {
  destroy(std::exchange(m_ItemObjSource, nullptr));
  // What was never active would not say that it has gone.
  for (const auto& touchable : std::exchange(m_connected, {})) WindowEventLister::Forget(touchable);
  m_unUsedItems.clear();
  m_usedItems.clear();
  m_itemIDDic.clear();
  m_initItemCall = nullptr;
}

}  // namespace brelm
