/*
 * Checks when opened, closed and kept scenes really appear and vanish, and how the layer table is
 * parsed. The fixture registers a source that can build two scenes; a test asks for one, runs a
 * frame on the stage, then looks at the open scenes and at the calls noted meanwhile. Requests
 * take effect in the frame and not at the call, which is why the checks before and after a frame
 * differ.
 */
#include "engine/scene/Scene.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/scene/Layers.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/testing/TestStage.h"

namespace engine {
namespace {

using testing::ElementsAre;
using Mode = SceneSet::Mode;

// Notes its callbacks along with what it could see at that moment: a bare "wake" means that the
// scene was built to its last object and did not yet count as open.
class Witness : public Component {
  void onWake() override {
    const bool isWhole = SceneObject::find("last") != nullptr;
    TestStage::note("wake" + std::string(isWhole ? "" : "-too-early") + (object()->scene()->isOpen() ? "-open" : ""));
  }
  void onStart() override { TestStage::note("start"); }
  void onDestroy() override { TestStage::note("destroy"); }
};

class SceneTest : public testing::Test {
 protected:
  SceneTest() {
    SceneSet::addSource([](const std::string& name) -> SceneSet::Builder {
      if (name != "city" && name != "cave") return nullptr;
      return [](Scene& scene) {
        // Created asleep so that the component added next does not wake before "last" exists.
        const auto first = SceneObject::createAsleep("first");
        first->addComponent<Witness>();
        scene.add(first);
        scene.add(SceneObject::createAsleep("last"));
      };
    });
  }
  static std::vector<std::string> openScenes() {
    std::vector<std::string> names;
    for (const auto& scene : SceneSet::all()) names.push_back(scene->name());
    return names;
  }
  TestStage stage;
};

TEST_F(SceneTest, ANewSceneReplacesEverythingButWhatIsKept) {
  const auto goes = SceneObject::create("goes"), stays = SceneObject::create("stays");
  SceneSet::keep(stays);
  EXPECT_TRUE(SceneSet::open("city"));
  EXPECT_TRUE(goes);
  stage.frame();
  EXPECT_FALSE(goes);
  EXPECT_TRUE(stays);
  EXPECT_THAT(SceneSet::kept(), ElementsAre(stays));
  EXPECT_EQ(stage.takeCalls(), "wake");
  EXPECT_THAT(openScenes(), ElementsAre("city"));
  EXPECT_EQ(SceneSet::active()->name(), "city");
  EXPECT_EQ(SceneObject::create("new")->scene(), SceneSet::find("city"));
}

TEST_F(SceneTest, UnknownScenesGiveNoOperation) {
  EXPECT_FALSE(SceneSet::open("nowhere"));
  EXPECT_EQ(SceneSet::openLater("nowhere"), nullptr);
  EXPECT_EQ(stage.takeErrors().size(), 1u);
}

TEST_F(SceneTest, ASceneOpenedLaterIsThereWhenItsRequestIsDone) {
  const auto request = SceneSet::openLater("cave", Mode::Additive);
  request->addCompleted([](const Ptr<Request>&) { TestStage::note("done"); });
  EXPECT_EQ(SceneSet::find("cave"), nullptr);
  EXPECT_LT(request->progress(), 1);
  stage.frame();
  EXPECT_EQ(stage.takeCalls(), "wake done start");
  // The scene that is there from the start has an empty name; Additive leaves it open, and active
  // until setActive is called.
  EXPECT_THAT(openScenes(), ElementsAre("", "cave"));
  EXPECT_EQ(SceneSet::active()->name(), "");
  SceneSet::setActive(SceneSet::find("cave"));
  EXPECT_EQ(SceneObject::create("new")->scene()->name(), "cave");
}

TEST_F(SceneTest, AClosedSceneGoesAtTheEndOfTheFrame) {
  SceneSet::open("city");
  SceneSet::open("cave", Mode::Additive);
  stage.frame();
  stage.takeCalls();
  const auto city = SceneSet::find("city");
  const auto request = SceneSet::close(city);
  EXPECT_TRUE(city->isOpen());
  stage.frame();
  EXPECT_FALSE(city);
  // The scene dies one frame before its request counts as done.
  EXPECT_FALSE(request->isDone());
  stage.frame();
  EXPECT_TRUE(request->isDone());
  EXPECT_EQ(SceneSet::active()->name(), "cave");
  // The handle to the dead scene still may be passed on: close answers with null, setActive
  // throws.
  EXPECT_EQ(SceneSet::close(city), nullptr);
  EXPECT_THROW(SceneSet::setActive(city), InvalidArgument);
}

TEST_F(SceneTest, PartsOfOtherModulesBelongToAScene) {
  struct Fog : Object {
    int density = 3;
  };
  SceneSet::active()->part<Fog>().density = 5;
  EXPECT_EQ(SceneSet::active()->part<Fog>().density, 5);
  SceneSet::open("city");
  stage.frame();
  // The new scene gets a Fog of its own with the default 3; the 5 belonged to the scene replaced.
  EXPECT_EQ(SceneSet::active()->part<Fog>().density, 3);
}

TEST(LayersTest, TheTableNamesTheLayers) {
  const TestStage stage;
  EXPECT_EQ(Layers::number("Ignore Raycast"), 2);
  // Loading replaces the whole table. Comment lines, empty lines and spaces around a name are
  // dropped, spaces inside it stay.
  Layers::load("# layers\n0 Default\n\n 5  UI \n31 Last layer");
  EXPECT_EQ(Layers::number("UI"), 5);
  EXPECT_EQ(Layers::number("Ignore Raycast"), -1);
  EXPECT_EQ(Layers::name(31), "Last layer");
  // Bit 5 for "UI" is 32 and bit 0 for "Default" is 1, which makes 33; an unknown name adds no
  // bit.
  EXPECT_EQ(Layers::mask({"UI", "Default", "missing"}), 33u);
  EXPECT_THROW(Layers::load("32 Outside"), FormatError);
  EXPECT_THROW(Layers::load("UI"), FormatError);
  // The two failed loads must leave the former table in place.
  EXPECT_EQ(Layers::number("UI"), 5);
}

}  // namespace
}  // namespace engine
