#pragma once
#include "engine/base/Containers.h"
#include "engine/scene/Component.h"

namespace engine {

class Camera;
class Light;

/// The sky over a scene: the time of day and the weather. It runs its clock and keeps what it is told; the sun is where
/// the scene has put it.
class DayNightCycle : public Component {
 public:
  static constexpr float kDay = 86400;

  /// That of the present scene, also while it is switched off; none when there is none.
  static Ptr<DayNightCycle> current();

  /// Seconds since midnight. Other numbers count as those of the next or last day.
  double timeOfDay() const noexcept { return timeOfDay_; }
  void setTimeOfDay(double seconds);
  /// How many seconds of the day go by in one of the game's.
  float speed = 1;

  /// How strongly lamps show at this time of the day.
  float nightMultiplier = 1;

  bool rains = false;
  bool hasLightning = false;
  /// 0 to 1: rain comes up and dies away within some seconds.
  float rainIntensity() const noexcept { return rainIntensity_; }
  /// A single lightning.
  void strike();
  /// Whether one is to be seen at this moment.
  bool isFlashing() const;

  /// Those that see the sky.
  List<Ptr<Camera>> cameras;
  /// Those that follow the time of day: the ones below the object that were there at the last refresh.
  const List<Ptr<Light>>& lights() const noexcept { return lights_; }
  void refreshLights();

  void onWake() override;
  void onFrame() override;
  void onDestroy() override;

 private:
  static constexpr float kRainFade = 10;
  static constexpr float kFlash = 0.2f;

  double timeOfDay_ = kDay / 2;
  float rainIntensity_ = 0;
  double flashUntil_ = 0;
  List<Ptr<Light>> lights_;
};

}  // namespace engine
