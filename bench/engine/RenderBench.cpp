/*
 * Times a frame with no drawn objects and with 1,000, so that the difference is the cost of
 * drawing them. The objects share one material and a cube shape.
 */
#include <benchmark/benchmark.h>

#include "engine/assets/AssetStore.h"
#include "engine/render/Camera.h"
#include "engine/render/Render.h"
#include "engine/render/shapes/Mesh.h"
#include "engine/render/shapes/MeshRenderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/scene/Clock.h"
#include "engine/scene/Engine.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"

namespace engine {
namespace {

/// A frame in which one camera draws all objects.
void drawScene(benchmark::State& state) {
  Engine::reset();
  Clock::manual();
  registerScene();
  registerAssets();
  registerRender();
  SceneObject::create("camera")->addComponent<Camera>();
  const auto shader = make<Shader>("Plain");
  const auto material = make<Material>(shader);
  for (int64_t i = 0; i < state.range(0); ++i) {
    const auto object = SceneObject::create("object");
    // 7 and 1000 have no common factor, so 1,000 objects get 1,000 different depths, and not in
    // the order of their making: object 142 is at 994, object 143 at 1.
    object->transform()->setPosition({0, 0, static_cast<float>(i * 7 % 1000)});
    const auto renderer = object->addComponent<MeshRenderer>();
    renderer->setSharedMesh(Mesh::shape(Mesh::Shape::Cube));
    renderer->setSharedMaterial(material);
  }
  for (auto _ : state) {
    Clock::advance(0.02);
    Engine::frame();
  }
  Engine::reset();
}
BENCHMARK(drawScene)->Name("frame with so many drawn objects")->Arg(0)->Arg(1000);

}  // namespace
}  // namespace engine
