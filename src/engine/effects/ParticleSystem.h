#pragma once
#include "engine/scene/Component.h"

namespace engine {

class ParticleRenderer;

/// A cloud of small pictures. No particle is simulated: the system keeps what it is told and runs a clock, so that
/// whoever waits for an effect sees it begin and end. Its ParticleRenderer draws as long as there would be particles.
///
/// It plays anew each time it is switched on, and is empty while it is off. All operations take the active systems
/// below the object along unless told otherwise.
class ParticleSystem : public Component {
 public:
  /// Seconds of one cycle. A system that does not loop stops after the first.
  float duration = 5;
  bool loop = true;
  /// How many seconds of its own go by in one of the game's.
  float speed = 1;
  /// Whether it also moves while the game's time stands still.
  bool usesUnscaledTime = false;
  bool playsOnEnable = true;

  /// Whether new particles come, and how many in a second.
  bool emits = true;
  float emissionRate = 10;
  /// Seconds for which a particle stays.
  float lifetime = 5;
  float startSize = 1;
  /// Whether each run looks different.
  bool hasRandomSeed = true;
  /// Whether particles that are in the air move with the object.
  bool isLocal = false;

  /// Goes on after a pause, otherwise begins anew. Does nothing while it plays or is switched off.
  void play(bool withChildren = true);
  void pause(bool withChildren = true);
  /// No new particles; those in the air live on.
  void stop(bool withChildren = true);
  /// Removes what is in the air.
  void clear(bool withChildren = true);
  /// Moves on by so many seconds, from the beginning or from where it is, and pauses there.
  void simulate(float seconds, bool withChildren = true, bool restart = true);

  bool isPlaying() const noexcept { return state_ == State::Playing; }
  bool isPaused() const noexcept { return state_ == State::Paused; }
  /// Whether it plays, is paused, or has particles left.
  bool isAlive() const noexcept { return state_ != State::Stopped || left_ > 0; }
  /// Seconds since the beginning of the present cycle.
  float time() const noexcept { return time_; }

  /// The step of the frame that moves all of them on.
  static void advanceAll();

  void onEnable() override;
  void onDisable() override;

 private:
  enum class State { Stopped, Playing, Paused };
  /// Calls it for this system and, if wanted, for those below.
  template <class Call>
  void each(bool withChildren, const Call& call);
  void enter(State state);
  void moveOn(float seconds);
  void advance(float seconds);
  void showOrHide() const;

  State state_ = State::Stopped;
  float time_ = 0;
  /// How long the last particles stay after the end.
  float left_ = 0;
  /// The frame in which it began to play: that one's time was before.
  int startFrame_ = 0;
};

}  // namespace engine
