#pragma once
#include <optional>

#include "battle/BaseSceneComponent.h"
#include "math/VInt.h"
#include "schema/enums/PointType.h"

namespace engine {
class SceneObject;
}

namespace brelm_resource {
struct ResNPC;
}

namespace brelm {

class SceneActor;
class SceneDoor;
class SceneProp;
class ScenePropTrigger;
struct ReqMap;

/// The part of a map's battle that fills it with its props, its NPCs and what can be collected, and drives the props.
///
/// `PreEnter` makes them, `Enter` loads and shows the props, `Leave` takes all away. Logic triggers are ticked by the
/// server's frames on lockstep maps, and by the rendered ones elsewhere.
class ScenePropComponent : public BaseSceneComponent {
 public:
  using Props = List<Ptr<SceneProp>>;

  void PreEnter() override;
  void Enter() override;
  void QuickEnter() override { Enter(); }
  void Leave() override { Clear(); }
  void Update() override;
  void UpdateLogic(const VInt& deltaTime);
  void BeforeUnLoadScene() override;
  bool isUpdate() const override { return true; }

  // ---- Props

  /// In the order of the map's points; nullptr when it has none of the kind.
  const Props* GetPropList(PointType pointType) const { return m_props.get(pointType); }
  /// The same for scripts.
  std::optional<Props> CopyPropList(PointType pointType) const {
    const Props* props = GetPropList(pointType);
    return props ? std::optional(*props) : std::nullopt;
  }
  Ptr<SceneDoor> GetNearestDoor(SceneActor* actor) const;
  Ptr<SceneProp> GetSkilAreaByID(int skillId) const { return m_skillArea.valueOr(skillId, nullptr); }
  /// Throws InvalidArgument for a skill that has one.
  void AddSkillArea(int skillId, const Ptr<SceneProp>& prop);

  const Ptr<SceneObject>& propsRoot() const { return m_propRoot; }
  /// The parent of all props.
  const Ptr<SceneObject>& propsParentRoot() const { return m_parentRoot; }
  /// The scene's "AssemblyLib", if it has one.
  const Ptr<SceneObject>& assemblyLibRoot() const { return m_assemblyLibRoot; }

  // ---- NPCs, by the ids of their table

  SceneActor* GetSceneTableData(int npcId) const;
  List<SceneActor*> GetAllNpc() const;
  void SetSceneTableData(int npcId, SceneActor* actor);
  /// After a talk: back to where it looked when it was born.
  void NpcRotateBack(int npcId);
  /// Those of the main city are left to the scripts.
  void CreateCountrySceneNPC(int sceneId, int countryId = 0, int publicArea = 1);
  void CreateCollection(const Ptr<ReqMap>& map);

  // ---- The player's heroes who stand about. They stay until the scripts remove them.

  void CreateStationCard(int cardId, float x, float y, float z, float rotX, float rotY, float rotZ);
  void RemoveStationCard(int cardId);
  bool IsStationCard(SceneActor* actor) const;
  static void CreateHeadTips(SceneActor* actor);

 private:
  void Clear();
  Props AllProps() const;
  void CreateNPC(const Ptr<brelm_resource::ResNPC>& npc);
  void OnAddLogicScenePropTrigger(const Ptr<Object>& trigger, const Ptr<Object>&);
  void OnNPCChange(const Ptr<Object>& npcId, const Ptr<Object>& isThere);
  void HandleGameStateChange(const Ptr<Object>& state, const Ptr<Object>&);

  OrderedMap<PointType, Props> m_props;
  /// Those that want every frame.
  Props m_updatedProps;
  List<Ptr<ScenePropTrigger>> m_logicPropTriggerList;
  OrderedMap<int, Ptr<SceneProp>> m_skillArea;
  OrderedMap<int, LifePtr<SceneActor>> m_npcDic, m_stationCardDic;
  OrderedMap<int, VInt> m_npcBornRotate;
  Ptr<SceneObject> m_propRoot, m_parentRoot, m_assemblyLibRoot;
};

}  // namespace brelm
