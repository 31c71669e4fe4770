#pragma once
#include <array>
#include <list>

#include "core/systems/TSingleton.h"
#include "engine/scene/Component.h"
#include "engine/scene/Request.h"
#include "engine/scene/Routine.h"
#include "resources/ResourceTypes.h"

namespace brelm {

class AsyncLoadTask;

/// Has no behaviour; routines run on it.
class EmptyComponent : public Component {};

/// Lets loads wait for their turn, so that they do not pile up in one frame. At a time it runs one job for scenes, two
/// for the scene's assets, two for those of windows, and one that cannot be cancelled; it starts new ones once a frame.
///
/// An error in a job's callback is logged, and the job still ends and makes room for the next.
class CoroutineJobQueue : public TSingleton<CoroutineJobQueue> {
 public:
  /// Hears at the end of each frame how far the job has come, and at last 1.
  using ProgressCallback = Delegate<void(float progress)>;
  /// The job runs on after its load until this agrees.
  using CheckLoadDone = Delegate<bool()>;
  /// Begins to open or close a scene. None ends the job at once.
  using LoadRessAsyncHandle = Delegate<Ptr<Request>()>;
  using JobCallback = Delegate<void(const Ptr<Request>& operation)>;

  CoroutineJobQueue();

  void StartJobCoroutine();
  void StopJobCoroutine() { m_processing.stop(); }
  /// For others whose routines have to outlive the scene.
  Routine StartCoroutine(const Routine& routine) { return m_CoroutineObj->startRoutine(routine); }

  /// A job of no known priority is dropped.
  void PushAssetBundleJob(const std::string& resourcePath, const Ptr<AsyncLoadTask>& task, JobPriority priority,
                          const ProgressCallback& progress = nullptr, const CheckLoadDone& checkLoadDone = nullptr);
  void PushSceneJob(const JobCallback& callback, const LoadRessAsyncHandle& begin,
                    const ProgressCallback& progress = nullptr, const CheckLoadDone& checkLoadDone = nullptr);

  /// Takes out the first job for that path that has not begun and may be cancelled. Tells whether there was one.
  bool CancelJob(const std::string& resourcePath);
  /// Jobs that have begun run on.
  void ClearNotNoCancelJobs();
  void ClearAllJobs();
  /// Nothing waits, and no asset is being loaded. A scene may be.
  bool IsAllJobHandleComplete() const;

  /// Ends the running jobs too.
  void Dispose() override;

 private:
  /// Either for an asset or for a scene.
  struct Job {
    std::string m_resourcePath;
    Ptr<AsyncLoadTask> m_task;
    LoadRessAsyncHandle m_loadAsyncFunc;
    JobCallback m_callback;
    ProgressCallback m_loadingProgress;
    CheckLoadDone m_checkLoadDone;

    /// Tells how far the load is, and whether the job is over.
    bool Poll(bool isDone, float progress) const;
  };
  struct Lane {
    int limit;
    int running = 0;
    std::list<Job> waiting;
  };
  /// In the order in which they are served.
  enum LaneName { Scenes, Assets, Others, NoCancel };

  Routine _JobProcessingCoroutine();
  void StartJobs();
  static Routine RunAssetJob(Job job, Lane* lane);
  static Routine RunSceneJob(Job job, Lane* lane);
  void Clear(LaneName lane);

  static constexpr int MAX_RUNNING_SCENE_JOB_NUM = 1, MAX_RUNNING_JOB_NUM = 2;
  static constexpr int MAX_RUNNING_Others_JOB_NUM = 2, MAX_RUNNING_NO_CANCEL_JOB_NUM = 1;

  std::array<Lane, 4> m_lanes{{{MAX_RUNNING_SCENE_JOB_NUM},
                               {MAX_RUNNING_JOB_NUM},
                               {MAX_RUNNING_Others_JOB_NUM},
                               {MAX_RUNNING_NO_CANCEL_JOB_NUM}}};
  Ptr<EmptyComponent> m_CoroutineObj;
  Routine m_processing;
};

}  // namespace brelm
