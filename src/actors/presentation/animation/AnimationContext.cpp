#include "actors/presentation/animation/AnimationContext.h"

#include "actors/presentation/animation/AnimationClipManager.h"
#include "actors/states/ActorStateType.h"
#include "core/time/LockStep.h"
#include "core/tools/BrelmTools/Rendering.h"
#include "engine/animation/Animator.h"
#include "engine/animation/AnimatorController.h"
#include "engine/animation/BakedPlayer.h"
#include "engine/scene/SceneObject.h"
#include "lua/CacheLuaVariable.h"

namespace brelm {

namespace {

constexpr const char* kHitPositionNames[] = {"None", "F", "R", "B", "L"};
constexpr float kFadeFromRest = 0.1f, kFadeFromMotion = 0.3f, kFadeToGround = 0.067f;
constexpr VInt kLockStepLength = 2;
constexpr int kUnknownLength = 5;

/// Its state on the base layer; during a fade the one that comes.
AnimatorStateInfo comingState(const Animator& animator) {
  return animator.isInTransition() ? animator.nextState() : animator.currentState();
}

}  // namespace

// ---- The model

void AnimationContext::SetAnimator(const Ptr<Animator>& animator, const Ptr<BakedPlayer>& bakedPlayer, bool isPlayer,
                                   bool isReplayAnimation, const std::string& name) {
  m_model = {animator, bakedPlayer};
  m_isNormalAnimator = true;
  IsPlayerActor = isPlayer;
  m_isAnimatorRunTimeFinish = false;
  // He may be held still.
  SetAnimSpeed(m_currentSpeed);
  if (isReplayAnimation) ResumeBeforeAnimation(false);
  ActorName = name;
}

void AnimationContext::SetAnimator(const Ptr<AnimatorController>& replace, bool continueCurAnimate) {
  if (m_model.animator && replace) BrelmTools::ReplaceAnimator(m_model.animator, replace);
  m_isAnimatorRunTimeFinish = true;
  if (continueCurAnimate) return ResumeBeforeAnimation(false);
  m_standAnimAction = nullptr;
  m_currentStateHash = 0;
  m_currentStateName.clear();
}

void AnimationContext::SetLowAnimator(const Ptr<Animator>& animator, const Ptr<BakedPlayer>& bakedPlayer) {
  m_low = {animator, bakedPlayer};
}

void AnimationContext::ExchangeLowAnimator() {
  m_model = m_low;
  m_isNormalAnimator = false;
}

void AnimationContext::ExchangeLodAnimator(const Ptr<Animator>& animator, const Ptr<BakedPlayer>& bakedPlayer,
                                           bool isNormal) {
  if (IsBakedAnim() && bakedPlayer) {
    bakedPlayer->speed = m_model.baked->speed;
    bakedPlayer->play(m_model.baked->playingState(), 0, m_model.baked->normalizedTime());
  } else if (m_model.animator && animator) {
    const AnimatorStateInfo state = comingState(*m_model.animator);
    animator->speed = m_model.animator->speed;
    animator->play(state.pathHash, 0, state.normalizedTime);
    animator->update(0);
  }
  m_model = {animator, bakedPlayer};
  m_isNormalAnimator = isNormal;
}

void AnimationContext::ToggleAnimPlayerMode(AnimationDriveMode mode) {
  if (!m_model.animator || !m_model.baked || mode == m_animMode) return;
  const auto handOver = [toBaked = mode == AnimationDriveMode::BoneBake](const Model& model) {
    if (!model.baked) return;
    model.baked->setEnabled(toBaked);
    model.animator->setEnabled(!toBaked);
    model.animator->speed = model.baked->speed = toBaked ? model.animator->speed : model.baked->speed;
  };
  handOver(m_model);
  if (NeedUpdateLowAnimator()) handOver(m_low);
  m_animMode = mode;
  Play(m_currentStateName);
}

void AnimationContext::ResetAnimator() {
  if (m_model.animator) SetAnimSpeed(1);
  ResetIsBakedAnim();
}

void AnimationContext::ResetIsBakedAnim() {
  m_animMode = AnimationDriveMode::Animator;
  m_model.baked = nullptr;
}

void AnimationContext::ClearOnUnInst() {
  SetAnimSpeed(1);
  m_model.animator = nullptr;
  m_low = {};
  m_isNormalAnimator = true;
  m_isAnimatorRunTimeFinish = false;
}

void AnimationContext::Clear() {
  ResetIsBakedAnim();
  ClearOnUnInst();
  m_currentStateName.clear();
  m_currentStateHash = 0;
  m_playEndCB = m_standAnimAction = nullptr;
  m_dstProcess = m_pauseAnimationSpeed = 1;
  m_playAnimTime = 0;
  m_fAnimatorTotleTime = m_fAnimatorLength = VInt::zero;
  m_nextIdleFade = false;
}

bool AnimationContext::IsBakedAnim() const { return m_animMode == AnimationDriveMode::BoneBake && m_model.baked; }

bool AnimationContext::IsAnimatorFinish() const {
  return m_model.animator && (!IsPlayerActor || m_isAnimatorRunTimeFinish);
}

/// With the baked player or the animator, whichever drives, and with that of the twin.
template <class Use>
void AnimationContext::ForDrivers(Use use) const {
  if (IsBakedAnim()) {
    use(*m_model.baked);
    if (NeedUpdateLowBakedPlayer()) use(*m_low.baked);
  } else if (m_model.animator) {
    use(*m_model.animator);
    if (NeedUpdateLowAnimator()) use(*m_low.animator);
  }
}

CullingMode AnimationContext::AnimatorCullMode() const {
  if (IsBakedAnim()) return m_model.baked->cullingMode;
  return m_model.animator ? m_model.animator->cullingMode : CullingMode::CullCompletely;
}

void AnimationContext::SetAnimatorCullMode(CullingMode mode) {
  if (IsBakedAnim()) {
    m_model.baked->cullingMode = mode;
  } else if (m_model.animator) {
    m_model.animator->cullingMode = mode;
  }
}

void AnimationContext::SetFloat(std::string_view name, float value) {
  if (m_model.animator) m_model.animator->setFloat(name, value);
}

// ---- States

bool AnimationContext::HasState(std::string_view name) const {
  if (IsBakedAnim()) return m_model.baked->hasState(name);
  return m_model.animator && m_model.animator->object()->isActive() && m_model.animator->hasState(name);
}

bool AnimationContext::CheckHasAnimation(std::string_view an, bool useContain) const {
  return std::ranges::any_of(
      AnimationClipManager::Instance()->GetAnimationClipNames(m_model.animator),
      [&](const std::string& clip) { return useContain ? clip.find(an) != std::string::npos : clip == an; });
}

bool AnimationContext::IsPlaying(std::string_view name) const {
  if (IsBakedAnim()) return m_model.baked->playingState() == name;
  return m_model.animator && m_model.animator->currentState().isName(name);
}

bool AnimationContext::IsInDownGroundAni() const { return IsDownGroundState(HashedName(m_currentStateName).hash()); }

bool AnimationContext::IsDownGroundState(int32_t nameHash) {
  static const HashedName kStates[] = {"Knockdown_B", "Knockdown_F", "Knockdown_R", "Knockdown_L", "hitground_B",
                                       "hitground_F", "hitground_R", "hitground_L", "die"};
  return std::ranges::count(kStates, HashedName(nameHash)) > 0;
}

void AnimationContext::Remember(std::string_view name) { m_currentStateName = std::string(name); }

// ---- Playing

bool AnimationContext::PlayAnimator(std::string_view name, float speed, const AnimationPlay& how) {
  if (!m_model.animator) {
    m_playAnimTime = 0;
    m_currentSpeed = speed;
    Remember(name);
    return false;
  }
  m_playEndCB = how.callback;
  m_dstProcess = how.callBackProcess;
  if (!how.bForce && name == m_currentStateName) {
    // It may have been remembered without a model, and never begun.
    m_currentStateHash = HashedName(name).hash();
    SetAnimSpeed(speed);
    if (how.playAgain) {
      Play(name, 0, how.process);
      ShowAtOnce();
    }
    CheckAnimationLength();
    m_fAnimatorTotleTime = VInt::zero;
    return true;
  }

  if (how.isNoCullMode) SetAnimatorCullMode(CullingMode::AlwaysAnimate);
  if (!HasState(name)) {
    CheckAnimationLength();
    return false;
  }
  if (!m_model.animator->object()->isActive()) return false;

  const std::string previous = std::exchange(m_currentStateName, std::string(name));
  m_currentStateHash = HashedName(m_currentStateName).hash();
  SetAnimSpeed(speed);
  Begin(m_currentStateName, previous, how);
  ShowAtOnce();
  m_playAnimTime = 0;
  m_fAnimatorTotleTime = VInt::zero;
  m_fAnimatorLength = -1;
  Update(0);
  CheckAnimationLength();
  return true;
}

/// At once, or by a fade. The clocks are still those of the state that is left.
void AnimationContext::Begin(std::string_view name, const std::string& previous, const AnimationPlay& how) {
  const bool isIdle = name == "fight_idle" || name == "idle" || name == "stand";
  const bool isRecovering = previous == "standup" || previous == "roll" || previous.starts_with("vertigo");
  const bool wantsIdleFade = std::exchange(m_nextIdleFade, how.nextIdleFade);
  if ((name == "horse_run" && previous.starts_with("horse_attack")) ||
      (name.starts_with("gedang_run") && !previous.starts_with("gedang")) || name.starts_with("walk") ||
      (isIdle && (wantsIdleFade || isRecovering)))
    return CrossFade(name, previous == "npc_standby" || previous == "idle" ? kFadeFromRest : kFadeFromMotion);

  const float progress = GetNormalizedTime();
  if (name.starts_with("hitground"))
    return progress > 0.5f ? Play(name, 0, how.process) : CrossFade(name, kFadeToGround, 0, how.process);
  const bool fades = how.fade > 0 && progress >= how.fade && progress < 1 - how.fade;
  fades ? CrossFade(name, how.fade, 0, how.process) : Play(name, 0, how.process);
}

void AnimationContext::ShowAtOnce() const {
  ForDrivers([]<class Driver>(Driver& driver) {
    if constexpr (std::is_same_v<Driver, Animator>) driver.update(0);
  });
}

void AnimationContext::ResumeBeforeAnimation(bool bForce) {
  if (m_currentStateName.empty()) return;
  PlayAnimator(std::string(m_currentStateName), m_currentSpeed, {.bForce = bForce});
  if (const auto action = m_standAnimAction) guard([&] { action(); });
}

void AnimationContext::GoOnAt(float progress) {
  const VInt time = m_fAnimatorTotleTime;
  PlayAnimator(std::string(m_currentStateName), m_currentSpeed,
               {.process = progress, .callback = m_playEndCB, .callBackProcess = m_dstProcess, .bForce = true});
  m_fAnimatorTotleTime = time;
}

void AnimationContext::PlayParticialAnim(std::string_view name, int layer, float speed, float weight) {
  const Ptr<Animator>& animator = m_model.animator;
  if (!animator || layer >= animator->layerCount() || IsBakedAnim()) return;
  if (animator->hasState(name, layer)) {
    ForDrivers([&](auto& driver) { driver.speed = speed; });
    animator->play(name, layer);
  }
  if (!NeedUpdateLowAnimator()) return;
  m_low.animator->setLayerWeight(layer, std::clamp(weight, 0.f, 1.f));
  m_low.animator->play(name, layer);
}

void AnimationContext::Play(std::string_view stateName, int layer, float normalizedTime) {
  if (!stateName.empty()) ForDrivers([&](auto& driver) { driver.play(stateName, layer, normalizedTime); });
}

void AnimationContext::CrossFade(std::string_view stateName, float normalizedTransitionDuration, int layer,
                                 float normalizedTimeOffset) {
  if (!stateName.empty())
    ForDrivers(
        [&](auto& driver) { driver.crossFade(stateName, normalizedTransitionDuration, layer, normalizedTimeOffset); });
}

// ---- Time

void AnimationContext::Update(float deltaTime) {
  if (m_currentStateName.empty()) return;
  m_playAnimTime += m_currentSpeed * deltaTime;
  if (m_playEndCB && HasReachedCallBack()) std::exchange(m_playEndCB, nullptr)();
}

bool AnimationContext::HasReachedCallBack() {
  // Of somebody hidden the picture stands still, but not what he does.
  if (IsBakedAnim() ? !m_model.baked->enabled() : m_model.animator && !m_model.animator->enabled())
    return GetNormalizedTime() > m_dstProcess;
  if (IsBakedAnim()) {
    const BakedPlayer& baked = *m_model.baked;
    return baked.object()->isActive() && baked.length() > 0 && baked.normalizedTime() > m_dstProcess &&
           baked.playingState() == m_currentStateName;
  }
  if (!m_model.animator || !m_model.animator->object()->isActive()) return false;
  const AnimatorStateInfo state = m_model.animator->currentState();
  return state.length != 0 && state.normalizedTime > m_dstProcess && state.isName(m_currentStateName);
}

bool AnimationContext::CheckAnimationLength() {
  if (m_fAnimatorLength >= 0) return true;
  if (IsBakedAnim()) {
    m_fAnimatorLength = VInt(m_model.baked->length());
  } else if (!m_model.animator) {
    return false;
  } else if (LockStep::IsOn()) {
    m_fAnimatorLength = kLockStepLength;
  } else {
    AnimatorStateInfo state = m_model.animator->currentState();
    if (state.nameHash != m_currentStateHash) state = m_model.animator->nextState();
    // One that stands still does not tell its length.
    if (state.nameHash != m_currentStateHash || !std::isfinite(state.length)) return false;
    m_fAnimatorLength = VInt(state.length) * m_model.animator->speed;
  }
  return true;
}

VInt AnimationContext::GetNormalizedTimeLogic() {
  if (!CheckAnimationLength()) return m_fAnimatorTotleTime / kUnknownLength;
  return m_fAnimatorLength > 0 ? m_fAnimatorTotleTime / m_fAnimatorLength : VInt::One;
}

bool AnimationContext::IsStop(float time) {
  if (!m_model.animator) return false;
  if (m_currentStateName.empty()) return true;
  bool loops = false;
  float shown = 0;
  if (IsBakedAnim()) {
    loops = m_model.baked->wrapMode() == BakedPlayer::WrapMode::Loop;
    shown = m_model.baked->normalizedTime();
  } else if (m_model.animator->isActive()) {
    const AnimatorStateInfo state = m_model.animator->currentState();
    loops = state.loop;
    shown = state.normalizedTime;
  }
  if (loops ? std::abs(time) > 0.0001f && time < m_playAnimTime : GetNormalizedTime() >= 1) return true;
  return m_currentStateName == "huanjue_up" && shown >= 0.8f;
}

void AnimationContext::SetAnimSpeed(float speed) {
  m_currentSpeed = speed;
  ForDrivers([speed](auto& driver) { driver.speed = speed; });
}

void AnimationContext::PauseAnimation() {
  if (m_currentSpeed == 0) return;
  m_pauseAnimationSpeed = m_currentSpeed;
  SetAnimSpeed(0);
}

void AnimationContext::ResumeAnimation() {
  SetAnimSpeed(m_pauseAnimationSpeed);
}

// ---- States by what they mean

bool AnimationContext::IsHeroInCity() const { return IsPlayerActor && CacheLuaVariable::Shared().m_isInCity; }

bool AnimationContext::PlayIdle(float speed) { return PlayAnimator(IsHeroInCity() ? "stand" : "idle", speed); }

void AnimationContext::PlayPlayerIdle(int idleType, float speed) {
  if (IsHeroInCity()) return PlayMainCityIdle(speed);
  if (!PlayAnimator(idleType == ActorStateType::Block ? "gedang_end" : "idle_in", speed)) PlayAnimator("idle", speed);
}

void AnimationContext::PlayMove(float speed) {
  if (IsHeroInCity()) return PlayMoveInMainCity(speed);
  if (HasState("run_in")) return PlayMoveIn(speed);
  PlayAnimator("run", speed);
}

void AnimationContext::PlayMoveInMainCity(float speed) {
  if (HasState("stand_run_start")) return PlayMoveStartMainCity(speed);
  PlayAnimator("stand_run", speed);
}

void AnimationContext::PlaySprint(float speed) {
  if (!PlayAnimator("run2", speed)) PlayMove(speed);
}

bool AnimationContext::PlayPlayerBlock(float speed, float fade) {
  if (PlayAnimator("gedang_start", speed, {.fade = fade})) return true;
  PlayAnimator("gedang_loop", speed, {.fade = fade});
  return false;
}

bool AnimationContext::PlayDeath(bool forcePlay, float speed) {
  return (forcePlay || !IsInDownGroundAni()) && HasState("die") && PlayAnimator("die", speed);
}

void AnimationContext::PlayFromSide(std::string_view prefix, int hitPos, float speed) {
  if (static_cast<size_t>(hitPos) < std::size(kHitPositionNames))
    PlayAnimator(concat(prefix, kHitPositionNames[hitPos]), speed);
}

bool AnimationContext::PlayNpcStandAnim(std::string_view anim, const Delegate<void()>& action,
                                        const AnimMgrDelegate& callback) {
  m_standAnimAction = action;
  return PlayAnimator(anim, 1, {.callback = callback});
}

}  // namespace brelm
