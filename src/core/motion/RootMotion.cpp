/*
 * Samples a clip's baked displacement on two clocks and hands out the difference from the sample
 * before. `Start` resets both clocks and both remembered samples. After that `UpdateLogic` and
 * `Update` each advance their own clock, and `TakeLogicMove` and `TakeViewMove` read it, so a take
 * without an advance in between yields zero.
 */
#include "core/motion/RootMotion.h"

#include "core/motion/AnimationMoveExportTool.h"
#include "engine/animation/HashedName.h"

namespace brelm {

namespace {

constexpr VInt kLengthWithoutData = 2;

}  // namespace

VInt2 RootMotion::EvaluateAnimationMove(const List<KeyFrameData>& keys, VInt sampleTime) {
  if (keys.empty()) return VInt2::zero;
  // The first key strictly later than the time, so the keys must be sorted. Of several keys with
  // one time the last counts, and the divisor below stays above zero.
  const auto next = std::ranges::find_if(keys, [&](const KeyFrameData& key) { return key.m_time > sampleTime; });
  if (next == keys.begin()) return {next->m_valueX, next->m_valueZ};
  const KeyFrameData& last = *(next - 1);
  if (next == keys.end()) return {last.m_valueX, last.m_valueZ};
  // With keys at 1 and 3 seconds, a time of 1.5 gives 0.5 / 2 = 0.25, a quarter of the way.
  const VInt part = (sampleTime - last.m_time) / (next->m_time - last.m_time);
  return {VInt::Lerp(last.m_valueX, next->m_valueX, part), VInt::Lerp(last.m_valueZ, next->m_valueZ, part)};
}

void RootMotion::Start(std::string_view state, VInt speed, VInt fade) {
  // An empty state keeps the earlier hash, so an actor without baked data still gets the default
  // length in `UpdateLogic`.
  if (!state.empty()) m_curStateHash = HashedName(state).hash();
  m_curAnimationMoveClip =
      state.empty() || !m_animationMoveInfo ? nullptr : m_animationMoveInfo->m_states.valueOr(m_curStateHash, nullptr);
  m_lastAnimationMoveLogic = VInt2::zero;
  m_lastAnimationMove = Vector2::zero;
  m_animationTimeLogic = m_animationTime = m_normalizedTimeLogic = VInt::zero;
  m_moveCrossFadeTime = fade;
  m_animationSpeed = m_animationSpeedLogic = speed;
}

void RootMotion::UpdateLogic(VInt deltaTime) {
  const bool hasLength = m_curAnimationMoveClip || (!m_animationMoveInfo && m_curStateHash != 0);
  // The quotient may overshoot for one tick: 1.5 s plus a tick of 1 s over a length of 2 gives
  // 1.25. The next call sets it to one and leaves the clock alone.
  if (!hasLength || m_normalizedTimeLogic >= VInt::One) {
    m_normalizedTimeLogic = VInt::One;
    return;
  }
  m_animationTimeLogic += deltaTime * m_animationSpeedLogic;
  m_normalizedTimeLogic =
      m_animationTimeLogic / (m_curAnimationMoveClip ? m_curAnimationMoveClip->m_length : kLengthWithoutData);
}

void RootMotion::Update(float deltaTime) {
  if (m_curAnimationMoveClip) m_animationTime += VInt(m_animationSpeed.scalar() * deltaTime);
}

VInt RootMotion::LengthOf(std::string_view state) const {
  if (!m_animationMoveInfo) return kLengthWithoutData;
  const Ptr<AnimationMoveClipInfo> clip = m_animationMoveInfo->m_states.valueOr(HashedName(state).hash(), nullptr);
  return clip ? clip->m_length : VInt::zero;
}

VInt2 RootMotion::TakeLogicMove() {
  if (!m_curAnimationMoveClip) return VInt2::zero;
  const VInt2 sample = EvaluateAnimationMove(m_curAnimationMoveClip->m_keys, m_animationTimeLogic);
  // The sample is remembered even while fading, otherwise the swallowed distance would come as a
  // jump afterwards. With a fade of 0.5 and samples of 1 at 0.25 s and 3 at 0.5 s, the calls give
  // 0 and then 2.
  const VInt2 last = std::exchange(m_lastAnimationMoveLogic, sample);
  return IsFading(m_animationTimeLogic) ? VInt2::zero : sample - last;
}

Vector2 RootMotion::TakeViewMove() {
  if (!m_curAnimationMoveClip) return Vector2::zero;
  const Vector2 sample = EvaluateAnimationMove(m_curAnimationMoveClip->m_keys, m_animationTime).vec2();
  const Vector2 last = std::exchange(m_lastAnimationMove, sample);
  return IsFading(m_animationTime) ? Vector2::zero : sample - last;
}

}  // namespace brelm
