/*
 * Checks that materials which are changed for a while get back what they had: actors and weapons
 * that fade, buildings that dissolve, and a hero who is lit apart from the scene. The tests let
 * time pass on the stage and read shader names, keywords and values from the materials, held by
 * pointer so that they can be read even when the actor is gone. Dissolves report their end through
 * notes on TestStage, which are taken out step by step, so the order of those reads matters.
 */
#include "actors/presentation/ActorWeaponControllerComponent.h"
#include "actors/presentation/model/ActorTransformCacher.h"
#include "battle/display/SceneActorShowCtrlSys.h"
#include "client/MapStage.h"
#include "engine/render/shapes/Mesh.h"
#include "engine/render/shapes/MeshRenderer.h"
#include "engine/render/shapes/SkinnedRenderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/Texture.h"
#include "view/lighting/SceneShaderController.h"
#include "view/materials/BuildingDissolveMono.h"
#include "view/materials/MaterialEffectController.h"
#include "view/materials/PlayerKalVorenLight.h"
#include "view/materials/ShaderControllerDLL.h"
#include "view/materials/WeaponFadeCtrlModule.h"

namespace brelm {
namespace {

struct Fades : testing::Test, MapStage {
  static bool isTransparent(const Ptr<Material>& material) { return material->shader()->name().ends_with("Alpha"); }

  /// A cube from the height 1 to 3.
  static Ptr<MeshRenderer> block() {
    const auto renderer = SceneObject::create("block")->addComponent<MeshRenderer>();
    renderer->setSharedMesh(Mesh::shape(Mesh::Shape::Cube));
    renderer->setSharedMaterial(make<Material>());
    renderer->transform()->setPosition({0, 2, 0});
    renderer->transform()->setLocalScale({1, 2, 1});
    return renderer;
  }
};

TEST_F(Fades, ModelsAndWeaponsGetTheirOwnShadersBack) {
  enter();
  SceneActor* soldier = spawn(kSoldier, {0, 0, 3});
  const Ptr<Material> body = soldier->gameObject()->componentInChildren<SkinnedRenderer>()->material();
  run(2);
  SceneActorShowCtrlSys::Instance()->StartActorFade(soldier, true, 2);
  run(1);
  EXPECT_TRUE(isTransparent(body));
  // One of the two seconds has passed, so the value stands at one half. The fade ends 0.1 seconds
  // before the next check, which has to find the opaque shader again.
  EXPECT_NEAR(body->getFloat("_AlphaValue"), 0.5, 0.05);
  run(1.1);
  EXPECT_FALSE(isTransparent(body));
  SceneActorShowCtrlSys::Instance()->SetActorTransparent(soldier, 0.3f);
  EXPECT_TRUE(isTransparent(body));
  GameActorMgrHelper::Instance()->Destroy(soldier->m_SerialID, true);
  run(0.1);
  EXPECT_FALSE(isTransparent(body));

  const auto weapons = make<WeaponFadeCtrlModule>();
  weapons->Init();
  const Ptr<Material> blade = hero()->weaponControllerComponent->GetShaderControllers()[0]->CacheMaterials()[0];
  weapons->FadeWeapon(hero(), /*fadeIn=*/false, 2);
  // The module was made by the test itself, so its Update is called here by hand. One second of a
  // fade-out of two leaves one half.
  run(1), weapons->Update();
  EXPECT_NEAR(blade->getFloat("_AlphaValue"), 0.5, 0.05);
  weapons->FadeWeapon(hero(), /*fadeIn=*/true, 1);
  EXPECT_EQ(blade->getFloat("_AlphaValue"), 0) << "a fade-in during a fade-out finds the weapon";
  weapons->StopFadeWeapon(hero());
  EXPECT_FALSE(isTransparent(blade));
  weapons->Release();
}

TEST_F(Fades, EveryDissolveOfABuildingCallsBack) {
  enter();
  const auto building = block();
  const auto dissolve = building->object()->addComponent<BuildingDissolveMono>();
  const auto start = [&](const char* name, bool isReverse) {
    dissolve->HeightDissolve(1, Color::red, isReverse, [name] { TestStage::note(name); }, 1.5f, 32);
  };
  start("up", false);
  run(0.2);
  // The second dissolve breaks off the first after 0.2 of its 1 second. The first still has to
  // call back, and at once, since whoever started it may be waiting for that.
  start("down", true);
  EXPECT_EQ(TestStage::takeCalls(), "up");
  run(0.5);
  // Halfway through its second the edge is in the middle of a block that reaches from 1 to 3, thus
  // at 2.
  EXPECT_NEAR(building->material()->getFloat("_dissolveHeight"), 2, 0.1);

  // Another that ends meanwhile leaves the noise texture alone.
  const auto statue = block();
  const auto once = statue->object()->addComponent<MaterialEffectController>();
  once->HeightDissolve(1, Color::red, 1, 1);
  // While the red one runs, a second request is passed over, so the colour stays red.
  once->HeightDissolve(1, Color::blue, 1, 1);
  frame();
  EXPECT_EQ(statue->material()->getColor("_dissolveColor"), Color::red);
  EXPECT_GT(statue->material()->getFloat("_dissolveHeight"), 1);
  destroyNow(once);
  EXPECT_TRUE(statue->material()->keywords().empty());
  EXPECT_TRUE(building->material()->getTexture("_DissolveTexture"));

  run(0.6);
  EXPECT_EQ(TestStage::takeCalls(), "down");
  EXPECT_TRUE(building->material()->keywords().empty());
  // A block without height leaves the edge no way to go, so the callback has to come within the
  // call and the component switches itself off.
  building->transform()->setLocalScale({1, 0, 1});
  start("flat", false);
  EXPECT_EQ(TestStage::takeCalls(), "flat");
  EXPECT_FALSE(dissolve->enabled());
}

TEST_F(Fades, TheHeroHasLightsOfHisOwnOnlyInTheDark) {
  enter(kDungeon);
  const auto lights = hero()->gameObject()->addComponent<PlayerKalVorenLight>();
  lights->MainLightDir = {0, 0, 1, 7};
  const auto body = ActorTransformCacher::Of(hero()->gameObject())->MeshRenderer->object()->component<Renderer>();
  frame();
  EXPECT_FALSE(body->material()->isSet("_WorldSpaceLightDir"));
  // At the strength the dungeon starts with, nothing was written to the material. At 0.5 the hero
  // gets the forward of the lights' transform as direction, with the 7 from MainLightDir as fourth
  // number.
  SceneShaderController::Instance()->m_LightStrength = 0.5f;
  frame();
  EXPECT_EQ(body->material()->getVector("_WorldSpaceLightDir"), Vector4(lights->transform()->forward(), 7));
}

}  // namespace
}  // namespace brelm
