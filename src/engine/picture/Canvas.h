#pragma once
#include <vector>

#include "engine/data/ImageFile.h"
#include "engine/math/Color.h"

namespace engine {

/// A picture in the making, with how far away each of its pixels is: 1 is the farthest.
struct Canvas {
  Canvas(int width, int height);

  void clearColor(const Color& color);
  void clearDepth();

  Image image;
  std::vector<float> depth;
};

}  // namespace engine
