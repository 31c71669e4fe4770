#include "engine/picture/Studio.h"

namespace engine {

std::shared_ptr<Canvas> Studio::canvas(const Texture* target, int layer, int width, int height) {
  Place& place = places_[{target, layer}];
  place.lastPicture = picture_;
  const Image* image = place.canvas ? &place.canvas->image : nullptr;
  if (!image || image->width != width || image->height != height) place.canvas = std::make_shared<Canvas>(width, height);
  return place.canvas;
}

void Studio::tidy() {
  std::erase_if(places_, [&](const auto& entry) { return entry.second.lastPicture != picture_; });
  ++picture_;
}

}  // namespace engine
