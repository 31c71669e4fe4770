/*
 * Arms each model once its controller is in place, and resumes the chain when the attachment
 * reports that it has finished. One attachment serves the shown model and another the other level
 * of detail, and they trade places together with the models. A main or low model waits in a slot
 * while it is armed; if the slot is empty by then, the model is not passed on. A change in place
 * counts its attachments instead.
 */
#include "resources/models/ModelWeaponLoader.h"

#include "actors/SceneActor.h"
#include "actors/data/MonsterData.h"
#include "actors/equipment/WeaponAttach.h"
#include "actors/presentation/model/ActorInstanceCallbackParam.h"
#include "core/settings/Constants.h"
#include "resources/ResourceMgr.h"
#include "view/quality/QualitySys.h"

namespace brelm {

ModelWeaponLoader::ModelWeaponLoader(SceneActor* actor)
    : ModelCtrlLoader(actor), m_weaponAttach(make<WeaponAttach>()) {}

int ModelWeaponLoader::GetWeaponID() const {
  const Ptr<MonsterData> monster = GetMonsterData();
  // Only 0 stands for no weapon here; a negative id is returned as it is.
  return monster && monster->m_weaponID != 0 ? monster->m_weaponID : Constants::DEFAULT_WEAPON;
}

WeaponCreateParam ModelWeaponLoader::GetWeaponCreateParam(int loaderUniqueID) const {
  return {.m_weaponId = GetWeaponID(), .m_loaderUniqueID = loaderUniqueID};
}

void ModelWeaponLoader::Attach(WeaponAttach& attach, const Ptr<InstanceObject>& instance, int loaderUniqueID,
                               bool hideEffect, bool isSync, const Delegate<void()>& done) {
  WeaponCreateParam weapon = GetWeaponCreateParam(loaderUniqueID);
  weapon.m_hideEffect = hideEffect;
  // The attachment finishes once more with each switch to the super weapon and back; only the first time is a step.
  const auto finished = [this, next = done](int generation) mutable {
    if (IsSameLoaderUniqueID(generation) && next) std::exchange(next, nullptr)();
  };
  const bool isCard = m_actor->GetSceneActorType() == ActorType::Player;
  attach.AttachWeapon(instance, weapon, m_isHero, false, finished, !isSync, GetMonsterAnimType(), isCard);
}

// ---- The main model

void ModelWeaponLoader::InitalizeModelCtrlCompleteHandle(const Ptr<InstanceObject>& instance, const Param& param,
                                                         bool isSync) {
  // The parameter is parked too, since the step after arming takes both back with TakeParked.
  Park(instance, param);
  Attach(*m_weaponAttach, instance, param->m_loaderUniqueID, false, isSync, [this, isSync] {
    const Parked parked = TakeParked();
    // If the actor has no object yet, this only records the ornaments, and their loads start
    // later.
    CreateOtherParamModel();
    if (parked.instance) InitalizeModelCompleteHandle(parked.instance, parked.param, isSync);
  });
}

void ModelWeaponLoader::NotifyUnInst() {
  m_weaponAttach->Release();
  ModelCtrlLoader::NotifyUnInst();
}

// ---- The other level of detail

WeaponAttach& ModelWeaponLoader::FreshLodAttach() {
  if (!m_lodWeaponAttach) m_lodWeaponAttach = make<WeaponAttach>();
  // The attachment is reused, so it must let go of the weapons of the previous model first.
  m_lodWeaponAttach->Release();
  return *m_lodWeaponAttach;
}

void ModelWeaponLoader::LodModelCtrlCreateCompleteHandle(const Ptr<InstanceObject>& instance,
                                                         const LodLoaderParam& param, bool isSync) {
  WeaponAttach& attach = FreshLodAttach();
  // This comes after FreshLodAttach, so the attachment has released the earlier model before that
  // model is destroyed.
  ResourceMgr::DestroyInstance(std::exchange(m_lodModelInstance, instance));
  // Weapon effects are hidden on the low model and kept on the normal one.
  Attach(attach, instance, param.m_loaderUniqueID, !param.m_isNormal, isSync, [this, param] {
    if (m_lodModelInstance) LodModelCreateCompleteHandle(std::exchange(m_lodModelInstance, nullptr), param);
  });
}

void ModelWeaponLoader::ExchangeLodModel() {
  // The swap keeps weaponAttach() with the model that is shown. Before a first attachment for the
  // other model exists there is nothing to swap.
  if (m_lodWeaponAttach) std::swap(m_weaponAttach, m_lodWeaponAttach);
  ModelCtrlLoader::ExchangeLodModel();
}

void ModelWeaponLoader::ClearLod() {
  // An arming that finishes after this finds no model and does not continue.
  ResourceMgr::DestroyInstance(std::exchange(m_lodModelInstance, nullptr));
  if (m_lodWeaponAttach) m_lodWeaponAttach->Release();
  ModelCtrlLoader::ClearLod();
}

// ---- A change of the model in place

void ModelWeaponLoader::ChangeModelCtrlCompleteHandle(const Ptr<InstanceObject>& instance, const Param& param,
                                                      const Ptr<InstanceObject>& lowInstance) {
  m_weaponAttach->Release();
  // The full count is set before either attachment starts, because one may finish at once. With
  // two models it goes from 2 to 1 to 0, and only the last to finish completes the change.
  m_changeModelAttachWeaponNum = lowInstance ? 2 : 1;
  const Delegate<void()> armed = [this, param] {
    if (--m_changeModelAttachWeaponNum == 0) ChangeCtrlAndWeaponCompleteHandle(param);
  };
  if (lowInstance) Attach(FreshLodAttach(), lowInstance, param->m_loaderUniqueID, true, false, armed);
  Attach(*m_weaponAttach, instance, param->m_loaderUniqueID, false, false, armed);
}

// ---- Before it is needed

void ModelWeaponLoader::PrefetchWeapon(int weaponId, bool isPlayerModel, bool isPartOfModel, bool hasQualityVariants) {
  const WeaponResources names =
      MonsterWeaponRule::Init({.m_weaponId = weaponId}, GetMonsterAnimType(), isPlayerModel, false);
  const auto prefetch = [&](RessType type, const std::string& name, bool inVariant) {
    if (name.empty()) return;
    const std::string path = ResourceMgr::GetRessTypePathWithoutSuffix(type, name);
    // The base version is named explicitly. A virtual call would reach the override in
    // NpcModelLoader, which calls PrefetchWeapon again, without end.
    BaseModelLoader::PrefetchResourceHandle(
        QualitySys::ModifyResourceWithoutSuffixPathByQualitySet(QualityType::PlayerQuality, path, inVariant));
  };
  prefetch(RessType::RT_MonsterAnimController, names.MonsterCtrlName, false);
  // A weapon merged into the model needs no templates of its own, but the body still moves by that
  // weapon's controller, so only that one is prefetched.
  if (isPartOfModel) return;
  prefetch(RessType::RT_Weanpon, names.LeftName, hasQualityVariants);
  prefetch(RessType::RT_Weanpon, names.RightName, hasQualityVariants);
  prefetch(RessType::RT_WeaponAnimController, names.WeaponCtrlName, false);
}

}  // namespace brelm
