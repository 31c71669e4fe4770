#include "ui/widgets/placement/UIComponentFilter.h"

#include "engine/base/TypeRegistry.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"

namespace brelm {

OrderedMap<std::string, bool> UIComponentFilter::GetComponentNames() const {
  OrderedMap<std::string, bool> names;
  for (const auto& component : object()->components<Component>()) {
    const TypeInfo* type = TypeRegistry::nearest(*component);
    if (!type || component == this || component == transform()) continue;
    if (type->name().find("m2.") == std::string::npos)
      names.add(type->name(), m_exportComponentList.contains(type->name()));
  }
  return names;
}

void UIComponentFilter::GetGroupNameAndCount() {
  groupCount = transform()->childCount();
  if (groupCount == 0) return;
  groupName = transform()->child(0)->object()->name();
  std::erase_if(groupName, [](char c) { return c >= '0' && c <= '9'; });
}

}  // namespace brelm
