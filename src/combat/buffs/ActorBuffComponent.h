#pragma once
#include <initializer_list>
#include <string>
#include <string_view>
#include <utility>

#include "actors/components/SceneActorComponent.h"
#include "combat/buffs/BuffImmunity.h"
#include "combat/buffs/BuffKinds.h"
#include "combat/buffs/BuffSelector.h"
#include "combat/buffs/SharedHolds.h"
#include "math/VInt.h"
#include "net/lockstep/CFrameData.h"
#include "records/Record.h"
#include "schema/enums/BuffEffectType.h"

namespace brelm_resource {
struct ResBuff;
}  // namespace brelm_resource

namespace brelm {

class BaseBuff;
class Buff;
class BuffBaseData;
class MonsterData;
class SceneActor;
struct ActorBuffAddEvent;
struct ActorShieldBrokenEvent;
struct BuffItem;
struct CreateActorParam;

/// The buffs of one actor: it decides which take hold, merges them with those that stand, ticks and removes them.
///
/// Buffs add and remove buffs while they run, their own included. Whatever is removed while the container is at work
/// ends at once, but stays in the list until that work is done. Buffs of the dead and of those out of sight stand
/// still.
class ActorBuffComponent : public SceneActorComponent, public BuffImmunity {
 public:
  /// For the removals: the whole buff.
  static constexpr int kAllStacks = -1;

  /// What the buffs that execute or wait add up to.
  struct Masks {
    List<int> types, ids;
    /// Bit (kind mod 32).
    int32_t kinds = 0;
  };

  // ---- Adding
  /// Lands on this actor, on others around it or on both, as the row says. Refusals are silent.
  void HandleAddTargetBuff(const ActorBuffAddEvent& add);
  /// Those of the monster's data, the card's bonuses, super armour.
  void SendBirthBuff(const Ptr<MonsterData>& monsterData);
  /// Everything goes, and the birth buffs come again.
  void ResetBirthBuff();
  /// Those of the monster's data that have gone come again, and everything else stays.
  void RestoreBirthBuffs();
  /// This card leaves the field for that one.
  void HandleSwitchBuff(SceneActor* incoming);
  /// Those that wait for a death fire, and everything goes.
  void HandleDeath();

  // ---- Removing; a buff ends when it has no stack left. No source stands for any. Single stacks are taken from those
  // that `GetBuffs` names
  void RemoveBuff(const Ptr<Buff>& buff);
  void RemoveBuff(int index);
  void RemoveBuffs(const BuffSelector& buffs, SceneActor* source = nullptr, int stackCount = kAllStacks);
  void RemoveBuffByID(int id, int stackCount = kAllStacks) { RemoveBuffByID(id, nullptr, stackCount); }
  void RemoveBuffByID(int id, SceneActor* source, int stackCount) {
    RemoveBuffs({BuffSelector::By::Id, id}, source, stackCount);
  }
  /// Immunities and cooldowns as well, and what the end of a buff would bring this actor.
  void ClearAllBuff();

  /// The server says that the area of a waiting buff is reached.
  void ConfirmArea(int id);

  // ---- Asking. A buff that has ended counts as long as one of its effects runs on. One that only waits to hand itself
  // on (`Buff::OnlyHandsOn`) can be told by its id alone, and is meant where no copy works
  /// With those that have ended, until they have been taken out.
  const List<Ptr<Buff>>& BuffList() const { return m_buffList; }
  const List<Ptr<BuffBaseData>>& BuffBaseDataList() const { return m_buffBaseDataList; }
  bool Constains(int id) const;
  /// The first with that id.
  Ptr<Buff> GetBuffById(int id) const;
  Ptr<Buff> GetCurBuffById(int id) const { return GetBuffById(id); }
  List<Ptr<Buff>> GetBuffs(const BuffSelector& buffs) const;
  List<Ptr<Buff>> GetAllBuffById(int id) const { return GetBuffs({BuffSelector::By::Id, id}); }
  /// The first effect at work of that kind, or of exactly that class.
  Ptr<BaseBuff> GetValidBuff(BuffEffectType kind) const;
  Ptr<BaseBuff> GetValidBuffByType(const std::type_info& type) const;
  /// Gathered once per frame, and again after a buff has come.
  const Masks& GetMasks() const { return m_masks.ReturnValue(true); }
  /// The formula value of a birth buff.
  int GetExSkillBuffFormualValue(int id) const;
  static List<SceneActor*> GetHeroActorsByCountryIndex(int countryIndex);

  // ---- Events for the conditions
  /// An actor out of sight hears none.
  void SendTriggerEvent(TriggerBuffType type, std::initializer_list<int> parameters = {}, SceneActor* other = nullptr);

  // ---- Resistance against control
  static BuffKangXingType GetBuffKangXingTypeByBuff(const List<int>& buffTypes);
  /// The share of its time that such a buff keeps, 0 to 1.
  VInt GetBuffKangXingValueByEnumType(BuffKangXingType type) const;
  /// The shortened time. If too little is left, the buff that is being added is refused. Endless stays endless.
  VInt GetLastTimeByTime(VInt time, BuffKangXingType type);

  // ---- For the effects
  /// One entry for each buff.
  const List<Ptr<BaseBuff>>& InEffectAdjustBuffList() const { return m_inEffectAdjustBuffList; }
  void AddInEffectAdjustBuff(const Ptr<BaseBuff>& effect);
  void RemoveInEffectAdjustBuff(const Ptr<BaseBuff>& effect) { m_inEffectAdjustBuffList.remove(effect); }
  SharedHolds& Holds() { return m_holds; }

  // ---- For developers
  static void AppendLog(std::string_view text);
  static void AppendLog(int64_t number);
  static void AppendLineLog(std::string_view text);
  /// What was appended; it is forgotten.
  static std::string GetLogStr();
  static void WriteLog(const std::string& text);
  static void ReloadBuffTables();

  void Initialize() override;
  void UnInitialize() override;
  /// The carrier's model has come.
  void ShowBuffs();
  /// The looks of his model again: he has another weapon in his hands, or one look has ended and uncovers the others.
  void ShowLooks();
  void OnActorInSight() override;
  void OnActorOutSight() override;
  void InitData(const Ptr<CreateActorParam>& data) override;
  void OnStartLogic() override;
  void UpdateLogic(VInt deltaTime) override;

 private:
  /// While one lives, nothing leaves the list.
  class AtWork {
   public:
    explicit AtWork(ActorBuffComponent& container);
    ~AtWork();

   private:
    const Ptr<ActorBuffComponent> m_container;
  };
  /// The time of the last add, by the buff's id or by its source.
  using Cooldowns = OrderedMap<int, VInt>;

  // BuffAdding.cpp
  /// A buff that stood on another actor comes to this one alone, whomever its row names.
  void TakeOver(const ActorBuffAddEvent& add);
  void Spread(const ResBuff& row, const ActorBuffAddEvent& add);
  void AttachBuff(const ResBuff& row, const ActorBuffAddEvent& add);
  void HandleAddBuff(const ActorBuffAddEvent& add);
  bool CheckCanAddBuff(const Buff& buff);
  static bool CheckBuffNoCD(Cooldowns& cooldowns, int key, VInt cooldown);
  bool MergeWithStanding(const Ptr<Buff>& buff);
  void ReplaceBuff(BuffStackType type, const Ptr<Buff>& standing, const Ptr<Buff>& buff);
  void HandleGroupBuff(const Ptr<Buff>& standing, const Ptr<Buff>& buff);
  void StartNewBuff(const Ptr<Buff>& buff, VInt startTime);
  void AddBuffToList(const Ptr<Buff>& buff);
  void DispatchCheckExeTriggerBuffWithGetBuffEvent(const Buff& buff);

  void TellResistance(BuffKangXingType type) const;
  void AddBirthBuff(const BuffItem& item);
  void AddToOwner(int buffId);
  void AddCardBonusBuffs();
  void OnSwitchActor(const Ptr<Object>&, const Ptr<Object>&) { AddCardBonusBuffs(); }
  void UpdateBuff(const Ptr<Buff>& buff);
  /// Outside the tick.
  static void UpdateAtOnce(Buff& buff);
  void ReportArea(Buff& buff);
  void OnShieldBroken(const ActorShieldBrokenEvent& event);
  template <class Test>
  void RemoveStacks(int stackCount, Test matches);
  template <class Test>
  Ptr<BaseBuff> FirstEffectWhere(Test matches) const;
  Masks GatherMasks() const;
  void FlushRemovals();
  void CheckLogAttribute();
  void LogAttributes(int timer);

  /// In the order in which they came, index for index.
  List<Ptr<Buff>> m_buffList;
  List<Ptr<BuffBaseData>> m_buffBaseDataList;
  int m_workDepth = 0;
  List<Ptr<Buff>> m_readyRemoveBuffs;
  /// With the stacks that they hand on.
  List<std::pair<Ptr<Buff>, int>> m_firedBuffs;

  Cooldowns m_shareBuffCDDic;
  OrderedMap<int, Cooldowns> m_buffCDDic;
  /// The verdict of the last resistance check.
  bool m_isCanBuffEffect = true;
  CFrameData<Masks> m_masks{[this] { return GatherMasks(); }};
  SharedHolds m_holds;
  List<Ptr<BaseBuff>> m_inEffectAdjustBuffList;
  OrderedMap<int, int> m_DicExSkillFormual;
  bool m_isBirthBuffWorked = false, m_isNeedUpdate = false, m_isNeedLogAttrib = false;
  /// What the end of a buff would add is refused: to anybody, as the actor goes, or only to him.
  bool m_isClosing = false, m_isClearing = false;
};

}  // namespace brelm
