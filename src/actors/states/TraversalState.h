#pragma once
#include "actors/states/machines/ActorState.h"

namespace brelm {

/// What jumping and climbing share. The actor leaves the ground, and nothing but another jump or climb, or a clash, may
/// interrupt it. Rendered frames and the model's animator drive it; the logic position follows the view.
class TraversalState : public ActorState {
 public:
  void Create() override { StateLeaveTransit(ActorStateType::All & ~GetStateType(), &Never); }

 protected:
  void Dismount();
  void HideShadow();
  /// If it is hidden.
  void ShowShadow();
  /// Straight to the animator.
  void CrossFade(std::string_view state, float transition);
  void Play(std::string_view state, float fade = 0);
  /// The animator shows that state, and has come so far in it. A model without the state is past it at once, or the
  /// actor would hang in the air for ever.
  bool HasPlayed(std::string_view state, float progress) const;
  bool IsShowing(std::string_view state) const;
  /// Lines the followers up so far ahead of the actor: one in the middle, the others to its right and left.
  void PlaceFollowers(float ahead);

 private:
  bool m_isShadowHidden = false;
  /// What the animator was asked for last.
  std::string m_askedState;
};

}  // namespace brelm
