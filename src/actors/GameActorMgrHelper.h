#pragma once
#include <deque>

#include "actors/ActorType.h"
#include "actors/CampType.h"
#include "core/systems/TCoreSystem.h"
#include "engine/math/Vector3.h"
#include "resources/models/LoaderParams.h"

namespace engine {
class SceneObject;
class ScriptTable;
}  // namespace engine

namespace brelm {

class BaseSceneActor;
class CardActor;
class CollectionActor;
class DropActor;
class InstanceObject;
class MonsterData;
class NPCActor;
class SceneActor;
struct ActivityViewNotify;
struct AreaDetailInfo;
struct CreateActorParam;
struct CreateCardParam;
struct CreateCollectionParam;
struct CreateMonsterParam;
struct GuildRankItem;
struct petItem;
struct ReqMap;
struct ReqMapItem;
struct RoleInfoSimpleItem;
struct SceneCardData;
enum class CardTeamType;

/// Brings actors into the registry and takes them out again. What is particular to a kind of actor is done by its
/// creator (in `creation/`); here are the steps that all share, and the work that is spread over frames: waves of
/// monsters, finished models, deferred destructions.
///
/// Whatever creates gives nullptr, and a line in the log, when a row is missing. Asked for a serial id that is alive,
/// it initialises that actor anew.
class GameActorMgrHelper : public TCoreSystem<GameActorMgrHelper> {
 public:
  static constexpr int SHOW_ACTOR_PER_FRAME = 3, kMonstersPerStep = 30;

  /// Most models are loaded only when their actors come into sight.
  bool EnableStreamLoading = false;

  // ---- Cards
  CardActor* CreateCard(const Ptr<CreateCardParam>& param);
  /// Starts a player's battle team, the local player's for -1. `cb` is called when the cards stand, which may be after
  /// the server has answered; never on a map without player points.
  void InitCardActorTeam(CardTeamType teamType, bool useTemplate, const Delegate<void()>& cb, bool isOther = false,
                         int64_t rid = -1);
  /// Further teams, from a table of texts of comma-separated card ids.
  void InitMoreCardActorTeam(CardTeamType teamType, int64_t rid, const Ptr<ScriptTable>& cardIDs);
  /// The first fight card enters the battle; all others wait out of sight, except in an arena.
  void CreatePlayerByAreaDetailInfo(const Ptr<AreaDetailInfo>& detailInfo, const List<int>& teamIDs,
                                    const List<int>& assistIDs, const List<int>& specialIDs);
  void AddCreatePlayerByAreaDetailInfo(const Ptr<AreaDetailInfo>& detailInfo, int cardID, int idx);
  List<SceneActor*> AddMoreCardActorTeamByAreaDetailInfo(const Ptr<AreaDetailInfo>& detailInfo,
                                                         const List<int>& cardIDs, int idx);
  /// By their owners.
  OrderedMap<int, NPCActor*> _CreatePetsByAreaDetailInfo(const Ptr<AreaDetailInfo>& detailInfo);
  /// Makes the actor the hero and hands it the player's input; with `isPlay` it casts its entrance.
  void ControllActorEnter(SceneActor* actor, bool isPlay);
  static bool CheckIsHeroCard(int64_t lgRID);

  // ---- Players of shared scenes
  CardActor* CreatePlayer(const Ptr<SceneCardData>& data);
  CardActor* CreateStatue(const Ptr<SceneCardData>& data);
  void CreateMainCityCard(int cardID, const Ptr<ReqMapItem>& mapItem, const std::string& name, bool isTeamCard);
  Ptr<CreateCardParam> GenerateCreateCardParam(int cardID, const Ptr<ReqMapItem>& mapItem, const std::string& name,
                                               bool isTeamCard);
  /// Another player's card, from newly fetched information. `guild` may be none.
  void ChangeCardInfo(const Ptr<ReqMapItem>& mapItem, const Ptr<ActivityViewNotify>& view,
                      const Ptr<RoleInfoSimpleItem>& info, const Ptr<GuildRankItem>& guild);
  /// The local player shows another card or weapon: in place if the loader can do that, else as a new actor.
  void ChangeCardActorPrefabModel(SceneActor* actor, int cardID, const Ptr<ReqMapItem>& mapItem,
                                  const std::string& name, bool isTeamCard);

  // ---- Monsters
  NPCActor* CreateMonster(const Ptr<CreateMonsterParam>& param);
  /// The monster of a point of the map. With base data it fights like that one.
  SceneActor* InitNewMonster(const Ptr<ReqMapItem>& reqMapItem, int index = 0,
                             const Ptr<SceneObject>& parentRoot = nullptr,
                             const Ptr<MonsterData>& baseMonsterData = nullptr);
  /// A wave of the current map, over the next frames and after the waves asked for before.
  void InitNewMonster(int pass, int batch);
  NPCActor* InitNewMonsterCommom(const Ptr<MonsterData>& monsterData, const Ptr<ReqMapItem>& reqMapItem, CampType camp,
                                 SceneActor* parent = nullptr, bool isIgnoreDamage = false,
                                 const Ptr<SceneObject>& parentRoot = nullptr);
  NPCActor* InitSoldierMonster(int64_t uid, int monsterId, int level, const Vector3& pos, CampType camp, int diffcult);
  NPCActor* CreateMonsterByNetData(const Ptr<ActivityViewNotify>& info, const Ptr<RoleInfoSimpleItem>& simpleInfo,
                                   bool isEnemy);
  NPCActor* _InitPetActorByPetItem(const Ptr<petItem>& info, bool isEnemy);
  void InitAssistNPC();

  // ---- Drops and collections
  /// For something that the actor leaves where it stands.
  Ptr<CreateMonsterParam> NewCreateMonsterParam(int id, int level, SceneActor* sceneActor);
  static Vector3 RandomDropRotation();
  DropActor* CreateDrop(const Ptr<CreateMonsterParam>& param);
  void SetDropRoot(const Ptr<SceneObject>& dropItem, SceneActor* actor, const std::string& nameIndex);
  CollectionActor* CreateCollection(const Ptr<CreateCollectionParam>& param, bool refreshDisplay = false);
  CollectionActor* CreateBattleFieldCollection(int monsterId, int seq, const Vector3& position);

  // ---- Destruction
  /// At once, or at the end of the registry's update. Nothing happens for an id that nobody has.
  void Destroy(int64_t ID, bool isImmediate = false);
  /// At once, and only once.
  void OnActorDestroy(BaseSceneActor* actor);
  void AddWillDestroyList(int64_t playerID) { m_willDestroyList.add(playerID); }
  void DestroyControlActor();
  /// With the deferred destructions the collection goes, and comes again with the model that it now needs.
  void RecreateLater(CollectionActor* collection);
  /// Gives the model of an actor, who has been told, back to its pool.
  static void ReleaseModel(BaseSceneActor* actor);
  static void DestroyInstance(const Ptr<InstanceObject>& instanceObject);

  // ---- For creators
  /// With its serial id, the root of its type and the callbacks for its model; `onModel` is called for each new one.
  static BaseSceneActor* FetchFromPool(ActorType actorType, const CreateActorParam& param,
                                       const Delegate<void(BaseSceneActor*)>& onModel = nullptr);
  /// Registers the actor and binds it to its parameters. False when that has failed, or an observer has destroyed it.
  bool OnCreate(BaseSceneActor* actor, const Ptr<CreateActorParam>& param);
  /// The live actor of the parameters' serial id, initialised anew, if it is of that type; otherwise nullptr.
  BaseSceneActor* Reinitialize(ActorType actorType, const Ptr<CreateActorParam>& param);

  // ---- For model loaders
  /// The model waits for its turn.
  void DynamicLoadModelCompleteHandle(int64_t serialID, int loaderUniqueID, bool isEarly = false);
  /// Gives the model to its actor, or back to its pool when that no longer wants it.
  static void CreateActorInstanceCallback(const Ptr<InstanceObject>& instanceObject, const Ptr<Object>& param);
  /// Tries once more; a second failure destroys the actor.
  static void CreateInstanceFailCallBack(const std::string& error, const Ptr<Object>& param);

  // ---- For the registry
  void RefreshNewMonster(int refreshNumPerFrame);
  void ShowLoadCompleteActor();
  void ClearWillDestroyActorList();
  /// Forgets the waves.
  void Clear();

  void Init() override;
  void Release() override;

 private:
  struct Wave {
    int pass, batch;
  };

  static void File(BaseSceneActor* actor);
  static void Unfile(BaseSceneActor* actor, EnumActorViewType viewType);
  static void CreateActorInstanceFailCallback(const std::string& error, const Ptr<Object>& param);
  void OnEnableCard(const Ptr<Object>& card, const Ptr<Object>& enable);
  void OnCardDriveVehicle(const Ptr<Object>& card, const Ptr<Object>& isDriving);
  void OnChangeWeaponEffect(const Ptr<Object>&, const Ptr<Object>&);

  List<int64_t> m_willDestroyList;
  List<LifePtr<CollectionActor>> m_willRecreateList;
  /// Actors in the middle of their destruction, whose observers may ask for it again.
  List<BaseSceneActor*> m_beingDestroyed;
  /// Stacks: the model that was finished last is shown first.
  List<LoadModelCompleteParam> m_loadedFrameShowActorList, m_loadedFrameShowActorEarlyList;

  Ptr<ReqMap> m_currentReqMap;
  /// The first is under way, and goes on at the point `m_refreshIndex`.
  std::deque<Wave> m_waves;
  int m_refreshIndex = 0;
};

}  // namespace brelm
