#pragma once
#include <string>

#include "Ground.h"

namespace brelm {

class InstanceObject;

/// The kinds of object templates; each has its folder.
enum class RessType : int32_t {
  RT_UIItem = 1,
  RT_EffectPrefab = 2,
  RT_MonsterPrefab = 3,
  RT_SkillItem = 4,
  RT_MapElement = 5,
  RT_Weanpon = 6,
  RT_WeaponAnimController = 8,
  RT_MonsterAnimController = 9,
  RT_Uifx = 10,
  RT_Mount = 11,
  RT_Weaponfx = 12,
  RT_UIView = 20,
  RT_MapEditItem = 21,
  RT_UiScene = 30,
  RT_BuildingElement = 31,
  RT_Timeline = 32,
  RT_MonsterUIPrefab = 33,
  RT_MountUIPrefab = 34,
  RT_VerUpdateUIPrefab = 35,
};

/// How long a template stays loaded. The numbers are no ranks: Never < Use < ChangeScene < Always.
enum class RessStorgeType : int32_t {
  /// Goes half a minute after its last instance. A change of scenes destroys its instances, used or not.
  RST_Never = 0,
  /// Stays until the scene changes, and then goes with all its instances.
  RST_ChangeScene = 1,
  /// Goes half a minute after its last instance. Instances in use outlive a change of scenes.
  RST_Use = 2,
  RST_Always = 3,
};

/// How long what is preloaded should stay: as `RST_Never`, `RST_ChangeScene` and `RST_Always`.
enum class CacheType : int32_t { Temp = 0, Normal = 1, Permanent = 2 };

/// Loads of the scene, of windows, and those that nobody may cancel each wait in a queue of their own. High ones go to
/// its front.
enum class JobPriority : int32_t { Normal = 0, High = 1, UI_Normal = 2, UI_High = 3, NoCancel = 4 };

/// What a template was merged into from several parts while the game runs.
enum class EnumMergeType : int32_t { EMT_NONE = 0, EMT_Monster = 1, EMT_Mount = 2 };

enum class EnumResoucesLoadError : int32_t {
  E_Success = 0,
  E_CommonError = 1,
  /// The database does not know the path.
  E_PathError = 2,
  /// The bundle did not come.
  E_ResourcesPathError = 3,
  /// The bundle does not give the asset.
  E_ResourcesMiss = 4,
};

// Every answer may come before the request returns. `param` is whatever the requester handed in.

using ResourceLoadedSuccessCallbackWithParam =
    Delegate<void(const Ptr<Object>& resource, const std::string& resourcePath, const Ptr<Object>& param)>;
using ResourceLoadedFailCallbackWithParam =
    Delegate<void(EnumResoucesLoadError error, const std::string& resourcePath, const Ptr<Object>& param)>;

using InitializeInstanceCallback = Delegate<void(const Ptr<InstanceObject>& instance, const Ptr<Object>& param)>;
using InitializeInstanceFailCallback = Delegate<void(const std::string& resourcePath, const Ptr<Object>& param)>;

/// Hears of each instance that is made ahead of its use.
using InstanceAction = Delegate<void(const Ptr<InstanceObject>& instance)>;
/// Hears that the work on a path is over, however it went.
using PathAction = Delegate<void(const std::string& resourcePath)>;

}  // namespace brelm
