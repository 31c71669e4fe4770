#include "actors/presentation/ActorBubbleComponent.h"

#include "actors/SceneActor.h"
#include "actors/creation/CreateActorParam.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/model/ActorMainModelComponent.h"
#include "core/events/EventSys.h"
#include "core/settings/Constants.h"
#include "core/settings/ConstantsData.h"
#include "core/time/GameTime.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/animation/Animator.h"
#include "engine/base/Random.h"
#include "engine/base/SharedLogic.h"
#include "lua/CacheLuaVariable.h"
#include "map/props/ScenePropComponent.h"
#include "schema/tables/npcs.h"
#include "tables/TableLoader.h"

namespace brelm {

namespace {

// Values of an NPC's `bubbleType`, and places in his `bubbleParam`.
constexpr int kInConversation = 1, kWhenHeroIsNear = 2;
constexpr int kSilenceParam = 0, kStayParam = 1, kSubjectParam = 2;
constexpr int kShortestSilenceID = 2000039, kLongestSilenceID = 2000040;

template <class T>
const T& anyOf(const List<T>& choices) {
  const SharedLogic::ForTheView onlySeen;
  return choices[Random::range(0, choices.count())];
}

float thousandthsOf(const ResNPC& npc, int param) { return static_cast<float>(npc.bubbleParam[param]) / 1000; }

}  // namespace

// ---- Life

void ActorBubbleComponent::Initialize() {
  m_speech = {};
  m_resNpc = nullptr;
  m_loopBubbStateList.clear();
  m_otherIsLoop = true;
}

void ActorBubbleComponent::InitData(const Ptr<CreateActorParam>& data) {
  if (const auto monster = as<CreateMonsterParam>(data)) m_resNpc = monster->m_npc;
}

void ActorBubbleComponent::OnActorInst() {
  m_lastTimeShowBubble = 0;
  m_speech.step = StateType::None;
}

void ActorBubbleComponent::OnActorOutSight() {
  RemoveBubble();
  const bool keepsOtherText = m_loopBubbStateList.contains(BubbleState::M_OtherSet);
  m_loopBubbStateList.clear();
  if (keepsOtherText) m_loopBubbStateList.add(BubbleState::M_OtherSet);
  m_speech = {};
  m_resNpc = nullptr;
}

void ActorBubbleComponent::Update(float deltaTime) {
  if (std::exchange(m_speech.isAboutToBegin, false)) InitBubble();
  switch (m_speech.step) {
    case StateType::CheckDisState:
      return UpdateHeroDisChat(true);
    case StateType::CD:
      if ((m_speech.silence -= deltaTime) <= 0) EndSilence();
      return;
    case StateType::ShowTime:
      if (m_speech.stayTime <= GameTime::Shared().m_gameTime - m_lastTimeShowBubble) return RemoveBubble();
      if (m_speech.kind == BubbleState::M_ColliderShow) UpdateHeroDisChat(false);
      return;
    case StateType::None:
      return;
  }
}

// ---- What to say

bool ActorBubbleComponent::HasBubbleType(int type) const {
  return m_resNpc && m_resNpc->bubbleType == type && m_resNpc->bubbleParam.count() > kSubjectParam;
}

Ptr<ResNpcBubbleChat> ActorBubbleComponent::Conversation() const {
  return HasBubbleType(kInConversation)
             ? TableLoader::Instance()->GetEntry<ResNpcBubbleList>(m_resNpc->bubbleParam[kSubjectParam])
             : nullptr;
}

void ActorBubbleComponent::InitBubble() {
  if (!m_resNpc) return;
  if (!m_speech.otherSetChat.empty()) return SetMainCityContent(BubbleState::M_OtherSet);
  if (HasBubbleType(kWhenHeroIsNear)) {
    m_speech.step = StateType::CheckDisState;
  } else if (!HasBubbleType(kInConversation)) {
    SetMainCityContent(BubbleState::M_NearByShow);
  } else if (const auto talk = Conversation();
             talk && !talk->talk.empty() && talk->talk.front()->From == m_resNpc->ID) {
    SetNpcChatBubble(0);
  }
}

void ActorBubbleComponent::OterSetBubble(const std::string& text, bool isLoop, float stayTime) {
  m_speech.otherSetChat = text;
  m_otherIsLoop = isLoop;
  m_speech.stayTime = stayTime;
  SetMainCityContent(BubbleState::M_OtherSet);
}

void ActorBubbleComponent::RemoveOtherSetBubble() {
  m_speech.otherSetChat.clear();
  m_loopBubbStateList.remove(BubbleState::M_OtherSet);
}

void ActorBubbleComponent::SetNpcChatBubble(int index) {
  m_speech.talkIndex = index;
  SetMainCityContent(BubbleState::M_NpcChat);
}

/// `M_None` draws one of the kinds that come again.
void ActorBubbleComponent::SetMainCityContent(BubbleState state) {
  if (state == BubbleState::M_None) {
    if (m_loopBubbStateList.empty()) return;
    state = anyOf(List<BubbleState>(m_loopBubbStateList.begin(), m_loopBubbStateList.end()));
  }
  switch (m_speech.kind = state) {
    case BubbleState::M_Normal:
    case BubbleState::M_ColliderShow:
      return SayRandomLine();
    case BubbleState::M_NpcChat:
      return SayConversationLine();
    case BubbleState::M_NearByShow:
      if (m_resNpc) SayOwnText(m_resNpc->nearbybubblechat, true);
      return;
    case BubbleState::M_OtherSet:
      return m_resNpc ? SayOwnText(m_speech.otherSetChat, m_otherIsLoop) : ShowBubble(m_speech.otherSetChat);
    default:
      return;
  }
}

void ActorBubbleComponent::SayRandomLine() {
  if (!m_resNpc) return;
  if (!m_OwnerActor->viewComponent->m_mainModelComponent->CheckIsInCamera()) {
    m_speech.step = StateType::ShowTime;
    return;
  }
  List<std::string> lines;
  for (const auto& line : m_resNpc->bubble) {
    if (!line->chat.empty()) lines.add(line->chat);
  }
  if (lines.empty()) return;
  ShowBubble(anyOf(lines));
  if (m_speech.kind == BubbleState::M_ColliderShow) TakeTimesFromRow();
  SetBubbleAnim();
  if (m_speech.kind == BubbleState::M_Normal) m_loopBubbStateList.add(BubbleState::M_Normal);
}

/// The line for who is near, or the text from outside. Idle lines take turns with it, or stand in for it.
void ActorBubbleComponent::SayOwnText(const std::string& text, bool comesAgain) {
  const BubbleState kind = m_speech.kind;
  const bool hasText = !text.empty();
  if (hasText) {
    ShowBubble(text);
    SetBubbleAnim();
    if (comesAgain) m_loopBubbStateList.add(kind);
  }
  if (!m_resNpc || m_resNpc->bubbleType == kInConversation) return;
  m_loopBubbStateList.add(BubbleState::M_Normal);
  if (!hasText) SetMainCityContent(BubbleState::M_None);
}

void ActorBubbleComponent::SayConversationLine() {
  int& index = m_speech.talkIndex;
  if (index < 0) return;
  const auto conversation = m_OwnerActor->m_isInView() ? Conversation() : nullptr;
  if (!conversation) {
    index = m_speech.nextTalkNpcID = -1;
    return;
  }
  const auto& lines = conversation->talk;
  if (index >= lines.count()) return;
  ShowBubble(lines[index]->Content);
  TakeTimesFromRow();
  SetBubbleAnim();
  if (++index >= lines.count() || lines[index]->Content.empty()) index = 0;
  m_speech.nextTalkNpcID = lines[index]->From;
}

void ActorBubbleComponent::SendNextNpcChat() {
  const auto& props = CacheLuaVariable::Shared().m_propComponent;
  if (SceneActor* next =
          props && m_speech.nextTalkNpcID >= 0 ? props->GetSceneTableData(m_speech.nextTalkNpcID) : nullptr) {
    if (next->bubbleComponent) next->bubbleComponent->SetNpcChatBubble(m_speech.talkIndex);
    if (next != m_OwnerActor) m_speech.talkIndex = m_speech.nextTalkNpcID = -1;
  }
  SetMainCityContent(BubbleState::M_None);
}

// ---- When

void ActorBubbleComponent::TakeTimesFromRow() {
  if (!m_resNpc || m_resNpc->bubbleParam.count() <= kSubjectParam) return;
  m_speech.stayTime = thousandthsOf(*m_resNpc, kStayParam);
  m_speech.silence = thousandthsOf(*m_resNpc, kSilenceParam);
}

void ActorBubbleComponent::EndSilence() {
  if (m_speech.kind == BubbleState::M_NpcChat) {
    m_speech.kind = BubbleState::M_None;
    SendNextNpcChat();
  }
  if (m_speech.kind != BubbleState::M_ColliderShow) return SetMainCityContent(BubbleState::M_None);
  m_speech.step = StateType::CheckDisState;
  UpdateHeroDisChat(true);
}

void ActorBubbleComponent::UpdateHeroDisChat(bool open) {
  if (!HasBubbleType(kWhenHeroIsNear)) return;
  const float reach = thousandthsOf(*m_resNpc, kSubjectParam);
  const bool isNear = m_OwnerActor->m_DistHeroSq <= reach * reach;
  if (isNear && open) SetMainCityContent(BubbleState::M_ColliderShow);
  if (!isNear && !open) RemoveBubble();
}

void ActorBubbleComponent::ShowBubble(const std::string& text) {
  if (text.empty() || m_OwnerActor->m_DistHeroSq > MAX_SHOW_BUBBLE_DISTANCE || !m_OwnerActor->m_isInView() ||
      !m_OwnerActor->viewComponent->m_isShow)
    return;
  m_speech.silence = 0;
  m_speech.step = StateType::ShowTime;
  m_lastTimeShowBubble = GameTime::Shared().m_gameTime;
  EventSys::AddEventNow(EEventType::UI_Msg_AddOrUpdateBubbleMsg, m_OwnerActor, box(text));
}

void ActorBubbleComponent::RemoveBubble() {
  if (m_speech.step == StateType::ShowTime) {
    EventSys::AddEventNow(EEventType::UI_Msg_RemoveBubbleMsg, m_OwnerActor, box(true));
    m_speech.step = StateType::CD;
  }
  const SharedLogic::ForTheView onlySeen;
  if (m_speech.silence <= 0)
    m_speech.silence =
        Random::range(ConstantsData::GetValue(kShortestSilenceID), ConstantsData::GetValue(kLongestSilenceID));
}

void ActorBubbleComponent::SetBubbleAnim() {
  List<std::string> states;
  for (int i = 0; m_resNpc && i < m_resNpc->bubbleAnim.count(); ++i) {
    if (!m_resNpc->bubbleAnim[i].empty()) states.add(m_resNpc->bubbleAnim[i]);
  }
  if (states.empty()) return;
  if (const auto animator = BrelmTools::GetOrAddComponent<Animator>(m_OwnerActor->gameObject()))
    animator->play(anyOf(states));
}

}  // namespace brelm
