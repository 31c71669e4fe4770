/*
 * Turns a map request into a queued job. The providers write into one shared collector, its lists
 * are copied into the job, and it is cleared for the next round. Update then runs the jobs
 * strictly in turn, so a map's job waits for the one from the game's start if that is still
 * loading. Init must come first, as it makes the providers.
 */
#include "resources/preload/PreLoadSys.h"

#include "combat/damage/HitFxMgr.h"
#include "combat/damage/formula/DamageCalculate.h"
#include "combat/damage/reactions/HitEffectFactory.h"
#include "core/events/EventSys.h"
#include "core/settings/Constants.h"
#include "core/tools/BrelmTools/Diagnostics.h"
#include "lua/CacheLuaVariable.h"
#include "lua/calls/MapCalls.h"
#include "resources/preload/BehaviorTaskPreloadProvider.h"
#include "resources/preload/CommonResourcePreloadProvider.h"
#include "resources/preload/MapMonsterPreloadProvider.h"
#include "resources/preload/PlayerPreloadProvider.h"
#include "resources/preload/ShaderPreloadProvider.h"
#include "schema/enums/EEventType.h"
#include "schema/tables/buffs.h"
#include "schema/tables/scene_triggers.h"
#include "tables/TableLoader.h"
#include "tools/ResoureceRecord.h"
#include "view/audio/AudioSys.h"

namespace brelm {

namespace {
constexpr char kPreLoadStopwatch[] = "-----------------loading pre load item-------------------";
}  // namespace

void PreLoadSys::Init() {
  // Kept under its own type as well, because PreLoadMap has to hand it the request before it
  // collects.
  m_monsterProvider = make<MapMonsterPreloadProvider>();
  m_providerList = {m_monsterProvider, make<CommonResourcePreloadProvider>(), make<PlayerPreloadProvider>(),
                    make<BehaviorTaskPreloadProvider>()};
  PreLoadWhenGameStart();
}

void PreLoadSys::Release() {
  m_playerLoadQueue.clear();
  m_collector.Clear();
  m_providerList.clear();
  m_monsterProvider = nullptr;
  m_preloadCtx = {};
}

void PreLoadSys::PreLoadWhenGameStart() {
  // No map has been entered yet, so the scripts are not asked about one.
  m_collector.UpdateLowQualityFilterState();
  m_preloadCtx.memory = Constants::SYSTEM_MEMORY();
  if (!CacheLuaVariable::Shared().m_isInCity)
    for (const auto& provider : m_providerList)
      if (provider->CheckNeedLoadWhenGameStart()) provider->Collect(m_collector, m_preloadCtx, true);
  // This job gets no pools: instances that a provider asked for here are dropped by the Clear
  // below. It loads in the background, a few items a frame.
  m_playerLoadQueue.add(make<PreLoadJob>(m_collector.GetPreloadItemList(), List<PreWarmItem>(), false));
  m_collector.Clear();
}

Ptr<PreLoadJob> PreLoadSys::PreLoadMap(const Ptr<ReqMap>& reqMap) {
  // Comes before any provider runs, so that they find the current quality in the collector.
  m_collector.UpdateLowQualityFilterState();
  // Stays off until the job's finishAction turns it on again.
  ResoureceRecord::SetRecordMap(false);
  HitEffectFactory::Instance()->InitHitEffectPool();
  AudioSys::Instance()->PreWarmAudioPlayItem();
  DamageCalculate::PreWarm();
  HitFxMgr::Instance()->PreLoad();
  BrelmTools::ProfileTime(kPreLoadStopwatch);

  FillContext();
  if (m_monsterProvider) m_monsterProvider->SetReqMap(reqMap);
  // exchange returns the old value, so shaders are collected for the first map only.
  if (!std::exchange(m_isInitShader, true)) make<ShaderPreloadProvider>()->Collect(m_collector, m_preloadCtx, false);
  // Providers fill this through CollectWeaponId while they collect, so it is emptied before them
  // and sent out after the last.
  m_collectWaponID.clear();
  // What one provider cannot name is loaded when it is needed: no reason to keep the player off the map.
  for (const auto& provider : walk(m_providerList))
    if (provider->IsEnable(m_preloadCtx)) guard([&] { provider->Collect(m_collector, m_preloadCtx, false); });
  EventSys::AddEventNow(EEventType::ColleceMapWeaponIDEnd, box(m_collectWaponID));

  const auto job = make<PreLoadJob>(m_collector.GetPreloadItemList(), m_collector.GetPreWarmItemList(), true);
  // Set before the job is queued; it also runs for a job that was cut off, so the stopwatch is
  // stopped in that case too.
  job->finishAction = [] {
    BrelmTools::ProfileTimeEnd(kPreLoadStopwatch);
    ResoureceRecord::SetRecordMap(true);
  };
  m_playerLoadQueue.add(job);
  // The job owns copies of both lists, so nothing it still has to load is lost.
  m_collector.Clear();
  TableLoader::Instance()->UnloadTable<ResBuffFxList>();
  TableLoader::Instance()->UnloadTable<ResFightGuideList>();
  return job;
}

void PreLoadSys::CollectWeaponId(int weaponID) {
  if (!m_collectWaponID.contains(weaponID)) m_collectWaponID.add(weaponID);
}

// The memory field is left as PreLoadWhenGameStart set it.
void PreLoadSys::FillContext() {
  m_preloadCtx.mapType = CacheLuaVariable::Shared().m_currentMapType;
  m_preloadCtx.mapId = CacheLuaVariable::Shared().m_currentMapId;
  m_preloadCtx.mapLevelId = CSCallLua::GetMapValueByFuncName("GetCurrentLevelId");
}

void PreLoadSys::OnLoadsDropped() {
  // A job still queued has asked for nothing yet, so it is left to run in full.
  for (const auto& job : m_playerLoadQueue)
    if (job->IsStarted()) job->CutOff();
}

// Finished jobs leave first, so the next one starts in the same update. Only the front is ever
// started, which keeps two jobs from running at once.
void PreLoadSys::CheckQueue() {
  while (!m_playerLoadQueue.empty() && m_playerLoadQueue[0]->IsFinish()) m_playerLoadQueue.removeAt(0);
  if (!m_playerLoadQueue.empty() && !m_playerLoadQueue[0]->IsStarted()) m_playerLoadQueue[0]->StartLoad();
}

}  // namespace brelm
