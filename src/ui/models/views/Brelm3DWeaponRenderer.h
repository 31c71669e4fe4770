#pragma once
#include <array>

#include "Ground.h"
#include "ui/models/Brelm3DUIRenderer.h"

namespace engine {
class Animator;
}

namespace brelm {

/// One weapon or a pair, as a window asks for them.
struct WeaponShow {
  /// The row of show models that says how far they can be zoomed.
  int weaponID = 0, viewID = 0;
  /// Empty for none.
  std::array<std::string, 2> modelNames, fxNames;
  bool isDragable = false, isScalable = false;
  /// Where two fingers zoom.
  Ptr<Transform> dragBoxRoot;
  Ptr<Transform> bgTrans;
};

/// Shows weapons with their effects, in the holders "modelItem1" and "modelItem2"; a stage that lacks them gets them.
class Brelm3DWeaponRenderer : public Brelm3DUIRenderer {
 public:
  /// The callback gets the first weapon, or none.
  void Create(const Ptr<Transform>& textureTrans, const WeaponShow& show, const PartCallback& successCallback);
  void SetupStageBg(const Ptr<ScriptTable>& extraParams) { m_background.Take(extraParams); }

 private:
  Routine CreateAsync(Ptr<Transform> textureTrans, WeaponShow show, PartCallback successCallback);
  void CreateWeaponAsync(const WeaponShow& show);
  void CreateWeaponFXAsync(const WeaponShow& show);
  void InitWeapon(const Ptr<SceneObject>& weapon, const char* itemName, const Ptr<Transform>& textureTrans);
  static void InitWeaponFX(const Ptr<SceneObject>& effect, const Ptr<Transform>& weapon);
  static void SetInteractable(const Ptr<Transform>& textureTrans, const WeaponShow& show);
  static void WeaponInstanceHandler(const Ptr<SceneObject>& weapon);
  static void PlayWeaponAnimatorDefaultAnim(Animator& animator);
};

}  // namespace brelm
