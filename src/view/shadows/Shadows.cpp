/*
 * Draws the depth of one model, seen from its light, into a square map and gives the map and its
 * matrix to the model's own materials. `onFrame` opens one turn for each frame, and the first
 * `onWillBeDrawn` with an active camera takes it: it finds the renderers, fits the matrices to
 * their common box and fills the map. On an object without a renderer `onFrame` sets up a proxy
 * below, which passes the call on to its parent. The keyword on the materials has to go off
 * whenever a renderer leaves the list or the map is given up.
 */
#include "view/shadows/Shadows.h"

#include "engine/render/Camera.h"
#include "engine/render/CommandBuffer.h"
#include "engine/render/Graphics.h"
#include "engine/render/lights/Light.h"
#include "engine/render/shapes/ParticleRenderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/RenderTexture.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "view/shaders/ShaderConstant.h"
#include "view/shadows/ShadowTools.h"

namespace brelm {
namespace {

constexpr char kSelfShadowKeyword[] = "_SELFSHADOW";

// Clears all materials, not just the one that `DrawMap` switched on, because the index used for
// that one may be gone by now.
void endSelfShadow(const Ptr<Renderer>& renderer) {
  if (!renderer) return;
  for (const Ptr<Material>& material : renderer->materials()) {
    if (material) material->disableKeyword(kSelfShadowKeyword);
  }
}

/// Turns and moves the light's space so that the box fills the smallest rectangle round its middle, with the longer
/// side along x. One side of that rectangle always follows an edge of the box.
std::optional<Matrix4> GetBestShadowTransform(const Bounds& box, const Matrix4& worldToLight) {
  // A later edge must beat the best area by more than the least gain, so near ties stay with the
  // earlier edge.
  constexpr float kLeastArea = 0.00001f, kLeastGain = 0.05f;
  const Vector3 centre = worldToLight.point(box.center);
  const Vector3 size = box.size();
  // The twelve edges have three directions.
  const Vector3 edges[] = {worldToLight.direction({0, 0, -size.z}), worldToLight.direction({0, -size.y, 0}),
                           worldToLight.direction({-size.x, 0, 0})};
  // The width of a box along an axis is the sum of what its three edge directions cover there,
  // whatever their signs.
  const auto lengthAlong = [&](const Vector3& axis) {
    float length = 0;
    for (const Vector3& edge : edges) length += std::abs(Vector3::dot(edge, axis));
    return length;
  };
  std::optional<Matrix4> best;
  float bestArea = std::numeric_limits<float>::max();
  for (const Vector3& edge : edges) {
    // Dropping z puts both axes into the plane of the light's picture; `up` is `across` after a
    // quarter turn.
    Vector3 across = Vector3(edge.xy()).normalized(), up = Vector3::cross(Vector3::forward, across);
    const float width = lengthAlong(across), height = lengthAlong(up), area = width * height;
    if (area <= kLeastArea || area >= bestArea - kLeastGain) continue;
    // The minus keeps the handedness: across (1, 0) and up (0, 1) become across (0, -1) and up (1,
    // 0), still a quarter turn apart.
    if (height > width) across = -std::exchange(up, across);
    bestArea = area;
    best.emplace();
    // The last column brings the centre to zero: with across (1, 0) and a centre at x = 3 the row
    // gives 3 - 3 = 0. The scaling in `SetupPerObjectProjection` counts on that.
    best->setRow(0, Vector4(across, -Vector3::dot(across, centre)));
    best->setRow(1, Vector4(up, -Vector3::dot(up, centre)));
  }
  return best;
}

}  // namespace

// ---- Life

void Shadows::onEnable() {
  if (parent) return;
  shadowMap = make<RenderTexture>(shadowMapSize, shadowMapSize, 16, PixelFormat::Depth);
  shadowMap->setName("SelfShadowMap");
  shadowMap->isLinear = true;
  shadowMap->wrap = Texture::Wrap::Clamp;
  shadowMap->filter = Texture::Filter::Point;
  shadowCB = make<CommandBuffer>("SelfShadowCaster");
}

// Until this has run `hasRenderer` is true, so no proxy is set up too early.
void Shadows::onStart() { hasRenderer = bool(object()->component<Renderer>()); }

void Shadows::onFrame() {
  inFrame = true;
  // A component that made a map before it became a proxy gives it back here, since its parent
  // draws.
  if (parent) ReleaseResource();
  const auto first = hasRenderer ? nullptr : object()->componentInChildren<Renderer>();
  if (!first || first->object() == object()) return;
  // One that is there already is used again; otherwise each frame would add another.
  Ptr<Shadows> proxy = first->object()->component<Shadows>();
  if (!proxy) proxy = first->object()->addComponent<Shadows>();
  proxy->parent = this;
  proxy->setEnabled(true);
}

void Shadows::onDisable() {
  ReleaseResource();
  for (const Ptr<Renderer>& renderer : charRenders) endSelfShadow(renderer);
}

void Shadows::ReleaseResource() {
  // Without map and buffer `onWillBeDrawn` draws nothing; only `onEnable` makes them anew.
  destroyNow(std::exchange(shadowMap, nullptr));
  shadowCB = nullptr;
}

// ---- The renderers

void Shadows::SetCharRenders(const List<Ptr<Renderer>>& renderers) {
  // Stops the search in `onWillBeDrawn`, which would replace this list. `DrawMap` then takes
  // submesh 0, because `charMatIds` does not belong to these renderers.
  isUIActor = false;
  for (const Ptr<Renderer>& renderer : charRenders) {
    if (!renderers.contains(renderer)) endSelfShadow(renderer);
  }
  charRenders = renderers;
}

int Shadows::GetCharMaterialId(const List<Ptr<Material>>& materials) {
  static constexpr std::string_view kShaders[] = {ShaderConstant::CharactorRoughnessShader,
                                                  ShaderConstant::UICharactorRoughnessShader, "trvn/CharactorUnite",
                                                  "trvn/UICharactorUnite"};
  return ShadowTools::FindMaterial(materials, kShaders);
}

void Shadows::FindRenderers() {
  // The old list is kept until the end, so that renderers which are no longer found lose the
  // keyword.
  const List<Ptr<Renderer>> before = std::exchange(charRenders, {});
  charMatIds.clear();
  // A model's renderers may be siblings of this one, so the search starts at the parent if this
  // object has a renderer itself.
  const Ptr<SceneObject> root = hasRenderer && transform()->parent() ? transform()->parent()->object() : object();
  bool hasProxy = false;
  for (const Ptr<Renderer>& renderer : root->componentsInChildren<Renderer>()) {
    // One map for a model: those that parts have brought along go.
    if (const auto other = renderer->object()->component<Shadows>(); other && other != this) {
      // The first proxy of this component stays, as it may be the one that hears of the drawing;
      // further proxies and foreign components are destroyed.
      if (other->parent != this || std::exchange(hasProxy, true)) destroyNow(other);
    }
    const int material = GetCharMaterialId(renderer->sharedMaterials());
    if (as<ParticleRenderer>(renderer) || !renderer->isActive() || material < 0) continue;
    // Both lists grow together: the material's index at the same place is the submesh to draw.
    charRenders.add(renderer);
    charMatIds.add(material);
  }
  for (const Ptr<Renderer>& renderer : before) {
    if (!charRenders.contains(renderer)) endSelfShadow(renderer);
  }
}

Bounds Shadows::MergeBounds() const {
  // Starts from the first active renderer, because a default box would draw the world's origin
  // into the union.
  std::optional<Bounds> merged;
  for (const Ptr<Renderer>& renderer : charRenders) {
    if (!renderer || !renderer->isActive()) continue;
    if (merged) {
      merged->encapsulate(renderer->bounds());
    } else {
      merged = renderer->bounds();
    }
  }
  return merged.value_or(Bounds());
}

// ---- Drawing

void Shadows::onWillBeDrawn(const Ptr<Camera>& camera) {
  if (!Shared().enableSelfShadow) {
    // The materials would go on reading a map that nobody draws any more.
    if (Shader::disableKeyword(kSelfShadowKeyword); parent) return parent->onWillBeDrawn(camera);
    for (const Ptr<Renderer>& renderer : charRenders) endSelfShadow(renderer);
    return;
  }
  // The turn is asked for last, so a call without an active camera does not use it up. Further
  // cameras in the same frame find it taken.
  if (!camera || !camera->isActive() || !std::exchange(inFrame, false)) return;
  // The parent's search may destroy this proxy and its `parent` with it, so the call goes through
  // a copy. The parent has a turn of its own to take as well.
  if (parent) return Ptr<Shadows>(parent)->onWillBeDrawn(camera);
  if (!shadowCB || !shadowMap) return;
  if (isUIActor) FindRenderers();
  // Once taken, the main light stays this component's light.
  if (!shadowLight) shadowLight = Shared().mainLight;
  if (charRenders.empty() || !shadowLight) return;
  const Vector3 lightDir = shadowLight->transform()->forward().normalized();
  SetupPerObjectProjection(MergeBounds(), lightDir);
  DrawMap(lightDir);
}

void Shadows::SetupPerObjectProjection(const Bounds& box, const Vector3& lightDir) {
  // Only the light's direction counts here; the fit takes care of the position.
  const Matrix4 worldToLight = ShadowTools::GetLookAtMatrix(Vector3::zero, lightDir).inverse();
  const std::optional<Matrix4> fit = GetBestShadowTransform(box, worldToLight);
  if (!fit) return;
  const Matrix4 worldToShadow = *fit * worldToLight;
  const Bounds placed = box.placedBy(worldToShadow);
  // A depth of at least 1 keeps the divisions below away from zero for a flat model: 4 to 4.2
  // becomes 4 to 5.
  const float minZ = placed.min().z, maxZ = std::max(placed.max().z, minZ + 1), depth = maxZ - minZ;
  // Brings x and y to -1..1 and depth to 0..1. With minZ 2 and maxZ 6, depth 2 gives 2/4 - 2/4 = 0
  // and depth 6 gives 6/4 - 2/4 = 1.
  shadowCasterViewProjMatrix = Matrix4::placement({0, 0, -minZ / depth}, Rotation::identity,
                                                  {1 / placed.extents.x, 1 / placed.extents.y, 1 / depth}) *
                               worldToShadow;
  subjectMatrix = ShadowTools::PictureToTexture() * shadowCasterViewProjMatrix;
  UpdateShaderDepthBias(minZ, maxZ, 1, box.extents.length());
}

void Shadows::UpdateShaderDepthBias(float minZ, float maxZ, float inverseDepth, float radius) {
  constexpr float kLargestBias = 0.1f;
  const float halfTexel = radius / static_cast<float>(shadowMapSize) / 2;
  // The bias shrinks with a finer map and a deeper range. Radius 2.048 on 1024 texels gives 0.001;
  // with a range of 4 and the default factors the bias is 10 / 4 * 0.001 = 0.0025, and the slope
  // bias 0.0025 * 3 * 0.5 = 0.00375.
  const float bias = std::min(perObjectShadowDepthBias / (maxZ - minZ) * halfTexel, kLargestBias);
  shadowParams = {std::max(bias, 0.0f), std::max(bias * perObjectShadowSlopeScaleDepthBias * userShadowSlopeBias, 0.0f),
                  shadowMaxSlopeScaleDepthBias, inverseDepth};
}

void Shadows::DrawMap(const Vector3& lightDir) {
  ShaderValues globals;
  globals.setVector("_LightDir", Vector4(lightDir));
  globals.setMatrix("_ShadowCasterViewProjMatrix", shadowCasterViewProjMatrix);
  globals.setVector("_ShadowParams", shadowParams);
  // The buffer is used again in each frame and would otherwise repeat the draws of the last one.
  shadowCB->clear();
  shadowCB->setTarget(shadowMap);
  shadowCB->clearTarget(true, true, Color::black);
  shadowCB->setGlobals(globals);
  for (int i = 0; i < charRenders.count(); ++i) {
    const Ptr<Renderer>& renderer = charRenders[i];
    const int submesh = isUIActor ? charMatIds[i] : 0;
    // The count also guards against a given renderer that has no materials.
    if (!renderer || !renderer->isActive() || submesh >= renderer->sharedMaterials().count()) continue;
    const Ptr<Material>& material = renderer->materials()[submesh];
    const int pass = material ? material->findPass("SELFSHADOW_SHADOWCASTER") : -1;
    // Without the caster pass the material never gets the keyword here, so it does not read a map
    // it is missing from.
    if (pass < 0) continue;
    material->enableKeyword(kSelfShadowKeyword);
    material->setInt("_SoftSelfShadow", softShadow ? 1 : 0);
    material->setTexture("_ShadowMap", shadowMap);
    material->setMatrix("_ShadowMatrix", subjectMatrix);
    shadowCB->draw(renderer, material, submesh, pass);
  }
  Graphics::execute(*shadowCB);
}

}  // namespace brelm
