/*
 * Keeps a copy of each texture's image for the whole process and makes it anew when the texture's
 * version differs from the one noted. Callers share the image, so one they still hold outlives its
 * replacement or removal here.
 */
#include "engine/picture/TextureImages.h"

#include <unordered_map>

#include "engine/assets/AssetStore.h"
#include "engine/base/ProcessState.h"
#include "engine/render/surfaces/Texture.h"

namespace engine {
namespace {

struct Known {
  /// Held, so that no other texture gets its address.
  Ptr<const Texture> texture;
  uint32_t version = 0;
  std::shared_ptr<const Image> image;
  int lastPicture = 0;
};

struct Shelf {
  Shelf() {
    AssetStore::addLetGo([] { processState<Shelf>().known.clear(); });
  }
  std::unordered_map<const Texture*, Known> known;
  int picture = 0;
};

}  // namespace

std::shared_ptr<const Image> TextureImages::of(const Texture& texture) {
  auto& shelf = processState<Shelf>();
  Known& known = shelf.known[&texture];
  known.lastPicture = shelf.picture;
  if (!known.image || known.version != texture.version()) {
    known.texture = &texture;
    known.version = texture.version();
    known.image = std::make_shared<const Image>(texture.image());
  }
  return known.image;
}

void TextureImages::age() {
  constexpr int kPatience = 100;
  auto& shelf = processState<Shelf>();
  ++shelf.picture;
  std::erase_if(shelf.known, [&](const auto& entry) {
    // An image last used in picture 5 stays while the count is 105 and goes at 106, as 5 < 106 -
    // 100. One whose texture pointer has become empty goes at once.
    return !entry.second.texture || entry.second.lastPicture < shelf.picture - kPatience;
  });
}

}  // namespace engine
