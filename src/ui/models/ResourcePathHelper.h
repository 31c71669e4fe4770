#pragma once
#include <string>

#include "Ground.h"
#include "engine/base/Object.h"

namespace brelm {

/// The paths of what model views load. An empty name gives an empty path.
class ResourcePathHelper {
 public:
  static std::string GetStagePath(const std::string& name);
  static std::string GetMirrorPlanePath();
  static std::string GetProjectorShadowPath();
  /// Type 1 is the light for a hero without a weapon.
  static std::string GetLightPath(const std::string& name, int type);
  static std::string GetCharacterPath(const std::string& name);
  static std::string GetFlagPath(const std::string& name);
  static std::string GetCharcterAnimatorPathByWeaponID(int weaponID);
  static std::string GetWeaponResourcePath(const std::string& name);
  static std::string GetWeaponFXResourcePath(const std::string& name);
};

class BrelmUIModelHelper : public Object {
 public:
  std::string GetProjectorShadowPath() const { return ResourcePathHelper::GetProjectorShadowPath(); }
  std::string GetMirrorPlanePath() const { return ResourcePathHelper::GetMirrorPlanePath(); }
};

class ConfigHelper {
 public:
  /// Of a hero or monster. Throws KeyMissing when either of its rows is missing.
  static std::string GetCharacterModelName(int id);
};

}  // namespace brelm
