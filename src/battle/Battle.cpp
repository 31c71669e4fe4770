#include "battle/Battle.h"
#include "battle/BaseSceneComponent.h"
#include "battle/GamePassState.h"
#include "battle/compete/AutoBattleSys.h"
#include "battle/compete/CardCompeteTeamMgr.h"
#include "battle/display/ShowOptimizeSys.h"
#include "battle/teams/BattleContextMgr.h"
#include "battle/teams/BattleTeamMgr.h"
#include "core/systems/ByName.h"
#include "core/systems/RegisterSystem.h"
#include "engine/base/TypeRegistry.h"
#include "schema/map/map_file.h"

namespace brelm {

void registerSceneComponentBase() {
  using Base = BaseSceneComponent;
  if (TypeRegistry::find<Base>()) return;
  TypeBuilder<Base>("BaseSceneComponent")
      .property("m_hasInit", &Base::m_hasInit)
      .property("isUpdate", &Base::isUpdate)
      .method("Init", &Base::Init)
      .method("Release", &Base::Release)
      .method("PreEnter", &Base::PreEnter)
      .method("QuickEnter", &Base::QuickEnter)
      .method("Enter", &Base::Enter)
      .method("Leave", &Base::Leave)
      .method("Update", &Base::Update)
      .method("Reset", &Base::Reset)
      .method("BeforeUnLoadScene", &Base::BeforeUnLoadScene)
      .method("AddData", &Base::AddData);
  TypeBuilder<GamePassState>("GamePassState")
      .field("pass", &GamePassState::pass)
      .field("batch", &GamePassState::batch)
      .method("Copy", static_cast<Ptr<GamePassState> (GamePassState::*)() const>(&GamePassState::Copy))
      .method("Equals", &GamePassState::Equals)
      .method("GetHashCode", &GamePassState::GetHashCode);
}

void registerBattle() {
  RegisterSystem<BattleContextMgr>();
  RegisterSystem<BattleTeamMgr>();
  RegisterSystem<AutoBattleSys>();
  registerService<AutoBattleSys, TCoreSystem>("AutoBattleSys")
      .readOnly("IsAutoState", &AutoBattleSys::IsAutoState)
      .readOnly("CanAutoState", &AutoBattleSys::CanAutoState)
      .method("ChangeAutoBattleState", &AutoBattleSys::ChangeAutoBattleState);
  RegisterSystem<ShowOptimizeSys>();
  TypeBuilder<NumberPair>("NumberPair").field("x", &NumberPair::x).field("y", &NumberPair::y);

  registerSceneComponentBase();
  registerFlow();
  registerTriggers();
  registerStatistics();
  registerSideModes();
}

}  // namespace brelm
