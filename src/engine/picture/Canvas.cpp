/*
 * Sizes a picture of four bytes per pixel with one depth for each, and resets colour and depth
 * separately.
 */
#include "engine/picture/Canvas.h"

#include <cstring>

namespace engine {

Canvas::Canvas(int width, int height) : image{width, height, {}} {
  image.pixels.resize(size_t{4} * width * height);
  // The number of depths is taken from the pixels, so these must be sized first.
  clearDepth();
}

void Canvas::clearColor(const Color& color) {
  const auto bytes = color.bytes();
  uint8_t* const end = image.pixels.data() + image.pixels.size();
  for (uint8_t* pixel = image.pixels.data(); pixel != end; pixel += 4) std::memcpy(pixel, bytes.data(), 4);
}

void Canvas::clearDepth() { depth.assign(image.pixels.size() / 4, 1); }

}  // namespace engine
