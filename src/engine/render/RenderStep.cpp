/*
 * Draws the active cameras, one pass after another. A pass makes its camera current, gathers the
 * renderers it sees, sorts their submeshes and hands them to a Painter, with the camera's command
 * buffers run in between. If the camera has image effects, the scene goes into a temporary picture
 * first, which the effects pass along until the last one fills the camera's target. Game code is
 * called at many points on the way and may destroy cameras or renderers, so these are tested again
 * after such calls.
 */
#include "engine/render/RenderStep.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/base/ProcessState.h"
#include "engine/base/Text.h"
#include "engine/render/Active.h"
#include "engine/render/Painter.h"
#include "engine/render/lights/Environment.h"
#include "engine/render/lights/SkyBox.h"
#include "engine/render/shapes/LodGroup.h"
#include "engine/render/shapes/Mesh.h"
#include "engine/render/surfaces/Material.h"
#include "engine/scene/SceneObject.h"

namespace engine {
namespace {

// Numbers the passes across all cameras, so that a mark left on a renderer by one pass means
// nothing to the next.
struct Passes {
  uint32_t count = 0;
};

/// Makes the camera the current one; afterwards everything is as it was for the camera that was drawing before.
class Turn {
 public:
  explicit Turn(const Ptr<Camera>& camera) : before_(RenderTexture::active()) {
    DrawState::get().cameras.add(camera);
    RenderTexture::setActive(camera->target);
  }
  // Takes off the last camera, so turns have to end in the reverse order of their start. A camera
  // that is drawn from within another's callback does so, as its pass ends before the outer one
  // goes on.
  ~Turn() {
    DrawState::get().cameras.pop_back();
    RenderTexture::setActive(before_);
  }
  Turn(const Turn&) = delete;
  Turn& operator=(const Turn&) = delete;

 private:
  Ptr<RenderTexture> before_;
};

/// One submesh with one material, and when it is its turn.
struct Item {
  int queue, order;
  float distance;
  uint64_t creation;
  const Renderer* renderer;
  Ptr<Mesh> mesh;
  int submesh;
  // Points at the entry in the renderer's own list, which must therefore stay unchanged until the
  // item is drawn.
  const Ptr<Material>* material;
  Matrix4 place;

  // Compares queue first, then order, distance, creation and submesh, each one deciding only when
  // those before it are equal. With the same queue and order, distance 3 comes before 8.
  bool operator<(const Item& other) const {
    return std::tie(queue, order, distance, creation, submesh) <
           std::tie(other.queue, other.order, other.distance, other.creation, other.submesh);
  }
};

/// Items are too large to be moved about.
std::vector<const Item*> inOrder(const std::vector<Item>& items) {
  // Holds pointers into the given items, so that vector must outlive the result and must not grow.
  std::vector<const Item*> order;
  order.reserve(items.size());
  for (const Item& item : items) order.push_back(&item);
  stableSort(order.begin(), order.end(), [](const Item* a, const Item* b) { return *a < *b; });
  return order;
}

// Without a tag, every material is replaced. Otherwise the material needs a value for it, and the
// replacement must have the same one or none: for "Opaque", a replacement with "Opaque" or without
// the tag fits, and one with "Transparent" doesn't.
bool isReplaced(const Material& material, const Shader& replacement, const std::string& tag) {
  if (tag.empty()) return true;
  const std::string own = material.tag(tag);
  return !own.empty() && replacement.tags.valueOr(tag, own) == own;
}

void notify(const Camera::Notice& notice, const Ptr<Camera>& camera) {
  for (const auto& one : notice.split()) guard([&] { one(camera); }, camera);
}

void runBuffers(const Ptr<Camera>& camera, Camera::Event event, Painter& painter) {
  // Goes through a copy of the list, since a command may add buffers to the camera or remove them.
  for (const Ptr<CommandBuffer>& buffer : List<Ptr<CommandBuffer>>(camera->buffers(event))) {
    if (buffer) painter.run(*buffer);
  }
}

void clearFor(const Camera& camera, Painter& painter) {
  using Mode = CameraSettings::ClearMode;
  if (camera.clearMode == Mode::Nothing) return;
  Ptr<Material> sky;
  if (camera.clearMode == Mode::Sky) {
    const auto own = camera.object()->component<SkyBox>();
    // An enabled SkyBox on the camera's object wins, even if its material is empty; the
    // environment's sky is used only without one.
    sky = own && own->enabled() ? own->material : Environment::current().sky;
  }
  // Depth mode keeps the colors that are there. The sky is empty in every mode but Sky.
  painter.clear(true, camera.clearMode != Mode::Depth, camera.background, sky);
}

}  // namespace

/// One camera's way through the step.
class RenderStep::Pass {
 public:
  // The camera is current from here until the pass is destroyed, so the callbacks in run() already
  // find it so.
  Pass(const Ptr<Camera>& camera, const Ptr<Shader>& replacement, const std::string& tag)
      : camera_(camera), turn_(camera), replacement_(replacement), tag_(tag) {}

  /// Each callback may end the camera.
  void run() {
    notify(Camera::beforeCullOfAny(), camera_);
    tell(Callback::BeforeCull, &Component::onBeforeCull);
    if (camera_) findSeen();
    for (const Ptr<Renderer>& renderer : seen_) {
      // The callback of an earlier renderer may have destroyed this one or switched it off.
      if (!renderer || !renderer->isActive()) continue;
      renderer->object()->tell(Callback::WillBeDrawn, [&](Component& component) { component.onWillBeDrawn(camera_); });
    }
    notify(Camera::beforeRenderOfAny(), camera_);
    tell(Callback::BeforeRender, &Component::onBeforeRender);
    if (camera_) draw();
    tell(Callback::AfterRender, &Component::onAfterRender);
    notify(Camera::afterRenderOfAny(), camera_);
  }

 private:
  void tell(Callback callback, void (Component::*method)()) const {
    if (camera_) camera_->object()->tell(callback, [&](Component& component) { (component.*method)(); });
  }

  void findSeen() {
    const uint32_t pass = ++processState<Passes>().count;
    // Has to run before the loop, which leaves out the renderers marked with this pass number.
    LodGroup::hideOthers(*camera_, pass);
    for (const Ptr<Renderer>& renderer : Active<Renderer>::all()) {
      if (renderer && renderer->inSight_ && renderer->hiddenIn_ != pass &&
          renderer->shadowMode != Renderer::ShadowMode::ShadowsOnly &&
          camera_->cullingMask >> renderer->object()->layer() & 1) {
        // The mask has one bit for each layer: 33 is bits 0 and 5, so it lets layers 0 and 5
        // through.
        seen_.push_back(renderer);
      }
    }
  }

  void draw() {
    const auto effects = imageEffects();
    const Ptr<RenderTexture> target = effects.empty() ? camera_->target : picture();
    {
      // Lives in a block of its own, so that its temporary textures are given back before the
      // effects run.
      Painter painter(camera_, target);
      // What the camera draws over must be under the effects as well.
      if (target != camera_->target && camera_->clearMode >= CameraSettings::ClearMode::Depth) {
        painter.blit(camera_->target, target, nullptr, -1);
      }
      clearFor(*camera_, painter);
      const std::vector<Item> found = findItems();
      const std::vector<const Item*> items = inOrder(found);
      // A binary search, which works because the items are sorted by queue before anything else.
      const auto transparent = std::partition_point(
          items.begin(), items.end(), [](const Item* item) { return item->queue <= Shader::kLastOpaqueQueue; });
      runBuffers(camera_, Camera::Event::BeforeOpaque, painter);
      for (auto item = items.begin(); item != transparent; ++item) draw(**item, painter);
      runBuffers(camera_, Camera::Event::AfterOpaque, painter);
      runBuffers(camera_, Camera::Event::BeforeTransparent, painter);
      for (auto item = transparent; item != items.end(); ++item) draw(**item, painter);
      runBuffers(camera_, Camera::Event::AfterTransparent, painter);
    }
    if (!effects.empty()) runEffects(effects, target);
    // A new painter, because the picture is in the camera's own target by now, whether or not
    // there were effects.
    Painter painter(camera_, camera_->target);
    runBuffers(camera_, Camera::Event::AfterImagePass, painter);
  }

  std::vector<Item> findItems() const {
    const Matrix4 toCamera = camera_->worldToCamera();
    std::vector<Item> items;
    items.reserve(seen_.size());
    for (const Ptr<Renderer>& renderer : seen_) {
      if (!renderer || !renderer->isActive()) continue;
      const Ptr<Mesh> mesh = renderer->drawnMesh();
      if (!mesh || mesh->submeshCount() == 0) continue;
      const Matrix4 place = renderer->placement();
      // The camera looks along negative z, so the sign is turned: a center at z = -8 is 8 away.
      const float distance = -toCamera.point(place.point(mesh->bounds().center)).z;
      int submesh = 0;
      for (const Ptr<Material>& material : renderer->sharedMaterials()) {
        if (material && (!replacement_ || isReplaced(*material, *replacement_, tag_))) {
          const int queue = material->queue();
          // Opaque items go from near to far, transparent ones from far to near, as they blend
          // with what is behind them. Distances 3 and 8 become -3 and -8, which puts the farther
          // one first.
          items.push_back({queue, renderer->sortingOrder, queue <= Shader::kLastOpaqueQueue ? distance : -distance,
                           renderer->creation(), renderer.get(), mesh, submesh, &material, place});
        }
        // Materials beyond the last submesh draw that one again: two submeshes with three
        // materials give 0, 1, 1. An empty or unreplaced material still uses up its submesh.
        submesh = std::min(submesh + 1, mesh->submeshCount() - 1);
      }
    }
    return items;
  }

  void draw(const Item& item, Painter& painter) const {
    // The pass is left at -1, so the painter notes all passes that are meant for cameras.
    painter.draw({.renderer = const_cast<Renderer*>(item.renderer),
                  .mesh = item.mesh,
                  .submesh = item.submesh,
                  .material = *item.material,
                  .place = item.place,
                  .block = item.renderer->propertyBlock(),
                  .replacement = replacement_});
  }

  // ---- Effects over the whole picture

  List<Ptr<Component>> imageEffects() const {
    List<Ptr<Component>> effects;
    camera_->object()->tell(Callback::ImagePass, [&](Component& component) { effects.push_back(&component); });
    return effects;
  }

  /// A texture of the camera's size.
  Ptr<RenderTexture> picture() const {
    // At least one pixel each way, even if the camera's rectangle is empty.
    return RenderTexture::temporary(std::max(camera_->pixelWidth(), 1), std::max(camera_->pixelHeight(), 1), 24,
                                    camera_->target ? camera_->target->format() : PixelFormat::Rgba32);
  }

  /// Hands the picture from one effect to the next; the last one draws into the camera's target.
  void runEffects(const List<Ptr<Component>>& effects, Ptr<RenderTexture> source) {
    for (const Ptr<Component>& effect : effects) {
      // Compares addresses and not components, so it is the place in the list that counts.
      const bool isLast = &effect == &effects.back();
      const Ptr<RenderTexture> destination = isLast ? camera_->target : picture();
      RenderTexture::setActive(destination);
      if (effect) guard([&] { effect->onImagePass(source, destination); }, effect->object());
      // The source is a temporary picture in each round: the first comes from draw(), later ones
      // from the round before. The camera's target is only the last destination and so is not
      // given back.
      RenderTexture::giveBack(source);
      source = destination;
    }
  }

  Ptr<Camera> camera_;
  Turn turn_;
  Ptr<Shader> replacement_;
  std::string tag_;
  std::vector<Ptr<Renderer>> seen_;
};

void RenderStep::run() {
  for (const Ptr<Camera>& camera : Camera::all()) {
    if (camera && camera->isActive()) guard([&] { camera->render(); }, camera->object());
  }
}

void RenderStep::draw(const Ptr<Camera>& camera, const Ptr<Shader>& replacement, const std::string& tag) {
  // A callback that draws its own camera again would otherwise go on without end. Drawing a
  // different camera from there is allowed.
  if (DrawState::get().cameras.contains(camera)) {
    Log::warning(concat("camera ", camera->object()->name(), " is drawing already"), camera->object());
    return;
  }
  // The pass is gone at the end of this statement, and with it the camera's turn, even if run()
  // throws.
  Pass(camera, replacement, tag).run();
}

}  // namespace engine
