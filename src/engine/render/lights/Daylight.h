#pragma once
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Vector3.h"

namespace engine {

/// The suns and the ambient light of the active scene as they were at one moment, whatever has become of the scene.
class Daylight {
 public:
  static Daylight now();
  /// On a surface of that layer that looks into that direction. Without a sun it is as bright as its texture is.
  Color on(int layer, const Vector3& normal) const;

 private:
  struct Sun {
    uint32_t cullingMask = 0;
    Color color;
    Vector3 way;
  };
  /// The first that shines on a layer lights it.
  std::vector<Sun> suns_;
  Color sky_, equator_, ground_;
};

}  // namespace engine
