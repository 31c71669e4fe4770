/*
 * Listens for vibration events on Android and passes them to the device. Init registers the
 * handler, which translates the strength into an impact of the device and adds the duration;
 * Release removes it again.
 */
#include "view/audio/VibrateSys.h"

#include "core/events/EventSys.h"
#include "core/settings/BrApplication.h"
#include "engine/device/DeviceActions.h"
#include "lua/CacheLuaVariable.h"

namespace brelm {

void VibrateSys::Init() {
  if (BrApplication::platform() == Platform::Android)
    EventSys::AddHandler(EEventType::PhoneVibrate, bind(this, &VibrateSys::HandlePhoneVibrate));
}

void VibrateSys::Release() { EventSys::RemoveHander(this); }

void VibrateSys::StopVibration() {
  if (BrApplication::platform() == Platform::Android) DeviceActions::stopVibration();
}

void VibrateSys::HandlePhoneVibrate(const Ptr<Object>& strength, const Ptr<Object>& duration) {
  using Impact = DeviceActions::Impact;
  constexpr std::pair<VibrateStrength, Impact> kImpacts[] = {{VibrateStrength::Light, Impact::Light},
                                                             {VibrateStrength::Medium, Impact::Medium},
                                                             {VibrateStrength::Heavy, Impact::Heavy}};
  // Read at every event, so a changed setting counts from the next one on.
  if (!CacheLuaVariable::Shared().m_isOpenVibrate) return;
  for (const auto& [known, impact] : kImpacts) {
    // Strength 2 with duration 40 becomes a medium impact of 40 ms; None or an unknown number
    // matches no entry and does nothing.
    if (toInt64(strength) == static_cast<int>(known))
      DeviceActions::vibrate(impact, static_cast<int>(toInt64(duration)));
  }
}

}  // namespace brelm
