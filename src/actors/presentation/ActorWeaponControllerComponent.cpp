#include "actors/presentation/ActorWeaponControllerComponent.h"

#include "actors/SceneActor.h"
#include "actors/creation/CreateActorParam.h"
#include "actors/data/MonsterData.h"
#include "actors/equipment/WeaponGameInstance.h"
#include "core/settings/Constants.h"

namespace brelm {

ActorWeaponControllerComponent::ActorWeaponControllerComponent() : curWeapon(make<WeaponGameInstance>()) {}

void ActorWeaponControllerComponent::InitData(const Ptr<CreateActorParam>& data) {
  if (!data) return;
  const auto monster = as<MonsterData>(data->m_creatureData);
  m_mainWeapon = monster && monster->m_weaponID != 0 ? monster->m_weaponID : Constants::DEFAULT_WEAPON;
}

void ActorWeaponControllerComponent::UnInitialize() {
  curWeapon->OnTargetUninit();
  m_mainWeapon = -1;
  m_isShowWeapon = true;
  disapperType = static_cast<int>(WeaponGameInstance::DisappearType::All);
  SceneActorComponent::UnInitialize();
}

void ActorWeaponControllerComponent::Update(float) { curWeapon->Update(); }

void ActorWeaponControllerComponent::OnActorUnInst() {
  curWeapon->UnActive();
  if (!m_isShowWeapon) curWeapon->ResetWeaponShow();
  m_isShowWeapon = true;
}

void ActorWeaponControllerComponent::OnLodChangeInst(bool isNormal) {
  if (!isNormal) OnActorUnInst();
  SetWeaponActive(isNormal);
}

void ActorWeaponControllerComponent::SetWeaponActive(bool isNormal) {
  if (!GetOwner()) return;
  curWeapon->Init(this, m_mainWeapon, isNormal);
  curWeapon->Active(GetOwner());
}

void ActorWeaponControllerComponent::ChangeWeapon() {
  InitData(m_OwnerActor->GetCreateActorParamData());
  SetWeaponActive(m_OwnerActor->IsNormalModel());
}

List<Ptr<ShaderControllerDLL>> ActorWeaponControllerComponent::GetShaderControllers() const {
  return curWeapon->m_shaderControllers();
}

void ActorWeaponControllerComponent::SetWeaponLayer(int layer) { curWeapon->SetWeaponLayer(layer); }

void ActorWeaponControllerComponent::SetIsShowWeapon(bool show) {
  if (std::exchange(m_isShowWeapon, show) != show) curWeapon->SetWeaponActiveState(/*checkCarryFx=*/true);
}

void ActorWeaponControllerComponent::HideWeaponHandle(int disappearType, bool isHide) {
  disapperType = disappearType;
  SetIsShowWeapon(!isHide);
}

}  // namespace brelm
