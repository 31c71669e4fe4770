/*
 * Keeps a canvas for each pair of target and layer and stamps it with the number of the current
 * picture whenever it is asked for. `tidy` drops what lacks that stamp before it counts on, so it
 * belongs between pictures.
 */
#include "engine/picture/Studio.h"

#include "engine/render/surfaces/Texture.h"

namespace engine {

std::shared_ptr<Canvas> Studio::canvas(const Texture* target, int layer, int width, int height) {
  Place& place = places_[{target, layer}];
  place.target = target;
  place.lastPicture = picture_;
  const Image* image = place.canvas ? &place.canvas->image : nullptr;
  // A change of size starts an empty canvas; whoever still holds the old one keeps that alive.
  if (!image || image->width != width || image->height != height)
    place.canvas = std::make_shared<Canvas>(width, height);
  return place.canvas;
}

std::shared_ptr<const Canvas> Studio::kept(const Texture& target) {
  const auto place = places_.find({&target, 0});
  if (place == places_.end()) return nullptr;
  place->second.lastPicture = picture_;
  return place->second.canvas;
}

void Studio::tidy() {
  std::erase_if(places_, [&](const auto& entry) { return entry.second.lastPicture != picture_; });
  ++picture_;
}

}  // namespace engine
