/*
 * Makes the rendering classes known by name and hooks drawing into the frame. Enums are registered
 * first, then plain values, components and the environment, so that a type is known before the
 * fields that hold it. After that come the file endings of the assets, and last the steps that
 * empty the draw log and run the cameras. The names given here are the ones that text from outside
 * the code refers to, so renaming a member in C++ leaves them as they are, and changing a name
 * here affects the data that uses it.
 */
#include "engine/render/Render.h"

#include "engine/assets/AssetKind.h"
#include "engine/assets/AssetStore.h"
#include "engine/assets/AssetText.h"
#include "engine/assets/SceneFile.h"
#include "engine/render/Camera.h"
#include "engine/render/DrawLog.h"
#include "engine/render/RenderStep.h"
#include "engine/render/lights/Environment.h"
#include "engine/render/lights/Light.h"
#include "engine/render/lights/ReflectionProbe.h"
#include "engine/render/lights/SkyBox.h"
#include "engine/render/shapes/LodGroup.h"
#include "engine/render/shapes/Mesh.h"
#include "engine/render/shapes/MeshRenderer.h"
#include "engine/render/shapes/ParticleRenderer.h"
#include "engine/render/shapes/SkinnedRenderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/RenderTexture.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/Transform.h"

namespace engine {
namespace {

// The lists hold names without values, so their order has to follow the members of the enum. A new
// member in the middle of an enum needs its name at the same place here, or the names after it
// would stand for the wrong values.
void registerEnums() {
  registerEnum<CameraSettings::ClearMode>("ClearMode", {"Sky", "Color", "Depth", "Nothing"}, 1);
  registerEnum<Light::Type>("LightType", {"Spot", "Directional", "Point", "Area"});
  registerEnum<Light::Shadows>("LightShadows", {"None", "Hard", "Soft"});
  registerEnum<Light::Mode>("LightMode", {"Automatic", "Important", "Unimportant"});
  registerEnum<Renderer::ShadowMode>("ShadowMode", {"Off", "On", "TwoSided", "ShadowsOnly"});
  registerEnum<ParticleRenderer::Mode>(
      "ParticleMode", {"Billboard", "Stretch", "HorizontalBillboard", "VerticalBillboard", "Mesh", "None"});
  registerEnum<ReflectionProbe::Mode>("ProbeMode", {"Baked", "Realtime", "Custom"});
  registerEnum<Texture::Filter>("TextureFilter", {"Point", "Bilinear", "Trilinear"});
  registerEnum<Texture::Wrap>("TextureWrap", {"Repeat", "Clamp", "Mirror"});
  registerEnum<Texture::Shape>("TextureShape", {"Flat", "Cube", "Array"});
  registerEnum<Mesh::Shape>("MeshShape", {"Cube", "Sphere", "Capsule", "Cylinder", "Plane", "Quad"});
  // The longest list, and the easiest to get out of step: it runs row by row, so Depth is followed
  // by ShadowMap on the next line.
  registerEnum<PixelFormat>(
      "PixelFormat",
      {"Alpha8",    "R8",        "Rgb24",     "Rgba32",    "Argb32",     "Bgra32",    "Rgb565",         "Rgba4444",
       "RHalf",     "RgHalf",    "RgbaHalf",  "RFloat",    "RgFloat",    "RgbaFloat", "R11G11B10Float", "Depth",
       "ShadowMap", "Dxt1",      "Dxt5",      "PvrtcRgb2", "PvrtcRgba2", "PvrtcRgb4", "PvrtcRgba4",     "Etc1Rgb",
       "Etc2Rgb",   "Etc2Rgba1", "Etc2Rgba8", "EacR",      "EacRg",      "Astc4x4",   "Astc6x6",        "Astc8x8"});
}

// A field is reached directly through its member pointer, while a property goes through a getter
// and, where one is given, a setter. Properties with a getter alone, such as a texture's width and
// height, can't be written by name.
void registerValues() {
  TypeBuilder<Texture>("Texture")
      .field("filter", &Texture::filter)
      .field("wrap", &Texture::wrap)
      .field("anisotropy", &Texture::anisotropy)
      .field("isLinear", &Texture::isLinear)
      .property("name", &Texture::name)
      .property("width", &Texture::width)
      .property("height", &Texture::height);
  // Builds on Texture, which is registered just before it. The two values after the function stand
  // in for its last parameters, depth bits and format, so a width and height of 256 are enough to
  // ask for an Rgba32 texture without depth. Whoever takes a texture this way has to return it
  // with giveBack.
  TypeBuilder<RenderTexture>("RenderTexture")
      .base<Texture>()
      .function("temporary", &RenderTexture::temporary, 0, PixelFormat::Rgba32)
      .function("giveBack", &RenderTexture::giveBack);
  TypeBuilder<Mesh>("Mesh").property("name", &Mesh::name).property("vertexCount", &Mesh::vertexCount);
  TypeBuilder<Shader>("Shader").property("name", &Shader::name).function("find", &Shader::find);
  using SetColor = void (ShaderValues::*)(PropertyId, const Color&);
  // Shader, queue and main texture are written through their setters, so the material can react to
  // the change. The cast at setColor picks one of several overloads; without it the compiler
  // couldn't tell which function the name means.
  TypeBuilder<Material>("Material")
      .property("name", &Material::name)
      .property("shader", &Material::shader, &Material::setShader)
      .property("queue", &Material::queue, &Material::setQueue)
      .property("mainTexture", &Material::mainTexture, &Material::setMainTexture)
      .method("clone", &Material::clone)
      .method("hasProperty", &Material::hasProperty)
      .method("setKeyword", &Material::setKeyword)
      .method("isKeywordEnabled", &Material::isKeywordEnabled)
      .method("setInt", &Material::setInt)
      .method("setFloat", &Material::setFloat)
      .method("setVector", &Material::setVector)
      .method("setColor", static_cast<SetColor>(&Material::setColor))
      .method("setTexture", &Material::setTexture)
      .method("getInt", &Material::getInt)
      .method("getFloat", &Material::getFloat)
      .method("getVector", &Material::getVector)
      .method("getColor", &Material::getColor)
      .method("getTexture", &Material::getTexture);
}

void registerRenderers() {
  // The base of the three renderers below, which name it as their second type and so share these
  // members. Note the names: "materials" and "material" lead to the shared ones, and the function
  // Renderer::materials is reached as "ownMaterials".
  registerComponent<Renderer>("Renderer")
      .property("materials", &Renderer::sharedMaterials, &Renderer::setSharedMaterials)
      .property("material", &Renderer::sharedMaterial, &Renderer::setSharedMaterial)
      .property("propertyBlock", &Renderer::propertyBlock, &Renderer::setPropertyBlock)
      .field("sortingOrder", &Renderer::sortingOrder)
      .field("shadowMode", &Renderer::shadowMode)
      .field("receivesShadows", &Renderer::receivesShadows)
      .field("usesLightProbes", &Renderer::usesLightProbes)
      .field("usesReflectionProbes", &Renderer::usesReflectionProbes)
      .field("allowsOcclusion", &Renderer::allowsOcclusion)
      .field("lightMapIndex", &Renderer::lightMapIndex)
      .field("lightMapPlace", &Renderer::lightMapPlace)
      .property("isSeen", &Renderer::isSeen)
      .method("ownMaterials", &Renderer::materials);
  // The mesh goes through a setter here, whereas the skinned and particle renderers have it as a
  // plain field that is written directly.
  registerComponent<MeshRenderer, Renderer>("MeshRenderer")
      .property("mesh", &MeshRenderer::sharedMesh, &MeshRenderer::setSharedMesh);
  registerComponent<SkinnedRenderer, Renderer>("SkinnedRenderer")
      .field("mesh", &SkinnedRenderer::mesh)
      .field("bones", &SkinnedRenderer::bones)
      .field("rootBone", &SkinnedRenderer::rootBone);
  // The mesh has an effect only while the mode is Mesh, because drawnMesh gives none otherwise.
  registerComponent<ParticleRenderer, Renderer>("ParticleRenderer")
      .field("mode", &ParticleRenderer::mode)
      .field("mesh", &ParticleRenderer::mesh);
  // Comes before LodGroup, whose levels are made of this type.
  TypeBuilder<LodGroup::Level>("LodLevel")
      .field("height", &LodGroup::Level::height)
      .field("renderers", &LodGroup::Level::renderers);
  // Levels are handed over as a whole through setLevels. Center and size are written directly,
  // without any code of the group being run.
  registerComponent<LodGroup>("LodGroup")
      .property("levels", &LodGroup::levels, &LodGroup::setLevels)
      .field("center", &LodGroup::center)
      .field("size", &LodGroup::size);
}

void registerCamera() {
  // The aspect can be read but not set by name. Methods work on a given camera, while "main" is a
  // function that needs none. With "render" a camera can be drawn by name, apart from the frame
  // step that draws the active ones.
  registerComponent<Camera>("Camera")
      .field("fieldOfView", &Camera::fieldOfView)
      .field("near", &Camera::near)
      .field("far", &Camera::far)
      .field("orthographic", &Camera::orthographic)
      .field("orthographicSize", &Camera::orthographicSize)
      .field("depth", &Camera::depth)
      .field("cullingMask", &Camera::cullingMask)
      .field("clearMode", &Camera::clearMode)
      .field("background", &Camera::background)
      .field("viewport", &Camera::viewport)
      .field("target", &Camera::target)
      .field("hdr", &Camera::hdr)
      .field("antiAliasing", &Camera::antiAliasing)
      .field("occlusionCulling", &Camera::occlusionCulling)
      .field("depthTextures", &Camera::depthTextures)
      .property("aspect", &Camera::aspect)
      .method("worldToScreen", &Camera::worldToScreen)
      .method("screenToWorld", &Camera::screenToWorld)
      .method("worldToViewport", &Camera::worldToViewport)
      .method("viewportToWorld", &Camera::viewportToWorld)
      .method("render", &Camera::render)
      .function("main", &Camera::main);
  // Takes effect on the object of a camera whose clear mode is Sky: if it is enabled, its material
  // is used in place of the environment's sky.
  registerComponent<SkyBox>("SkyBox").field("material", &SkyBox::material);
}

// Lights and probes consist of plain fields, so a value written by name goes straight into the
// member and no setter can check or limit it.
void registerLights() {
  registerComponent<Light>("Light")
      .field("type", &Light::type)
      .field("color", &Light::color)
      .field("intensity", &Light::intensity)
      .field("bounceIntensity", &Light::bounceIntensity)
      .field("range", &Light::range)
      .field("spotAngle", &Light::spotAngle)
      .field("mode", &Light::mode)
      .field("cullingMask", &Light::cullingMask)
      .field("cookie", &Light::cookie)
      .field("shadows", &Light::shadows)
      .field("shadowStrength", &Light::shadowStrength)
      .field("shadowBias", &Light::shadowBias)
      .field("shadowNormalBias", &Light::shadowNormalBias)
      .field("shadowNearPlane", &Light::shadowNearPlane);
  // Center and size are what bounds() makes the probe's box from, with the center counted from the
  // transform's position.
  registerComponent<ReflectionProbe>("ReflectionProbe")
      .field("mode", &ReflectionProbe::mode)
      .field("texture", &ReflectionProbe::texture)
      .field("intensity", &ReflectionProbe::intensity)
      .field("importance", &ReflectionProbe::importance)
      .field("center", &ReflectionProbe::center)
      .field("size", &ReflectionProbe::size)
      .field("boxProjection", &ReflectionProbe::boxProjection)
      .field("blendDistance", &ReflectionProbe::blendDistance)
      .field("resolution", &ReflectionProbe::resolution)
      .field("cullingMask", &ReflectionProbe::cullingMask);
}

void registerEnvironment() {
  // Comes before Environment, whose light maps are handed over through a getter and a setter.
  TypeBuilder<LightMap>("LightMap")
      .field("color", &LightMap::color)
      .field("direction", &LightMap::direction)
      .field("shadowMask", &LightMap::shadowMask);
  registerEnum<Environment::FogMode>("FogMode", {"Linear", "Exponential", "ExponentialSquared"}, 1);
  // Pairs each name with its constant, so unlike the lists of names this doesn't depend on the
  // order of the enum.
  TypeBuilder<Environment::AmbientMode>("AmbientMode")
      .constant("Sky", Environment::AmbientMode::Sky)
      .constant("Gradient", Environment::AmbientMode::Gradient)
      .constant("Flat", Environment::AmbientMode::Flat)
      .constant("Custom", Environment::AmbientMode::Custom);
  // Not a component: an environment belongs to a scene and is found through it. Its sky is the one
  // that cameras fall back on when they have no enabled SkyBox of their own.
  TypeBuilder<Environment>("Environment")
      .field("fog", &Environment::fog)
      .field("fogColor", &Environment::fogColor)
      .field("fogMode", &Environment::fogMode)
      .field("fogDensity", &Environment::fogDensity)
      .field("fogStart", &Environment::fogStart)
      .field("fogEnd", &Environment::fogEnd)
      .field("ambientMode", &Environment::ambientMode)
      .field("ambientSky", &Environment::ambientSky)
      .field("ambientEquator", &Environment::ambientEquator)
      .field("ambientGround", &Environment::ambientGround)
      .field("ambientIntensity", &Environment::ambientIntensity)
      .field("sky", &Environment::sky)
      .field("reflection", &Environment::reflection)
      .field("reflectionIntensity", &Environment::reflectionIntensity)
      .property("lightMaps", &Environment::lightMaps, &Environment::setLightMaps);
  // Lets a scene file carry an "environment" part, which is filled into the environment of the
  // scene being read. The names that such a part can use are those registered just above.
  SceneFile::addPart("environment",
                     [](Scene& scene, const TextNode& part) { AssetText::fill(Environment::of(scene), part); });
}

}  // namespace

// To be called at the start, before assets or scenes that use these names are read and before the
// first frame runs.
void registerRender() {
  registerEnums();
  registerValues();
  registerRenderers();
  registerCamera();
  registerLights();
  registerEnvironment();
  // The endings decide which class a file is read as, so pictures and "texture" files both end up
  // as a Texture.
  AssetKind::add<Texture>({"png", "jpg", "jpeg", "texture"});
  AssetKind::add<Mesh>({"mesh"});
  AssetKind::add<Shader>({"shader"});
  AssetKind::add<Material>({"mat"});
  // Entries of the log refer to meshes, materials and textures. They are dropped when the store
  // lets go of its assets, as they would otherwise hold on to them.
  AssetStore::addLetGo(&DrawLog::clear);
  // What the game draws by itself earlier in a frame belongs to it, too.
  constexpr int kFirst = -1000;
  // Empties the log once a frame, ahead of the other work in the Events step. A draw that the game
  // notes later in that step therefore stays in the log together with what the cameras draw in the
  // Render step.
  FrameLoop::add(FrameStep::Events, &DrawLog::clear, kFirst);
  FrameLoop::add(FrameStep::Render, &RenderStep::run);
}

}  // namespace engine
