#include <benchmark/benchmark.h>

#include "resources/Shelf.h"

/// `ratio` is the time of a copy of a hero's template by that of an instance from the pool and back; and the time of
/// 1,000 queued loads by that of 100.
namespace {

using namespace brelm;

template <class Function>
double secondsOf(Function function) {
  const auto start = std::chrono::steady_clock::now();
  function();
  return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

void CopyAgainstPool(benchmark::State& state) {
  ClientStage client;
  ResourceMgr::Instance();
  ResLoaderManager::Instance()->Init();
  PrefabLoaderManager& prefabs = *PrefabLoaderManager::Instance();
  const std::string path = ResourceMgr::GetRessTypePath(RessType::RT_MonsterPrefab, "hero_spear");
  const Ptr<SceneObject> prefab = prefabs.LoadPrefab(path, RessStorgeType::RST_Always);
  // As with every actor, the instance knows its animator: parking only switches that off.
  const Ptr<InstanceObject> first = prefabs.CreateInstance(path);
  first->GetAnimator();
  prefabs.RecycleInstance(first);
  double pool = 0, copy = 0;
  for (auto _ : state) {
    pool += secondsOf([&] {
      for (int i = 0; i < 100; ++i) prefabs.RecycleInstance(prefabs.CreateInstance(path));
    });
    copy += secondsOf([&] {
      for (int i = 0; i < 100; ++i) destroyNow(prefab->clone());
    });
    client.stage.frame();
  }
  state.counters["ratio"] = copy / pool;
}
BENCHMARK(CopyAgainstPool)->Iterations(50);

void ThousandLoadsAgainstHundred(benchmark::State& state) {
  const auto pathOf = [](int i) { return concat("thing", i, ".prefab"); };
  Shelf::Files files;
  for (int i = 0; i < 1000; ++i) files.emplace_back(concat("bundle", i / 10, "/", pathOf(i)), "object: thing");
  Shelf shelf(files);
  const auto load = [&](int count) {
    const double seconds = secondsOf([&] {
      for (int i = 0; i < count; ++i)
        shelf.loader().LoadResourceAsync(pathOf(i), [](const Ptr<Object>&, const std::string&) {});
      while (!shelf.loader().LoadingQueueIsEmpty()) shelf.frames(1);
    });
    for (int i = 0; i < count; ++i) ResLoaderManager::UnloadAssetBundleAsset(pathOf(i));
    shelf.frames(1);
    return seconds;
  };
  double hundred = 0, thousand = 0;
  for (auto _ : state) {
    hundred += load(100);
    thousand += load(1000);
  }
  state.counters["ratio"] = thousand / hundred;
}
BENCHMARK(ThousandLoadsAgainstHundred)->Iterations(20);

}  // namespace
