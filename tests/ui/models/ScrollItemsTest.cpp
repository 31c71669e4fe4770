#include <gmock/gmock.h>

#include <random>

#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/testing/TestStage.h"
#include "engine/ui/widgets/UiWidget.h"
#include "resources/instances/LatePlace.h"
#include "ui/ListSight.h"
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

TEST_F(ScrollItems, WhatIsOnItsWayToAnEntryIsNotForTheNext) {
  build(20, ViewDirection::Vertical, ScrollViewShowType::Top);
  const LatePlace first = items->GetItemByIndex(0)->m_trans, third = items->GetItemByIndex(2)->m_trans;
  items->Refresh();
  EXPECT_TRUE(first) << "it still shows the same";
  drag({0, 70}, 4);
  EXPECT_FALSE(first);
  EXPECT_TRUE(third);
}

TEST_F(ScrollItems, EntriesThatAreRemovedLeaveTheView) {
  build(20, ViewDirection::Vertical, ScrollViewShowType::Top);
  items->SetCenter(10);
  EXPECT_EQ(shown(), "7 8 9 10 11 12 13");
  items->SetItemNum(10, Brelm3DScrollViewItems::kFillNothing);
  EXPECT_EQ(shown(), "7 8 9");
  items->Refresh(10);
  EXPECT_EQ(shown(), "6 7 8 9");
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

TEST_F(ScrollItems, ARingThatFitsIntoTheViewKeepsAllItsEntries) {
  data.m_isCircle = true;
  for (const auto showType : {ScrollViewShowType::Left, ScrollViewShowType::Center}) {
    build(4, ViewDirection::Horizontal, showType);
    items->Refresh(3);
    EXPECT_EQ(shown(), "3 0 1 2");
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

  // Nor does one roll on whose finger has come to rest.
  const int index = items->GetIndex();
  items->OnDragStart();
  drag({-120, 0});
  for (int frame = 0; frame < 50; ++frame) stage.frame(), items->Update();
  letGo();
  EXPECT_LE(items->GetIndex(), index + 2);
  EXPECT_EQ(stops, 3);
}

TEST_F(ScrollItems, WhateverIsDoneToAListItShowsWhatItShould) {
  struct Case {
    ViewDirection direction;
    ScrollViewShowType showType;
    bool isCircle, isReverse;
  };
  constexpr auto kVertical = ViewDirection::Vertical, kHorizontal = ViewDirection::Horizontal;
  constexpr int kCounts[] = {0, 1, 2, 5, 9, 10, 27, 50};
  const int rounds = listRounds(60);
  std::minstd_rand chance;
  const auto among = [&](int choices) { return static_cast<int>(chance() % choices); };
  for (const Case& one : {Case{kVertical, ScrollViewShowType::Top, false, false},
                          Case{kVertical, ScrollViewShowType::Bottom, false, false},
                          Case{kVertical, ScrollViewShowType::Center, false, false},
                          Case{kVertical, ScrollViewShowType::Center, false, true},
                          Case{kHorizontal, ScrollViewShowType::Left, false, false},
                          Case{kHorizontal, ScrollViewShowType::Center, false, false},
                          Case{kVertical, ScrollViewShowType::Center, true, false},
                          Case{kVertical, ScrollViewShowType::Center, true, true},
                          Case{kHorizontal, ScrollViewShowType::Center, true, false},
                          Case{kHorizontal, ScrollViewShowType::Left, true, false}}) {
    data.m_isCircle = one.isCircle;
    data.m_isReverse = one.isReverse;
    int count = 10;
    build(count, one.direction, one.showType);
    std::string steps;
    for (int round = 0; round < rounds; ++round) {
      const int what = among(6), entry = count > 0 ? among(count) : 0, way = (among(13) - 6) * 50;
      if (what == 0) {
        count = kCounts[among(std::size(kCounts))];
        items->SetItemNum(count, among(3));
        steps += concat("count ", count, "; ");
      } else if (what == 1) {
        items->Refresh(entry), steps += concat("refresh ", entry, "; ");
      } else if (what == 2) {
        items->SelectIndex(entry + 1), steps += concat("select ", entry, "; ");
      } else {
        items->OnDragStart();
        drag(Vector2::one * static_cast<float>(way), 3);
        items->OnDragEnd();
        for (int frame = 0; frame < 40; ++frame) stage.frame(), items->Update();
        steps += concat("drag ", way, "; ");
      }

      std::vector<SeenEntry> seen;
      for (const auto& item : root->find("items")->children()) {
        if (!item->object()->activeSelf()) continue;
        const Vector3 place = item->localPosition();
        const float along = one.direction == kHorizontal ? place.x : one.isReverse ? place.y : -place.y;
        seen.push_back({std::atoi(item->object()->name().c_str()), 200 + along, 300 + along});
      }
      const std::string missing = missingInList(seen, count, 500, one.isCircle ? ListRest::Ring : ListRest::Loose);
      ASSERT_EQ(missing, "") << "show type " << static_cast<int>(one.showType) << ", direction "
                             << static_cast<int>(one.direction) << (one.isCircle ? ", a ring" : "")
                             << (one.isReverse ? ", upwards" : "") << ", after " << steps;
      if (steps.size() > 400) steps.erase(0, steps.find("; ", steps.size() - 400) + 2);
    }
  }
}

}  // namespace

}  // namespace brelm
