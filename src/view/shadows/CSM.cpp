/*
 * Renders cascaded shadow maps for one directional light and hands them to the shaders as global
 * values. An update cuts the camera's view into splits, surrounds each with a volume along the
 * light, sorts the renderers into these volumes, fits a tighter projection to what was found and
 * records the draws. Each step reads what the one before left in m_splits, so their order is
 * fixed. The recorded buffer hangs on the camera and is replayed in the frames between updates.
 * The settings and the sets of the scene are shared by the whole process.
 */
#include "view/shadows/CSM.h"

#include "battle/sandtable/ScenarioManager.h"
#include "core/time/GameTime.h"
#include "engine/device/DeviceFacts.h"
#include "engine/device/Preferences.h"
#include "engine/render/Camera.h"
#include "engine/render/CommandBuffer.h"
#include "engine/render/Graphics.h"
#include "engine/render/GraphicsDevice.h"
#include "engine/render/QualitySettings.h"
#include "engine/render/lights/Light.h"
#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/RenderTexture.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "view/lighting/CWeatherSys.h"
#include "view/quality/QualitySys.h"
#include "view/shaders/ShaderConstant.h"
#include "view/shaders/ShaderKeywords.h"
#include "view/shadows/MyBound.h"
#include "view/shadows/ObjData.h"
#include "view/shadows/QuadTree.h"
#include "view/shadows/ShadowTools.h"

namespace brelm {
namespace {

/// Casters are drawn shader by shader, in this order; those that have got another one since come last.
constexpr std::string_view kCasterOrder[] = {"trvn/RealTime/Grass", "trvn/SceneElements",
                                             ShaderConstant::CharactorRoughnessShader, "Morva2/Character_Low_Quality",
                                             "trvn/CharactorStandardRoughnessAlpha"};
constexpr int kCasterPass = 2;

/// A camera that stands where the light's space begins. Cameras look along -z.
Matrix4 GetViewMatrix(Matrix4 lookAt) {
  // Turning the third column round makes what lies ahead of the light negative in z, as a
  // projection expects it.
  lookAt.setColumn(2, -lookAt.column(2));
  return lookAt.inverse();
}

MyBound GetAABB(const FrustumCorners& corners, const Matrix4& space) {
  MyBound box;
  for (const auto& end : {corners.nearCorners, corners.farCorners}) {
    for (const Vector3& corner : end) box.Encapsulate(space.point(corner));
  }
  return box;
}

MyBound MergeAABB(const CSM::RendererSet& renderers, const Matrix4& space) {
  MyBound box;
  for (const Ptr<Renderer>& renderer : renderers) {
    const Bounds placed = renderer->bounds().placedBy(space);
    box.Encapsulate(MyBound{placed.min(), placed.max()});
  }
  return box;
}

/// Leaves a border of two texels, which keeps a filter that reads beside a point on this layer.
Matrix4 ScaleProjectMatrix(Matrix4 projection, int size) {
  // At 1024 texels the share is 1020 / 1024, so two texels stay free at each edge.
  const float share = 1 - 4 / static_cast<float>(size);
  for (const int row : {0, 1}) projection.setRow(row, projection.row(row) * share);
  return projection;
}

/// From the device's picture to texture coordinates, and a depth that grows from 0 to 1.
Matrix4 offsetMatShadow() {
  const GraphicsDevice& device = GraphicsDevice::current();
  Matrix4 offset = ShadowTools::PictureToTexture();
  if (device.type == GraphicsDevice::Type::OpenGlCore || device.type == GraphicsDevice::Type::OpenGlEs3) {
    // OpenGL's depth runs from -1 to 1; half of it plus a half gives 0 to 1.
    offset.setRow(2, {0, 0, 0.5f, 0.5f});
  } else if (device.hasReversedDepth) {
    // Reversed depth is 1 at the near plane and 0 at the far one, so 1 - z makes it grow away from
    // the light.
    offset.setRow(2, {0, 0, -1, 1});
  }
  return offset;
}

/// Planes between which nothing lies, for splits that are not in use.
Matrix4 noPlanes() {
  Matrix4 planes;
  // The rows yield z and -z in turn, which can't both be positive for any point.
  for (int row = 0; row < 4; ++row) planes.setRow(row, {0, 0, row % 2 == 0 ? 1.0f : -1.0f, 0});
  return planes;
}

/// Gives every point the depth 0, before which nothing can stand.
Matrix4 neverShadowed() {
  Matrix4 matrix = Matrix4::zero;
  matrix(3, 3) = 1;
  return matrix;
}

}  // namespace

// ---- Life

bool CSM::CheckSupport() {
  const GraphicsDevice& device = GraphicsDevice::current();
  if (device.supportsTextureArrays && device.supports(PixelFormat::Depth)) return true;
  Log::error("CSM: The target platform does not support 2d texture array or depth render target...");
  return false;
}

void CSM::onEnable() {
  if (Shared().disableShadow) return;
  const Platform platform = DeviceFacts::current().platform;
  // With the default of 1024 a layer measures 2048 on Windows and in its editor.
  const int size = shadowMapSize * (platform == Platform::Windows || platform == Platform::WindowsEditor ? 2 : 1);
  cb = make<CommandBuffer>("Render Cascaded Shadow Maps");
  shadowMapRT = make<RenderTexture>(size, size, 16, PixelFormat::Depth, false, Texture::Shape::Array, kMostSplits);
  shadowMapRT->setName("CSMShadowMap");
  shadowMapRT->isLinear = true;
  shadowMapRT->wrap = Texture::Wrap::Clamp;
  shadowMapRT->filter = Texture::Filter::Point;
  camera = object()->component<Camera>();
  // Without a camera the device isn't even asked, so nothing is logged.
  csmReady = camera && CheckSupport();
  Shared().CGRoot = SceneObject::find("CG_zhucheng_bashu(Clone)");
}

void CSM::onDisable() {
  // Has to come first: the buffer can be taken off the camera only while cb still holds it.
  OpenOrCloseCSM(false);
  destroy(std::exchange(shadowMapRT, nullptr));
  cb = nullptr;
  csmReady = false;
  m_splits = {};
  dynRenders.clear();
  casterSubmeshId.clear();
}

void CSM::OpenOrCloseCSM(bool open) {
  // The exchange lets only a real change through, so repeated calls neither add the buffer twice
  // nor remove one that isn't there. The keyword is set in any case.
  if (camera && cb && std::exchange(cbAttached, open) != open) {
    open ? camera->addBuffer(Camera::Event::BeforeOpaque, cb) : camera->removeBuffer(Camera::Event::BeforeOpaque, cb);
  }
  Shader::setKeyword(ShaderKeywords::CSMShadow_ON, open);
}

// ---- An update

int CSM::SplitCount() { return std::clamp(Shared().numSplits, 1, kMostSplits); }

// InstanceIfExists keeps this question from creating the manager.
bool CSM::MayDraw() const {
  const auto& sandTable = ScenarioManager::InstanceIfExists();
  return !Shared().disableShadow && csmReady && Shared().tree &&
         Preferences::integer(QualitySys::DisableShadowKey) != 1 && !(sandTable && sandTable->IsInScenario());
}

void CSM::onLateFrame() {
  // An interval of 0 or less counts as 1, which also keeps the remainder from dividing by zero.
  if (GameTime::Shared().m_frameCount % std::max(Shared().UPDATE_FRAME_INTERVAL, 1) != 0) return;
  if (!MayDraw()) return OpenOrCloseCSM(false);
  // Only one of the two kinds of shadow is on at a time.
  QualitySettings::current().shadows =
      enableShadow ? QualitySettings::Shadows::Off : QualitySettings::Shadows::HardOnly;
  OpenOrCloseCSM(enableShadow);
  if (!enableShadow) return;
  if (const auto& weather = CWeatherSys::InstanceIfExists(); weather && !mainlight) mainlight = weather->MainLight();
  if (!mainlight) return;
  mainLightDir = mainlight->transform()->forward().normalized();

  CalcMainCameraSplitsFrustumCorners();
  ConstructLightViewProjMatrix();
  ChooseRenderers();
  for (int i = 0; i < SplitCount(); ++i) ConstructShadowMatrix(m_splits[i]);
  PushSettings();
  RenderShadowMap();
}

void CSM::PushSettings() const {
  const State& settings = Shared();
  // With a distance of 60 and a range of 0.15, fade is 9 and fadeStart 51. The last two parameters
  // are then 1/9 and -51/9, a line that is 0 at 51 and 1 at 60.
  const float fade = settings.shadowDistance * shadowFadeRange, fadeStart = settings.shadowDistance - fade;
  std::vector<Matrix4> planes, world2Shadow;
  // All splits are passed on, also those not in use, so that their empty planes replace the ones
  // of an earlier, higher count.
  for (const Split& split : m_splits) {
    planes.push_back(split.planes);
    world2Shadow.push_back(split.world2Shadow);
  }
  ShaderValues& globals = Shader::globals();
  globals.setVector("_gShadowParams", {shadowBias, 1 - shadowStrength, 1 / fade, -fadeStart / fade});
  globals.setInt("_numSplits", SplitCount());
  globals.setFloat("_gGlobalShadowBias", settings.globalShadowBias);
  globals.setInt("_SoftShadow", settings.softShadow ? 1 : 0);
  globals.setTexture("_gShadowMap", shadowMapRT);
  globals.setMatrices("_splitPlanes", planes);
  globals.setMatrices("_gWorld2Shadow", world2Shadow);
}

FrustumCorners CSM::CornersBetween(float near, float far) const {
  const auto inWorld = [&](float distance) {
    const List<Vector3> local = camera->frustumCorners({0, 0, 1, 1}, distance);
    std::array<Vector3, 4> corners;
    std::ranges::transform(local, corners.begin(), [&](const Vector3& at) { return transform()->toWorldPoint(at); });
    return corners;
  };
  return {inWorld(near), inWorld(far)};
}

void CSM::CalcMainCameraSplitsFrustumCorners() {
  // The corners are measured in the camera's own space, which must therefore not be scaled.
  const Vector3 above = transform()->parent() ? transform()->parent()->scale() : Vector3::one;
  transform()->setLocalScale({1 / above.x, 1 / above.y, 1 / above.z});

  const float near = camera->near, far = Shared().shadowDistance;
  // Halfway between equal steps, which waste texels far away, and equal ratios, which waste them at the lens.
  const auto border = [&](int index) {
    const float share = static_cast<float>(index) / static_cast<float>(SplitCount());
    return (near * std::pow(far / near, share) + lerp(near, far, share)) / 2;
  };
  // For a near plane at 0.5, a distance of 60 and three splits, the borders are about 0.5, 11.4,
  // 26.2 and 60. Neighbours share a border, so no gap opens between them.
  for (int i = 0; i < SplitCount(); ++i) m_splits[i].corners = CornersBetween(border(i), border(i + 1));
}

void CSM::ConstructLightViewProjMatrix() {
  // How far towards the light casters are looked for, and how far behind the split receivers.
  constexpr float kBefore = 50, kBehind = 20;
  const Matrix4 lightToWorld = ShadowTools::GetLookAtMatrix(Vector3::one, mainLightDir);
  // Planes move by the transposed inverse of the matrix that moves points, hence the transposed
  // worldToLight for the way back to the world.
  const Matrix4 worldToLight = lightToWorld.inverse(), planeToWorld = worldToLight.transposed();
  for (int i = 0; i < SplitCount(); ++i) {
    Split& split = m_splits[i];
    const MyBound box = GetAABB(split.corners, worldToLight);
    // A point within the split gets four values of at least 0. If x runs from -5 to 7, a point at
    // 2 gets 7 and 5 from the first two planes, and one at 9 gets 14 and -2.
    split.planes.setRow(0, planeToWorld * Vector4(1, 0, 0, -box.min.x));
    split.planes.setRow(1, planeToWorld * Vector4(-1, 0, 0, box.max.x));
    split.planes.setRow(2, planeToWorld * Vector4(0, 1, 0, -box.min.y));
    split.planes.setRow(3, planeToWorld * Vector4(0, -1, 0, box.max.y));

    // The eye stands kBefore ahead of the box. With a half depth of 30 it is 80 from the centre,
    // the box spans 50 to 110, and the far plane lies at 130.
    const Vector3 half = box.GetExtent(), eye = lightToWorld.point(box.GetCenter() - Vector3(0, 0, half.z + kBefore));
    const Matrix4 lookAt = ShadowTools::GetLookAtMatrix(eye, mainLightDir);
    split.lightViewProj =
        Matrix4::orthographic(-half.x, half.x, -half.y, half.y, 0.5f, 2 * half.z + kBefore + kBehind) *
        GetViewMatrix(lookAt);
    // Unlike the view above, this space keeps z growing away from the light; the fitting below
    // relies on that.
    split.lightSpace = lookAt.inverse();
  }
  // Replacing the whole split also drops the renderers it held when more splits were in use.
  for (int i = SplitCount(); i < kMostSplits; ++i) m_splits[i] = {.planes = noPlanes()};
}

void CSM::ChooseRenderers() {
  const State& scene = Shared();
  const Matrix4 lens = Matrix4::perspective(camera->fieldOfView, camera->aspect(), camera->near, scene.shadowDistance);
  const Frustum reach =
      Frustum::ExtractLightCullPlanes(Frustum::ExtractFrustumPlanes(lens * camera->worldToCamera()),
                                      CornersBetween(camera->near, scene.shadowDistance), mainLightDir);
  CullDynamicObjects(reach);
  List<Ptr<Renderer>> candidates;
  for (ObjData* record : scene.tree->Cull(reach)) candidates.addRange(record->GetRenderers());
  candidates.addRange(dynRenders);
  // Emptied pointers have to go here, as the loops below use every candidate unchecked.
  candidates.removeIf([](const auto& one) { return !one || !one->isActive() || !ShadowTools::CastsOrReceives(*one); });

  for (int i = 0; i < SplitCount(); ++i) {
    Split& split = m_splits[i];
    split.receivers.clear();
    split.casters.clear();
    const Frustum volume = Frustum::ExtractFrustumPlanes(split.lightViewProj);
    // What lies wholly in one split is no matter for the further ones.
    candidates.removeIf([&](const Ptr<Renderer>& renderer) {
      const FrustumCullingResut place = volume.AABBIntersectFrustum(renderer->bounds());
      // What lies outside stays a candidate for the next splits. What crosses the boundary is
      // entered here and stays as well, so it can be drawn into several layers.
      if (place == FrustumCullingResut::OUTSIDE) return false;
      if (renderer->receivesShadows && scene.terrains.contains(renderer)) split.receivers.add(renderer);
      if (ShadowTools::Casts(*renderer) && scene.shadowCasters.contains(renderer)) split.casters.add(renderer);
      return place == FrustumCullingResut::INSIDE;
    });
  }
}

void CSM::ConstructShadowMatrix(Split& split) const {
  // Set before anything else, so that the early return below leaves a split without shadows and
  // not with the matrix of the last update.
  split.world2Shadow = neverShadowed();
  const MyBound seen = GetAABB(split.corners, split.lightSpace),
                receivers = MergeAABB(split.receivers, split.lightSpace),
                casters = MergeAABB(split.casters, split.lightSpace);
  // Across the light only what all three share can be in shadow; along it, all from the first caster on.
  MyBound fitted = seen.Overlap(receivers).Overlap(casters);
  // A caster may stand ahead of the split and still throw its shadow into it, so the range starts
  // at whichever comes first. Nothing behind the last receiver matters.
  fitted.min.z = std::min(casters.min.z, seen.min.z);
  fitted.max.z = receivers.max.z;
  const Vector3 half = fitted.GetExtent();
  // No common area means no shadow to draw. Clearing the casters makes RenderShadowMap pass over
  // this layer.
  if (half.x <= 0 || half.y <= 0 || half.z <= 0) return split.casters.clear();

  constexpr float kNear = 0.1f;
  // The eye is kNear ahead of the fitted box, so the near and far planes coincide with its two
  // ends.
  const Vector3 eye = split.lightSpace.inverse().point(fitted.GetCenter() - Vector3(0, 0, half.z + kNear));
  split.view = GetViewMatrix(ShadowTools::GetLookAtMatrix(eye, mainLightDir));
  split.projection = ScaleProjectMatrix(
      Matrix4::orthographic(-half.x, half.x, -half.y, half.y, kNear, 2 * half.z + kNear), shadowMapRT->width());
  // Read from right to left: world to light, light to the device's picture, picture to texture
  // coordinates and depth.
  split.world2Shadow = offsetMatShadow() * Graphics::deviceProjection(split.projection, false) * split.view;
}

void CSM::RenderShadowMap() {
  struct Draw {
    ptrdiff_t order;
    Ptr<Renderer> renderer;
    int submesh;
  };
  // The buffer stays attached between updates; without this, the draws of each update would be
  // added to the old ones.
  cb->clear();
  for (int i = 0; i < SplitCount(); ++i) {
    const Split& split = m_splits[i];
    List<Draw> sortedCasters;
    for (const Ptr<Renderer>& caster : split.casters) {
      // A caster without an entry is drawn with its first material.
      const int submesh = casterSubmeshId.valueOr(caster, 0);
      // The number may be beyond the renderer's present materials, and it is used as an index
      // below.
      if (submesh >= caster->sharedMaterials().count()) continue;
      const std::string_view shader = ShadowTools::ShaderName(caster->sharedMaterials()[submesh]);
      // The place in the list is the sort key: the character's shader gets 2, and a shader that
      // isn't listed gets 5, behind all others.
      sortedCasters.add({std::ranges::find(kCasterOrder, shader) - kCasterOrder, caster, submesh});
    }
    if (sortedCasters.empty()) continue;
    sortedCasters.sort([](const Draw& a, const Draw& b) { return a.order < b.order; });
    // The layer has the index of its split, the same one under which the planes and matrices were
    // passed to the shaders.
    cb->setTarget(shadowMapRT, i);
    cb->setView(split.view, split.projection);
    cb->clearTarget(true, true, Color::black);
    for (const auto& [order, renderer, submesh] : sortedCasters)
      cb->draw(renderer, renderer->sharedMaterials()[submesh], submesh, kCasterPass);
  }
}

}  // namespace brelm
