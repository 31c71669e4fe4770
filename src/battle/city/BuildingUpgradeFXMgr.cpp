#include "battle/city/BuildingUpgradeFXMgr.h"

#include "core/tools/BrelmTools/Scene.h"
#include "engine/render/shapes/Renderer.h"
#include "engine/render/surfaces/Material.h"

namespace brelm {

bool BuildingUpgradeFXMgr::Part::Find(const Ptr<Transform>& effect, const std::string& name) {
  const Ptr<Transform> found = effect->find(name);
  if (found) m_Renderer = found->object()->componentsInChildren<Renderer>(/*inactiveToo=*/true);
  if (!m_Renderer.empty()) m_rootTs = found;
  return found != nullptr;
}

void BuildingUpgradeFXMgr::Part::Set(const char* property, float value) const {
  for (const auto& renderer : m_Renderer) {
    if (!renderer) continue;
    for (const auto& material : renderer->materials()) {
      if (material) material->setFloat(property, value);
    }
  }
}

void BuildingUpgradeFXMgr::Init(const Ptr<Transform>& effect, const std::string& scenename) {
  const auto find = [&](Part& part, const char* kind, const std::string& name) {
    if (part.Find(effect, name)) return;
    Log::error(concat("MainCityBuildingManager::", kind, "::Init  not find ", name,
                      " in cur scene, buildingName = ", scenename));
  };
  find(m_HammerItem, "HammerItem", "TX@zhuchengshengji_tiechui");
  find(m_ScaffoldItem, "ScaffoldItem", "ShenJiBiaoXian_" + scenename);
}

void BuildingUpgradeFXMgr::ShowOrHide(bool show, bool rightNow, float duration) {
  m_isShow = show;
  m_Duration = rightNow ? 0 : duration;
  m_curTime = 0;
  m_needUpdate = true;
  Activate(show || !rightNow);
  Update(0);
}

void BuildingUpgradeFXMgr::Update(float deltaTime) {
  if (!m_needUpdate) return;
  m_curTime += deltaTime;
  m_needUpdate = m_curTime < m_Duration;
  const float progress = m_needUpdate ? m_curTime / m_Duration : 1;
  ShowShare(m_isShow ? progress : 1 - progress);
  if (!m_needUpdate && !m_isShow) Activate(false);
}

void BuildingUpgradeFXMgr::Activate(bool active) const {
  BrelmTools::SetActive(m_HammerItem.m_rootTs, active);
  BrelmTools::SetActive(m_ScaffoldItem.m_rootTs, active);
}

void BuildingUpgradeFXMgr::ShowShare(float share) const {
  m_HammerItem.Set("_AlphaValue", share);
  m_ScaffoldItem.Set("_Dissolve", 1 - share);
}

}  // namespace brelm
