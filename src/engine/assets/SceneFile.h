#pragma once
#include <memory>
#include <string>

#include "engine/assets/Asset.h"
#include "engine/base/Delegate.h"

namespace engine {

class Scene;

/// Scene files, by which SceneSet opens scenes; the scene is called as the file is:
///
///   scene: village
///   environment: {fog: true, fogColor: [0.5, 0.6, 0.7], fogEnd: 80}
///   objects:
///     - object: ground
///     - template: $props/gate.prefab
///       pos: [0, 0, 12]
///
/// The objects are written as in a template. What else belongs to a scene is read by the module that knows it.
class SceneFile : public Asset {
 public:
  using PartReader = Delegate<void(Scene& scene, const TextNode& part)>;

  /// Reads the member of that name, before the objects wake. Throws InvalidOperation when the name is taken.
  static void addPart(const std::string& member, const PartReader& reader);

  /// Fills a new scene.
  void build(Scene& scene) const;

 protected:
  void readText(const TextNode& text) override;

 private:
  std::shared_ptr<const TextNode> text_;
};

}  // namespace engine
