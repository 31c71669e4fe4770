#pragma once
#include <string>

#include "core/pools/M2Utils/ScenePrefabObjectPool.h"

namespace brelm::M2Utils::Pool {

/// Pools of clones by key. They stay when another scene is loaded.
class PrefabPoolHelper {
 public:
  /// None when no pool has the key or its template is missing.
  static Ptr<SceneObject> GetPrefabObject(const std::string& key);
  /// Takes the place of an earlier pool of the key, whose component is destroyed.
  static void RegisterPrefabPool(const std::string& key, const Ptr<ScenePrefabObjectPool>& p);
  /// The same with a new pool of the built-in template of that path.
  static void RegisterPrefabPool(const std::string& key, const std::string& prefabPath);
};

}  // namespace brelm::M2Utils::Pool
