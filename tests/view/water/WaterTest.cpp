#include <gmock/gmock.h>

#include "engine/effects/LensFlare.h"
#include "engine/render/Camera.h"
#include "engine/render/DrawLog.h"
#include "engine/render/Graphics.h"
#include "engine/render/GraphicsDevice.h"
#include "engine/render/shapes/Mesh.h"
#include "engine/render/shapes/MeshRenderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/RenderTexture.h"
#include "engine/scene/Layers.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/testing/TestStage.h"
#include "view/lighting/SceneShaderController.h"
#include "view/lighting/rigs/CharacterLightController.h"
#include "view/lighting/rigs/LensFlareSetUpController.h"
#include "view/lighting/rigs/MultiLightsController.h"
#include "view/passes/Decal.h"
#include "view/passes/DecalRenderer.h"
#include "view/passes/DepthCameras.h"
#include "view/passes/FXAA.h"
#include "view/post/PostEffectsBehaviour.h"
#include "view/water/MirrorReflection.h"
#include "view/water/WaterRenderer.h"

namespace brelm {

namespace {

struct Studio : testing::Test {
  static constexpr int kMirrored = 2;

  void SetUp() override {
    Layers::load("1 TransparentFX\n2 Ignore Raycast\n7 3DName");
    viewer = SceneObject::create("Viewer")->addComponent<Camera>();
    viewer->object()->setTag("MainCamera");
    viewer->transform()->setPosition({1, 6, -8});
    viewer->transform()->lookAt({0, 1, 2});
    shader->properties.push_back({"_ReflectionTex", Shader::Type::Texture});
  }
  void TearDown() override { EXPECT_THAT(TestStage::takeErrors(), testing::IsEmpty()); }

  Ptr<MeshRenderer> thing(const char* name, const Ptr<Transform>& parent = nullptr) const {
    const auto renderer = SceneObject::create(name, parent)->addComponent<MeshRenderer>();
    renderer->setSharedMesh(Mesh::shape(Mesh::Shape::Plane));
    renderer->setSharedMaterial(make<Material>(shader));
    return renderer;
  }
  static Ptr<Light> light(Light::Type type) {
    const auto light = SceneObject::create()->addComponent<Light>();
    light->type = type;
    return light;
  }
  static int cameras() { return SceneObject::findComponents<Camera>(true).count(); }

  /// A slanting surface, and a post that it mirrors.
  Ptr<MeshRenderer> surface() const {
    thing("Post")->object()->setLayer(kMirrored);
    const Ptr<MeshRenderer> plane = thing("Surface");
    plane->transform()->setPosition({0, 1, 2});
    plane->transform()->setEulerAngles({-10, 30, 5});
    plane->transform()->setLocalScale({3, 1, 2});
    return plane;
  }

  /// The post has been drawn into the texture so that what is above the surface lands where the viewer sees its image,
  /// and what is below is cut off.
  void expectMirrored(const Transform& plane, const Ptr<Texture>& texture) const {
    const auto draw = std::ranges::find_if(DrawLog::entries(), [&](const DrawEntry& entry) {
      return entry.renderer && entry.renderer->object()->name() == "Post" && entry.view->target == texture;
    });
    ASSERT_TRUE(texture && draw != DrawLog::entries().end());
    EXPECT_TRUE(draw->view->invertsCulling);
    const Matrix4 intoTexture = draw->view->projection * draw->view->worldToCamera;
    const Vector3 foot = plane.position() + plane.right() * 1.5f + plane.up() * 0.07f;
    const Vector3 landed = intoTexture.projectedPoint(foot + plane.up() * 2);
    const Vector3 image = viewer->worldToViewport(foot - plane.up() * 2);
    EXPECT_NEAR(landed.x / 2 + 0.5f, image.x, 1e-4);
    EXPECT_NEAR(landed.y / 2 + 0.5f, image.y, 1e-4);
    EXPECT_THAT(landed.z, testing::AllOf(testing::Gt(-1), testing::Lt(1)));
    EXPECT_LT(intoTexture.projectedPoint(foot - plane.up() * 0.05f).z, -1);

    EXPECT_FALSE(Graphics::invertsCulling());
    EXPECT_EQ(QualitySettings::current().pixelLights, QualitySettings().pixelLights);
  }

  TestStage stage;
  Ptr<Camera> viewer;
  Ptr<Shader> shader = make<Shader>("Plain");
};

TEST_F(Studio, WaterMirrorsThePostAndGivesEverythingBack) {
  Shader::add(make<Shader>("Unlit/CustomDepthOnly"));
  Shader::enableKeyword("_CSM_SHADOW");
  GraphicsDevice::current().type = GraphicsDevice::Type::Vulkan;
  WaterRenderer::SetReflectMethod(WaterRenderer::ReflectMethod::realtimeMirror);
  WaterRenderer::SetRenderDepthMethod(WaterRenderer::RenderDepthMethod::targetDepthBuffer);
  const auto water = surface()->object()->addComponent<WaterRenderer>();
  const Ptr<Material> material = water->Materials()[0];

  for (const int size : {256, 64}) {
    water->SetRootActive(true);
    water->reflecTexSize = size;
    DrawLog::clear();
    viewer->render();
    expectMirrored(*water->transform(), material->getTexture("_ReflectionTex"));
    EXPECT_EQ(material->getTexture("_ReflectionTex")->width(), size);
    EXPECT_EQ(material->getTexture("_CustomCameraDepthTexture")->width(), viewer->pixelWidth());
    EXPECT_THAT(std::vector<std::string>(material->keywords().begin(), material->keywords().end()),
                testing::UnorderedElementsAre("_USE_REALREFLECT_ON", "_USE_DEPTH_ON", "_USE_CUSTOMDEPTH_ON"));
    const Vector3 read = material->getMatrix("_ProjMatrix").projectedPoint({2, 0, 0});
    EXPECT_NEAR(read.x, viewer->worldToViewport(water->transform()->position() + water->transform()->right() * 2).x,
                1e-4);
    EXPECT_TRUE(Shader::isKeywordEnabled("_CSM_SHADOW") && !SceneShaderController::IsEnableSimpleRender());
    EXPECT_TRUE(PostEffectsBehaviour::Shared().DoGrabSceneTexture);

    water->SetRootActive(false);
    EXPECT_TRUE(material->keywords().empty());
    EXPECT_FALSE(material->getTexture("_ReflectionTex") || material->getTexture("_CustomCameraDepthTexture"));
    EXPECT_FALSE(PostEffectsBehaviour::Shared().DoGrabSceneTexture);
    EXPECT_EQ(RenderTexture::temporariesOut(), 0);
    EXPECT_EQ(cameras(), 1);
  }
}

TEST_F(Studio, AFloorMirrorsForItsCameraAndSurvivesItsLoss) {
  const Ptr<MeshRenderer> floor = surface();
  const auto mirror = floor->object()->addComponent<MirrorReflection>();
  const auto lost = SceneObject::create()->addComponent<Camera>();
  mirror->Init(lost);
  viewer->render();
  destroyNow(lost->object());
  viewer->render();

  mirror->Init(viewer);
  DrawLog::clear();
  viewer->render();
  expectMirrored(*floor->transform(), floor->sharedMaterial()->getTexture("_ReflectionTex"));
  EXPECT_EQ(Shader::globals().getFloat("_enableSimpleRender"), 0);
  EXPECT_EQ(cameras(), 3);
  destroyNow(floor->object());
  EXPECT_EQ(cameras(), 1);
  EXPECT_EQ(RenderTexture::temporariesOut(), 0);
}

TEST_F(Studio, EdgesAreSmoothedInPlaceWithoutLosingATexture) {
  const auto picture = make<RenderTexture>(200, 100);
  picture->setName("Picture");
  FXAA::Shared().FxaaEnabled = true;
  FXAA::DoFxaa(picture, picture, false);
  EXPECT_THAT(TestStage::takeErrors(), testing::ElementsAre("Can not find shader trvn/FXAA"));

  Shader::add(make<Shader>("trvn/FXAA"));
  FXAA::DoFxaa(picture, picture, false);
  const auto& log = DrawLog::entries();
  ASSERT_EQ(log.size(), 3);
  EXPECT_NE(log[1].view->target, picture);
  EXPECT_EQ(log[1].own.getVector("fxaaConsoleRcpFrameOpt2"), Vector4(-0.01f, -0.02f, 0.01f, 0.02f));
  EXPECT_TRUE(log[2].source == log[1].view->target && log[2].view->target == picture);
  EXPECT_EQ(RenderTexture::temporariesOut(), 0);
}

TEST_F(Studio, DecalsAndDepthCamerasWorkWhileTheyAreWanted) {
  Shader::add(make<Shader>(DecalRenderer::StencilMarkShader));
  const Ptr<SceneObject> mark = thing("Mark")->object();
  mark->setActive(false);
  mark->transform()->setPosition({3, 0, 0});
  const auto decal = mark->addComponent<Decal>();
  decal->m_isParticleDecal = false;
  mark->setActive(true);
  DecalRenderer::Instance().RenderDecals(viewer);
  EXPECT_EQ(decal->DecalMaterial()->getMatrix("_DecalWorldToLocalMatrix").point({3, 1, 0}), Vector3::up);
  EXPECT_TRUE(PostEffectsBehaviour::Shared().DoGrabSceneTexture);

  const auto depth = make<CustomDepthCamera>();
  const auto texture = make<RenderTexture>(8, 8);
  ASSERT_TRUE(depth->Init(viewer, texture, DecalRenderer::StencilMarkShader, "", 1, true, 0));
  viewer->transform()->translate(Vector3::up);
  depth->RenderBeforeUse();
  const DrawEntry& draw = DrawLog::entries().back();
  EXPECT_TRUE(draw.view->target == texture && draw.shader != shader);
  EXPECT_EQ(draw.view->worldToCamera, viewer->worldToCamera());
  depth->Clear();
  EXPECT_EQ(cameras(), 1);

  const auto normals = make<CustomDepthNormalCamera>();
  EXPECT_FALSE(normals->Init(viewer, texture, "None", "", 1, true, 0));
  EXPECT_THAT(TestStage::takeErrors(), testing::ElementsAre("CustomDepthCamera: don't find shader: None"));
  ASSERT_TRUE(normals->Init(viewer, texture, DecalRenderer::StencilMarkShader, "", 1, true, 0));
  const auto other = make<RenderTexture>(4, 4);
  normals->SetRenderTexture(other);
  normals->RenderBeforeUse();
  EXPECT_EQ(DrawLog::entries().back().view->target, other);
  normals->Clear();
  EXPECT_EQ(cameras(), 1);

  destroyNow(mark);
  EXPECT_FALSE(DecalRenderer::Instance().active() || PostEffectsBehaviour::Shared().DoGrabSceneTexture);
}

TEST_F(Studio, FiveLightsArePackedAndTheShadowsPutBack) {
  using Type = Light::Type;
  const auto lights = SceneObject::create()->addComponent<MultiLightsController>();
  for (const Type type : {Type::Spot, Type::Area, Type::Point, Type::Directional, Type::Point, Type::Point, Type::Spot})
    lights->m_lights.add(light(type));
  lights->m_lights[0]->intensity = 2;
  stage.frames(2);
  EXPECT_EQ(Shader::globals().getInt("_MultiLightNum"), 5);
  const std::vector<Vector4> colors = Shader::globals().getVectors("_MultiLightColorArray");
  EXPECT_NEAR(colors[0].x, 4.595f, 1e-3);
  EXPECT_EQ(Vector3(colors[0].w, colors[1].w, colors[2].w), Vector3(0.9f, 0.5f, 0));
  EXPECT_TRUE(!lights->m_lights[5]->enabled() && lights->m_lights[6]->enabled());
  EXPECT_EQ(QualitySettings::current().shadowDistance, 10);

  lights->m_lights.removeAt(0);
  stage.frame();
  EXPECT_FALSE(Shader::isKeywordEnabled("_MULTILIGHT2_ON")) << "a point light cannot be the first";
  lights->setEnabled(false);
  EXPECT_EQ(QualitySettings::current().shadowDistance, QualitySettings().shadowDistance);
}

TEST_F(Studio, RecordedLightsFallOnTheMaterialsBelowAndNoOthers) {
  const auto lights = SceneObject::create()->addComponent<MultiLightsController>();
  lights->transform()->setPosition({10, 0, 0});
  lights->m_globalMultiLights = false;
  lights->m_lightingData = make<ModelLightingData>();
  lights->m_lightingData->m_lightingRecs.add(
      {{1, 2, 3}, Vector3::down, {}, {Light::Type::Spot, Color::red, 1, 4, 120}});
  const Ptr<MeshRenderer> model = thing("Model", lights->transform());
  stage.frames(2);
  const Ptr<Material> material = model->material();
  EXPECT_EQ(material->getVectors("_MultiLightPosArray").at(0), Vector4(11, 2, 3, 0.25f));
  EXPECT_NEAR(material->getVectors("_MultiLightDirArray").at(0).w, 0.5f, 1e-5);
  EXPECT_TRUE(material->isKeywordEnabled("_MAT_MULTILIGHT2_ON") && !Shader::isKeywordEnabled("_MULTILIGHT2_ON"));
  EXPECT_EQ(QualitySettings::current().shadowDistance, QualitySettings().shadowDistance);
  lights->setEnabled(false);
  EXPECT_TRUE(material->keywords().empty());
}

TEST_F(Studio, AModelIsLitByTheStageThatTookItLast) {
  const auto stageWith = [&](const Color& color) {
    const auto lights = SceneObject::create()->addComponent<CharacterLightController>();
    lights->m_mainLight = light(Light::Type::Directional);
    lights->m_mainLight->color = color;
    lights->m_secLight = light(Light::Type::Point);
    lights->m_needSuitScale = true;
    return lights;
  };
  const auto second = stageWith(Color::blue), first = stageWith(Color::red);
  const Ptr<MeshRenderer> model = thing("Model", first->transform());
  stage.frame();
  EXPECT_EQ(model->material()->getColor("_PlayerLightColor1"), Color::red);

  model->transform()->setParent(second->transform());
  second->transform()->setLocalScale(Vector3::one * 1.64f);
  stage.frames(2);
  EXPECT_EQ(model->material()->getColor("_PlayerLightColor1"), Color::blue);
  EXPECT_FLOAT_EQ(model->material()->getFloat("_SecPlayerLightAttenFactor1"), 0.05f);
  EXPECT_TRUE(model->material()->isKeywordEnabled("USE_DPS_LIGHT_GROUP") && !second->m_secLight->enabled());
}

TEST_F(Studio, TheSunShowsOneFlareAtATime) {
  const auto rig = SceneObject::create()->addComponent<LensFlareSetUpController>();
  for (const char* name : {"a", "b"}) SceneObject::create(name, rig->transform())->addComponent<LensFlare>();
  stage.frame();
  std::string shown;
  for (int step = 0; step < 4; ++step, rig->TestEffect()) {
    for (const auto& flare : SceneObject::findComponents<LensFlare>()) shown += flare->object()->name();
    shown += ",";
  }
  EXPECT_EQ(shown, "a,b,,a,");
}

}  // namespace

}  // namespace brelm
