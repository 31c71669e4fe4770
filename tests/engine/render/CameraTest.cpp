/*
 * Checks how a camera turns world points into pixels and back, how it works with matrices set from
 * outside, how a projection is fitted to the graphics device, and which camera counts as the main
 * one. The tests place cameras on a RenderStage and compare the results with values worked out by
 * hand. Picture points carry the distance ahead as a positive z, while the matrices look along -z.
 */
#include "engine/render/Camera.h"

#include <gtest/gtest.h>

#include "RenderStage.h"
#include "engine/device/DeviceFacts.h"
#include "engine/math/Ray.h"
#include "engine/render/Graphics.h"
#include "engine/render/GraphicsDevice.h"

using namespace engine;

namespace {

void expectNear(const Vector3& a, const Vector3& b, float tolerance = 1e-3f) {
  EXPECT_NEAR(a.x, b.x, tolerance);
  EXPECT_NEAR(a.y, b.y, tolerance);
  EXPECT_NEAR(a.z, b.z, tolerance);
}

TEST(Camera, PointsGoThereAndBack) {
  RenderStage stage;
  DeviceFacts::current().screenWidth = 1000;
  DeviceFacts::current().screenHeight = 500;
  const auto camera = RenderStage::place<Camera>("Main", {1, 2, 3});
  camera->fieldOfView = 90;
  camera->transform()->setEulerAngles({0, 90, 0});
  // 10 ahead the picture is 20 high and 40 wide; right of the camera is -z.
  expectNear(camera->worldToScreen({11, 2, 3}), {500, 250, 10});
  // 10 ahead, 10 up and 20 to the right is the top right corner, as half the picture is 10 high
  // and 20 wide there.
  expectNear(camera->worldToScreen({11, 12, -17}), {1000, 500, 10});
  expectNear(camera->screenToWorld({1000, 500, 10}), {11, 12, -17});
  // At depth 900 the picture is 3600 wide, so a quarter from the left is 900 left of the middle: z
  // = 3 + 900.
  expectNear(camera->screenToWorld({250, 250, 900}), {901, 2, 903}, 0.01f);
  EXPECT_LT(camera->worldToScreen({0, 2, 3}).z, 0) << "behind the camera";

  const Ray ray = camera->screenRay({1000, 250});
  // The goal is 10 ahead and 20 to the right, sqrt(500) from the camera. The ray need not start at
  // the camera itself, so that stretch is taken off.
  expectNear(ray.point(std::sqrt(5.0f) * 10 - (ray.origin - Vector3(1, 2, 3)).length()), {11, 2, -17});
  expectNear(camera->frustumCorners({0, 0, 1, 1}, 10)[2], {20, 10, 10});

  camera->orthographic = true;
  camera->orthographicSize = 5;
  camera->viewport = {0.5f, 0, 0.5f, 1};
  // Half the height is 5 and the viewport is 500 x 500 pixels, so 5 right and 5 up is its top
  // right corner.
  expectNear(camera->worldToScreen({8, 7, -2}), {1000, 500, 7});
  expectNear(camera->screenToWorld({1000, 500, 7}), {8, 7, -2});
}

TEST(Camera, MatricesOfItsOwnCount) {
  RenderStage stage;
  const auto camera = RenderStage::place<Camera>("Main");
  // The mirror image in the ground.
  Matrix4 mirror;
  mirror(1, 1) = -1;
  const Vector3 before = camera->worldToViewport({1, 2, 10});
  // The mirror acts on the world point first, so (1, -2, 10) lands where (1, 2, 10) did.
  camera->setWorldToCamera(camera->worldToCamera() * mirror);
  expectNear(camera->worldToViewport({1, -2, 10}), before);
  camera->resetWorldToCamera();

  // The near plane lies 5 ahead now: points on it have depth -1.
  camera->setProjection(camera->obliqueProjection({0, 0, -1, -5}));
  EXPECT_NEAR(camera->projection().projectedPoint({1, 1, -5}).z, -1, 1e-4f);
  expectNear(camera->worldToViewport({1, 2, 10}), before);
}

TEST(Camera, DevicesHaveTheirOwnRangeOfDepth) {
  RenderStage stage;
  const Matrix4 lens = Matrix4::perspective(60, 1, 1, 10);
  const auto depths = [&] {
    const Matrix4 matrix = Graphics::deviceProjection(lens, false);
    return Vector2(matrix.projectedPoint({0, 0, -1}).z, matrix.projectedPoint({0, 0, -10}).z);
  };
  EXPECT_EQ(depths(), Vector2(-1, 1));
  GraphicsDevice::current().type = GraphicsDevice::Type::Metal;
  EXPECT_EQ(depths(), Vector2(0, 1));
  GraphicsDevice::current().hasReversedDepth = true;
  EXPECT_EQ(depths(), Vector2(1, 0));
  EXPECT_EQ(Graphics::deviceProjection(lens, true)(1, 1), -lens(1, 1)) << "textures begin at the top";
}

TEST(Camera, TheMainOneIsTheFirstEnabledWithTheTag) {
  RenderStage stage;
  RenderStage::place<Camera>("Other");
  EXPECT_EQ(Camera::main(), nullptr);
  const auto first = RenderStage::place<Camera>("A"), second = RenderStage::place<Camera>("B");
  first->object()->setTag("MainCamera");
  second->object()->setTag("MainCamera");
  EXPECT_EQ(Camera::main(), first);
  first->setEnabled(false);
  EXPECT_EQ(Camera::main(), second);
  // The first camera is still disabled, so nothing is left to choose.
  destroy(second->object());
  EXPECT_EQ(Camera::main(), nullptr);
}

}  // namespace
