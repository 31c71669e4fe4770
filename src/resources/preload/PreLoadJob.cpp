/*
 * Spreads one job over frames in a coroutine. The loaders' callbacks raise m_loadCompleteCount,
 * and the coroutine compares it with the totals before it goes on, so pools are filled only once
 * the templates have been answered for. Being cut off ends the waiting, but the job still passes
 * through Finished and finishAction.
 */
#include "resources/preload/PreLoadJob.h"

#include "actors/equipment/MountSystem.h"
#include "core/start/GameRoot.h"
#include "core/states/GameStateMgr.h"
#include "core/time/LockStep.h"
#include "lua/CacheLuaVariable.h"
#include "resources/instances/PrefabLoaderManager.h"
#include "resources/merging/CMergeRessSys.h"
#include "view/audio/AudioSys.h"

namespace brelm {
namespace {

// Whatever is neither Temp nor Permanent, such as the default Normal, gets RST_ChangeScene.
RessStorgeType residencyOf(CacheType cacheType) {
  if (cacheType == CacheType::Temp) return RessStorgeType::RST_Never;
  return cacheType == CacheType::Permanent ? RessStorgeType::RST_Always : RessStorgeType::RST_ChangeScene;
}

/// The merge system reads its list of textures when it is made, which the first soldier of a fight should not wait for.
void prepareMerging() {
  const Ptr<GameStateMgr>& states = GameStateMgr::InstanceIfExists();
  if ((states && states->GetCurStateType() != EGameStateType::StateNone) ||
      CacheLuaVariable::GetMapTypeState(MapKind::MAINCITY))
    CMergeRessSys::Instance();
}

}  // namespace

PreLoadJob::PreLoadJob(List<PreLoadItem> items, List<PreWarmItem> preWarmItems, bool loadSync)
    : m_res(std::move(items)), preWarmList(std::move(preWarmItems)), m_loadSync(loadSync) {}

void PreLoadJob::StartLoad() {
  // Set before the routine begins, so that the queue's next check does not start the job again.
  m_state = State::Loading;
  GameRoot::Instance()->startRoutine(_DoLoadCoroutine(this));
}

// The routine holds the job through self, which keeps it alive between frames even when the queue
// has let go of it.
Routine PreLoadJob::_DoLoadCoroutine(Ptr<PreLoadJob> self) {
  const int batch = m_loadSync ? m_syncBatchNumPerFrame : m_asyncBatchNumPerFrame;
  const PathAction stepDone = [self](const std::string&) { ++self->m_loadCompleteCount; };
  guard(&prepareMerging);
  co_yield nextFrame;
  // This is the extra step in GetPreLoadTotalNum: with 3 items the first wait ends at 4.
  ++m_loadCompleteCount;

  for (int started = 0; m_loadIndex < m_res.count();) {
    const PreLoadItem& item = m_res[m_loadIndex++];
    const bool isStarted = !item.resPath.empty() && guard([&] { LoadAction(item, stepDone); });
    // An item without a path, or one whose start failed, gets no answer later, so it is counted
    // here; otherwise the wait below would not end.
    if (!isStarted) ++m_loadCompleteCount;
    // Only items really started fill a batch: in the background the routine pauses after the 5th,
    // the 10th and so on.
    if (isStarted && ++started % batch == 0) co_yield nextFrame;
  }
  while (m_loadCompleteCount < GetPreLoadTotalNum() && !m_isCutOff) co_yield nextFrame;

  for (int index = 0; index < preWarmList.count();) {
    const PreWarmItem& item = preWarmList[index++];
    const auto fill = [&] {
      PrefabLoaderManager::Instance()->PreWarmInstance(item.resPath, item.num, m_loadSync, item.callBack, stepDone);
    };
    if (!guard(fill)) ++m_loadCompleteCount;
    if (index % batch == 0) co_yield nextFrame;
  }
  while (m_loadCompleteCount < GetTotalNum() && !m_isCutOff) co_yield nextFrame;

  // The mount is not part of the total, so progress may stand at 1 while this is awaited. If no
  // request was made, the weak pointer is expired and the wait ends at once.
  if (!m_isCutOff) guard([&] { LoadFightMount(); });
  while (!m_mountRequest.expired() && !m_isCutOff) co_yield nextFrame;

  m_state = State::Finished;
  if (finishAction) finishAction();
}

void PreLoadJob::LoadAction(const PreLoadItem& item, const PathAction& done) const {
  if (item.audioNum > 0) return AudioSys::Instance()->PreLoadAudio(item.resPath, item.audioNum, done, m_loadSync);

  const auto loaded = [item, done](const Ptr<Object>& prefab) {
    // Guarded so that a callback that throws still lets the step be counted.
    if (item.callBack) guard([&] { item.callBack(prefab); });
    done(item.resPath);
  };
  PrefabLoaderManager& templates = *PrefabLoaderManager::Instance();
  if (m_loadSync) return loaded(templates.PreLoadPrefab(item.resPath, residencyOf(item.cacheType)));
  // The later callback counts the step without a template, so item.callBack is not run there.
  templates.PreLoadPrefabAsync(
      item.resPath, [loaded](const Ptr<Object>& prefab, const auto&...) { loaded(prefab); }, nullptr,
      [path = item.resPath, done](const auto&...) { done(path); }, residencyOf(item.cacheType));
}

void PreLoadJob::LoadFightMount() {
  if (LockStep::IsOn() || MountSystem::Instance()->FightMoountID() <= 0) return;
  if (CacheLuaVariable::GetMapTypeState(MapKind::MAINCITY)) return;
  // Of a mount that cannot be loaded nobody is told: its callback is just dropped.
  const auto request = std::make_shared<bool>();
  // When this method returns, the callback's copy is the only owner left. The pointer therefore
  // expires once the callback is destroyed, whether it ran or not.
  m_mountRequest = request;
  MountSystem::Instance()->GetFightMountModel(
      [request](const Ptr<SceneObject>& mount) { PrefabLoaderManager::Instance()->RecycleInstance(mount); }, nullptr);
}

}  // namespace brelm
