#pragma once
#include "battle/BaseSceneComponent.h"
#include "engine/base/Containers.h"
#include "engine/math/Vector3.h"

namespace brelm {

struct SCPackage;

/// Players on a shared map see each other walk, without lockstep: the hero's place is noted every second and sent every
/// third, if he has moved; the others run to where the server says that they are.
///
/// On the wire places are in hundredths of a unit.
class SceneSyncComponent : public BaseSceneComponent {
 public:
  void Init() override;
  void Release() override;
  void Enter() override;
  void QuickEnter() override { Enter(); }
  /// The main city hears where the hero has left it.
  void Leave() override;
  void Update() override;
  bool isUpdate() const override { return true; }

  bool needSyncHeroPos() const { return m_needSyncHeroPos; }
  /// Switching it off drops what has not been sent.
  void SetNeedSyncHeroPos(bool isNeeded);
  /// The next frame sends the hero's place, also if he has not moved.
  void SetNeedSend() { m_justNeedSend = true; }

 private:
  void SendNow();
  void CollectionPos();
  void SyncMove();
  void OnPlayerMove(const Ptr<SCPackage>& push);
  void OnPlayer_Leave_Enter_Move(const Ptr<Object>& actorID, const Ptr<Object>& position);

  bool m_needSyncHeroPos = false, m_justNeedSend = false;
  /// Its map is over: one that nobody releases must not lead the players of the next.
  bool m_hasLeft = false;
  float m_posTimer = 0, m_syncMoveTimer = 0;
  /// The last place that was sent, and those noted since.
  Vector3 m_lastPos;
  List<Vector3> m_lastPosList;
};

}  // namespace brelm
