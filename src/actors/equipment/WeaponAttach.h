#pragma once
#include <optional>

#include "actors/equipment/MonsterWeaponRule.h"

namespace engine {
class Animator;
class SceneObject;
class Transform;
}  // namespace engine

namespace brelm {

class InstanceObject;
class ShaderControllerDLL;

/// Puts weapons into the hands of one model: it loads their models, their effects and their animator controller, and
/// tells when all have come or failed. What comes for an earlier attachment goes back to its pool.
///
/// Models and controller become parts of the model's instance and stay with it, so that the next attachment of the same
/// weapon finds them there. Effects belong to the attachment.
class WeaponAttach : public Object {
 public:
  /// Gets the `m_loaderUniqueID` of the parameters.
  using FinishCallback = Delegate<void(int loaderUniqueID)>;

  /// An empty one, for models that carry nothing.
  static const Ptr<WeaponAttach>& Default();

  WeaponAttach();
  ~WeaponAttach() override;

  /// Finishes at once for a model without hands, and for one whose weapons are part of it.
  void AttachWeapon(const Ptr<InstanceObject>& instance, const WeaponCreateParam& param, bool isHightPriotry, bool isUI,
                    const FinishCallback& finishCB, bool Async, MonsterAnimType animType, bool isCardActor);
  /// Loads the other weapon, and finishes once more.
  void ChangeSuperWeapon(bool isSuperWeapon);
  int GetSuperWeaponID() const;
  /// What it was asked for last is on its way.
  bool IsLoading() const { return m_openSteps > 0; }
  /// Everything that the hands hold.
  void ActiveWeapon(bool active);
  virtual bool HadAnimatorCtrl() const { return !m_names.WeaponCtrlName.empty(); }
  void CancelAsyncLoaders();
  virtual void Release();
  void OnTargetUninit() { Release(); }
  bool m_isUnInit() const { return !m_curGB; }

  const Ptr<SceneObject>& m_WeaponLeftGB() const { return m_left.weapon; }
  const Ptr<SceneObject>& m_WeaponRightGB() const { return m_right.weapon; }
  const Ptr<Transform>& m_leftHandTrans() const { return m_left.node; }
  const Ptr<Transform>& m_rightHandTrans() const { return m_right.node; }

  List<Ptr<Animator>> m_weaponAnimatorList;
  List<Ptr<ShaderControllerDLL>> m_shaderControllers;
  /// The weapons are models of their own.
  bool m_weaponStandalone = false;

 protected:
  using Arrival = Delegate<void(const Ptr<InstanceObject>&)>;

  virtual WeaponResources FindResources(const WeaponCreateParam& param) const;
  virtual void StartLoadRes();
  virtual void SetWeaponParam(const Ptr<SceneObject>& weapon, const Ptr<Transform>& node);
  virtual void WeaponEffectInstantiateHandle(const Ptr<SceneObject>& /*effect*/) {}
  virtual void PlayWeaponAnimatorDefaultAnim(Animator& animator) const;
  /// One more step, which ends with the arrival or with a failure.
  void Load(const std::string& path, const Arrival& onArrival);
  /// A step for something that the model has already.
  void NoteStepDone() { m_hasSteps = true; }
  bool IsFinished() const { return m_hasSteps && m_openSteps == 0; }

  WeaponResources m_names;
  Ptr<InstanceObject> m_instanceObject;
  /// Gets the left weapon, or the right one when there is no left.
  Delegate<void(const Ptr<SceneObject>&)> m_successCB;
  MonsterAnimType m_animType = MonsterAnimType::InFight;
  bool m_isUI = false, m_isCardActor = false;

 private:
  struct Hand {
    Ptr<Transform> node;
    Ptr<SceneObject> weapon;
    Ptr<InstanceObject> effect;
  };

  bool FindHands(const Ptr<SceneObject>& model);
  void PreloadSuperWeapon() const;
  /// A round of loads; what earlier rounds still wait for is dropped.
  void Begin(const WeaponCreateParam& param);
  void Finish();
  /// Tells whether a new model is on its way.
  bool LoadHand(Hand& hand, const std::string& weaponName, const std::string& effectName);
  void LoadController(bool hasNewWeapon);
  void Mount(Hand& hand, const Ptr<SceneObject>& weapon);
  void CountStep();
  void WireAnimators(const Hand& hand);
  static void DropEffect(Hand& hand);

  Hand m_left, m_right;
  Ptr<SceneObject> m_curGB, m_weaponCtrlGb;
  std::optional<WeaponCreateParam> lastParam;
  FinishCallback m_finishCB;
  bool m_isHightPriotry = false, m_Async = false;

  /// Another number for each round of loads.
  uint32_t m_round = 0;
  int m_openSteps = 0;
  bool m_hasSteps = false;
  List<uint32_t> m_requests;
};

/// The attachment of models outside battles. It can also give the carrier the animator controller of the weapon.
class MonsterWeaponAttch : public WeaponAttach {
 public:
  /// Once until the next release; a further call is only told when the first has finished already.
  void AttachWeapon(const Ptr<SceneObject>& model, const WeaponCreateParam& param, bool isHightPriotry, bool isUI,
                    const FinishCallback& finishCB, bool Async, MonsterAnimType animType, bool isCardActor,
                    bool needMonsterCtrl, const Delegate<void(const Ptr<SceneObject>&)>& successCB = nullptr);
  bool HadAnimatorCtrl() const override { return WeaponAttach::HadAnimatorCtrl() || !m_names.MonsterCtrlName.empty(); }
  void Release() override;

  int m_weaponID = 0;

 private:
  WeaponResources FindResources(const WeaponCreateParam& param) const override;
  void StartLoadRes() override;
  void SetWeaponParam(const Ptr<SceneObject>& weapon, const Ptr<Transform>& node) override;
  void WeaponEffectInstantiateHandle(const Ptr<SceneObject>& effect) override;
  void PlayWeaponAnimatorDefaultAnim(Animator& animator) const override;

  bool m_beAttach = false, m_needMonsterCtrl = false;
};

}  // namespace brelm
