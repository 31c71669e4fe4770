#include "map/props/kinds/SceneMark.h"

#include "actors/kinds/CardActor.h"
#include "battle/teams/BattleTeamMgr.h"
#include "core/events/EventSys.h"
#include "core/settings/Constants.h"
#include "core/time/LockStep.h"
#include "core/time/TimeScaleSys.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/base/SharedLogic.h"
#include "map/MapPoint.h"
#include "map/props/HintEffect.h"
#include "resources/ResourceMgr.h"
#include "resources/instances/InstanceObject.h"

namespace brelm {

int SceneMark::ID() const { return m_reqItem->m_id; }

bool SceneMark::CheckIsLogicCollider(const ScenePropTrigger&) const { return LockStep::IsOn(); }

void SceneMark::OnEnable() {
  SceneProp::OnEnable();
  if (!gameObject()) return;
  PlaceAtPoint();
  AddTrigger(gameObject());
  AddMarkFx();
  if (m_reqItem->m_customInts.empty()) return;
  const VInt distance = VInt(m_reqItem->m_customInts[0]) * Constants::VALUE_RATIO;
  m_disSq = distance * distance;
}

void SceneMark::OnDisable() {
  SceneProp::OnDisable();
  RemoveMarkFx();
  HideButton();
}

void SceneMark::OnUnLoadRes() {
  SceneProp::OnUnLoadRes();
  RemoveMarkFx();
  HideButton();
}

void SceneMark::End() {
  m_end = true;
  ShowMarkFx(false);
  HideButton();
}

void SceneMark::Update() {
  // Who is destroyed on the mark never leaves it.
  if (!m_visitor) HideButton();
  if (!LockStep::IsOn()) CheckShowMarkFx();
}

void SceneMark::UpdateLogic() { CheckShowMarkFx(); }

// ---- The hint

void SceneMark::AddMarkFx() {
  m_wantsFx = true;
  const auto arrive = [self = Ptr<SceneMark>(this)](const Ptr<InstanceObject>& effect) {
    if (!self->m_wantsFx || self->m_markFx) return ResourceMgr::DestroyInstance(effect);
    self->m_markFx = effect;
    effect->m_GameObject->transform()->setPosition(vectorOf(self->m_reqItem->m_position));
    self->ShowMarkFx(self->m_fxActive);
  };
  loadHintEffect(arrive, /*fallBack=*/false);
}

void SceneMark::RemoveMarkFx() {
  m_wantsFx = false;
  ResourceMgr::DestroyInstance(std::exchange(m_markFx, nullptr));
}

void SceneMark::CheckShowMarkFx() {
  const SharedLogic::ForTheView onlySeen;
  constexpr int kFramesBetweenLooks = 5;
  if (!m_markFx || m_end || TimeScaleSys::FrameCount() % kFramesBetweenLooks != 0 || !IsActiveInCurState()) return;
  if (const CardActor* card = BattleTeamMgr::Instance()->GetMainCard())
    ShowMarkFx((card->GetLogicPosition() - VInt3(vectorOf(m_reqItem->m_position))).sqrMagnitude() < m_disSq);
}

void SceneMark::ShowMarkFx(bool show) {
  m_fxActive = show;
  if (m_markFx) BrelmTools::SetActive(m_markFx->m_GameObject, show);
}

// ---- The button

void SceneMark::ShowButton(SceneActor* actor) {
  if (!dynamic_cast<CardActor*>(actor) || m_end || m_selfButtonShow || m_reqItem->m_customInts.count() < 2 ||
      !IsActiveInCurState())
    return;
  m_selfButtonShow = Shared().m_buttonShow = true;
  m_visitor = actor;
  EventSys::AddEvent(EEventType::ShowMarkButton, box(ID()), box(m_reqItem->m_customInts[1]));
}

void SceneMark::HideButton() {
  if (!std::exchange(m_selfButtonShow, false)) return;
  Shared().m_buttonShow = false;
  EventSys::AddEvent(EEventType::ShowMarkButton, box(ID()));
}

}  // namespace brelm
