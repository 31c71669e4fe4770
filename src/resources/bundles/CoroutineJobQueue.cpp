#include "resources/bundles/CoroutineJobQueue.h"

#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"
#include "resources/bundles/AsyncLoadTask.h"

namespace brelm {

CoroutineJobQueue::CoroutineJobQueue() {
  const Ptr<SceneObject> host = SceneObject::create("_GameJobQueue");
  SceneSet::keep(host);
  m_CoroutineObj = host->addComponent<EmptyComponent>();
}

void CoroutineJobQueue::StartJobCoroutine() {
  if (m_processing.isDone()) m_processing = StartCoroutine(_JobProcessingCoroutine());
}

// ---- Jobs come and go

void CoroutineJobQueue::PushAssetBundleJob(const std::string& resourcePath, const Ptr<AsyncLoadTask>& task,
                                           JobPriority priority, const ProgressCallback& progress,
                                           const CheckLoadDone& checkLoadDone) {
  Job job{
      .m_resourcePath = resourcePath, .m_task = task, .m_loadingProgress = progress, .m_checkLoadDone = checkLoadDone};
  switch (priority) {
    case JobPriority::Normal:
      return m_lanes[Assets].waiting.push_back(std::move(job));
    case JobPriority::High:
      return m_lanes[Assets].waiting.push_front(std::move(job));
    case JobPriority::UI_Normal:
      return m_lanes[Others].waiting.push_back(std::move(job));
    case JobPriority::UI_High:
      return m_lanes[Others].waiting.push_front(std::move(job));
    case JobPriority::NoCancel:
      return m_lanes[NoCancel].waiting.push_back(std::move(job));
  }
}

void CoroutineJobQueue::PushSceneJob(const JobCallback& callback, const LoadRessAsyncHandle& begin,
                                     const ProgressCallback& progress, const CheckLoadDone& checkLoadDone) {
  m_lanes[Scenes].waiting.push_back({.m_loadAsyncFunc = begin,
                                     .m_callback = callback,
                                     .m_loadingProgress = progress,
                                     .m_checkLoadDone = checkLoadDone});
}

bool CoroutineJobQueue::CancelJob(const std::string& resourcePath) {
  for (const LaneName lane : {Assets, Others}) {
    std::list<Job>& waiting = m_lanes[lane].waiting;
    const auto found = std::ranges::find(waiting, resourcePath, &Job::m_resourcePath);
    if (found == waiting.end()) continue;
    found->m_task->Release();
    waiting.erase(found);
    return true;
  }
  return false;
}

void CoroutineJobQueue::Clear(LaneName lane) {
  // A task that stayed among the loading ones would be joined by the next request, and never answer.
  for (const Job& job : std::exchange(m_lanes[lane].waiting, {})) {
    if (job.m_task) job.m_task->Release();
  }
}

void CoroutineJobQueue::ClearNotNoCancelJobs() {
  for (const LaneName lane : {Scenes, Assets, Others}) Clear(lane);
}

void CoroutineJobQueue::ClearAllJobs() {
  ClearNotNoCancelJobs();
  Clear(NoCancel);
}

bool CoroutineJobQueue::IsAllJobHandleComplete() const {
  return std::ranges::all_of(m_lanes, [&](const Lane& lane) {
    return lane.waiting.empty() && (lane.running == 0 || &lane == &m_lanes[Scenes]);
  });
}

void CoroutineJobQueue::Dispose() {
  ClearAllJobs();
  if (m_CoroutineObj) {
    StopJobCoroutine();
    destroyNow(m_CoroutineObj->object());
  }
  m_CoroutineObj = nullptr;
  TSingleton::Dispose();
}

// ---- Running them

Routine CoroutineJobQueue::_JobProcessingCoroutine() {
  for (;;) {
    StartJobs();
    co_yield nextFrame;
  }
}

void CoroutineJobQueue::StartJobs() {
  // The end of a job may be the end of this queue: a restart goes on from there.
  const Ptr<CoroutineJobQueue> self = this;
  for (Lane& lane : m_lanes) {
    while (lane.running < lane.limit && !lane.waiting.empty()) {
      Job job = std::move(lane.waiting.front());
      lane.waiting.pop_front();
      ++lane.running;
      StartCoroutine(job.m_task ? RunAssetJob(std::move(job), &lane) : RunSceneJob(std::move(job), &lane));
    }
  }
}

bool CoroutineJobQueue::Job::Poll(bool isDone, float progress) const {
  if (isDone && m_checkLoadDone) guard([&] { isDone = m_checkLoadDone(); });
  if (m_loadingProgress) guard([&] { m_loadingProgress(isDone ? 1 : progress); });
  return isDone;
}

Routine CoroutineJobQueue::RunAssetJob(Job job, Lane* lane) {
  if (!guard([&] { job.m_task->Load(); })) job.m_task->Release();
  while (!job.Poll(job.m_task->isDone(), job.m_task->progress())) co_yield endOfFrame;
  --lane->running;
}

Routine CoroutineJobQueue::RunSceneJob(Job job, Lane* lane) {
  Ptr<Request> operation;
  if (job.m_loadAsyncFunc) guard([&] { operation = job.m_loadAsyncFunc(); });
  while (operation && !job.Poll(operation->isDone(), operation->progress())) co_yield endOfFrame;
  // First, for the callback may dispose of the queue.
  --lane->running;
  if (job.m_callback) guard([&] { job.m_callback(operation); });
}

}  // namespace brelm
