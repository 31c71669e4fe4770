#pragma once
#include "Ground.h"
#include "math/VInt.h"

namespace engine {
class Animator;
class SceneObject;
class Transform;
}  // namespace engine

namespace brelm {

class ActorWeaponControllerComponent;
class SceneActor;
class ShaderControllerDLL;
class SpringBoneSys;
class WeaponAttach;

/// The weapons that an actor carries, once they are attached: shown and hidden, animated, switched to the super weapon.
/// The weapons of the coarse model that casts the shadow do the same. Without an attachment nothing happens.
class WeaponGameInstance : public Object {
 public:
  /// Which hands a hiding is meant for.
  enum class DisappearType { All = 1, LeftWeapon, RightWeapon, Both };

  WeaponGameInstance();
  ~WeaponGameInstance() override;

  // ---- For each model of the actor
  void Init(ActorWeaponControllerComponent* component, int weaponID, bool isNormal);
  /// Takes over what the attachment has mounted.
  void Active(SceneActor* actor);
  void UnActive();
  void OnTargetUninit();

  /// -1 when the model has gone.
  int WeaponID() const { return m_weaponID; }
  Ptr<Transform> m_leftWrist() const;
  Ptr<Transform> m_rightWrist() const;
  const List<Ptr<ShaderControllerDLL>>& m_shaderControllers() const;
  bool NeedUpdateLodWeapon() const { return m_lowWeaponAttack != nullptr; }

  void ChangeSuperWeapon(bool isSuperWeapon);
  bool IsSuperWeapon() const { return isSuperWeaponState; }
  int GetSuperWeaponID() const;

  // ---- Looks
  /// As the component wants it.
  void SetWeaponActiveState(bool checkCarryFx);
  void ResetWeaponShow();
  /// Draws them or not; whether they are in his hands is another question.
  void ShowRenderers(bool show) const;
  void ToggleModelShader(bool isUI, bool isShadow, bool setCharacterLight);
  void SetWeaponLayer(int targetLayer);

  // ---- Animation
  /// No name stands for idle; the one that is playing is not begun again.
  void PlayerAnimator(const std::string& animatorName, float speed, bool isRepeated);
  void SetWeaponSpeed(VInt speed);
  bool HasState(const std::string& stateName) const;
  bool HasState(int stateHash) const;
  /// Returns to idle after an animation that does not repeat.
  void Update();

 private:
  const WeaponAttach& Attachment() const;
  void TakeOver();
  void ShowWeapon(const Ptr<SceneObject>& weapon, bool checkCarryFx) const;
  /// With the animator of that index, and with its twin of the coarse model.
  void WithTwins(int index, const Delegate<void(Animator&)>& play) const;

  ActorWeaponControllerComponent* m_weaponComponent = nullptr;
  LifePtr<SceneActor> m_actor;
  Ptr<WeaponAttach> m_weaponAttchHandle, m_lowWeaponAttack;
  Ptr<SpringBoneSys> m_leftDySpringBoneSys, m_rightDySpringBoneSys;
  int m_weaponID = 0;
  bool m_isActive = false, isSuperWeaponState = false, m_isAnimRepteated = false, m_isChanging = false;
  std::string m_currentAnimaName;
};

}  // namespace brelm
