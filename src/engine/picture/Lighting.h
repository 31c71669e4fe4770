#pragma once
#include "engine/math/Color.h"
#include "engine/math/Vector3.h"

namespace engine {

/// The sun and the ambient light of the active scene. Inner part of this folder.
class Lighting {
 public:
  /// As it falls on the layer.
  explicit Lighting(int layer);
  /// On a surface that looks into that direction. A scene without a sun is as bright as its textures are.
  Color on(const Vector3& normal) const;

 private:
  bool hasSun_ = false;
  Color sun_, sky_, equator_, ground_;
  Vector3 toSun_;
};

}  // namespace engine
