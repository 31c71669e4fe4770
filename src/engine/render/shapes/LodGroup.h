#pragma once
#include <vector>

#include "engine/math/Vector3.h"
#include "engine/render/shapes/Renderer.h"

namespace engine {

class Camera;

/// Shows one of several sets of renderers, by how large the object appears.
class LodGroup : public Component {
 public:
  struct Level {
    /// Shown down to this share of the picture's height.
    float height = 0;
    List<Ptr<Renderer>> renderers;
  };

  /// The first is the finest.
  const List<Level>& levels() const noexcept { return levels_; }
  void setLevels(const List<Level>& levels) { levels_ = levels; }
  int levelCount() const noexcept { return levels_.count(); }

  /// Centre and size of what is measured, in the object's space.
  Vector3 center;
  float size = 1;

  /// Shows that level whatever the distance; -1 lets the size decide again.
  void force(int level) { forced_ = level; }
  int forced() const noexcept { return forced_; }

  /// The level that the camera shows, or the number of levels when the object is too small for the last one.
  int levelFor(const Camera& camera) const;

  // A class that overrides one of these calls it as well.
  void onEnable() override;
  void onDisable() override;

 private:
  friend class RenderStep;
  /// Marks the renderers that the camera leaves out in this pass.
  static void hideOthers(const Camera& camera, uint32_t pass);
  float largestScale() const;

  List<Level> levels_;
  int forced_ = -1;
};

}  // namespace engine
