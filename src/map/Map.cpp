/*
 * Publishes the map classes to scripts under fixed names. registerMap runs four helpers that cover
 * the map data and additive scenes, the map tools, the props, and navigation. Each helper ties a
 * string to a C++ member, and the string is what a script looks up. A C++ member can therefore be
 * renamed freely as long as its string stays the same. The helpers only describe types: no map is
 * loaded and no object of these classes is made here.
 */
#include "map/Map.h"

#include "actors/SceneActor.h"
#include "actors/components/movement/MoveTypes.h"
#include "actors/data/CCard.h"
#include "actors/data/SceneCardData.h"
#include "battle/GamePassState.h"
#include "battle/city/SceneSyncComponent.h"
#include "battle/flow/SceneBaseMonsterComponent.h"
#include "battle/flow/SceneBattleGuideComponent.h"
#include "battle/flow/SceneBattlePvPComponent.h"
#include "battle/flow/SceneCardCompeteComponent.h"
#include "battle/flow/SceneGuildBossBattleComponent.h"
#include "battle/flow/SceneMultiPlayerComponent.h"
#include "battle/flow/SceneSinglePlayerComponent.h"
#include "battle/flow/SceneTimeCountDownComponent.h"
#include "battle/triggers/SceneTriggerComponent.h"
#include "core/systems/ByName.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/script/ScriptTable.h"
#include "map/AdditiveSceneMgr.h"
#include "map/MapDatas.h"
#include "map/MapPoint.h"
#include "map/MapTools.h"
#include "map/SceneDataCenter.h"
#include "map/collision/MapHeightDataUtil.h"
#include "map/paths/STaskNpcInfo.h"
#include "map/paths/SceneNavComponent.h"
#include "map/props/ScenePropComponent.h"
#include "map/props/ScenePropTrigger.h"
#include "map/props/SceneTableData.h"
#include "map/props/climbing/SceneClimbComponent.h"
#include "map/props/climbing/SceneClimbPoint.h"
#include "map/props/climbing/SceneJumpComponent.h"
#include "map/props/climbing/SceneJumpPoint.h"
#include "map/props/kinds/SceneBlock.h"
#include "map/props/kinds/SceneDoor.h"
#include "map/props/kinds/SceneMark.h"
#include "schema/tables/maps.h"
#include "schema/tables/npcs.h"

namespace brelm {

namespace {

// MapDatas splits by the kind of member: function takes its static ground queries, method takes
// what needs the object. A member that changes between static and non-static has to change its
// binding as well.
void registerMapDatas() {
  using T = MapDatas;
  // The last entry gives scripts a different member from the one C++ uses. GetMapItemListOfType is
  // bound to CopyMapItemListOfType, which returns an optional list by value. The C++ version
  // returns a pointer into the map's own table, and that pointer would dangle once InitReqMapItem
  // clears the table for the next map.
  registerService<T, TCoreSystem>("MapDatas")
      .field("m_mapConfigName", &T::m_mapConfigName)
      .function("GetMapHeight", &T::GetMapHeight)
      .function("CheckHitGround", &T::CheckHitGround)
      .function("CheckColliderArea", &T::CheckColliderArea)
      .method("GetCurrentReqMap", &T::GetCurrentReqMap)
      .method("InitReqMapItem", &T::InitReqMapItem)
      .method("GetFirstMapItemOfType", &T::GetFirstMapItemOfType)
      .method("GetPlayBornPos", &T::GetPlayBornPos)
      .method("GetMiniPointByID", &T::GetMiniPointByID)
      .method("GetDoorStateByID", &T::GetDoorStateByID)
      .method("AddUpdateSceneComponent", &T::AddUpdateSceneComponent)
      .method("RemoveSceneComponent", &T::RemoveSceneComponent)
      .method("ClearBaseSceneComponents", &T::ClearBaseSceneComponents)
      .method("GetComponentByType", &T::GetComponentByType)
      .method("AddSceneClimbComponent", &T::AddSceneClimbComponent)
      .method("AddSceneJumpComponent", &T::AddSceneJumpComponent)
      .method("AddSceneBaseMonsterComponent", &T::AddSceneBaseMonsterComponent)
      .method("AddSceneTriggerComponent", &T::AddSceneTriggerComponent)
      .method("AddScenePropComponent", &T::AddScenePropComponent)
      .method("AddSceneNavComponent", &T::AddSceneNavComponent)
      .method("AddSceneMultiPlayerComponent", &T::AddSceneMultiPlayerComponent)
      .method("AddSceneBattlePvPComponent", &T::AddSceneBattlePvPComponent)
      .method("AddSceneTimeCountDownComponent", &T::AddSceneTimeCountDownComponent)
      .method("AddSceneSinglePlayerComponent", &T::AddSceneSinglePlayerComponent)
      .method("AddSceneCardCompeteComponent", &T::AddSceneCardCompeteComponent)
      .method("AddSceneSyncComponent", &T::AddSceneSyncComponent)
      .method("AddBattleGuideComponent", &T::AddBattleGuideComponent)
      .method("AddSceneGuildBossBattleComponent", &T::AddSceneGuildBossBattleComponent)
      .method("NpcIsInSceneID", &T::NpcIsInSceneID)
      .method("GetSceneNpcID", &T::GetSceneNpcID)
      .method("GetMapItemListOfType", &T::CopyMapItemListOfType);

  // The object is reached through Instance. Its GetMapHeight gives the same answer as the one
  // bound for MapDatas above, because that one only forwards to it.
  TypeBuilder<MapHeightDataUtil>("MapHeightDataUtil")
      .staticProperty("Instance", &MapHeightDataUtil::Instance)
      .method("GetMapHeight", &MapHeightDataUtil::GetMapHeight)
      .method("GetPosAreaType", &MapHeightDataUtil::GetPosAreaType);

  TypeBuilder<SceneDataCenter>("SceneDataCenter")
      .method("GetCurrentMapResScenario", &SceneDataCenter::GetCurrentMapResScenario)
      .method("GetCurrentMapResScenarioBasic", &SceneDataCenter::GetCurrentMapResScenarioBasic)
      .method("GetCurrentMapResMapType", &SceneDataCenter::GetCurrentMapResMapType)
      .method("GetCurrentMap", &SceneDataCenter::GetCurrentMap);

  // The names carry no numbers, so they have to stand in the order of the enumerators: "LoadDone"
  // is third in the list and has the value 2, "Release" is fourth and has the value 3. A new state
  // must be inserted at the same place in both.
  registerEnum<EAdditiveSceneLoadState>("EAdditiveSceneLoadState", {"None", "Loading", "LoadDone", "Release"});
  // Scripts may open a scene, close the top one and ask for a load state. Closing by name,
  // releasing them all and resetting the main scene are not bound, so those stay with C++ callers.
  // Default arguments are not part of a member pointer's type, so the binding sees the callback as
  // a full parameter of the first two methods.
  registerService<AdditiveSceneMgr, TCoreSystem>("AdditiveSceneMgr")
      .method("EnterAdditiveScene", &AdditiveSceneMgr::EnterAdditiveScene)
      .method("ExitAdditiveScene", &AdditiveSceneMgr::ExitAdditiveScene)
      .method("GetAdditiveSceneLoadState", &AdditiveSceneMgr::GetAdditiveSceneLoadState);
}

/// What scripts know themselves they do not ask here.
void registerMapTools() {
  using T = MapTools;
  // Everything here is bound with function, like the static members of MapDatas, so a call needs
  // no MapTools object. Each string repeats the member's spelling exactly; a script that calls one
  // of these depends on that spelling, so change neither side alone.
  TypeBuilder<T>("MapTools")
      .function("PrepareEnterSingleDungeonMap", &T::PrepareEnterSingleDungeonMap)
      .function("PrepareEnterSevenMap", &T::PrepareEnterSevenMap)
      .function("PrepareEnterChanllengeMap", &T::PrepareEnterChanllengeMap)
      .function("EnterTeamPVEMijingMap", &T::EnterTeamPVEMijingMap)
      .function("PrepareEnterArenaMap", &T::PrepareEnterArenaMap)
      .function("EventsWhenPrepareEnterMainCity", &T::EventsWhenPrepareEnterMainCity)
      .function("GetEnemyCCardByID", &T::GetEnemyCCardByID)
      .function("GetResMapTypeCfg", &T::GetResMapTypeCfg)
      .function("ResetFightInfo", &T::ResetFightInfo)
      .function("SetFightType", &T::SetFightType)
      .function("SetChallengeFightType", &T::SetChallengeFightType)
      .function("SetMapEnableStreamLoading", &T::SetMapEnableStreamLoading)
      .function("InitGameActorComponent", &T::InitGameActorComponent)
      .function("SendMapChangeEvents", &T::SendMapChangeEvents)
      .function("InitCamera", &T::InitCamera)
      .function("InitSceneCamera", &T::InitSceneCamera)
      .function("RemoveTempMainCameraGB", &T::RemoveTempMainCameraGB)
      .function("HideScene", &T::HideScene)
      .function("InitShadowRenderComponent", &T::InitShadowRenderComponent)
      .function("ResetGate", &T::ResetGate)
      .function("SetParticleState", &T::SetParticleState)
      .function("SetParticleSystemLoop", &T::SetParticleSystemLoop)
      .function("ShowArrowToMonster", &T::ShowArrowToMonster)
      .function("DestroyArrow", &T::DestroyArrow)
      .function("ClearAllBuff", &T::ClearAllBuff)
      .function("LeaveMap", &T::LeaveMap)
      .function("BeforeUnLoadScene", &T::BeforeUnLoadScene)
      .function("LeaveScene", &T::LeaveScene)
      .function("GetSceneCardData", &T::GetSceneCardData)
      .function("CreatePlayerListByLua", &T::CreatePlayerListByLua)
      .function("DestroySceneWhenLeave", &T::DestroySceneWhenLeave)
      .function("UpdateMainPlayModel", &T::UpdateMainPlayModel)
      .function("InitPlayerInfoChangedNetWorkHandle", &T::InitPlayerInfoChangedNetWorkHandle);
}

// The classes attached as components come first, then SceneProp followed by the types that name it
// as their base, then the scene components that work on them. A new kind of prop belongs after
// SceneProp and should name it as base, so that scripts find the shared members on it too.
void registerProps() {
  // RefreshColliderArea is the one member that these three component classes offer to scripts. The
  // other two are registered by name alone.
  registerComponent<SceneBlock>("SceneBlock").method("RefreshColliderArea", &SceneBlock::RefreshColliderArea);
  registerComponent<ScenePropTrigger>("ScenePropTrigger");
  registerComponent<ScenePropController>("ScenePropController");

  // The members common to props are bound once here. The types below add only what is their own
  // and reach these through base.
  TypeBuilder<SceneProp>("SceneProp")
      .property("reqItem", &SceneProp::reqItem)
      .property("gameObject", &SceneProp::gameObject)
      .property("position", &SceneProp::position)
      .property("forward", &SceneProp::forward)
      .property("right", &SceneProp::right)
      .property("scale", &SceneProp::scale)
      .property("height", &SceneProp::height)
      .method("Enable", &SceneProp::Enable)
      .method("Disable", &SceneProp::Disable);
  // Besides its own calls a door keeps Enable and Disable from SceneProp, so a script has two
  // separate pairs of calls for it.
  TypeBuilder<SceneDoor>("SceneDoor")
      .base<SceneProp>()
      .property("isPassed", &SceneDoor::isPassed)
      .method("OpenDoor", &SceneDoor::OpenDoor)
      .method("ClearDoor", &SceneDoor::ClearDoor);
  TypeBuilder<SceneMark>("SceneMark").base<SceneProp>().property("ID", &SceneMark::ID).method("End", &SceneMark::End);
  // A script sees both position, from the base, and m_position, a member of this type. They are
  // separate bindings, so do not drop one on the assumption that the other replaces it.
  TypeBuilder<SceneJumpPoint>("SceneJumpPoint")
      .base<SceneProp>()
      .field("m_position", &SceneJumpPoint::m_position)
      .field("m_jumpID", &SceneJumpPoint::m_jumpID)
      .field("m_gb", &SceneJumpPoint::m_gb);
  // Laid out like the jump point, with its own m_position and m_gb beside the inherited members,
  // plus a check that needs the point itself.
  TypeBuilder<SceneClimbPoint>("SceneClimbPoint")
      .base<SceneProp>()
      .field("m_position", &SceneClimbPoint::m_position)
      .field("m_climbIndex", &SceneClimbPoint::m_climbIndex)
      .field("m_gb", &SceneClimbPoint::m_gb)
      .method("CheckIsClimbDown", &SceneClimbPoint::CheckIsClimbDown);
  // m_sceneNPC is the one entry bound as a field; the values beside it are bound as properties.
  TypeBuilder<SceneTableData>("SceneTableData")
      .field("m_sceneNPC", &SceneTableData::m_sceneNPC)
      .property("Id", &SceneTableData::Id)
      .property("monsterId", &SceneTableData::monsterId)
      .property("talkContent", &SceneTableData::talkContent)
      .property("chatContent", &SceneTableData::chatContent)
      .property("model", &SceneTableData::model)
      .property("name", &SceneTableData::name)
      .property("scale", &SceneTableData::scale)
      .property("position", &SceneTableData::position)
      .property("eulerAngle", &SceneTableData::eulerAngle)
      .property("boxSize", &SceneTableData::boxSize)
      .property("IsRotate", &SceneTableData::IsRotate);

  using T = ScenePropComponent;
  // GetPropList is served by CopyPropList, the same pairing of names as for the point lists of
  // MapDatas. Keep the script name when touching the C++ one.
  TypeBuilder<T>("ScenePropComponent")
      .base<BaseSceneComponent>()
      .property("propsRoot", &T::propsRoot)
      .property("propsParentRoot", &T::propsParentRoot)
      .property("assemblyLibRoot", &T::assemblyLibRoot)
      .method("GetPropList", &T::CopyPropList)
      .method("GetNearestDoor", &T::GetNearestDoor)
      .method("GetSceneTableData", &T::GetSceneTableData)
      .method("GetAllNpc", &T::GetAllNpc)
      .method("NpcRotateBack", &T::NpcRotateBack)
      .method("CreateCollection", &T::CreateCollection)
      .method("CreateStationCard", &T::CreateStationCard)
      .method("RemoveStationCard", &T::RemoveStationCard)
      .method("IsStationCard", &T::IsStationCard);
  // No members of its own are bound, but the type still has to be known: MapDatas hands such a
  // component to scripts from AddSceneJumpComponent.
  TypeBuilder<SceneJumpComponent>("SceneJumpComponent").base<BaseSceneComponent>();
  // SetClimbSignActive is bound as a function, so a script calls it on the class and needs no
  // climb component at hand.
  TypeBuilder<SceneClimbComponent>("SceneClimbComponent")
      .base<BaseSceneComponent>()
      .function("SetClimbSignActive", &SceneClimbComponent::SetClimbSignActive);
}

void registerWalks() {
  // As with the load states, the names are given without values and must follow the order of the
  // C++ enumerators. Swapping two would make scripts pass the wrong kind of navigation without any
  // error at compile time.
  registerEnum<SceneNavType>("SceneNavType", {"None", "Manual", "AutoFight", "FollowLeader", "PVEEscort"});
  // Scripts obtain one through Creator, and the values stay open to them as fields afterwards.
  TypeBuilder<STaskNpcInfo>("STaskNpcInfo")
      .function("Creator", &STaskNpcInfo::Creator)
      .field("nNpcID", &STaskNpcInfo::nNpcID)
      .field("nTaskID", &STaskNpcInfo::nTaskID)
      .field("nTalkID", &STaskNpcInfo::nTalkID)
      .field("nType", &STaskNpcInfo::nType)
      .field("bClick", &STaskNpcInfo::bClick);
  // A request is made by the bound factory function, and its fields can be reached one by one
  // afterwards. The script name navActor stands for the member Walker, so a search for navActor in
  // the C++ class leads nowhere.
  TypeBuilder<SceneNavRequest>("SceneNavRequest")
      .function("CreateSceneNavRequest", &SceneNavRequest::CreateSceneNavRequest)
      .field("desPos", &SceneNavRequest::desPos)
      .field("stopDis", &SceneNavRequest::stopDis)
      .field("type", &SceneNavRequest::type)
      .field("moveType", &SceneNavRequest::moveType)
      .property("navActor", &SceneNavRequest::Walker);
  // m_NavMeshEnable belongs to the class and not to one component, so all navigation components
  // share its value. The two methods, in contrast, act on the component they are called on.
  TypeBuilder<SceneNavComponent>("SceneNavComponent")
      .base<BaseSceneComponent>()
      .staticProperty("m_NavMeshEnable", &SceneNavComponent::m_NavMeshEnable)
      .method("HandleNavRequest", &SceneNavComponent::HandleNavRequest)
      .method("GetNavRequest", &SceneNavComponent::GetNavRequest);
}

}  // namespace

// The helpers sit in an unnamed namespace and cannot be called from another source file. A new
// helper therefore takes effect only when it is added to this list.
void registerMap() {
  registerMapDatas();
  registerMapTools();
  registerProps();
  registerWalks();
}

}  // namespace brelm
