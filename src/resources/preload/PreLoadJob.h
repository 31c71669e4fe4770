#pragma once
#include <memory>

#include "engine/scene/Routine.h"
#include "resources/preload/PreloadResourceCollector.h"

namespace brelm {

/// Loads a list of templates and sounds, then fills the pools, then loads the player's mount. Its first frame, each
/// item and each pool count as one step; a load that fails counts too, so the job always ends.
class PreLoadJob : public Object {
 public:
  PreLoadJob(List<PreLoadItem> items, List<PreWarmItem> preWarmItems, bool loadSync);

  void StartLoad();
  /// What it has asked for will never be answered: it ends without waiting.
  void CutOff() { m_isCutOff = true; }
  bool IsStarted() const { return m_state != State::Queued; }
  bool IsFinish() const { return m_state == State::Finished; }
  /// From 0 to 1.
  float Progress() const { return static_cast<float>(m_loadCompleteCount) / static_cast<float>(GetTotalNum()); }
  int LoadCompleteCount() const { return m_loadCompleteCount; }
  int MaxCount() const { return GetTotalNum(); }
  /// The next item to be started.
  int Index() const { return m_loadIndex; }
  int GetPreLoadTotalNum() const { return m_res.count() + 1; }
  int GetTotalNum() const { return GetPreLoadTotalNum() + preWarmList.count(); }

  Delegate<void()> finishAction;

 private:
  enum class State { Queued = -1, Loading = 0, Finished = 1 };
  /// Started in one frame: behind a loading screen all, in the background a few.
  static constexpr int m_syncBatchNumPerFrame = 9999, m_asyncBatchNumPerFrame = 5;

  Routine _DoLoadCoroutine(Ptr<PreLoadJob> self);
  void LoadAction(const PreLoadItem& item, const PathAction& done) const;
  void LoadFightMount();

  List<PreLoadItem> m_res;
  List<PreWarmItem> preWarmList;
  bool m_loadSync;
  State m_state = State::Queued;
  int m_loadIndex = 0, m_loadCompleteCount = 0;
  bool m_isCutOff = false;
  /// Lives as long as the callback that waits for the mount.
  std::weak_ptr<bool> m_mountRequest;
};

}  // namespace brelm
