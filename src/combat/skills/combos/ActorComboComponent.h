#pragma once
#include <optional>

#include "actors/components/SceneActorComponent.h"
#include "combat/skills/combos/ComboState.h"
#include "records/Record.h"

namespace engine {
class ScriptTable;
}  // namespace engine

namespace brelm_resource {
struct ResCombo;
}  // namespace brelm_resource

namespace brelm {

class ActiveSkillData;
class ActorSkill;
class CCombo;
class CSkill;

/// What the skill state tells about a combo.
enum class SkillStep { Enter = 0, Leave = 1 };

/// Turns keys into combos. It chooses the row by conditions and priority, holds back a key that comes too early, and
/// asks the state machine for the skill state. When that really begins, it starts the cooldown and pays the costs.
///
/// A key that cannot be played is dropped in silence.
class ActorComboComponent : public SceneActorComponent {
 public:
  /// The key is a replay of one that has waited if `isCacheKey`. Forced keys do not wait for the running combo.
  void PushComboByInputKey(const std::string& key, bool isRelease = false, bool isForce = false,
                           const Ptr<Object>& data = nullptr, bool isCacheKey = false, bool ignoreGameState = false,
                           bool fromAI = false);
  /// Whether the key would be played now.
  bool CheckSkillKeyInput(const std::string& key, bool isRelease = false, const Ptr<Object>& data = nullptr,
                          bool isCacheKey = false);
  /// The skill that the key would begin now, or none. One player alone may ask: it leaves no trace.
  Ptr<CSkill> SkillOfKey(const std::string& key);
  /// The skill gets the data of the last key, not this.
  void PushComboBySkillID(int skillID, bool isRelease = false, const Ptr<Object>& data = nullptr,
                          bool skipSkillState = false);
  /// Without any test.
  void ForceToPlayCombo(const Ptr<ResCombo>& row, bool isRelease);
  /// Plays the attack beside whatever the actor is doing.
  void PushComboSkipSkillState(const Ptr<CCombo>& combo, const std::string& key, bool skipSkillState);
  void UpdateComboPlay(SkillStep step, bool isForce, const Ptr<CCombo>& combo);

  // ---- Combos, borrowed from AttackComboMgr; none when no row passes or the skill is not learned
  /// For the last key.
  Ptr<CCombo> GetComboByInputKey(bool isForce, bool fromAI);
  /// With `ignoreConditions` the last row serves when none passes.
  Ptr<CCombo> GetComboBySkillID(int skillID, bool ignoreConditions);
  /// An NPC without such keys answers "B" with its rows "1" to "6", and "D" with those of "7". Empty without rows.
  List<Ptr<ResCombo>> GetComboListByKey(const std::string& key);
  /// Whether an actor of that kind has combos of that begin id built ahead.
  static bool NeedInitCombo(bool isMyCard, bool isAssist, int begin);

  const Ptr<CCombo>& CurrCCombo() const { return m_currentCombo; }
  const std::string& m_curComboKeyInputChain() const { return m_comboState.m_skillKeyInputChain; }
  /// Also true without a combo.
  bool CheckIsInParitcalHitTime() const;
  /// The next key counts as pressed in a sprint.
  void SetForcePassMoveStateCheck() { m_comboState.m_froceSetMoveType = EMoveType::FullSpeedRun; }

  // ---- Cooldowns, in seconds. None is shorter than one.
  /// The table's; 0 for a key without one.
  VInt GetComboCD(const std::string& key) const;
  /// Negative once it is over.
  VInt GetComboCDLeft(const std::string& key) const;
  /// Changes the key's later cooldowns by seconds or by a ratio.
  void AddComboCD(const std::string& key, VInt value, bool isFix, bool isPercent);
  void ReduceSkillCD(const std::string& key, VInt time);
  /// The present combo has cost nothing.
  void RevertComboConsume();

  // ---- What a card learns during a battle
  /// The previous extra skills go before the new ones come. Any table may be none.
  void ChangeTacticCombo(const Ptr<ScriptTable>& comboIDs, const Ptr<ScriptTable>& exSkills,
                         const Ptr<ScriptTable>& previousExSkills);
  void AddExSkill1(int exSkillID);
  void RemoveExSkill1(int exSkillID);

  // ---- Called by the actor
  int UpdatePriority() const override { return 9; }
  void Initialize() override;
  void UnInitialize() override;
  void InitData(const Ptr<CreateActorParam>& data) override;
  void UpdateLogic(VInt deltaTime) override;

 private:
  struct InputKeyData {
    std::string m_key;
    bool m_isRelease = false;
    Ptr<Object> m_data;
    bool m_isCacheKey = false;
  };
  /// Whether the caller is part of the logic that all players of a lockstep battle run.
  enum class Asker { Logic, LocalProbe };

  void ReplaceSkillSet(const Ptr<ActorSkill>& skills);
  void ForgetCasts();
  void PreInitCombo(bool isMyCard, bool isAssist);
  int LevelOf(int begin, int cardID) const;
  int ReplacedSkill(int skillID);
  Ptr<ResCombo> ChooseRow(const List<Ptr<ResCombo>>& rows, Asker asker) const;
  Ptr<CCombo> ChooseCombo(bool fromAI, Asker asker);
  Ptr<CCombo> TakeCombo(const ResCombo& row);
  bool AcceptsInput(bool fromAI, Asker asker, Ptr<CCombo>& combo);
  bool ChekInputTime(bool mayWait);
  bool IsSilenced(const CCombo& combo) const;
  bool DropIfSilenced(const Ptr<CCombo>& combo);
  void RaiseSkillEvent(const Ptr<CCombo>& combo, bool isRelease, bool isForce, bool ignoreGameState);
  void EnterCombo(const Ptr<CCombo>& combo, bool isForce);
  void ExitCombo();
  void Pay(const CCombo& combo, const std::string& key);
  void PushComboCD(const std::string& key);
  void TellHeroCombo(const Ptr<CCombo>& combo, bool isForce);
  void TellSkippedCombo(const CCombo& combo, const std::string& key);
  void UpdateVibration();

  Ptr<ActorSkill> m_actorSkillInfo;
  Ptr<ActiveSkillData> m_activeSkillData;
  ComboState m_comboState;
  /// The key that is being handled, and the one that waits.
  InputKeyData m_curInput, m_cacheInput;
  Ptr<CCombo> m_currentCombo;
  OrderedMap<std::string, VInt> m_fixComboCDDic, m_percentComboCDDic;
  /// The start of the window of vibration that the combo is still in.
  std::optional<int> m_currentVibrationStartTime;
};

}  // namespace brelm
