/*
 * Checks where widgets stand, how large they are and which vertices they produce. Tests build a
 * small tree on the stage, change the screen or a property, run a frame where the result comes
 * with one, and then compare places in root units or the filled geometry. The screen size lives in
 * the current device facts, outside the widgets, so it is set before the frame or question that
 * depends on it.
 */
#include "engine/ui/widgets/UiWidget.h"

#include <gtest/gtest.h>

#include "engine/physics/BoxCollider.h"
#include "engine/ui/UiLookup.h"
#include "engine/ui/UiStage.h"
#include "engine/ui/UiTools.h"
#include "engine/ui/layout/UiAnchor.h"
#include "engine/ui/widgets/UiAtlas.h"
#include "engine/ui/widgets/UiSprite.h"
#include "engine/ui/widgets/UiSpriteAnimation.h"

namespace engine {
namespace {

class Widgets : public testing::Test {
 protected:
  // Only overwrites the current device facts. Tests that look at placed widgets after it run a
  // frame first, whereas the root's active size follows at once.
  static void setScreen(int width, int height) {
    DeviceFacts::current().screenWidth = width;
    DeviceFacts::current().screenHeight = height;
  }
  /// In units from the middle of the screen.
  Vector3 placeOf(const Ptr<Transform>& transform) const {
    // Going through the root's local space undoes its small scale. Rounding x and y to hundredths
    // removes float noise, so that results can be compared with EXPECT_EQ; z is passed on
    // unrounded.
    const Vector3 place = stage.root->transform()->toLocalPoint(transform->position());
    return {std::round(place.x * 100) / 100, std::round(place.y * 100) / 100, place.z};
  }

  UiStage stage;
};

TEST_F(Widgets, TheRootIsAsHighAsTheDesignAndHigherOnNarrowScreens) {
  const struct {
    // On a wide screen the height stays 750 and the width follows: 750 * 2340 / 1080 = 1625. At
    // 1024 x 768 the height grows to 1000 instead, and 1000 * 1024 / 768 = 1333.3 is cut to 1333.
    int width, height, activeHeight, activeWidth;
  } kScreens[] = {{1334, 750, 750, 1334}, {2340, 1080, 750, 1625}, {1024, 768, 1000, 1333}};
  for (const auto& screen : kScreens) {
    setScreen(screen.width, screen.height);
    EXPECT_EQ(stage.root->activeHeight(), screen.activeHeight);
    EXPECT_EQ(stage.root->activeWidth(), screen.activeWidth);
    EXPECT_FLOAT_EQ(stage.root->pixelSize(),
                    static_cast<float>(screen.activeHeight) / static_cast<float>(screen.height));
  }
  // The loop ended on a screen 1000 units high, but no frame has run since, so the scale is still
  // the one for 750: the whole height takes two world units.
  EXPECT_FLOAT_EQ(stage.root->transform()->localScale().x, 2.0f / 750);
}

TEST_F(Widgets, AnchorsStandAtTheSidesOfTheScreen) {
  const auto corner = stage.add<UiAnchor>("corner"), left = stage.add<UiAnchor>("left");
  corner->side = UiAnchor::Side::TopRight;
  left->side = UiAnchor::Side::Left;
  left->relativeOffset = {0.1f, 0};
  left->pixelOffset = {0, 7};
  // The offset moves both sides inwards: 667 - 66 = 601. The left anchor adds a tenth of the
  // width, 133.4, and its 7 units upwards; -467.6 then comes out as the whole number -468.
  UiRoot::setSafeAreaOffset(66);
  EXPECT_EQ(placeOf(corner->transform()), Vector3(601, 375, 0));
  EXPECT_EQ(placeOf(left->transform()), Vector3(-601 + 133, 7, 0));

  setScreen(2340, 1080);
  stage.frame();
  // Half of the new width of 1625 is 812.5, which becomes 812 before the safe area is taken off.
  EXPECT_EQ(placeOf(corner->transform()), Vector3(812 - 66, 375, 0));

  // The callback's answer replaces the computed place. It is in world units, hence the product
  // with the scale, which `placeOf` takes out again.
  UiAnchor::setPositionCallback([&](UiAnchor::Side side, const Ptr<Transform>& transform) {
    return side == UiAnchor::Side::TopRight ? Vector3(10, 20, 0) * transform->scale().x : Vector3();
  });
  corner->update();
  EXPECT_EQ(placeOf(corner->transform()), Vector3(10, 20, 0));
}

TEST_F(Widgets, HiddenNodesArePartedFromTheirHomeAndKeepIt) {
  const auto window = stage.add<UiWidget>("window");
  const auto button = stage.add<UiAnchor>("button", window->transform());
  button->side = UiAnchor::Side::TopRight;
  window->transform()->setLocalPosition({3, 4, 0});
  UiTools::show(window->transform(), false);
  // Hiding moves the node 100,000 units to the right and leaves the object active, so its
  // components go on running while it is out of sight.
  EXPECT_EQ(window->transform()->localPosition(), Vector3(100'003, 4, 0));
  EXPECT_TRUE(window->object()->isActive());
  setScreen(1334, 1000);
  stage.frame();
  UiTools::show(window->transform(), true);
  EXPECT_EQ(window->transform()->localPosition(), Vector3(3, 4, 0));
  // The button hangs on the screen and not on the window's place: half of 1334 and half of the new
  // height of 1000.
  EXPECT_EQ(placeOf(button->transform()), Vector3(667, 500, 0)) << "the screen has changed meanwhile";

  window->transform()->setLocalPosition({9, 9, 0});
  UiTools::show(window->transform(), false);
  UiTools::show(window->transform(), true);
  // The home is the place from the first hiding. Moving the window to 9, 9 in between does not
  // replace it, so showing it leads back to 3, 4.
  EXPECT_EQ(window->transform()->localPosition(), Vector3(3, 4, 0));
}

TEST_F(Widgets, SidesThatFollowTheScreenStayHiddenWithTheirWindow) {
  const auto window = stage.add<UiPanel>("window");
  const auto background = stage.add<UiWidget>("background", window->transform());
  const auto frame = stage.add<UiWidget>("frame", background->transform());
  UiTools::show(window->transform(), false);
  // The sides are tied only after the window was hidden, so nothing about the background was noted
  // at that time. It must still find out that an ancestor is away, or it would jump back onto the
  // screen.
  background->setAnchor(stage.root->transform());
  frame->setAnchor(background->transform(), 10, 10, -10, -10);
  setScreen(1334, 1000);
  stage.frame();
  // The tolerance of one unit allows for the precision that floats lose so far from the middle.
  EXPECT_NEAR(placeOf(background->transform()).x, 100'000, 1);
  EXPECT_NEAR(placeOf(frame->transform()).x, 100'000, 1);
  UiTools::show(window->transform(), true);
  EXPECT_NEAR(placeOf(background->transform()).x, 0, 1);
  // The height has followed the screen, although the widget was out of sight when that changed.
  EXPECT_EQ(background->height(), 1000);

  UiTools::show(background->transform(), false);
  stage.frame();
  EXPECT_TRUE(UiTools::isHidden(background->transform())) << "it follows the screen itself";
}

TEST_F(Widgets, ATargetIsMeasuredAfterTheTargetThatCarriesItHasMoved) {
  const auto frame = stage.add<UiWidget>("frame"), bar = stage.add<UiWidget>("bar");
  const auto mark = stage.add<UiWidget>("mark", bar->transform()), label = stage.add<UiWidget>("label");
  // With a width of 100 and its middle at 50, the frame begins at 0. The bar's left side goes
  // there, which carries the mark along to 0 as well, and the label spans from the mark's left to
  // the bar's right at 100. Were the mark measured before the bar had moved, the label would begin
  // at -50 and be 150 wide.
  for (const auto& widget : {frame, bar, mark}) widget->setSize(100, 100);
  bar->side(UiRect::Left)->target = frame->transform();
  label->side(UiRect::Left)->target = mark->transform();
  label->side(UiRect::Right)->target = bar->transform();
  frame->transform()->setLocalPosition({50, 0, 0});
  label->updateAnchors();
  EXPECT_EQ(label->width(), 100);
  EXPECT_EQ(label->transform()->localPosition().x, 50);
}

TEST_F(Widgets, SidesFollowOtherRectangles) {
  const auto frame = stage.add<UiWidget>("frame");
  frame->setSize(300, 200);
  const auto content = stage.add<UiWidget>("content", frame->transform());
  content->setPivot(UiWidget::Pivot::TopLeft);
  // The offsets count from the frame's own edges: 300 - 10 - 10 = 280 wide and 200 - 20 - 20 = 160
  // high. The position is that of the top left pivot: -150 + 10 and 100 - 20.
  content->setAnchor(frame->transform(), 10, 20, -10, -20);
  EXPECT_EQ(content->width(), 280);
  EXPECT_EQ(content->height(), 160);
  EXPECT_EQ(content->transform()->localPosition(), Vector3(-140, 80, 0));

  // With one side alone it moves; what it follows follows something itself.
  const auto badge = stage.add<UiWidget>("badge", frame->transform());
  badge->setSize(40, 40);
  badge->side(UiRect::Left)->target = content->transform();
  // Relative 1 is the far edge of the target, so the badge's left side sits at the right edge of
  // the content.
  badge->side(UiRect::Left)->relative = 1;
  frame->setSize(401, 200);
  stage.frame();
  EXPECT_EQ(content->width(), 381);
  EXPECT_EQ(badge->width(), 40);
  // The content's right edge lies at 401 / 2 - 10 = 190.5, rounded to 191. The badge keeps its
  // width of 40, so its middle is 20 further on.
  EXPECT_FLOAT_EQ(badge->transform()->localPosition().x, 191 + 20);

  const auto copy = frame->object()->clone(stage.root->transform());
  const auto copiedContent = copy->transform()->child(0)->object()->component<UiWidget>();
  // A target inside the cloned tree is exchanged for its counterpart in the copy, while the
  // offsets are taken over unchanged.
  EXPECT_EQ(copiedContent->side(UiRect::Left)->target, copy->transform()) << "not the original's";
  EXPECT_EQ(copiedContent->side(UiRect::Right)->absolute, -10);
}

TEST_F(Widgets, AQuestionWhileATreeIsSwitchedOffLeavesNothingBehind) {
  // Asks for the alpha of a widget in its tree at the very moment the tree is being taken down.
  class Asks : public Component {
    void onDisable() override { object()->componentInChildren<UiWidget>(true)->finalAlpha(); }
  };
  auto panel = stage.add<UiPanel>("panel");
  panel->object()->addComponent<Asks>();
  stage.add<UiWidget>("below", panel->transform());
  stage.frame();
  destroyNow(panel->object());
  // The test gives up its own pointer too, so that only something left over from the question
  // could still hold on to the panel.
  panel = nullptr;
  stage.frame();
  // It looks at all its neighbours.
  EXPECT_TRUE(stage.add<UiPanel>("next")->isActive());
}

TEST_F(Widgets, CollidersTakeTheWidgetsSizeIfTold) {
  const auto button = stage.add<UiWidget>("button");
  const auto collider = button->object()->addComponent<BoxCollider>();
  button->setSize(80, 40);
  // Without being told, the collider keeps its unit size, whatever size the widget gets.
  EXPECT_EQ(collider->size, Vector3(1, 1, 1));
  button->setResizesCollider(true);
  button->setPivot(UiWidget::Pivot::BottomLeft);
  EXPECT_EQ(collider->size, Vector3(80, 40, 1));
  // With the pivot at the bottom left, the widget's middle lies at half its size. The depth of the
  // collider stays 1.
  EXPECT_EQ(collider->center, Vector3(40, 20, 0));
}

TEST_F(Widgets, TreesAreSwitchedAndLayeredAsAWhole) {
  const auto top = stage.add<UiWidget>("top");
  const auto a = stage.add<UiWidget>("a", top->transform()), b = stage.add<UiWidget>("b", a->transform());
  const auto c = stage.add<UiWidget>("c", top->transform());
  a->object()->setLayer(5);
  // The walk stops at a node on the excepted layer and leaves all below it alone. One digit for
  // each node shows this: top 8, a 5, b still 0 although it is not on layer 5 itself, c 8.
  UiTools::setLayerExcept(top->object(), 8, 5);
  EXPECT_EQ(
      top->object()->layer() * 1000 + a->object()->layer() * 100 + b->object()->layer() * 10 + c->object()->layer(),
      8508);
  for (const auto& one : {top, a, c}) one->object()->setActive(false);
  // Neither child of top is active, so both are switched on along with it. Once a is active, the
  // second call below leaves c off.
  UiTools::setActive(top->object(), true);
  EXPECT_TRUE(a->object()->isActive() && c->object()->isActive());
  c->object()->setActive(false);
  UiTools::setActive(top->object(), true);
  EXPECT_FALSE(c->object()->isActive()) << "a tree that shows something stays as it is";
}

TEST_F(Widgets, SpritesComeFromAtlasFiles) {
  AssetStore::addFile("ui/common.texture", "{size: [64, 32]}");
  AssetStore::addFile("ui/common.atlas", R"(
texture: $common.texture
sprites:
  frame: {x: 10, y: 4, width: 20, height: 10, borderLeft: 5, borderTop: 2}
  run1: {width: 6, height: 6}
  run2: {width: 8, height: 8}
)");
  // The width and height differ from those of the sprite, so that borders and stretched parts can
  // be told apart in the vertices.
  AssetStore::addFile("window.prefab", R"(
object: window
components:
  - UiSprite: {atlas: $ui/common.atlas, sprite: frame, width: 100, height: 40, pivot: BottomLeft, type: Sliced}
)");
  const auto object = AssetStore::load<Template>("window.prefab")->create(stage.root->transform());
  EXPECT_TRUE(TestStage::takeErrors().empty());
  const auto sprite = object->component<UiSprite>();
  UiGeometry geometry;
  sprite->fill(geometry);
  // Only the left and top borders have a width. The empty columns and rows of the other two
  // produce no quads.
  ASSERT_EQ(geometry.count(), 4 * 4) << "two columns, two rows";
  // Corner 2 lies opposite corner 0 in the first quad: 5 units for the left border, and 40 - 2 up
  // to the top border.
  EXPECT_EQ(geometry.vertices[2], Vector3(5, 38, 0));
  // The atlas counts y from the top and texture coordinates from the bottom: 32 - 4 - 10 = 18. The
  // inner corner lies at 10 + 5 across and 18 + 10 - 2 = 26 up.
  EXPECT_EQ(geometry.uvs[0], Vector2(10.0f / 64, 18.0f / 32));
  EXPECT_EQ(geometry.uvs[2], Vector2(15.0f / 64, 26.0f / 32));

  const auto animation = object->addComponent<UiSpriteAnimation>();
  animation->setFrames({"run1", "run2"});
  animation->framesPerSecond = 10;
  // At ten pictures a second each lasts 0.1 seconds. The times add up to 0.01, 0.11 and 0.21, well
  // clear of the moments of change, and the third shows that it starts over.
  stage.frame(0.01);
  EXPECT_EQ(sprite->spriteName(), "run1");
  stage.frame(0.1);
  EXPECT_EQ(sprite->spriteName(), "run2");
  // The widget takes the size of the picture it shows, in place of its former 100.
  EXPECT_EQ(sprite->width(), 8);
  stage.frame(0.1);
  EXPECT_EQ(sprite->spriteName(), "run1");

  // Atlas names are resolved through this hook. An unknown sprite name is no error: the atlas is
  // found and the sprite data stays null.
  UiLookup::current().atlas = [&](const std::string& name) {
    return name == "common" ? sprite->atlas() : Ptr<UiAtlas>();
  };
  const auto named = stage.add<UiSprite>("named");
  named->setAtlasName("common");
  named->setSpriteName("missing");
  EXPECT_EQ(named->atlas(), sprite->atlas());
  EXPECT_EQ(named->spriteData(), nullptr);
}

TEST_F(Widgets, PicturesAreFilledByTheirType) {
  using Type = UiPicture::Type;
  using Direction = UiPicture::FillDirection;
  const auto picture = stage.addPicture("picture", make<Texture>(40, 40));
  picture->setPivot(UiWidget::Pivot::BottomLeft);
  // Simple and Tiled ignore the amount of 0.5 and cover everything. Tiles of 40 units need three
  // columns and three rows for 100 units, the last ones cut, which makes 9 quads. An amount of 0
  // yields no quads at all.
  const struct {
    Type type;
    Direction direction;
    float amount;
    int quads;
    /// How much of the 100 x 100 units is covered.
    float area;
  } kCases[] = {
      {Type::Simple, Direction::Horizontal, 0.5f, 1, 10'000}, {Type::Tiled, Direction::Horizontal, 0.5f, 9, 10'000},
      {Type::Filled, Direction::Horizontal, 0.25f, 1, 2'500}, {Type::Filled, Direction::Vertical, 0, 0, 0},
      {Type::Filled, Direction::Radial90, 0.5f, 1, 5'000},    {Type::Filled, Direction::Radial180, 0.5f, 2, 5'000},
      {Type::Filled, Direction::Radial360, 0.25f, 2, 2'500},  {Type::Filled, Direction::Radial360, 1, 5, 10'000},
  };
  for (const auto& one : kCases) {
    picture->setType(one.type);
    picture->setFillDirection(one.direction);
    picture->setFillAmount(one.amount);
    // Inverting changes which part is covered but not how much, so the same numbers hold for both.
    for (const bool inverted : {false, true}) {
      picture->setFillsInverted(inverted);
      UiGeometry geometry;
      picture->fill(geometry);
      float area = 0;
      for (int i = 0; i < geometry.count(); ++i) {
        // Adds up the trapezoids between each edge and the x axis; the fourth corner of a quad
        // leads back to its first. For a quad 25 wide and 100 high only the upper edge counts: 25
        // * (100 + 100) / 2 = 2,500. The sign depends on the winding, hence the `abs` below.
        const Vector3 &a = geometry.vertices[i], &b = geometry.vertices[i % 4 == 3 ? i - 3 : i + 1];
        area += (b.x - a.x) * (a.y + b.y) / 2;
      }
      EXPECT_NEAR(std::abs(area), one.area, 0.5f) << static_cast<int>(one.direction) << " " << one.amount;
      EXPECT_EQ(geometry.count(), 4 * one.quads) << static_cast<int>(one.direction) << " " << one.amount;
    }
  }
}

TEST_F(Widgets, BlackMeansWithoutColoursOnAGreyWidget) {
  const auto picture = stage.addPicture("picture", make<Texture>(4, 4));
  const auto brightness = [&] {
    UiGeometry geometry;
    picture->fill(geometry);
    return geometry.colors[0].r;
  };
  picture->setColor(Color::black);
  EXPECT_EQ(brightness(), 0);
  picture->isGray = true;
  // The same black that gave 0 now gives 0.5, so on a grey widget it does not simply multiply the
  // colour away.
  EXPECT_EQ(brightness(), 0.5f);
}

TEST_F(Widgets, GivenCornersReplaceThePicture) {
  const auto picture = stage.addPicture("picture", make<Texture>(4, 4));
  int firstFilled = -1;
  picture->postFill = [&](const Ptr<UiWidget>&, int first, UiGeometry&) { firstFilled = first; };
  // The second list holds indices, four to a quad. A triangle is written by naming one corner
  // twice, here corner 1.
  picture->setShape({{0, 0}, {0, 50}, {50, 0}}, {0, 1, 1, 2}, {Color::red, Color::green, Color::blue});
  UiGeometry geometry;
  // A vertex that is already there shows that `fill` appends: the picture's four follow it, and
  // `postFill` is told 1 as its first.
  geometry.add({}, {}, {});
  picture->fill(geometry);
  ASSERT_EQ(geometry.count(), 5);
  EXPECT_EQ(firstFilled, 1);
  EXPECT_EQ(geometry.vertices[4], Vector3(50, 0, 0));
  EXPECT_EQ(geometry.colors[4], Color::blue);
  // Texture coordinates follow from the place within the widget, which reaches from -50 to 50: (50
  // + 50) / 100 = 1 and (0 + 50) / 100 = 0.5.
  EXPECT_EQ(geometry.uvs[4], Vector2(1, 0.5f));
  // Indices are checked when the shape is given and not at the next fill. With one corner only
  // index 0 exists.
  EXPECT_THROW(picture->setShape({{0, 0}}, {1}, {}), IndexOutOfRange);
}

}  // namespace
}  // namespace engine
