#pragma once
#include "actors/BaseSceneActor.h"
#include "actors/CampType.h"
#include "actors/presentation/TaskGuideEvent.h"
#include "engine/math/Vector2.h"

namespace engine {
class WeaponTrail;
}
namespace brelm_resource {
struct ResDamage;
}

namespace brelm {

class ActorAttackedComponent;
class ActorAttributeComponent;
class ActorAutoCastComboComponent;
class ActorBehaviorComponent;
class ActorBubbleComponent;
class ActorBuffComponent;
class ActorCheckCollisionHeroComponent;
class ActorClickComponent;
class ActorColliderComponent;
class ActorColliderEffectComponent;
class ActorComboComponent;
class ActorController;
class ActorCreatureComponent;
class ActorDamageDeriveComponent;
class ActorDriveComponent;
class ActorFightLogicComponent;
class ActorMountComponent;
class ActorPABodyComponent;
class ActorRageComponent;
class ActorShieldComponent;
class ActorShoveComponent;
class ActorState;
class ActorTaskGuideComponet;
class ActorWeaponControllerComponent;
class BaseEffectInfo;
class BaseStateMachine;
class CCombo;
class EffectActor;
class Shadows;
struct ActorBuffAddEvent;
struct ActorRideMountEvent;
enum class ActorMachineType;
enum class ChangeLimitStateType;
enum class EAIStateType;
enum class PointType;
enum class SkillStep;

/// Handles to the components of a fighting actor's display side; none for what it does not have. The class that adds a
/// component fills its handle, the display component those of its children.
struct SceneActorDisplayParts {
  Ptr<ActorDriveComponent> driveComponent;
  Ptr<ActorMountComponent> mountComponent;
  Ptr<ActorShoveComponent> actorShoveComponent;
  Ptr<ActorColliderComponent> actorColliderComponent;
  Ptr<ActorBehaviorComponent> behaviorComponent;
  Ptr<ActorCheckCollisionHeroComponent> actorCheckCollisionHeroComponent;
  Ptr<ActorBuffComponent> buffComponent;
  Ptr<ActorComboComponent> comboComponent;
  Ptr<ActorFightLogicComponent> fightLogicComponent;
  Ptr<ActorAttackedComponent> attackedComponent;
  Ptr<ActorWeaponControllerComponent> weaponControllerComponent;
  Ptr<ActorCreatureComponent> creatureComponent;
  Ptr<ActorRageComponent> RageComponent;
  Ptr<ActorBubbleComponent> bubbleComponent;
  Ptr<ActorTaskGuideComponet> taskGuideComponent;
  Ptr<ActorAutoCastComboComponent> autoCastComboComponent;
  Ptr<ActorShieldComponent> shieldComponent;
  Ptr<ActorClickComponent> clickComponent;
  Ptr<ActorDamageDeriveComponent> damageDeriveComponent;
  Ptr<ActorColliderEffectComponent> colliderEffectComponent;
};

/// What one use of a fighting actor changes; see ActorLife.
struct SceneActorLife {
  ActorMachineType StateMachineType{};
  /// The ActorStateType bit of the state that it is in, written by its state machine; 0 without a model.
  int StateType = 0;
  /// Where it was created, and where it died.
  VInt3 m_bornPosition, m_bornRotation, m_brokenPosition;
  bool NameStatusEnableFX = false;

 protected:
  float m_displayRange = 0;
  int m_lastHeroDistSignFrame = -1;
  bool m_bNeedHitShowHUD = false, m_showHeadBar = false, m_IsShield = false;
};

/// An actor that can fight. Its short operations go to the component that each of them names, and do nothing when the
/// actor has none, so most callers need not look for a component.
class SceneActor : public BaseSceneActor, public SceneActorDisplayParts, public SceneActorLife {
 public:
  /// Standing components: cards and NPCs have both, effects the first, drops and collections none.
  Ptr<ActorAttributeComponent> attributeComponent;
  Ptr<ActorPABodyComponent> PABodyComponent;
  /// Turns input into commands; there while the display side is.
  Ptr<ActorController> m_ActorController;
  List<Ptr<WeaponTrail>> m_weaponTrails;

  Ptr<SceneObject> GameObject() const { return gameObject(); }
  virtual PointType pointType() const;
  virtual void SetPointType(PointType type);
  virtual CampType attrCompCamp() const;
  virtual void SetAttrCompCamp(CampType camp);
  /// Of the local player's camp.
  bool IsFriend() const;

  // ---- Health and gauges
  /// Its health rounds to less than 1.
  bool IsDead() const;
  VInt CurrentHP() const;
  VInt HPRatio() const;
  VInt BlockValueRation() const;
  VInt PABodyValueRatio() const;

  // ---- States
  /// nullptr without a running state machine.
  ActorState* ActiveState() const;
  BaseStateMachine* ActiveStateMachine() const;
  void TryChangeState(const IStateEvent& evt) override;
  void UpateStateMachine(bool needUpdate, bool needUpdateLogic, VInt time) override;
  /// Gives the actor a machine of that type. It does not begin to run.
  void RegisterStateMachineType(ActorMachineType machineType);
  bool NeedFrameUpdate() const override;

  // ---- Rules
  /// Hits do not stun it.
  bool isNotNeedHard() const;
  /// Stunned or frozen or, unless the level is -1, silenced for skills of that level.
  virtual bool isBuffState(int nLevel = -1) const;
  virtual bool IsUsingAI() const;
  bool UsingAI1() const { return IsUsingAI(); }
  bool HasDieAnim() const;
  bool IsCatchedByHero() const;
  bool IsInIgnoreBlockSkill() const;
  bool CheckNeedDamagePopup() const;
  virtual VInt GetMoveSpeed() const { return VInt::Raw(32625); }
  /// Masked by a scene trigger: unseen, and deaf to clicks.
  bool IsShield() const { return m_IsShield; }
  void SetIsShield(bool isShield);
  void HandleSendEvent() { AppearHandle(!m_IsShield); }

  // ---- Vehicles
  bool IsVehicle() const { return driveComponent != nullptr; }
  Vector3 GetVehicleEulerAngle() const;
  float GetVehicleEulerAngleY() const { return GetVehicleEulerAngle().y; }
  void HandleVehicleDrive(SceneActor* driver, bool isDriving);
  void HandleVehicleMove(const Vector2& axisDir, VInt3 moveDir);
  void HandleVehicleFire(const std::string& skillKey);

  // ---- The distance to the hero, worked out once in a frame
  float DisplayRange() const override { return m_displayRange; }
  void UpdateDisplayRange(const Ptr<MonsterData>& monsterData);
  int RefreshDistSign(const Vector3& heroPos) override;
  void RefreshDistSignOnLockStep(const Vector3& heroPos);
  void ResetLastHeroDistSignFrame() { m_lastHeroDistSignFrame = -1; }
  /// Squared.
  static float GetDisWithoutHeight(const Vector3& pos, const Vector3& targetPos);

  // ---- The bar over its head
  /// It shows only while the hero is hitting the actor.
  bool NeedHitShowHUD() const { return m_bNeedHitShowHUD; }
  bool ShowHeadBar() const { return m_showHeadBar; }
  void SetShowHeadBar(bool isShow);
  virtual bool CanShowHpbar() { return m_showHeadBar; }
  virtual bool IsShowHpBar();
  void UpdateShowHpBar() override { SetShowHeadBar(IsShowHpBar()); }

  // ---- Parts of the model
  void InitWeaponTrails();
  void SetWeaponTrails(bool bActive);
  void DestroyWeaponTrails();
  /// Keeps the animation's root motion from moving the model, unless it plays a boss's entrance.
  void AddMonoActorController();
  void RemoveMonoActorController();

  /// Lets the present model shade itself, as only the hero's does, or ends that.
  Ptr<Shadows> SetSelfShadow(bool isOn);

  // ---- The controller
  /// Attaches one of the registered type.
  void GetActorController();
  void ReleaseActorController();

  // ---- To the AI
  void SetAIEnable(bool enable);
  void HandleAIEvent(bool enableAI, EAIStateType aiState = {});
  void HandleCanBehavior(bool canBehavior);
  void OnStopAStarNav();
  void HandleAILimitReadyStateChangeEvent(ChangeLimitStateType oldState, ChangeLimitStateType newState);
  void HandleHitSucEvnnt(SceneActor* attackedActor, int comboBegin);
  void AddAISign(int sign, VInt stayTime);
  void CastSkill(const std::string& skillKey, bool isRelease = false, bool isForce = false,
                 const Ptr<Object>& data = nullptr, bool ingoreGameState = false);
  virtual void OnCollideActors(const List<SceneActor*>& collideActors);

  // ---- To skills and combos
  void HandlePlayAttackEvent(const Ptr<CCombo>& currentCombo, int skillSeq, bool isChargeSkill, int clearSkillSeq,
                             bool skipSkilState);
  void HandlePauseAnimation(VInt lastTime);
  /// A `clearSeq` of -1 stands for every skill.
  void ClearAttack(bool isForceIdle = false, bool retainEffect = false, int clearSeq = -1, bool clearAll = true,
                   bool revertConsume = false, bool clearAllFX = true, bool skillEnd = false);
  void HandleQueueEffect(const Ptr<BaseEffectInfo>& data);
  void UpdateComboPlay(SkillStep skillStep, bool bForce, const Ptr<CCombo>& combo);
  void AddComboCD(const std::string& skillKey, VInt cdValue, bool isFix, bool isPercent);
  void ReduceSkillCD(const std::string& comboKey, VInt reduceTime);
  virtual void HandleAutoCastCombo(bool /*isStart*/, int /*comboIdx*/) {}

  // ---- To damage and buffs
  void HandleAddTargetBuff(const ActorBuffAddEvent& buffData);
  /// Every buff of that id ends.
  void HanleRemoveBuff(int buffID);
  void HandleAddShield(int shieldID, VInt shieldValue, VInt superArmorAdd);
  void HandleClearRage();
  void HandleDamageDeriveEvent(int dmgSeq, int damageID, int64_t damage, SceneActor* dfserActor);
  void playHitAndVoice(bool playHitShout, const Ptr<brelm_resource::ResDamage>& resDamage);
  void PlayFloatingAudio();
  void HandleCollideEffectActor(EffectActor* effectActor, bool enter);
  virtual void HandleCollapse() {}
  virtual void EndCollapse() {}

  // ---- To what is seen
  void RideMountHandle(const ActorRideMountEvent& evt);
  void HandleHideWeaponEvent(bool isHide, int disappearType = 0);
  /// Only the hero hears of it.
  void HandleMapChange();
  void HandleArrowEvent(bool destroyArrow, PointType currentDesType, const Vector3& desPos, SceneActor* targetActor);
  /// Only the player's own cards are guided.
  void HandleTaskGuide(bool isEnable, bool isKeepNavPos, TaskGuideEvent::TaskGuideType type, const Vector3& paramVec,
                       int paramInt, const std::string& paramStr);
  void ChangeActorLayer(int64_t serialID, int layer, bool isDefault, bool isRevert);

  // ---- Life
  void PreInitData(const Ptr<CreateActorParam>& param) override;
  void NotifyInst() override;
  void NotifyUnInst() override;
  void NotifyOutSight() override;
  void ResetLife() override;
  void Dismantle() override;

 protected:
  SceneActor();
  ~SceneActor() override;

  void BeforeOnStartLogicHandle(const Ptr<CreateActorParam>& param) override;
  void StoreDisplayActorComponentHandle() override;
  void Update(float fTime) override;
  void BaseSceneActorInSightHandle() override;
  void ModelChangeInSightHandle() override;
  /// After each new distance to the hero.
  virtual void RefreshDistSignOtherHandle() {}

 private:
  /// False when it was done in this frame already.
  bool CalculateDistSq(const Vector3& heroPos);
};

}  // namespace brelm
