#pragma once
#include "actors/components/SceneActorComponent.h"
#include "actors/presentation/IActorInstComponent.h"

namespace brelm {

class ShaderControllerDLL;
class WeaponGameInstance;

/// Holds the weapons that an actor carries apart from his model, and shows or hides them.
class ActorWeaponControllerComponent : public SceneActorComponent,
                                       public IActorInstComponent,
                                       public IActorLodChangeComponent {
 public:
  ActorWeaponControllerComponent();

  void InitData(const Ptr<CreateActorParam>& data) override;
  void UnInitialize() override;
  void Update(float deltaTime) override;
  void OnActorInst() override { SetWeaponActive(true); }
  void OnActorUnInst() override;
  void OnLodChangeInst(bool isNormal) override;

  /// Takes up the weapons of the fine or the coarse model.
  void SetWeaponActive(bool isNormal);
  /// The actor's data name another weapon now.
  void ChangeWeapon();
  /// Its id; -1 without data.
  int CurWeapon() const { return m_mainWeapon; }
  const Ptr<WeaponGameInstance>& GetCurrentWeaponGameInstance() const { return curWeapon; }
  List<Ptr<ShaderControllerDLL>> GetShaderControllers() const;
  void SetWeaponLayer(int layer);

  bool IsShowWeapon() const { return m_isShowWeapon; }
  void SetIsShowWeapon(bool show);
  /// The weapons of an actor who is shielded from view stay hidden.
  void HideWeaponHandle(int disappearType, bool isHide);
  void HandleHideWeaponEvent(bool isHide, int disappearType) { HideWeaponHandle(disappearType, isHide); }
  void HandleMapChange() { SetIsShowWeapon(true); }
  static bool CheckNeedShowWeapon() { return true; }

  /// Which weapons are shown or hidden: 2 the left, 3 the right, else both.
  int disapperType = 1;

 private:
  const Ptr<WeaponGameInstance> curWeapon;
  bool m_isShowWeapon = true;
  int m_mainWeapon = -1;
};

}  // namespace brelm
