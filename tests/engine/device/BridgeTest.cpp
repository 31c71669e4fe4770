#include <gtest/gtest.h>

#include <thread>

#include "engine/base/Error.h"
#include "engine/device/CodePatches.h"
#include "engine/device/DeviceActions.h"
#include "engine/device/ScriptedPlatform.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/SceneObject.h"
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

class Receiver : public Component {
 public:
  void onResult(const std::string& text) { received += text; }
  std::string received;
};

TEST(NativeBridge, MessagesArriveWithTheNextFrame) {
  TestStage stage;
  registerComponent<Receiver>("Receiver").method("onResult", &Receiver::onResult);
  const auto receiver = SceneObject::create("Root")->addComponent<Receiver>();
  std::thread([] { NativeBridge::sendMessage("Root", "onResult", "true"); }).join();
  EXPECT_EQ(receiver->received, "");
  stage.frame();
  EXPECT_EQ(receiver->received, "true");
}

TEST(DeviceActions, NotesWishesAndAnswersInTheNextFrame) {
  TestStage stage;
  DeviceActions::setPlayer("G:17");
  std::string player;
  DeviceActions::vibrate(DeviceActions::Impact::Medium, 120);
  DeviceActions::signInPlayer([&](const std::string& id) { player = id; });
  EXPECT_EQ(player, "");
  stage.frame();
  EXPECT_EQ(player, "G:17");
  EXPECT_EQ(DeviceActions::wishes(), (List<std::string>{"vibrate 5 120", "sign in"}));
}

TEST(CodePatches, NeedAHandlerToTakeEffect) {
  const TestStage stage;
  EXPECT_FALSE(CodePatches::apply("patch"));
  CodePatches::setHandler([](const std::string& bytes) { return bytes == "patch"; });
  EXPECT_TRUE(CodePatches::apply("patch"));
}

}  // namespace
