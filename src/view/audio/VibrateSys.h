#pragma once
#include "core/systems/TCoreSystem.h"

namespace brelm {

/// Lets the phone shake when a skill posts `PhoneVibrate` with a strength and milliseconds: on Android, and if the
/// player wants it.
class VibrateSys : public TCoreSystem<VibrateSys> {
 public:
  enum class VibrateStrength { None = 0, Light = 1, Medium = 2, Heavy = 3 };

  void StopVibration();

  void Init() override;
  void Release() override;

 private:
  void HandlePhoneVibrate(const Ptr<Object>& strength, const Ptr<Object>& duration);
};

}  // namespace brelm
