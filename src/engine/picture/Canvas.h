#pragma once
#include <vector>

#include "engine/data/ImageFile.h"

namespace engine {

/// A picture in the making, with how far away each of its pixels is: 1 is the farthest.
struct Canvas {
  Canvas(int width, int height)
      : image{width, height, std::vector<uint8_t>(size_t{4} * width * height)}, depth(size_t{1} * width * height, 1) {}

  Image image;
  std::vector<float> depth;
};

}  // namespace engine
