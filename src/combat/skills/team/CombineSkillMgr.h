#pragma once
#include "core/systems/TCoreSystem.h"

namespace brelm {

class CardActor;
class CombineSkill;
class CombineSkillCastInstance;
class SceneActor;

/// The skills that several of the player's cards cast together, and the rage that pays for them. One is cast at a time,
/// by rendered frames on the actor clock; lockstep battles have none.
class CombineSkillMgr : public TCoreSystem<CombineSkillMgr>, public IUpdateable, public IResetable {
 public:
  /// Whether the cards hold all members of some combine skill of the caster.
  bool CanCastCombineSkill(CardActor* caster, const List<CardActor*>& cards, bool checkRageEnough) const;
  /// Ends the one that runs and starts this. Tells who takes part: nobody without such a skill or without cards.
  List<SceneActor*> CastCombineSkill(int skillID, const List<CardActor*>& cards);
  /// The roles of each of the caster's skills.
  List<List<uint32_t>> GetCombineSkillRequireMember(uint32_t casterRole) const;
  /// Whose attributes the hits of the running skill use.
  SceneActor* GetCurCombinSkillCaster() const;

  // ---- The rage, from 0 to its maximum. The windows hear of changes once a frame.
  int GetCurrentCombineSkillRage() const { return m_curCombineSkillRage; }
  float GetCurrentCombineSkillRageProgress() const;
  void ChangeCombineSkillRage(int delta, bool isCastSkillAddRage);
  void SetCombineSkillRage(int value, bool isCastSkillAddRage);
  void FillCombineValue();

  /// Ends the one that is being cast; no rage is left.
  void Clear();

  /// Builds the skills anew from their table.
  void Init() override;
  void Update() override;
  void Reset() override;
  void Release() override;

 private:
  void ForceLeave();
  void OnLevelState(const Ptr<Object>& state, const Ptr<Object>&);
  void OnWorldBossState(const Ptr<Object>& state, const Ptr<Object>&);

  int m_maxCombineSkillRage = 3000, m_curCombineSkillRage = 0;
  bool m_needSendUIMsg = false, m_isCastSkillAddRage = false;
  Ptr<CombineSkillCastInstance> m_curCastingSkill;
  OrderedMap<int, Ptr<CombineSkill>> m_combineSkillDic;
  OrderedMap<uint32_t, List<Ptr<CombineSkill>>> m_combineSkillActorDic;
};

}  // namespace brelm
