/*
 * Keeps two separate maps, one for templates and sounds, one for pools, so a path may stand in
 * both. The calls by kind and name build the path and end in the two Collect2 methods, where
 * repeats are merged.
 */
#include "resources/preload/PreloadResourceCollector.h"

#include "resources/ResourceMgr.h"
#include "view/quality/QualitySys.h"

namespace brelm {

void PreloadResourceCollector::Collect2PreLoad(const std::string& resPath, CacheType cacheType, int audioNum,
                                               const Delegate<void(const Ptr<Object>&)>& action) {
  PreLoadItem* item = m_preLoadItemDic.get(resPath);
  if (!item) {
    m_preLoadItemDic[resPath] = {resPath, cacheType, audioNum, action};
    return;
  }
  // The higher value wins, so the order of CacheType's values decides how long a template stays.
  // Numbers are not summed: 1 and then 5 gives 5.
  item->cacheType = std::max(item->cacheType, cacheType);
  item->audioNum = std::max(item->audioNum, audioNum);
  // A later request without a callback leaves the earlier one in place.
  if (action) item->callBack = action;
}

void PreloadResourceCollector::Collect2PreWarm(const std::string& resPath, int num, const InstanceAction& callBack) {
  // A new entry starts with num 0, so the first request sets the number.
  PreWarmItem& item = m_preWarmItemDic[resPath];
  item.resPath = resPath;
  item.num = std::max(item.num, num);
  if (callBack) item.callBack = callBack;
}

void PreloadResourceCollector::PreLoad(RessType type, const std::string& name) {
  if (!name.empty()) Collect2PreLoad(ResourceMgr::GetRessTypePath(type, name));
}

void PreloadResourceCollector::PreWarm(RessType type, const std::string& name, int num,
                                       const InstanceAction& callBack) {
  if (!name.empty()) Collect2PreWarm(ResourceMgr::GetRessTypePath(type, name), num, callBack);
}

void PreloadResourceCollector::PreLoadSound(const std::string& sound, int audioNum) {
  // The sound's name serves as its path unchanged. A number above 0 is what later makes the job
  // treat the item as audio.
  if (!sound.empty()) Collect2PreLoad(sound, CacheType::Normal, audioNum);
}

void PreloadResourceCollector::PreLoadOrWarm(const std::string& resPath, int num, const InstanceAction& callBack) {
  // With the template alone there is no instance to prepare, so callBack is not passed on.
  if (num < 1)
    Collect2PreLoad(resPath);
  else
    Collect2PreWarm(resPath, num, callBack);
}

List<PreLoadItem> PreloadResourceCollector::GetPreloadItemList() const {
  List<PreLoadItem> items;
  for (const auto& [path, item] : m_preLoadItemDic) items.add(item);
  return items;
}

List<PreWarmItem> PreloadResourceCollector::GetPreWarmItemList() const {
  List<PreWarmItem> items;
  for (const auto& [path, item] : m_preWarmItemDic) items.add(item);
  return items;
}

void PreloadResourceCollector::Clear() {
  m_preLoadItemDic.clear();
  m_preWarmItemDic.clear();
}

// A snapshot: it changes only when this is called, and Clear does not touch it.
void PreloadResourceCollector::UpdateLowQualityFilterState() { lowQualityFilter = QualitySys::isLowQuality(); }

}  // namespace brelm
