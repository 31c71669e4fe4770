/*
 * Times three questions a map has to answer: which actors are near, where a step along a wall
 * ends, and which way leads to a distant place. The first is answered by a quad tree and by a
 * plain scan over the same actors, and their quotient is the result. The other two run on a loaded
 * dungeon, which they reach through singletons.
 */
#include <benchmark/benchmark.h>

#include <chrono>
#include <random>

#include "actors/kinds/NPCActor.h"
#include "client/ClientStage.h"
#include "map/collision/BoundsQuadTree.h"
#include "map/collision/MapCollision.h"
#include "map/paths/AStarFindPath.h"
#include "schema/map/map_file.h"

using namespace brelm;

namespace {

/// Who is within five metres, among a thousand actors on 200 by 200 metres: `faster` is a plain search's time by ours.
void MapQueryAmongThousand(benchmark::State& state) {
  TestStage stage;
  // The fixed seed gives the same places in every run, so that results can be compared.
  std::mt19937 random(1);
  BoundsQuadTree tree(200, VInt2::zero, 2, 1);
  std::vector<std::pair<VRect, Ptr<NPCActor>>> all;
  for (int id = 1; id <= 1000; ++id) {
    VInt2 place;
    // Yields -100 to 99.9 in tenths. The number becomes a VInt before the division, which keeps
    // the fraction: 1234 gives 234 and then 23.4, not 23.
    for (VInt* axis : {&place.x, &place.y}) *axis = VInt(static_cast<int>(random() % 2000) - 1000) / 10;
    all.emplace_back(VRect(place, VInt2(VInt::PointFive, VInt::PointFive)), make<NPCActor>());
    all.back().second->m_SerialID = id;
    // The tree is handed a bare pointer; `all` keeps the actor alive during the queries.
    tree.Add(all.back().second.get(), all.back().first);
  }
  // Asks once around each actor, so a pass makes 1,000 queries. For the plain search that means
  // 1,000,000 overlap tests.
  const auto timeOf = [&](const auto& query) {
    const auto start = std::chrono::steady_clock::now();
    for (const auto& [rect, actor] : all) query(VRect(rect.center(), VInt2(5, 5)));
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
  };
  double ours = 0, plain = 0;
  List<BaseSceneActor*> found;
  for (auto _ : state) {
    ours += timeOf([&](const VRect& asked) { benchmark::DoNotOptimize(tree.QueryObjects(asked).count()); });
    plain += timeOf([&](const VRect& asked) {
      found.clear();
      for (const auto& [rect, actor] : all) {
        if (rect.Overlaps(asked)) found.add(actor.get());
      }
      benchmark::DoNotOptimize(found.count());
    });
  }
  // The benchmark's own time covers both searches; only this quotient tells them apart.
  state.counters["faster"] = plain / ours;
}
BENCHMARK(MapQueryAmongThousand);

// Loads the map first and then opens its doors, since the path measured below leads through both.
struct OpenDungeon : ClientStage {
  OpenDungeon() {
    start();
    MapCollision::Instance()->Load(GameStateMgr::LoadMapFile("Dungeon"));
    for (const int door : {101, 102}) MapCollision::Instance()->OnOpen(door);
  }
};

/// One step aslant against a wall.
void MapSmoothMove(benchmark::State& state) {
  const OpenDungeon dungeon;
  const VInt3 start(VInt(5.6f), 0, 12), way = VInt3(-1, 0, 1).normalized();
  for (auto _ : state) {
    // Made anew in each round, as SmoothMove gets it as a variable it could change.
    VInt3 end = start + way * VInt::PointFive;
    benchmark::DoNotOptimize(MapCollision::Instance()->SmoothMove(start, way, VInt::PointFive, end));
  }
}
BENCHMARK(MapSmoothMove);

/// From the camp through both doors into the court.
void MapPathAcrossDungeon(benchmark::State& state) {
  const OpenDungeon dungeon;
  for (auto _ : state) benchmark::DoNotOptimize(AStarFindPath::Instance()->FindPath({10, 0, 10}, {24, 0, 56}, true));
}
BENCHMARK(MapPathAcrossDungeon);

}  // namespace
