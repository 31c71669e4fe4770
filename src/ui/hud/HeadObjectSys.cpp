/*
 * Holds together what is drawn over heads: it owns the root nodes, runs the modules for names and
 * bubbles, and turns events into calls on them and on the tips it inherits. OnInitFinished reads
 * the constants and registers the modules before it listens to events. In a frame Update runs the
 * modules and picks the camera, and FixedUpdate places the tips by that camera. The functions for
 * position, scale and fade are shared by the widgets: place one first, then ask for its weight,
 * which is measured from its position.
 */
#include "ui/hud/HeadObjectSys.h"

#include <algorithm>
#include <utility>

#include "actors/GameActorMgr.h"
#include "actors/SceneActor.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/equipment/VehicleBase.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/model/ActorMainModelComponent.h"
#include "combat/damage/specials/ActorDriveComponent.h"
#include "core/settings/Constants.h"
#include "core/settings/ConstantsData.h"
#include "core/settings/LayerConstants.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/device/DeviceFacts.h"
#include "engine/scene/Clock.h"
#include "engine/scene/Scene.h"
#include "engine/ui/UiTools.h"
#include "engine/ui/widgets/UiPanel.h"
#include "engine/ui/widgets/UiWidget.h"
#include "lua/CacheLuaVariable.h"
#include "resources/ResourceMgr.h"
#include "ui/BaseUITools.h"
#include "ui/BrelmUITools.h"
#include "ui/hud/HeadBubbleModule.h"
#include "ui/hud/HudEvents.h"
#include "ui/hud/NewHeadNameModule.h"
#include "view/camera/follow/FollowCamera.h"

namespace brelm {
namespace {

/// After the actors have moved.
constexpr int kHudExecuteOrder = 300;
constexpr int kFullAlphaSightConstant = 2000079, kAlphaIntervalConstant = 2000086, kDistanceWeightConstant = 2000168;
// A hidden name is sunk this far down and stays active.
constexpr float kDesignAspect = 1.6f, kWeightPerUnit = 0.03f, kHiddenNameHeight = -1'000'000;
/// The depths between which the widgets of a batch lie.
constexpr int kBatchFirstDepth = -10, kBatchLastDepth = 40;

/// 0 for anything else.
int idOf(EventArg number) { return static_cast<int>(argNumber(number).value_or(0)); }

}  // namespace

// ---- Life

void HeadObjectSys::OnInitFinished() {
  SetExecuteOrder(SystemModuleType::Updateable, kHudExecuteOrder);
  const float aspect =
      static_cast<float>(DeviceFacts::current().screenWidth) / static_cast<float>(DeviceFacts::current().screenHeight);
  // A screen of 4 to 3 gives 1.333 / 1.6 = 0.83, so widgets shrink there; 16 to 9 would give 1.11
  // and is held at 1.
  m_widthHeightRadio = std::min(aspect / kDesignAspect, 1.f);
  InitTips();
  m_heroSight = GameActorMgr::Instance()->GetPolicy(ActorType::Player).m_SightRadius;
  m_fullAlphaSight = static_cast<float>(ConstantsData::GetIntValue(kFullAlphaSightConstant));
  m_alphaUpdateInter = static_cast<float>(ConstantsData::GetIntValue(kAlphaIntervalConstant)) * Constants::TIME_RATIO;
  m_CameraDistanceWeightParam = ConstantsData::GetValue(kDistanceWeightConstant);
  // HeadBubbleModule uses its parent without a check, so the manager knows the parent before
  // either module is registered.
  m_modulMgr.SetParent(this);
  m_modulMgr.RegisterModule<HeadBubbleModule>();
  m_modulMgr.RegisterModule<NewHeadNameModule>();
  // Last, so that an event finds the constants and modules in place.
  AddHandlers();
}

void HeadObjectSys::AddHandlers() {
  using enum EEventType;
  Hear(UI_Msg_HideOrShowPlayUI, this, [this](EventArg isHidden, EventArg) {
    // Looks at the field and not at Roots(), so that hiding the interface does not load the roots.
    if (!m_roots.common || !holds<bool>(isHidden)) return;
    BrelmTools::Show(m_roots.common, !unbox<bool>(isHidden));
    // The selection's mark hangs on a model and not below the root, so moving the root away does
    // not take it along.
    ShowSelection(!unbox<bool>(isHidden));
  });
  Hear(NpcHeadTaskClear, this, [this](EventArg, EventArg) { ClearTaskTips(); });
  Hear(NpcHeadTaskNotify, this,
       [this](EventArg npc, EventArg tip) { NoteTask(idOf(npc), static_cast<HeadTipEnum>(idOf(tip))); });
  Hear(NpcHeadBuidingNotify, this, [this](EventArg npc, EventArg state) { NoteBuilding(idOf(npc), idOf(state)); });
  Hear(ActorInst, this,
       [this](EventArg actor, EventArg) { AddOrUpdateHeadTip(argAs<SceneActor>(actor), HeadTipEnum::None); });
  Hear(ActorOutSight, this, [this](EventArg actor, EventArg) {
    LoseSightOf(argAs<SceneActor>(actor));
    // The mark hangs on his model, which may next serve an enemy.
    if (m_specHeadTopObj.m_actor == argAs<SceneActor>(actor)) RecycleSpecHeadItem();
  });
  Hear(CreateNpcHeadTips, this, [this](EventArg npc, EventArg show) {
    if (holds<bool>(show)) CreateNpcHeadTip(argAs<SceneActor>(npc), unbox<bool>(show));
  });
  Hear(EnableFollowCamera, this, [this](EventArg isOn, EventArg) {
    // The flag is the reverse of the event: true while the follow camera is off.
    if (holds<bool>(isOn)) SelfLateUpdate = !unbox<bool>(isOn);
  });
  Hear(UI_Msg_AddHeadItemByType, this, [this](EventArg actor, EventArg show) {
    if (holds<bool>(show) && CacheLuaVariable::GetMapTypeState(MapKind::ARENA))
      UpdateHeadTopItem(argAs<SceneActor>(actor), HeadTopItemType::AsyncPvpTop, unbox<bool>(show));
  });
  Hear(UI_Msg_OnCreateSelfMainCityName, this, [this](EventArg name, EventArg) {
    // Anything but a scene object forgets the name, and FixedUpdate then no longer moves it.
    const Ptr<SceneObject> widget = as<SceneObject>(name);
    m_curSelfMainCityName = widget ? widget->transform() : nullptr;
  });
}

void HeadObjectSys::Release() {
  EventSys::RemoveHander(this);
  // Needs the names' module, so it comes before the modules are taken out.
  ClearHeadNames();
  m_modulMgr.UnRegsiter<HeadBubbleModule>();
  m_modulMgr.UnRegsiter<NewHeadNameModule>();
  ReleaseTips();
  // Emptying all four nodes at once lets a later Roots() build them anew instead of handing out
  // children of a lost root.
  const Ptr<Transform> root = std::exchange(m_roots, {}).common;
  if (root) ResourceMgr::DestoryResource(root->object());
  _m_monsterHUDBatchs.clear();
}

void HeadObjectSys::Update() {
  m_modulMgr.ModuleUpdate();
  CheckSelection();
  m_headTipCamera = ViewingCamera();
}

void HeadObjectSys::FixedUpdate() {
  // There is no camera until Update has found one.
  if (!m_headTipCamera) return;
  PlaceTips(m_headTipCamera);
  if (SceneActor* hero = GameActorMgr::Instance()->GetHero(); hero && m_curSelfMainCityName)
    BaseUITools::SetPosition(m_curSelfMainCityName, hero, kNoShowTime, kNoShowTime, HeadIconType::HP);
}

// ---- Roots

const HeadObjectSys::RootNodes& HeadObjectSys::Roots() {
  // The common node stands for all four. When loading fails they stay empty, callers get null
  // nodes, and the next call tries again.
  if (m_roots.common) return m_roots;
  const Ptr<SceneObject> root = ResourceMgr::GetInstantiateAsset(RessType::RT_UIItem, HeadNameRootPrefabName);
  if (!root) return m_roots;
  const Ptr<Transform>& common = root->transform();
  common->setParent(nullptr);
  SceneSet::keep(root);
  // At the origin a local position below the root is also the position in the world, which the
  // placing below counts on.
  common->setPosition(Vector3::zero);
  m_roots = {common, BrelmUITools::GetTrans(common, EliteHUDRootName),
             BrelmUITools::GetTrans(common, MonsterHUDRootName), BrelmUITools::GetTrans(common, ActorBubbleRootName)};
  return m_roots;
}

Ptr<Transform> HeadObjectSys::GetFreeNormalBatchNode() {
  for (const Ptr<Transform>& batch : _m_monsterHUDBatchs) {
    // The two depth markers are children too, so of the 10 places in a batch 8 are left for
    // widgets.
    if (batch && batch->childCount() < MaxNodeNumPerBatch) return batch;
  }
  const auto batch = SceneObject::create(concat("HUDBatch", _m_monsterHUDBatchs.count()), m_nameNormalRoot());
  // Two widgets that show nothing mark the ends of the depths, so that the batch spans the same
  // range whatever else it holds.
  SceneObject::create("dcDepthStart", batch->transform())->addComponent<UiWidget>()->depth = kBatchFirstDepth;
  SceneObject::create("dcDepthEnd", batch->transform())->addComponent<UiWidget>()->depth = kBatchLastDepth;
  batch->setLayer(LayerConstants::HeadName());
  batch->addComponent<UiPanel>();
  _m_monsterHUDBatchs.add(batch->transform());
  return batch->transform();
}

// ---- Names and bars

Ptr<NewHeadNameModule> HeadObjectSys::m_newHeadNameModule() const { return m_modulMgr.GetModule<NewHeadNameModule>(); }

void HeadObjectSys::PreLoadHeadNames() {
  if (const auto names = m_newHeadNameModule()) names->PreLoadHeadName();
}

void HeadObjectSys::ClearHeadNames() {
  if (const auto names = m_newHeadNameModule()) names->Clear();
  ForgetActorTips();
  // A show that the map's end has cut off leaves them away.
  BrelmTools::SetLocalPosition(m_roots.common, Vector3::zero);
  m_curSelfMainCityName = nullptr;
  RecycleSpecHeadItem();
}

std::string HeadObjectSys::GetHeadItemNameByType(HeadTopItemType type) {
  return type == HeadTopItemType::AsyncPvpTop ? "fx_Icon_arrow_01" : "";
}

void HeadObjectSys::UpdateHeadTopItem(SceneActor* actor, HeadTopItemType type, bool show) {
  if (!actor || !actor->m_isMyCard) return;
  // The mark is made from the name of its type, so one of another type is given back and loaded
  // anew. On the first call there is none to give back.
  if (std::exchange(m_specHeadTopObj.m_type, type) != type) RecycleSpecHeadItem();
  Ptr<SceneObject>& mark = m_specHeadTopObj.m_headTopObj;
  if (!mark) {
    mark = ResourceMgr::GetInstantiateAsset(RessType::RT_MapElement, GetHeadItemNameByType(type),
                                            RessStorgeType::RST_Never, m_nameEliteRoot());
    if (!mark) return;
    UiTools::setLayer(mark, LayerConstants::UI());
  }
  // Remembered even while the mark is hidden, as the loss of this actor from sight is what
  // recycles it.
  m_specHeadTopObj.m_actor = actor;
  mark->setActive(show);
  if (show)
    BaseUITools::SetPosition(mark->transform(), actor, kNoShowTime, kNoShowTime, HeadIconType::Tip3D, 0,
                             /*isSetParent=*/true);
}

void HeadObjectSys::RecycleSpecHeadItem() {
  m_specHeadTopObj.m_actor = nullptr;
  if (const auto mark = std::exchange(m_specHeadTopObj.m_headTopObj, nullptr)) ResourceMgr::DestroyInstance(mark);
}

// ---- Place, size and fade

Ptr<Transform> HeadObjectSys::ViewingCamera() {
  const auto& actors = GameActorMgr::InstanceIfExists();
  const SceneActor* hero = actors ? actors->GetHero() : nullptr;
  const VehicleBase* vehicle = hero && hero->IsVehicle() ? hero->driveComponent->m_vehicle.get() : nullptr;
  // The aiming camera may itself be null, and is then returned as null; callers have to check.
  return vehicle && vehicle->m_showFireCamera ? vehicle->m_driveCameraTrans : FollowCamera::Shared().m_currentTrans;
}

void HeadObjectSys::SetCharacterNameLabel(const Ptr<Transform>& camera, const SceneActor* target,
                                          const Ptr<Transform>& name, bool hideName, float offsetY) {
  if (!camera || !name || !target || !target->moveComponent || !target->viewComponent) return;
  ActorDisplayComponent& view = *target->viewComponent;
  Vector3 base = target->moveComponent->GetPosition();
  base.y = target->moveComponent->actuallyYPos().scalar();
  // On a mount the whole position comes from the view, height included, and replaces both values
  // read above.
  if (view.m_isOnMount()) base = view.ActorPosition();
  const Vector3 way = base - camera->position();
  const float height = hideName ? kHiddenNameHeight : base.y + view.m_mainModelComponent->height.scalar();
  // Feet at 2, a model 1.8 high and 20 units along the ground with an offset of 0.05 give 2 + 1.8
  // + 1 = 4.8. The difference in height to the camera does not count.
  name->setLocalPosition({base.x, height + Vector2(way.x, way.z).length() * offsetY, base.z});
}

float HeadObjectSys::GetCameraDistanceWeight(const Ptr<Transform>& cameraTrans, const Ptr<Transform>& labelTrans,
                                             float& zDistance) const {
  // The depth along the camera's view, not the straight distance: a label at the edge of the
  // screen gets the same scale as one in the middle at equal depth. Without a camera both depth
  // and weight are 0.
  zDistance =
      cameraTrans ? Vector3::dot(cameraTrans->forward(), labelTrans->localPosition() - cameraTrans->position()) : 0;
  // With a ratio of 1 and a parameter of 0.01, depth 10 gives 0.3 * 0.9 = 0.27 and depth 20 gives
  // 0.6 * 0.8 = 0.48. The parameter makes the scale grow more slowly than the depth, so far
  // widgets look a little smaller.
  return m_widthHeightRadio * zDistance * kWeightPerUnit * (1 - m_CameraDistanceWeightParam * zDistance);
}

void HeadObjectSys::UpdateWidgetAlpha(const Ptr<Transform>& trans, const SceneActor* actor, float& timer) const {
  if (trans) UpdateWidgetAlpha(trans->object()->component<UiWidget>(), actor, timer);
}

void HeadObjectSys::UpdateWidgetAlpha(const Ptr<UiWidget>& widget, const SceneActor* actor, float& timer) const {
  if (!widget) return;
  // Outside cities the timer is left alone and the widget is fully visible at once, which also
  // undoes a fade left from a city.
  if (!CacheLuaVariable::GetMapTypeState(MapKind::CITY)) return widget->setAlpha(1);
  timer += Clock::delta();
  // The timer belongs to the caller, one for each widget, and gathers the time between calls; most
  // calls may end here.
  if (timer < m_alphaUpdateInter) return;
  timer = 0;
  const SceneActor* hero = GameActorMgr::Instance()->GetHero();
  if (!hero || !actor) return;
  const float distance = Vector3::distance(actor->GetViewPosition(), hero->GetViewPosition());
  if (distance <= m_fullAlphaSight) return widget->setAlpha(1);
  // With full alpha up to 20 and sight of 30, a distance of 25 gives 5 / 10 = 0.5. If both limits
  // are equal, the tests before the division catch either side, so it is never by 0.
  widget->setAlpha(distance > m_heroSight ? 0 : (m_heroSight - distance) / (m_heroSight - m_fullAlphaSight));
}

}  // namespace brelm
