#include "engine/scene/FrameTimes.h"

#include <algorithm>
#include <cstdio>
#include <map>
#include <vector>

#include "engine/base/Error.h"
#include "engine/base/ProcessState.h"

namespace engine {
namespace {

using Milliseconds = std::chrono::duration<double, std::milli>;
using Times = std::map<std::string, Milliseconds>;
using Share = std::pair<std::string, Milliseconds>;

constexpr int kParts = 25, kSlowFrames = 5, kPartsOfASlowFrame = 4;

std::vector<Share> largest(const Times& times, int count) {
  std::vector<Share> parts(times.begin(), times.end());
  std::ranges::stable_sort(parts, std::greater(), &Share::second);
  parts.resize(std::min<size_t>(parts.size(), count));
  return parts;
}

std::string inMilliseconds(Milliseconds time) {
  char text[32];
  std::snprintf(text, sizeof text, "%8.2f ms", time.count());
  return text;
}

}  // namespace

struct FrameTimes::State {
  struct Frame {
    int number;
    Milliseconds whole;
    std::vector<Share> parts;
  };

  bool isOn = false;
  Part* current = nullptr;
  /// By the address of the name, which is quick; texts come with the end of the frame.
  std::map<const char*, std::chrono::nanoseconds> frame;
  Times all;
  int frames = 0;
  std::vector<Frame> slowest;
};

FrameTimes::Part::Part(const char* name) {
  State& state = processState<State>();
  if (!state.isOn) return;
  name_ = name;
  outer_ = std::exchange(state.current, this);
  began_ = std::chrono::steady_clock::now();
}

FrameTimes::Part::~Part() {
  if (!name_) return;
  const auto whole = std::chrono::steady_clock::now() - began_;
  State& state = processState<State>();
  state.frame[name_] += whole - inner_;
  state.current = outer_;
  if (outer_) outer_->inner_ += whole;
}

void FrameTimes::start() { processState<State>().isOn = true; }
bool FrameTimes::isOn() { return processState<State>().isOn; }

void FrameTimes::endFrame(int number) {
  State& state = processState<State>();
  if (!state.isOn) return;
  Times times;
  Milliseconds whole{0};
  for (const auto& [name, time] : state.frame) {
    times[readableName(name)] += time;
    state.all[readableName(name)] += time;
    whole += time;
  }
  state.frame.clear();
  ++state.frames;
  if (state.slowest.size() == kSlowFrames && state.slowest.back().whole >= whole) return;
  state.slowest.push_back({number, whole, largest(times, kPartsOfASlowFrame)});
  std::ranges::stable_sort(state.slowest, std::greater(), &State::Frame::whole);
  state.slowest.resize(std::min<size_t>(state.slowest.size(), kSlowFrames));
}

std::string FrameTimes::report() {
  const State& state = processState<State>();
  if (!state.frames) return "No frame was timed.";
  std::string text = "A frame takes on average:\n";
  for (const auto& [name, time] : largest(state.all, kParts))
    text += inMilliseconds(time / state.frames) + "  " + name + "\n";
  text += "The slowest frames:\n";
  for (const State::Frame& frame : state.slowest) {
    text += inMilliseconds(frame.whole) + "  frame " + std::to_string(frame.number) + ":";
    for (const auto& [name, time] : frame.parts) text += inMilliseconds(time) + " " + name + ";";
    text.back() = '\n';
  }
  return text;
}

}  // namespace engine
