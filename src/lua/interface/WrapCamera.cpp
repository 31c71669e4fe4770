#include "actors/SceneActor.h"
#include "core/events/EventSys.h"
#include "core/settings/LayerConstants.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/device/Input.h"
#include "engine/render/Camera.h"
#include "lua/CacheLuaVariable.h"
#include "lua/interface/Families.h"
#include "lua/interface/WrapInstances.h"
#include "ui/BaseUITools.h"
#include "ui/BrelmWindowMgr.h"
#include "ui/events/WindowEventLister.h"
#include "view/camera/AccelerometerComponent.h"
#include "view/camera/follow/FollowCamera.h"
#include "view/input/FightInput.h"
#include "view/input/WidgetTouch.h"
#include "view/quality/QualitySys.h"

namespace brelm {

/// The main camera, the player's fingers, and the events of widgets.
namespace {

// ---- Camera

void SetCameraCullMaskOr(const Ptr<Transform>& camTrans, int layer1, int layer2) {
  const auto bit = [](int layer) { return 1u << (layer & 31); };
  if (const auto camera = camTrans->object()->component<Camera>()) camera->cullingMask = bit(layer1) | bit(layer2);
}

void AddCameraEffect(const std::string& fxName) {
  const Ptr<Camera> camera = FollowCamera::Shared().m_Camera;
  if (!camera) return;
  if (const auto known = camera->transform()->find(fxName)) return known->object()->setActive(true);
  if (const auto fx = AddFxSync(fxName, camera->transform(), /*resetName=*/true))
    BrelmTools::SetLayer(fx, LayerConstants::HeadName(), /*setChildren=*/true);
}

void DisableCameraEffect(const std::string& fxName) {
  const Ptr<Camera> camera = FollowCamera::Shared().m_Camera;
  if (const auto fx = camera ? camera->transform()->find(fxName) : nullptr) fx->object()->setActive(false);
}

void setHeadCameraActive(bool active) {
  if (const auto& camera = FollowCamera::Shared().m_3DUICamera) camera->object()->setActive(active);
}

void SetMainCameraActive(bool active) {
  if (const auto& camera = FollowCamera::Shared().m_Camera) camera->object()->setActive(active);
  setHeadCameraActive(active);
}

void SetMainCameraEnabled(bool enabled) {
  if (const auto& camera = FollowCamera::Shared().m_Camera) camera->setEnabled(enabled);
  setHeadCameraActive(enabled);
  enabled ? QualitySys::ShowEffects() : QualitySys::HideEffects(QualitySys::WATER | QualitySys::SHADOW);
}

void FollowCamera_SetDistanceSetting(float value) {
  CacheLuaVariable::Shared().m_cameraDis = value;
  FollowCamera::SetDistanceSetting(value);
  EventSys::AddEventNow(EEventType::UI_Msg_ResetCamera, box(true));
}

void EnableAcceler(bool enable) {
  if (const auto tilt = AccelerometerComponent::Instance()) tilt->setEnabled(enable);
}

// ---- Fingers

Ptr<WidgetTouch> makeJoystick(const Ptr<Transform>& trans) {
  const Ptr<WidgetTouch> stick = trans ? BrelmTools::GetOrAddComponent<WidgetTouch>(trans->object()) : nullptr;
  const Ptr<Transform> eye = BrelmWindowMgr::Instance()->m_uiCameraTrans;
  if (const auto camera = eye ? eye->object()->component<Camera>() : nullptr) WidgetTouch::Shared().m_cam = camera;
  return stick;
}

void SetWidgetTouchWithin(const Ptr<Transform>& trans, const Ptr<Transform>& outTrans) {
  if (const auto stick = makeJoystick(trans)) stick->Init(outTrans);
}

List<Vector3> GetTouchPosition() {
  List<Vector3> places;
  for (const Touch& touch : Input::touches()) places.add({touch.position.x, touch.position.y, 0});
  return places;
}

void RegisterOnDragAndRotate(const Ptr<Transform>& dragTrans, const Ptr<Transform>& rotateTrans, float speed) {
  if (!rotateTrans) throwNullReference(typeid(Transform).name());
  const auto turn = [rotateTrans, speed](const Ptr<SceneObject>&, const Vector2& delta, const Ptr<UIEventData>&) {
    if (rotateTrans) rotateTrans->rotateAround(rotateTrans->position(), rotateTrans->up(), -delta.x * speed);
  };
  WindowEventLister::Instance()->RegisterOnDrag(dragTrans->object(), turn);
}

// ---- Events of widgets

Ptr<UIEventData> GetEventData(const Ptr<SceneObject>& gb) {
  const Ptr<UIBrEventTigger> trigger = gb->component<UIBrEventTigger>();
  return trigger ? trigger->m_data : nullptr;
}

void SetEventData(const Ptr<Transform>& trans, int64_t intParam, const MaybeText& strParam,
                  const Ptr<Object>& objParam) {
  if (const auto trigger = trans->object()->component<UIBrEventTigger>())
    trigger->SetEventData(intParam, strParam, objParam);
}

void CallOnPressEvent(const Ptr<SceneObject>& targetGo) {
  if (!targetGo) return;
  for (const bool pressed : {true, false}) WindowEventLister::Instance()->OnPress(targetGo, pressed, nullptr);
}

void CallClickEvent(const Ptr<SceneObject>& targetGo) {
  WindowEventLister::Instance()->OnClickWithFrameCount(targetGo, GetEventData(targetGo), /*bFrameCount=*/false);
}

void placeOverHead(const Ptr<Transform>& trans, SceneActor* actor, HeadIconType iconType) {
  constexpr float kNoShowTime = -1;
  if (trans) BaseUITools::SetPosition(trans, actor, kNoShowTime, kNoShowTime, iconType);
}

}  // namespace

void registerWrapCamera(WrapBuilder& wrapSys) {
  using Place = const Ptr<Transform>&;
  wrapSys.function("SetCameraCullMaskOr", &SetCameraCullMaskOr)
      .function("AddCameraEffect", &AddCameraEffect)
      .function("DisableCameraEffect", &DisableCameraEffect)
      .function("SetMainCameraActive", &SetMainCameraActive)
      .function("SetMainCameraEnabled", &SetMainCameraEnabled)
      .function(
          "GetCameraInChildren", +[](Place trans) { return trans->object()->componentInChildren<Camera>(); })
      .function("FollowCamera_SetDistanceSetting", &FollowCamera_SetDistanceSetting)
      .function(
          "FollowCamera_SetUseHighAngleViewMode",
          +[](int val) { CacheLuaVariable::Shared().m_useHighAngleView = val == 1; })
      .function("EnableAcceler", &EnableAcceler);

  wrapSys.function(
             "SetWidgetTouch", +[](Place trans) { makeJoystick(trans); })
      .function("SetWidgetTouch", &SetWidgetTouchWithin)
      .function("GetTouchPosition", &GetTouchPosition)
      .function("RegisterOnDragAndRotate", &RegisterOnDragAndRotate)
      .function("FightInputClickF12", forwarded<&FightInput::F12>);

  wrapSys.function("CallOnPressEvent", &CallOnPressEvent)
      .function("CallClickEvent", &CallClickEvent)
      .function("GetEventData", &GetEventData)
      .function(
          "GetEventData", +[](Place trans) { return GetEventData(trans->object()); })
      .function("SetEventData", &SetEventData, MaybeText(), nullptr);

  wrapSys
      .function(
          "BaseUITools_WorldToScreenPos", +[](const Vector3& pos) { return BaseUITools::WorldToScreenPos(pos); })
      .function("BaseUITools_SetPosition", &placeOverHead, HeadIconType::HP)
      .function(
          "BaseUITools_SetPosition_Tips",
          +[](Place trans, SceneActor* actor) { placeOverHead(trans, actor, HeadIconType::Lock); });
}

}  // namespace brelm
