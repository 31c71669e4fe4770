/*
 * Keeps a set of cloned models that trail a source and mirror its animation. Init builds and wakes
 * them once, each with a follower component that does the moving; Show then switches objects and
 * animators together. While they are shown, Update compares the source's animator state with the
 * last one copied to each ghost and starts it there when it differs. Destory returns everything to
 * the empty state, and Init begins with it, so it can be called again for another source.
 */
#include "actors/presentation/effects/GhostInstance.h"

#include "actors/presentation/effects/SampleFollowTarget.h"
#include "core/settings/LayerConstants.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/animation/Animator.h"
#include "engine/scene/Transform.h"
#include "resources/instances/GBInstanceComponent.h"

namespace brelm {

namespace {

constexpr float kFirstFollowSpeed = 10;

// Goes through inactive children too, and compares in lower case, so "FX_Fire" is hidden as well
// as "fx_fire".
void hideCarriedEffects(const SceneObject& ghost) {
  for (const auto& instance : ghost.componentsInChildren<GBInstanceComponent>(true)) {
    if (lowerText(instance->object()->name()).starts_with("fx_")) instance->object()->setActive(false);
  }
}

}  // namespace

void GhostInstance::Init(const Ptr<Transform>& source, int count,
                         const Delegate<void(const Ptr<SceneObject>&)>& prepare) {
  Destory();
  if (!source) return;
  m_sourceTarget = source;
  m_targetAnimator = source->object()->componentInChildren<Animator>(true);
  const Ptr<SceneObject> sample = source->object()->cloneAsleep();
  sample->setActive(false);
  // Must come before the loop: the other copies are cloned from this one and so take over what was
  // prepared and hidden.
  prepare(sample);
  hideCarriedEffects(*sample);
  for (int i = 0; i < count; ++i) {
    const Ptr<SceneObject> ghost = i == 0 ? sample : sample->cloneAsleep();
    const GhostItem item{ghost, ghost->componentInChildren<Animator>(true),
                         BrelmTools::GetOrAddComponent<SampleFollowTarget>(ghost)};
    item.follower->SetUp(source);
    item.follower->m_speed = kFirstFollowSpeed;
    m_ghosts.add(item);
  }
  // Woken only when all are complete, so that each follower has its target and speed by the time
  // it starts.
  for (const GhostItem& item : m_ghosts) item.object->wake();
}

void GhostInstance::Destory() {
  for (const GhostItem& item : m_ghosts) destroy(item.object);
  *this = {};
}

void GhostInstance::SetGhostSpeed(int index, float speed) {
  if (index < Count() && Ghost(index)) m_ghosts[index].follower->m_speed = speed;
}

void GhostInstance::SetGhostPosition(int index) {
  if (index < Count() && Ghost(index) && m_sourceTarget)
    Ghost(index)->transform()->setPosition(m_sourceTarget->position());
}

void GhostInstance::UpdateFollowTarget(int index, int target) {
  if (index >= Count() || !Ghost(index)) return;
  // Only the sign of `target` counts, not its value. Copy 2 with target 0 runs after copy 1; copy
  // 0, or one whose predecessor is gone, runs after the source.
  m_ghosts[index].follower->SetUp(target >= 0 && index > 0 && Ghost(index - 1) ? Ghost(index - 1)->transform()
                                                                               : m_sourceTarget.lock());
}

void GhostInstance::Show(bool show) {
  // With no copies the flag is left alone, so a later Show after Init still counts as a change.
  if (m_ghosts.empty() || std::exchange(m_enbale, show) == show) return;
  for (GhostItem& item : m_ghosts) {
    // Forgets the copied state, so the next Update plays the source's present one even if it is
    // the same as before the pause.
    item.m_curAniHash = -1;
    if (item.animator) item.animator->setEnabled(show);
    BrelmTools::SetActive(item.object, show);
  }
}

void GhostInstance::HideByLayer(bool hide) {
  if (!m_enbale) return;
  for (const GhostItem& item : m_ghosts)
    BrelmTools::SetLayer(item.object, hide ? LayerConstants::Hidden() : LayerConstants::Item(), /*setChildren=*/true);
}

void GhostInstance::Update() {
  if (!m_enbale || !m_targetAnimator) return;
  // During a transition the state being entered is taken, so the ghosts do not lag a whole blend
  // behind.
  const AnimatorStateInfo state =
      m_targetAnimator->isInTransition() ? m_targetAnimator->nextState() : m_targetAnimator->currentState();
  for (GhostItem& item : m_ghosts) {
    // Plays only on a change of state, from the source's point in the clip; playing it on every
    // update would keep setting the ghost back to that point.
    if (item.animator && std::exchange(item.m_curAniHash, state.pathHash) != state.pathHash)
      item.animator->play(state.pathHash, 0, state.normalizedTime);
  }
}

}  // namespace brelm
