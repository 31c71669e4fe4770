#pragma once
#include "net/lockstep/actions/LockStepAction.h"

namespace brelm {

class SceneActor;

/// The death of an elite or a boss.
class LockStepMonsterDead : public LockStepAction {
 public:
  Ptr<CSPackageBody> GetActionString(const LockStepData& info, LockStepActionType eType) override;
  void RefreshAction(const LockStepActionData& info, int frame) override;
  void Release() override { m_killerDic.clear(); }

  /// Null when none was known, or it is gone.
  SceneActor* GetKillByDeadID(int64_t deadID) const;
  bool CheckHasDeadID(int64_t deadID) const { return m_killerDic.contains(deadID); }

 private:
  OrderedMap<int64_t, int64_t> m_killerDic;
};

/// Traps give and take buffs, and drops are used up.
class LockStepMonsterTrap : public LockStepAction {
 public:
  Ptr<CSPackageBody> GetActionString(const LockStepData& info, LockStepActionType eType) override;
  void RefreshAction(const LockStepActionData& info, int frame) override;
};

/// Somebody has walked into a trigger of the scene. Each goes off once in a battle.
class LockStepTrigger : public LockStepAction {
 public:
  Ptr<CSPackageBody> GetActionString(const LockStepData& info, LockStepActionType eType) override;
  void RefreshAction(const LockStepActionData& info, int frame) override;
};

/// A flight of the camera has ended.
class LockStepMoveCamera : public LockStepAction {
 public:
  Ptr<CSPackageBody> GetActionString(const LockStepData& info, LockStepActionType eType) override;
  void RefreshAction(const LockStepActionData& info, int frame) override;
};

/// What one player does to another in the boss room of a card contest. Nothing on other maps.
class LockStepBossRoomAction : public LockStepAction {
 public:
  Ptr<CSPackageBody> GetActionString(const LockStepData& info, LockStepActionType eType) override;
  void RefreshAction(const LockStepActionData& info, int frame) override;

 private:
  virtual void Apply(int64_t opPlayer, int64_t targetPlayer) = 0;
};

class LockStepBossRoomAttack : public LockStepBossRoomAction {
  void Apply(int64_t opPlayer, int64_t targetPlayer) override;
};
class LockStepBossRoomCancelAttack : public LockStepBossRoomAction {
  void Apply(int64_t opPlayer, int64_t targetPlayer) override;
};
class LockStepBossRoomCombine : public LockStepBossRoomAction {
  void Apply(int64_t opPlayer, int64_t targetPlayer) override;
};
class LockStepBossRoomCancelCombine : public LockStepBossRoomAction {
  void Apply(int64_t opPlayer, int64_t targetPlayer) override;
};
class LockStepPickUpBox : public LockStepBossRoomAction {
  void Apply(int64_t opPlayer, int64_t boxID) override;
};

}  // namespace brelm
