#include <gmock/gmock.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <cstdio>
#include <optional>
#include <set>
#include <thread>

#include "HouseRoot.h"
#include "engine/assets/AssetStore.h"
#include "engine/desktop/Loudspeaker.h"
#include "engine/device/FileStore.h"
#include "engine/media/AudioClip.h"
#include "engine/media/AudioListener.h"
#include "engine/media/AudioSource.h"
#include "engine/media/Media.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/testing/TestStage.h"

// Last: its macros have ordinary names.
#include <X11/Xlib.h>
#include <X11/Xutil.h>

using namespace engine;
using namespace std::chrono_literals;

namespace {

/// A program whose lines are read as they come.
struct Program {
  explicit Program(const std::string& command) : pipe(popen(command.c_str(), "r")) {}
  ~Program() { end(); }
  std::string line() const {
    char text[200];
    return std::fgets(text, sizeof text, pipe) ? trimText(text) : "(the end)";
  }
  int end() { return pipe ? pclose(std::exchange(pipe, nullptr)) : 0; }
  FILE* pipe;
};

size_t colorsIn(Display* display, Window window) {
  XWindowAttributes size;
  XGetWindowAttributes(display, window, &size);
  XImage* shot = XGetImage(display, window, 0, 0, size.width, size.height, AllPlanes, ZPixmap);
  std::set<unsigned long> colors;
  for (int y = 0; y < size.height; y += 10) {
    for (int x = 0; x < size.width; x += 10) colors.insert(XGetPixel(shot, x, y));
  }
  XDestroyImage(shot);
  return colors.size();
}

/// As a window manager does when the person clicks on the cross.
void askToClose(Display* display, Window window) {
  XEvent event{.xclient = {.type = ClientMessage,
                           .window = window,
                           .message_type = XInternAtom(display, "WM_PROTOCOLS", False),
                           .format = 32}};
  event.xclient.data.l[0] = static_cast<long>(XInternAtom(display, "WM_DELETE_WINDOW", False));
  XSendEvent(display, window, False, NoEventMask, &event);
  XFlush(display);
}

TEST(Desktop, APersonSeesClicksTypesAndCloses) {
  // It ends with its last client, and has half the size of the device's screen.
  Program screen("exec timeout 200 Xvfb -displayfd 1 -terminate -screen 0 667x400x24 2>/dev/null");
  setenv("DISPLAY", (":" + screen.line()).c_str(), 1);
  const std::unique_ptr<Display, int (*)(Display*)> display(XOpenDisplay(nullptr), &XCloseDisplay);
  ASSERT_TRUE(display);
  // The system's libraries for windows keep what they have once taken.
  Program room("ASAN_OPTIONS=detect_leaks=0 SDL_AUDIODRIVER=dummy timeout 150 \"" HOUSE_BUILD "/bin/room\"");
  const std::string id = Program("timeout 100 xdotool search --sync --onlyvisible --name Room").line();
  const Window window = std::stoul(id);
  for (int i = 0; i < 600 && colorsIn(display.get(), window) < 20; ++i) std::this_thread::sleep_for(100ms);
  EXPECT_GE(colorsIn(display.get(), window), 20u) << "the window is blank";

  // A key that is down while the window learns of its focus is told twice by the window system.
  auto nextLine = [&, last = std::string()]() mutable {
    std::string line = room.line();
    while (line == last && line != "(the end)") line = room.line();
    return last = line;
  };
  Program(concat("xdotool mousemove --window ", id, " 50 36 click 1"));
  EXPECT_EQ(nextLine(), "A touch at 100, 700.");
  Program(concat("xdotool windowfocus --sync ", id, " key k"));
  EXPECT_EQ(nextLine(), "Typed: k");
  Program("xdotool key Escape");
  EXPECT_EQ(nextLine(), "Escape.");

  // Where the finger is lifted when another window has the focus, nobody would tell.
  Program(concat("xdotool mousemove --window ", id, " 100 36 mousedown 1"));
  EXPECT_EQ(nextLine(), "A touch at 200, 700.");
  XSetInputFocus(display.get(), PointerRoot, RevertToNone, CurrentTime);
  XFlush(display.get());
  EXPECT_EQ(nextLine(), "The touch is canceled.");

  askToClose(display.get(), window);
  EXPECT_EQ(nextLine(), "Closed.");
  EXPECT_EQ(room.end(), 0);
}

/// A second of the loudest hum, in 8 bits.
std::string hum() {
  std::string wav("RIFF\x64\x1f\0\0WAVEfmt \x10\0\0\0\1\0\1\0\x40\x1f\0\0\x40\x1f\0\0\1\0\x08\0data\x40\x1f\0\0", 44);
  for (int i = 0; i < 8000; ++i) wav += i / 20 % 2 ? '\xff' : '\0';
  return wav;
}

/// A bee that hums, and what the device has been given to play.
class Sounds : public testing::Test {
 protected:
  Sounds() {
    // Where there is a display but no session, the system's library for messages looks for one, and leaks.
    unsetenv("DISPLAY");
    registerAssets();
    registerMedia();
    const std::string package = FileStore::folder(FileStore::Folder::Package);
    FileStore::write(package + "/Resources/hum.wav", hum());
    file = package + "/heard.raw";
    setenv("SDL_AUDIODRIVER", "disk", 1);
    setenv("SDL_DISKAUDIOFILE", file.c_str(), 1);
    loudspeaker.emplace();
    bee = SceneObject::create("bee")->addComponent<AudioSource>();
    bee->setClip(AssetStore::load<AudioClip>("hum"));
  }
  std::string heard() const { return FileStore::read(file); }
  /// What is heard a while after that frame. The device writes ahead and in blocks: only the end of what comes from now
  /// on counts.
  std::string listen(double seconds = 0.2) {
    stage.frame(seconds);
    loudspeaker->follow();
    const size_t enough = heard().size() + 40'000;
    while (heard().size() < enough) std::this_thread::sleep_for(10ms);
    return heard().substr(enough - 4000, 4000);
  }
  bool isSounding(double seconds = 0.2) { return listen(seconds).find_first_not_of('\0') != std::string::npos; }
  /// How much of the bee the right ear hears when it is so far to the right: 0 to 1.
  float shareOfRightEar(float distance) {
    bee->transform()->setPosition({distance, 0, 0});
    const std::string samples = listen();
    float loudness[2] = {};
    for (size_t i = 1; i < samples.size(); i += 2)
      loudness[i / 2 % 2] += static_cast<float>(std::abs(static_cast<int8_t>(samples[i])));
    return loudness[1] / (loudness[0] + loudness[1]);
  }

  TestStage stage;
  std::string file;
  std::optional<Loudspeaker> loudspeaker;
  Ptr<AudioSource> bee;
};

TEST_F(Sounds, WhatPlaysIsHeardAndWhatIsPausedIsNot) {
  bee->loop = true;
  bee->play();
  EXPECT_TRUE(isSounding());
  bee->pause();
  EXPECT_FALSE(isSounding());
  bee->unpause();
  EXPECT_TRUE(isSounding());
  bee->volume = 0;
  EXPECT_FALSE(isSounding());
}

TEST_F(Sounds, WhatPassesByGoesFromEarToEarWithoutAJump) {
  SceneObject::create("head")->addComponent<AudioListener>();
  bee->spatialBlend = 1;
  bee->rollOff = AudioSettings::RollOff::Linear;
  bee->loop = true;
  bee->play();
  listen(0);
  for (const float nearest : {0.1f, 3.f}) {
    bee->minDistance = nearest;
    EXPECT_LT(shareOfRightEar(-4), 0.4f);
    EXPECT_NEAR(shareOfRightEar(-0.05f), 0.5f, 0.05f);
    EXPECT_NEAR(shareOfRightEar(0.05f), 0.5f, 0.05f);
    EXPECT_GT(shareOfRightEar(4), 0.6f);
  }
}

TEST_F(Sounds, WhatEndedInALongFrameIsHeardToItsEndAndWhatIsStoppedFades) {
  bee->play();
  EXPECT_TRUE(isSounding(0));
  bee->stop();
  EXPECT_FALSE(isSounding(0));
  const std::string all = heard();
  const size_t last = all.find_last_not_of('\0') & ~size_t{1};
  EXPECT_LT(std::abs(static_cast<int8_t>(all[last + 1])), 16) << "it was cut off in the middle of a wave";

  bee->play();
  EXPECT_TRUE(isSounding(0));
  EXPECT_TRUE(isSounding(2)) << "the game is ahead of the ear";
  EXPECT_FALSE(bee->isPlaying());
}

}  // namespace
