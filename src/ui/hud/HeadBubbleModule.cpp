/*
 * Turns what actors say into bubbles that follow their heads. A request comes in as an event; in
 * the main city it goes straight on, elsewhere it waits in a queue from which LateUpdate starts at
 * most one in a frame. Starting stores the text by serial id and loads a widget, and when that
 * arrives the entry moves from the texts that load to the bubbles that show. Update fetches the
 * camera, and LateUpdate places, sizes and fades by it. The parent must be set before the first
 * bubble, since root, scale and fade come from it.
 */
#include "ui/hud/HeadBubbleModule.h"

#include "actors/GameActorMgr.h"
#include "core/settings/ConstantsData.h"
#include "core/time/TimerSys.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/ui/UiTools.h"
#include "engine/ui/text/UiLabel.h"
#include "lua/CacheLuaVariable.h"
#include "resources/ResourceMgr.h"
#include "resources/instances/InstanceObject.h"
#include "ui/BrelmUITools.h"
#include "ui/hud/HeadObjectSys.h"
#include "ui/hud/HudEvents.h"

namespace brelm {
namespace {

constexpr int kBubblesPerWindowConstant = 2172703, kBubbleWindowConstant = 2172704;
constexpr float kBubbleLift = 0.05f;
/// The text begins so far left of the speaker.
constexpr float kBubbleOverhang = 30;

SceneActor* speakerInView(int64_t serialID) {
  auto* actor = dynamic_cast<SceneActor*>(GameActorMgr::Instance()->GetActorByID(serialID));
  return actor && actor->m_isInView() ? actor : nullptr;
}

}  // namespace

void HeadBubbleModule::Init() {
  using enum EEventType;
  m_maxShowNum = ConstantsData::GetIntValue(kBubblesPerWindowConstant);
  m_timeCell = ConstantsData::GetIntValue(kBubbleWindowConstant);
  // A window of 0 would end as soon as the clock moved on, however few had begun in it.
  if (m_timeCell == 0) m_timeCell = 1;
  // Anything but a string becomes the empty text, for which UpdateBubbleInfoField makes no bubble.
  Hear(UI_Msg_AddOrUpdateBubbleMsg, this, [this](EventArg actor, EventArg text) {
    Request(argAs<SceneActor>(actor), holds<std::string>(text) ? toText(text) : "");
  });
  for (const EEventType event : {UI_Msg_RemoveBubbleMsg, ActorOutSight})
    Hear(event, this, [this](EventArg actor, EventArg) { RemoveBubbleInfoField(argAs<SceneActor>(actor)); });
  // Only what waits is dropped here; bubbles that show or load are left alone.
  for (const EEventType event : {InMainCity, Dungeon_Start})
    Hear(event, this, [this](EventArg, EventArg) { m_actorBubbleInfos.clear(); });
}

void HeadBubbleModule::SetParent(Object* parent) { m_parentInstance = dynamic_cast<HeadObjectSys*>(parent); }

void HeadBubbleModule::Release() {
  // Clear spares the queue, so that is emptied by itself. The handlers hold a bare pointer to this
  // module and have to go with it.
  Clear();
  m_actorBubbleInfos.clear();
  EventSys::RemoveHander(this);
}

// ---- From a request to a bubble

void HeadBubbleModule::Request(SceneActor* actor, const std::string& text) {
  // Requests still waiting when the main city's rule applies are dropped by the first one made
  // there, instead of following it late.
  if (!CacheLuaVariable::GetMapTypeState(MapKind::MAINCITY)) return m_actorBubbleInfos.add({actor, text});
  UpdateBubbleInfoField(actor, text);
  m_actorBubbleInfos.clear();
}

void HeadBubbleModule::StartNextInQueue() {
  const int64_t now = TimerSys::Instance()->GetCurrentDateTimeLong();
  if (m_startShowTimeStamp == 0) m_startShowTimeStamp = now;
  // With 3 bubbles in 5 seconds and a first request at 100, three may begin up to 105 and the
  // others wait. At 106 both counters return to 0 and nothing starts in that frame; the next call
  // opens a new window at its own time.
  if (now - m_startShowTimeStamp > m_timeCell) {
    m_startShowTimeStamp = m_curTotalShowNum = 0;
    return;
  }
  if (m_curTotalShowNum >= m_maxShowNum) return;
  // Counted before the request is examined, so one that UpdateBubbleInfoField turns down uses up a
  // place too.
  ++m_curTotalShowNum;
  // A copy, because the entry is removed before its text is used.
  const ActorBubbleInfo request = m_actorBubbleInfos[0];
  m_actorBubbleInfos.removeAt(0);
  UpdateBubbleInfoField(request.m_SceneActor, request.m_bubbleStr);
}

void HeadBubbleModule::UpdateBubbleInfoField(SceneActor* actor, const std::string& text) {
  if (!actor || !actor->m_isInView() || text.empty() || m_actorBubbleLabels.contains(actor->m_SerialID)) return;
  const int64_t serialID = actor->m_SerialID;
  // Asked before the text is stored, as storing makes the key exist. If "A" is followed by "B"
  // while the widget loads, only the text is replaced: one widget arrives and shows "B".
  const bool isLoading = m_actorBubbleContent.contains(serialID);
  m_actorBubbleContent[serialID] = text;
  if (isLoading) return;
  // The callbacks keep the module by Ptr but the speaker only by his number, since he may be gone
  // when the widget arrives.
  const Ptr<HeadBubbleModule> self = this;
  const InitializeInstanceCallback arrive = [self, serialID](const Ptr<InstanceObject>& instance, const auto&) {
    self->CreateChatItemCallBack(instance, serialID);
  };
  // Without this the actor would count as loading for good, and later requests would only change a
  // text that nothing shows.
  const auto fail = [self, serialID](const auto&, const auto&) { self->m_actorBubbleContent.remove(serialID); };
  ResourceMgr::CreateInstanceAsync(RessType::RT_UIView, "ChatItemUIView", arrive, nullptr, fail,
                                   RessStorgeType::RST_Never, m_parentInstance->m_actorBubbleRoot());
}

void HeadBubbleModule::CreateChatItemCallBack(const Ptr<InstanceObject>& instance, int64_t serialID) {
  // No text means that the bubble was taken away while it loaded. If it was then asked for again,
  // two widgets are under way: the first to arrive takes the text, and the second finds none and
  // is given back.
  const std::string text = m_actorBubbleContent.valueOr(serialID, "");
  m_actorBubbleContent.remove(serialID);
  const SceneActor* actor = text.empty() ? nullptr : speakerInView(serialID);
  const Ptr<Transform> root = actor ? m_parentInstance->m_actorBubbleRoot() : nullptr;
  if (!root) return instance->Recycle();

  const Ptr<SceneObject>& widget = instance->m_GameObject;
  widget->setName("actorBubble_" + actor->name);
  widget->transform()->setParent(root);
  UiTools::setLayer(widget, root->object()->layer());
  // The entry is made before the call, because ShowBubbleMsg and HideBubbleMsg find the widget
  // through the map.
  SetBubbleInfoField(m_actorBubbleLabels[serialID] = {widget->transform()}, *actor, text);
}

void HeadBubbleModule::SetBubbleInfoField(ActorBubbleField& field, const SceneActor& actor,
                                          const std::string& text) const {
  // Place reads the camera's rotation without a check, so it must not be reached while there is
  // none.
  if (!m_bubbleCam || !actor.gameObject() || !actor.gameObject()->isActive()) return HideBubbleMsg(actor);
  ShowBubbleMsg(actor, text);
  Place(field, actor, /*scalesBehindCamera=*/true);
}

void HeadBubbleModule::ShowBubbleMsg(const SceneActor& actor, const std::string& text) const {
  const Ptr<Transform> bubble = m_actorBubbleLabels.valueOr(actor.m_SerialID, {}).m_bubbleTrans;
  BrelmTools::SetActive(bubble, true);
  const auto label = BrelmUITools::GetComponentInChild<UiLabel>(bubble, "label");
  if (!label) return;
  label->setText(text);
  // Read after the new text is set, so that a width which follows the text is the right one. A
  // width of 200 gives 100 - 30 = 70: a label centred there reaches from -30 to 170.
  const float x = static_cast<float>(label->width()) / 2 - kBubbleOverhang;
  label->transform()->setLocalPosition({x, label->transform()->localPosition().y, 0});
}

void HeadBubbleModule::HideBubbleMsg(const SceneActor& actor) const {
  BrelmTools::SetActive(m_actorBubbleLabels.valueOr(actor.m_SerialID, {}).m_bubbleTrans, false);
}

// ---- The frame

void HeadBubbleModule::Update() { m_bubbleCam = HeadObjectSys::ViewingCamera(); }

void HeadBubbleModule::LateUpdate() {
  if (!m_actorBubbleInfos.empty()) StartNextInQueue();
  for (auto& [serialID, field] : m_actorBubbleLabels) {
    if (!field.m_bubbleTrans) continue;
    const SceneActor* actor = speakerInView(serialID);
    // Sight switches the first child, while ShowBubbleMsg and HideBubbleMsg switch the widget
    // itself, so neither undoes the other.
    if (field.m_bubbleTrans->childCount() > 0) BrelmTools::SetActive(field.m_bubbleTrans->child(0), actor != nullptr);
    if (actor && m_bubbleCam) Place(field, *actor, /*scalesBehindCamera=*/false);
  }
}

void HeadBubbleModule::Place(ActorBubbleField& field, const SceneActor& actor, bool scalesBehindCamera) const {
  const Ptr<Transform>& bubble = field.m_bubbleTrans;
  // The position comes first, since the weight below is worked out from where the bubble now
  // stands.
  HeadObjectSys::SetCharacterNameLabel(m_bubbleCam, &actor, bubble, /*hideName=*/false, kBubbleLift);
  bubble->setRotation(m_bubbleCam->rotation());
  float depth = 0;
  const float weight = m_parentInstance->GetCameraDistanceWeight(m_bubbleCam, bubble, depth);
  // A new bubble gets a scale in any case; in later frames one behind the camera keeps the scale
  // it had.
  if (depth >= 0 || scalesBehindCamera) bubble->setLocalScale(Vector3::one * weight);
  m_parentInstance->UpdateWidgetAlpha(bubble, &actor, field.m_alphaUpdateTimer);
}

// ---- The end

void HeadBubbleModule::RemoveBubbleInfoField(SceneActor* actor) {
  if (!actor) return;
  // A widget still loading for him then finds no text on arrival and is recycled.
  m_actorBubbleContent.remove(actor->m_SerialID);
  m_actorBubbleInfos.removeIf([actor](const ActorBubbleInfo& request) { return request.m_SceneActor == actor; });
  // The handle is copied out first, as removing the entry ends the field that holds it.
  const Ptr<Transform> bubble = m_actorBubbleLabels.valueOr(actor->m_SerialID, {}).m_bubbleTrans;
  m_actorBubbleLabels.remove(actor->m_SerialID);
  if (bubble) ResourceMgr::DestroyInstance(bubble->object());
}

void HeadBubbleModule::Clear() {
  for (const auto& [serialID, field] : m_actorBubbleLabels) {
    if (field.m_bubbleTrans) ResourceMgr::DestroyInstance(field.m_bubbleTrans->object());
  }
  m_actorBubbleLabels.clear();
  // Loads cannot be called back here, but without their texts they show nothing when they arrive.
  m_actorBubbleContent.clear();
}

}  // namespace brelm
