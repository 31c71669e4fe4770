#pragma once
#include <string>

#include "engine/base/Containers.h"
#include "engine/base/Delegate.h"

namespace engine {

/// What the program asks the device to do. Nothing happens on a desktop machine but that the wish is noted.
class DeviceActions {
 public:
  /// Shows the page in the system's browser.
  static void openAddress(const std::string& address);

  /// The strengths of a short vibration, by the numbers of the haptics interface.
  enum class Impact { Light = 4, Medium = 5, Heavy = 6 };
  /// Vibrates that long; without a duration as is usual for the impact.
  static void vibrate(Impact impact, int milliseconds = 0);
  static void stopVibration();

  /// Signs the player in at the platform; the answer comes in the next frame, with the player's id or empty.
  static void signInPlayer(Delegate<void(const std::string&)> answer);

  // ---- For tests

  /// All wishes in their order: "open https://...", "vibrate 5 120", "stop vibration", "sign in".
  static const List<std::string>& wishes();
  /// Who will be signed in; nobody unless set.
  static void setPlayer(const std::string& id);
};

}  // namespace engine
