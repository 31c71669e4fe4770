/*
 * Holds the process-wide text behind the shared builder and two scene searches, one counting
 * active siblings and one matching components by registered class name.
 */
#include "core/text/CommonStringBuilder.h"

#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"

namespace brelm {
namespace {

struct SharedBuilder {
  std::string text;
};

}  // namespace

int CommonStringBuilder::GetSiblingActiveIndex(const Ptr<Transform>& trans) {
  if (!trans || !trans->parent()) return 0;
  // Starts below zero so that the first active child gets 0. With children active, inactive,
  // active, the third gets 1; an inactive node ahead of all active ones gets -1.
  int index = -1;
  for (const Ptr<Transform>& child : trans->parent()->children()) {
    if (child && child->object()->isActive()) ++index;
    if (child == trans) break;
  }
  return index;
}

Ptr<Component> CommonStringBuilder::FindComponent(const Ptr<Component>& component, std::string_view componentName) {
  if (!component) return {};
  for (const Ptr<Component>& one : component->object()->componentsInChildren<Component>(true)) {
    const TypeInfo* type = TypeRegistry::of(*one);
    if (type && type->shortName() == componentName) return one;
  }
  return {};
}

std::string& CommonStringBuilder::Builder() { return processState<SharedBuilder>().text; }

}  // namespace brelm
