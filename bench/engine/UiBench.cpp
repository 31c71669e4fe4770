/*
 * Compares two ways of changing a finished list: moving its panel and changing its alpha. No
 * engine frames run here; each change calls UiPanel::refreshAll itself, so the time is that of the
 * change and the refresh. The benchmark's own time is that of scrolling, and a counter gives
 * fading as a multiple of it.
 */
#include <benchmark/benchmark.h>

#include <chrono>

#include "engine/assets/AssetStore.h"
#include "engine/physics/Physics.h"
#include "engine/render/Render.h"
#include "engine/render/surfaces/Texture.h"
#include "engine/scene/Engine.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Ui.h"
#include "engine/ui/text/UiLabel.h"
#include "engine/ui/widgets/UiPanel.h"
#include "engine/ui/widgets/UiRoot.h"
#include "engine/ui/widgets/UiTexture.h"

namespace engine {
namespace {

/// A window with a list of 200 items, each a background, a picture and a text.
struct List200 {
  List200() {
    Engine::reset();
    registerScene();
    registerAssets();
    registerPhysics();
    registerRender();
    registerUi();
    const auto root = SceneObject::create("root")->addComponent<UiRoot>();
    panel = SceneObject::create("list", root->transform())->addComponent<UiPanel>();
    panel->clip = UiPanel::Clip::Soft;
    const auto texture = make<Texture>(64, 64);
    for (int i = 0; i < 200; ++i) {
      const auto item = SceneObject::create("item", panel->transform());
      item->transform()->setLocalPosition({0, static_cast<float>(-100 * i), 0});
      item->addComponent<UiTexture>()->setMainTexture(texture);
      SceneObject::create("icon", item->transform())->addComponent<UiTexture>()->setMainTexture(texture);
      const auto label = SceneObject::create("name", item->transform())->addComponent<UiLabel>();
      label->depth = 1;
      label->setText("三国 hero 100");
    }
    // Builds the 600 widgets here, so that the first timed scroll does not pay for it.
    UiPanel::refreshAll();
  }
  ~List200() { Engine::reset(); }

  // Moves the panel up and its clip region down by the same amount, so the visible window stays
  // where it is while the items pass through it. With y at 14, the offset is -14.
  void scroll() {
    const float y = panel->transform()->localPosition().y + 7;
    panel->transform()->setLocalPosition({0, y, 0});
    panel->clipOffset = {0, -y};
    UiPanel::refreshAll();
  }
  // Switches between 0.4 and 0.9, on either side of the limit of 0.5, so each call really changes
  // the alpha.
  void fade() {
    panel->setAlpha(panel->alpha() > 0.5f ? 0.4f : 0.9f);
    UiPanel::refreshAll();
  }

  Ptr<UiPanel> panel;
};

/// Scrolling builds nothing anew; fading has to build everything.
void scrollList(benchmark::State& state) {
  List200 list;
  for (auto _ : state) list.scroll();
  // Runs after the benchmark's loop, so its work is not in the reported time. Both kinds of change
  // are done 200 times, which makes the quotient one of single changes: 10 ms by 2 ms gives 5.
  const auto secondsOf = [&](auto work) {
    const auto start = std::chrono::steady_clock::now();
    for (int i = 0; i < 200; ++i) work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
  };
  const double scrolling = secondsOf([&] { list.scroll(); });
  state.counters["fading takes times"] = secondsOf([&] { list.fade(); }) / scrolling;
}
BENCHMARK(scrollList)->Name("ui/scroll a list of 200 items");

}  // namespace
}  // namespace engine
