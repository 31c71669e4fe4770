#pragma once
#include <map>

#include "combat/summons/SummonConfig.h"
#include "core/pools/ObjectPool.h"
#include "core/systems/TCoreSystem.h"
#include "records/Record.h"

namespace brelm_resource {
struct ResBulletEffect;
}

namespace brelm {

class FlyBullet;
class SummonItem;

/// What happens to a shooter's bullets of one tag when there are too many.
enum class TapTopLimitEffect { StopAdd = 0, RemoveOldBullet = 1, RefreshLifeTime = 2 };

/// Everything that was summoned or shot: takes it from the pools, steps it, and takes it back.
///
/// A step first applies the bullets' hits that are due and returns what has ended since the last one. What is summoned
/// during a step waits for the next. All summons end with the dungeon, endless ones when their summoner leaves sight.
class SummonItemManager : public TCoreSystem<SummonItemManager>, public IUpdateable {
 public:
  using Items = List<Ptr<SummonItem>>;

  SummonItemManager();
  ~SummonItemManager() override;
  void Init() override;
  void Release() override;

  /// A new summon, still without model and collider. None for an unknown kind, a missing summoner, and a bullet whose
  /// rows do not describe one.
  Ptr<SummonItem> AddSummonControll(SummonAIType type, const SummonConfig& config);
  /// One tick of a lockstep battle.
  void UpdateLogic(VInt deltaTime, int frame);
  /// Moves the models; outside lockstep battles it is the step, too.
  void Update() override;
  /// Ends them all.
  void StopSummonItem();
  /// The scene is left: nothing stays, no queued hit either. At a restart the models are gone already.
  void Clear(bool recycleModels = true);
  /// In the order in which they came, those that have ended since the last step included.
  const Items& AllSummons() const { return m_allSummons; }

  // ---- Volleys. The next one takes this id plus one.

  int GroupID() const { return m_groupID; }
  /// The oldest that lives, and all that do; none when there is none.
  Ptr<SummonItem> GetSummonByGroupID(int groupID) const;
  const Items* GetSummonGroupByID(int groupID) const { return m_groupBullets.get(groupID); }

  // ---- Tags

  /// Whether the shooter may have one more bullet of the row's tag; may end or refresh the older ones.
  bool CheckCanAddBullet(const ResBulletEffect& row, SceneActor* shooter);
  Ptr<FlyBullet> GetBulletByTag(int64_t serialID, int tag) const;
  const Items* GetAllBulletByTag(int64_t serialID, int tag) const;

  // ---- For a summon that ends, while it still has its AI

  void RemoveBulletFromTapDic(SummonItem& item);
  void OnDestroySummonItem(SummonItem& item);

 private:
  void OnCreateSummonItem(const Ptr<SummonItem>& item, const SummonConfig& config);
  void RemoveSumItemFromGroup(SummonItem& item);
  static bool TopLimitTagEffect(Items bullets, TapTopLimitEffect stack, int topLimit);
  void BeginStep();
  void Drain();
  void HandleStop(const Ptr<Object>& param1, const Ptr<Object>& param2);
  void HandleActorOutSight1(const Ptr<Object>& actor, const Ptr<Object>& param2);

  Items m_allSummons, m_needDeleteSummons;
  std::map<SummonAIType, ObjectPool<SummonItem>> m_summonItemPoolDic;
  /// By the shooter's serial id and the tag.
  std::map<std::pair<int64_t, int>, Items> m_summonTapDic;
  OrderedMap<int, Items> m_groupBullets;
  int m_groupID = 0;
};

}  // namespace brelm
