#include "map/paths/SceneNavComponent.h"

#include "actors/GameActorMgr.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/ActorComponentEvents.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/kinds/NPCActor.h"
#include "actors/states/StateEvents.h"
#include "ai/ActorBehaviorTools.h"
#include "ai/EAIStateType.h"
#include "core/events/EventSys.h"
#include "core/settings/ConstantsData.h"
#include "core/settings/LayerConstants.h"
#include "core/time/TimerSys.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/base/Random.h"
#include "engine/scene/Scene.h"
#include "lua/CacheLuaVariable.h"
#include "lua/calls/CityCalls.h"
#include "lua/calls/WindowCalls.h"
#include "lua/interface/WrapSys.h"
#include "map/MapTools.h"
#include "map/paths/STaskNpcInfo.h"
#include "map/props/ScenePropComponent.h"
#include "map/props/SceneTableData.h"
#include "resources/ResourceMgr.h"
#include "schema/tables/npcs.h"
#include "schema/tables/shared_records.h"
#include "tables/TableLoader.h"
#include "ui/BrelmUITools.h"
#include "ui/BrelmWindowMgr.h"
#include "view/camera/follow/FollowCamera.h"

namespace brelm {

namespace {

/// Talks only about tasks when he is tapped, though he has no building.
constexpr int kTaskOnlyNpc = 10916;
// Values of `npctype`: the one who takes the player elsewhere, and the last of those that the camera visits anywhere.
constexpr int kTransferNpc = 2, kLastCameraNpc = 3;
constexpr float kCameraDelay = 0.3f;
constexpr char kTalkCameraRoot[] = "MainCityNPCTalkCameraRoot";

SceneActor* npcOf(int npcId) {
  const auto& props = CacheLuaVariable::Shared().m_propComponent;
  return props ? props->GetSceneTableData(npcId) : nullptr;
}

void reportWalkOver() { EventSys::AddEventNow(EEventType::XunLuState, box(false)); }

/// Calls what has come with an event, if it can be called.
void callArrival(const Ptr<Object>& callback) {
  using Arrival = Delegate<void()>;
  Arrival arrival;
  if (holds<Arrival>(callback)) {
    arrival = unbox<Arrival>(callback);
  } else if (const Value function = toValue(callback); Convert<Arrival>::fit(function) != Fit::No) {
    arrival = Convert<Arrival>::from(function);
  }
  if (arrival) arrival();
}

void pointCameraAt(const Ptr<Transform>& root, int npcId, bool isTask, int taskId, int talkType) {
  SceneActor* actor = npcOf(npcId);
  if (!actor || !actor->moveComponent || !root) return;
  const bool isOwnView = !isTask && talkType != STaskNpcInfo::AmongWindows && talkType != STaskNpcInfo::CameraOnly;
  const auto point = BrelmUITools::GetTrans(root, isTask ? "CameraPos" : isOwnView ? "CameraPos2" : "CameraPos1");
  root->setPosition(actor->GetPosition());
  // Before his face, though he may still be turning to the hero.
  root->setRotation(actor->moveComponent->RotationComponent->GetGoalRotation());
  BrelmTools::SetLayer(actor->gameObject(), LayerConstants::Enemy(), /*setChildren=*/true);

  const auto* npc = dynamic_cast<NPCActor*>(actor);
  if (isOwnView && point && npc && npc->resNpc && npc->resNpc->talkPos.count() >= 2) {
    const auto vector = [&](int index) {
      const auto& entry = npc->resNpc->talkPos[index];
      return Vector3(entry->x, entry->y, entry->z);
    };
    point->setLocalPosition(vector(0));
    point->setLocalEulerAngles(vector(1));
  }
  if (const auto camera = BrelmTools::GetOrAddComponent<FollowCamera>(SceneObject::find(MapTools::MAIN_CAMERA_ROOT)))
    camera->SetCameraPos(point, npcId, actor, isTask, taskId, talkType);
}

}  // namespace

void SceneNavComponent::Enter() {
  EventSys::RemoveHander(this);
  for (const auto& [event, handler] :
       {std::pair(EEventType::NavGotoPos, &SceneNavComponent::HostGoToPos),
        {EEventType::TaskNavEvent, &SceneNavComponent::HandleMoveNormal},
        {EEventType::UI_Msg_PostionTalkStart, &SceneNavComponent::HandleMoveJustArrive},
        {EEventType::MoveToPlayerNavEvent, &SceneNavComponent::HandleMoveToPlayer},
        {EEventType::CGG_CHECK_NAV_SUCCESSFUL, &SceneNavComponent::HandleNavSuccessful},
        {EEventType::CameraForceMoveToNpc, &SceneNavComponent::HandleCameraForceMoveToNpc}})
    EventSys::AddHandler(event, bind(this, handler));
}

void SceneNavComponent::Leave() {
  EventSys::RemoveHander(this);
  ClearCameraTimer();
  // The ids will be those of other actors.
  m_navRequestDic.clear();
}

// ---- Walks

void SceneNavComponent::HandleNavRequest(const Ptr<SceneNavRequest>& request) {
  SceneActor* actor = request ? request->Walker() : nullptr;
  if (!actor) return;
  if (request->type == SceneNavType::Manual) {
    actor->HandleAIEvent(false, EAIStateType::AS_None);
    actor->TryChangeState(IdleEvent::Default());
  }
  m_navRequestDic[actor->m_SerialID] = request;
  ActorBehaviorTools::SetNavState(actor, request->desPos, request->moveType, VInt::zero, request->stopDis,
                                  request->type);
}

void SceneNavComponent::HostGoToPos(const Ptr<Object>& request, const Ptr<Object>&) {
  HandleNavRequest(as<SceneNavRequest>(request));
}

void SceneNavComponent::HandleNavSuccessful(const Ptr<Object>& success, const Ptr<Object>& actor) {
  const auto walker = as<SceneActor>(actor);
  if (!walker) return;
  const bool hasArrived = toInt64(success) != 0;
  if (walker->m_isHero() && !CSCallLua::UIManager_CheckTopWindowIsMain()) {
    if (CacheLuaVariable::Shared().m_isInCity && hasArrived)
      Log::warning(
          "提示：玩家寻路到目标后 目前最上方有其他界面遮挡导致无法执行寻路成功回调，如果表现正常请忽略！winName = " +
          CSCallLua::UIManager_GetTopWindowName());
    return reportWalkOver();
  }
  // Out first: the callback may begin the next walk.
  const auto request = GetNavRequest(walker->m_SerialID);
  m_navRequestDic.remove(walker->m_SerialID);
  if (request && request->navCallback) request->navCallback(hasArrived);
}

void SceneNavComponent::HandleMoveToPlayer(const Ptr<Object>& player, const Ptr<Object>& callback) {
  const auto target = as<SceneActor>(player);
  const SceneActor* hero = GameActorMgr::Instance()->GetHero();
  if (!target || !hero) return;
  const auto arrive = [callback](bool success) {
    if (success) callArrival(callback);
    reportWalkOver();
  };
  const VInt distance = hero->GetViewRadius() + VInt::Two + target->GetViewRadius();
  HandleNavRequest(make<SceneNavRequest>(target->GetLogicPosition(), nullptr, arrive, distance.scalar(),
                                         SceneNavType::Manual, EMoveType::Run));
}

// ---- Talks

void SceneNavComponent::HandleMove(const Ptr<Object>& info, const Ptr<Object>& callback, bool justArrive) {
  const auto given = as<STaskNpcInfo>(info);
  const auto talk = given ? make<STaskNpcInfo>(*given) : make<STaskNpcInfo>();
  if (!CacheLuaVariable::Shared().m_propComponent) return;
  const SceneActor* npc = npcOf(talk->nNpcID);
  if (!npc) return Log::warning(concat("not find npc, npcid = ", talk->nNpcID));
  const bool isBuildNpc = CSCallLua::CheckNPCHaveBuild(talk->nNpcID);
  const bool justWalks = talk->bClick && talk->nTaskID < 1 && (isBuildNpc || talk->nNpcID == kTaskOnlyNpc);
  if (!GameActorMgr::Instance()->GetHero()) return;

  const auto arrive = [=, this](bool success) {
    reportWalkOver();
    if (!success) return;
    callArrival(callback);
    if (!justWalks) BeginTalk(*talk, isBuildNpc, justArrive);
  };
  if (justArrive) return arrive(true);
  HandleNavRequest(make<SceneNavRequest>(npc->GetLogicPosition(), nullptr, arrive,
                                         ConstantsData::GetValue(EnumConstants::Near_NpcOrCityExit),
                                         SceneNavType::Manual, EMoveType::Run));
}

void SceneNavComponent::BeginTalk(const STaskNpcInfo& talk, bool isBuildNpc, bool justArrive) {
  const bool needsNoCamera = isBuildNpc && CSCallLua::CheckNoNeedCamera(talk.nTaskID);
  SceneActor* actor = npcOf(talk.nNpcID);
  if (!actor) return Log::plain(concat(" not find npcID --> ", talk.nNpcID));
  const auto row = TableLoader::Instance()->GetEntry<ResNPCList>(talk.nNpcID);
  const auto data = actor->attributeComponent ? actor->attributeComponent->sceneTableData : nullptr;
  const bool isTransfer = row && row->npctype == kTransferNpc;
  const bool hasWords = data && (data->talkContent() != 0 || !data->chatContent().empty());
  if (row && !isTransfer && !hasWords) return;

  const bool staysPut = isTransfer || talk.nType == STaskNpcInfo::WithoutCamera;
  if (row && !needsNoCamera) {
    NPCSelectedEvent selected;
    selected.m_Selected = true;
    actor->SendActorComponentEvent(selected);
    auto* npc = dynamic_cast<NPCActor*>(actor);
    const bool turns = npc && ((data && data->IsRotate()) || (talk.nType != STaskNpcInfo::Task && !npc->resNpc));
    if (!staysPut && turns && npc->gameObject()) npc->NpcLookAtHeroActor();
  }

  CSCallLua::PlayNPCStory(box(
      Vector3(static_cast<float>(talk.nNpcID), static_cast<float>(talk.nTaskID), static_cast<float>(talk.nTalkID))));
  const bool isTask = CSCallLua::CheckNpcCanShow(talk.nNpcID, talk.nTaskID);
  if (justArrive) return NpcActorAddCameraPos(talk.nNpcID, false, 0, talk.nType);
  const bool isAwayFromCity =
      row && row->npctype > kLastCameraNpc && !CacheLuaVariable::GetMapTypeState(MapKind::MAINCITY);
  if (needsNoCamera || staysPut || isAwayFromCity)
    return CSCallLua::NavNpcSuccess(talk.nNpcID, talk.nTaskID, talk.nType);
  NpcActorAddCameraPos(talk.nNpcID, isTask, talk.nTaskID, talk.nType);
}

// ---- The camera

void SceneNavComponent::HandleCameraForceMoveToNpc(const Ptr<Object>& npcId, const Ptr<Object>&) {
  int id = 0;
  if (!parseNumber(toText(npcId), id) || !CacheLuaVariable::Shared().m_propComponent) return;
  SceneActor* actor = npcOf(id);
  if (!actor) return Log::error(concat("not find npc, npcid = ", id));
  if (actor->m_isInView()) return NpcActorAddCameraPos(id, false, -1, STaskNpcInfo::CameraOnly);
  // He asks for the camera again when his model is there.
  if (auto* npc = dynamic_cast<NPCActor*>(actor)) npc->isForceShowNpc = true;
}

void SceneNavComponent::NpcActorAddCameraPos(int npcId, bool isTask, int taskId, int talkType) {
  if (!npcOf(npcId)) return WrapSys::RotateBackNpc(npcId);
  Ptr<SceneObject> root = SceneObject::find(kTalkCameraRoot);
  if (!root) {
    root = ResourceMgr::GetInstantiateAsset(RessType::RT_UIItem, "NpcCameraPos", RessStorgeType::RST_Always);
    if (!root) return WrapSys::RotateBackNpc(npcId);
    root->setName(kTalkCameraRoot);
    SceneSet::keep(root);
  }
  SetCameraPos(root->transform(), npcId, isTask, taskId, talkType);
}

void SceneNavComponent::SetCameraPos(const Ptr<Transform>& root, int npcId, bool isTask, int taskId, int talkType) {
  EventSys::AddEventNow(EEventType::EnableControllerInput, box(false));
  if (talkType != STaskNpcInfo::AmongWindows)
    BrelmWindowMgr::Instance()->HiddenWindow(
        {"NPCTalkUIWindow", "NPCStoryUIWindow", "NPCShowUIWindow", "HintUIWindow", "GetItemUIView"});
  ClearCameraTimer();
  const auto move = [=, this](int) {
    timerSeq = 0;
    pointCameraAt(root, npcId, isTask, taskId, talkType);
  };
  timerSeq = TimerSys::Instance()->AddTimerEventByLeftTime(weakly(this, move), kCameraDelay);
}

void SceneNavComponent::ClearCameraTimer() {
  if (timerSeq >= 1) TimerSys::Instance()->RemoveTimerEvt(std::exchange(timerSeq, 0));
}

// ---- Standing before somebody

void SceneNavComponent::LookAtNPC(SceneActor* actor) {
  SceneActor* hero = GameActorMgr::Instance()->GetHero();
  if (!actor || !hero || !hero->moveComponent || std::abs(Vector3::dot(hero->GetViewForward(), oldDir) - 1) < 0.1f)
    return;
  hero->moveComponent->LookAt(actor->GetLogicPosition(), VInt::MaxValue);
  oldDir = hero->GetViewForward();
}

Vector3 SceneNavComponent::NearestLeftOrRightPos(SceneActor* target) {
  constexpr float kAhead = 2, kNearEnough = 1;
  const SceneActor* hero = GameActorMgr::Instance()->GetHero();
  if (!hero || !target) return Vector3::zero;
  const auto distanceTo = [hero](const Vector3& spot) {
    return std::sqrt(SceneActor::GetDisWithoutHeight(hero->GetPosition(), spot));
  };
  const float aside = Random::range(1.5f, 2.5f);
  const Vector3 ahead = target->GetPosition() + target->GetViewForward() * kAhead;
  const Vector3 left = ahead - target->GetViewRight() * aside, right = ahead + target->GetViewRight() * aside;
  const Vector3 nearer = distanceTo(left) < distanceTo(right) ? left : right;
  const bool isThere =
      distanceTo(target->GetPosition()) <= std::hypot(aside, kAhead) || distanceTo(nearer) < kNearEnough;
  return isThere ? hero->GetPosition() : nearer;
}

}  // namespace brelm
