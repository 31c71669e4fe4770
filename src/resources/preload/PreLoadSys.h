#pragma once
#include "core/systems/TCoreSystem.h"
#include "resources/preload/PreLoadJob.h"
#include "resources/preload/PreloadProvider.h"

namespace brelm {

struct ReqMap;
class MapMonsterPreloadProvider;

/// Loads behind the loading screen what a battle will need, so that no frame of the fight waits for a file. Providers,
/// each of which knows one corner of the game, name it; jobs load it, one after the other.
class PreLoadSys : public TCoreSystem<PreLoadSys>, public IUpdateable {
 public:
  using PreLoadJob = brelm::PreLoadJob;

  /// Collects inside the call. The caller watches the job's progress.
  Ptr<PreLoadJob> PreLoadMap(const Ptr<ReqMap>& reqMap);
  /// For providers: somebody with this weapon will speak in bubbles.
  void CollectWeaponId(int weaponID);
  /// The loaders have forgotten all requests. The running job must not keep those of later maps waiting for good.
  void OnLoadsDropped();
  void OnReceiveMemoryWarning() {}

  void Init() override;
  void Update() override { CheckQueue(); }
  void Release() override;

 private:
  void PreLoadWhenGameStart();
  void FillContext();
  void CheckQueue();

  List<Ptr<PreLoadJob>> m_playerLoadQueue;
  PreloadResourceCollector m_collector;
  List<Ptr<PreloadProvider>> m_providerList;
  Ptr<MapMonsterPreloadProvider> m_monsterProvider;
  PreloadContext m_preloadCtx;
  List<int> m_collectWaponID;
  bool m_isInitShader = false;
};

}  // namespace brelm
