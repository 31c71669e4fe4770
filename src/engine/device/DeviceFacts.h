#pragma once
#include <string>

namespace engine {

/// What the program runs on. Scripts know these numbers.
enum class Platform { MacEditor = 0, Windows = 2, WindowsEditor = 7, IPhone = 8, Android = 11, Linux = 13 };
/// How the device reaches the internet. Scripts know these numbers.
enum class Reachability { None = 0, Carrier = 1, LocalNetwork = 2 };
enum class ScreenOrientation { Portrait, PortraitUpsideDown, LandscapeLeft, LandscapeRight, Automatic };

/// What device and installed program say about themselves, and what the game has asked them to be like. Plain values:
/// whoever starts the program sets them, and tests do.
class DeviceFacts {
 public:
  /// The device that the program runs on. Main thread only.
  static DeviceFacts& current();

  Platform platform = Platform::Linux;
  bool isEditor() const { return platform == Platform::WindowsEditor || platform == Platform::MacEditor; }
  bool isMobile() const { return platform == Platform::Android || platform == Platform::IPhone; }

  // ---- The installed program
  bool isDebugBuild = false;
  std::string identifier, version = "0.0.1";

  // ---- The machine
  std::string model = "Desktop";
  /// In megabytes.
  int systemMemory = 8192;
  /// In MHz.
  int processorFrequency = 3000;
  std::string graphicsName = "Software";
  /// Full charge is 1.
  float batteryLevel = 1;
  Reachability reachability = Reachability::LocalNetwork;

  // ---- The screen, in pixels
  int screenWidth = 1334, screenHeight = 750;

  // ---- What the game asks for
  /// Frames per second; -1 leaves it to the platform.
  int targetFrameRate = -1;
  bool neverSleeps = false;
  bool runsInBackground = false;
  ScreenOrientation orientation = ScreenOrientation::LandscapeLeft;
  /// Which orientations Automatic may choose, by their number.
  bool mayTurnTo[4] = {true, true, true, true};
};

}  // namespace engine
