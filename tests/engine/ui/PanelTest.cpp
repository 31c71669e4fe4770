/*
 * Checks how panels gather widgets into draws, in which order these are drawn, and when they are
 * built again or dropped. The fixture puts pictures of two textures on a stage. A test changes
 * widgets or panels, runs a frame so that the panels bring their draws up to date, and then looks
 * at the draws, their meshes and materials. Some results, such as a widget's panel and final
 * alpha, are read before the next frame because they have to be right at once.
 */
#include "engine/ui/widgets/UiPanel.h"

#include <gtest/gtest.h>

#include "engine/render/Camera.h"
#include "engine/render/DrawLog.h"
#include "engine/render/shapes/Mesh.h"
#include "engine/render/surfaces/Material.h"
#include "engine/ui/UiStage.h"
#include "engine/ui/widgets/UiDrawCall.h"

namespace engine {
namespace {

class Panels : public testing::Test {
 protected:
  /// The draws of the root's panel, each as the names of its widgets.
  std::string draws() const {
    // Names within a draw follow each other without a gap and a bar parts the draws: "ab|c" is one
    // draw of a and b, then one of c. Names of one letter keep this readable.
    std::string text;
    for (const Ptr<UiDrawCall>& draw : stage.root->object()->component<UiPanel>()->drawCalls()) {
      text += text.empty() ? "" : "|";
      for (const UiWidget* widget : draw->widgets()) text += widget->object()->name();
    }
    return text;
  }

  UiStage stage;
  Ptr<Texture> red = make<Texture>(8, 8), blue = make<Texture>(8, 8);
};

/// An effect that notes its place in the order.
class Sparks : public UiWidget {
 public:
  // With a quality of its own, the effect is given a render queue by the panel although it fills
  // no geometry; the test reads that queue back.
  int sortQuality() const override { return 15; }
  void setRenderQueue(int queue) override { this->queue = queue; }
  int queue = -1;
};

TEST_F(Panels, NeighboursOfOneTextureAreOneDrawInTheOrderOfDepthAndAge) {
  const auto a = stage.addPicture("a", red, 1), b = stage.addPicture("b", red, 1);
  stage.addPicture("c", blue, 2);
  stage.addPicture("d", red, 3);
  stage.frame();
  EXPECT_EQ(draws(), "ab|c|d");

  // At depth 4, a moves behind d. Both are red and now neighbours, so they share a draw, while b
  // stays alone because c lies between it and them.
  a->depth = 4;
  stage.frame();
  EXPECT_EQ(draws(), "b|c|da");
  b->setAlpha(0.0009f);
  stage.frame();
  EXPECT_EQ(draws(), "c|da") << "nobody sees less than a thousandth";
  b->setAlpha(0.0015f);
  b->object()->setLayer(5);
  // Depth 5 puts b right after a, which has the same texture, so only the layer can be what keeps
  // the two in separate draws.
  b->depth = 5;
  stage.frame();
  EXPECT_EQ(draws(), "c|da|b") << "a camera may look at one layer and not at the other";
  EXPECT_EQ(b->drawCall()->object()->layer(), 5);
}

TEST_F(Panels, EffectsStandInTheOrderBehindWhatIsBelowThem) {
  const auto below = stage.addPicture("below", red, 0);
  const auto first = stage.add<Sparks>("first"), second = stage.add<Sparks>("second");
  first->depth = 1;
  second->depth = 2;
  const auto above = stage.addPicture("above", red, 3);
  const auto window = stage.add<UiPanel>("window");
  window->depth = 10;
  const auto inWindow = stage.addPicture("inWindow", red, 0, window->transform());
  stage.frame();
  // The tests count from the first draw's queue, as only the distances matter. Each effect takes a
  // step of its own, and the window goes on where the root's panel ends.
  const int base = below->drawCall()->material()->queue();
  EXPECT_EQ(first->queue, base + 1);
  EXPECT_EQ(second->queue, base + 2);
  EXPECT_EQ(above->drawCall()->material()->queue(), base + 3);
  EXPECT_EQ(inWindow->drawCall()->material()->queue(), base + 4);
}

TEST_F(Panels, OnlyWhatHasChangedIsBuiltAnew) {
  const auto view = stage.add<UiPanel>("view");
  view->clip = UiPanel::Clip::Soft;
  std::vector<Ptr<UiTexture>> items;
  // One hundred red items followed by one hundred blue ones of the same depth give exactly two
  // draws, so a change to one item can be traced to one mesh.
  for (int i = 0; i < 200; ++i) {
    items.push_back(stage.addPicture("item", i < 100 ? red : blue, 0, view->transform()));
    items.back()->transform()->setLocalPosition({0, static_cast<float>(-100 * i), 0});
  }
  stage.frame();
  ASSERT_EQ(view->drawCalls().count(), 2);
  // A mesh's version tells whether it has been filled again: equal versions before and after a
  // frame mean that it was left alone.
  const auto versions = [&] {
    return std::pair(view->drawCalls()[0]->mesh()->version(), view->drawCalls()[1]->mesh()->version());
  };
  const auto built = versions();
  for (int i = 0; i < 10; ++i) {
    view->transform()->setLocalPosition({0, static_cast<float>(37 * i) / 3, 0});
    // The region moves against the panel and so stays in place on the screen, as when scrolling.
    // Neither mesh may be built again for this.
    view->clipOffset = {0, -view->transform()->localPosition().y};
    stage.frame();
  }
  EXPECT_EQ(versions(), built);

  // Item 150 is blue and belongs to the second draw; item 20, moved further down, is red and
  // belongs to the first. In both cases the other mesh keeps its version.
  items[150]->setColor(Color::red);
  stage.frame();
  EXPECT_EQ(versions().first, built.first);
  EXPECT_NE(versions().second, built.second);
  const auto recoloured = versions();
  items[20]->transform()->setLocalPosition({5, 0, 0});
  stage.frame();
  EXPECT_NE(versions().first, recoloured.first);
  EXPECT_EQ(versions().second, recoloured.second);
}

TEST_F(Panels, AWidgetMayEndItsPanelWhileItIsFilled) {
  // Its fill() runs while the panel is going through its widgets, and switches off that very
  // panel.
  class Bomb : public UiWidget {
    void fill(UiGeometry&) override { panel()->object()->setActive(false); }
  };
  const auto panel = stage.add<UiPanel>("panel");
  const auto picture = stage.addPicture("a", red, 0, panel->transform());
  // This frame gives the picture a draw, so that there is something to drop when the bomb goes off
  // in the next one.
  stage.frame();
  stage.add<Bomb>("bomb", panel->transform());
  stage.frame();
  EXPECT_TRUE(panel->drawCalls().empty());
  EXPECT_FALSE(picture->drawCall());
}

TEST_F(Panels, WidgetsFollowTheTreeAboveThem) {
  const auto outer = stage.add<UiPanel>("outer"), other = stage.add<UiPanel>("other");
  const auto group = stage.add<UiWidget>("group", outer->transform());
  const auto item = stage.addPicture("item", red, 0, group->transform());
  outer->setAlpha(0.5f);
  group->setAlpha(0.5f);
  stage.frame();
  EXPECT_FLOAT_EQ(item->finalAlpha(), 0.25f);
  EXPECT_FLOAT_EQ(item->drawCall()->mesh()->colors()[0].a, 0.25f);

  // The item itself is not touched, only its parent. Its panel and alpha must follow before a
  // frame has run: without the outer panel's half, 0.25 becomes 0.5.
  group->transform()->setParent(other->transform(), false);
  EXPECT_EQ(item->panel(), other);
  EXPECT_FLOAT_EQ(item->finalAlpha(), 0.5f);
  stage.frame();
  EXPECT_TRUE(outer->drawCalls().empty());
  EXPECT_EQ(other->drawCalls().count(), 1);

  // A panel on the group's own object takes over the group as well as what is below it, and its
  // alpha counts for both: 0.5 * 0.1 = 0.05.
  const auto between = group->object()->addComponent<UiPanel>();
  between->setAlpha(0.1f);
  EXPECT_EQ(item->panel(), between);
  EXPECT_FLOAT_EQ(group->finalAlpha(), 0.05f);
  stage.frame();
  EXPECT_EQ(between->drawCalls().count(), 1);
  destroyNow(between);
  stage.frame();
  EXPECT_EQ(other->drawCalls().count(), 1);
  // The draws live below an object of this name. When it is destroyed from outside, the next frame
  // has to make them anew instead of using the dead ones.
  destroyNow(SceneObject::find("UiDraws"));
  stage.frame();
  EXPECT_EQ(other->drawCalls().count(), 1) << "who ends everything kept ends what panels draw with";
  other->object()->setActive(false);
  EXPECT_EQ(item->drawCall(), nullptr);
  EXPECT_TRUE(TestStage::takeErrors().empty());
}

TEST_F(Panels, RegionsCutOffWhatLiesOutsideOfAllOfThem) {
  const auto outer = stage.add<UiPanel>("outer");
  outer->clip = UiPanel::Clip::Soft;
  outer->baseRegion = {0, 0, 200, 100};
  const auto inner = stage.add<UiPanel>("inner", outer->transform());
  inner->clip = UiPanel::Clip::Texture;
  // The inner region covers x from 0 to 200 and y from -25 to 25, the outer one x from -100 to 100
  // and y from -50 to 50. What remains visible is 0 to 100 by -25 to 25.
  inner->baseRegion = {100, 0, 200, 50};
  const auto item = stage.addPicture("item", red, 0, inner->transform());
  stage.frame();
  const auto world = [&](float x, float y) { return stage.root->transform()->toWorldPoint({x, y, 0}); };
  EXPECT_TRUE(inner->contains(world(50, 20)));
  EXPECT_FALSE(inner->contains(world(150, 20)));
  EXPECT_FALSE(inner->contains(world(50, 30)));
  ASSERT_TRUE(item->drawCall()->clip);
  EXPECT_EQ(item->drawCall()->clip->min(), world(0, -25));
  EXPECT_EQ(item->drawCall()->clip->max(), world(100, 25));
  // The corners are those of the inner region alone, not cut by the outer one: x still reaches
  // 200.
  EXPECT_EQ(inner->worldCorners()[0], world(0, -25));
  EXPECT_EQ(inner->worldCorners()[2], world(200, 25));
}

TEST_F(Panels, CamerasDrawThemInTheirOrder) {
  const auto camera = SceneObject::create("camera")->addComponent<Camera>();
  camera->transform()->setPosition({0, 0, -10});
  camera->orthographic = true;
  camera->orthographicSize = 1;
  const auto front = stage.add<UiPanel>("front"), back = stage.add<UiPanel>("back");
  front->depth = 2;
  back->depth = 1;
  const auto over = stage.addPicture("over", red, 0, front->transform());
  // Its depth of 7 is higher than that of the widget in front, yet it is drawn first: the depth of
  // the panel counts before that of the widget.
  const auto under = stage.addPicture("under", blue, 7, back->transform());
  stage.frame();
  std::vector<Texture*> drawn;
  for (const DrawEntry& entry : DrawLog::entries()) {
    if (entry.kind == DrawEntry::Kind::Draw) drawn.push_back(entry.own.getTexture("_MainTex").get());
  }
  EXPECT_EQ(drawn, (std::vector<Texture*>{blue.get(), red.get()}));
}

TEST_F(Panels, ADrawTakesOverTheValuesOfTheWidgetsMaterial) {
  const auto item = stage.addPicture("item", red);
  const auto material = make<Material>(item->shader());
  item->setMaterial(material);
  stage.frame();
  material->setFloat("__SrcBlend", 5);
  stage.frame();
  EXPECT_EQ(item->drawCall()->material()->getFloat("__SrcBlend"), 5);
  // The draw has a material of its own, so this does not reach the widget's. It lasts as long as
  // the widget's material keeps its values, for the panel copies them only after a change.
  item->drawCall()->material()->setFloat("__SrcBlend", 1);
  stage.frame();
  EXPECT_EQ(item->drawCall()->material()->getFloat("__SrcBlend"), 1) << "until the widget's own has other values";
  EXPECT_EQ(material->getFloat("__SrcBlend"), 5);
}

}  // namespace
}  // namespace engine
