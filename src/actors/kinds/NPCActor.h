#pragma once
#include <limits>

#include "actors/SceneActor.h"
#include "schema/enums/ENpcType.h"

namespace brelm_resource {
struct ResNPC;
}

namespace brelm {

struct CreateMonsterParam;
enum class MonsterTypeEnum;

/// What one use of an NPC actor changes; see ActorLife.
struct NPCActorLife {
  bool m_canDrive = false;
  /// Set by scripts: shown from any distance, and the camera comes to it.
  bool isForceShowNpc = false;
  /// None for plain monsters.
  Ptr<brelm_resource::ResNPC> resNpc;

 protected:
  ENpcType m_npcType = ENpcType::NpcType_NPC;
  EnumActorViewType m_ActorViewEnumType = EnumActorViewType::Monster;
  bool m_isNormalMonster = false, m_isShowInBack = false, m_isTalking = false;
  bool m_needShowNpcActionUI = false, m_currentIsInActionDis = false;
  /// Squared distances.
  float m_disToShowNpcActionUI = std::numeric_limits<float>::max(), m_showHUDRange = 100;
  /// When the bar first saw it dead; 0 until then.
  double m_deadStartTick = 0;
};

/// The actor of all that fights or can be talked to and is no hero card: monsters and bosses, buildings, traps, doors,
/// war machines, pets, townsfolk.
class NPCActor final : public SceneActor, public NPCActorLife {
 public:
  ActorType GetSceneActorType() const override { return ActorType::NPC; }
  EnumActorViewType ActorViewEnumType() const override { return m_ActorViewEnumType; }
  /// A war machine is the hero while it is driven.
  bool m_isHero() const override;
  ENpcType NpcType() const { return m_npcType; }
  float DisplayRange() const override;
  bool IsShowInBack() const override { return m_isShowInBack; }
  uint32_t GetLastID() const;

  // ---- What it is; all false without monster data
  /// -1 without monster data.
  int GetMonsterQuality() const;
  /// Of the lowest boss quality exactly.
  bool CheckIsBoss() const;
  bool CheckIsElite() const;
  bool CheckIsEliteOrBoss() const;
  bool CheckIsNormalMonster() const { return m_monsterData && m_isNormalMonster; }
  bool CheckIsCanBreakItem() const;
  bool CheckIsNuPao() const;
  bool CheckIsHuZhanChe() const;
  bool CheckCanBeShove() const { return !isNotNeedHard(); }

  // ---- Townsfolk
  void SetNeedShowActionUI(bool isNeed) { m_needShowNpcActionUI = isNeed; }
  void HideActionUI();
  /// The hero has come within, or left, the distance at which the NPC offers something.
  void HandleCloseOrLeaveToNpc(bool triggleIn, bool triggleOut);
  /// The mark of the NPC that the hero would talk to. There is one for all of them.
  void SetInteractiveFX(bool bShow);
  static void RecycleInteractiveFX();
  /// While it talks its model stands outside the root of all NPCs.
  void SetNpcTalkintStatus(bool isTalking);
  void NpcLookAtHeroActor();
  void HandleCollisionHero(bool enter) override;

  bool CanShowHpbar() override;
  bool IsShowHpBar() override { return SceneActor::IsShowHpBar() && CanShowHpbar(); }
  void OnCollideActors(const List<SceneActor*>& collideActors) override;
  void HandleCollapse() override;
  void EndCollapse() override;

  void PreInitData(const Ptr<CreateActorParam>& param) override;
  void SetActorGameObjectParent(const Ptr<Transform>& parentNode) override;
  void NotifyInst() override;
  void NotifyUnInst() override;
  void NotifyOutSight() override;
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
  void RefreshDistSignOtherHandle() override;

  void TakeIdentity(const CreateMonsterParam& param);
  void InitActionDistance(const CreateActorParam& param);
  bool IsOfType(MonsterTypeEnum type) const;
  int ChooseDefaultLayer();
  static void SetInteractiveFXParent(const Ptr<InstanceObject>& instanceObject, const Ptr<Object>&);
};

}  // namespace brelm
