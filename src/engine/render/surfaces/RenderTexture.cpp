/*
 * Pools render textures so that a passing need for one can reuse an earlier one of equal size,
 * depth and format. A texture taken out is held in a set until it is given back, then waits in a
 * list for the next request that fits; both live in the process state. The target for drawing
 * outside of cameras is kept apart, in the draw state.
 */
#include "engine/render/surfaces/RenderTexture.h"

#include "engine/base/Log.h"
#include "engine/base/ProcessState.h"
#include "engine/base/Text.h"
#include "engine/render/GraphicsDevice.h"
#include "engine/render/Painter.h"

namespace engine {
namespace {

struct Pool {
  List<Ptr<RenderTexture>> waiting;
  OrderedSet<Ptr<RenderTexture>> out;
};

}  // namespace

RenderTexture::RenderTexture(int width, int height, int depthBits, PixelFormat format, bool mipmaps, Shape shape,
                             int layers)
    : Texture(width, height, format, mipmaps, shape, layers), depthBits_(std::max(depthBits, 0)) {
  // Layers are filled with this colour when they are first touched, so it has to be set before
  // anybody reads or draws.
  blank_ = Color::clear;
}

bool RenderTexture::create() { return created_ = GraphicsDevice::current().supports(format()); }

Ptr<RenderTexture> RenderTexture::temporary(int width, int height, int depthBits, PixelFormat format) {
  auto& pool = processState<Pool>();
  // The depth is clamped as in the constructor: a request with -1 finds a texture with 0.
  const auto isFit = [&](const Ptr<RenderTexture>& one) {
    return one && one->width() == width && one->height() == height && one->depthBits() == std::max(depthBits, 0) &&
           one->format() == format;
  };
  const auto found = std::find_if(pool.waiting.begin(), pool.waiting.end(), isFit);
  Ptr<RenderTexture> texture;
  if (found == pool.waiting.end()) {
    texture = make<RenderTexture>(width, height, depthBits, format);
  } else {
    texture = *found;
    pool.waiting.erase(found);
    texture->setName("");
    texture->filter = Filter::Bilinear;
    texture->anisotropy = 1;
    texture->isLinear = false;
    texture->antiAliasing = 1;
  }
  // Outside of both branches, as new and reused ones alike need it.
  texture->wrap = Wrap::Clamp;
  pool.out.add(texture);
  return texture;
}

void RenderTexture::giveBack(const Ptr<RenderTexture>& texture) {
  auto& pool = processState<Pool>();
  if (!texture.raw()) return;
  if (!pool.out.remove(texture)) {
    Log::warning(concat("render texture ", texture.raw()->name(), " was given back, but it isn't out"), texture);
  } else if (texture) {
    pool.waiting.add(texture);
  }
}

int RenderTexture::temporariesOut() {
  const auto& out = processState<Pool>().out;
  return static_cast<int>(std::count_if(out.begin(), out.end(), [](const auto& one) { return bool(one); }));
}

Ptr<RenderTexture> RenderTexture::active() { return DrawState::get().target; }
void RenderTexture::setActive(const Ptr<RenderTexture>& texture) { DrawState::get().target = texture; }

}  // namespace engine
