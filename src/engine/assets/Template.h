#pragma once
#include "engine/assets/Asset.h"

namespace engine {

class SceneObject;
class Transform;

/// An object with all that belongs to it, ready to be copied into a scene as often as needed. Its file:
///
///   object: button
///   layer: UI
///   pos: [10, 20, 0]            # also rot (degrees) and scale
///   components:
///     - BoxCollider: {size: [80, 40, 0]}
///     - UiButton: {scaleTarget: ./caption}
///   children:
///     - object: caption
///       active: false
///       components: [{UiLabel: {text: Close}}]
///     - template: $icon.prefab  # a copy of another one, changed by what else stands here
class Template : public Asset {
 public:
  Template() = default;
  /// Made in code: takes over a sleeping tree. Throws InvalidArgument when it is awake.
  explicit Template(const Ptr<SceneObject>& object);
  ~Template() override;

  /// The original itself, always asleep: for who wants to know something of it without a copy.
  const Ptr<SceneObject>& object() const noexcept { return object_; }
  /// A copy of the whole tree under the parent, or at the root of the active scene.
  Ptr<SceneObject> create(const Ptr<Transform>& parent = nullptr) const;

 protected:
  void readText(const TextNode& text) override;
  void onUnload() override;
  bool isUsed() const override;

 private:
  Ptr<SceneObject> object_;
  /// How many references lead into a tree like this one when nobody else knows it. 0 until asked for.
  mutable uint32_t ownReferences_ = 0;
};

}  // namespace engine
