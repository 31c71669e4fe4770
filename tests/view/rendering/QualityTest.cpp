/*
 * Checks how a device is rated and how the rating becomes a quality level, a render size and
 * visible changes in a running map. The plain tests set up a stage, write device facts or
 * preferences and only then ask the quality singletons. The fixture's tests mostly compare short
 * texts that sum up the drawn passes, renderer settings or shader keywords, so that a state counts
 * as restored when its text equals the one taken earlier. Two further tests cover the slots of the
 * impostor mesh and the calls that scripts make on materials, lights and particles.
 */
#include "client/MapStage.h"
#include "core/events/EventSys.h"
#include "core/start/GameRoot.h"
#include "engine/device/DeviceFacts.h"
#include "engine/device/Preferences.h"
#include "engine/render/Camera.h"
#include "engine/render/DrawLog.h"
#include "engine/render/GraphicsDevice.h"
#include "engine/render/QualitySettings.h"
#include "engine/render/lights/Light.h"
#include "engine/render/shapes/Mesh.h"
#include "engine/render/shapes/MeshRenderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/RenderTexture.h"
#include "engine/render/surfaces/Texture.h"
#include "engine/scene/Transform.h"
#include "view/effects/small/LODController.h"
#include "view/lighting/CWeatherSys.h"
#include "view/lighting/SceneShaderController.h"
#include "view/lighting/rigs/CharacterLightController.h"
#include "view/post/PostEffectsBehaviour.h"
#include "view/quality/DeviceQualityMgr.h"
#include "view/quality/DrawOctahedronSphere.h"
#include "view/quality/PowerSavingSys.h"
#include "view/quality/QualitySys.h"
#include "view/quality/ResolutionSys.h"
#include "view/shaders/ShaderKeywords.h"
#include "view/shadows/CSM.h"
#include "view/shadows/Shadows.h"
#include "view/terrain/ImpostorData.h"
#include "view/terrain/ImpostorDrawCall.h"
#include "view/terrain/ImpostorSys.h"

namespace brelm {
namespace {

TEST(Rating, TheFirstStartMeasuresTheDeviceAndTakesItsLevel) {
  ClientStage client;
  // With neither a score nor a setting stored, the start has to measure the device instead of
  // reusing an old result.
  for (const char* key : {"TRVNQualityScore", "TRVNQualitySetting"}) Preferences::remove(key);
  ASSERT_TRUE(client.start());
  // Each frame: 200 draws in 100 + 200 milliseconds.
  EXPECT_EQ(Preferences::integer("TRVNQualityScore"), int(29 * 200.0 / 300));
  // The score is 5800 / 300 = 19.33, cut to 19, which is low enough for level 0. The default of -1
  // tells a missing key from a stored 0.
  EXPECT_EQ(Preferences::integer("SceneQuality", -1), 0);
  EXPECT_TRUE(QualitySys::isLowQuality());
  EXPECT_THAT(TestStage::takeErrors(), testing::IsEmpty());
}

TEST(Rating, KnownChipsMemoryAndForcedLevelsDecideOnPhones) {
  struct Case {
    const char* chip;
    int memory, megahertz, level;
    bool isVeryHigh;
  };
  // The same listed chip falls from level 2 to 1 with a slower processor and to 0 with 3000 of
  // memory. The Mali has the higher score and plenty of memory, but its row forces level 1. For a
  // chip that is not listed, memory makes the difference: 4000 gives 1 and 7200 gives 2.
  for (const Case& one : {Case{"Adreno (TM) 650", 4000, 2000, 2, true}, Case{"Adreno (TM) 650", 6000, 1700, 1, true},
                          Case{"Adreno (TM) 650", 3000, 2000, 0, false}, Case{"Mali-G76", 8000, 2000, 1, false},
                          Case{"Unheard of", 4000, 2000, 1, false}, Case{"Unheard of", 7200, 2000, 2, false}}) {
    ClientStage client;
    client.addRows("ResGpuCapabilityList", R"(- {ID: 1, GPUName: Adreno, GPUModel: "650", GPUScore: 520}
- {ID: 2, GPUName: Mali, GPUModel: G76, GPUScore: 600, ForceDeviceQuality: 1})");
    DeviceFacts& device = DeviceFacts::current();
    device.platform = Platform::Android;
    device.graphicsName = one.chip, device.systemMemory = one.memory, device.processorFrequency = one.megahertz;
    Preferences::set("CheckEmulator", "false");
    // No frame runs between the check and the count, so the callback must have come exactly once
    // before CheckQuality returns.
    int calls = 0;
    DeviceQualityMgr::Instance()->CheckQuality([&] { ++calls; });
    EXPECT_EQ(calls, 1);
    EXPECT_EQ(DeviceQualityMgr::Instance()->GetDeviceQuality(), one.level) << one.chip << one.memory;
    EXPECT_EQ(DeviceQualityMgr::Instance()->IsVeryHighQualityDevice(), one.isVeryHigh) << one.chip << one.memory;
    EXPECT_THAT(TestStage::takeErrors(), testing::IsEmpty());
  }
}

TEST(Rating, TheSphereIsClosedAndSeenFromOutside) {
  TestStage stage;
  const auto renderer = SceneObject::create()->addComponent<MeshRenderer>();
  renderer->object()->addComponent<DrawOctahedronSphere>()->DrawSphere();
  const std::vector<Vector3>& points = renderer->mesh()->vertices();
  const std::vector<int> corners = renderer->mesh()->triangles();
  // A closed surface of 6144 / 3 = 2048 triangles needs 2048 / 2 + 2 = 1026 points, so 31 of the
  // 1057 are there beyond what closure needs.
  EXPECT_EQ(points.size(), 1057u);
  EXPECT_EQ(corners.size(), 6144u);
  // Adds up the signed volumes of the tetrahedra between the origin and each triangle. A triangle
  // wound the wrong way subtracts its part and a hole leaves one out, so the sum comes near 4 * pi
  // / 3, about 4.19, only if the sphere is closed and faces outwards. The flat faces cut off a
  // little of the round volume, hence the tolerance.
  float volume = 0;
  for (size_t i = 0; i < corners.size(); i += 3)
    volume += Vector3::dot(points[corners[i]], Vector3::cross(points[corners[i + 1]], points[corners[i + 2]])) / 6;
  EXPECT_NEAR(volume, 4 * kPi / 3, 0.05);
}

TEST(Resolution, IsAShareOfTheScreenWithinItsLimits) {
  struct Case {
    int width, height;
    float gpuScore;
    int renderWidth, renderHeight;
  };
  // A score of 520 gives 0.8 of the screen, as in 1280 * 0.8 = 1024, and 100 gives 0.6, where 2048
  // * 0.6 = 1228.8 is cut to 1228. A screen 1024 wide is not reduced at all. The upright screen
  // with a score of 1 expects 0 for both sizes.
  for (const Case& one :
       {Case{2400, 1080, 520, 1920, 863}, Case{1280, 720, 520, 1024, 576}, Case{1024, 768, 520, 1024, 768},
        Case{2048, 1536, 100, 1228, 921}, Case{720, 1280, 1, 0, 0}}) {
    TestStage stage;
    // The score has to be stored before CheckQuality, and the screen size set before ResolutionSys
    // is asked for, as that call leaves the two sizes in the preferences.
    Preferences::set(DeviceQualityMgr::GPU_SCORE_KEY, one.gpuScore);
    DeviceQualityMgr::Instance()->CheckQuality(nullptr);
    DeviceFacts::current().screenWidth = one.width, DeviceFacts::current().screenHeight = one.height;
    ResolutionSys::Instance();
    EXPECT_EQ(Preferences::integer("_SceneRTWidth"), one.renderWidth);
    EXPECT_EQ(Preferences::integer("_SceneRTHeight"), one.renderHeight);
  }
}

struct Quality : testing::Test, MapStage {
  /// All that was drawn in the last frame and is dear, and what the renderer is set to.
  static std::string look() {
    std::string text;
    // Passes are looked up in a fixed order and add nothing when absent, so equal states give
    // equal texts.
    for (const char* pass : {"CSMShadowMap", "SelfShadowMap", "Post FX/Bloom"})
      text += DrawLog::text().find(pass) != std::string::npos ? concat(pass, " ") : "";
    // The shift binds tighter than the mask, so this gives 1 if the camera draws the Detail layer
    // and 0 if not.
    return concat(text, QualitySettings::current().name, " ", LODControllerMgr::Instance()->LodDistanceScale, " ",
                  Camera::main()->cullingMask >> Layers::number("Detail") & 1, " ",
                  QualitySys::GetResPathLastNameByQualtiyTypeAndLevel(
                      QualityType::PlayerQuality, QualitySys::GetQualityLevelByType(QualityType::PlayerQuality)));
  }
  // Goes by way of the yard so that the city is entered anew with the level already set.
  std::string lookInCity(int level) {
    script(concat("classes.WrapSys.SetQualityData(", level, ")"));
    enter(kYard);
    enter(kCity);
    return look();
  }
  // Each keyword that is on adds its name and a space, so an empty text means that none of the
  // five is on.
  static std::string keywords() {
    std::string text;
    for (const char* keyword : {"_CSM_SHADOW", "_REALTIME_ON", "_KALVOREN", "_GRAYEFFECT_ON", "_LOGINSCENE"})
      text += Shader::isKeywordEnabled(keyword) ? concat(keyword, " ") : "";
    return text;
  }
};

TEST_F(Quality, ALevelChangesShadowsDetailAndVariantsAndChangingBackRestoresThem) {
  enter(kCity);
  // Taken before any level is chosen, this is the state that level 2 has to bring back.
  const std::string high = look();
  EXPECT_EQ(high, "CSMShadowMap SelfShadowMap Post FX/Bloom High 0.8 1 _H.prefab");
  const CSM::Split& nearest = Camera::main()->object()->component<CSM>()->GetSplit(1);
  // The name of the pass in the log does not show that anything casts a shadow in it, so the
  // casters are checked as well.
  EXPECT_FALSE(nearest.casters.empty());
  // At level 0 the three costly passes are missing from the front of the text, and the detail
  // scale and the Detail layer are both 0.
  EXPECT_EQ(lookInCity(0), "Low 0 0 _D.prefab");
  EXPECT_EQ(lookInCity(2), high);
  EXPECT_EQ(Preferences::integer("PlayerQuality"), 2);
}

TEST_F(Quality, ADungeonHasItsOwnLightAndLeavesNothingBehind) {
  enter(kCity);
  const std::string inCity = keywords();
  const int texturesOut = RenderTexture::temporariesOut();
  EXPECT_EQ(inCity, "_CSM_SHADOW _REALTIME_ON ");
  // Pushing switches the keywords off and popping must bring back the same set; each needs a
  // moment of running time to show.
  script("classes.WrapSys.PushDirectorLightState(false)");
  run(0.2);
  EXPECT_EQ(keywords(), "");
  script("classes.WrapSys.PopDirectorLightState()");
  run(0.2);
  EXPECT_EQ(keywords(), inCity);

  EventSys::AddEventNow(EEventType::UnlockShadowLow);
  enter(kDungeon);
  EXPECT_EQ(keywords(), "");
  EXPECT_TRUE(Environment::current().fog);
  const auto rig = SceneObject::find(QualitySys::ShadowRigName);
  ASSERT_TRUE(rig);
  const Vector3 heroInMap = rig->component<Camera>()->worldToViewport(hero()->GetPosition());
  // The middle of the viewport is (0.5, 0.5), so the shadow camera must keep the hero near the
  // centre of its map.
  EXPECT_LT(Vector2::distance(heroInMap.xy(), {0.5f, 0.5f}), 0.2f);
  // Moving the smoke onto the hero must bring the fog's end to 60 within three seconds.
  SceneObject::find("smoke")->transform()->setPosition(hero()->GetPosition());
  EXPECT_TRUE(runUntil([] { return Environment::current().fogEnd == 60; }, 3));
  // Left in the middle of everything.
  SceneShaderController::EnableGrayEffect(true, Vector4::one);
  SceneShaderController::Instance()->SetOverrideLightStrength(true);
  SceneShaderController::Instance()->m_LightStrength = 0.2f;
  script(
      "classes.WrapSys.SetNeedSceneRT(classes.Camera.main().transform, true) classes.WrapSys.EnableSkinRender(true)"
      "classes.WrapSys.EnableMotionBlur(1, 0.1, 0.1, 1) classes.WrapSys.PostprocessToggleDOF(true)");
  PostEffectsBehaviour::HandleRadialBlur(RadialBlurType::enhance, 1, 0, 0, 1, nullptr);
  run(0.1);
  // Without this the last check could pass simply because nothing had been taken.
  EXPECT_GT(RenderTexture::temporariesOut(), texturesOut);
  enter(kCity);
  EXPECT_EQ(keywords(), inCity);
  EXPECT_EQ(RenderTexture::temporariesOut(), texturesOut);
}

TEST_F(Quality, AMinuteWithoutAPressSavesPowerUntilTheNextOne) {
  DeviceFacts::current().screenWidth = 1920, DeviceFacts::current().screenHeight = 1080;
  enter();
  script("classes.WrapSys.SetNeedSceneRT(classes.Camera.main().transform, true)");
  // Runs a moment before reading, so that a change of mode has reached the frame rate, the scene
  // texture and the log.
  const auto state = [&] {
    run(0.1);
    return concat(GameRoot::ms_gameFPS(), " ", PostEffectsBehaviour::SceneRTWidth(), " ", look());
  };
  const std::string awake = state();
  Input::press(Key::Space);
  // Seven frames of ten seconds make 70, past the minute, but a key that is held down counts as
  // use.
  for (int i = 0; i < 7; ++i) stage.frame(10);
  EXPECT_FALSE(PowerSavingSys::Instance()->IsPowerSaving());
  Input::release(Key::Space);
  // The same 70 seconds without a key bring on the saving: 20 frames a second, a narrower scene
  // texture and no bloom.
  for (int i = 0; i < 7; ++i) stage.frame(10);
  EXPECT_THAT(state(), testing::AllOf(testing::StartsWith("20 1024 "), testing::Not(testing::HasSubstr("Bloom"))));
  Input::touch(0, TouchPhase::Began, {5, 5});
  EXPECT_EQ(state(), awake);
}

TEST_F(Quality, ImpostorsKeepTheirSlotsAndLeaveNoGhosts) {
  enter();
  const auto row = make<brelm_resource::ResImpostor>();
  row->Width = 2, row->Height = 3;
  const auto call = SceneObject::create()->addComponent<ImpostorDrawCall>();
  call->Init(row, make<Material>(), Texture::white());
  List<Ptr<ImpostorData>> crowd;
  // Each impostor stands at an x equal to its index, so the x values in the mesh tell which ones
  // are present.
  for (int i = 0; i < 40; ++i) {
    crowd.emplace_back(make<ImpostorData>(1))->Init({float(i), 0, 0}, -90, 1, 0, 0);
    call->AddImpostor(crowd.back());
  }
  const Ptr<Mesh> mesh = call->object()->component<MeshRenderer>()->sharedMesh();
  // The update comes first so that pending additions and removals reach the mesh. Each impostor is
  // a quad, so every fourth corner is read, and the entries at 10000 are dropped, all copies at
  // once. A multiset is used so that one drawn twice would be noticed.
  const auto standing = [&] {
    call->UpdateByTime(0);
    std::multiset<int> places;
    for (int corner = 0; corner < mesh->vertexCount(); corner += 4) places.insert(int(mesh->uv(2)[corner].x));
    places.erase(10000);
    return places;
  };
  EXPECT_EQ(standing().size(), 40u);
  // The turn of -90 given to Init arrives as a share of the full circle: 270 / 360 = 0.75.
  EXPECT_EQ(mesh->uv(1)[0].x, 0.75f);
  // It comes back in the other's slot.
  call->RemoveImpostor(crowd[0]);
  call->RemoveImpostor(crowd[1]);
  call->AddImpostor(crowd[0]);
  EXPECT_EQ(standing().count(0), 1u);
  EXPECT_EQ(standing().count(1), 0u);
  // Taking out these 36 leaves 0, 38 and 39, and with 5 added again there are four. At four
  // corners each the mesh must have shrunk to 16, from at least 160 for the full crowd.
  for (int i = 2; i < 38; ++i) call->RemoveImpostor(crowd[i]);
  call->AddImpostor(crowd[5]);
  EXPECT_EQ(standing(), (std::multiset{0, 5, 38, 39}));
  EXPECT_EQ(mesh->vertexCount(), 16);

  // The draw call above was set up by hand and not through ImpostorSys, so an impostor given to
  // the system stays disabled.
  ImpostorSys::Instance()->AddImpostor(crowd[6]);
  EXPECT_FALSE(crowd[6]->m_enable);
}

TEST_F(Quality, ScriptsSetMaterialsLightsAndParticles) {
  enter();
  // The first SetMaterialParam meets a renderer without a material and must not raise an error.
  // Once a material is set, the value has to arrive. The last assertion shows that the chosen
  // quality level and the device's own rating are kept apart, 2 against 0.
  script(R"(
    local wrap, objects = classes.WrapSys, classes.SceneObject
    local thing, lights = objects.create("thing"), objects.create("lights")
    local renderer = thing:addComponent("MeshRenderer")
    wrap.SetMaterialParam(thing.transform, "_Gloss", 3)
    renderer.material = objects.find("land"):component("MeshRenderer").material
    wrap.SetMaterialParam(thing.transform, "_Gloss", 2)
    assert(renderer.material:getFloat("_Gloss") == 2)
    assert(wrap.GetSceneRT(thing.transform) == nil)

    objects.create("shaderLight", lights.transform):addComponent("Light")
    assert(not pcall(wrap.SetModelLight, thing.transform, lights.transform))

    local particles = thing:addComponent("ParticleSystem")
    wrap.StopParticleSystem(thing.transform)
    assert(not particles.isPlaying)
    wrap.PlayParticleSystem(thing.transform)
    assert(particles.isPlaying and not pcall(wrap.PlayParticleSystem, nil))
    assert(wrap.GetQualityData() == 2 and wrap.GetDeviceQuality() == 0)
  )");
  // SetModelLight raised an error in the script, yet by then it had put the controller on the
  // object and given it the light found under "lights".
  EXPECT_EQ(SceneObject::find("thing")->component<CharacterLightController>()->m_mainLight->object()->name(),
            "shaderLight");
}

}  // namespace

}  // namespace brelm
