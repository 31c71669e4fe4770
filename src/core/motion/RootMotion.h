#pragma once
#include "math/VInt2.h"

namespace brelm {

class AnimationMoveClipInfo;
class AnimationMoveExportInfo;
struct KeyFrameData;

/// How far an actor's present state has come, and how far it has carried him, from the baked data of his weapon set.
/// There are two clocks: the logic's runs by ticks and is the same on every client, the view's runs by frames. Without
/// such data a state lasts 2 seconds; only shared battles go by that.
class RootMotion {
 public:
  /// Between the keys straight; before the first and after the last it stays.
  static VInt2 EvaluateAnimationMove(const List<KeyFrameData>& keys, VInt sampleTime);

  /// During the first `fade` seconds of the clip the actor is not carried.
  void Start(std::string_view state, VInt speed, VInt fade);
  void UpdateLogic(VInt deltaTime);
  void Update(float deltaTime);
  /// In seconds, whatever plays now.
  VInt LengthOf(std::string_view state) const;
  /// Since the call before: x to the actor's side, y forward.
  VInt2 TakeLogicMove();
  Vector2 TakeViewMove();

  /// None for an actor without baked data.
  Ptr<AnimationMoveExportInfo> m_animationMoveInfo;
  /// None for a state without a clip, which is over after one tick.
  Ptr<AnimationMoveClipInfo> m_curAnimationMoveClip;
  /// That of the state which was begun last; 0 before the first.
  int32_t m_curStateHash = 0;
  VInt m_normalizedTimeLogic;
  VInt m_animationSpeed, m_animationSpeedLogic;

 private:
  bool IsFading(VInt time) const {
    return time == VInt::zero || (m_moveCrossFadeTime > 0 && time < m_moveCrossFadeTime);
  }

  VInt m_animationTimeLogic, m_animationTime, m_moveCrossFadeTime;
  VInt2 m_lastAnimationMoveLogic;
  Vector2 m_lastAnimationMove;
};

}  // namespace brelm
