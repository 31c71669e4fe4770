#pragma once
#include <list>
#include <unordered_map>

#include "Ground.h"
#include "engine/scene/Clock.h"

namespace brelm {

/// Keeps objects that nobody uses, by key, for the next who asks. Of one key the one parked last comes back first; of
/// all keys the one parked first goes first, when there are too many or its time is up. What is handed out is not
/// tracked, and nobody may park an object twice.
///
/// All that touches the objects themselves is done by its owner's callbacks; one that is missing is passed over.
template <class TKey, class TObject, class TRequest>
class KeyObjectPool {
 public:
  using ObjectAction = Delegate<void(const TObject&)>;
  using KeyAction = Delegate<void(const TKey&)>;

  struct Settings {
    /// Below 1 nothing is parked.
    int m_MaxCachedObjects = 0;
    /// Seconds of real time.
    float m_ObjectMaxCacheTime = 30, m_PreWarmObjectMaxCacheTime = 30;
    Delegate<TObject(const TKey&, const TRequest&)> m_CreateObjectCallback;
    Delegate<void(const TObject&)> m_DestroyObjectCallback;
    Delegate<void(const TObject&, const TRequest&)> m_ReuseObjectCallback;
    Delegate<void(const TObject&)> m_RecycleObjectCallback;
    /// What it refuses is forgotten, not destroyed.
    Delegate<bool(const TObject&)> m_checkObjectValidCallBack;
    /// Makes and parks so many, and then says that it is done.
    Delegate<void(const TKey&, int num, bool bSyncLoad, const ObjectAction& each, const KeyAction& done)>
        m_preWarmObjectCallback;
  };

  void Initialize(Settings settings) { m_settings = std::move(settings); }

  /// A parked object, else a new one.
  TObject LoadObject(const TKey& key, const TRequest& request) {
    while (const Chain* chain = Find(key)) {
      TObject object = Take(chain->back());
      if (m_settings.m_checkObjectValidCallBack && !m_settings.m_checkObjectValidCallBack(object)) continue;
      if (m_settings.m_ReuseObjectCallback) m_settings.m_ReuseObjectCallback(object, request);
      return object;
    }
    return m_settings.m_CreateObjectCallback ? m_settings.m_CreateObjectCallback(key, request) : TObject();
  }

  /// This very object, if it is parked under the key.
  void ReUseObject(const TKey& key, const TObject& object, const TRequest& request) {
    const Chain* chain = Find(key);
    if (!chain) return;
    const auto found = std::ranges::find_if(*chain, [&](Place node) { return node->m_Object == object; });
    if (found == chain->end()) return;
    Take(*found);
    if (m_settings.m_ReuseObjectCallback) m_settings.m_ReuseObjectCallback(object, request);
  }

  /// Parks the object.
  void UnloadObject(const TKey& key, const TObject& object, bool isPreWarm) {
    if (m_settings.m_MaxCachedObjects < 1) return Destroy(object);
    while (std::ssize(m_UnusedObjectList) >= m_settings.m_MaxCachedObjects) DestroyOldest();
    if (m_settings.m_RecycleObjectCallback) m_settings.m_RecycleObjectCallback(object);

    const float stay = isPreWarm ? m_settings.m_PreWarmObjectMaxCacheTime : m_settings.m_ObjectMaxCacheTime;
    Chain& chain = m_ObjectDict[key];
    if (m_spareNodes.empty()) m_spareNodes.emplace_back();
    m_spareNodes.front() = {object, Clock::realTime() + stay, &chain};
    chain.push_back(m_spareNodes.begin());
    m_UnusedObjectList.splice(m_UnusedObjectList.end(), m_spareNodes, m_spareNodes.begin());
  }

  /// Sees to it that so many of the key are parked. `each` hears of those that are made for it.
  void PreWarmObject(const TKey& key, int num, bool bSyncLoad, const ObjectAction& each, const KeyAction& done) {
    const int missing = num - CaculateObjectCount(key);
    if (missing <= 0) {
      if (done) done(key);
    } else if (m_settings.m_preWarmObjectCallback) {
      m_settings.m_preWarmObjectCallback(key, missing, bSyncLoad, each, done);
    }
  }

  void UnLoadAllObject(const TKey& key) {
    while (const Chain* chain = Find(key)) Destroy(Take(chain->back()));
  }

  /// From the oldest on, up to the first whose time is not up.
  void DestroyObjectsByTime() {
    while (!m_UnusedObjectList.empty() && m_UnusedObjectList.front().m_RecycleTime <= Clock::realTime())
      DestroyOldest();
  }

  void Clear() {
    while (!m_UnusedObjectList.empty()) DestroyOldest();
    m_ObjectDict.clear();
  }

  void Release() {
    Clear();
    m_settings = {};
  }

  /// The number of keys that have parked objects.
  int GetObjectCount() const {
    return static_cast<int>(std::ranges::count_if(m_ObjectDict, [](const auto& one) { return !one.second.empty(); }));
  }

  int CaculateObjectCount(const TKey& key) const {
    const Chain* chain = Find(key);
    return chain ? static_cast<int>(chain->size()) : 0;
  }

 private:
  struct ObjectNode;
  using Place = typename std::list<ObjectNode>::iterator;
  /// The objects of one key, the oldest first. It stays when it is empty: steady use allocates nothing.
  using Chain = std::vector<Place>;
  struct ObjectNode {
    TObject m_Object;
    /// From when on it may go.
    double m_RecycleTime = 0;
    Chain* chain = nullptr;
  };

  /// None for an empty one too.
  const Chain* Find(const TKey& key) const {
    const auto found = m_ObjectDict.find(key);
    return found == m_ObjectDict.end() || found->second.empty() ? nullptr : &found->second;
  }

  TObject Take(Place node) {
    Chain& chain = *node->chain;
    chain.erase(chain.back() == node ? chain.end() - 1 : std::ranges::find(chain, node));
    m_spareNodes.splice(m_spareNodes.begin(), m_UnusedObjectList, node);
    return std::exchange(node->m_Object, TObject());
  }

  void Destroy(const TObject& object) {
    if (m_settings.m_DestroyObjectCallback) m_settings.m_DestroyObjectCallback(object);
  }
  void DestroyOldest() { Destroy(Take(m_UnusedObjectList.begin())); }

  Settings m_settings;
  std::unordered_map<TKey, Chain> m_ObjectDict;
  /// In the order of their parking.
  std::list<ObjectNode> m_UnusedObjectList;
  std::list<ObjectNode> m_spareNodes;
};

}  // namespace brelm
