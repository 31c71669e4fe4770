#include "combat/damage/state/GuideArrow.h"

#include <cmath>
#include <string>

#include "actors/GameActorMgr.h"
#include "actors/SceneActor.h"
#include "actors/states/ActorStateType.h"
#include "core/settings/ConstantsData.h"
#include "engine/math/Vector3.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "resources/ResourceMgr.h"
#include "resources/ResourceTypes.h"
#include "resources/instances/InstanceObject.h"
#include "schema/enums/PointType.h"
#include "ui/BaseUITools.h"
#include "ui/BrelmWindowMgr.h"

namespace brelm {
namespace {

constexpr int kMinDoorArrowDistance = 901134, kMinMonsterArrowDistance = 901135;
constexpr float kArrowTargerRefreshInterval = 1;

/// All cards share the two.
struct ArrowModels {
  Ptr<SceneObject> toPlace, toMonster;
};

bool ensureArrow(Ptr<SceneObject>& arrow, const std::string& name) {
  if (arrow) return true;
  if (const Ptr<InstanceObject> instance = ResourceMgr::CreateInstance(RessType::RT_MapElement, name))
    arrow = instance->m_GameObject;
  return static_cast<bool>(arrow);
}

}  // namespace

bool GuideArrow::Show(PointType type, const Vector3& destination) {
  ArrowModels& models = processState<ArrowModels>();
  if (!ensureArrow(models.toPlace, "arrow1") || !ensureArrow(models.toMonster, "arrow2")) return false;
  const bool isToMonster = type == PointType::PT_Monster;
  m_ArrowIsActive = true;
  m_CurrentDesType = type;
  m_ArrowTarget = nullptr;
  m_refreshArrowTargetCount.SetValue(0);
  m_CurrentArrow = (isToMonster ? models.toMonster : models.toPlace)->transform();
  m_CurrentMinArrowDistance = ConstantsData::GetValue(isToMonster ? kMinMonsterArrowDistance : kMinDoorArrowDistance);
  if (!isToMonster) m_CurrentArrowDes = destination + Vector3::up * 0.1f;
  models.toPlace->setActive(!isToMonster);
  models.toMonster->setActive(isToMonster);
  return true;
}

void GuideArrow::Hide() {
  m_ArrowTarget = nullptr;
  m_CurrentArrow = nullptr;
  m_CurrentArrowDes = Vector3::zero;
  m_ArrowIsActive = false;
  for (const Ptr<SceneObject>& arrow : {processState<ArrowModels>().toPlace, processState<ArrowModels>().toMonster}) {
    if (arrow) arrow->setActive(false);
  }
}

void GuideArrow::Update(const Vector3& ownerPosition) {
  constexpr float kSteepest = 3, kLowering = 2.9f;
  if (!m_CurrentArrow) return;
  m_CurrentArrow->setPosition(ownerPosition);
  if (m_CurrentDesType == PointType::PT_Monster) FollowBoss();

  const bool isNear =
      (m_CurrentArrowDes - ownerPosition).lengthSquared() < m_CurrentMinArrowDistance && IsTargetOnScreen();
  const bool isShown = !isNear && m_ArrowIsActive && !m_CantShowArrow;
  m_CurrentArrow->object()->setActive(isShown);
  if (isShown) {
    if (m_CurrentArrowDes.y - ownerPosition.y > kSteepest) m_CurrentArrowDes.y -= kLowering;
    m_CurrentArrow->setForward(m_CurrentArrowDes - ownerPosition);
  } else if (!m_CantShowArrow) {
    m_ArrowIsActive = false;
  }
}

void GuideArrow::FollowBoss() {
  if (!m_ArrowTarget || m_ArrowTarget->StateType == ActorStateType::Dead ||
      static_cast<int>(m_ArrowTarget->GetState()) <= 0) {
    const bool isDue = m_refreshArrowTargetCount.Value() <= 0;
    m_ArrowTarget = isDue ? GameActorMgr::Instance()->CurrentTargetBoss() : nullptr;
    if (isDue) m_refreshArrowTargetCount.SetValue(kArrowTargerRefreshInterval);
  }
  m_ArrowIsActive = static_cast<bool>(m_ArrowTarget);
  if (m_ArrowTarget && m_ArrowTarget->moveComponent) m_CurrentArrowDes = m_ArrowTarget->GetPosition();
}

bool GuideArrow::IsTargetOnScreen() const {
  return !m_ArrowTarget || std::abs(BaseUITools::WorldToScreenPos(m_ArrowTarget->GetPosition()).x) <
                               static_cast<float>(BrelmWindowMgr::Instance()->GetScreenWidth());
}

}  // namespace brelm
