#include "ui/BrelmUITools.h"

#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"

namespace brelm {

Ptr<Transform> BrelmUITools::GetTrans(const Ptr<Transform>& parentTrans, std::string_view needTransName) {
  if (!parentTrans || needTransName.empty()) return parentTrans;
  if (auto child = parentTrans->find(needTransName)) return child;
  for (int i = 0; i < parentTrans->childCount(); ++i) {
    if (auto found = GetTrans(parentTrans->child(i), needTransName)) return found;
  }
  return nullptr;
}

}  // namespace brelm
