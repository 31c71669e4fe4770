#include <bit>

#include "actors/BaseSceneActor.h"
#include "actors/GameActorMgr.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/data/MonsterData.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/states/machines/ActorStateMachineComponent.h"
#include "ai/ActorBehaviorComponent.h"
#include "core/settings/Constants.h"
#include "core/settings/ConstantsData.h"
#include "core/start/GameRoot.h"
#include "core/time/GameTime.h"
#include "core/time/LockStep.h"
#include "engine/base/SharedLogic.h"
#include "net/lockstep/LockStepNetMsgLogic.h"

// How often an actor's components run. Those who skip frames are spread over them by their ids.

namespace brelm {
namespace {

/// A fifth of the seconds between two updates of an actor out of view.
constexpr int kLowFreqDeltaTime = 2000156;
constexpr int kLockStepFPS = 30;

}  // namespace

struct BaseSceneActor::Step {
  bool needUpdate, needUpdateLogic;
  VInt time;
  /// One component may be left out, and one may get no view update.
  const ActorComponent *skipped = nullptr, *logicOnly = nullptr;
  /// An index that a component gets wrong is logged, and the next component runs.
  bool isForgiving = false;
  /// The part of the time that display components do not get.
  VInt beforeDisplay;
};

bool BaseSceneActor::CanExecuteLogic() const { return LockStep::IsOn() ? m_isInSight : _m_isInview; }

bool BaseSceneActor::IsNeedNavPath() const {
  return m_isDynamicInitComplete && ActorBehaviorComponent::IsNeedNavPath(m_monsterData);
}

int BaseSceneActor::LowFreqFrameMask(bool isLockStep) {
  if (!isLockStep && m_lowFreqFrameMask >= 0) return m_lowFreqFrameMask;
  const bool isWalker = m_monsterData && GetSceneActorType() != ActorType::Drop &&
                        (m_monsterData->m_patrolType != 0 || m_monsterData->m_pathType != 0);
  const float seconds = isWalker ? 1 : ConstantsData::GetValue(kLowFreqDeltaTime);
  // In a lockstep battle the mask decides when logic runs: it must not depend on the device.
  const auto frames =
      static_cast<int>(seconds * static_cast<float>(isLockStep ? kLockStepFPS : GameRoot::ms_gameFPS()) * 5);
  const int mask = static_cast<int>(std::bit_ceil(static_cast<unsigned>(std::max(frames, 1)))) - 1;
  if (!isLockStep) m_lowFreqFrameMask = mask;
  return mask;
}

bool BaseSceneActor::UpdatSceneActor(bool needUpdate, bool needUpdateLogic, VInt time) {
  Step step{needUpdate, needUpdateLogic, time, nullptr, nullptr, true};
  if (_m_isInview && (m_isMyCard || m_isHero() || !IsInFightScene())) {
    UpdateComponent(step);
    return true;
  }

  const int64_t phase = GameTime::Shared().m_frameCount - m_SerialID;
  bool isDue = true;
  if (!_m_isInview) {
    isDue = (phase & LowFreqFrameMask(false)) == 0;
  } else if (!viewComponent->m_isShow) {
    isDue = phase % std::max(Constants::Shared().UNSHOW_NPC_UPDATE_FRAME_INTERVAL, 1) == 0;
  } else if (!(m_DistHeroSq <= ms_alwayUpdateAreaSqr) && GetSceneActorType() != ActorType::Drop && !NeedFrameUpdate()) {
    // Seen from afar it still moves smoothly; only the rest is thinned out.
    const uint32_t life = lifeNumber();
    UpateStateMachine(needUpdate, needUpdateLogic, time);
    if (needUpdate && moveComponent) moveComponent->Update(time.scalar());
    if (lifeNumber() != life) return false;
    step.skipped = StateMachineComponent.get();
    step.logicOnly = moveComponent.get();
    isDue = phase % std::max(Constants::Shared().NPC_UPDATE_FRAME_INTERVAL, 1) == 0;
  }
  m_LowFreqCurrentTime += time;
  if (!isDue) return false;
  step.time = std::exchange(m_LowFreqCurrentTime, VInt::zero);
  step.beforeDisplay = std::exchange(m_timeBeforeDisplay, VInt::zero);
  UpdateComponent(step);
  return true;
}

bool BaseSceneActor::UpdateLockStepSceneActor(bool needUpdate, bool needUpdateLogic, VInt time) {
  VInt& owed = needUpdateLogic ? m_LogicLowFreqCurrentTime : m_LowFreqCurrentTime;
  owed += time;
  if (!m_isDynamicInitComplete) {
    if (!needUpdateLogic) {
      owed = VInt::zero;
      return false;
    }
    if (((GameActorMgr::Instance()->m_gameFrame - m_uniqueID) & LowFreqFrameMask(true)) != 0) return false;
  } else if (!needUpdateLogic && !_m_isInview) {
    return true;
  }
  Step step{needUpdate, needUpdateLogic, std::exchange(owed, VInt::zero)};
  if (needUpdateLogic) step.beforeDisplay = std::exchange(m_timeBeforeDisplay, VInt::zero);
  UpdateComponentOnLockStep(step);
  return true;
}

void BaseSceneActor::UpdateComponent(const Step& step) {
  const uint32_t life = lifeNumber();
  if (step.needUpdate) Update(step.time.scalar());
  if (lifeNumber() == life) UpdateList(m_ActorComponentList, step);
  Step display = step;
  display.time -= step.beforeDisplay;
  if (lifeNumber() == life && _m_isInview) UpdateList(m_displayActorComponentList, display);
  if (lifeNumber() == life && _m_isInview) UpdateShowHpBarAndLod();
}

void BaseSceneActor::UpdateComponentOnLockStep(const Step& step) {
  const uint32_t life = lifeNumber();
  if (step.needUpdate) Update(step.time.scalar());
  if (lifeNumber() == life) UpdateList(m_ActorComponentList, step);
  if (lifeNumber() != life) return;
  // The logic must not wait for the model.
  Step display = step;
  display.time -= step.beforeDisplay;
  if (!_m_isInview) display.logicOnly = viewComponent.get();
  UpdateList(m_displayActorComponentList, display);
  if (lifeNumber() == life && _m_isInview) UpdateShowHpBarAndLod();
}

void BaseSceneActor::UpdateList(const Components& list, const Step& step) {
  const uint32_t life = lifeNumber();
  for (const Ptr<ActorComponent>& component : walk(list)) {
    if (lifeNumber() != life) return;
    if (component.raw() == step.skipped) continue;
    try {
      const uint32_t componentLife = component->lifeNumber();
      if (step.needUpdateLogic) component->UpdateLogic(step.time);
      if (step.needUpdate && component.raw() != step.logicOnly && component->lifeNumber() == componentLife)
        component->Update(step.time.scalar());
    } catch (const IndexOutOfRange&) {
      if (!step.isForgiving) throw;
      Log::exception(currentError());
    }
  }
}

void BaseSceneActor::UpdateShowHpBarAndLod() {
  const SharedLogic::ForTheView onlySeen;
  if (LockStepNetMsgLogic::IsInStartingPhase()) return;
  UpdateShowHpBar();
  UpdateLod();
}

}  // namespace brelm
