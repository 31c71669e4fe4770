#include "engine/trees/TreeTask.h"

#include "engine/trees/TreeAgent.h"
#include "engine/trees/TreeInstance.h"

namespace engine {

TreeInstance& TreeTask::tree() const {
  if (!tree_) throwNullReference(typeid(TreeInstance).name());
  return *tree_;
}

TreeAgent& TreeTask::agent() const {
  TreeAgent* agent = tree().agent();
  if (!agent) throwNullReference(typeid(TreeAgent).name());
  return *agent;
}

int TreeParent::childCount() const { return tree().children(id()).count(); }

const TreeTask& TreeParent::child(int index) const { return tree().task(tree().children(id())[index]); }

}  // namespace engine
