/*
 * Checks where grids and tables place their children by comparing the rounded positions as one
 * line of text. The fixture adds sized widgets below a layout; a test sets the layout's fields and
 * then calls layOut() for a result at once or runs a frame of the stage. Fields and positions
 * carry over from step to step, so the order of the steps counts.
 */
#include <gtest/gtest.h>

#include "engine/ui/UiStage.h"
#include "engine/ui/UiTools.h"
#include "engine/ui/layout/UiGrid.h"
#include "engine/ui/layout/UiTable.h"

namespace engine {
namespace {

class Layouts : public testing::Test {
 protected:
  Ptr<UiWidget> add(const Ptr<UiLayout>& layout, int width, int height) {
    // The name is the number of children so far, "0", "1" and so on, which the grid test sorts by.
    const auto widget = stage.add<UiWidget>(std::to_string(layout->transform()->childCount()), layout->transform());
    widget->setSize(width, height);
    return widget;
  }
  static std::string placesOf(const UiLayout& layout) {
    std::string text;
    for (const Ptr<Transform>& child : layout.transform()->children()) {
      const Vector3& place = child->localPosition();
      text +=
          (text.empty() ? "" : " ") + std::to_string(std::lround(place.x)) + "," + std::to_string(std::lround(place.y));
    }
    return text;
  }

  UiStage stage;
};

TEST_F(Layouts, GridsFillLineByLineAboutTheirPivot) {
  const auto grid = stage.add<UiGrid>("grid");
  grid->cellWidth = 10;
  grid->cellHeight = 20;
  for (int i = 0; i < 5; ++i) add(grid, 5, 5);
  grid->transform()->child(1)->setLocalPosition({0, 0, 7});
  stage.frame();
  EXPECT_EQ(placesOf(*grid), "0,0 10,0 20,0 30,0 40,0") << "it lays out when it starts";
  EXPECT_EQ(grid->transform()->child(1)->localPosition().z, 7);

  const struct {
    UiGrid::Arrangement arrangement;
    UiWidget::Pivot pivot;
    const char* places;
  } cases[] = {
      {UiGrid::Arrangement::Horizontal, UiWidget::Pivot::TopLeft, "0,0 10,0 0,-20 10,-20 0,-40"},
      {UiGrid::Arrangement::Vertical, UiWidget::Pivot::TopLeft, "0,0 0,-20 10,0 10,-20 20,0"},
      {UiGrid::Arrangement::Horizontal, UiWidget::Pivot::Center, "-5,20 5,20 -5,0 5,0 -5,-20"},
      {UiGrid::Arrangement::Horizontal, UiWidget::Pivot::BottomRight, "-10,40 0,40 -10,20 0,20 -10,0"},
  };
  grid->perLine = 2;
  // With two in a line the five places span 10 by 40 when horizontal. The pivot shifts them by its
  // share of that: Center by -5 and 20, BottomRight by -10 and 40.
  for (const auto& one : cases) {
    grid->arrangement = one.arrangement;
    grid->pivot = one.pivot;
    grid->layOut();
    EXPECT_EQ(placesOf(*grid), one.places);
  }

  grid->perLine = 0;
  grid->pivot = UiWidget::Pivot::Left;
  grid->skipsInactive = true;
  grid->transform()->child(0)->object()->setActive(false);
  grid->order = [](const Ptr<Transform>& a, const Ptr<Transform>& b) {
    return a->object()->name() > b->object()->name();
  };
  // Nothing moves before the next frame. Then the inactive child 0 keeps its old -10,40 and the
  // others line up by falling name, from child 4 at 0 to child 1 at 30.
  grid->layOutLater();
  EXPECT_EQ(placesOf(*grid), "-10,40 0,40 -10,20 0,20 -10,0");
  stage.frame();
  EXPECT_EQ(placesOf(*grid), "-10,40 30,0 20,0 10,0 0,0");
}

TEST_F(Layouts, TablesMakeRoomForWhatTheyHold) {
  const auto table = stage.add<UiTable>("table");
  table->columns = 2;
  table->padding = {4, 6};
  add(table, 10, 10);
  const auto wide = add(table, 40, 20);
  add(table, 20, 30);
  wide->setPivot(UiWidget::Pivot::TopLeft);
  // The third widget makes the first column 20 wide, so the second begins at 20 + 4 = 24. The
  // second row begins at -(20 + 6) = -26, and the middle of a widget 30 high lies at -41.
  table->layOut();
  EXPECT_EQ(placesOf(*table), "5,-5 24,0 10,-41");

  table->alignment = UiWidget::Pivot::Center;
  table->pivot = UiWidget::Pivot::BottomRight;
  table->layOut();
  EXPECT_EQ(placesOf(*table), "-54,46 -40,56 -54,15");

  // A widget below the first one reaches out to the left of it.
  const auto inner = stage.add<UiWidget>("inner", table->transform()->child(0));
  inner->setSize(10, 10);
  inner->transform()->setLocalPosition({-30, 0, 0});
  table->pivot = table->alignment = UiWidget::Pivot::TopLeft;
  // The inner widget reaches 35 to the left of the first one's middle, which therefore moves to
  // 35; the column is now 40 wide and the next begins at 44.
  table->layOut();
  EXPECT_EQ(placesOf(*table), "35,-5 44,0 10,-41");
  UiTools::show(inner->transform(), false);
  table->layOut();
  EXPECT_EQ(placesOf(*table), "5,-5 24,0 10,-41") << "hidden by parking it far away";
  UiTools::show(inner->transform(), true);
  table->measuresChildren = false;
  table->layOut();
  EXPECT_EQ(placesOf(*table), "5,-5 24,0 10,-41");

  SceneObject::create("empty", table->transform());
  // The second pass must leave the places as the first one made them.
  for (int i = 0; i < 2; ++i) table->layOut();
  EXPECT_EQ(placesOf(*table), "5,-5 24,0 10,-41 24,-26") << "what shows nothing has a place, too";
}

}  // namespace
}  // namespace engine
