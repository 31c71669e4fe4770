#include "actors/GameActorMgr.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/creation/CreateActorParam.h"
#include "actors/kinds/NPCActor.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/animation/ActorAnimationComponent.h"
#include "actors/presentation/model/ActorLodController.h"
#include "actors/states/StateEvents.h"
#include "core/events/EventSys.h"
#include "core/settings/ConstantsData.h"
#include "core/tools/BrelmTools/Scene.h"
#include "lua/CSCallLua.h"
#include "lua/CacheLuaVariable.h"
#include "map/MapTools.h"
#include "resources/ResourceMgr.h"
#include "resources/instances/InstanceObject.h"
#include "schema/enums/PointType.h"
#include "schema/tables/maps.h"
#include "schema/tables/npcs.h"

// The NPC as somebody to talk to: the hero comes near, it is marked, it turns to him.

namespace brelm {
namespace {

/// The one mark that goes from NPC to NPC.
struct SelectionMark {
  static SelectionMark& Shared() { return processState<SelectionMark>(); }

  Ptr<InstanceObject> ms_interactiveFX;
  /// Held by the load's callbacks alone, and so gone when a change of scene drops them.
  std::weak_ptr<const bool> ms_loadingFX;
  /// The serial ids of the NPC that should carry it and of the one that does; 0 for none.
  int64_t ms_curShowFXActor = 0, ms_lastShowFXActor = 0;
  /// The row of the NPC that the scripts have named as the nearest.
  int ms_curShowFXID = -1;
};

/// The kind of story map on which every NPC has something to say.
bool isTalkingMap() {
  const Ptr<ResMapType> type = MapTools::GetResMapTypeCfg();
  return type && type->Totaltype == 1 && type->passtype == 7;
}

}  // namespace

void NPCActor::InitActionDistance(const CreateActorParam& param) {
  m_needShowNpcActionUI = m_currentIsInActionDis = false;
  if (!resNpc) return;
  m_needShowNpcActionUI = CacheLuaVariable::GetMapTypeState(MapKind::CITY)
                              ? !resNpc->chatContent.empty()
                              : param.m_pointType == PointType::PT_NPC || isTalkingMap();
  m_disToShowNpcActionUI = ConstantsData::GetValue(EnumConstants::Near_NpcOrCityExit);
}

void NPCActor::RefreshDistSignOtherHandle() {
  if (m_isInView()) {
    const bool isNear = m_DistHeroSq < m_disToShowNpcActionUI;
    const bool wasNear = std::exchange(m_currentIsInActionDis, isNear);
    HandleCloseOrLeaveToNpc(isNear && !wasNear, wasNear && !isNear);
  }
  if (IsInSight() && !m_isNormalMonster) EventSys::AddEventNow(EEventType::RefreshActorToHeroDis, this);
}

void NPCActor::HandleCloseOrLeaveToNpc(bool triggleIn, bool triggleOut) {
  const bool isPortal = m_npcType == ENpcType::NPC_TRANSFER;
  if (!resNpc || !(isPortal || m_needShowNpcActionUI)) return;
  const int npcID = resNpc->ID;
  const auto tell = [&](EEventType event) { EventSys::AddEventNow(event, box(npcID), box(m_DistHeroSq)); };
  if (triggleIn) tell(isPortal ? EEventType::TransferInActionDis : EEventType::NpcInActionDis);
  if (triggleOut) tell(isPortal ? EEventType::TransferOutActionDis : EEventType::NpcOutActionDis);
  if (isPortal) return;
  const int chosen = SelectionMark::Shared().ms_curShowFXID = CSCallLua::NpcTalkSys_GetCurrentInActionNPC();
  if (chosen == npcID || chosen < 0) SetInteractiveFX(chosen == npcID);
}

void NPCActor::HideActionUI() {
  if (m_currentIsInActionDis && resNpc) EventSys::AddEventNow(EEventType::NpcOutActionDis, box(resNpc->ID));
  m_currentIsInActionDis = false;
}

void NPCActor::NotifyOutSight() {
  if (resNpc && SelectionMark::Shared().ms_curShowFXID == resNpc->ID) {
    SetInteractiveFX(false);
    HandleCloseOrLeaveToNpc(false, true);
  }
  // His model goes, and the mark would stand there alone.
  if (SelectionMark::Shared().ms_lastShowFXActor == m_SerialID) RecycleInteractiveFX();
  SceneActor::NotifyOutSight();
}

void NPCActor::NotifyDestory() {
  // The next map gives the number to another NPC, who will want the mark for himself.
  SetInteractiveFX(false);
  if (SelectionMark::Shared().ms_lastShowFXActor == m_SerialID) RecycleInteractiveFX();
  m_lodController->OnDestory();
  SceneActor::NotifyDestory();
}

// ---- The mark

void NPCActor::SetInteractiveFX(bool bShow) {
  SelectionMark& mark = SelectionMark::Shared();
  if (bShow == (mark.ms_curShowFXActor == m_SerialID)) return;
  mark.ms_curShowFXActor = bShow ? m_SerialID : 0;
  if (!bShow || !mark.ms_loadingFX.expired()) return;
  if (mark.ms_interactiveFX && mark.ms_interactiveFX->m_GameObject)
    return SetInteractiveFXParent(mark.ms_interactiveFX, nullptr);
  const auto loading = std::make_shared<const bool>(true);
  mark.ms_loadingFX = loading;
  const InitializeInstanceCallback onMark = [loading](const Ptr<InstanceObject>& instance, const Ptr<Object>& param) {
    SetInteractiveFXParent(instance, param);
  };
  ResourceMgr::CreateInstanceAsync(RessType::RT_SkillItem, "fx_SelectNPC_01", onMark);
}

void NPCActor::SetInteractiveFXParent(const Ptr<InstanceObject>& instanceObject, const Ptr<Object>&) {
  SelectionMark& mark = SelectionMark::Shared();
  if (!instanceObject || !instanceObject->m_GameObject) return;
  const Ptr<SceneObject> effect = instanceObject->m_GameObject;
  mark.ms_interactiveFX = instanceObject;

  const BaseSceneActor* npc = GameActorMgr::Instance()->GetActorByID(mark.ms_curShowFXActor);
  if (!npc || !npc->IsInSight() || !npc->viewComponent || !npc->viewComponent->ActorTransform())
    return RecycleInteractiveFX();
  mark.ms_lastShowFXActor = npc->m_SerialID;
  BrelmTools::SetParent(effect->transform(), npc->viewComponent->ActorTransform());
  // It begins anew.
  effect->setActive(false);
  effect->setActive(true);
}

void NPCActor::RecycleInteractiveFX() {
  SelectionMark& mark = SelectionMark::Shared();
  if (!mark.ms_interactiveFX) return;
  std::exchange(mark.ms_interactiveFX, nullptr)->Recycle();
  mark.ms_lastShowFXActor = mark.ms_curShowFXActor = 0;
}

// ---- Talking

void NPCActor::SetNpcTalkintStatus(bool isTalking) {
  m_isTalking = isTalking;
  const Ptr<SceneObject> model = gameObject(),
                         root = GameActorMgr::Instance()->GetActorParentRootByType(ActorType::NPC);
  if (model && (isTalking || root)) model->transform()->setParent(isTalking ? nullptr : root->transform());
}

void NPCActor::NpcLookAtHeroActor() {
  const SceneActor* hero = GameActorMgr::Instance()->GetHero();
  if (!moveComponent || !hero) return;
  moveComponent->LookAt(hero->GetLogicPosition(), VInt(ConstantsData::GetValue(EnumConstants::Actor_LookSpeed)));
  if (viewComponent) viewComponent->m_animationComponent->PlayIdle();
}

void NPCActor::HandleCollisionHero(bool enter) {
  if (!enter || !resNpc || static_cast<ENpcType>(resNpc->npctype) != ENpcType::NpcType_NPC) return;
  const SceneActor* hero = GameActorMgr::Instance()->GetHero();
  if (!hero || !hero->attributeComponent || hero->attributeComponent->IsNav()) return;
  if (!CSCallLua::UIManager_CheckTopWindowIsMain() || CSCallLua::BattleFieldSys_CheckInMatch()) return;
  TryChangeState(IdleEvent::Default());
  CSCallLua::Scenario_EnterScenario();
}

}  // namespace brelm
