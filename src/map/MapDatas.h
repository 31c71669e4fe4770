#pragma once
#include <optional>

#include "core/systems/TCoreSystem.h"
#include "math/VInt3.h"
#include "math/geometry/VRect.h"
#include "schema/enums/PointType.h"

namespace engine {
class Collider;
class TypeInfo;
}  // namespace engine

namespace brelm_resource {
struct ResNPC;
}

namespace brelm {

class BaseSceneActor;
class BaseSceneComponent;
class BoundsQuadTree;
class SceneBaseMonsterComponent;
class SceneBattleGuideComponent;
class SceneBattlePvPComponent;
class SceneCardCompeteComponent;
class SceneClimbComponent;
class SceneGuildBossBattleComponent;
class SceneJumpComponent;
class SceneMultiPlayerComponent;
class SceneNavComponent;
class ScenePropComponent;
class SceneSinglePlayerComponent;
class SceneSyncComponent;
class SceneTimeCountDownComponent;
class SceneTriggerComponent;
struct ReqMap;
struct ReqMapItem;

/// The map that the player is on: its points by kind, its ground, who stands where, and the parts of its battle that
/// want every frame.
///
/// A map comes in two steps. `SetCurrentReqMap` takes the file when the game state changes; `InitReqMapItem`, when the
/// battle prepares its entry, makes it the one that questions are about.
class MapDatas : public TCoreSystem<MapDatas>, public IUpdateable, public IResetable {
 public:
  using Points = List<Ptr<ReqMapItem>>;
  using Actors = List<BaseSceneActor*>;

  MapDatas();
  ~MapDatas() override;

  // ---- The map and its points

  /// Points that stand for a random boss get one.
  void SetCurrentReqMap(const Ptr<ReqMap>& map, const std::string& configName);
  const Ptr<ReqMap>& GetCurrentReqMap() const { return m_currentReqMap; }
  /// Sorts the points, hands them to the scene components that take their kind, loads the ground and begins a new tree
  /// of actors.
  void InitReqMapItem();

  /// In file order; nullptr when the map has none of the kind.
  const Points* GetMapItemListOfType(PointType type) const { return m_reqMapItemDic.get(type); }
  /// The same for scripts.
  std::optional<Points> CopyMapItemListOfType(PointType type) const {
    const Points* points = GetMapItemListOfType(type);
    return points ? std::optional(*points) : std::nullopt;
  }
  Ptr<ReqMapItem> GetFirstMapItemOfType(PointType type) const;
  /// Zero when the map has no birth point.
  Vector3 GetPlayBornPos() const;
  Ptr<ReqMapItem> GetMiniPointByID(int id) const;
  Ptr<ReqMapItem> GetDoorStateByID(int id) const;

  // The steps of `InitReqMapItem`
  void ClearAllDicOrList();
  void ClearSceneDoorList() { m_senceDoorState.clear(); }
  void HandleSceneComponent(const Ptr<ReqMapItem>& item);
  void AddData(const Ptr<ReqMapItem>& item) { m_miniMapPoints.add(item); }
  void AddDoorState(const Ptr<ReqMapItem>& item);

  // ---- The ground; see MapHeightDataUtil

  /// The position's own height where there is no ground.
  static VInt GetMapHeight(const VInt3& pos);
  /// The position is on or below the ground.
  static bool CheckHitGround(const VInt3& pos) { return GetMapHeight(pos) >= pos.y; }
  /// A cell of the rectangle between the two is blocked.
  static bool CheckColliderArea(const VInt3& startPos, const VInt3& endPos);
  static void UpdateColliderAreaDataByColliders(const List<Ptr<Collider>>& colliders);
  static void UpdateMapHeightDataByColliders(const List<Ptr<Collider>>& colliders);

  // ---- Who stands where. The next query overwrites the answer: copy it before calling anything that may ask.

  void UpdateMapActor(BaseSceneActor* actor, const VRect& bound);
  void RemoveMapActor(BaseSceneActor* actor);
  /// Those whose bounds meet the square, not the circle.
  const Actors& QueryMapActors(const VInt3& pos, VInt radius);
  const Actors& QueryMapActors(const VRect& rect);

  // ---- Scene components

  /// It is updated every frame from now on, after all others.
  void AddUpdateSceneComponent(const Ptr<BaseSceneComponent>& component);
  void RemoveSceneComponent(const Ptr<BaseSceneComponent>& component);
  void ClearBaseSceneComponents();
  /// The first updated one of exactly that class.
  Ptr<BaseSceneComponent> GetComponentByType(const Ptr<TypeInfo>& type) const;

  // New components for the scripts, who keep them.
  Ptr<SceneClimbComponent> AddSceneClimbComponent(bool needInit);
  Ptr<SceneJumpComponent> AddSceneJumpComponent(bool needInit);
  Ptr<SceneBaseMonsterComponent> AddSceneBaseMonsterComponent(bool needInit);
  Ptr<SceneTriggerComponent> AddSceneTriggerComponent(bool needInit);
  Ptr<ScenePropComponent> AddScenePropComponent(bool needInit);
  Ptr<SceneNavComponent> AddSceneNavComponent(bool needInit);
  Ptr<SceneMultiPlayerComponent> AddSceneMultiPlayerComponent(bool needInit);
  Ptr<SceneBattlePvPComponent> AddSceneBattlePvPComponent(bool needInit);
  Ptr<SceneTimeCountDownComponent> AddSceneTimeCountDownComponent(bool needInit);
  Ptr<SceneSinglePlayerComponent> AddSceneSinglePlayerComponent(bool needInit);
  Ptr<SceneCardCompeteComponent> AddSceneCardCompeteComponent(bool needInit);
  Ptr<SceneSyncComponent> AddSceneSyncComponent(bool needInit);
  Ptr<SceneBattleGuideComponent> AddBattleGuideComponent(bool needInit);
  Ptr<SceneGuildBossBattleComponent> AddSceneGuildBossBattleComponent(bool needInit);

  // ---- Which NPCs live in which scene

  static List<int> GetNpcSceneIDList(const Ptr<brelm_resource::ResNPC>& npc);
  bool NpcIsInSceneID(int sceneID, int npcID) const;
  List<int> GetSceneNpcID(int sceneID) const;

  // ---- Life

  void Init() override;
  void Update() override;
  /// The triggers of the current scene begin anew.
  void Reset() override;
  /// Nobody stands on the map any more.
  void LeaveScene();
  void DrawGizmos() {}

  std::string m_mapConfigName;

 private:
  std::string HeightFileName() const;

  Ptr<ReqMap> m_currentReqMap;
  OrderedMap<PointType, Points> m_reqMapItemDic;
  Points m_miniMapPoints, m_senceDoorState;
  List<Ptr<BaseSceneComponent>> m_sceneComponets;
  OrderedMap<int, List<int>> m_npcSceneDic;
  std::unique_ptr<BoundsQuadTree> m_actorTree;
  const Actors m_nobody;
};

}  // namespace brelm
