#pragma once
#include "resources/models/ModelCtrlLoader.h"

namespace brelm {

class WeaponAttach;
struct WeaponCreateParam;

/// Adds a step after the controller: the model is armed before the actor sees it. The normal and the low model each
/// have an attachment of their own.
class ModelWeaponLoader : public ModelCtrlLoader {
 public:
  explicit ModelWeaponLoader(SceneActor* actor);

  /// Of the model that is shown.
  const Ptr<WeaponAttach>& weaponAttach() const { return m_weaponAttach; }
  /// Of the other one; none before the first was loaded.
  const Ptr<WeaponAttach>& LodWeaponAttach() const { return m_lodWeaponAttach; }
  /// The default weapon for an actor without one.
  virtual int GetWeaponID() const;

  void NotifyUnInst() override;
  void ClearLod() override;
  void ExchangeLodModel() override;

 protected:
  void InitalizeModelCtrlCompleteHandle(const Ptr<InstanceObject>& instance, const Param& param, bool isSync) override;
  void ChangeModelCtrlCompleteHandle(const Ptr<InstanceObject>& instance, const Param& param,
                                     const Ptr<InstanceObject>& lowInstance) override;
  void LodModelCtrlCreateCompleteHandle(const Ptr<InstanceObject>& instance, const LodLoaderParam& param,
                                        bool isSync) override;

  virtual WeaponCreateParam GetWeaponCreateParam(int loaderUniqueID) const;
  /// Prefetches what a weapon brings: the body's controller and, unless it is part of the model, its own templates.
  void PrefetchWeapon(int weaponId, bool isPlayerModel, bool isPartOfModel, bool hasQualityVariants);

 private:
  void Attach(WeaponAttach& attach, const Ptr<InstanceObject>& instance, int loaderUniqueID, bool hideEffect,
              bool isSync, const Delegate<void()>& done);
  WeaponAttach& FreshLodAttach();

  Ptr<WeaponAttach> m_weaponAttach, m_lodWeaponAttach;
  /// The other model, while it is being armed.
  Ptr<InstanceObject> m_lodModelInstance;
  /// Attachments that a change of the model still waits for.
  int m_changeModelAttachWeaponNum = 0;
};

}  // namespace brelm
