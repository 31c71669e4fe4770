#pragma once
#include "Ground.h"
#include "engine/assets/Asset.h"
#include "engine/base/TextNode.h"

namespace engine {
class TreeTemplate;
}

namespace brelm {

/// The file of an AI number: a tree as TreeTemplate describes it, behind the line "asset: BehaviorTree". A file with a
/// mistake is no asset, and the log names its line.
class BehaviorTreeAsset : public Asset {
 public:
  /// `name` is an AI number, or what a TreeReference says.
  static std::string PathOf(std::string_view name);
  /// At once; none when there is no such tree.
  static Ptr<BehaviorTreeAsset> Load(std::string_view name);

  /// Makes it the tree of that AI number, unless the number has one.
  void Register(int aiNumber, bool elite) const;

 protected:
  void readText(const TextNode& text) override;

 private:
  TextNode m_text;
  Ptr<TreeTemplate> m_tree;
};

}  // namespace brelm
