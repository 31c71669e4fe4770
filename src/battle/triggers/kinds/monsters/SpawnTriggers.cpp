#include "battle/triggers/kinds/monsters/SpawnTriggers.h"
#include "battle/Fight.h"
#include "battle/triggers/SceneTriggerComponent.h"
#include "battle/triggers/kinds/monsters/BorrowedPoint.h"
#include "battle/triggers/kinds/monsters/SceneRendezvousTrigger.h"
#include "battle/triggers/kinds/staging/Staging.h"
#include "core/settings/LayerConstants.h"
#include "core/tools/BrelmTools/Rendering.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/animation/Animator.h"
#include "engine/physics/Collider.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "lua/calls/BossCalls.h"
#include "lua/calls/TeamPveCalls.h"
#include "map/props/ScenePropComponent.h"
#include "math/random/RandomMgr.h"
#include "resources/ResourcePathConst.h"
#include "resources/instances/InstanceObject.h"
#include "resources/instances/PrefabLoaderManager.h"
#include "schema/tables/monsters.h"
#include "schema/tables/scene_triggers.h"
#include "tables/TableHelper.h"

namespace brelm {

namespace {

constexpr int kSectors = 6, kSectorDegrees = 60;

int drawBelow(size_t count) { return RandomMgr::Instance()->GetRandom(0, static_cast<int>(count), true); }

void hideAsCreature(const Ptr<SceneObject>& model) {
  const auto& props = Fight::Map().m_propComponent;
  Staging::Attach(model, props && props->propsParentRoot() ? props->propsParentRoot()->transform() : nullptr);
  model->setActive(false);
  model->setLayer(LayerConstants::Door());
  for (const auto& collider : model->componentsInChildren<Collider>(true)) collider->setEnabled(false);
  Staging::EnsureShaderController(model->transform());
}

void loadAnimations(const Ptr<SceneObject>& model, const std::string& name) {
  const std::string path = concat(ResourcePathConst::RESOURCE_ROOT_PATH, "Prefab/AnimatorController/Monster/", name,
                                  ResourcePathConst::FILE_SUFFIX_PREFAB);
  PrefabLoaderManager::Instance()->LoadPrefabAsync(path, [model](EventArg asset, const std::string&, EventArg) {
    const Ptr<SceneObject> carrier = as<SceneObject>(asset);
    if (!model || !carrier) return;
    const Ptr<Animator> given = carrier->component<Animator>(), own = model->componentInChildren<Animator>(true);
    if (given && own) BrelmTools::ReplaceAnimator(own, given->controller());
  });
}

}  // namespace

// ---- Groups

bool CreateMonsterTrigger::LayOut(int monsterAt, int radiusAt) {
  constexpr float kMostFilled = 0.7f;
  const int count = Number(1);
  if (!m_mapItem || count <= 0) {
    Log::error(concat(m_mapItem ? "刷怪触发器配置错误 id:" : "刷怪触发器依赖地图编辑器编辑点，不能直接通过任务添加 id:",
                      m_config->ID));
    return false;
  }
  m_mapItem->m_id = Number(monsterAt);
  int edge = 1;
  while (kMostFilled * static_cast<float>(3 * int64_t{edge} * (edge - 1) + 1) < static_cast<float>(count)) ++edge;
  m_unitEdgeLen = VInt(Number(radiusAt)) * Constants::VALUE_RATIO_VINT / VInt(static_cast<float>(edge) - 0.5f);
  if (count < 2) return true;

  for (List<Cell>& cells : m_randomList) {
    for (int ring = 1; ring < edge; ++ring) {
      for (int step = 0; step < ring; ++step) cells.add({ring, step});
    }
    for (int i = 0; i < cells.count(); ++i)
      std::swap(cells[i], cells[RandomMgr::Instance()->GetRandom(i, cells.count(), true)]);
  }
  return true;
}

VInt3 CreateMonsterTrigger::GetBornPosition(int idx) const {
  const VInt3 centre(vectorOf(m_mapItem->m_position));
  if (idx == 0) return centre;
  const int sector = idx % kSectors;
  const Cell& cell = m_randomList[sector][(idx - 1) / kSectors];
  const auto along = [&](int edge, int cells) {
    return VInt3::forward.RotateY(kSectorDegrees * edge) * m_unitEdgeLen * VInt(cells);
  };
  return centre + along(sector + 2, cell.step) - along(sector + 1, cell.ring);
}

void CreateMonsterTrigger::CreateGroup(int count) const {
  const BorrowedPoint point(m_mapItem);
  for (int i = 0; i < count; ++i) {
    if (SceneActor* monster = point.Create()) Fight::PutOnGround(*monster, GetBornPosition(i));
  }
}

int CreateMonsterTrigger::CountAlive() const { return Fight::CountAlive(m_mapItem->m_id); }

bool CreateMonsterTrigger::Execute() {
  CreateGroup(Number(1));
  return false;
}

bool CreateMonsterMaxNumTrigger::Execute() {
  m_mapItem->m_miniMapGroup = BrelmTools::GetGenerateMiniMapGroup();
  if (CountAlive() > 0) CreateGroup(Number(1) - CountAlive());
  return false;
}

int StormCreateMonsterTrigger::GetTriggerMaxIndex() const {
  int highest = 0;
  for (const auto& row : TableLoader::Instance()->GetTable<ResSceneTriggerList>()) {
    if (row->type == m_config->type && !row->numParam.empty()) highest = std::max(highest, row->numParam[0]);
  }
  return highest;
}

bool StormCreateMonsterTrigger::Prepare() {
  if (!LayOut(3, 4)) return false;
  m_maxTriggerIndex = GetTriggerMaxIndex();
  CSCallLua::StormSys_SetTriggerIndex(1);
  return true;
}

bool StormCreateMonsterTrigger::Execute() {
  constexpr int kFirstOfCycle = 2;
  const int wave = Number(0);
  if (CSCallLua::StormSys_GetTriggerIndex() != wave) return false;
  CreateGroup(Number(1) - CountAlive());
  CSCallLua::StormSys_SetTriggerIndex(wave < m_maxTriggerIndex ? wave + 1 : kFirstOfCycle);
  return false;
}

void UpdateInitMonsterTrigger::Update(VInt) {
  if (!SceneTriggerComponent::ActiveInCurState(m_mapItem->GetState(), Fight::State(), false)) return EndExecute();
  if (m_lastTime && Fight::Time() - *m_lastTime < Fight::Milliseconds(Number(1))) return;
  m_lastTime = Fight::Time();
  const BorrowedPoint point(m_mapItem);
  List<VInt3> places;
  for (int i = 0; i < Number(0); ++i) {
    SceneActor* monster = point.Create();
    if (!monster) continue;
    if (places.empty())
      SceneRendezvousTrigger::CalcPos(VInt3(vectorOf(m_mapItem->m_rotation)), VInt3(vectorOf(m_mapItem->m_position)),
                                      monster->GetViewRadius(), Number(0), places);
    monster->SetLogicPosition(places[i], true);
  }
}

// ---- The team's trial

bool CreateBoxTrigger::Execute() {
  const int boxId = CSCallLua::TeamPVEFightView_GetCurBoxID();
  if (boxId == 0) return false;
  const BorrowedPoint point(m_mapItem);
  m_mapItem->m_id = boxId;
  m_mapItem->m_level = Number(0);
  const std::string position = CSCallLua::TeamPVESys_GetBoxPos();
  BorrowedPoint::Move(*m_mapItem, position, CSCallLua::TeamPVESys_GetBoxRot());
  if (const SceneActor* chest = point.Create())
    CSCallLua::TeamPVESys_SetCurBoxScoreRecord(m_mapItem->m_id, chest->m_uniqueID);
  return false;
}

bool LoopCreateMonsterTrigger::Execute() {
  using namespace CSCallLua;
  const int batch = TeamPVEFightView_GetCurBatch();
  if (batch != 0 && !(TeamPVEFightView_CanCreateMonster() && TeamPVEFightView_GetCanTriggerNextState())) return false;
  TeamPVEFightView_SetCurBatch(batch + 1);
  EventSys::AddEvent(EEventType::SlPVETeamMonsterBatch);
  return false;
}

// ---- Others

bool ScenePreloadMonsterTrigger::Execute() {
  const auto monster = Number(0) != 0 ? TableHelper::GetResMonster(Number(0)) : nullptr;
  const auto model = monster ? Fight::Row<ResMonsterModelResourcesList>(monster->monsterModelResourcesID) : nullptr;
  if (!model) return false;
  Staging::Load(*this, ResourcePathConst::ENEMY_MONSTER_PATH + model->modelPath,
                [this, model](const Ptr<InstanceObject>& instance) {
                  hideAsCreature(instance->m_GameObject);
                  Owner().AddSceneCreature(instance, Number(0));
                  loadAnimations(instance->m_GameObject, Text(0).empty() ? model->modelPath.str() : Text(0));
                });
  return false;
}

bool CreateRangeBuffTrigger::Execute() {
  const List<int> buffIds = Fight::ParseList(Text(0));
  if (buffIds.empty()) return false;
  auto rotates = splitText(Text(1), ";"), positions = splitText(Text(2), ";");
  positions.resize(std::max<size_t>(positions.size(), 1));
  rotates.resize(positions.size());
  const BorrowedPoint point(m_mapItem, PointType::PT_RANGE_BUFF);
  m_mapItem->m_id = buffIds[drawBelow(buffIds.size())];
  m_mapItem->m_level = Number(0);
  const int place = drawBelow(positions.size());
  BorrowedPoint::Move(*m_mapItem, positions[place], rotates[place]);

  for (BaseSceneActor* actor : walk(Fight::Actors().GetActorByType(ActorType::NPC))) {
    if (static_cast<SceneActor*>(actor)->pointType() == PointType::PT_RANGE_BUFF)
      Fight::Creator().Destroy(actor->m_SerialID);
  }
  point.Create();
  return false;
}

}  // namespace brelm
