#pragma once
#include <bitset>
#include "battle/display/ShowActorBaseRule.h"

namespace brelm {

/// Every player is a viewer, by logic positions, so that all clients have the same monsters in view. All else is shown
/// at once. When the budget is full a monster that nobody sees gives way, and failing that an unhurt, distant one that
/// only players see who have their share already.
class MultiPlayerShowActorRule : public ShowActorBaseRule {
 public:
  void Update() override;
  void Clear() override;
  void UpdateQualitySet() override {}
  void AddPlayer(BaseSceneActor* actor) override;
  bool RemoveActorFromInViewAndReady(EnumActorViewType type, BaseSceneActor* actor) override;
  bool CheckCanEnterViewOnNotInView(BaseSceneActor*) override { return false; }

 protected:
  explicit MultiPlayerShowActorRule(int playerNum) : m_playerNum(playerNum) {}

 private:
  /// A bit for each player, given as he comes and kept wherever he stands in the list.
  using Viewers = std::bitset<32>;
  struct Player {
    /// The card that fights for him.
    LifePtr<BaseSceneActor> actor;
    int64_t rid;
    /// Of his first card.
    int64_t uniqueID;
    int bit;
    VInt3 position;
    int seenMonsters = 0;
  };
  /// Exists while somebody sees the monster.
  struct MonsterInViewData {
    Viewers m_viewFlag;
    /// Within 7 m of a player.
    bool isClose = false;
  };
  /// Monsters in view that could go.
  struct Spare {
    Actors unseen, unhurt;
  };

  void UpdateQualitySetHandle() override;
  void HandleMoreViewActor(int inViewCount) override;
  void UpdateInViewActorsHandle(int inViewCount) override;
  bool CheckCanOutSightRemove(const BaseSceneActor& actor) const override { return !IsInAction(actor); }
  bool InViewActorsAdd(EnumActorViewType type, BaseSceneActor* actor) override;
  void UpdateActorShowStateHandle(BaseSceneActor& actor, const Vector3& viewer) override;

  Viewers ViewersOf(const BaseSceneActor& monster) const {
    return m_monsterReadyViewDic.valueOr(monster.m_uniqueID, {}).m_viewFlag;
  }
  void CountSeen(Viewers viewers, int change);
  /// Null when nobody sees it.
  const MonsterInViewData* RefreshMonsterInViewData(BaseSceneActor& monster, bool updateCounts);
  void RefreshShowActors();
  Spare UpdateCanRemoveActors();
  bool TakeOutOfView(BaseSceneActor* monster);
  /// Takes out up to so many of them that are not in action, and tells how many.
  int RemoveOutViewActorsFromInViewActors(Actors& monsters, int most);
  void AddActorsToInViewActors(Spare& spare, int inViewCount);
  BaseSceneActor* ChooseReplaced(Spare& spare, const BaseSceneActor& candidate, int share) const;
  void RefreshActorsShowState(const Vector3& viewer);

  const int m_playerNum;
  /// By unique id.
  List<Player> m_playerArray;
  OrderedMap<int64_t, MonsterInViewData> m_monsterReadyViewDic;
};

struct FivePlayerShowActorRule : MultiPlayerShowActorRule {
  FivePlayerShowActorRule() : MultiPlayerShowActorRule(5) {}
};

struct TwoPlayerShowActorRule : MultiPlayerShowActorRule {
  TwoPlayerShowActorRule() : MultiPlayerShowActorRule(2) {}
};

}  // namespace brelm
