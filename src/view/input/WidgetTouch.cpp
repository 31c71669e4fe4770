#include "view/input/WidgetTouch.h"

#include "core/events/EventSys.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/physics/BoxCollider.h"
#include "engine/render/Camera.h"
#include "engine/scene/Transform.h"
#include "engine/ui/touch/UiCamera.h"
#include "engine/ui/touch/UiTouch.h"
#include "lua/calls/ServiceCalls.h"
#include "ui/BrelmWindowMgr.h"
#include "ui/events/WindowEventLister.h"

namespace brelm {

namespace {

Vector2 touchPosition() {
  const Ptr<UiTouch>& touch = UiCamera::currentTouch();
  return touch ? touch->position : Vector2();
}

Ptr<Camera> windowsCamera() {
  const Ptr<Camera>& camera = BrelmWindowMgr::Instance()->m_uicamera;
  return camera ? camera : WidgetTouch::Shared().m_cam;
}

}  // namespace

void WidgetTouch::Init(const Ptr<Transform>& outTrans) {
  if (std::exchange(hasInit, true)) return;
  m_outTrans = outTrans;
  m_joyOriPos = transform()->localPosition();
  m_collider = object()->component<BoxCollider>();
  m_outCollider = outTrans->object()->component<BoxCollider>();
  BrelmTools::SetActive(outTrans->find("ColMask"), false);

  using Data = Ptr<UIEventData>;
  WindowEventLister::Instance()->RegisterOnPress(
      outTrans->object(), [self = Ptr(this)](const Ptr<SceneObject>&, bool pressed, const Data&) {
        if (self) self->OnOutPress(pressed);
      });
  WindowEventLister::Instance()->RegisterOnDrag(
      outTrans->object(), [self = Ptr(this)](const Ptr<SceneObject>&, const Vector2& way, const Data&) {
        if (self && way != Vector2::zero) self->onDrag(way);
      });
  SetState(CSCallLua::SystemSetSys_GetKeyValue("joyFV") == 1);
  EventSys::AddHandler(EEventType::OpenOrCloseJoystickMove, bind(this, &WidgetTouch::OnModeChange));
}

void WidgetTouch::SetState(bool useOut) {
  if (!m_collider || !m_outCollider) return;
  m_collider->setEnabled(!useOut);
  m_outCollider->setEnabled(useOut);
}

void WidgetTouch::OnModeChange(const Ptr<Object>& isFree, const Ptr<Object>&) {
  if (isFree) SetState(unbox<bool>(isFree));
}

Vector2 WidgetTouch::CheckIsClickInBox(const Ptr<Transform>& area, float x, float y) {
  const Ptr<Transform> corner = area->find("HeightGo");
  if (!corner) return {};
  const Ptr<Camera> camera = windowsCamera();
  const Vector2 centre = camera->worldToScreen(area->position()).xy();
  const Vector2 toCorner = camera->worldToScreen(corner->position()).xy() - centre;
  const Vector2 half(std::abs(toCorner.x), std::abs(toCorner.y)), way = Vector2(x, y) - centre;
  if (std::abs(way.x) <= half.x && std::abs(way.y) <= half.y) return {};

  // The edge is that between the two nearest corners: a side if the next corner above or below is nearer than the next
  // one across. The way is cut where it crosses that edge's line, and held to the box.
  const float across = std::abs(way.x) * half.x, along = std::abs(way.y) * half.y;
  const bool isSide = across > along || way.y == 0;
  const Vector2 crossing = way * (isSide ? half.x / std::abs(way.x) : half.y / std::abs(way.y));
  return centre + Vector2::max(-half, Vector2::min(half, crossing));
}

void WidgetTouch::onPress(bool pressed) {
  if (!pressed) return LetGo();
  if (m_needCheck || !Shared().m_cam) return;
  Tap();
  m_needCheck = true;
}

void WidgetTouch::OnOutPress(bool pressed) {
  if (!pressed) {
    transform()->setLocalPosition(m_joyOriPos);
    return LetGo();
  }
  if (!Shared().m_cam) return;
  const Vector2 touch = touchPosition(), onEdge = CheckIsClickInBox(m_outTrans, touch.x, touch.y);
  transform()->setPosition(windowsCamera()->screenToWorld(Vector3(onEdge == Vector2::zero ? touch : onEdge)));
  BrelmTools::SetLocalPositionZ(transform(), 0);
  Tap();
}

void WidgetTouch::onDrag(const Vector2&) {
  m_currentPos = touchPosition();
  if (!std::exchange(m_needCheck, true)) NotifyMove();
}

void WidgetTouch::onFrame() {
  if (m_needCheck) NotifyMove();
}

void WidgetTouch::onDisable() {
  m_hasMove = true;
  LetGo();
}

void WidgetTouch::onDestroy() { EventSys::RemoveHander(this); }

void WidgetTouch::Tap() {
  if (Shared().On_JoystickTap) Shared().On_JoystickTap(true, {});
  m_currentPos = touchPosition();
}

void WidgetTouch::LetGo() {
  const bool hasMoved = m_hasMove;
  ForgetTouch();
  if (hasMoved && Shared().On_JoystickTouchUp) Shared().On_JoystickTouchUp(false, {});
}

void WidgetTouch::ForgetTouch() {
  m_currentPos = {};
  m_needCheck = m_hasMove = false;
}

void WidgetTouch::NotifyMove() {
  const State& shared = Shared();
  if (!shared.On_JoystickMove || !shared.m_cam) return;
  shared.On_JoystickMove(true, m_currentPos - shared.m_cam->worldToScreen(transform()->position()).xy());
  m_hasMove = true;
}

}  // namespace brelm
