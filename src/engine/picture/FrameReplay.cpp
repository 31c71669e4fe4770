/*
 * Draws the logged frame again into canvases of the studio by way of its queue, and can then lay
 * outlines of colliders and names of objects over the screen. The constructor does the main part:
 * findCover settles what a covering window hides, findSources widens the wanted targets to what
 * they read, and play draws the remaining entries in the order of the log. Both draws and blits
 * get their sources from the canvases of this replay, from canvases kept earlier or from the
 * images of textures. A null target stands for the screen throughout.
 */
#include "engine/picture/FrameReplay.h"

#include <algorithm>
#include <cmath>
#include <span>

#include "engine/base/Log.h"
#include "engine/device/DeviceFacts.h"
#include "engine/physics/BoxCollider.h"
#include "engine/picture/TextPainter.h"
#include "engine/picture/TextureImages.h"
#include "engine/render/Camera.h"
#include "engine/render/shapes/Mesh.h"
#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/RenderTexture.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/text/UiLabel.h"
#include "engine/ui/widgets/UiDrawCall.h"

namespace engine {
namespace {

constexpr int kCheckerSide = 8;

/// What stands for a texture that is not there.
const Image& checkerboard() {
  static const Image kBoard = [] {
    Image image{kCheckerSide, kCheckerSide, {}};
    for (int i = 0; i < kCheckerSide * kCheckerSide; ++i) {
      // Adding the row shifts the pattern by one from row to row: pixel 1 is light, and so is
      // pixel 8 below pixel 0, as 8 + 1 is odd. Without it there would be stripes.
      const uint8_t light = (i + i / kCheckerSide) % 2 ? 255 : 60;
      image.pixels.insert(image.pixels.end(), {light, 0, light, 255});
    }
    return image;
  }();
  return kBoard;
}

/// The widgets that the entry draws; none if it draws something else. Their window may have closed with the frame.
const UiDrawCall* widgetsOf(const DrawEntry& entry) {
  const auto* call = dynamic_cast<const UiDrawCall*>(entry.renderer.raw());
  return call && !call->widgets().empty() ? call : nullptr;
}

// Null both when the entry has no such value and when it holds one of another type, so callers
// need a single test.
template <class T>
const T* valueOf(const DrawEntry& entry, PropertyId id) {
  const auto* content = entry.value(id);
  return content ? std::get_if<T>(content) : nullptr;
}

/// How much is there of what comes or goes. Other shaders may find the value left in the material.
float shareOf(const DrawEntry& entry) {
  const PropertyId share = "_AlphaValue";
  const bool isAsked = entry.shader.raw() && entry.shader.raw()->hasProperty(share);
  const float* value = isAsked ? valueOf<float>(entry, share) : nullptr;
  return value ? *value : 1;
}

// White stands in for a missing colour. The share scales alpha alone: an alpha of 0.8 with a share
// of 0.5 gives 0.4.
Color colorOf(const DrawEntry& entry) {
  const Vector4* color = valueOf<Vector4>(entry, "_Color");
  return (color ? Color(color->x, color->y, color->z, color->w) : Color::white) * Color(1, 1, 1, shareOf(entry));
}

// The queue decides in three ranges: past the last opaque one surfaces mix, from AlphaTest up to
// it they are cut out, and below that they cover.
Rasterizer::Blend blendOf(int queue) {
  if (queue > Shader::kLastOpaqueQueue) return Rasterizer::Blend::Mix;
  return queue >= Shader::AlphaTest ? Rasterizer::Blend::CutOut : Rasterizer::Blend::Cover;
}

/// Passes of one material differ in their shaders only, so the first one shows all there is.
bool isFurtherPass(const DrawEntry& entry, const DrawEntry& before) {
  return entry.kind == DrawEntry::Kind::Draw && before.kind == entry.kind && entry.renderer.raw() &&
         entry.pass > before.pass && entry.view.raw() == before.view.raw() &&
         entry.renderer.raw() == before.renderer.raw() && entry.submesh == before.submesh &&
         entry.material.raw() == before.material.raw();
}

/// The bits of the number say on which sides it lies.
Vector3 cornerOf(const Bounds& bounds, int number) {
  // Number 5 has bits 1 and 4 set, so it is the corner at (+x, -y, +z). Numbers 0 to 7 give all
  // eight corners.
  const Vector3 side(number & 1 ? 1 : -1, number & 2 ? 1 : -1, number & 4 ? 1 : -1);
  return bounds.center + Vector3::scale(bounds.extents, side);
}

/// Of a mesh that bones move the bounds say nothing, nor do widgets keep theirs.
bool isOutOfView(const DrawEntry& entry, const Matrix4& place) {
  if (!entry.pose.empty() || dynamic_cast<const UiDrawCall*>(entry.renderer.raw())) return false;
  const Bounds& bounds = entry.mesh.raw()->bounds();
  const Matrix4 toPicture = entry.view->projection * entry.view->worldToCamera * place;
  int common = ~0;
  for (int corner = 0; corner < 8; ++corner)
    common &= Rasterizer::sidesBeyond(toPicture * Vector4(cornerOf(bounds, corner), 1));
  // A bit that is left means that all eight corners lie beyond one and the same side. Corners
  // beyond different sides, such as left and right, leave 0, since the box may span the view
  // between them. Bounds without any size are not trusted, and their mesh is drawn.
  return common != 0 && bounds.extents != Vector3::zero;
}

/// Upright, and from the bottom left clockwise, as widgets are that nobody has turned.
bool fillsView(std::span<const Rasterizer::Corner, 4> quad) {
  constexpr Vector2 kCorners[] = {{-1, -1}, {-1, 1}, {1, 1}, {1, -1}};
  for (int i = 0; i < 4; ++i) {
    const Vector4& place = quad[i].place;
    // Multiplying by the signs of the view's corner turns both directions into one test: (-1.2,
    // -1) becomes (1.2, 1) and passes. A w of 1 means that x and y need no division to be places
    // in the view.
    const bool isBeyond = place.x * kCorners[i].x >= 1 && place.y * kCorners[i].y >= 1;
    if (!isBeyond || place.w != 1 || quad[i].color.a < 1) return false;
  }
  return quad[0].place.y == quad[3].place.y && quad[0].place.x == quad[1].place.x;
}

/// Whether all texels are opaque of which the view shows anything.
bool isOpaqueInView(std::span<const Rasterizer::Corner, 4> quad, const Image& image) {
  const Rasterizer::Corner &first = quad[0], &last = quad[2];
  // Finds by proportion which texel lies at an edge of the view. For a quad from -1 to 3 with uv 0
  // to 1 and 64 texels, the edge -1 gives -0.5 and the edge 1 gives 31.5. The half is taken off
  // because texel centres lie at halves.
  const auto texel = [](float edge, float from, float to, float uvFrom, float uvTo, int size) {
    const float uv = uvFrom + (uvTo - uvFrom) * (edge - from) / (to - from);
    return uv * static_cast<float>(size) - 0.5f;
  };
  const auto range = [&](float from, float to, float uvFrom, float uvTo, int size) {
    const float a = texel(-1, from, to, uvFrom, uvTo, size), b = texel(1, from, to, uvFrom, uvTo, size);
    // The range takes in both neighbours that smoothing may blend: -0.5 and 31.5 become -1 and 32,
    // and clamping makes that 0 to 32.
    const auto inside = [&](float value) { return std::clamp(truncateTo<int>(value), 0, size - 1); };
    return std::pair(inside(std::floor(std::min(a, b))), inside(std::floor(std::max(a, b)) + 1));
  };
  const auto [left, right] = range(first.place.x, last.place.x, first.uv.x, last.uv.x, image.width);
  const auto [bottom, top] = range(first.place.y, last.place.y, first.uv.y, last.uv.y, image.height);
  for (int y = bottom; y <= top; ++y) {
    for (int x = left; x <= right; ++x) {
      // Rows are stored from the top while y counts from the bottom, so in a picture 64 high y = 0
      // reads row 63. The fourth byte is alpha.
      if (image.pixels[(size_t{1} * (image.height - 1 - y) * image.width + x) * 4 + 3] != 255) return false;
    }
  }
  return !image.pixels.empty();
}

}  // namespace

// ---- The log

FrameReplay::FrameReplay(Studio& studio, const Texture* wanted) : studio_(studio), wanted_{wanted} {
  // The order matters: findSources passes over what findCover has hidden, and play draws only into
  // targets that findSources has marked as wanted.
  findCover(wanted);
  findSources();
  play();
  // On a device the frame before has left there what is nearly the same.
  if (readsAhead_) play();
}

FrameReplay::~FrameReplay() {
  studio_.tidy();
  TextureImages::age();
}

/// A window over the whole screen hides a whole city, which need not be painted.
void FrameReplay::findCover(const Texture* target) {
  const std::vector<DrawEntry>& entries = DrawLog::entries();
  const auto isOnTarget = [&](const DrawEntry& entry) { return entry.view->target.raw() == target; };
  const auto last = std::find_if(entries.rbegin(), entries.rend(),
                                 [&](const DrawEntry& entry) { return isOnTarget(entry) && covers(entry); });
  // Goes back from the cover to the nearest clearing of the depth, since nothing drawn before that
  // can stand in front. Each return gives up hiding altogether. The cover itself is looked at too,
  // so one in an opaque queue hides nothing.
  for (auto before = last; before != entries.rend(); ++before) {
    // Others may show what was hidden later, or stand in front of the cover.
    if (before->kind == DrawEntry::Kind::Blit && before->source.raw() == target) return;
    if (!isOnTarget(*before)) continue;
    if (before->kind == DrawEntry::Kind::Draw && before->queue <= Shader::kLastOpaqueQueue) return;
    if (before->kind == DrawEntry::Kind::Clear && before->clearsDepth) break;
  }
  covered_ = target;
  // Turns the reverse position into an index: with ten entries and the cover at index 6 the
  // difference is 7, and cover_ becomes 6. Entries 0 to 5 are then candidates for hiding, while
  // the cover itself is drawn. Without a cover the difference is 0 and nothing is hidden.
  cover_ = static_cast<size_t>(entries.rend() - last);
  if (cover_ > 0) --cover_;
}

/// Whether it has a widget with an opaque picture that fills the target.
bool FrameReplay::covers(const DrawEntry& entry) const {
  const auto* texture = valueOf<Ptr<Texture>>(entry, "_MainTex");
  const Rect whole(0, 0, static_cast<float>(entry.view->width), static_cast<float>(entry.view->height));
  if (!widgetsOf(entry) || !texture || !*texture || as<RenderTexture>(*texture)) return false;
  // With a smaller viewport or scissor even a quad that fills the view would leave part of the
  // target uncovered.
  if (entry.view->viewport != whole || entry.scissor != whole) return false;
  const std::vector<Corner> corners = this->corners(entry, entry.place);
  for (size_t i = 0; i + 4 <= corners.size(); i += 4) {
    const std::span<const Corner, 4> quad(&corners[i], 4);
    // fillsView must come first: it ensures that the quad reaches from -1 or less to 1 or more, so
    // the proportion in isOpaqueInView never divides by zero.
    if (fillsView(quad) && isOpaqueInView(quad, *TextureImages::of(**texture))) return true;
  }
  return false;
}

/// Clearing the depth also counts for what comes later.
bool FrameReplay::isHidden(size_t entry) const {
  const DrawEntry& hidden = DrawLog::entries()[entry];
  return entry < cover_ && hidden.view->target.raw() == covered_ && hidden.kind != DrawEntry::Kind::Clear;
}

/// Maps of shadows and the steps of a glow are read by shaders alone, which are not run here.
void FrameReplay::findSources() {
  const PropertyId main = "_MainTex";
  // Repeats until a pass adds nothing, because a newly wanted texture may have its own entries
  // earlier in the log. If the set grows from 1 to 3 in the first pass, a second looks for what
  // those two read, and the loop ends once the size stays the same.
  for (size_t known = 0; std::exchange(known, wanted_.size()) != wanted_.size();) {
    for (size_t i = 0; i < DrawLog::entries().size(); ++i) {
      const DrawEntry& entry = DrawLog::entries()[i];
      if (!wanted_.contains(entry.view->target.raw()) || isHidden(i)) continue;
      if (entry.kind == DrawEntry::Kind::Blit) wanted_.insert(entry.source.raw());
      if (entry.view->depth.raw()) wanted_.insert(entry.view->depth.raw());
      if (const auto* texture = valueOf<Ptr<Texture>>(entry, main); texture && *texture) wanted_.insert(texture->raw());
    }
  }
}

void FrameReplay::play() {
  const std::vector<DrawEntry>& entries = DrawLog::entries();
  for (size_t i = 0; i < entries.size(); ++i) {
    if (!wanted_.contains(entries[i].view->target.raw()) || isHidden(i)) continue;
    // The entry before counts even if it was itself skipped, so of the passes 0, 1 and 2 in a row
    // only 0 is drawn.
    if (i > 0 && isFurtherPass(entries[i], entries[i - 1])) continue;
    guard([&] { draw(entries[i]); });
  }
}

void FrameReplay::draw(const DrawEntry& entry) {
  switch (entry.kind) {
    case DrawEntry::Kind::Clear: {
      Canvas& canvas = this->canvas(entry.view->target.raw(), entry.view->layer);
      const Texture* depth = entry.view->depth.raw();
      // The depth may belong to a texture of its own, and then that canvas is cleared in place of
      // the target's.
      if (entry.clearsDepth) studio_.queue.clear(depth ? this->canvas(depth, 0) : canvas, {}, true);
      if (entry.clearsColor) studio_.queue.clear(canvas, entry.color, false);
      return;
    }
    case DrawEntry::Kind::Blit:
      return blit(entry);
    case DrawEntry::Kind::Draw:
      if (entry.copies.empty()) return drawMesh(entry, entry.place);
      // Each copy brings its full placement, so entry.place is not drawn in addition.
      for (const Matrix4& copy : entry.copies) drawMesh(entry, copy);
  }
}

void FrameReplay::blit(const DrawEntry& entry) {
  Canvas& target = canvas(entry.view->target.raw(), entry.view->layer);
  const Image* source = entry.source.raw() ? picture(*entry.source.raw()) : &canvas(nullptr, 0).image;
  // A picture that is laid on itself must not change while it is read.
  if (source == &target.image) {
    // canvas raises negative layers to 0, so this number cannot collide with a canvas that is
    // drawn into.
    constexpr int kAside = -1;
    const auto copy = studio_.canvas(entry.source.raw(), kAside, source->width, source->height);
    // The local pointer ends with this block, while queued work still has to read the copy.
    studio_.queue.hold(copy);
    studio_.queue.copy(*source, *copy, false);
    source = &copy->image;
  }
  // A shader that copies a part of its source is told the part's offset and its share of the size.
  const Vector4* slice = valueOf<Vector4>(entry, "_sliceParam");
  const Vector2 scale = slice ? Vector2(slice->z, slice->w) : entry.scale;
  const Vector2 offset = slice ? Vector2(slice->x, slice->y) : entry.offset;
  const bool isOpaque = !entry.view->target.raw();
  const Rect whole(0, 0, static_cast<float>(target.image.width), static_cast<float>(target.image.height));
  // With equal sizes, no clipping and the whole source asked for, pixels match one to one and need
  // no rasterizer.
  if (scale == Vector2::one && offset == Vector2::zero && entry.view->viewport == whole && entry.scissor == whole &&
      source->width == target.image.width && source->height == target.image.height) {
    return studio_.queue.copy(*source, target, isOpaque);
  }

  Style style{entry.view->viewport, entry.scissor};
  style.texture = source;
  style.blend = isOpaque ? Rasterizer::Blend::Cover : Rasterizer::Blend::Copy;
  style.repeatsTexture = style.hasDepth = false;
  Rasterizer rasterizer(studio_.queue, target, style);
  const auto corner = [&](float x, float y) {
    // Scale comes before offset: a slice of (0.5, 0, 0.5, 1) sends corner (0, 0) to uv (0.5, 0)
    // and corner (1, 1) to (1, 1), which is the right half. The place stretches 0 to 1 into the
    // view's -1 to 1.
    const Vector2 uv = Vector2::scale({x, y}, scale) + offset;
    return Corner{{x * 2 - 1, y * 2 - 1, 0, 1}, uv, Color::white};
  };
  rasterizer.quad(corner(0, 0), corner(0, 1), corner(1, 1), corner(1, 0));
}

// ---- Meshes

void FrameReplay::drawMesh(const DrawEntry& entry, const Matrix4& place) {
  if (isOutOfView(entry, place)) return;
  const std::vector<Corner> corners = this->corners(entry, place);
  if (const UiDrawCall* call = widgetsOf(entry)) return drawWidgets(entry, *call, corners);
  Style style{entry.view->viewport, entry.scissor};
  setTexture(entry, style);
  style.blend = blendOf(entry.queue);
  if (style.blend == Rasterizer::Blend::Cover) {
    // A hidden side is set for covering surfaces alone; cut-out and mixed ones keep the default of
    // Style.
    style.hiddenSide = entry.view->invertsCulling ? 1 : -1;
    // No object of the scene, but a pass from one picture into another.
    if (!entry.renderer.raw() && entry.view->target.raw() && style.texture) style.blend = Rasterizer::Blend::Copy;
  }
  Rasterizer rasterizer = this->rasterizer(*entry.view, style);
  const std::vector<int> triangles = entry.mesh.raw()->triangles(entry.submesh);
  // Indices left over after the last full triangle are ignored, and an index beyond the vertices
  // makes at throw rather than read past the end.
  for (size_t i = 0; i + 2 < triangles.size(); i += 3) {
    rasterizer.triangle(corners.at(triangles[i]), corners.at(triangles[i + 1]), corners.at(triangles[i + 2]));
  }
}

// Brings each vertex into the view and settles its colour and uv, so that the drawing methods and
// covers work from the same corners. Colours are multiplied: the entry's, then the vertex's, then
// the light.
std::vector<Rasterizer::Corner> FrameReplay::corners(const DrawEntry& entry, const Matrix4& place) const {
  const Mesh& mesh = *entry.mesh.raw();
  const Matrix4 toPicture = entry.view->projection * entry.view->worldToCamera;
  const Color color = colorOf(entry);
  const Vector4* laid = valueOf<Vector4>(entry, "_MainTex_ST");
  const auto& weights = mesh.boneWeights();

  std::vector<Corner> corners(mesh.vertexCount());
  for (size_t i = 0; i < corners.size(); ++i) {
    Vector3 vertex, normal;
    const auto add = [&](const Matrix4& way, float weight) {
      vertex += way.point(mesh.vertices()[i]) * weight;
      if (!mesh.normals().empty()) normal += way.direction(mesh.normals()[i]) * weight;
    };
    // The matrices of a pose lead straight into the world, so place is left out for a mesh that
    // has both pose and weights.
    if (entry.pose.empty() || weights.empty()) {
      add(place, 1);
    } else {
      for (int bone = 0; bone < 4; ++bone) {
        // Positions are blended by weight: x = 4 at 0.75 and x = 8 at 0.25 give 5. Slots of weight
        // 0 are passed over, so their bone number need not exist in the pose.
        if (weights[i].weights[bone] != 0) add(entry.pose.at(weights[i].bones[bone]), weights[i].weights[bone]);
      }
    }
    corners[i].place = toPicture * Vector4(vertex, 1);
    corners[i].color = mesh.colors().empty() ? color : color * mesh.colors()[i];
    // Scaling and blending change the length of a normal, so it is restored before the light is
    // reckoned. Meshes without normals stay unlit.
    if (!mesh.normals().empty())
      corners[i].color = corners[i].color * entry.view->light.on(entry.layer, normal.normalized());
    if (mesh.uv().empty()) continue;
    corners[i].uv = mesh.uv()[i];
    // The first two numbers scale and the last two shift: (2, 2, 0.5, 0) takes uv (0.25, 0.5) to
    // (1, 1).
    if (laid) corners[i].uv = Vector2::scale(corners[i].uv, {laid->x, laid->y}) + Vector2(laid->z, laid->w);
  }
  return corners;
}

Rasterizer FrameReplay::rasterizer(const DrawView& view, const Style& style) {
  const Texture* depth = view.depth.raw();
  // A depth texture is kept as a canvas too, of which only the depths are used here.
  return {studio_.queue, canvas(view.target.raw(), view.layer), style, depth ? &canvas(depth, 0).depth : nullptr};
}

// ---- Widgets: what a label draws are only the cells of its characters

void FrameReplay::drawWidgets(const DrawEntry& entry, const UiDrawCall& call, const std::vector<Corner>& corners) {
  Style style{entry.view->viewport, entry.scissor};
  setTexture(entry, style);
  style.blend = Rasterizer::Blend::Mix;
  Rasterizer rasterizer = this->rasterizer(*entry.view, style);
  size_t first = 0;
  for (const UiWidget* widget : call.widgets()) {
    // The widgets' vertices follow one another in the mesh, and first marks where the next widget
    // begins. A widget may hold more vertices by now than were drawn: with 16 corners and widgets
    // of 8 and 12 vertices, the second gets the remaining 8.
    const size_t count = std::min(widget->geometry().vertices.size(), corners.size() - first);
    const std::span<const Corner> quads(&corners[first], count);
    const auto* label = dynamic_cast<const UiLabel*>(widget);
    if (label && !label->bitmapFont()) {
      TextPainter(rasterizer).draw(*label, quads);
      // Text is drawn with the same rasterizer, so the texture of the entry is put back for the
      // widgets that follow.
      rasterizer.setTexture(style.texture, style.repeatsTexture);
    } else {
      for (size_t i = 0; i + 4 <= count; i += 4) rasterizer.quad(quads[i], quads[i + 1], quads[i + 2], quads[i + 3]);
    }
    first += count;
  }
}

// ---- Pictures that are read and drawn into

void FrameReplay::setTexture(const DrawEntry& entry, Style& style) {
  const PropertyId main = "_MainTex";
  const auto* texture = valueOf<Ptr<Texture>>(entry, main);
  // A texture that is named but null, or a property that the shader has and the entry does not
  // fill, gives the checkerboard. If neither holds, the style stays without a texture and the
  // colour shows alone.
  if (texture && *texture) {
    style.texture = picture(**texture);
    style.repeatsTexture = (*texture)->wrap == Texture::Wrap::Repeat;
    style.smoothsTexture = (*texture)->filter != Texture::Filter::Point;
  } else if (texture || (entry.shader.raw() && entry.shader.raw()->hasProperty(main))) {
    style.texture = &checkerboard();
    style.smoothsTexture = false;
  }
}

const Image* FrameReplay::picture(const Texture& texture) {
  if (const auto drawn = canvases_.find({&texture, 0}); drawn != canvases_.end()) return &drawn->second->image;
  const auto isDrawn = [&](const DrawEntry& entry) { return entry.view->target.raw() == &texture; };
  if (std::ranges::any_of(DrawLog::entries(), isDrawn)) {
    // The texture is a target of this frame but has no canvas yet, so it is read before it is
    // drawn. This time its plain image serves; the second play finds the canvas.
    readsAhead_ = true;
  } else if (const auto kept = studio_.kept(texture)) {
    // Its camera rests.
    studio_.queue.hold(kept);
    return &kept->image;
  }
  const std::shared_ptr<const Image> image = TextureImages::of(texture);
  // There are only compressed blocks, which nobody reads here.
  if (image->pixels.empty()) return &checkerboard();
  // The caller gets a bare pointer, so the queue has to keep the image beyond the end of this
  // method.
  studio_.queue.hold(image);
  return image.get();
}

Canvas& FrameReplay::canvas(const Texture* target, int layer) {
  // A new key starts as null in the map, and the reference lets the last line fill that same slot.
  // Negative layers share the canvas of layer 0.
  Canvas*& canvas = canvases_[{target, std::max(layer, 0)}];
  if (canvas) return *canvas;
  const DeviceFacts& device = DeviceFacts::current();
  const auto own = studio_.canvas(target, std::max(layer, 0), target ? target->width() : device.screenWidth,
                                  target ? target->height() : device.screenHeight);
  studio_.queue.hold(own);
  // Clearing happens on first use within this replay. A second play finds the canvas and begins
  // with what the first has left there.
  studio_.queue.clear(*own, Color::clear, true);
  return *(canvas = own.get());
}

// ---- On top

std::vector<Ptr<DrawView>> FrameReplay::screenViews() const {
  std::vector<Ptr<DrawView>> views;
  for (const DrawEntry& entry : DrawLog::entries()) {
    const Ptr<DrawView>& view = entry.view;
    // A camera counts once, by its first view on the screen, or its colliders would be outlined
    // once per entry.
    const auto isSame = [&](const Ptr<DrawView>& other) { return other->camera == view->camera; };
    if (!view->target.raw() && view->camera && std::none_of(views.begin(), views.end(), isSame)) views.push_back(view);
  }
  return views;
}

/// Nothing in the picture hides it.
Rasterizer FrameReplay::overlay(const DrawView& view) {
  Style style{view.viewport, view.viewport};
  style.blend = Rasterizer::Blend::Mix;
  style.hasDepth = false;
  return {studio_.queue, canvas(nullptr, 0), style};
}

void FrameReplay::addColliders() {
  for (const Ptr<DrawView>& view : screenViews()) {
    Rasterizer rasterizer = overlay(*view);
    for (const Ptr<Collider>& collider : SceneObject::findComponents<Collider>()) {
      const bool isSeen = collider->isActive() && view->camera->cullingMask >> collider->object()->layer() & 1;
      if (isSeen) addCollider(*collider, view->projection * view->worldToCamera, rasterizer);
    }
  }
}

/// The edges of a box; of other shapes those of the box around them.
void FrameReplay::addCollider(const Collider& collider, Matrix4 toPicture, Rasterizer& rasterizer) {
  Bounds bounds = collider.bounds();
  if (const auto* box = dynamic_cast<const BoxCollider*>(&collider)) {
    // The box is taken in the object's own space and its transform is added to the matrix, so a
    // turned box is outlined turned and not by its upright bounds.
    bounds = {box->center, box->size};
    toPicture = toPicture * box->transform()->localToWorld();
  }
  const auto corner = [&](int number) { return toPicture * Vector4(cornerOf(bounds, number), 1); };
  const Color color = collider.isTrigger ? Color(1, 0.8f, 0.2f) : Color(0.3f, 1, 0.4f);
  for (int from = 0; from < 8; ++from) {
    for (const int axis : {1, 2, 4}) {
      // An edge is drawn from the end whose bit is clear, which gives each of the 12 edges once.
      // Corner 5 lacks only bit 2, so its one line goes to corner 7.
      if (!(from & axis)) rasterizer.line(corner(from), corner(from | axis), color);
    }
  }
}

void FrameReplay::addNames() {
  for (const DrawEntry& entry : DrawLog::entries()) {
    // A camera with effects draws for the screen by way of a texture.
    const Ptr<Camera>& camera = entry.view->camera;
    const bool isForScreen =
        !entry.view->target.raw() || (camera && !camera->target && wanted_.contains(entry.view->target.raw()));
    const bool isOnScreen = entry.kind == DrawEntry::Kind::Draw && isForScreen && entry.renderer;
    // Naming submesh 0 alone keeps a renderer with several materials from getting its name once
    // for each.
    if (!isOnScreen || entry.submesh != 0 || as<UiDrawCall>(entry.renderer)) continue;
    const Bounds bounds = entry.renderer->bounds();
    const Vector3 top = bounds.center + Vector3(0, bounds.extents.y, 0);
    const Vector4 place = entry.view->projection * entry.view->worldToCamera * Vector4(top, 1);
    Rasterizer rasterizer = overlay(*entry.view);
    // At a w of 0 or less the point is not in front of the camera, and dividing by it would put
    // the name in a false place.
    if (place.w > 0) TextPainter(rasterizer).draw(entry.renderer->object()->name(), place);
  }
}

}  // namespace engine
