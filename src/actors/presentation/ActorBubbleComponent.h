#pragma once
#include "actors/components/SceneActorComponent.h"
#include "actors/presentation/IActorInstComponent.h"

namespace brelm_resource {
struct ResNPC;
struct ResNpcBubbleChat;
}  // namespace brelm_resource

namespace brelm {

enum class BubbleState {
  M_None = 0,
  /// One of the NPC's idle lines.
  M_Normal = 10,
  /// His line of a conversation.
  M_NpcChat = 11,
  /// An idle line because the hero is near.
  M_ColliderShow = 14,
  M_NearByShow = 15,
  /// A text from outside.
  M_OtherSet = 19,
  M_SafeAreaMax = 20
};

/// Decides when an actor says what in a bubble over his head, and how long he is silent afterwards. The head-up display
/// draws it: see the events UI_Msg_AddOrUpdateBubbleMsg and UI_Msg_RemoveBubbleMsg.
class ActorBubbleComponent : public SceneActorComponent, public IActorInstComponent {
 public:
  static constexpr float m_defaultStatyTime = 3, MAX_SHOW_BUBBLE_DISTANCE = 225;

  void Initialize() override;
  void InitData(const Ptr<CreateActorParam>& data) override;
  void Update(float deltaTime) override;
  void OnActorOutSight() override;
  void OnActorInst() override;
  /// He begins with the next frame: now he is not shown yet, and nobody who is not shown speaks.
  void OnActorAfterInst() override { m_speech.isAboutToBegin = true; }

  /// With `isLoop` it may come again among the NPC's own lines.
  void OterSetBubble(const std::string& text, bool isLoop = true, float stayTime = m_defaultStatyTime);
  void RemoveOtherSetBubble();
  void NpcNormalBubble() { SetMainCityContent(BubbleState::M_Normal); }
  /// It is this NPC's turn in his conversation.
  void SetNpcChatBubble(int index);

 private:
  enum class StateType { None, ShowTime, CD, CheckDisState };
  /// What begins anew whenever the actor comes into sight.
  struct Speech {
    std::string otherSetChat;
    BubbleState kind = BubbleState::M_None;
    StateType step = StateType::None;
    bool isAboutToBegin = false;
    float stayTime = m_defaultStatyTime, silence = 0;
    /// The next line of the conversation, and who says it.
    int talkIndex = -1, nextTalkNpcID = -1;
  };

  void InitBubble();
  void SetMainCityContent(BubbleState state);
  void SayRandomLine();
  void SayOwnText(const std::string& text, bool comesAgain);
  void SayConversationLine();
  void SendNextNpcChat();
  void EndSilence();
  void UpdateHeroDisChat(bool open);
  void ShowBubble(const std::string& text);
  void RemoveBubble();
  void SetBubbleAnim();
  void TakeTimesFromRow();
  bool HasBubbleType(int type) const;
  Ptr<brelm_resource::ResNpcBubbleChat> Conversation() const;

  Ptr<brelm_resource::ResNPC> m_resNpc;
  Speech m_speech;
  /// The kinds from which the next line is drawn.
  OrderedSet<BubbleState> m_loopBubbStateList;
  double m_lastTimeShowBubble = 0;
  bool m_otherIsLoop = true;
};

}  // namespace brelm
