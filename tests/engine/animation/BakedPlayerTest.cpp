/*
 * Checks a player that leaves the bones of its model alone and moves just the joints that are
 * asked for. A play or fade is in force at once, where the Animator waits for its next evaluation,
 * while the time in the clip moves with the frames. Shader values are gathered on the player and
 * reach the renderer when it is told to pass them on.
 */
#include "engine/animation/BakedPlayer.h"

#include <gtest/gtest.h>

#include "engine/animation/AnimationStage.h"
#include "engine/render/shapes/MeshRenderer.h"
#include "engine/render/surfaces/ShaderValues.h"

namespace engine {
namespace {

class BakedPlayerTest : public testing::Test {
 protected:
  BakedPlayerTest() {
    model = SceneObject::create("soldier");
    hand = SceneObject::create("hand", model->transform())->transform();
    player = model->addComponent<BakedPlayer>();
    player->clips = {
        stage.file("run.clip", "length: 2\nloop: true\nbones: {hand: {pos: {0: [0, 0, 0], 2: [2, 0, 0]}}}\n"),
        stage.file("die.clip", "length: 4\n")};
  }

  AnimationStage stage;
  Ptr<SceneObject> model;
  Ptr<Transform> hand;
  Ptr<BakedPlayer> player;
};

TEST_F(BakedPlayerTest, PlaysAtOnceByName) {
  player->play("run");
  EXPECT_EQ(player->playingState(), "run");
  EXPECT_EQ(player->wrapMode(), BakedPlayer::WrapMode::Loop);
  player->speed = 2;
  stage.frame(1.5);
  // 1.5 seconds * 2 / 2 seconds: in a loop the count runs on beyond 1.
  EXPECT_FLOAT_EQ(player->normalizedTime(), 1.5f);
  EXPECT_FLOAT_EQ(player->length(), 2) << "whatever the speed";

  player->play("dance");
  player->crossFade("die", 0.3f, 0, 0.5f);
  EXPECT_EQ(player->playingState(), "die");
  player->isVisible = false;
  stage.frame(1);
  // It began at 0.5, and one second at speed 2 is half of 4 seconds. Being out of sight does not
  // stop the time by itself.
  EXPECT_FLOAT_EQ(player->normalizedTime(), 1);
  player->cullingMode = CullingMode::CullCompletely;
  stage.frame(1);
  EXPECT_FLOAT_EQ(player->normalizedTime(), 1);
}

TEST_F(BakedPlayerTest, AJointMovesOnlyWhileItIsInUse) {
  player->play("run");
  stage.frame(0.5);
  EXPECT_EQ(hand->localPosition(), Vector3::zero);
  player->useJoint("hand", true);
  stage.frame(0.5);
  EXPECT_EQ(hand->localPosition(), Vector3(1, 0, 0));
  player->useJoint("hand", false);
  stage.frame(0.5);
  // At 1.5 seconds the clip has the hand at 1.5, but a joint out of use stays where it was left.
  EXPECT_EQ(hand->localPosition(), Vector3(1, 0, 0));
}

TEST_F(BakedPlayerTest, AJointMayBeAskedForBeforeTheClipsCome) {
  // The wish for the joint has to be kept by its name until there are clips that know it.
  const auto clips = std::exchange(player->clips, {});
  player->useJoint("hand", true);
  player->clips = clips;
  player->play("run");
  stage.frame(0.5);
  EXPECT_EQ(hand->localPosition(), Vector3(0.5f, 0, 0));
}

TEST_F(BakedPlayerTest, ItsValuesReachTheRendererWhenTheyAreSaidToHaveChanged) {
  const auto renderer = SceneObject::create("BakedMeshRenderer", model->transform())->addComponent<MeshRenderer>();
  player->propertyBlock()->setFloat("_ghost", 2);
  EXPECT_FALSE(renderer->propertyBlock());
  player->materialChanged();
  EXPECT_EQ(renderer->propertyBlock()->getFloat("_ghost"), 2);
}

}  // namespace
}  // namespace engine
