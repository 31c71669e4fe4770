/*
 * Exercises BrelmScrollView with touches and Lua callbacks: reused items, springs at both ends,
 * jumps, tweens, and letting go of scripts. A list is filled, moved by drag(), pull() or a script,
 * given some frames, and its items are then compared with places that follow from the cell sizes.
 * Callbacks report through `note`, and notes() hands over what has come and forgets it, so each
 * check sees only what is new. Calls that jump count items from one, while names and callbacks
 * count from zero: item 1000 is Cell_999.
 */
#include "engine/script/ScriptEnvironment.h"
#include "engine/ui/widgets/UiWidget.h"
#include "resources/instances/LatePlace.h"
#include "ui/lists/pooled/BrelmScrollView.h"
#include "ui/widgets/WidgetStage.h"

namespace brelm {
namespace {

/// A view of 300 by 400 with cells of 100 by 100, and a wide heading.
constexpr char kGridList[] = R"(
  - {object: list, components: [{BoxCollider: {size: [300, 400, 0]}}, {BrelmScrollView: {}}]}
  - {object: Cell, active: false}
  - {object: Head, active: false, components: [{BoxCollider: {size: [300, 50, 0]}}]}
)";

struct GridList : WidgetStage, testing::Test {
  void fill(int count, const char* direction = "Vertical") {
    open(kGridList);
    // The item callback is silent unless a test sets `loud`, because it runs for each cell that
    // comes into use and would bury the clicks. All of it is passed to Init() before the first
    // refresh, which already needs it.
    script(concat(R"(
      list = part('list', 'BrelmScrollView')
      list:Init(node('Cell').object, function(item, index, group) if loud then note(index) end end,
                function(_, index) note('click', index) end, nil, classes.ViewDirection.)",
                  direction, R"()
      list:RefreshScroll()",
                  count, ", true, -1, false, false)"));
    stage.frame();
    list = part<BrelmScrollView>("list");
  }
  std::pair<int, int> used() const { return {list->GetFirstUsedItemIndex(), list->GetLastUsedItemIndex()}; }
  // Looks beneath UseItems, so that a parked cell is not mistaken for one in use.
  Vector2 cell(int index) const { return placeOf(concat("UseItems/Cell_", index)); }

  Ptr<BrelmScrollView> list;
};

TEST_F(GridList, FollowsTheFingerWithAFewItems) {
  fill(1000);
  EXPECT_THAT(cell(0), IsAt(-100, 150));
  // Three cells make a row, from the top left. Item 5 is in row 1 and column 2, so x is -100 + 200
  // and y is 150 - 100.
  EXPECT_THAT(cell(5), IsAt(100, 50));
  script("list:SetPressedItemCallback('Cell', function(_, index, down) note('press', index, down) end)");
  tap({100, 50});
  EXPECT_EQ(notes(), "press:5:true press:5:false click:5");

  // The item under the finger is parked and used again on the way.
  script("list:SetPressedItemCallback('Cell', nil)");
  drag({0, 150}, {0, 1050});
  EXPECT_EQ(notes(), "");
  // Item 33 begins row 11. That row was at 150 - 1100 = -950 and has come up by 1050.
  EXPECT_THAT(cell(33), IsAt(-100, 100, 0.1));
  // Rows 10 to 14 are at least partly in view, and one more is kept on either side. Rows 9 to 15
  // are the items 27 to 47, so 21 cells do for a thousand entries.
  EXPECT_EQ(used(), std::pair(27, 47));
  EXPECT_LE(node("UseItems")->childCount() + node("UnuseItems")->childCount(), 21);
  tap({0, 100});
  EXPECT_EQ(notes(), "click:34");

  script("loud = true");
  drag({0, 0}, {0, -100});
  // Going back by 100 brings row 8 into use above the view. Rows that were in use already are not
  // filled again.
  EXPECT_EQ(notes(), "24 25 26");
  // Row 15 was parked by that drag, so item 47 is not in use and its callback stays silent.
  script("list:RunInitCallBackByName('Cell', 30) list:RunInitCallBackByName('Cell', 47) loud = false");
  EXPECT_EQ(notes(), "30");

  // A flick carries on, and comes to rest.
  const float before = node("UseItems")->localPosition().y;
  touch(TouchPhase::Ended, pull({0, 0}, {0, 200}));
  run(2);
  // The pull itself accounts for 200, and what is beyond that comes from the glide.
  EXPECT_GT(node("UseItems")->localPosition().y, before + 250);

  // Past either end it springs back. The last line keeps its columns.
  script("list:ScrollCameraImmediately('Cell', 1000, false)");
  drag({0, 0}, {0, 150});
  run(2);
  // Item 999 is alone in the last row. It has to stay in the first column, with its row at the
  // lower edge: -200 + 50.
  EXPECT_THAT(cell(999), IsAt(-100, -150, 1));
  script("list:RefreshScroll(4, true, -1, false, false)");
  stage.frame();
  drag({0, -100}, {0, 150});
  run(2);
  EXPECT_THAT(cell(0), IsAt(-100, 150, 1));

  script("list:SetCanDrogOut(false) list:RefreshScroll(15, true, -1, false, false)");
  stage.frame();
  const Vector2 finger = pull({0, 0}, {0, 300});
  // Five rows are 500 high and 400 fit, so only 100 of the pulled 300 may take effect, even while
  // the finger is still down: 150 - 400 + 100 = -150.
  EXPECT_THAT(cell(14), IsAt(100, -150, 0.1));
  touch(TouchPhase::Ended, finger);
}

TEST_F(GridList, WhatIsOnItsWayToAnEntryIsNotForTheNext) {
  fill(3);
  const LatePlace place = node("UseItems/Cell_1");
  ASSERT_TRUE(place);
  script("list:RefreshScroll(2, true, -1, false, false)");
  // The refresh gives Cell_1 to a new entry. A place taken for the former one no longer holds,
  // although an item of that name is there again.
  EXPECT_FALSE(place);
  EXPECT_TRUE(LatePlace(node("UseItems/Cell_1")));
}

TEST_F(GridList, ComesBackToItsEndsHoweverItIsPulledPastThem) {
  open(R"(
  - {object: list, components: [{BoxCollider: {size: [300, 300, 0]}}, {BrelmScrollView: {}}]}
  - {object: Row, active: false, components: [{BoxCollider: {size: [300, 20, 0]}}]}
)");
  script(R"(
    list = part('list', 'BrelmScrollView')
    list:Init(node('Row').object, nil, nil, nil, 1)
    list:RefreshScroll(80, true, -1, false, false))");
  stage.frame();
  // The moment of the release is shifted by one frame at a time, so that an error which depends on
  // how far the stretching has come cannot slip through. At rest the last row of 20 is at -150 +
  // 10 = -140.
  for (int held = 38; held < 46; ++held) {
    script("list:ScrollCameraImmediately('Row', 80, false)");
    const Vector2 finger = pull({0, 0}, {0, 240});
    stage.frames(held);
    touch(TouchPhase::Ended, finger);
    run(2);
    EXPECT_THAT(placeOf("Row_79"), IsAt(0, -140, 0.1)) << "held for " << held << " frames";
  }

  script("list:RefreshScroll(3, true, -1, false, false)");
  stage.frame();
  touch(TouchPhase::Ended, pull({0, 0}, {0, 200}));
  run(3);
  EXPECT_THAT(placeOf("Row_0"), IsAt(0, 140, 0.1)) << "flicked";

  const Vector2 finger = pull({0, 0}, {0, 200});
  root->object()->setActive(false);
  // The list is inactive when the finger goes up, so it cannot be counted on to notice. Once it is
  // active again it has to come back to its end all the same.
  touch(TouchPhase::Ended, finger);
  root->object()->setActive(true);
  run(2);
  EXPECT_THAT(placeOf("Row_0"), IsAt(0, 140, 0.1)) << "its page was hidden under the finger";

  drag({0, 0}, {0, 200});
  root->setLocalPosition({0, 5000, 0});
  run(2);
  root->setLocalPosition({});
  stage.frame();
  EXPECT_THAT(placeOf("Row_0"), IsAt(0, 140, 0.1)) << "its window was parked while it sprang back";
}

TEST_F(GridList, GrowsAndSurvivesItsScripts) {
  fill(30);
  script(R"(
    list:ScrollCameraImmediately('Cell', 30, false)
    list:AddItem(node('Head').object, function(_, index, group) note('head', index, group) end)
    list:AddScrollItem('Head', 1, false, 7)
    list:AddScrollItem('Cell', 3, false, 8))");
  drag({0, 0}, {0, 150});
  // Each template has its own count. The first heading is 0 although 30 cells precede it, and the
  // added cells go on at 30, so the third of group 8 is Cell_32.
  EXPECT_EQ(notes(), "head:0:7");
  // The last row of cells reaches from -200 to -100, and the heading of 50 lies on top of it: -100
  // + 25 = -75.
  EXPECT_THAT(placeOf("Head_0"), IsAt(0, -75, 0.1));
  EXPECT_THAT(cell(32), IsAt(100, -150, 0.1));
  EXPECT_EQ(script("return list:GetGroupItems(8)[2].object.name").text(), "Cell_32");
  EXPECT_TRUE(script("return list:GetGroupItems(9)").isNone());

  // One entry fails, and one empties the list while it is being filled.
  script(R"(
    list:AddItem(node('Cell').object, function(_, index)
      if index == 1 then error('no such hero') end
      if index == 20 then list:RefreshScroll(3, true, -1, false, false) end
    end)
    list:RefreshScroll(100, true, -1, false, false))");
  EXPECT_THAT(TestStage::takeErrors(), testing::ElementsAre(testing::HasSubstr("no such hero")));
  // The error ends the callback of item 1 and nothing else: all twelve cells of the four visible
  // rows are in use.
  EXPECT_EQ(used(), std::pair(0, 11));
  script("list:ScrollCameraImmediately('Cell', 20, false)");
  stage.frame();
  // On the way to its goal the jump filled item 20, whose callback refilled the list with three
  // entries in the middle of that. The inner filling has to win. It fills item 1 once more, which
  // accounts for the single error below.
  EXPECT_EQ(used(), std::pair(0, 2));
  EXPECT_EQ(TestStage::takeErrors().size(), 1u);
}

TEST_F(GridList, MovesToItems) {
  // Four to a column.
  fill(100, "Horizontal");
  EXPECT_THAT(cell(5), IsAt(0, 50));
  EXPECT_NEAR(script("return list:ScrollCameraMoveTo('Cell', 5, false, 40, function() note('there') end)").number(),
              100, 0.01);
  // The list moves 40 in each frame. After two it has done 80 of the 100, and the third stops at
  // the goal instead of going on to 120. The callback comes only then.
  stage.frames(2);
  EXPECT_THAT(cell(4), IsAt(-80, 150));
  EXPECT_EQ(notes(), "");
  stage.frame();
  EXPECT_THAT(cell(4), IsAt(-100, 150));
  EXPECT_EQ(notes(), "there");
  script("list:ScrollCameraMoveTo('Cell', 101, false, 40, function() note('nowhere') end)");
  // There is no item 101, but the callback comes all the same, and without a frame in between, so
  // a script that waits for it does not hang.
  EXPECT_EQ(notes(), "nowhere");

  script("list:MoveTo('Cell', 100, false)");
  run(2);
  EXPECT_TRUE(list->GetScrollCameraTargetPosIsNan());
  // Item 99 is the fourth in column 24, the last one, which therefore stands at the right edge:
  // 150 - 50.
  EXPECT_THAT(cell(99), IsAt(100, -150, 1));

  script("list:RefreshScroll(100, true, 41, true, false)");
  stage.frame();
  EXPECT_THAT(cell(40), IsAt(-100, 150));

  script("list:MoveToPosition('Cell', 49, 20, function() note('near') list:SetLimitDragCameraTrue() end, false, 30)");
  // Dragging is off on the way and works again after the callback has called
  // SetLimitDragCameraTrue(). From then on a pull of 200 takes the cell no further than from -20
  // to 0.
  EXPECT_FALSE(list->CanDrag());
  run(2);
  EXPECT_EQ(notes(), "near");
  EXPECT_THAT(cell(48), IsAt(-20, 150, 1));
  drag({0, 0}, {200, 0});
  EXPECT_THAT(cell(48), IsAt(0, 150));

  open(kGridList);
  script(R"(
    list = part('list', 'BrelmScrollView')
    list:Init(node('Head').object, nil, nil, nil, 1, nil, false, nil, nil, true)
    list:ReSetCameraContrainRect(200, true)
    list:SetDragToNextState(true)
    list:RefreshScroll(5, true, -1, false, false))");
  for (int step = 0; step < 3; ++step) {
    script("list:DragCameraMoveToNext(1, 5)");
    run(1);
  }
  // Five headings of 50 make 250, of which 200 fit, so only 50 are left to go. The last one ends
  // at -100 + 25 = -75, however often the list is told to move on.
  EXPECT_THAT(placeOf("Head_4"), IsAt(0, -75, 5));
}

TEST_F(GridList, StandsStillWhileItsItemsFlyIn) {
  open(R"(
  - object: list
    components:
      - BoxCollider: {size: [100, 200, 0]}
      - BrelmScrollView: {}
      - BrelmDynamicTweenParam: {paramUsage: Add, paramList: [{duration: 0, delay: 0}, {duration: 0, delay: 0.4}]}
  - object: Cell
    active: false
    components: [{UiWidget: {}}, {TweenAlpha: {from: 0, to: 1, duration: 0.4}}, {TweenPosition: {from: [50, 0, 0], duration: 0.4}}]
)");
  list = part<BrelmScrollView>("list");
  script(R"(
    list = part('list', 'BrelmScrollView')
    list:Init(node('Cell').object, nil, nil, nil, 1)
    list:SetTweenerFinishCallback(function() note('done') end))");
  for (int round = 0; round < 2; ++round) {
    script("list:RefreshScroll(2, true, -1, false, true)");
    // The delays are added to tweens of 0.4: item 0 runs from 0 to 0.4 and item 1 from 0.4 to 0.8.
    // At 0.6 the second is halfway, with an alpha of 0.5 and 25 of its 50 still to go. At 0.9 both
    // are done. The second round repeats this with items whose tweens have already ended once.
    run(0.6);
    EXPECT_FALSE(list->CanDrag());
    EXPECT_EQ(part<UiWidget>("Cell_0")->alpha(), 1);
    EXPECT_NEAR(part<UiWidget>("Cell_1")->alpha(), 0.5, 0.11);
    EXPECT_THAT(cell(1), IsAt(25, -50, 5.1));
    EXPECT_EQ(notes(), "");
    run(0.3);
    EXPECT_TRUE(list->CanDrag());
    EXPECT_EQ(notes(), "done");
  }
  // They may be filled in two ways without a tween.
  script("list:RefreshScroll(true, true) list:AddScrollItem('Cell', 2, false, 0)");
  stage.frames(3);
  EXPECT_EQ(part<UiWidget>("Cell_1")->alpha(), 1);
  // Drops what the first of the two fillings has reported, so that the 'done' below belongs to the
  // second.
  notes();
  script("list:RefreshScroll(50, true, -1, false, false)");
  stage.frames(3);
  EXPECT_EQ(notes(), "done");
  for (const int index : {0, 1, 2}) {
    EXPECT_EQ(part<UiWidget>(concat("Cell_", index))->alpha(), 1);
    EXPECT_THAT(cell(index), IsAt(0, 50 - 100 * index));
  }
}

TEST_F(GridList, TellsWhenItIsPulledFarPastItsEnd) {
  fill(30);
  run(2.1);
  script("list:SetSlideOverCall(function() note('over') end)");
  drag({0, 0}, {0, -300});
  run(1);
  script("list:ScrollCameraImmediately('Cell', 30, false)");
  drag({0, 0}, {0, 80});
  run(1);
  EXPECT_EQ(notes(), "");
  drag({0, 0}, {0, 150});
  // Being pulled 300 past the start did not count, nor did 80 past the end. Only the longer pull
  // at the end calls back.
  EXPECT_EQ(notes(), "over");

  fill(100, "Horizontal");
  script("list:SetSlideOverCall(function() note('slid') end)");
  touch(TouchPhase::Ended, pull({0, 0}, {-100, 0}));
  run(0.5);
  EXPECT_EQ(notes(), "slid") << "once, though every frame of the glide asks";
}

TEST_F(GridList, LetsGoOfItsScriptsThoughItWasNeverShown) {
  open(R"(
  - object: page
    active: false
    children:
      - {object: list, components: [{BrelmScrollView: {}}]}
      - {object: story, components: [{UiPanel: {}}, {VariableScrollView: {}}]}
      - {object: drop, components: [{BrelmDropDown: {}}], children: [{object: selected}]}
      - {object: Cell}
)");
  // `page` is local and `pages` refers to it weakly, so nothing but the closure `fill`, which
  // returns it, can keep it alive. It can be collected only when all three widgets have let go of
  // `fill`.
  script(R"(
    local page = {list = part('page/list', 'BrelmScrollView'), story = part('page/story', 'VariableScrollView'),
                  drop = part('page/drop', 'BrelmDropDown')}
    local function fill() return page end
    page.list:Init(node('page/Cell').object, fill, fill, nil, 1)
    page.list:RefreshScroll(3, true, -1, false, false)
    page.story:Init(1)
    page.story:AddScrollItem(node('page/Cell'), fill, 1)
    page.drop:InitDropDown(fill, fill)
    pages = setmetatable({page}, {__mode = 'v'}))");
  show("  - {object: nothing}");
  stage.frame();
  // Ticking and collecting take turns, because a reference that is given up in one round may only
  // then make others free for the next.
  for (int round = 0; round < 4; ++round) CLuaSys::Instance()->LuaEnv()->tick(), CLuaSys::Instance()->LuaFullGC();
  EXPECT_TRUE(script("return pages[1]").isNone());
}

}  // namespace
}  // namespace brelm
