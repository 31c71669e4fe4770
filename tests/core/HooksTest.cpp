/*
 * Tests the callbacks through which other parts of the program answer questions, and the answers
 * given while none is set. It also checks the limits and fallbacks for device memory and pixel
 * formats, and how screen points become rays.
 */
#include <gtest/gtest.h>

#include "core/events/DllBridge.h"
#include "core/tools/BrUtil.h"
#include "core/tools/M2Util.h"
#include "engine/device/DeviceFacts.h"
#include "engine/render/Camera.h"
#include "engine/render/GraphicsDevice.h"
#include "engine/render/surfaces/Shader.h"
#include "engine/scene/SceneObject.h"
#include "engine/testing/TestStage.h"

using namespace brelm;

namespace {

struct HooksTest : testing::Test {
  TestStage stage;
};

TEST_F(HooksTest, HaveAnAnswerOfTheirOwnUntilSomebodyGivesOne) {
  const auto plain = make<Shader>("Game/Plain"), rich = make<Shader>("Game/Rich");
  // Only plain is added to the known shaders, so rich can be found later through the callback
  // alone, which then goes before the normal search.
  Shader::add(plain);
  EXPECT_EQ(M2Util::FindShader("Game/Plain"), plain);
  EXPECT_EQ(BrUtil::FindShader("Game/Plain"), plain);
  EXPECT_FALSE(M2Util::IsInLoginState() || M2Util::IsMemoryNotEnough() || M2Util::IsHeroInCombineSkill());
  EXPECT_EQ(M2Util::GetFollowCamera(), nullptr);
  // A null entry adds nothing to the text.
  EXPECT_EQ(BrUtil::LinkString({box("a"), nullptr, box(1)}), "a1");
  EXPECT_THROW(M2Util::GetJsonStrByFileName("x.json"), IoError);

  M2Util::Shared().m_getShaderCb = [=](const std::string&) { return rich; };
  M2Util::Shared().m_isInLoginStateCb = [] { return true; };
  EXPECT_EQ(M2Util::FindShader("Game/Plain"), rich);
  EXPECT_TRUE(M2Util::IsInLoginState());
}

TEST_F(HooksTest, AnEmptyTimelineHookReplacesNothing) {
  int skips = 0;
  DllBridge::InjectionSkipCallback([&](bool) { ++skips; });
  // Passing null keeps the callback set before, so the call below still raises skips to 1.
  DllBridge::InjectionSkipCallback(nullptr);
  DllBridge::SkipPlayableCallback()(true);
  EXPECT_EQ(skips, 1);
  EXPECT_FALSE(DllBridge::TextPlayableCallback());
}

TEST_F(HooksTest, DeviceQuestions) {
  DeviceFacts& device = DeviceFacts::current();
  // 2500 lies on the edge: with false a device is low on memory below it, so 2499 counts and 2500
  // does not. With true 2500 still counts as low.
  device.systemMemory = 2500;
  device.platform = Platform::WindowsEditor;
  EXPECT_TRUE(M2Util::IsLowMemoryDevice(true) && !M2Util::IsLowMemoryDevice(false));
  device.systemMemory = 2499;
  EXPECT_TRUE(M2Util::IsLowMemoryDevice(false));

  EXPECT_EQ(M2Util::GetLutFormat(), PixelFormat::R11G11B10Float);
  M2Util::Shared().SUseFP16Hdr = true;
  EXPECT_EQ(M2Util::GetLutFormat(), PixelFormat::RgbaHalf);
  // The flag asks for RgbaHalf, but without support for it the choice falls back to Rgba32.
  GraphicsDevice::current().setSupported(PixelFormat::RgbaHalf, false);
  EXPECT_EQ(M2Util::GetLutFormat(), PixelFormat::Rgba32);
}

TEST_F(HooksTest, ScreenPointsCountFromTheWholeScreen) {
  const auto camera = SceneObject::create("camera")->addComponent<Camera>();
  DeviceFacts::current().screenWidth = 1920;
  DeviceFacts::current().screenHeight = 1080;
  // (960, 540) is the middle of 1920 by 1080, so an unturned camera looks straight ahead.
  EXPECT_EQ(BrUtil::ScreenPointToRay(camera, {960, 540, 0}).direction, Vector3::forward);
}

}  // namespace
