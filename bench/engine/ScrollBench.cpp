/*
 * Measures what a frame costs while a finger drags a long list, against a frame in which nothing
 * happens. The window is built once, 500 idle frames are timed, then a touch begins and each round
 * times 500 frames of dragging. Widgets that count their own filling and the version numbers of
 * the meshes show how much is rebuilt on the way. The engine's state is global, so it is reset
 * before the window is built and again after the counters are read.
 */
#include <benchmark/benchmark.h>

#include <chrono>

#include "engine/assets/AssetStore.h"
#include "engine/device/Device.h"
#include "engine/device/Input.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/render/Render.h"
#include "engine/render/shapes/Mesh.h"
#include "engine/render/surfaces/Texture.h"
#include "engine/scene/Clock.h"
#include "engine/scene/Engine.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Ui.h"
#include "engine/ui/layout/UiDragScrollView.h"
#include "engine/ui/layout/UiGrid.h"
#include "engine/ui/layout/UiScrollView.h"
#include "engine/ui/text/UiLabel.h"
#include "engine/ui/touch/UiCamera.h"
#include "engine/ui/widgets/UiDrawCall.h"
#include "engine/ui/widgets/UiPanel.h"
#include "engine/ui/widgets/UiRoot.h"
#include "engine/ui/widgets/UiTexture.h"

namespace engine {
namespace {

// 200 items of 80 units make a list 16,000 long, far more than the 600 of the window's region. 500
// frames of 0.016 seconds are 8 seconds on the engine's clock.
constexpr int kItems = 200, kFrames = 500;

/// Counts how often widgets are filled.
int fills = 0;
class Picture : public UiTexture {
 public:
  void fill(UiGeometry& geometry) override {
    ++fills;
    UiTexture::fill(geometry);
  }
};
class Caption : public UiLabel {
 public:
  void fill(UiGeometry& geometry) override {
    ++fills;
    UiLabel::fill(geometry);
  }
};

// The object hangs under its parent before the component is added, so T never starts out on an
// object without one.
template <class T>
Ptr<T> add(const std::string& name, const Ptr<Transform>& parent) {
  const auto object = SceneObject::create(name);
  object->transform()->setParent(parent, false);
  return object->addComponent<T>();
}

/// A window with a vertical list: each item has a picture, a caption and a collider.
Ptr<UiScrollView> openWindow() {
  Engine::reset();
  Clock::manual();
  registerScene();
  registerDevice();
  registerAssets();
  registerPhysics();
  registerRender();
  registerUi();
  const auto root = SceneObject::create("root")->addComponent<UiRoot>();
  const auto camera = SceneObject::create("camera");
  camera->transform()->setPosition({0, 0, -10});
  camera->addComponent<UiCamera>()->camera()->orthographic = true;
  camera->component<Camera>()->orthographicSize = 1;

  const auto view = add<UiScrollView>("window", root->transform());
  view->movement = UiScrollView::Movement::Vertical;
  view->panel()->clip = UiPanel::Clip::Soft;
  view->panel()->baseRegion = {0, 0, 400, 600};
  const auto grid = add<UiGrid>("items", view->transform());
  grid->perLine = 1;
  grid->cellHeight = 80;
  const auto texture = make<Texture>(64, 64);
  for (int i = 0; i < kItems; ++i) {
    const auto picture = add<Picture>("item", grid->transform());
    picture->setMainTexture(texture);
    // The collider is there before the size is set, so that setSize can pass 400 by 80 on to it.
    // That height equals the grid's cell height, which leaves no gaps between the items.
    picture->object()->addComponent<BoxCollider>();
    picture->setResizesCollider(true);
    picture->setSize(400, 80);
    picture->object()->addComponent<UiDragScrollView>();
    const auto caption = add<Caption>("caption", picture->transform());
    caption->depth = 1;
    caption->setText("item " + std::to_string(i));
  }
  // The items get their places before the view is reset. The frame then runs with everything in
  // place, so the first building of the window falls outside the measured frames.
  grid->layOut();
  view->reset();
  Engine::frame();
  return view;
}

// Adds up the versions of the panel's meshes. The sum includes what was built before, so only the
// difference between two calls says anything.
int64_t builtMeshes(const UiPanel& panel) {
  int64_t versions = 0;
  for (const Ptr<UiDrawCall>& draw : panel.drawCalls()) versions += draw->mesh()->version();
  return versions;
}

// Runs the step before each frame, so input given in it is there for that same frame. The engine's
// clock moves by a fixed amount, however long the frame really takes.
template <class Step>
double secondsOf(Step step) {
  const auto start = std::chrono::steady_clock::now();
  for (int i = 0; i < kFrames; ++i) {
    step(i);
    Clock::advance(0.016);
    Engine::frame();
  }
  return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

/// A finger pulls the list up and down. Counts what that builds anew, and compares the time of a frame with that of one
/// in which nothing moves.
void scrollList(benchmark::State& state) {
  const Ptr<UiScrollView> view = openWindow();
  const double atRest = secondsOf([](int) {});
  const Vector2 middle(667, 375);
  // The finger goes down and one frame passes before counting starts, so the loop measures
  // dragging alone.
  Input::touch(0, TouchPhase::Began, middle);
  Engine::frame();

  fills = 0;
  const int64_t built = builtMeshes(*view->panel());
  const float from = view->transform()->localPosition().y;
  float farthest = 0;
  double moving = 0;
  for (auto _ : state) {
    moving = secondsOf([&](int i) {
      // Goes up 3 units a frame and down again, over 200 frames: frame 99 gives 297, frame 100
      // gives 300, frame 150 gives 150 and frame 199 gives 3.
      const auto way = static_cast<float>(i % 200 < 100 ? i % 100 : 100 - i % 100) * 3;
      Input::touch(0, TouchPhase::Moved, middle + Vector2(0, way));
      farthest = std::max(farthest, view->transform()->localPosition().y - from);
    });
  }
  // The fills and meshes add up over all rounds, while `moving` holds the last round only. With
  // 0.05 seconds for its 500 frames, a frame takes 100 us.
  state.counters["units scrolled"] = static_cast<double>(farthest);
  state.counters["widgets filled"] = fills;
  state.counters["meshes built"] = static_cast<double>(builtMeshes(*view->panel()) - built);
  state.counters["draws"] = view->panel()->drawCalls().count();
  state.counters["us a frame"] = moving / kFrames * 1e6;
  state.counters["times a frame at rest"] = moving / atRest;
  Engine::reset();
}
BENCHMARK(scrollList)->Name("ui/frame while a finger pulls a list of 200 items")->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace engine
