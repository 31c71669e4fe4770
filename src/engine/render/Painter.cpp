/*
 * Turns clears, draws and blits into entries of the draw log, each noted with the view in force at
 * that moment. A painter starts from a home view built from the camera and the target; a change of
 * target or matrices then puts a changed copy in its place. Command buffers run against the
 * painter and call back into these same methods. The view a buffer leaves behind is dropped, while
 * its temporary textures stay until they are given back by name or the painter ends. Draws and
 * blits also add their cost to the shared DrawState.
 */
#include "engine/render/Painter.h"

#include "engine/base/Log.h"
#include "engine/base/ProcessState.h"
#include "engine/device/DeviceFacts.h"
#include "engine/render/GraphicsDevice.h"
#include "engine/render/shapes/Mesh.h"
#include "engine/render/shapes/SkinnedRenderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/scene/SceneObject.h"

namespace engine {
namespace {

// Must follow a change of target, as size and viewport are derived from it: the target's own size,
// or the screen's when there is none. The viewport becomes the whole target, so a smaller one has
// to be set afterwards.
void fillTarget(DrawView& view) {
  const auto& device = DeviceFacts::current();
  view.width = view.target ? view.target->width() : device.screenWidth;
  view.height = view.target ? view.target->height() : device.screenHeight;
  view.viewport = Rect(0, 0, static_cast<float>(view.width), static_cast<float>(view.height));
  for (const Ptr<RenderTexture>& texture : {view.target, view.depth}) {
    if (texture && !texture->isCreated()) texture->create();
  }
}

}  // namespace

DrawState& DrawState::get() { return processState<DrawState>(); }

Painter::Painter(const Ptr<Camera>& camera, const Ptr<RenderTexture>& target) : home_(make<DrawView>()) {
  home_->camera = camera;
  home_->target = target;
  home_->invertsCulling = DrawState::get().invertsCulling;
  home_->light = Daylight::now();
  fillTarget(*home_);
  if (camera) {
    // The camera's rectangle and depth texture belong to its own target. With another one, such as
    // the temporary picture that image effects start from, the viewport stays the whole of it. Two
    // empty targets count as the same, so a camera that draws to the screen gets its rectangle as
    // well.
    if (target == camera->target) {
      home_->depth = camera->depthTarget;
      home_->viewport = camera->pixelRect();
    }
    home_->worldToCamera = camera->worldToCamera();
    home_->projection = camera->projection();
  }
  view_ = home_;
}

Painter::Painter() : Painter(Camera::current(), DrawState::get().target) {}

Painter::~Painter() {
  // Textures that a command buffer took and did not give back end here.
  for (const auto& [name, texture] : temporaries_) RenderTexture::giveBack(texture);
}

void Painter::run(const CommandBuffer& buffer) {
  const Ptr<DrawView> before = view_;
  // Runs over a copy, so that a command may change the buffer without upsetting the loop.
  const std::vector<CommandBuffer::Command> commands = buffer.commands_;
  for (const auto& command : commands) guard([&] { command(*this); }, const_cast<CommandBuffer*>(&buffer));
  // Only the view goes back; the temporaries remain, so a later buffer run by the same painter can
  // still find them by name.
  view_ = before;
}

// ---- Where to

DrawView& Painter::changedView() {
  // The log and home_ may share the current view, so it is copied before the change and not edited
  // in place.
  view_ = make<DrawView>(*view_);
  return *view_;
}

void Painter::setTargets(const List<Ptr<RenderTexture>>& targets, const Ptr<RenderTexture>& depth, int layer) {
  DrawView& view = changedView();
  // The first texture is the main target and the rest are further ones: {A, B} gives target A and
  // further target B. An empty list or an empty first entry leads back to the home target.
  view.target = targets.empty() || !targets[0] ? home_->target : targets[0];
  view.furtherTargets.assign(targets.begin() + (targets.empty() ? 0 : 1), targets.end());
  view.depth = depth;
  view.layer = layer;
  fillTarget(view);
}

void Painter::setView(const Matrix4& worldToCamera, const Matrix4& projection) {
  DrawView& view = changedView();
  view.worldToCamera = worldToCamera;
  view.projection = projection;
}

void Painter::takeTemporary(PropertyId name, int width, int height, int depthBits, PixelFormat format) {
  // Taking a name twice gives the earlier texture back first; otherwise the map would lose it
  // without returning it.
  giveBackTemporary(name);
  // A size of zero or less means that of the home view, even if the current target is smaller:
  // with a home 1920 wide, a width of -1 gives 1920.
  const auto texture = RenderTexture::temporary(width > 0 ? width : home_->width, height > 0 ? height : home_->height,
                                                depthBits, format);
  texture->setName(name.name());
  temporaries_[name.number()] = texture;
}

void Painter::giveBackTemporary(PropertyId name) {
  // Held here because removing the entry drops the map's own reference. An unknown name changes
  // nothing.
  const Ptr<RenderTexture> texture = temporaries_.valueOr(name.number(), nullptr);
  if (temporaries_.remove(name.number())) RenderTexture::giveBack(texture);
}

// ---- What

void Painter::clear(bool depth, bool color, const Color& background, const Ptr<Material>& sky) {
  DrawEntry& entry = DrawLog::add(DrawEntry::Kind::Clear, view_);
  entry.clearsDepth = depth;
  entry.clearsColor = color;
  entry.color = background;
  entry.material = sky;
}

void Painter::draw(const Work& work) {
  if (!work.mesh || !work.material) return;
  // A pass that is asked for by number is noted as it is, without the test for camera passes
  // below.
  if (work.pass >= 0) return noteDraw(work, work.pass);
  const Ptr<Shader>& shader = work.replacement ? work.replacement : work.material->shader();
  // Without a shader there is one way to draw it.
  if (!shader) return noteDraw(work, 0);
  // The passes counted are those of the replacement if there is one. Of three passes where the
  // second isn't for cameras, 0 and 2 are noted, as two entries.
  for (int pass = 0; pass < static_cast<int>(shader->passes.size()); ++pass) {
    if (shader->passes[pass].isForCameras()) noteDraw(work, pass);
  }
}

void Painter::noteDraw(const Work& work, int pass) {
  // Counted for each pass, so a material drawn in two passes costs twice as much.
  DrawState::get().busyMilliseconds += GraphicsDevice::current().millisecondsPerDraw;
  DrawEntry& entry = DrawLog::add(DrawEntry::Kind::Draw, view_);
  entry.renderer = work.renderer;
  if (work.renderer) entry.layer = work.renderer->object()->layer();
  entry.mesh = work.mesh;
  entry.submesh = work.submesh;
  entry.material = work.material;
  entry.shader = work.replacement ? work.replacement : work.material->shader();
  entry.pass = pass;
  entry.queue = work.material->queue();
  entry.place = work.place;
  entry.copies = work.copies;
  entry.scissor = scissor(work.renderer.raw());
  // Taken from the material itself beside the reference above, since its values may be changed for
  // a later draw.
  entry.own = *work.material;
  if (work.block) entry.block = *work.block;
  if (DrawLog::keepsPoses()) {
    if (const auto skinned = as<SkinnedRenderer>(work.renderer)) entry.pose = skinned->pose();
  }
}

Rect Painter::scissor(const Renderer* renderer) const {
  if (!renderer || !renderer->clip) return view_->viewport;
  const Matrix4 toPicture = view_->projection * view_->worldToCamera;
  const Rect& whole = view_->viewport;
  const auto toPixels = [&](const Vector3& point) {
    // Projection gives -1 to 1, which becomes 0 to 1 and is then cut off at the edges. In a
    // viewport from 0 to 800, x = 0 lands on 400, while x = -1.5 becomes -0.25 and is held at 0.
    const Vector2 place = (toPicture.projectedPoint(point).xy() + Vector2(1, 1)) / 2;
    return whole.min() + Vector2::scale(Vector2(clamp01(place.x), clamp01(place.y)), whole.size());
  };
  const Vector2 a = toPixels(renderer->clip->min()), b = toPixels(renderer->clip->max());
  // The projection may swap the two corners, so they are sorted again for each axis.
  return Rect::fromCorners(Vector2::min(a, b), Vector2::max(a, b));
}

void Painter::blit(const Ptr<Texture>& source, const Ptr<RenderTexture>& destination, const Ptr<Material>& material,
                   int pass, const Vector2& scale, const Vector2& offset) {
  DrawState::get().busyMilliseconds += GraphicsDevice::current().millisecondsPerDraw;
  const Ptr<DrawView> before = view_;
  // Without a destination this goes to the home target. The view is put back at the end, so a blit
  // doesn't redirect later draws.
  setTarget(destination);
  DrawEntry& entry = DrawLog::add(DrawEntry::Kind::Blit, view_);
  entry.source = source;
  entry.scale = scale;
  entry.offset = offset;
  entry.scissor = view_->viewport;
  if (material) {
    // Has to come before the values are taken for the entry below, or they would lack this source.
    // The material keeps the source after the blit.
    material->setMainTexture(source);
    entry.material = material;
    entry.shader = material->shader();
    entry.pass = pass;
    entry.own = *material;
  }
  view_ = before;
}

}  // namespace engine
