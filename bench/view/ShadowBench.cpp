#include <benchmark/benchmark.h>
#include <chrono>
#include <random>

#include "engine/render/Camera.h"
#include "engine/render/shapes/Mesh.h"
#include "engine/render/shapes/MeshRenderer.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/testing/TestStage.h"
#include "view/shadows/ObjData.h"
#include "view/shadows/QuadTree.h"

namespace brelm {
namespace {

/// What a camera sees of a city of 5000 things on 400 by 400 metres: `faster` is a plain test's time by the tree's.
void ShadowCastersInView(benchmark::State& state) {
  TestStage stage;
  std::mt19937 random(1);
  const auto coordinate = [&] { return static_cast<float>(random() % 3900) / 10 - 195; };
  QuadTree tree(Bounds({}, {400, 20, 400}), 5);
  List<Ptr<ObjData>> all;
  for (int i = 0; i < 5000; ++i) {
    const auto renderer = SceneObject::create()->addComponent<MeshRenderer>();
    renderer->setSharedMesh(Mesh::shape(Mesh::Shape::Cube));
    renderer->transform()->setPosition({coordinate(), 0, coordinate()});
    tree.InsertObj(all.emplace_back(make<ObjData>(Ptr<Renderer>(renderer))));
  }
  const auto camera = SceneObject::create()->addComponent<Camera>();
  camera->far = 60;
  const Frustum view = Frustum::ExtractFrustumPlanes(camera->projection() * camera->worldToCamera());

  using Stopwatch = std::chrono::steady_clock;
  std::chrono::duration<double> ours{}, plain{};
  for (auto _ : state) {
    const auto start = Stopwatch::now();
    benchmark::DoNotOptimize(tree.Cull(view).size());
    const auto middle = Stopwatch::now();
    benchmark::DoNotOptimize(std::ranges::count_if(all, [&](const auto& one) { return !view.Excludes(one->bounds); }));
    ours += middle - start;
    plain += Stopwatch::now() - middle;
  }
  state.counters["faster"] = plain / ours;
}
BENCHMARK(ShadowCastersInView);

}  // namespace

}  // namespace brelm
