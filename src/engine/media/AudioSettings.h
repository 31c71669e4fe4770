#pragma once
#include "engine/math/Curve.h"
#include "engine/media/AudioMixer.h"

namespace engine {

/// How a source sounds. A plain record, so that one source can take over all that another has:
///
///   source->settings() = model->settings();
struct AudioSettings {
  enum class RollOff { Logarithmic, Linear, Custom };

  bool mute = false;
  bool bypassesEffects = false;
  bool bypassesListenerEffects = false;
  /// Whether it begins to play when it is switched on.
  bool playsOnEnable = true;
  bool loop = false;
  /// 0 to 256; what has the highest number falls silent first.
  int priority = 128;
  /// 0 to 1.
  float volume = 1;
  /// How fast it plays.
  float pitch = 1;
  /// -1 is left, 1 right.
  float stereoPan = 0;
  /// 0 sounds the same everywhere, 1 comes from where the object is.
  float spatialBlend = 0;
  float reverbZoneMix = 1;
  /// None goes past every mixer.
  Ptr<AudioMixerGroup> output;
  float dopplerLevel = 1;
  /// Degrees.
  float spread = 0;
  /// Louder it does not get when one comes nearer than the first, softer not when one goes farther than the second.
  float minDistance = 1, maxDistance = 500;
  RollOff rollOff = RollOff::Logarithmic;
  /// The volume over the distance, 0 to 1 of the largest, for RollOff::Custom.
  Curve rollOffCurve;
};

}  // namespace engine
