#pragma once
#include <string>

#include "engine/animation/ClipRun.h"
#include "engine/animation/Pose.h"
#include "engine/scene/Component.h"

namespace engine {

/// Plays single clips on a thing that needs no states: a door, a flag in the wind.
class ClipAnimation : public Component {
 public:
  List<Ptr<AnimationClip>> clips;

  /// None when there is no clip of that name.
  Ptr<AnimationClip> clip(const std::string& name) const;
  /// From its beginning, in place of the one before. False when there is no such clip.
  bool play(const std::string& name);
  void stop() { run_ = {}; }
  /// Until the end of a clip that doesn't loop.
  bool isPlaying() const;

  /// The part of the clip that is over.
  float normalizedTime() const { return static_cast<float>(run_.rounds()); }
  void setNormalizedTime(float part);

  /// The part that the frame plays.
  void passFrame();
  void onEnable() override;
  void onDisable() override;

 private:
  ClipRun run_;
  Pose pose_;
};

}  // namespace engine
