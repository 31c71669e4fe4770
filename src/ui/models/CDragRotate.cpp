#include "ui/models/CDragRotate.h"

#include "core/settings/ConstantsData.h"
#include "core/time/TimerSys.h"
#include "engine/animation/Animator.h"
#include "engine/base/Random.h"
#include "engine/device/Input.h"
#include "engine/physics/BoxCollider.h"
#include "engine/render/Camera.h"
#include "engine/scene/Clock.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "schema/tables/models.h"
#include "tables/TableHelper.h"
#include "ui/BrelmUITools.h"
#include "ui/events/BrelmUIEventComponent.h"
#include "ui/events/UIEventData.h"
#include "ui/events/WindowEventLister.h"
#include "ui/models/ResourcePathHelper.h"
#include "ui/windows/BaseUIViewComponent.h"

namespace brelm {

namespace {

constexpr int kWeaponTurnSpeed = 2017001, kWeaponMostPitch = 2017003, kWeaponMostZoom = 2017004,
              kWeaponWheelSpeed = 2017005, kWeaponLeastPitch = 2017006;

/// How much of a turn or zoom is made: all, but for the first two seconds of the game.
float dragShare() { return 0.5f * static_cast<float>(Clock::time()); }

Ptr<Animator> animatorAt(const Ptr<Transform>& view, const char* name) {
  Ptr<Transform> node = BrelmUITools::GetTrans(view, name);
  if (!node) node = BrelmUITools::GetTrans(view, "prefabRoot");
  return node ? node->object()->componentInChildren<Animator>() : nullptr;
}

}  // namespace

CDragRotate::CDragRotate() = default;
CDragRotate::~CDragRotate() = default;

// ---- Set-ups

void CDragRotate::Init(const Ptr<Transform>& trans, const Ptr<Transform>& rotationTrans,
                       const Delegate<void()>& initCallback) {
  m_stop = true;
  m_clickProtect = false;
  m_lastRandomIndex = -1;
  m_currentTrans = trans;
  m_originalRotate = trans->localEulerAngles();
  m_rotationTrans = rotationTrans ? rotationTrans : transform();
  m_clickCallback = initCallback;
  m_animator = animatorAt(trans, "modelItem");
  m_shadowAnimator = animatorAt(trans, "shadowModel");
  if (m_animator) m_animator->rootMotion = false;
  if (m_dragType == CDragRotateType::Weapon) {
    m_rotationSpeed = ConstantsData::GetValue(kWeaponTurnSpeed);
    m_verticalMin = ConstantsData::GetValue(kWeaponLeastPitch);
    m_verticalMax = ConstantsData::GetValue(kWeaponMostPitch);
  }

  WindowEventLister::Instance()->UnRegisterDrag1(trans->object());
  WindowEventLister::Instance()->RegisterOnDrag(trans->object(), weakly(this, &CDragRotate::OnDrag));
  WindowEventLister::Instance()->RegisterOnClick(trans->object(), weakly(this, &CDragRotate::OnClick));

  if (!m_isScale || !m_dragBoxRoot || m_dragBoxRoot->object()->component<BrelmUIEventComponent>()) return;
  const SceneObject& box = *m_dragBoxRoot->object();
  BrelmUIEventComponent::CreatePress(box.componentInParents<BaseUIViewComponent>(true), m_dragBoxRoot,
                                     box.component<BoxCollider>()->size.xy(), weakly(this, &CDragRotate::OnTouchPress));
}

void CDragRotate::InitPlayerModel(const Ptr<Transform>& trans, const Ptr<Transform>& rotationTrans, const std::string&,
                                  const List<std::string>& animList, const Delegate<void()>& callBack,
                                  const MaybeText& exterDefaultAniName) {
  constexpr float kPixelsPerDegree = 2;
  if (std::exchange(m_dragType, CDragRotateType::Player) == CDragRotateType::Weapon) m_rotationSpeed = kPixelsPerDegree;
  Init(trans, rotationTrans, callBack);
  m_randomAninLs.clear();
  for (const std::string& name : animList) AddRandomAnim(name);
  const bool wantsDefault = exterDefaultAniName.empty() && !exterDefaultAniName.isMissing();
  defaultAniName = wantsDefault ? std::string(CONST_UISTAND) : exterDefaultAniName.str();
}

void CDragRotate::InitMonsterModel(const Ptr<Transform>& trans, const Ptr<Camera>&, int monsterID) {
  Init(trans, nullptr, nullptr);
  m_randomAninLs = {CONST_UISTAND};
  PlayDefaultAnim(ConfigHelper::GetCharacterModelName(monsterID));
  m_dragType = CDragRotateType::Monster;
}

void CDragRotate::InitWeaponModel(const Ptr<Transform>& trans, const Ptr<Transform>& rotationTrans,
                                  const Ptr<Transform>& dragBoxRoot, bool isScale, const Ptr<Transform>& scaleTrans,
                                  bool needDouble, const Ptr<Transform>& scaleSecondTrans, int weaponId, int viewId) {
  m_first.holder = scaleTrans;
  m_second.holder = scaleSecondTrans;
  m_dragBoxRoot = dragBoxRoot;
  m_isScale = isScale;
  m_dragType = CDragRotateType::Weapon;
  Init(trans, rotationTrans, nullptr);
  m_randomAninLs.clear();
  if (isScale) ReadZoomBounds(weaponId, viewId, needDouble);
}

void CDragRotate::ReadZoomBounds(int weaponId, int viewId, bool needDouble) {
  m_scaleSpeed = ConstantsData::GetValue(kWeaponWheelSpeed);
  const auto row = TableHelper::GetShowmodelItem(weaponId, viewId);
  if (!row || row->zoom.empty()) throw KeyMissing(concat("Weapon ", weaponId, " has no zoom for view ", viewId));
  m_first.min = row->zoom[0];
  m_first.max = ConstantsData::GetValue(kWeaponMostZoom) * row->zoom[0];
  if (!needDouble || row->zoom.count() < 2) return;
  m_second.min = row->zoom[1];
  m_second.max = m_first.max;
}

void CDragRotate::Release() {
  m_rotationTrans = m_first.holder = m_second.holder = nullptr;
  m_animator = m_shadowAnimator = nullptr;
  m_clickCallback = nullptr;
  m_isScale = false;
  m_touches.Clear();
}

void CDragRotate::onDisable() {
  if (m_currentTrans) m_currentTrans->setLocalEulerAngles(m_originalRotate);
}

// ---- Turning

void CDragRotate::OnDrag(const Ptr<SceneObject>&, const Vector2& delta, const Ptr<UIEventData>&) {
  if (!m_rotationTrans) return;
  if (m_dragType == CDragRotateType::Player) m_rotationTrans->rotate(Vector3::up, -delta.x / m_rotationSpeed);
  if (m_dragType == CDragRotateType::Weapon) TurnWeapon(delta);
}

void CDragRotate::TurnWeapon(const Vector2& delta) const {
  const Vector3 now = m_rotationTrans->eulerAngles();
  Vector3 target(now.x, now.y, 0);
  if (std::abs(delta.x) > std::abs(delta.y)) {
    target.y -= delta.x * m_rotationSpeed;
  } else {
    const float pitch = CheckAngle(now.x + delta.y * m_rotationSpeed);
    target.x = pitch < m_verticalMin ? m_verticalMin : std::min(pitch, m_verticalMax);
  }
  m_rotationTrans->setEulerAngles(Vector3::lerp(now, target, dragShare()));
}

// ---- Clicks

void CDragRotate::OnClick(const Ptr<SceneObject>&, const Ptr<UIEventData>&) {
  if (const Delegate<void()> callback = m_clickCallback) callback();
  if (!m_clickProtect) RandomAnim(/*force=*/false);
}

void CDragRotate::AddRandomAnim(const std::string& name) {
  if (!m_randomAninLs.contains(name)) m_randomAninLs.add(name);
}

void CDragRotate::PlayDefaultAnim(const std::string& modelStr) {
  for (const Ptr<Animator>& animator : {m_animator, m_shadowAnimator}) {
    if (animator) animator->play(defaultAniName);
  }
  if (std::exchange(Shared().m_lastModelStr, modelStr) == modelStr) m_stop = false;
}

void CDragRotate::RandomAnim(bool force) {
  constexpr float kNearlyOver = 0.95f, kProtectSeconds = 0.5f;
  if (m_randomAninLs.empty() || !m_animator) return;
  const AnimatorStateInfo state = m_animator->currentState();
  if ((m_stop && state.normalizedTime >= kNearlyOver) || state.isName(CONST_UISTAND)) {
    m_lastRandomIndex = ChooseAnim(force);
    for (const Ptr<Animator>& animator : {m_animator, m_shadowAnimator, m_weaponAnimator}) {
      if (animator) animator->play(m_randomAninLs[m_lastRandomIndex]);
    }
  }
  m_clickProtect = true;
  TimerSys::Instance()->AddTimerEventByLeftTime(weakly(this, [this](int) { m_clickProtect = false; }), kProtectSeconds,
                                                /*ignoreTimeScale=*/true);
  m_stop = false;
}

int CDragRotate::ChooseAnim(bool force) const {
  const int count = m_randomAninLs.count();
  if (force || count <= 2) return force ? 0 : count - 1;
  for (;;) {
    if (const int index = Random::range(1, count); index != m_lastRandomIndex) return index;
  }
}

// ---- Zooming

void CDragRotate::OnTouchPress(const Ptr<SceneObject>&, bool pressed) { m_touches.OnPress(pressed); }

void CDragRotate::onLateFrame() {
  if (const auto strokes = m_touches.Strokes(); strokes.count() > 1) {
    if (const std::optional<float> ratio = TrackedTouches::PinchRatio(strokes[0], strokes[1])) Zoom(*ratio);
  }
  if (const float wheel = Input::axis("Mouse ScrollWheel"); wheel != 0) Zoom(wheel * m_scaleSpeed + 1);
}

void CDragRotate::Zoom(float ratio) const {
  if (!m_first.holder) return;
  m_first.Apply(ratio);
  if (m_second.holder) m_second.Apply(ratio);
}

void CDragRotate::Zoomed::Apply(float ratio) const {
  const auto zoomed = [&](float scale) { return scale * ratio < min ? min : std::min(scale * ratio, max); };
  const Vector3 now = holder->localScale();
  holder->setLocalScale(Vector3::lerp(now, {zoomed(now.x), zoomed(now.y), zoomed(now.z)}, dragShare()));
}

}  // namespace brelm
