/*
 * Checks chats, paragraphs, a long text, a carousel, a ring of reused children and a hexagon map.
 * Each is built from nodes, driven by touches or direct calls, and compared with places that
 * follow from heights and gaps once it has had its frames. Places count from the middle with y
 * upwards, so a view of 300 reaches from 150 to -150. Callbacks leave notes, from Lua or from C++.
 * Some of them throw on purpose, and takeErrors() then shows that the failure was reported while
 * the other entries were still handled.
 */
#include "core/events/EventSys.h"
#include "engine/ui/layout/UiWrapContent.h"
#include "engine/ui/tweens/Tween.h"
#include "engine/ui/widgets/UiPanel.h"
#include "resources/instances/LatePlace.h"
#include "ui/lists/UIScrollAnimationList.h"
#include "ui/lists/UIWrapContentEx.h"
#include "ui/lists/pooled/BrelmNewChatScrollView.h"
#include "ui/widgets/WidgetStage.h"

namespace brelm {
namespace {

/// A chat whose lines are of two heights.
constexpr char kChat[] = R"(
  - {object: chat, components: [{BoxCollider: {size: [300, 300, 0]}}, {BrelmNewChatScrollView: {}}]}
  - {object: Line, active: false, components: [{BoxCollider: {size: [300, 50, 0]}}]}
  - {object: Tall, active: false, components: [{BoxCollider: {size: [300, 90, 0]}}]}
)";

struct Lists : WidgetStage, testing::Test {};

TEST_F(Lists, ChatStacksLinesOfAnyHeight) {
  open(kChat);
  // `count` is set before the refresh, so that the assert in the item callback measures each index
  // against the new number. `kinds` picks the template of a line, and tests change it before they
  // have that line refreshed.
  script(R"(
    chat, kinds = part('chat', 'BrelmNewChatScrollView'), {}
    chat:Init(classes.ViewDirection.Vertical)
    chat:AddItem(node('Line').object, function(_, index) assert(index < count) end, function(_, index) note(index) end)
    chat:AddItem(node('Tall').object)
    chat:SetGetItemNameCallback(function(index) return kinds[index] or 'Line' end)
    function refresh(n, ...) count = n chat:RefreshScroll(n, ...) end
    refresh(100, true, 20))");
  const auto chat = part<BrelmNewChatScrollView>("chat");
  const auto line = [&](int index) { return placeOf(concat("UseItems/Line_", index)); };
  stage.frame();
  EXPECT_THAT(line(20), IsAt(0, 125));
  EXPECT_EQ(chat->GetFirstUsedItemIndex(), 19);
  tap({0, 75});
  EXPECT_EQ(notes(), "21");

  script("kinds[21] = 'Tall' chat:RefreshItemByIndex(21) chat:RefreshItemByIndex(90)");
  EXPECT_THAT(placeOf("Tall_21"), IsAt(0, 55));
  EXPECT_THAT(line(22), IsAt(0, -15));

  // A reader at the end sees a new line, and one that grows or shrinks; one who has scrolled back stays, unless his
  // lines are gone.
  script("chat:SetIsReverse(true) refresh(100, true, 0) refresh(101, false, 0)");
  stage.frame();
  EXPECT_THAT(line(100), IsAt(0, -125));
  script("kinds[99] = 'Tall' chat:RefreshItemByIndex(99)");
  stage.frame();
  EXPECT_THAT(line(100), IsAt(0, -125, 0.1));
  script("kinds[99] = nil chat:RefreshItemByIndex(99)");
  stage.frame();
  EXPECT_THAT(line(100), IsAt(0, -125, 0.1));
  // What is under a finger stays there, also beyond the end.
  const Vector2 below = pull({0, -125}, {0, 600}, 60);
  // Of the pulled 600 only 90 take effect, three tenths of the 300 high view: -125 + 90 = -35.
  EXPECT_THAT(line(100), IsAt(0, -35, 1));
  script("kinds[99] = 'Tall' chat:RefreshItemByIndex(99)");
  stage.frame();
  EXPECT_THAT(line(100), IsAt(0, -35, 1));
  touch(TouchPhase::Ended, below);
  run(2);
  EXPECT_THAT(line(100), IsAt(0, -125, 4));
  script("kinds[99] = nil chat:RefreshItemByIndex(99)");
  stage.frame();
  drag({0, 0}, {0, -500});
  script("refresh(102, false, 0)");
  stage.frame();
  EXPECT_THAT(line(90), IsAt(0, -125, 0.1));
  EXPECT_LE(chat->GetAllUsedItems().count(), 9);
  script("refresh(2, false, 0)");
  stage.frame();
  EXPECT_EQ(chat->GetLastUsedItemIndex(), 1);
  // Two lines of 50 do not fill the view, so they stand at its upper edge even in a reversed chat:
  // 150 - 25.
  EXPECT_THAT(line(0), IsAt(0, 125));

  // The rubber band ends at three tenths of the view.
  const Vector2 finger = pull({0, 0}, {0, -600}, 60);
  EXPECT_THAT(line(0), IsAt(0, 35, 1));
  touch(TouchPhase::Ended, finger);
  run(2);
  EXPECT_THAT(line(0), IsAt(0, 125, 4));

  // Five lines nearly fill the view. Pulled up until the first are gone, they come back to their start.
  script("refresh(5, true, 0)");
  const Vector2 above = pull({0, 0}, {0, 600}, 2);
  // The two large moves carry the first line out of use, so the way back to the start has to be
  // found without having that line at hand.
  EXPECT_GT(chat->GetFirstUsedItemIndex(), 0);
  stage.frames(2, 1);
  touch(TouchPhase::Ended, above);
  run(3);
  EXPECT_THAT(line(0), IsAt(0, 125, 4));
}

TEST_F(Lists, AFingerStopsAChatAndLeavesItWhereItWas) {
  open(kChat);
  script(R"(
    chat, kinds = part('chat', 'BrelmNewChatScrollView'), {}
    chat:Init(1)
    chat:SetIsReverse(true)
    chat:AddItem(node('Line').object)
    chat:AddItem(node('Tall').object)
    chat:SetGetItemNameCallback(function(index) return kinds[index] or 'Line' end)
    chat:RefreshScroll(100, true, 0))");
  stage.frame();

  // The last line grows under a reader's finger, and another one comes.
  touch(TouchPhase::Began, {0, -75});
  script("kinds[99] = 'Tall' chat:RefreshItemByIndex(99) chat:RefreshScroll(101, false, 0)");
  stage.frame();
  EXPECT_THAT(placeOf("Line_98"), IsAt(0, -75));
  touch(TouchPhase::Ended, {0, -75});
  stage.frame();
  EXPECT_THAT(placeOf("Line_100"), IsAt(0, -125, 1));

  const auto flick = [&] { touch(TouchPhase::Ended, pull({0, 75}, {0, -200})), stage.frame(); };
  flick();
  touch(TouchPhase::Began, {0, -75});
  const float held = node("UseItems")->localPosition().y;
  stage.frames(5);
  // Compared exactly, since a finger that is down must stop the glide altogether and not merely
  // slow it.
  EXPECT_EQ(node("UseItems")->localPosition().y, held) << "the finger is on another line than the one that was flicked";
  touch(TouchPhase::Ended, {0, -75});

  flick();
  script("chat:RefreshScroll(100, true, 0)");
  run(1);
  EXPECT_THAT(placeOf("Tall_99"), IsAt(0, -105, 1)) << "filled anew, it does not glide on";
}

TEST_F(Lists, ParagraphsAndLongTextsScroll) {
  open(R"(
  - object: story
    components:
      - UiPanel: {clip: Soft, baseRegion: [0, 0, 200, 200], depth: 1}
      - VariableScrollView: {}
      - BrelmDynamicTweenParam: {useType: 3, paramUsage: Add, paramList: [{duration: 0.5, delay: 0.25}]}
  - object: Text
    active: false
    components: [{BoxCollider: {}}, {UiWidget: {width: 200, resizesCollider: true}}, {TweenAlpha: {from: 0.5, useType: 3}}]
  - {object: Gap, active: false, components: [{UiWidget: {width: 200, height: 20}}]}
  - object: rules
    pos: [400, 0, 0]
    components: [{BoxCollider: {size: [200, 200, 0]}}]
  - {object: long, pos: [400, -400, 0], components: [{UiWidget: {width: 200, height: 1000}}, {BoxCollider: {size: [200, 1000, 0]}}]}
)");
  script(R"(
    story = part('story', 'VariableScrollView')
    story:Init(1)
    story:AddItemPrefab(node('Text').object, function(item, index) item.object:component('UiWidget').height = 100 + 100 * index end,
                        function(_, index, group) note(index, group) end)
    story:AddScrollItem(node('Gap'), nil, 1)
    story:AddScrollItem('Text', 3, 4))");
  stage.frames(2);
  // The gap takes the first 20 below the upper edge at 100. Text 0 is 100 high and reaches from 80
  // to -20, and text 1, which is 200 high, follows down to -220.
  EXPECT_THAT(placeOf("Text_0"), IsAt(0, 30));
  EXPECT_THAT(placeOf("Text_1"), IsAt(0, -120));
  drag({0, 30}, {0, 150});
  tap({0, 0});
  // The drag has brought text 1 to -120 + 150 = 30, where it covers the middle. The 4 is the group
  // it was added with.
  EXPECT_EQ(notes(), "1:4");

  script("story:PlayTween(1) story:PlayTween(1) story:PlayTween(2)");
  EXPECT_EQ(part<Tween>("Text_0")->duration, 1.5f);
  // The tween was played more than once, and yet the delay is 0.25 and not 0.5: the parameters may
  // be added to an item's tween only once.
  EXPECT_EQ(part<Tween>("Text_0")->delay, 0.25f);
  // The last call passed 2, which leaves the tween running backwards.
  EXPECT_LT(part<Tween>("Text_0")->step(), 0);

  script("story:RefreshAll() story:AddScrollItem('Text', 1, 0)");
  stage.frames(2);
  EXPECT_THAT(placeOf("Text_0"), IsAt(0, 50));
  // The first filling made one gap and three texts. The count is still four, so the new text has
  // taken over an item that was there instead of adding one.
  EXPECT_EQ(node("tableRoot")->childCount(), 4);

  script("rules = classes.BrelmTextScroll.InitScrollViewContent(node('rules').object, node('long'))");
  stage.frame();
  drag({400, 0}, {0, 300});
  // The text is 1000 high and starts at -400, with its upper edge at that of the view: -400 + 500
  // = 100. The drag of 300 takes it to -100.
  EXPECT_THAT(placeOf("long"), IsAt(400, -100, 0.1));
  script("rules:RefreshPos()");
  EXPECT_THAT(placeOf("long"), IsAt(400, -400));
  EXPECT_THAT(part<UiPanel>("rules")->clipOffset, IsAt(0, 0));
}

TEST_F(Lists, CarouselCentresAndGoesRound) {
  open(R"(
  - object: wheel
    components:
      - UiPanel: {clip: Soft, baseRegion: [0, 0, 200, 400], depth: 1}
      - UiScrollView: {movement: Vertical, keepsContentInside: false}
      - UIScrollAnimationList: {isLoop: true, alphaValue: 1}
    children:
      - object: content
        components: [{UiGrid: {perLine: 1, cellHeight: 100}}]
        children: [{object: leftover}]
      - {object: Item, components: [{UiWidget: {}}, {BoxCollider: {size: [100, 100, 0]}}, {UiDragScrollView: {}}]}
)");
  const auto wheel = part<UIScrollAnimationList>("wheel");
  const auto noting = [](const char* what) {
    return [what](const Ptr<Transform>& item, int) { TestStage::note(what + item->object()->name()); };
  };
  const auto failing = [](const Ptr<Transform>&, int index) {
    if (index == 3) throw InvalidArgument("the third has no picture");
  };
  wheel->OnInit(failing, noting("+"), noting("-"));
  wheel->OnRefresh(8);
  wheel->OnRefresh(6);
  EXPECT_EQ(TestStage::takeErrors().size(), 2u) << "and the other entries are there all the same";
  EXPECT_FALSE(isShown("item_6"));
  EXPECT_NEAR(node("item_1")->localScale().x, 0.76, 0.001);
  // Half of a full-sized item is 50 and half of one at 0.76 is 38. Together they make 88, so the
  // shrunken neighbour touches the one in the middle instead of keeping the grid's distance of
  // 100.
  EXPECT_THAT(placeOf("item_1"), IsAt(0, -88));

  wheel->JumpToCenter(1);
  // After the second refresh the items are 0 to 5. A jump to 6 must be ignored and leave the one
  // before it in force.
  wheel->JumpToCenter(6);
  run(2);
  EXPECT_THAT(placeOf("item_1"), IsAt(0, 0, 1));
  drag({0, 0}, {0, 290});
  run(3);
  // Items 2 and 3 pass the middle without a call. Only the one that leaves it and the one that
  // comes to rest there are reported.
  EXPECT_EQ(TestStage::takeCalls(), "+item_1 -item_1 +item_4");
  EXPECT_THAT(placeOf("item_4"), IsAt(0, 0, 1));
  // With item 4 in the middle the list goes on past its end: 5 comes below it, and 0 below 5.
  EXPECT_LT(placeOf("item_0").y, placeOf("item_5").y);
}

TEST_F(Lists, WrapContentReportsEachEntryOnce) {
  // Numbers wrap into 1 to 5. Zero and -5 give 5 just as 5 itself does, so the result can serve as
  // an entry counted from one.
  for (const auto& [number, wrapped] : {std::pair(1, 1), {5, 5}, {6, 1}, {0, 5}, {-1, 4}, {-4, 1}, {-5, 5}})
    EXPECT_EQ(UIWrapContentEx::FormatNum(5, number), wrapped);

  show(R"(
  - object: view
    components: [{UiPanel: {clip: Soft, baseRegion: [100, 0, 300, 100]}}, {UiScrollView: {}}]
    children: [{object: ring, components: [{UIWrapContentEx: {loopCnt: 2}}], children: [{object: a}, {object: b}, {object: c}]}]
)");
  // `wrapIndex` is the child's place in the ring and `index` the entry it shows, both from one.
  // With three children for two entries, `c` in place 3 shows entry 1 again. The callback fails
  // for the second place, and `c` must be reported nevertheless.
  part<UIWrapContentEx>("ring")->onScroll = [](const Ptr<SceneObject>& child, int wrapIndex, int index) {
    TestStage::note(concat(child->name(), wrapIndex, index));
    if (wrapIndex == 2) throw InvalidArgument("the second has no picture");
  };
  stage.frame();
  EXPECT_EQ(TestStage::takeCalls(), "a11 b22 c31");
  EXPECT_EQ(TestStage::takeErrors().size(), 1u);
  part<UiWrapContent>("ring")->reset();
  // After the reset each child still shows the same entry, so there is nothing new to report.
  EXPECT_EQ(TestStage::takeCalls(), "");

  const LatePlace place = node("ring/a");
  part<UiWrapContent>("ring")->onInitializeItem(node("ring/a")->object(), 0, 1);
  EXPECT_EQ(TestStage::takeCalls(), "a12");
  EXPECT_FALSE(place) << "what is on its way to the former entry is not for this one";
}

TEST_F(Lists, HexagonMapPansAndZooms) {
  open(R"(
  - object: map
    components: [{BrelmHexagonGridView: {}}]
    children:
      - object: cells
        components: [{BoxCollider: {size: [1000, 600, 0]}}]
        children: [{object: cell}, {object: ground, components: [{UiWidget: {}}, {BoxCollider: {size: [1000, 600, 0]}}]}]
)");
  script(R"(
    part('map', 'BrelmHexagonGridView'):Init(node('map/cells'), 1, 19, 53, classes.Vector2(-500, -350), 1)
    local cube = W.HexagonGridView_SetPosition(node('map/cells/cell'), 38)
    note(cube.x, cube.y, cube.z))");
  // The three cube coordinates of a cell add up to zero, here 2 - 1 - 1.
  EXPECT_EQ(notes(), "2.0:-1.0:-1.0");
  // The cell is 91.8 to the right of the origin passed to Init(), which is 53 times the square
  // root of three: -500 + 91.8 = -408.2.
  EXPECT_THAT(node("cell")->localPosition(), IsAt(-408.2, -350));
  EventSys::AddHandler(EEventType::HexagonGrid_ScaleStart, [](auto&, auto&) { TestStage::note("start"); });
  EventSys::AddHandler(EEventType::HexagonGrid_ScaleEnd, [](auto&, auto&) { TestStage::note("end"); });
  const Ptr<Transform> cells = node("cells");

  drag({0, 0}, {100, 0});
  // At scale 1 nothing of the map hangs over its area, so there is no room to pan.
  EXPECT_THAT(cells->localPosition(), IsAt(0, 0));

  // Two fingers on one point are no pinch.
  touch(TouchPhase::Began, {0, 0}, 0);
  touch(TouchPhase::Began, {0, 0}, 1);
  // The distance between the fingers is zero here and cannot serve as the measure that later
  // distances are divided by.
  EXPECT_THAT(cells->localScale(), IsAt(1, 1));
  touch(TouchPhase::Ended, {0, 0}, 1);
  touch(TouchPhase::Began, {100, 0}, 1);
  touch(TouchPhase::Moved, {150, 0}, 1);
  // The fingers were 100 apart and are now 150 apart, which makes a scale of 1.5.
  EXPECT_THAT(cells->localScale(), IsAt(1.5, 1.5));
  touch(TouchPhase::Ended, {150, 0}, 1);
  touch(TouchPhase::Ended, {0, 0}, 0);
  run(0.2);
  EXPECT_EQ(TestStage::takeCalls(), "start end");

  // This finger is lifted outside of the area, and must not count for the next one's pan.
  drag({0, 0}, {600, 0});
  // At a scale of 1.5 the map is 1500 wide and hangs over by 250 on each side, so the pull of 600
  // ends there.
  EXPECT_THAT(cells->localPosition(), IsAt(250, 0));
  touch(TouchPhase::Began, {0, 0}, 1);
  touch(TouchPhase::Moved, {-100, 0}, 1);
  touch(TouchPhase::Ended, {-100, 0}, 1);
  // A plain pan: 250 - 100. Had the first finger still been counted, this one would have been the
  // second of a pinch.
  EXPECT_THAT(cells->localPosition(), IsAt(150, 0));

  Input::turn("Mouse ScrollWheel", 0.9f);
  stage.frame();
  EXPECT_THAT(cells->localScale(), IsAt(2, 2));
}

TEST_F(Lists, ChatRunsSidewaysToo) {
  open(R"(
  - {object: chat, components: [{BoxCollider: {size: [300, 100, 0]}}, {BrelmNewChatScrollView: {}}]}
  - {object: Word, active: false, components: [{BoxCollider: {size: [50, 100, 0]}}]}
)");
  // `wide` names the entry that is 90 instead of 50 wide. `last` names one whose filling refills
  // the chat with a single entry from inside the callback. It is cleared first, so that this
  // happens once.
  script(R"(
    chat = part('chat', 'BrelmNewChatScrollView')
    chat:Init(classes.ViewDirection.Horizontal)
    chat:AddItem(node('Word').object, function(item, index)
      item.object:component('BoxCollider').size = classes.Vector3(index == wide and 90 or 50, 100, 0)
      if index == last then last = nil chat:RefreshScroll(1, true, 0) end
    end)
    chat:SetGetItemNameCallback(function() return 'Word' end)
    chat:RefreshScroll(20, true, 0))");
  const auto word = [&](int index) { return placeOf(concat("UseItems/Word_", index)); };
  stage.frame();
  EXPECT_THAT(word(0), IsAt(-125, 0));
  script("wide = 1 chat:RefreshItemByIndex(1)");
  // Word 1 keeps its left edge at -100 and is 90 wide now, so its middle is at -55. Word 2 then
  // begins at -10 and has its middle at 15.
  EXPECT_THAT(word(1), IsAt(-55, 0));
  EXPECT_THAT(word(2), IsAt(15, 0));

  const Vector2 finger = pull({0, 0}, {600, 0}, 60);
  EXPECT_THAT(word(0), IsAt(-35, 0, 1));
  touch(TouchPhase::Ended, finger);
  run(2);
  // Twenty words with the wide one make 1040, of which 740 are hidden. One pull of 500 would not
  // reach the end, so there are two.
  for (int i = 0; i < 2; ++i) touch(TouchPhase::Ended, pull({0, 0}, {-500, 0}, 50));
  run(2);
  EXPECT_THAT(word(19), IsAt(125, 0, 4));

  script("last = 19 chat:RefreshItemByIndex(19)");
  stage.frame();
  EXPECT_THAT(word(0), IsAt(-125, 0));
  // The refresh of word 19 was still under way when the chat was filled with one entry. It must
  // not put its own item back into use afterwards.
  EXPECT_EQ(node("UseItems")->childCount(), 1);
}

}  // namespace
}  // namespace brelm
