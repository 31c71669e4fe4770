/*
 * Plays the whole room on a clock that moves only by hand and looks at it three times: after 60,
 * 330 and 480 frames, which at 1/60 s each are the seconds 1, 5.5 and 8. The log listener is there
 * before the room opens, so warnings and errors from loading are gathered too.
 */
#include "engine/room/dwellers/Room.h"

#include <gmock/gmock.h>

#include "engine/base/Log.h"
#include "engine/data/ImageFile.h"
#include "engine/math/Vector3.h"
#include "engine/picture/FramePicture.h"
#include "engine/scene/Clock.h"
#include "engine/scene/Engine.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"

using namespace engine;

namespace {

/// All the facilities of the layer together, as a program runs them.
TEST(Room, SomebodyGoesThroughTheDoorWhileTheRestGoesOnWithoutAnError) {
  Engine::reset();
  std::vector<std::string> errors;
  Log::setQuiet(true);
  Log::addListener([&errors](const Log::Line& line) {
    if (line.kind >= Log::Kind::Warning) errors.push_back(line.text);
  });
  Clock::manual();
  room::open();
  const auto run = [](int frames) {
    for (int i = 0; i < frames; ++i) {
      Clock::advance(1.0 / 60);
      Engine::frame();
    }
  };
  // Looks the hinge up at each call: the room opens only at the end of the first frame, after this
  // lambda is made.
  const auto doorAngle = [] { return SceneObject::find("door/hinge")->transform()->localEulerAngles().y; };

  run(60);
  EXPECT_EQ(doorAngle(), 0);
  EXPECT_EQ(SceneObject::find("rows")->transform()->childCount(), 11) << "the script fills the list";
  run(270);
  EXPECT_NEAR(doorAngle(), 260, 1) << "somebody is near it";
  const int lanterns = SceneObject::find("lanterns")->transform()->childCount();
  EXPECT_THAT(lanterns, testing::AllOf(testing::Ge(3), testing::Le(5))) << "they come and go";
  // Comes before the run, so that there are frames to take the picture from.
  FramePicture::prepare();
  run(150);
  EXPECT_GT(SceneObject::find("walker")->transform()->position().z, 5) << "outside";
  EXPECT_EQ(FramePicture::take().width, 1334);
  EXPECT_THAT(errors, testing::IsEmpty());
  Engine::reset();
}

}  // namespace
