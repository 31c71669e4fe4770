#pragma once
#include "resources/ResourceTypes.h"

namespace brelm {

/// A template or, with a number of players, a sound that is to be loaded.
struct PreLoadItem {
  std::string resPath;
  CacheType cacheType = CacheType::Normal;
  int audioNum = 0;
  /// Gets the template.
  Delegate<void(const Ptr<Object>&)> callBack;
};

/// Instances that are to wait in the pool.
struct PreWarmItem {
  std::string resPath;
  int num = 0;
  InstanceAction callBack;
};

/// Gathers what a map will need. Each path stands once, in the order in which it was first named, with the most that
/// anybody has asked for and the last callback that was given.
class PreloadResourceCollector {
 public:
  void Collect2PreLoad(const std::string& resPath, CacheType cacheType = CacheType::Normal, int audioNum = 0,
                       const Delegate<void(const Ptr<Object>&)>& action = nullptr);
  void Collect2PreWarm(const std::string& resPath, int num, const InstanceAction& callBack = nullptr);

  // The same by kind and name, and for sounds. An empty name is passed over.
  void PreLoad(RessType type, const std::string& name);
  void PreWarm(RessType type, const std::string& name, int num = 1, const InstanceAction& callBack = nullptr);
  void PreLoadSound(const std::string& sound, int audioNum = 1);
  void PreLoadAll(RessType type, std::initializer_list<const char*> names) {
    for (const char* name : names) PreLoad(type, name);
  }
  void PreWarmAll(RessType type, std::initializer_list<const char*> names) {
    for (const char* name : names) PreWarm(type, name);
  }
  /// Without instances, the template alone.
  void PreLoadOrWarm(const std::string& resPath, int num, const InstanceAction& callBack = nullptr);

  List<PreLoadItem> GetPreloadItemList() const;
  List<PreWarmItem> GetPreWarmItemList() const;
  void Clear();

  /// The game runs at low quality.
  bool lowQualityFilter = false;
  void UpdateLowQualityFilterState();

 private:
  OrderedMap<std::string, PreLoadItem> m_preLoadItemDic;
  OrderedMap<std::string, PreWarmItem> m_preWarmItemDic;
};

}  // namespace brelm
