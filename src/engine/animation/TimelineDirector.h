#pragma once
#include <string>

#include "engine/animation/Timeline.h"
#include "engine/scene/Component.h"

namespace engine {

/// Plays a timeline with the things of a scene. It moves on in the animation step of the frame, by game time.
class TimelineDirector : public Component {
 public:
  Ptr<Timeline> timeline;
  /// The things that the tracks are about, by the names of the tracks.
  OrderedMap<std::string, Ptr<Object>> bindings;
  double speed = 1;

  TimelineDirector();
  ~TimelineDirector() override;

  /// Begins, or goes on after a pause.
  void play() { playing_ = true; }
  void pause() { playing_ = false; }
  /// Ends it; the next `play` begins at the start.
  void stop();
  bool isPlaying() const noexcept { return playing_; }

  /// Seconds from the start. What is set shows at the next step, or with `evaluate`; clips that it jumps over are left
  /// out.
  double time() const noexcept { return time_; }
  void setTime(double seconds);
  /// Of the timeline; 0 when there is none.
  double duration() const { return timeline ? timeline->duration() : 0; }
  /// Shows the present time at once, also when it doesn't play.
  void evaluate();

  /// The part that the frame plays.
  void passFrame();
  void onEnable() override;
  void onDisable() override;
  void onDestroy() override { stop(); }

 private:
  class Run;

  double time_ = 0;
  /// Clips that begin after this one are still to be played.
  double shown_ = -1;
  bool playing_ = false;
  /// What has been made of the timeline, until it ends.
  Ptr<Run> run_;
};

}  // namespace engine
