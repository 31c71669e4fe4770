#pragma once
#include "core/systems/TCoreSystem.h"

namespace brelm {

class PeerlessTeamEffects;
class SceneActor;

/// The Peerless of a whole team. Where several of the player's cards fight at once, those nearby with a full gauge join
/// the hero's: it is pushed clear of walls, they line up around it, all cast at once and hold still in their pose while
/// the camera circles them. It runs on the time of rendered frames.
class SyncPeerlessSys : public TCoreSystem<SyncPeerlessSys>, public IUpdateable, public IResetable {
 public:
  enum class SyncPeerlessState { None = 0, AdjustingMainPos = 1, Casting = 2, End = 3 };

  /// The player wants it, and the map allows it.
  static bool m_isOpen();
  /// Whether it could begin now. Chooses who would join.
  bool CheckCanCastSyncPeerless();
  void CastSyncPeerlessSkill();
  bool m_isCastingSysncPeerless() const { return m_state == SyncPeerlessState::AdjustingMainPos || m_isSlowSate; }
  /// Of the circle that the camera flies around those who have joined.
  static float GetCameraRadius();
  void EndCameraRotate();
  /// Stops at once: speed, AI, hidden actors and effects are as before, and nobody is remembered.
  void ResetSyncPeerlessState();

  void Init() override;
  void Update() override;
  void Reset() override { ResetSyncPeerlessState(); }
  void Release() override;

  SyncPeerlessState m_state = SyncPeerlessState::None;
  bool m_isSlowSate = false, m_isCameraRotating = false;

 private:
  /// When one actor holds still, in seconds since all began to cast.
  struct CardSlowState {
    LifePtr<SceneActor> m_actor;
    float m_slowStartTime = 0, m_slowEndTime = 0, m_recoverTimeCount = 0;
  };

  List<SceneActor*> JoiningCards() const;
  /// With the hero first.
  List<SceneActor*> TeamOf(SceneActor& hero) const;
  bool GetCanCastSyncPeerlessCards(const SceneActor& hero);
  bool AdjustMainPos(SceneActor& hero);
  void BeginCasting(SceneActor& hero);
  void UpdateCasting(SceneActor& hero);
  void EnableAI(bool enable) const;
  void SetSlowTime(SceneActor& hero);
  void SetSlowSate();
  void Finish();
  void OnSetupChange(const Ptr<Object>&, const Ptr<Object>&);
  void OnBossComing(const Ptr<Object>& isComing, const Ptr<Object>&);

  List<LifePtr<SceneActor>> m_canCastSyncPeerlessCards;
  List<CardSlowState> m_slowStates;
  Ptr<PeerlessTeamEffects> m_effects;
  float m_myCardMaxDis = 10, m_cameraRotateMaxTime = 3;
  float m_moveTimeCount = 0, m_slowStateTimeCount = 0, m_cameraRotateTimeCount = 0, m_maxSlowTime = 0;
};

}  // namespace brelm
