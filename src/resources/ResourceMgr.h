#pragma once
#include "resources/InstanceObject.h"

namespace brelm {

/// The kinds of resources, which tell the folder.
enum class RessType : int32_t { RT_EffectPrefab = 2, RT_SkillItem = 4 };
/// How long a template stays loaded.
enum class RessStorgeType : int32_t { RST_Never = 0, RST_ChangeScene = 1, RST_Use = 2, RST_Always = 3 };

/// Makes objects from the game's resources.
class ResourceMgr {
 public:
  using InstanceCallback = Delegate<void(const Ptr<InstanceObject>& instance, const Ptr<Object>& param)>;
  using FailCallback = Delegate<void(const std::string& error, const Ptr<Object>& param)>;

  static std::string GetRessTypePath(RessType ressType, const std::string& name);
  static std::string GetRessTypePathWithoutSuffix(RessType ressType, const std::string& name);
  /// The callback comes later, with the instance below the parent. Returns the number of the request.
  static uint32_t CreateInstanceAsync(const std::string& fullName, const InstanceCallback& initCallback,
                                      const Ptr<Object>& param = nullptr, const FailCallback& failCallBack = nullptr,
                                      RessStorgeType storeType = RessStorgeType::RST_Never,
                                      const Ptr<Transform>& parentTrans = nullptr);
  /// Gives the instance that the object belongs to back to the pool.
  static void DestroyInstance(const Ptr<SceneObject>& gameObject);
  /// Empties all caches of resources.
  static void Clear();
};

}  // namespace brelm
