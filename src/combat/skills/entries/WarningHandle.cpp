#include "combat/skills/entries/WarningHandle.h"

#include "actors/GameActorMgr.h"
#include "actors/SceneActor.h"
#include "actors/presentation/effects/ActorEffectController.h"
#include "ai/ActorBehaviorComponent.h"
#include "ai/agent/BrBehaviorTree.h"
#include "combat/skills/CSkill.h"
#include "combat/skills/timeline/ActorFightLogicComponent.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/animation/Animator.h"
#include "engine/base/SharedLogic.h"
#include "engine/scene/Transform.h"
#include "resources/ResourceMgr.h"
#include "resources/instances/InstanceObject.h"
#include "schema/tables/skill_display.h"
#include "view/effects/SectorConstructor.h"

namespace brelm {

namespace {

struct WarningShape {
  const char* templateName = nullptr;
  Vector3 offset, scale;
};

WarningShape shapeOf(const WarningData& warning, const BaseSceneActor& at) {
  using enum WarningData::WarningType;
  const Vector3 aboveGround(0, 0.3f, 0);
  const float x = warning.m_scaleX, z = warning.m_scaleZ;
  switch (warning.m_warningType) {
    case WS_Rectangle:
      return {"Warning_Rectangle", aboveGround, {x, 1, z}};
    case WS_Line:
      return {"Warning_Line", at.GetViewForward() + Vector3(0, 1.3f, 0), {1, 1, x}};
    case WS_Circle:
      return {"Warning_Circle", aboveGround, {x, x, x}};
    case WS_Sector:
      return {"Warning_Sector", aboveGround, {z, 1, z}};
    default:
      return {};
  }
}

BaseSceneActor* warnedActor(SceneActor& caster, int target, ActorComponent* given) {
  if (target == WarningData::kAtCaster) return &caster;
  const BrBehaviorTree* agent = caster.behaviorComponent ? caster.behaviorComponent->AIAgent() : nullptr;
  if (agent && target == WarningData::kAtAITarget) return agent->m_target();
  return agent && given && target == WarningData::kAtGivenActor ? given->GetBaseOwner() : nullptr;
}

Ptr<SceneObject> InitWarningObject(ActorFightLogicComponent& fightLogic, const WarningShape& shape, VInt duration,
                                   const Vector3& position, const Rotation& rotation) {
  const Ptr<InstanceObject> instance = ResourceMgr::CreateInstance(RessType::RT_MapElement, shape.templateName);
  if (!instance || !instance->m_GameObject) return nullptr;
  const Ptr<SceneObject> marker = instance->m_GameObject;
  marker->transform()->setParent(nullptr);
  marker->transform()->setPosition(position + shape.offset);
  marker->transform()->setRotation(rotation);
  marker->transform()->setLocalScale(shape.scale);
  marker->setActive(true);

  const auto effect = BrelmTools::GetOrAddComponent<ActorEffectController>(marker);
  effect->Init({.owner = &fightLogic, .instance = instance, .destroyTime = duration, .lockSpeed = true});
  // Its animation is one second long.
  if (const Ptr<Animator> animator = marker->componentInChildren<Animator>()) animator->speed = 1 / duration.scalar();
  fightLogic.AddFxComponent(effect);
  return marker;
}

}  // namespace

WarningData::WarningData(const ResSkillWarning& row)
    : EffectWindow(row.StartTime, row.EndTime),
      m_warningTarget(row.Target),
      m_warningType(static_cast<WarningType>(row.Type)),
      m_scaleX(Thousandths(row.ScaleX)),
      m_scaleZ(Thousandths(row.ScaleZ)),
      m_offsetX(Thousandths(row.OffsetX)),
      m_offsetZ(Thousandths(row.OffsetZ)),
      m_maxWarningRange(Thousandths(row.maxWarningRange)) {}

void WarningHandle::InitByCombo(CSkill& skill, int skillSeq, ActorFightLogicComponent& fightLogic) {
  QueueCopies(skill.m_warningList, EffectType::WarningEffect, skillSeq, fightLogic);
}

void WarningHandle::Execute(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info) {
  HandleWarning(fightLogic, static_cast<Warning&>(info), info.RunTime, info.m_time.y);
}

void WarningHandle::HandleWarning(ActorFightLogicComponent& fightLogic, const WarningData& warning, VInt start,
                                  VInt end, ActorComponent* given) {
  const SharedLogic::ForTheView onlySeen;
  SceneActor& caster = *fightLogic.GetOwner();
  if (end <= start || !caster.CanExecuteLogic() || !GameActorMgr::Instance()->CheckIsEnemy(&caster)) return;
  const BaseSceneActor* at = warnedActor(caster, warning.m_warningTarget, given);
  if (!at || !at->moveComponent) return;

  const Vector3 forward = at->GetLogicForward().vec3(), right(forward.z, 0, -forward.x);
  const Vector3 position = at->GetViewPosition() + forward * warning.m_offsetX + right * warning.m_offsetZ;
  const float range = warning.m_maxWarningRange;
  const WarningShape shape = shapeOf(warning, *at);
  if (!shape.templateName || (range > 0 && Vector3::distance(caster.GetViewPosition(), position) > range)) return;

  const Ptr<SceneObject> marker = InitWarningObject(fightLogic, shape, end - start, position, at->GetRotation());
  if (!marker || warning.m_warningType != WarningType::WS_Sector) return;
  for (const auto& sector : marker->componentsInChildren<SectorConstructor>()) sector->m_angle = warning.m_scaleX;
}

}  // namespace brelm
