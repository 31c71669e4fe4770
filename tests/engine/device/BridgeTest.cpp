#include <gtest/gtest.h>

#include "engine/base/Error.h"
#include "engine/device/CodePatches.h"
#include "engine/device/ScriptedPlatform.h"
#include "engine/testing/TestStage.h"

using namespace engine;

namespace {

TEST(NativeBridge, ReachesClassesObjectsAndFieldsByName) {
  const TestStage stage;
  EXPECT_THROW(NativeBridge::classOf("com.some.Main"), KeyMissing);

  const auto platform = make<ScriptedPlatform>();
  NativeBridge::setPlatform(platform);
  platform->answer("com.some.Player.currentActivity", platform->objectOf("com.some.Activity"));
  platform->answer("com.some.Main.GetNetWorkType", "Wifi");
  platform->answer("com.some.Main.Login", {});
  platform->answer("com.some.View.LoadURL", {});
  platform->answerBy("com.some.Memory.free", [](std::span<const Value> given) { return given[0].integer() * 2; });

  const auto main = NativeBridge::classOf("com.some.Main");
  EXPECT_EQ(main->call("GetNetWorkType").text(), "Wifi");
  main->call("Login", "guest", 5, int64_t{1} << 40, true,
             NativeBridge::classOf("com.some.Player")->field("currentActivity"));
  NativeBridge::create("com.some.View", 1)->call("LoadURL", "about:blank");
  EXPECT_EQ(NativeBridge::classOf("com.some.Memory")->call("free", 21).integer(), 42);
  EXPECT_EQ(
      platform->calls(),
      (List<std::string>{"com.some.Main.GetNetWorkType()", "com.some.Main.Login(guest, 5, 1099511627776, True, object)",
                         "new com.some.View(1)", "com.some.View.LoadURL(about:blank)", "com.some.Memory.free(21)"}));

  EXPECT_THROW(main->call("Missing"), KeyMissing);
  EXPECT_THROW(NativeBridge::classOf("com.some.Mai"), KeyMissing);
  EXPECT_THROW(NativeBridge::create("com.other.View"), KeyMissing);
}

TEST(CodePatches, NeedAHandlerToTakeEffect) {
  const TestStage stage;
  EXPECT_FALSE(CodePatches::apply("patch"));
  CodePatches::setHandler([](const std::string& bytes) { return bytes == "patch"; });
  EXPECT_TRUE(CodePatches::apply("patch"));
}

}  // namespace
