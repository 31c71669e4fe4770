/*
 * Moves a playhead along a timeline and tells the behaviours of clips and tracks what each step
 * has passed. passFrame advances the time and calls evaluate, which makes a Run when there is none
 * and lets it show the stretch from shown_ to time_. The Run keeps its behaviours until stop ends
 * it.
 */
#include "engine/animation/TimelineDirector.h"

#include <cmath>
#include <vector>

#include "engine/base/Log.h"
#include "engine/render/Active.h"
#include "engine/scene/Clock.h"
#include "engine/scene/SceneObject.h"

namespace engine {

/// The behaviours of one performance. Any of them may end it: nothing more is called then.
class TimelineDirector::Run : public Object {
 public:
  Run(const Timeline& timeline, const Ptr<SceneObject>& director) : director_(director) {
    for (const Ptr<TimelineTrack>& track : timeline.tracks) {
      Part& part = parts_.emplace_back(Part{track, track->createMixer(), {}, {}});
      for (const Ptr<TimelineClip>& clip : track->clips) {
        // Both lists grow together, even when the clip makes no behaviour, so an index means the
        // same clip in either.
        part.cues.push_back({clip});
        part.inputs.push_back({clip->createBehaviour(director), 0});
      }
    }
  }

  void show(double from, double to, const OrderedMap<std::string, Ptr<Object>>& bindings) {
    for (Part& part : parts_) {
      for (size_t i = 0; i < part.cues.size(); ++i) {
        part.inputs[i].weight = part.cues[i].clip->weightAt(to);
        pass(part.cues[i], part.inputs[i].behaviour, from, to);
      }
      // The mixer comes after all cues of its track, so it sees the weights of this step.
      call(part.mixer,
           [&](TimelineBehaviour& mixer) { mixer.onMix(part.inputs, bindings.valueOr(part.track->name, nullptr)); });
    }
  }

  // Clips still on are paused on all tracks before any behaviour is destroyed. The flag is set
  // last because call() does nothing once it is true; a show still running further up the stack
  // then reaches nobody.
  void end() {
    for (Part& part : parts_) {
      for (size_t i = 0; i < part.cues.size(); ++i) {
        if (std::exchange(part.cues[i].isOn, false)) call(part.inputs[i].behaviour, &TimelineBehaviour::onPause);
      }
    }
    for (Part& part : parts_) {
      for (const TimelineBehaviour::Input& input : part.inputs) call(input.behaviour, &TimelineBehaviour::onDestroy);
      call(part.mixer, &TimelineBehaviour::onDestroy);
    }
    ended_ = true;
  }

 private:
  struct Cue {
    Ptr<TimelineClip> clip;
    bool isOn = false;
  };
  struct Part {
    Ptr<TimelineTrack> track;
    Ptr<TimelineBehaviour> mixer;
    std::vector<Cue> cues;
    /// One for each cue.
    std::vector<TimelineBehaviour::Input> inputs;
  };

  // A clip that lies within one step is played all the same.
  void pass(Cue& cue, const Ptr<TimelineBehaviour>& behaviour, double from, double to) {
    const bool covers = cue.clip->covers(to);
    const double start = cue.clip->start;
    // In a step from 1.0 to 1.5, a clip from 1.1 to 1.3 gets onPlay here and onPause below.
    if (!cue.isOn && (covers || (start > from && start <= to))) {
      cue.isOn = true;
      call(behaviour, &TimelineBehaviour::onPlay);
    }
    if (!covers && std::exchange(cue.isOn, false)) call(behaviour, &TimelineBehaviour::onPause);
  }

  template <class Call>
  void call(const Ptr<TimelineBehaviour>& behaviour, Call what) {
    if (!ended_ && behaviour) guard([&] { std::invoke(what, *behaviour); }, director_);
  }

  Ptr<SceneObject> director_;
  std::vector<Part> parts_;
  bool ended_ = false;
};

TimelineDirector::TimelineDirector() = default;
TimelineDirector::~TimelineDirector() = default;

void TimelineDirector::onEnable() { Active<TimelineDirector>::add(this); }
void TimelineDirector::onDisable() { Active<TimelineDirector>::remove(this); }

void TimelineDirector::stop() {
  playing_ = false;
  setTime(0);
  // run_ is emptied first, so a behaviour that calls stop during the end doesn't end the run
  // twice.
  if (const Ptr<Run> run = std::exchange(run_, nullptr)) run->end();
}

void TimelineDirector::setTime(double seconds) {
  time_ = seconds;
  // What begins exactly there is still to come.
  shown_ = std::nextafter(seconds, -HUGE_VAL);
}

void TimelineDirector::evaluate() {
  if (!timeline) return;
  const Ptr<TimelineDirector> held(this);
  if (!run_) run_ = make<Run>(*timeline, object());
  // A behaviour may stop the director, which clears run_; this reference keeps the run alive until
  // show returns.
  const Ptr<Run> run = run_;
  // shown_ is moved up before any behaviour runs, so a setTime from within one isn't overwritten.
  run->show(std::exchange(shown_, time_), time_, bindings);
}

void TimelineDirector::passFrame() {
  if (!playing_ || !timeline) return;
  const double end = duration();
  const double passed = time_ + static_cast<double>(Clock::delta()) * speed;
  // The last moment still belongs to the last clip.
  time_ = passed < end ? passed : std::nextafter(end, 0.0);
  evaluate();
  // playing_ is asked again because a behaviour may have paused or stopped the director in
  // evaluate.
  if (passed >= end && playing_ && !timeline->holds) stop();
}

}  // namespace engine
