#include "actors/components/movement/ActorNotifyInSight.h"

#include "actors/BaseSceneActor.h"
#include "engine/scene/Clock.h"

namespace brelm {
namespace {

struct WaitingForView {
  struct Entry {
    LifePtr<BaseSceneActor> actor;
    Delegate<void()> action;
  };
  List<Entry> entries;
  float tempTime = 0;
};

}  // namespace

void ActorNotifyInSight::AddForDisplay(BaseSceneActor* actor, const Delegate<void()>& action) {
  if (!actor) return;
  auto& entries = processState<WaitingForView>().entries;
  for (const auto& entry : entries) {
    if (entry.actor.get() == actor) return action();
  }
  if (!actor->m_isInView()) entries.add({actor, action});
}

void ActorNotifyInSight::CheckForDisplay() {
  constexpr float kInterval = 0.2f;
  auto& waiting = processState<WaitingForView>();
  waiting.tempTime += Clock::delta();
  if (waiting.tempTime < kInterval) return;
  waiting.tempTime = 0;

  List<Delegate<void()>> due;
  waiting.entries.removeIf([&](const WaitingForView::Entry& entry) {
    if (entry.actor && entry.actor->m_isInView()) due.add(entry.action);
    return !entry.actor || entry.actor->m_isInView();
  });
  for (const auto& action : due) action();
}

}  // namespace brelm
