#pragma once
#include <unordered_set>
#include <utility>
#include <vector>

#include "engine/base/TextNode.h"
#include "engine/scene/SceneObject.h"

namespace engine {

/// Builds sleeping trees from text. First come all objects with their components, then the fields, so that a reference
/// finds what stands further down. Inner part of this folder.
class TreeReader {
 public:
  /// The text must live until `fillFields`.
  Ptr<SceneObject> read(const TextNode& text);
  void fillFields();

 private:
  struct Member;
  static const Member kMembers[];

  void readComponents(SceneObject& object, const TextNode& list);
  void readComponent(SceneObject& object, const std::string& name, const TextNode& fields);
  void readChildren(SceneObject& object, const TextNode& list);

  std::vector<std::pair<Ptr<Component>, const TextNode*>> fields_;
  /// Components that the text has named already.
  std::unordered_set<const Component*> named_;
  int objects_ = 0;
};

}  // namespace engine
