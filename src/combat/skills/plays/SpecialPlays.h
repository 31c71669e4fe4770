#pragma once
#include "combat/skills/plays/SkillStatePlay.h"

namespace brelm {

/// Has its cut shots only where there is room for them and nobody else would have to watch.
class PeerlessSkillPlay : public SkillStatePlay {
 public:
  void Enter() override;
  /// Whether there is room in front of the actor. Only the first shot, with index 0, needs any.
  static bool PeerlessRayHitUnTransparentObject(SceneActor* actor, int index);

 private:
  void DoSkill() override;
};

/// A card is called out of the battle, or enters it.
class CardSwitchPlay : public SkillStatePlay {
 public:
  void Enter() override;
  void Leave(bool interrupt) override;
  void Replace() override;

 private:
  void DoSkill() override;
  SceneActor* GetArenaTarget() const;
  void FinishSwitch();
};

/// Onto the mount, or off it. It lasts one frame.
class RideSwitchPlay : public SkillStatePlay {
 public:
  bool IsFinish() override;

  /// Mount 0 with skill -1 takes the actor off its mount.
  static void RideSwitch(SceneActor* actor, int mountID, int skillID);
  static void RideSwitch(SceneActor* actor, int mountSpeciesID, const List<int>& geneList, int skillID, int suitId,
                         bool bChange);

 private:
  void DoSkill() override;
  int m_doFrame = -1;
};

/// Goes where the stick points.
class DodgeSkillPlay : public SkillStatePlay {
  void DoSkill() override;
};

/// Starts a combine skill, which from then on ends the combos of all who take part.
class CombineSkillPlay : public SkillStatePlay {
 public:
  void Leave(bool interrupt) override;

 private:
  void DoSkill() override;
  bool m_hasBegun = false;
};

}  // namespace brelm
