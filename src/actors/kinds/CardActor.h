#pragma once
#include "actors/SceneActor.h"
#include "schema/enums/PvpCamp.h"

namespace brelm {

struct CardUFightTitleItem;

/// What one use of a card actor changes; see ActorLife.
struct CardActorLife {
  int m_cardID = 0, m_c1skillID = 0;
  PvpCamp pvpCamp = PvpCamp::None;
  /// Created to help, not as one of the team.
  bool isAssistCard = false;

  // ---- Shown over its head
  int m_titleID = -1, m_emoji = 0, m_guildId = 0, m_inviteRid = 0;
  std::string m_guildName, m_guildBadge;
  Ptr<CardUFightTitleItem> m_ufightTitle;

  /// The battle time at which it last came into sight.
  VInt InSightTime;
  /// Only the hero's model shades itself.
  Ptr<Shadows> shadows;

 protected:
  mutable int64_t _rid = -1;
  EnumActorViewType m_ActorViewEnumType = EnumActorViewType::Friend;
};

/// The actor of a hero card: the player's own, a team mate's or opponent's, or that of somebody in the main city.
class CardActor final : public SceneActor, public CardActorLife {
 public:
  /// The card that is a crossbow cart.
  static constexpr int kNuPaoCardID = 1099;

  ActorType GetSceneActorType() const override { return ActorType::Player; }
  EnumActorViewType ActorViewEnumType() const override { return m_ActorViewEnumType; }
  /// The player's other cards count as the hero while they join a combined skill.
  bool m_isHero() const override;
  bool m_isPlayer() const override;
  bool IsAuthorizedActor() const override;
  /// The role of the player who owns the card; -1 while it is in no team.
  int64_t Rid() const;
  bool IsNuPao() const { return m_cardID == kNuPaoCardID; }
  int WaponBasicID() const;
  float GetRageProcess() const;
  bool IsUsingAI() const override;
  bool IsShowHpBar() override;
  bool NeedFrameUpdate() const override;

  /// Starts its state machine and makes it a target, or stops the machine.
  void ActorEnter(bool bActive);
  void AddBuffToActor(SceneActor* sourceActor, SceneActor* targetActor, int buffId);
  void RemoveBuff(int buffId) { HanleRemoveBuff(buffId); }
  void HandleHeroGobackHomeCity(bool enter) override;
  void OnCollideActors(const List<SceneActor*>& collideActors) override;
  void HandleCollapse() override;
  void HandleAutoCastCombo(bool isStart, int comboIdx) override;

  void PreInitData(const Ptr<CreateActorParam>& param) override;
  void NotifyInst() override;
  void NotifyUnInst() override;
  void NotifyDestory() override;
  void ResetLife() override;

 private:
  void InitAddActorComponent() override;
  void InitOthersParam() override;
  void InitActorComponentData(const Ptr<CreateActorParam>& param) override;
  void AllSceneDisplayAddActorComponent() override;
  void FightDisplayAddActorComponent() override;
  void AddDisplayActorComponentWithData() override;
  void DisplayInitData(const Ptr<CreateActorParam>& param) override;
  void OnActorInSight() override;
  void OnActorOutSight() override;
  void Update(float fTime) override;

  void HandlePlayAnim(const Ptr<Object>& stateName, const Ptr<Object>& hideWeapon);
  void HandleMountOnOff(const Ptr<Object>& isRiding, const Ptr<Object>&);
  static void CheckAllPlayerLoaded();
};

}  // namespace brelm
