#include <gmock/gmock.h>

#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/testing/TestStage.h"
#include "engine/ui/widgets/UiWidget.h"
#include "ui/models/lists/Brelm3DScrollViewItems.h"

namespace brelm {

namespace {

/// Items of 100 by 100 in a view of 500 by 500.
struct ScrollItems : testing::Test {
  void build(int count, ViewDirection direction, ScrollViewShowType showType) {
    data.m_itemNum = count;
    data.m_dir = direction;
    data.m_showType = showType;
    data.m_itemGo = SceneObject::create("template");
    data.m_itemGo->addComponent<UiWidget>();
    data.m_itemGo->setActive(false);
    data.m_initCB = [](const Ptr<Transform>& item, int index, const Ptr<UIEventData>&) {
      item->object()->setName(concat(index));
    };
    data.m_RollStopCB = [this] { ++stops; };
    root = SceneObject::create("area")->transform();
    items = make<Brelm3DScrollViewItems>(root, Vector2(500, 500), data, 21);
    items->InitItems();
  }

  /// What the items were filled with, from the left or from the top.
  std::string shown() const {
    List<Ptr<Transform>> all = root->find("items")->children();
    all.removeIf([](const auto& item) { return !item->object()->activeSelf(); });
    const auto along = [](const auto& item) { return item->localPosition().x - item->localPosition().y; };
    all.sort([&](const auto& a, const auto& b) { return along(a) < along(b); });
    std::vector<std::string> names;
    for (const auto& item : all) names.push_back(item->object()->name());
    return joinText(names, " ");
  }

  Vector3 placeOf(int index) const { return items->GetItemByIndex(index)->m_trans->localPosition(); }

  void drag(const Vector2& step, int times = 1) {
    while (times-- > 0) items->OnDrag(step, Brelm3DScrollViewItems::kFillNew);
  }

  TestStage stage;
  Brelm3DScrollViewData data;
  Ptr<Transform> root;
  Ptr<Brelm3DScrollViewItems> items;
  int stops = 0;
};

TEST_F(ScrollItems, AListStopsAtBothEndsAndMakesNoMoreItemsThanItShows) {
  build(1000, ViewDirection::Vertical, ScrollViewShowType::Top);
  EXPECT_EQ(shown(), "0 1 2 3 4 5");
  drag({0, -30});
  EXPECT_EQ(placeOf(0).y, 200);
  drag({0, 33.3f}, 10);
  items->DragToEnd();
  EXPECT_NEAR(placeOf(999).y, -200, 0.01f);
  EXPECT_TRUE(items->IsDragToEnd());
  EXPECT_LE(root->find("items")->childCount(), 7);

  items->SetCenter(2);
  drag({0, 70});
  drag({0, -60}, 5);
  EXPECT_EQ(placeOf(0).y, 200);
}

TEST_F(ScrollItems, AHorizontalListIsDraggedToItsFirstEntryAndStaysFull) {
  build(30, ViewDirection::Horizontal, ScrollViewShowType::Left);
  drag({-37, 0}, 30);
  items->DragToEnd();
  EXPECT_EQ(shown(), "0 1 2 3 4 5");
  EXPECT_NEAR(placeOf(0).x, -200, 0.01f);
}

TEST_F(ScrollItems, EntriesThatAreRemovedLeaveTheView) {
  build(20, ViewDirection::Vertical, ScrollViewShowType::Top);
  items->SetCenter(10);
  EXPECT_EQ(shown(), "7 8 9 10 11 12 13");
  items->SetItemNum(10, Brelm3DScrollViewItems::kFillNothing);
  EXPECT_EQ(shown(), "7 8 9");
  items->Refresh(10);
  EXPECT_EQ(shown(), "9");
  items->SetItemNum(0, Brelm3DScrollViewItems::kFillNothing);
  items->DragToEnd();
  EXPECT_EQ(shown(), "");
}

TEST_F(ScrollItems, ARingGoesOnPastItsLastEntryInEveryDirection) {
  struct Case {
    ViewDirection direction;
    bool isReverse;
    Vector2 step;
    const char* shown;
  };
  for (const Case& one : {Case{ViewDirection::Horizontal, false, {-41, 0}, "6 7 8 9 0 1"},
                          Case{ViewDirection::Horizontal, false, {41, 0}, "9 0 1 2 3 4"},
                          Case{ViewDirection::Vertical, false, {0, 41}, "6 7 8 9 0 1"},
                          Case{ViewDirection::Vertical, false, {0, -41}, "9 0 1 2 3 4"},
                          Case{ViewDirection::Vertical, true, {0, -41}, "1 0 9 8 7 6"},
                          Case{ViewDirection::Vertical, true, {0, 41}, "4 3 2 1 0 9"}}) {
    data.m_isCircle = true;
    data.m_isReverse = one.isReverse;
    build(10, one.direction, ScrollViewShowType::Center);
    drag(one.step, 8);
    items->DragToEnd();
    EXPECT_EQ(shown(), one.shown);
  }
}

TEST_F(ScrollItems, ARingSelectsByTurningItsEntriesThroughTheItems) {
  data.m_isCircle = data.m_needScale = true;
  build(10, ViewDirection::Horizontal, ScrollViewShowType::Center);
  items->SelectIndex(2);
  EXPECT_EQ(shown(), "8 9 0 1 2 3 4");
  const Ptr<Transform> biggest = items->GetItemByIndex(items->GetBigItemIndex())->m_trans;
  EXPECT_EQ(biggest->object()->name(), "1");
  EXPECT_EQ(biggest->localScale().x, 1.25f);
  EXPECT_EQ(biggest->object()->component<UiWidget>()->depth, 1250);
  EXPECT_EQ(stops, 1);
}

TEST_F(ScrollItems, AFastDragRollsOnAndASlowOneSnapsInWholeSteps) {
  build(100, ViewDirection::Horizontal, ScrollViewShowType::Center);
  const auto letGo = [&] {
    items->OnDragEnd();
    for (int frame = 0; frame < 100; ++frame) stage.frame(), items->Update();
  };
  drag({-25, 0}, 2);
  letGo();
  EXPECT_EQ(placeOf(51).x, -30);
  EXPECT_EQ(stops, 1);
  drag({-120, 0});
  letGo();
  EXPECT_GT(items->GetIndex(), 58);
  EXPECT_EQ(stops, 2);
}

}  // namespace

}  // namespace brelm
