#include "battle/city/BuildingItem.h"

#include "core/events/EventSys.h"
#include "core/settings/ConstantsData.h"
#include "core/settings/LayerConstants.h"
#include "core/text/TextData.h"
#include "core/time/TimerSys.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/effects/ParticleSystem.h"
#include "engine/math/Color.h"
#include "engine/physics/BoxCollider.h"
#include "lua/calls/CityCalls.h"
#include "map/MapDatas.h"
#include "map/collision/MapHeightDataUtil.h"
#include "schema/tables/buildings.h"
#include "tables/TableLoader.h"
#include "ui/BrelmUITools.h"
#include "view/effects/AirWallFXMono.h"
#include "view/materials/BuildingDissolveMono.h"
#include "view/shadows/CSM.h"
#include "view/terrain/OcclusionCulling.h"

namespace brelm {

namespace {

constexpr int kDissolveInTime = 2014069, kDissolveOutTime = 2014070;
constexpr int kUpgradeEffectText = 1027244, kUnlockEffectText = 1028205, kDissolveColorText = 1028207;
constexpr float kDissolveNoise = 1.5f, kDissolveWidth = 32;
constexpr float kFinishEffectSeconds = 2, kUnlockEffectSeconds = 2.5f;

/// Levels share the models of their grade. None when the tables do not have both.
Ptr<ResBuildingUpInfo> gradeOfBuilding(int building, int level) {
  ResBuildingID levelKey;
  levelKey.type = building;
  levelKey.level = level;
  const auto row = TableLoader::Instance()->GetEntry<ResBuildingUpList>(levelKey);
  if (!row) return nullptr;
  ResBuildingUpInfoID gradeKey;
  gradeKey.type = building;
  gradeKey.grade = row->grade;
  return TableLoader::Instance()->GetEntry<ResBuildingUpInfoList>(gradeKey);
}

}  // namespace

BuildingItem::BuildingItem(const Ptr<Transform>& mainScene, const Ptr<ResBuilding>& row) : m_BuildingData(row) {
  const std::string& name = row->scenename;
  buildingRootTs = SceneObject::create(name + "_Root")->transform();
  if (name.empty()) return;
  m_upgradeFX = mainScene->find(TextData::GetText(kUpgradeEffectText) + name);
  m_unlockFX = mainScene->find(TextData::GetText(kUnlockEffectText) + name);

  const Ptr<Transform> anchor = mainScene->find(row->scenePath);
  buildingRootTs->setParent(anchor ? anchor : mainScene);
  if (anchor) buildingRootTs->setLocalPosition(Vector3::zero);

  if (!m_upgradeFX) return;
  BrelmTools::SetActive(m_upgradeFX, true);
  m_BuildingUpgradeFXMgr.Init(m_upgradeFX, name);
  m_upgradeFinishFX = m_upgradeFX->find("UpgradeFinishFX");
  BrelmTools::SetActive(m_upgradeFinishFX, false);
}

void BuildingItem::Release() {
  endLife();
  ReleaseModels(m_BuildingModelList);
  ReleaseModels(m_PreLoadBuildingModelList);
  // The scene stays when the city is entered from the city.
  if (buildingRootTs) destroy(buildingRootTs->object());
}

void BuildingItem::ReleaseModels(Models& models) {
  for (const auto& model : std::exchange(models, {})) model->m_Object.Release();
}

// ---- Levels

bool BuildingItem::IsArea() const { return m_BuildingData->buildType == static_cast<int>(EBuildType::AreaBuild); }

void BuildingItem::AreaUnlock(int area) {
  if (!IsArea() && m_BuildingData->area == area) SetBuildingLevel(0, false);
}

void BuildingItem::SetBuildingLevel(int level, bool showDissolve) {
  if (!IsArea() && !CSCallLua::CheckBuildingAreaIsUnlockByID(m_BuildingData->ID)) return;
  if (std::exchange(m_nBuildingLevel, level) == level) return;
  const auto grade = gradeOfBuilding(m_BuildingData->ID, level);
  if (!grade) return;

  m_showDissolve = showDissolve;
  ReleaseModels(m_PreLoadBuildingModelList);
  for (const int id : grade->modelID) {
    const auto model = make<BuildingModel>();
    model->m_BuildingModelData = TableLoader::Instance()->GetEntry<ResbuildingModelList>(id);
    if (model->m_BuildingModelData && !model->m_BuildingModelData->modelName.empty())
      m_PreLoadBuildingModelList.add(model);
  }
  if (m_PreLoadBuildingModelList.empty()) return ChangeModel();
  m_isLoadDone = false;
  for (const auto& model : walk(m_PreLoadBuildingModelList)) StartLoad(*model);
}

void BuildingItem::StartLoad(BuildingModel& model) {
  const auto end = [this, &model] {
    model.isLoadDone = true;
    BuildingModelLoadDoneCallback();
  };
  const auto arrive = [this, &model, end](const Ptr<SceneObject>&) {
    SetBuildingObject(model);
    end();
  };
  const std::string name = model.m_BuildingModelData->modelName;
  model.m_Object.Request(RessType::RT_BuildingElement, name, arrive, [name, end] {
    Log::error("MainCityBuildingManager::BuildingModel::StartLoad ==> Building Load Error, Building Name is : " + name);
    end();
  });
}

void BuildingItem::SetBuildingObject(BuildingModel& model) const {
  const Ptr<SceneObject>& object = model.m_Object.obj();
  const ResbuildingModel& row = *model.m_BuildingModelData;
  object->transform()->setParent(buildingRootTs);
  const std::string path = concat(m_BuildingData->scenename, row.scenename.empty() ? "" : "/", row.scenename);
  const Ptr<Transform>& site = buildingRootTs->parent();
  if (const Ptr<Transform> anchor = site ? site->find(path) : nullptr) {
    object->transform()->setPosition(anchor->position());
    object->transform()->setRotation(anchor->rotation());
  } else {
    Log::error(
        concat("MainCityBuildingManager::SetBuildingObject 没有找到建筑模型对应的父节点，建筑模型ID为：", row.ID));
  }
  // The city may be hidden just now.
  for (const auto& box : object->componentsInChildren<BoxCollider>(/*inactiveToo=*/true)) model.m_colliders.add(box);
  object->setActive(false);
}

bool BuildingItem::IsReadyToChange() const {
  return !m_isLoadDone &&
         std::ranges::all_of(m_PreLoadBuildingModelList, [](const auto& model) { return model->isLoadDone; });
}

void BuildingItem::BuildingModelLoadDoneCallback() {
  if (!IsReadyToChange()) return;
  if (!m_showDissolve) return ChangeModel();
  // Another level may have been set by the time that the old building has gone.
  StartBuildingDissolve(/*reverse=*/true, weakly(this, [this] {
                          if (IsReadyToChange()) ChangeModel();
                        }));
}

void BuildingItem::StartBuildingDissolve(bool reverse, const Delegate<void()>& then) const {
  Color edge = Color::red;
  Color::parse(TextData::GetText(kDissolveColorText), edge);
  BrelmTools::GetOrAddComponent<BuildingDissolveMono>(buildingRootTs->object())
      ->HeightDissolve(ConstantsData::GetValue(reverse ? kDissolveOutTime : kDissolveInTime), edge, reverse, then,
                       kDissolveNoise, kDissolveWidth);
}

void BuildingItem::ChangeModel() {
  const auto eachShown = [this](auto use) {
    for (const auto& model : m_BuildingModelList) {
      if (model->m_Object.obj()) use(model->m_Object.obj());
    }
  };
  for (const auto& model : m_BuildingModelList) {
    if (const auto cells = MapHeightDataUtil::ColliderAreaUnder(model->m_colliders)) m_clearedGround.add(*cells);
  }
  eachShown(&CSM::RemoveGameObject);
  eachShown(&OcclusionCulling::RemoveGameObject);
  ReleaseModels(m_BuildingModelList);
  m_BuildingModelList = std::exchange(m_PreLoadBuildingModelList, {});
  m_isLoadDone = true;
  eachShown([](const Ptr<SceneObject>& object) { object->setActive(true); });

  if (m_showDissolve) {
    m_showFXTime = 0;
    BrelmTools::SetActive(m_upgradeFinishFX, true);
    StartBuildingDissolve(/*reverse=*/false, nullptr);
  }
  m_clearedGround.empty() ? UpdateColliderAreaData() : EventSys::AddEvent(EEventType::ChangeMainCityCollider);
  eachShown(&CSM::InsertGameObject);
  eachShown(&OcclusionCulling::InsertGameObject);
}

void BuildingItem::UpdateColliderAreaData() {
  for (const Rect& cells : std::exchange(m_clearedGround, {})) MapHeightDataUtil::Instance()->UpdateColliderArea(cells);
  for (const auto& model : m_BuildingModelList) {
    if (model->m_colliders.empty() || !model->m_Object.obj()) continue;
    MapDatas::UpdateColliderAreaDataByColliders(model->m_colliders);
    for (const auto& collider : model->m_colliders) {
      if (collider->object()->layer() == LayerConstants::AirWall())
        BrelmTools::GetOrAddComponent<AirWallFXMono>(collider->object())->m_buildingData = m_BuildingData;
    }
  }
}

// ---- Effects

void BuildingItem::ShowOrHideUpgradeFX(bool show, bool rightNow) {
  if (!m_upgradeFX) return;
  m_BuildingUpgradeFXMgr.ShowOrHide(show, rightNow, ConstantsData::GetValue(kDissolveOutTime));
  const Ptr<Transform> smoke = BrelmUITools::GetTrans(m_upgradeFX, "Particle System");
  if (const auto particles = smoke ? smoke->object()->component<ParticleSystem>() : nullptr) particles->loop = show;
  if (show) BrelmTools::SetActive(BrelmUITools::GetTrans(m_upgradeFX, "Particle"), false);
}

void BuildingItem::ShowUnlockFx(const Delegate<void()>& callback) const {
  const auto end = [effect = m_unlockFX, callback](int) {
    BrelmTools::SetActive(effect, false);
    if (callback) callback();
  };
  if (!m_unlockFX) return end(0);
  BrelmTools::SetActive(m_unlockFX, true);
  TimerSys::Instance()->AddTimerEventByLeftTime(end, kUnlockEffectSeconds, /*ignoreTimeScale=*/true);
}

void BuildingItem::Update(float deltaTime) {
  m_BuildingUpgradeFXMgr.Update(deltaTime);
  if (!m_upgradeFinishFX || !m_upgradeFinishFX->object()->activeSelf()) return;
  m_showFXTime += deltaTime;
  if (m_showFXTime > kFinishEffectSeconds) BrelmTools::SetActive(m_upgradeFinishFX, false);
}

}  // namespace brelm
