/*
 * Drives weather, fog, water, lights and moving props in a running client and checks that the view
 * components react to them. The tests enter a map, place objects and components in it, let time
 * pass and then read object states, material values, shader globals or the draw log. Many checks
 * come in pairs: an effect must appear while its component is active and be gone once that is
 * disabled or destroyed. Where the reading follows at once, without a frame between, the change
 * must happen within the call itself.
 */
#include "client/MapStage.h"
#include "core/events/EventSys.h"
#include "engine/animation/AnimationStage.h"
#include "engine/animation/Animator.h"
#include "engine/animation/AnimatorController.h"
#include "engine/animation/ClipAnimation.h"
#include "engine/device/DeviceFacts.h"
#include "engine/device/Preferences.h"
#include "engine/effects/DayNightCycle.h"
#include "engine/effects/ParticleSystem.h"
#include "engine/physics/BoxCollider.h"
#include "engine/render/DrawLog.h"
#include "engine/render/lights/Light.h"
#include "engine/render/shapes/MeshRenderer.h"
#include "engine/scene/Transform.h"
#include "engine/ui/touch/UiCamera.h"
#include "view/lighting/AtmosphericScattering.h"
#include "view/lighting/CWeatherSys.h"
#include "view/lighting/DenseFog.h"
#include "view/lighting/EnviorenmentSettings.h"
#include "view/lighting/SceneAmbientColorController.h"
#include "view/lighting/SceneShaderController.h"
#include "view/lighting/WaterTrigger.h"
#include "view/lighting/props/LightProps.h"
#include "view/lighting/props/SceneProps.h"
#include "view/post/GammaToLinear.h"
#include "view/post/PostEffectsBehaviour.h"
#include "view/quality/QualitySys.h"
#include "view/terrain/ImpostorDrawCall.h"
#include "view/terrain/ImpostorSys.h"
#include "view/water/WaterRenderer.h"

namespace brelm {
namespace {

using testing::HasSubstr;

/// What the sample's scenes do not have, put into them while the client runs.
struct SceneDressing : testing::Test, MapStage {
  // Makes a new object on each call, so several may share the default name. Pass a name where the
  // code under test looks the object up by it.
  template <class T>
  static Ptr<T> place(const char* name = "thing", const Ptr<Transform>& parent = nullptr) {
    return SceneObject::create(name, parent)->addComponent<T>();
  }
  // Lists each shader once, in the order of its first draw, since add succeeds only for a new
  // name. Entries without a shader are skipped.
  static std::string shadersDrawn() {
    OrderedSet<std::string> names;
    std::string text;
    for (const DrawEntry& entry : DrawLog::entries()) {
      if (entry.shader && names.add(entry.shader->name())) text += entry.shader->name() + "; ";
    }
    return text;
  }
};

TEST_F(SceneDressing, TheCityRainsAndOffersALowerQualityOnce) {
  enter(kCity);
  const auto weather = CWeatherSys::Instance();
  const auto drops = place<ParticleSystem>("drops", SceneObject::create("zhucheng_rain")->transform());
  const auto fires = SceneObject::create("fire_light"), effects = SceneObject::create("Fx");
  // Switched off beforehand, so that only the rain can be what makes it active.
  drops->object()->setActive(false);
  for (const bool rains : {true, false}) {
    weather->m_lastWeathCondition = rains ? WeatherConditions::Rain : WeatherConditions::Normal;
    rains ? weather->StartRain() : weather->StopRain();
    weather->HandleChangeWeatherCondition();
    ASSERT_TRUE(DayNightCycle::current());
    // Rain builds up and fades over time, so one-second frames run until the intensity is exactly
    // 1 or 0. The limit of 200 keeps a rain that never gets there from hanging the test.
    for (int i = 0; i < 200 && DayNightCycle::current()->rainIntensity() != (rains ? 1 : 0); ++i) stage.frame(1);
    // Called directly, so that the objects match the intensity just reached.
    weather->UpdateRain();
    EXPECT_EQ(drops->object()->isActive(), rains);
    EXPECT_EQ(fires->isActive(), !rains);
    EXPECT_EQ(drops->emissionRate, 20000);
  }

  const auto isAsking = [] { return script("return UIManager:IsUIOpen('Popupswindow')") == Value(true); };
  EventSys::AddEventNow(EEventType::LowFPSWarning);
  run(0.5);
  ASSERT_TRUE(isAsking());
  // Answers with the callback of the right-hand button, the one that accepts the lower quality.
  script("local popup = UIManager.ScriptOf('Popupswindow') popup:Answer(popup.question.rightCB)");
  EXPECT_TRUE(QualitySys::isMediumQuality());
  // The lower level holds for now but is not stored: the preference still reads 2, be it from the
  // key or from the default.
  EXPECT_EQ(Preferences::integer("SceneQuality", 2), 2);
  // The second warning must not open the question again.
  EventSys::AddEventNow(EEventType::LowFPSWarning);
  run(0.5);
  EXPECT_FALSE(isAsking());

  // The scene's effects come back though they cannot be found while they are off.
  for (const QualityLevel level : {QualityLevel::Medium, QualityLevel::High}) {
    QualitySys::SetAllQualityLevels(level, false);
    // Entering is handled by a direct call, which applies the new level without a change of map.
    weather->HandleEnterMainCity();
    frame();
    EXPECT_EQ(effects->isActive(), level == QualityLevel::High);
  }
}

TEST_F(SceneDressing, FogDepthPicturesImpostorsAndGammaAreDrawn) {
  // The monster row refers to impostor 7, the number asked for in FindDrawCall below, and both
  // rows are added before the map is entered.
  addRows("ResImpostorList", "- {ID: 7, AnimaTexture: dissolve.png, FrameRow: 4, Width: 2, Height: 3}");
  addRows(
      "ResMonsterBattleList",
      R"(- {ID: 201, ImpostorID: 7, nearSkillOrder: "1", farSkillOrder: "1", isIgnoreHeigh: 1, attackInterval: 2500, initialAttackDistance: 2000, minAttackDistance: 0, maxAttackDistance: 2000, AvoidRadius: 500, HitShake: 1})");
  enter();
  const int texturesOut = RenderTexture::temporariesOut();
  // The mask hangs below the eye, where the fog finds it and gives it a target half as wide as the
  // screen.
  const auto eye = place<Camera>("eye"), mask = place<Camera>("mask", eye->transform());
  eye->object()->addComponent<DenseFog>();
  const auto air = place<AtmosphericScattering>();
  const auto driver = PostEffectsBehaviour::GetActivePostEffects();
  driver->profile->godRays->isEnabled = driver->profile->directionalOcclusion->isEnabled = true;
  driver->profile->depthNormals->isEnabled = driver->profile->customDepth->isEnabled = true;
  SceneActor* soldier = spawn(kSoldier, {0, 0, 3});
  // Near the hero the soldier is drawn as himself, so there is no draw call for his impostor yet.
  EXPECT_FALSE(ImpostorSys::Instance()->FindDrawCall(7, false));
  // The view radius is kept squared, hence the root; two units beyond it the soldier has to turn
  // into an impostor.
  soldier->SetPosition(hero()->GetPosition() +
                       Vector3(0, 0, std::sqrt(GameActorMgr::Instance()->SectorViewRadius()) + 2));
  run(1);
  EXPECT_EQ(mask->target->width(), DeviceFacts::current().screenWidth / 2);
  EXPECT_THAT(shadersDrawn(), testing::AllOf(HasSubstr("trvn/DenseFog"), HasSubstr("Impostor Alpha Blended")));
  EXPECT_THAT(DrawLog::text(), HasSubstr("_CustomDepthCameraGO"));
  EXPECT_TRUE(Shader::globals().getTexture("_CustomDepthNormalTexture"));
  EXPECT_TRUE(Shader::isKeywordEnabled("ATMOSPHERICS_FOG"));
  // Destroyed at once and not at the end of the frame, as the keyword is checked on the very next
  // line.
  destroyNow(air);
  EXPECT_FALSE(Shader::isKeywordEnabled("ATMOSPHERICS_FOG"));
  driver->setEnabled(false);
  frame();
  EXPECT_FALSE(SceneObject::find("_CustomDepthCameraGO"));
  // Fewer is allowed too, because the driver may already have held textures when the count was
  // taken.
  EXPECT_LE(RenderTexture::temporariesOut(), texturesOut);

  UiCamera::main()->drawIntoTexture();
  const auto early = place<Camera>()->object()->addComponent<GammaToLinearCreateUI>();
  run(0.1);
  EXPECT_THAT(shadersDrawn(), HasSubstr("trvn/GammaToLinear"));
  // Both components draw with the same shader, so the first must be gone before the second can be
  // judged by the log.
  destroyNow(early);
  const auto late = place<Camera>()->object()->addComponent<GammaToLinear>();
  run(0.1);
  EXPECT_THAT(shadersDrawn(), HasSubstr("trvn/GammaToLinear"));
  late->setEnabled(false);
  EXPECT_FALSE(UiCamera::main()->texture());
}

TEST_F(SceneDressing, ZonesNoticeTheHeroAndPropsFeedTheirMaterials) {
  enter(kDungeon);
  const auto pond = place<BoxCollider>();
  pond->isTrigger = true;
  pond->transform()->setLocalScale({4, 4, 4});
  const auto surface = place<MeshRenderer>();
  surface->setSharedMaterial(make<Material>());
  const auto water = surface->object()->addComponent<WaterRenderer>();
  // Starts disabled, so that only the trigger can be what enables it.
  water->setEnabled(false);
  pond->object()->addComponent<WaterTrigger>()->Init(water);
  const auto ambient = pond->object()->addComponent<SceneAmbientColorController>();
  // The high speed lets the colour arrive within the 0.2 seconds below, where it is compared
  // exactly.
  ambient->m_TargetColor = Color::red, ambient->m_ColorChangeSpeed = 100;
  for (const bool isInside : {true, false}) {
    // The zone moves and the hero stays: an offset of 1 keeps him inside the box scaled to 4, and
    // 100 puts him far outside.
    pond->transform()->setPosition(hero()->GetPosition() + Vector3(0, isInside ? 1 : 100, 0));
    run(0.2);
    EXPECT_EQ(water->enabled(), isInside);
    EXPECT_EQ(SceneShaderController::Instance()->m_AmbientColor == Color::red, isInside);
  }

  const auto sun = place<Light>();
  sun->type = Light::Type::Directional;
  const auto statue = SceneObject::create("statue");
  // Inactive while the parts are added, so that their lights and renderer are already assigned
  // when they start.
  statue->setActive(false);
  const auto renderer = statue->addComponent<MeshRenderer>();
  renderer->setSharedMaterial(make<Material>());
  statue->addComponent<SceneSecLightController>()->m_secLight = sun;
  statue->addComponent<LoginLighting>()->light2 = sun;
  statue->addComponent<WaterReflectLight>()->m_MeshRenderer = renderer;
  statue->addComponent<ScenePlayAnim>();
  statue->addComponent<SceneGrabController>();
  statue->setActive(true);
  const auto mill = place<Rotator>();
  run(0.2);
  EXPECT_TRUE(renderer->material()->isKeywordEnabled("_RECVSECLIGHT_ON"));
  // The sun is not turned and shines along z, while the material gets the direction back towards
  // it, hence -1.
  EXPECT_EQ(renderer->material()->getVector("_LoginSceneLightDir2").z, -1);
  EXPECT_NEAR(renderer->material()->getVector("_LightVector").y, 0.643f, 0.001f);
  EXPECT_NE(Shader::globals().getTexture("_GrabSceneTexture"), Texture::black());
  // One degree for each fixed step, so the angle equals the number of steps in the mill's time.
  EXPECT_NEAR(mill->transform()->eulerAngles().y, mill->time / Clock::fixedStep(), 0.01);
  statue->setActive(false);
  EXPECT_FALSE(renderer->material()->isKeywordEnabled("_RECVSECLIGHT_ON"));
  EXPECT_FALSE(PostEffectsBehaviour::Shared().DoGrabSceneTexture);

  const float fogEnd = Environment::current().fogEnd;
  const auto cave = place<EnviorenmentSettings>();
  // The component's own value takes effect as soon as it is placed, and disabling it must bring
  // back the value read before.
  EXPECT_EQ(Environment::current().fogEnd, 0);
  cave->setEnabled(false);
  EXPECT_EQ(Environment::current().fogEnd, fogEnd);
}

TEST_F(SceneDressing, PropsBeginInMidCycleAndSomeMoveWhileTheGameStandsStill) {
  enter();
  // The clip moves x from 0 to 4 in four seconds, so x is also the number of seconds into the
  // clip.
  const auto slide =
      AnimationStage::file<AnimationClip>("play.clip", "length: 4\nbones: {.: {pos: {0: [0, 0, 0], 4: [4, 0, 0]}}}\n");
  const auto flag = place<ClipAnimation>("flag");
  flag->clips = {slide};
  const auto wheel = place<Animator>("wheel");
  // The controller refers to play.clip by name, so that file has to be made first.
  wheel->setController(AnimationStage::file<AnimatorController>(
      "wheel.controller", "controller: wheel\nstates: {rest: {}, play: {clip: $play.clip}}\n"));
  const auto sparks = place<ParticleSystem>("sparks", wheel->transform());
  script(R"(
    local function add(name, class)
      return classes.WrapSys.BrelmTools_GetOrAddComponent(classes.SceneObject.find(name), class)
    end
    local flag = add('flag', 'ScenePlayAnim')
    flag.isAnimation, flag.startPlayTime = true, 0.25
    add('wheel', 'ScenePlayAnim').startPlayTime = 0.5
    add('wheel', 'IgnoreScaleTime'))");
  run(0.5);
  // The start is a share of the clip: 0.25 * 4 + 0.5 seconds of running = 1.5, and for the wheel
  // 0.5 * 4 + 0.5 = 2.5. The tolerance is one and a half frames of movement.
  EXPECT_NEAR(flag->transform()->position().x, 1.5, 1.5 * kFrame);
  EXPECT_NEAR(wheel->transform()->position().x, 2.5, 1.5 * kFrame);

  // The flag follows the time scale and the wheel ignores it. The sparks below the wheel run at
  // half pace with the scale at 0.5 but at full pace once the game stands still.
  for (const auto& [scale, sparksPace] : {std::pair{0.5f, 0.5f}, {0, 1}}) {
    Clock::setTimeScale(scale);
    // Lets the new scale take hold before the starting values are read. The two rounds take the
    // wheel to about 3.5, still short of the clip's end at 4.
    run(0.1);
    const float flagWas = flag->transform()->position().x, wheelWas = wheel->transform()->position().x;
    const float sparksWere = sparks->time();
    run(0.4);
    EXPECT_NEAR(flag->transform()->position().x - flagWas, 0.4 * scale, 1e-3);
    EXPECT_NEAR(wheel->transform()->position().x - wheelWas, 0.4, 1e-3);
    EXPECT_NEAR(sparks->time() - sparksWere, 0.4 * sparksPace, 1e-3);
  }
}

}  // namespace

}  // namespace brelm
