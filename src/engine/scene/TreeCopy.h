#pragma once
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/scene/SceneObject.h"

namespace engine {

class Box;

/// A facet of a class of components: what a copy keeps from one user to the next because it is dear to make. Those are
/// some fields or, when none is named, a component that somebody has added.
struct KeptByCopies : Object {
  explicit KeptByCopies(std::vector<std::string> fields = {}) : fields(std::move(fields)) {}
  const std::vector<std::string> fields;
};

/// A copy of a tree that serves one user after the other, and is like new for each: `rest` when it comes back, `renew`
/// before it goes out again.
///
/// What `clone` copies is put back: places and parents, names, tags and layers, switches, and all registered fields.
/// Components that were added go. State that no field tells is the component's own to drop in `onDisable`, which comes
/// to each of them between two users.
class TreeCopy {
 public:
  /// The copy sleeps. The original has to last as long as this.
  explicit TreeCopy(const SceneObject& original);
  TreeCopy(const TreeCopy&) = delete;

  const Ptr<SceneObject>& object() const noexcept { return parts_.front().copy; }

  /// Gives what else hangs in the tree, which is not the copy's to keep or to end.
  List<Ptr<SceneObject>> rest();
  /// The parent of the whole and its own switch are left to the caller. False when a part has been destroyed, so that
  /// the copy cannot be used again.
  bool renew();
  /// The fields that are kept otherwise.
  void renewKept();

 private:
  /// A component and its counterpart.
  struct Pair {
    Ptr<Component> original, copy;
  };
  struct Part {
    Ptr<const SceneObject> original;
    Ptr<SceneObject> copy;
    std::vector<Pair> components = {};
    /// The first behind it that is not below it.
    size_t end = 0;
  };

  Ptr<SceneObject> copyObject(const SceneObject& original);
  void copyFields(const Pair& pair) const;
  void copyField(const FieldInfo& field, Component& original, Component& copy) const;
  void renewObject(const Part& part) const;
  void renewFields(const Pair& pair, bool keptOnes) const;
  Value translated(const Value& value) const;
  Ptr<Object> translated(Box& original) const;

  void addOthers(size_t part, List<Ptr<SceneObject>>& others) const;

  /// Parents before children.
  std::vector<Part> parts_;
  /// From what is in the original to what is in the copy.
  std::unordered_map<const Object*, Object*> counterparts_;
};

}  // namespace engine
