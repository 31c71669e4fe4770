#include "actors/SceneActor.h"
#include "battle/Battle.h"
#include "battle/triggers/BaseCondition.h"
#include "battle/triggers/ConditionTriggerSys.h"
#include "battle/triggers/SceneTriggerComponent.h"
#include "core/systems/RegisterSystem.h"
#include "engine/base/TypeRegistry.h"
#include "engine/scene/SceneObject.h"
#include "resources/instances/InstanceObject.h"
#include "schema/map/map_file.h"
#include "schema/tables/maps.h"
#include "schema/tables/scene_triggers.h"

namespace brelm {

namespace {

void registerTriggerRecords() {
  using Condition = SceneTriggerConditionConfig;
  using Config = SceneTriggerConfig;
  using Creature = SceneTriggerComponent::SceneTriggerCreature;
  TypeBuilder<Condition>("SceneTriggerConditionConfig")
      .field("type", &Condition::type)
      .sharedList("NumParam", &Condition::NumParam)
      .sharedList("StrParam", &Condition::StrParam);
  TypeBuilder<Config>("SceneTriggerConfig")
      .field("ID", &Config::ID)
      .field("name", &Config::name)
      .field("index", &Config::index)
      .field("type", &Config::type)
      .field("delayTriggerTime", &Config::delayTriggerTime)
      .sharedList("numParam", &Config::numParam)
      .sharedList("strParam", &Config::strParam)
      .sharedList("condition", &Config::condition)
      .field("m_limitExcuteTime", &Config::m_limitExcuteTime)
      .field("m_excuteInterval", &Config::m_excuteInterval)
      .field("m_taskID", &Config::m_taskID);
  TypeBuilder<TriggerEventParamData>("TriggerEventParamData")
      .method("GetParam1", &TriggerEventParamData::GetParam1)
      .method("GetParam2", &TriggerEventParamData::GetParam2)
      .method("GetState", &TriggerEventParamData::GetState);
  TypeBuilder<Creature>("SceneTriggerCreature")
      .field("m_instance", &Creature::m_instance)
      .field("m_id", &Creature::m_id);
}

void registerTriggerBases() {
  using Trigger = BaseSceneTrigger;
  TypeBuilder<Trigger>("BaseSceneTrigger")
      .property("m_resSceneTrigger", &Trigger::m_resSceneTrigger)
      .property("reqMapItem", &Trigger::reqMapItem)
      .property("triggerConditionType", &Trigger::triggerConditionType)
      .property("IsUpdate", &Trigger::IsUpdate)
      .property("Excuted", &Trigger::Excuted)
      .field("delayExecuteTime", &Trigger::delayExecuteTime)
      .method("Execute", &Trigger::Execute)
      .method("EndExecute", &Trigger::EndExecute)
      .method("Release", &Trigger::Release)
      .method("BaseSkipTrigger", &Trigger::BaseSkipTrigger)
      .method("SkipTrigger", &Trigger::SkipTrigger)
      .method("CanSkip", &Trigger::CanSkip)
      .method("CanRemove", &Trigger::CanRemove)
      .method("IsCDTime", &Trigger::IsCDTime)
      .method("AddParams", &Trigger::AddParams)
      .method("ClearParams", &Trigger::ClearParams)
      .method("UpdateTaskKillCount", &Trigger::UpdateTaskKillCount);
  TypeBuilder<BaseCondition>("BaseCondition").method("Release", &BaseCondition::Release);
}

void registerTriggerComponent() {
  using Self = SceneTriggerComponent;
  using Item = const Ptr<ReqMapItem>&;
  using Row = const Ptr<Self::Row>&;
  using Config = const Ptr<SceneTriggerConfig>&;
  TypeBuilder<Self>("SceneTriggerComponent")
      .base<BaseSceneComponent>()
      .property("bossComeRoot", &Self::bossComeRoot)
      .field("m_bosslist", &Self::m_bosslist)
      .field("m_useTriggerLog", &Self::m_useTriggerLog)
      .method("UpdateLogic", &Self::UpdateLogic)
      .method("AddSceneTrigger", static_cast<void (Self::*)(Row, Item, int)>(&Self::AddSceneTrigger))
      .method("AddSceneTrigger", static_cast<void (Self::*)(Config, Item)>(&Self::AddSceneTrigger))
      .method("AddSceneTrigger_Lua", static_cast<void (Self::*)(int, Row, Item, int)>(&Self::AddSceneTrigger_Lua))
      .method("AddSceneTrigger_Lua", static_cast<void (Self::*)(int, Config, Item)>(&Self::AddSceneTrigger_Lua))
      .method("CanTriggerAdd", static_cast<bool (Self::*)(Row, int) const>(&Self::CanTriggerAdd))
      .method("CreateSceneTrigger", &Self::CreateSceneTrigger)
      .method("RemoveTrigger", &Self::RemoveTrigger)
      .method("ExecuteTrigger", &Self::ExecuteTrigger)
      .method("AddSceneCreature", &Self::AddSceneCreature)
      .method("GetSceneCreature", &Self::GetSceneCreature)
      .function("ActiveInCurState", &Self::ActiveInCurState)
      .method("checkIsLoopCreateMonster", &Self::checkIsLoopCreateMonster)
      .method("CheckHaveMainCameraTrigger", &Self::CheckHaveMainCameraTrigger)
      .method("GetSceneTrigger", &Self::GetSceneTrigger)
      .method("GetTriggerParams", &Self::GetTriggerParams)
      .method("HandleAddFinishTrigger", &Self::HandleAddFinishTrigger)
      .method("HandleAddBeginTrigger", &Self::HandleAddBeginTrigger)
      .method("HandleAddSucTrigger", &Self::HandleAddSucTrigger)
      .method("HandleAddFailTrigger", &Self::HandleAddFailTrigger)
      .method("HandleAddStopTrigger", &Self::HandleAddStopTrigger)
      .method("HandleTriggerLog", &Self::HandleTriggerLog);
}

}  // namespace

void registerTriggers() {
  RegisterSystem<ConditionTriggerSys>();
  registerTriggerRecords();
  registerTriggerBases();
  registerTriggerComponent();
}

}  // namespace brelm
