#include "engine/scene/FramePasses.h"

#include <algorithm>
#include <vector>

#include "engine/base/Containers.h"
#include "engine/base/ProcessState.h"
#include "engine/scene/FrameTimes.h"
#include "engine/scene/ObjectLife.h"

namespace engine {
namespace {

using Members = std::vector<Ptr<Component>>;
using FrameCallback = void (Component::*)();

constexpr FrameCallback kFrameCallbacks[] = {&Component::onFixedStep, &Component::onFrame, &Component::onLateFrame,
                                             &Component::onDebugGui};
constexpr int kPasses = std::size(kFrameCallbacks);

struct Pass {
  Members members;
  Members joining;
  bool hasLeavers = false;
};

}  // namespace

struct FramePasses::State {
  Members starting;
  Pass passes[kPasses];
};

bool FramePasses::runsBefore(const Ptr<Component>& a, const Ptr<Component>& b) {
  const int left = a.raw()->class_.raw()->order(), right = b.raw()->class_.raw()->order();
  return left != right ? left < right : a.raw()->creation_ < b.raw()->creation_;
}

void FramePasses::join(Component& component) {
  if (component.started_) {
    joinLists(component);
  } else {
    processState<State>().starting.push_back(&component);
  }
}

void FramePasses::joinLists(Component& component) {
  auto& state = processState<State>();
  for (int pass = 0; pass < kPasses; ++pass) {
    const uint8_t bit = static_cast<uint8_t>(1 << pass);
    if (!component.overrides(static_cast<Callback>(pass)) || (component.listedIn_ & bit)) continue;
    component.listedIn_ |= bit;
    state.passes[pass].joining.push_back(&component);
  }
}

void FramePasses::leave(Component& component) {
  if (!component.listedIn_) return;
  for (int pass = 0; pass < kPasses; ++pass) {
    if (component.listedIn_ >> pass & 1) processState<State>().passes[pass].hasLeavers = true;
  }
}

void FramePasses::startNew() {
  auto& starting = processState<State>().starting;
  while (!starting.empty()) {
    Members batch;
    batch.swap(starting);
    std::sort(batch.begin(), batch.end(), runsBefore);
    for (const Ptr<Component>& held : batch) {
      Component& component = *held.raw();
      if (component.started_ || !component.isActive()) continue;
      component.started_ = true;
      runCallback(component, [&] { component.onStart(); });
      if (component.isActive()) joinLists(component);
    }
  }
}

/// Takes in who has joined since the last time, and lets go who has left.
void FramePasses::settle(Callback callback) {
  const int index = static_cast<int>(callback);
  Pass& pass = processState<State>().passes[index];
  if (!pass.joining.empty()) {
    std::sort(pass.joining.begin(), pass.joining.end(), runsBefore);
    const auto old = static_cast<std::ptrdiff_t>(pass.members.size());
    pass.members.insert(pass.members.end(), pass.joining.begin(), pass.joining.end());
    pass.joining.clear();
    std::inplace_merge(pass.members.begin(), pass.members.begin() + old, pass.members.end(), runsBefore);
  }
  if (!std::exchange(pass.hasLeavers, false)) return;
  std::erase_if(pass.members, [&](const Ptr<Component>& member) {
    if (member.raw()->isActive()) return false;
    member.raw()->listedIn_ &= static_cast<uint8_t>(~(1 << index));
    return true;
  });
}

void FramePasses::run(Callback callback) {
  settle(callback);
  const int index = static_cast<int>(callback);
  const FrameCallback function = kFrameCallbacks[index];
  for (const Ptr<Component>& member : processState<State>().passes[index].members) {
    Component& component = *member.raw();
    if (!component.running_ || component.isGone()) continue;
    const FrameTimes::Part part(typeid(component));
    runCallback(component, [&] { (component.*function)(); });
  }
}

}  // namespace engine
