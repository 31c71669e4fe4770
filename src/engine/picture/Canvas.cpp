#include "engine/picture/Canvas.h"

#include <algorithm>

namespace engine {

Canvas::Canvas(int width, int height) : image{width, height, {}} {
  image.pixels.resize(size_t{4} * width * height);
  clearDepth();
}

void Canvas::clearColor(const Color& color) {
  const auto bytes = color.bytes();
  for (size_t i = 0; i < image.pixels.size(); i += 4) std::copy(bytes.begin(), bytes.end(), &image.pixels[i]);
}

void Canvas::clearDepth() { depth.assign(image.pixels.size() / 4, 1); }

}  // namespace engine
