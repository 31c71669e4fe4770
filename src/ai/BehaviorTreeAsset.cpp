/*
 * Turns a tree file into a template and hands it to the tree runtime under an AI number.
 */
#include "ai/BehaviorTreeAsset.h"

#include "ai/agent/BrBehaviorTree.h"
#include "engine/trees/TreeRuntime.h"
#include "resources/ResourcePathConst.h"
#include "resources/loaders/AssetLoaderManager.h"

namespace brelm {

std::string BehaviorTreeAsset::PathOf(std::string_view name) {
  return concat(ResourcePathConst::BEHAVIOR_TREE_PATH, name, ".asset");
}

Ptr<BehaviorTreeAsset> BehaviorTreeAsset::Load(std::string_view name) {
  return as<BehaviorTreeAsset>(AssetLoaderManager::Instance()->LoadAsset(PathOf(name)));
}

void BehaviorTreeAsset::readText(const TextNode& text) {
  m_text = text;
  // The "asset" line is for the loader and no part of the tree. It goes before the text is kept,
  // because a tree that refers to this one gets `m_text` as it stands.
  std::erase_if(m_text.members, [](const TextNode::Member& member) { return member.name == "asset"; });
  m_tree = TreeTemplate::read(m_text, [&](const std::string& name) {
    const Ptr<BehaviorTreeAsset> other = Load(name);
    if (!other) text.fail(concat("there is no tree \"", name, "\""));
    return other->m_text;
  });
}

void BehaviorTreeAsset::Register(int aiNumber, bool elite) const {
  if (BrBehaviorTree::Shared().m_treeVarDic.contains(aiNumber)) return;
  TreeRuntime::get().preload(m_tree, aiNumber, elite);
  BrBehaviorTree::SetSharedVariable(*m_tree, aiNumber);
}

}  // namespace brelm
