#pragma once
#include <unordered_map>
#include <vector>

#include "engine/scene/SceneObject.h"

namespace engine {

class Box;

/// A copy of a tree that serves one user after the other, and is like new for each: only its objects last. Components
/// end with every user and are made anew for the next, so none of them needs to know that it is lent.
class TreeCopy {
 public:
  /// The copy sleeps. The original has to last as long as this.
  explicit TreeCopy(const SceneObject& original);
  TreeCopy(const TreeCopy&) = delete;

  const SceneObject& original() const noexcept { return *parts_.front().original; }
  const Ptr<SceneObject>& object() const noexcept { return parts_.front().copy; }

  /// Brings parts that were moved back into the tree, and gives what else hangs there.
  List<Ptr<SceneObject>> tidy();
  /// Ends the components of an inactive copy, but for that by which its owner knows it, and every LifePtr to its nodes.
  void rest(const Component& mark);
  /// Afterwards it sleeps as a new copy does, wherever its owner keeps it. False when a part has been destroyed, so that
  /// it cannot be used again.
  bool renew();

 private:
  struct Part {
    Ptr<const SceneObject> original;
    /// Of the original, without its transform.
    List<Ptr<Component>> components;
    Ptr<SceneObject> copy;
    /// The first behind it that is not below it.
    size_t end = 0;
  };

  void addParts(const SceneObject& original, const Ptr<Transform>& parent);
  bool isWhole() const;
  void bringBack() const;
  void renewObject(const Part& part) const;
  void makeComponents();
  void copyFields(Component& original, Component& copy) const;
  Value translated(const Value& value) const;
  Ptr<Object> translated(Box& original) const;

  void addOthers(size_t part, List<Ptr<SceneObject>>& others) const;

  /// Parents before children.
  std::vector<Part> parts_;
  /// From what is in the original to what is in the copy.
  std::unordered_map<const Object*, Object*> counterparts_;
};

}  // namespace engine
