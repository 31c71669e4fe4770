/*
 * Builds a small scene from the sample game's models and checks that showing it logs no error.
 * Eight figures appear in three rows, each with its weapon at a hand node, an animator controller
 * chosen by fighting style and one named state held still. A chest and five effects stand in
 * front, and a camera and a light are added before two frames run. The scene is built in full
 * whether or not a picture is asked for.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "client/ClientStage.h"
#include "engine/animation/Animator.h"
#include "engine/animation/AnimatorController.h"
#include "engine/picture/FramePicture.h"
#include "engine/render/Camera.h"
#include "engine/render/lights/Light.h"
#include "engine/scene/Transform.h"
#include "resources/ResourceMgr.h"

using namespace brelm;

namespace {

Ptr<Transform> nodeBelow(const Ptr<SceneObject>& model, const std::string& name) {
  // Looks through inactive nodes as well and takes the first of that name. The null for an unknown
  // name equals the default parent of sampleObject, so it means no parent at all.
  for (const Ptr<Transform>& node : model->componentsInChildren<Transform>(true)) {
    if (node->object()->name() == name) return node;
  }
  return nullptr;
}

Ptr<SceneObject> sampleObject(RessType type, const std::string& name, const Ptr<Transform>& parent = nullptr) {
  return ResourceMgr::GetInstantiateAsset(type, name, RessStorgeType::RST_Never, parent);
}

// With MODELS_PICTURE set it leaves a picture of them all in that file.
TEST(SampleModels, EveryFigureHoldsItsWeaponAndPlaysWhatItIsAskedWithoutAnError) {
  ClientStage client;
  struct Figure {
    const char *model, *weapon, *style;
  };
  constexpr Figure kFigures[] = {
      {"hero_spear", "spear", "spear"}, {"hero_sword", "sword", "sword"}, {"hero_halberd", "halberd", "halberd"},
      {"soldier", "sabre", "sword"},    {"archer", "bow", "bow"},         {"boss", "axe", "halberd"},
      {"elder", "staff", "sword"},      {"follower", "spear", "spear"}};
  // One state for each figure, by the same index as in kFigures: rows[1][5] makes the boss play
  // "skill1". A new figure therefore needs a new entry in all three rows.
  const std::vector<std::vector<const char*>> rows = {
      {"idle", "idle", "idle", "idle", "idle", "idle", "stand", "walk"},
      {"attack1", "attack1", "attack1", "attack2", "attack1", "skill1", "victory", "run"},
      {"skill2", "roll", "gedang_loop", "hit_F", "floating_up_B", "vertigo", "hitground_L", "horse_run"}};
  for (size_t row = 0; row < rows.size(); ++row) {
    for (size_t i = 0; i < std::size(kFigures); ++i) {
      const Figure& figure = kFigures[i];
      const Ptr<SceneObject> model = sampleObject(RessType::RT_MonsterPrefab, figure.model);
      // The bow is held in the left hand, everything else in the right. std::string makes the
      // comparison one of text; two plain char pointers would compare addresses.
      sampleObject(RessType::RT_Weanpon, figure.weapon,
                   nodeBelow(model, figure.weapon == std::string("bow") ? "weaponNodeLeft" : "weaponNodeRight"));
      const Ptr<Animator> animator = model->component<Animator>();
      // The model takes over the controller of a separate object named after the style, so the
      // soldier with the sabre uses "monster_animator_sword".
      animator->setController(
          sampleObject(RessType::RT_MonsterAnimController, concat("monster_animator_", figure.style))
              ->component<Animator>()
              ->controller());
      ASSERT_TRUE(animator->hasState(rows[row][i])) << rows[row][i];
      animator->play(rows[row][i], 0, 0.4f);
      // Speed 0 freezes the figure at the point where play put it, so the frames below do not move
      // it on.
      animator->speed = 0;

      Ptr<SceneObject> top = model;
      if (rows[row][i] == std::string("horse_run")) {
        // The horse becomes the top object, so placing it below also moves the rider, who hangs on
        // its mount node.
        top = sampleObject(RessType::RT_Mount, "horse");
        top->component<Animator>()->play("run");
        model->transform()->setParent(nodeBelow(top, "P_mount01"), false);
      }
      // Columns run from x = -8 to 7.4 in steps of 2.2, and the rows lie at z = 0, 4.5 and 9.
      top->transform()->setPosition({2.2f * static_cast<float>(i) - 8, 0, 4.5f * static_cast<float>(row)});
      top->transform()->setEulerAngles({0, 125, 0});
    }
  }
  float x = -9;
  sampleObject(RessType::RT_MonsterPrefab, "chest")->transform()->setPosition({x, 0, -3});
  for (const char* effect : {"fx_spark", "fx_arrow", "fx_ball", "fx_slash", "fx_ring"})
    sampleObject(RessType::RT_SkillItem, effect)->transform()->setPosition({x += 3, 0.3f, -3.5f});

  const Ptr<Camera> camera = SceneObject::create("camera")->addComponent<Camera>();
  camera->transform()->setPosition({0, 22, -26});
  camera->transform()->lookAt({0, 1, 3});
  camera->fieldOfView = 19;
  SceneObject::create("sun")->addComponent<Light>()->transform()->setEulerAngles({50, -30, 0});
  const char* picture = std::getenv("MODELS_PICTURE");
  // The picture has to be prepared before the frames are drawn and saved after them.
  if (picture) FramePicture::prepare();
  client.stage.frames(2);
  if (picture) FramePicture::save(picture);
  EXPECT_THAT(TestStage::takeErrors(), testing::IsEmpty());
}

}  // namespace
