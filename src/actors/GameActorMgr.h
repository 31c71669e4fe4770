#pragma once
#include <optional>

#include "actors/CampType.h"
#include "actors/containers/ActorViewLists.h"
#include "core/systems/TCoreSystem.h"
#include "core/time/ActorClock.h"
#include "math/VInt3.h"

namespace engine {
class SceneObject;
}

namespace brelm {

class ActorCampStrategyContainer;
class ActorMonsterContainer;
class ActorViewSightContainer;
class BaseActorContainer;
class BaseActorTypeContainer;
class CacheActorContainer;
class CardActor;
class CardCompeteCampStrategyContainer;
class CollectionActor;
class CollectionActorContainer;
class CommonActorContainer;
class ControlActorContainer;
class DropActorContainer;
class EffectActorContainer;
class IActorBuilder;
class LockStepActorContainer;
class NPCActorContainer;
class PlayerActorContainer;
class SceneActor;
class SceneDataCenter;
class VRect;
struct CreateActorParam;

/// The registry of all actors: it holds their containers, updates them, keeps their clock, and answers every question
/// about who is where and against whom. GameActorMgrHelper creates and destroys them.
///
/// Lists given out by reference are the registry's own, empty when there is nobody. They change with the next actor
/// that comes, goes or dies: whoever may cause that while walking one takes a copy.
class GameActorMgr : public TCoreSystem<GameActorMgr>, public IUpdateable {
 public:
  using Actors = List<SceneActor*>;
  /// What a pass asks of the actors.
  enum UpdateFlag : uint32_t { kUpdateView = 1, kUpdateLogic = 2 };

  GameActorMgr();
  ~GameActorMgr() override;

  // ---- Clocks
  static VInt m_fActorTime() { return ActorClock::Now(); }
  /// The same for the scripts, who ask the registry itself.
  VInt ActorTime() const { return m_fActorTime(); }
  /// On lockstep maps the time actually played.
  static VInt m_fActorBattleTime();
  /// The rendered frame or, on lockstep maps, the server's.
  int m_gameFrame = 0;
  /// For all actors.
  bool EnableAI = true;

  // ---- The frame. On lockstep maps it only moves the view, and the battle's tick does the rest.
  void Init() override;
  void Release() override;
  void Update() override;
  void UpdateActorLogic(VInt fTime, int frame);
  void UpdateActor(uint32_t updateFlag, VInt time);
  /// Of the health and the logic positions of all actors in view; clients compare it.
  int64_t GetFrameHashCode() const;

  // ---- Scenes
  void PreLoadInit();
  /// Destroys all actors; the hero only if told.
  void ClearAll(bool includeHero);
  /// Where the hero returns to in the main city; never into the dungeon's entrance.
  Vector3 m_lastHeroMainCityPos() const { return m_lastHeroMainCityPos_; }
  void SetLastHeroMainCityPos(const Vector3& position);
  bool m_hasLastHeroMainCityPos = false;
  static std::optional<Vector3> GetDungeonEntracePos();
  Ptr<SceneDataCenter> sceneDataCenter;

  // ---- The hero: the actor under local control, or nullptr
  SceneActor* GetHero() const;
  BaseSceneActor* GetBaseControlActor() const;
  /// nullptr also while the hero is a vehicle.
  CardActor* GetHeroPlayer() const;
  /// -1 without a hero.
  int64_t GetActorSerialId() const;
  VInt3 GetControlActorLogicPos() const;
  Vector3 GetControlActorViewPos() const;
  void SetHero(SceneActor* actor);
  void ClearActor();
  void DestroyHero();
  bool IsCreatedPlayer() const;
  /// Takes the hero out of whatever it is doing, unless it is dead.
  void ResetStateControlActor(bool isResetLight);
  int GetHeroCountryIndex() const;
  /// The mean health ratio of all cards.
  float GetWarHeroAvgHp() const;

  // ---- Finding one actor; nullptr when there is none
  BaseSceneActor* GetActorByID(int64_t serialID) const;
  BaseSceneActor* GetActorByGameObject(const Ptr<SceneObject>& go) const;
  BaseSceneActor* GetLockStepActorByUniqueID(int64_t uniqueID) const;
  /// The first of a minimap group within that distance of the hero. Not for lockstep logic.
  SceneActor* SearchActor(int mapGroupId, float dist) const;
  /// The first monster in view of one of the view types and, unless nullptr is given, of one of the ids.
  BaseSceneActor* GetMonsterAround(float distance, const List<int>* idList, const List<int>& typeList) const;

  // ---- Relations; false for nullptr
  bool CheckIsFriend(const SceneActor* actor, const SceneActor* target, bool includeSelf) const;
  /// Of different camps, neither white. Two dead ones count only if told.
  bool CheckIsEnemy(const SceneActor* targetA, const SceneActor* targetB, bool includeDeath = false) const;
  /// Of the hero.
  bool CheckIsEnemy(const SceneActor* target) const;
  /// Of a camp that the hero's attacks, or in a boss room the one whom he attacks: those whom he sees in red.
  bool CheckIsEnemyByCampType(const SceneActor* actor) const;
  /// Of the first one's camp, as he himself is. In a boss room all players are of one camp, and his alliance counts.
  bool IsOnSideOf(const SceneActor& actor, const SceneActor& other) const;
  /// Of a camp that the first one's attacks, or in a boss room his target.
  bool IsPreyOf(const SceneActor& actor, const SceneActor& other) const;
  bool CheckHitTeamType(const SceneActor* actor, const SceneActor* target, HitTeamType hitTeamType) const;

  // ---- Targets
  /// Fills the list with those in the rectangle whom the attack can hit. Those whom nothing can touch for the moment go
  /// into the other list, if there is one.
  Actors& GetCanAttackEnemys(const SceneActor* sceneActor, const VRect& rect, Actors& list,
                             HitTeamType hitTeamType = HitTeamType::Enemy, Actors* untouchable = nullptr) const;
  /// Those of the candidates that pass the filter, a set of FilterType bits.
  Actors GetTargetList(const SceneActor* actor, const Actors& list, int filterType, bool checkEnemy) const;
  static SceneActor* GetBestQualifiedActor(const SceneActor* actor, const Actors& list, int filterType);

  // ---- Camps or, on card-compete maps, teams
  const Actors& GetFriends(const SceneActor* actor) const;
  const Actors& GetFriends(CampType campType) const;
  const Actors& GetFriendsByCampType(CampType campType) const { return GetFriends(campType); }
  /// Those who can be attacked: neither dead nor invulnerable.
  const Actors& GetEnemys(const SceneActor* actor) const;
  const Actors& GetEnemys(CampType campType) const;
  /// Enemies that cannot be attacked now, too.
  const Actors& GetAllEnemys(const SceneActor* actor) const;
  const List<CampType>& GetAttackEnemyCampByCamp(CampType campType) const;
  Actors GetSceneActorByCampAndShape(const SceneActor* actor, int shape) const;
  /// Camp by camp, or in a lockstep battle in an order on which its clients agree.
  Actors GetAllActors() const;
  /// Of all camps but the given and the white one.
  Actors GetEnemysByMonsterID(CampType campType, int monsterID) const;
  /// Bosses and elites of any camp; none for the white one.
  Actors GetAllBossEnemys(CampType campType) const;
  /// The camp without its cards.
  Actors GetAssistNPC(CampType campType) const;
  int SearchActorNum(int mapGroupId) const;
  void ChangeActorCamp(SceneActor* actor, CampType oldCamp, CampType newCamp);
  /// Makes the actor a target of the camps that attack its own, or ends that.
  void HandleEnemyList(bool insert, CampType campType, SceneActor* actor);
  /// Routs a minimap group near the hero or, for 0, all common monsters.
  void CheckMonsterCollapseState(int mapGroupId, float distSq);

  // ---- Monsters and bosses
  /// A new serial id. They order the logic of a lockstep battle: only logic may draw one there.
  int GetSerailID(int monsterId);
  const List<int>& GetSerialList(int monsterId) const;
  void ClearSerialIDList();
  const Actors& GetActorsByMonsterID(int id) const;
  /// -1 for an actor without monster data.
  int GetMonsterID(int64_t serialID) const;
  const Actors& GetBuildings() const;
  const List<CollectionActor*>& GetCollectByID(int id) const;
  /// How many were destroyed, by monster id.
  const OrderedMap<int, int>& GetDeadActorsList() const;
  bool CheckMonsterDeathByID(int id) const;
  /// The boss of the health bar and of the guide arrow.
  SceneActor* CurrentTargetBoss() const;
  void SetCurrentTargetBoss(SceneActor* boss);
  /// The bosses in sight.
  const Actors& GetCurrentBossList() const;
  void AddCurrentBossList(SceneActor* actor);
  void RemoveCurrentBossList(SceneActor* actor);
  void NotifyUIMsgUpdateBossHpByBuff(SceneActor* boss) const;
  void RemoveDeadPlayerDataFromAssistNPCReplaceInfo(int64_t serialID);
  /// New data for an actor whose model changes; it is filed under its new monster id.
  void ActorChangeCtrlAndWeapon(SceneActor* actor, const Ptr<CreateActorParam>& data);

  // ---- View
  const ActorViewLists& GetInViewActors() const;
  /// In view or not.
  const List<BaseSceneActor*>& GetSceneActorsByViewType(EnumActorViewType type) const;
  const List<BaseSceneActor*>& GetActorByViewType(EnumActorViewType type) const {
    return GetSceneActorsByViewType(type);
  }
  static EnumActorViewType GetActorViewType(const BaseSceneActor* actor);
  const ActorManagePolicy& GetPolicy(ActorType type) const;
  /// How far NPCs are seen: by the kind of battle (a FightType), or as told.
  void SetScenePolicy(int type, bool isShow);
  void SetScenePolicy(float sightValue);
  float SectorViewRadius() const;
  bool CheckHeightDifference(VInt dis) const;
  /// They appear at once, and nobody comes or goes for so many seconds.
  void ShowSpecifiedActors(const Actors& showList, float time);
  static int GetMaxViewActorNum();

  // ---- Containers; none before `Init`
  /// All actors, by serial id.
  const OrderedMap<int64_t, BaseSceneActor*>& GetSceneActorAllPlayer() const;
  const List<BaseSceneActor*>& GetActorByType(ActorType actorType) const;
  BaseActorTypeContainer* GetActorTypeContainer(ActorType actorType) const;
  const IActorBuilder* GetActorBuilderByActorType(ActorType actorType) const;
  Ptr<SceneObject> GetActorParentRootByType(ActorType actorType) const;

  Ptr<ActorCampStrategyContainer> actorCampStrategyContainer;
  Ptr<ActorMonsterContainer> monsterActorContainer;
  Ptr<ActorViewSightContainer> actorViewSightContainer;
  Ptr<CommonActorContainer> commonActorContainer;
  Ptr<ControlActorContainer> controlActorContainer;
  Ptr<LockStepActorContainer> lockStepActorContainer;
  Ptr<CardCompeteCampStrategyContainer> cardCompeteCampStrategyContainer;
  Ptr<CacheActorContainer> cacheActorContainer;
  Ptr<PlayerActorContainer> playerActorContainer;
  Ptr<NPCActorContainer> npcActorContainer;
  Ptr<DropActorContainer> dropActorContainer;
  Ptr<CollectionActorContainer> collectionActorContainer;
  Ptr<EffectActorContainer> effectActorContainer;

 private:
  void RegisterSceneActor(const Ptr<Object>& actor, const Ptr<Object>&);
  void UnregisterSceneActor(const Ptr<Object>& actor, const Ptr<Object>&);
  void OnSimpleSwitchCard(const Ptr<Object>& cardID, const Ptr<Object>&);
  void OnSwitchCardSuccess(const Ptr<Object>& cardOut, const Ptr<Object>& cardIn);

  bool m_IsInited = false;
  List<Ptr<BaseActorContainer>> m_containers;
  ArrayBy<ActorType, Ptr<BaseActorTypeContainer>, ActorType::Count> m_TypeActorContainers;
  Vector3 m_lastHeroMainCityPos_;
};

}  // namespace brelm
