#pragma once

namespace brelm {

/// The rating knows only phones and begins everywhere else with the lowest level, so the sample game is installed with
/// the highest. What the player has chosen since stays.
void storeHighQuality();
/// As if an earlier start had rated the device: plays and tests do not wait for the test run.
void storeDeviceRating();

}  // namespace brelm
