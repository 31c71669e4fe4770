#include "view/camera/follow/CameraDrag.h"

#include "actors/GameActorMgr.h"
#include "actors/equipment/VehicleBase.h"
#include "actors/kinds/CardActor.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "combat/damage/specials/ActorDriveComponent.h"
#include "core/events/EventSys.h"
#include "engine/device/DeviceFacts.h"
#include "engine/device/Input.h"
#include "lua/CacheLuaVariable.h"
#include "ui/BrelmUITools.h"

namespace brelm {

namespace {

/// A frame turns this share of what is left, and no less than so many degrees.
constexpr float kDragEase = 0.6f, kMinDragAngle = 0.1f;
/// A drag steeper than this turns the less the steeper it is.
constexpr float kSteepDrag = 0.6f, kSteepDragDamping = 0.4f;

bool isOverJoystick(const Vector2& position) {
  return position.x <= static_cast<float>(DeviceFacts::current().screenWidth) * 0.25f;
}

}  // namespace

void CameraDrag::MeasureScreen() {
  const DeviceFacts& device = DeviceFacts::current();
  const auto width = static_cast<float>(device.screenWidth), height = static_cast<float>(device.screenHeight);
  m_dragYScale = 720 / width;
  m_dragXScale = m_dragYScale * (width / height) / (16.0f / 9);
}

void CameraDrag::OnUIDrag(const Vector2& delta, bool isDragging) {
  m_lastPressPos.reset();
  m_uiDragCameraDelta = isDragging ? std::optional(delta) : std::nullopt;
  if (!isDragging) m_rig.m_isDragCamera = false;
}

bool CameraDrag::IsAllowed() const {
  if (const SceneActor* hero = GameActorMgr::Instance()->GetHero(); hero && hero->IsVehicle()) {
    const ActorDriveComponent& drive = *hero->driveComponent;
    if (drive.m_isDriving && drive.m_vehicle && drive.m_vehicle->m_showFireCamera) return false;
  }
  return CacheLuaVariable::GetMapTypeState(MapKind::ARENA) ||
         (m_canDragCamera && m_target.actor()->viewComponent->canDragCamera());
}

void CameraDrag::UpdateDragCameraPos() {
  if (!IsAllowed()) return DropTurn();
  UpdateDragRotation();
  if (const auto step = std::exchange(m_uiDragCameraDelta, std::nullopt)) return DragCameraPos(*step);

  const std::optional<Vector2> step = Input::touches().empty() ? ReadMouse() : ReadFinger();
  if (step && (m_rig.m_isDragCamera || !(m_rig.m_isAnyTouch || BrelmUITools::CheckClickUI())))
    return DragCameraPos(*step);
  m_rig.m_isDragCamera = false;
  m_lastPressPos.reset();
}

std::optional<Vector2> CameraDrag::ReadMouse() {
  const Vector2 position = Input::mousePosition();
  if (!Input::isHeld(Key::MouseLeft) || isOverJoystick(position)) return std::nullopt;
  return position - std::exchange(m_lastPressPos, position).value_or(position);
}

std::optional<Vector2> CameraDrag::ReadFinger() {
  if (!m_rig.m_isDragCamera) m_lastTouchID = Input::touches()[0].finger;
  for (const Touch& touch : Input::touches()) {
    if (touch.finger == m_lastTouchID)
      return isOverJoystick(touch.position) ? std::nullopt : std::optional(touch.delta);
  }
  return Vector2();
}

void CameraDrag::DragCameraPos(Vector2 delta) {
  const CameraTuning& tuning = m_rig.tuning;
  m_rig.m_isDragCamera = true;
  m_rig.LockHeadingFor(tuning.m_dragLockDirTime);
  if (delta.x != 0) {
    delta.x *= lerp(1, 0, (std::abs(delta.y / delta.x) - kSteepDrag) * kSteepDragDamping);
    m_destDragAngle += delta.x * tuning.m_dragSpeed * m_dragXScale;
    EventSys::AddEventNow(EEventType::DragAngle, box(std::abs(m_destDragAngle)));
  }
  if (delta.y == 0 || m_target.m_isFixPos) return;
  if (!CacheLuaVariable::GetMapTypeState(MapKind::MAINCITY) && !CacheLuaVariable::GetMapTypeState(MapKind::ARENA))
    return;
  const float height = m_rig.m_dragCameraHeight - 0.04f * m_dragYScale * delta.y * tuning.m_dragSpeed;
  m_rig.m_dragCameraHeight = std::max(tuning.m_minDragHeight, std::min(height, tuning.m_maxDragHeight));
}

void CameraDrag::UpdateDragRotation() {
  const float left = m_destDragAngle - m_curDragAngle;
  if (std::abs(left) < kMinDragAngle) {
    if (left != 0) m_rig.TurnHeading(left);
    return DropTurn();
  }
  const float turn = std::copysign(std::max(std::abs(left) * kDragEase, kMinDragAngle), left);
  m_curDragAngle += turn;
  m_rig.TurnHeading(turn);
}

}  // namespace brelm
