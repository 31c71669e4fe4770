#include "combat/skills/entries/ScreenEntries.h"

#include "actors/SceneActor.h"
#include "actors/states/ActorStateType.h"
#include "combat/skills/CSkill.h"
#include "combat/skills/timeline/ActorFightLogicComponent.h"
#include "core/events/EventSys.h"
#include "core/time/LockStep.h"
#include "core/time/TimerSys.h"
#include "engine/base/SharedLogic.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"
#include "lua/CacheLuaVariable.h"
#include "map/MapDatas.h"
#include "schema/tables/skill_display.h"
#include "ui/BrelmWindowMgr.h"
#include "view/camera/follow/FollowCamera.h"

namespace brelm {

namespace {

bool isCastByPlayer(ActorFightLogicComponent& fightLogic) {
  const SharedLogic::ForTheView onlySeen;
  const SceneActor* caster = fightLogic.GetOwner();
  return caster->GetSceneActorType() == ActorType::Player && caster->m_isMyCard;
}

int atEndOfWindow(const BaseEffectInfo& info, const TimerSys::CallBack& callback) {
  return TimerSys::Instance()->AddTimerEventByLeftTime(callback, (info.m_time.y - info.m_time.x).scalar());
}

}  // namespace

// ---- Windows

ShowWindowEffectInfoData::ShowWindowEffectInfoData(const ResSkillShowWindow& row)
    : EffectWindow(row.StartTime, row.StartTime + row.DurationTime),
      m_wndType(row.WindowType),
      m_strParams(row.StrParam.str()) {}

std::string ShowWindowHandle::GetWindowNameByType(int type) {
  return type == ShowWindowEffectInfoData::kJointAttack ? "JointAttackUIWindow" : "";
}

void ShowWindowHandle::InitByCombo(CSkill& skill, int skillSeq, ActorFightLogicComponent& fightLogic) {
  if (isCastByPlayer(fightLogic))
    QueueCopies(skill.m_showWndEffect, EffectType::ShowWindowEffect, skillSeq, fightLogic);
}

void ShowWindowHandle::Execute(ActorFightLogicComponent&, BaseEffectInfo& info) {
  const auto& entry = static_cast<ShowWindowEffectInfo&>(info);
  const std::string name = GetWindowNameByType(entry.m_wndType);
  const Ptr<Camera>& camera = FollowCamera::Shared().m_Camera;
  if (name.empty() || !camera || !camera->object()->isActive()) return;
  BrelmWindowMgr::Instance()->SetWindowStatus(name, true, entry.m_state, box(entry.m_strParams), nullptr, false);
  atEndOfWindow(info,
                [name](int) { BrelmWindowMgr::Instance()->SetWindowStatus(name, false, 0, nullptr, nullptr, false); });
}

// ---- The controls

void HideOperationUIHandle::InitByCombo(CSkill& skill, int, ActorFightLogicComponent& fightLogic) {
  if (!skill.m_hideOperationUI || !isCastByPlayer(fightLogic)) return;
  HideOperationUI& entry = TakeIdle(skill.m_hideOperationUI);
  entry.Reset();
  // It belongs to no play.
  Queue(entry, EffectType::HideOperationUIEffect, 0, fightLogic);
}

void HideOperationUIHandle::Execute(ActorFightLogicComponent&, BaseEffectInfo& info) {
  EventSys::AddEventNow(EEventType::UI_Msg_PlayUIHide, box(false), box(true));
  if (ms_timerSeq > 0) TimerSys::Instance()->RemoveTimerEvt(ms_timerSeq);
  ms_timerSeq = atEndOfWindow(info, [this](int) {
    ms_timerSeq = -1;
    EventSys::AddEventNow(EEventType::UI_Msg_PlayUIHide, box(true), box(true));
  });
}

// ---- Those who stand in the way

SceneDisappearData::SceneDisappearData(const ResSkillSceneDisappear& row)
    : EffectWindow(row.StartTime, row.EndTime), n_angle(Thousandths(row.Angle)), m_raduis(Thousandths(row.Radius)) {}

void SceneDisappearHandle::InitByCombo(CSkill& skill, int skillSeq, ActorFightLogicComponent& fightLogic) {
  if (skill.m_disableMoveCamera) return;
  for (const Ptr<SceneDisappear>& prototype : skill.m_sceneDisappearList) {
    const Ptr<SceneDisappear> entry = prototype->Clone();
    if (!entry->m_camera) entry->m_camera = Camera::main();
    if (entry->m_camera) Queue(*entry, EffectType::SceneDisappearEffect, skillSeq, fightLogic);
  }
}

void SceneDisappearHandle::Execute(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info) {
  if (CacheLuaVariable::GetMapTypeState(MapKind::ARENA)) return;
  auto& entry = static_cast<SceneDisappear&>(info);
  entry.m_oldCullMask = entry.m_camera ? static_cast<int>(entry.m_camera->cullingMask) : 0;
  const SceneActor& hero = *fightLogic.GetOwner();
  if (LockStep::IsOn() || !hero.m_isHero() || hero.StateType != ActorStateType::Skill) return;

  const Vector3 tip = hero.GetViewPosition();
  const float cosine = std::cos(entry.n_angle * kDegreesToRadians);
  for (BaseSceneActor* found : MapDatas::Instance()->QueryMapActors(VInt3(tip), VInt(entry.m_raduis))) {
    auto* actor = dynamic_cast<SceneActor*>(found);
    // Who is hidden already is not ours to show again.
    if (!actor || actor->GetSceneActorType() == ActorType::Player || actor->IsForceHide()) continue;
    Vector3 way = actor->GetViewPosition() - tip;
    way.y = 0;
    if (way.length() <= entry.m_raduis && Vector3::dot(hero.GetViewForward(), way.normalized()) >= cosine)
      entry.m_dispearTargets.add(actor);
  }
  for (const LifePtr<SceneActor>& actor : entry.m_dispearTargets) actor->DisplayForeHide(true);
}

void SceneDisappearHandle::EndExecute(ActorFightLogicComponent&, BaseEffectInfo& info, bool) {
  for (const LifePtr<SceneActor>& actor : std::exchange(static_cast<SceneDisappear&>(info).m_dispearTargets, {})) {
    if (actor) actor->DisplayForeHide(false);
  }
}

}  // namespace brelm
