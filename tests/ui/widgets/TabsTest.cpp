/*
 * Builds small node trees from template text, touches them, and checks tab bars, button groups,
 * scrolled tab lists, freely placed tabs and drop-downs by what their callbacks note and which
 * marks are on show. Reading the notes empties them, so an expected string covers just what
 * happened since the last read, in order. The positions written into a template decide which
 * button a tap hits. Errors that a test provokes have to be taken from the log, since the
 * fixture's destructor fails on leftovers. The last test puts a tab list into a real window, where
 * choosing a tab opens a view.
 */
#include "engine/ui/text/UiLabel.h"
#include "ui/widgets/WidgetStage.h"
#include "ui/widgets/tabs/BrelmButtonGroup.h"
#include "ui/widgets/tabs/BtnTab.h"
#include "ui/windows/WindowStage.h"

namespace brelm {
namespace {

// The collider is 100 wide and centred on its node, so buttons set 100 apart touch without
// overlapping: the one at 100 takes touches from 50 to 150.
constexpr char kTouchable[] =
    "components: [{UiWidget: {}}, {BoxCollider: {size: [100, 50, 0]}}, {UIBrEventTigger: {}}]";

struct Tabs : WidgetStage, testing::Test {
  /// Buttons side by side from the middle to the right, each with two marks.
  static std::string buttons(std::initializer_list<const char*> names, const char* on, const char* off) {
    std::string text;
    // The loop adds 100 before it writes the position, so three names land at 0, 100 and 200. Each
    // entry ends in a comma, which lets the caller append one more child.
    int x = -100;
    for (const char* name : names) {
      text += concat("{object: ", name, ", pos: [", x += 100, ", 0, 0], ", kTouchable, ", children: [{object: ", on,
                     "}, {object: ", off, "}]},");
    }
    return text;
  }
};

TEST_F(Tabs, BarsAndGroupsChooseOneButton) {
  open("  - {object: bar, components: [{BrelmBtnTab: {}}], children: [" +
       buttons({"tab1", "tab12", "tab3"}, "selected", "unselected") + " {object: SelectedBox}]}");
  // The third argument runs for each button during the set-up and notes its name and place,
  // counted from 1. The first button is marked as well, but no bare "1" is noted, so that first
  // choice does not reach the click callback.
  script(R"(
    bar = part('bar', 'BrelmBtnTab')
    bar:InitBtnTab(node('bar'), note, function(button, place) note(button.object.name, place) end, 5, true)
    bar:SetCheckClickItem(function(number) return number ~= 3 end))");
  EXPECT_EQ(notes(), "tab1:1 tab12:2 tab3:3");
  EXPECT_TRUE(isShown("tab1/selected") && !isShown("tab1/unselected") && !isShown("tab12/selected"));
  stage.frame(5);
  tap({100, 0});
  // The callback runs with the tap itself, while the marks wait for the box: the old one is
  // already off and the new one not yet on. About 55 frames later the box has reached the button
  // at 100.
  EXPECT_EQ(notes(), "2");
  EXPECT_FALSE(isShown("tab1/selected") || isShown("tab12/selected")) << "the box is still on its way";
  run(1.1);
  EXPECT_TRUE(isShown("tab12/selected"));
  EXPECT_THAT(placeOf("SelectedBox"), IsAt(100, 0));
  tap({0, 0});
  stage.frame(5);
  tap({200, 0});
  // The tap at 0 is the early one, the tap at 200 is turned down by the check on number 3, and so
  // the noted 1 stems from this script. The 12 is no place on a bar of three, although a button is
  // called tab12, and it changes nothing.
  script("bar:SetSelORUnSel(1, true) bar:RefreshView(false) bar:SetSelORUnSel(12, true)");
  EXPECT_EQ(notes(), "1") << "one click came too soon, and one was refused";
  EXPECT_TRUE(isShown("tab1/selected"));

  open("  - {object: bar, children: [" + buttons({"b0", "b1"}, "select", "unSelect") + " {object: end}]}");
  // BtnTab is used here without a component or Lua, and its callback notes through TestStage
  // rather than through the script. Places count from 0, so the button at 100 reports 1, and
  // tapping the chosen button again reports nothing.
  const auto plain = make<BtnTab>(node("bar"), [](int place) { TestStage::note(concat(place)); });
  tap({100, 0});
  tap({100, 0});
  EXPECT_EQ(TestStage::takeCalls(), "1");
  EXPECT_TRUE(isShown("b1/select") && !isShown("b0/select"));

  // ClickButton tells by its result whether the choice changed. The marks of b1 were left on by
  // the taps above, and choosing b0 turns them over although b1 was not passed to AddItem.
  const auto group = make<BrelmButtonGroup>(node("bar"), true, false);
  group->AddItem(node("b0/select"), node("b0/unSelect"));
  EXPECT_TRUE(group->ClickButton(node("b0")));
  EXPECT_FALSE(group->ClickButton(node("b0")));
  EXPECT_TRUE(isShown("b0/select") && !isShown("b1/select") && isShown("b1/unSelect"));
}

TEST_F(Tabs, TheTableMakesAListOfTabs) {
  for (int id = 1; id <= 12; ++id) {
    // A higher ID gets a lower sort, from 19 for 901 down to 8 for 912, so the list runs
    // backwards. Without 911, which the filter in setUp drops, place 0 is 912, place 1 is 910 and
    // place 10 is 901.
    addRows("ResUICommonTabList", concat("- {ID: ", 900 + id, ", ChildWindow: View", id, ", sort: ", 20 - id,
                                         ", ParentWindow: Shop, name: Tab", id, ", module: shop}"));
  }
  open(R"(
  - object: tabs
    components: [{BrelmCommonTab: {}}]
    children:
      - {object: TabRoot, components: [{UiPanel: {baseRegion: [0, 0, 100, 150], depth: 1}}]}
      - {object: selectBox}
      - object: TabItem
        components: [{UiWidget: {height: 50}}]
        children:
          - {object: selected, active: false, children: [{object: label, components: [{UiLabel: {}}]}]}
          - {object: unselected, children: [{object: label, components: [{UiLabel: {}}]}]}
)");
  script(R"(
    tabs = part('tabs', 'BrelmCommonTab')
    function setUp() tabs:Init('Shop', nil, function(id) return id ~= 911 end, note) end
    setUp()
    tabs:Select(tabs:GetFirstTabID(), true, false))");
  EXPECT_EQ(notes(), "912");
  EXPECT_THAT(placeOf("TabItem_0"), IsAt(0, 0));
  EXPECT_EQ(part<UiLabel>("TabItem_1/unselected/label")->text(), "Tab10");
  // The second tap hits the tab that is already chosen and notes nothing.
  tap({0, -50});
  tap({0, -50});
  EXPECT_EQ(notes(), "910");
  EXPECT_TRUE(isShown("TabItem_1/selected") && !isShown("TabItem_0/selected"));
  EXPECT_THAT(placeOf("selectBox"), IsAt(0, -50));

  // The marks stay with the tab, not with the item that showed it.
  drag({0, -50}, {0, 400});
  // Eleven tabs of 50 make 550, of which the panel shows 150, so a drag of 400 goes exactly to the
  // end. Tab 910 is then out of view, and no item in use may carry its mark.
  for (const auto& item : node("UseItems")->children()) EXPECT_FALSE(item->find("selected")->object()->isActive());
  drag({0, -50}, {0, -400});
  EXPECT_TRUE(isShown("UseItems/TabItem_1/selected") && isShown("selectBox"));
  EXPECT_THAT(placeOf("selectBox"), IsAt(0, -50, 0.1));

  // A second Init has to work after Release. Tab 901 is last, so the list scrolls to its end and
  // the item stands lowest of the three in view, at -100. Tab 911 was filtered out, so selecting
  // it logs an error and leaves the choice alone.
  script("tabs:Release() setUp() tabs:Select(901, true, true) tabs:Select(911, true, true)");
  EXPECT_THAT(TestStage::takeErrors(),
              testing::ElementsAre("tabID 911 not found in UICommonTab which ParentWindow is Shop"));
  stage.frame();
  EXPECT_EQ(notes(), "901");
  EXPECT_EQ(node("TabRoot")->childCount(), 3);
  EXPECT_THAT(placeOf("UseItems/TabItem_10"), IsAt(0, -100));
  EXPECT_THAT(placeOf("selectBox"), IsAt(0, -100));
}

TEST_F(Tabs, FreeTabsStandWhereTheLayoutSays) {
  // Just one of the four rows becomes a tab. 900 names a template that does not exist, 902 has no
  // item_4 in the layout below, and 903 belongs to another window.
  addRows("ResUICommonDisorderTabList", R"(
- {ID: 900, TabID: 2, WindowName: Town, PrefabName: gone, Position: ""}
- {ID: 901, TabID: 3, WindowName: Town, TabName: Smith, Position: "", TabUIType: 2, param_0: forge}
- {ID: 902, TabID: 4, WindowName: Town, TabName: Unplaced, Position: ""}
- {ID: 903, TabID: 3, WindowName: Camp, TabName: Tent, Position: ""})");
  open(R"(
  - object: town
    components: [{BrelmCommonDisorderTab: {}}]
    children:
      - object: item
        components: [{UiWidget: {}}, {BoxCollider: {size: [100, 50, 0]}}, {UIBrEventTigger: {}}, {TweenPosition: {}}, {TweenAlpha: {}}]
      - object: places
        components:
          - BrelmCommonDisorderComponent:
              disorderDataList:
                - rootName: item_3
                  disorderData:
                    tweenPosition: {from: [0, 0, 0], to: [200, 100, 0], duration: 0.5}
                    tweenAlpha: {from: 0, to: 1, duration: 0.5}
)");
  script(R"(
    local town = part('town', 'BrelmCommonDisorderTab')
    town:Init('Town', 'places', function(_, ...) note(...) end, function(_, id, data) note(id, data.StrParam) end)
    town:PlayTween())");
  EXPECT_EQ(notes(), "3:2:Smith");
  EXPECT_THAT(TestStage::takeErrors(), testing::ElementsAre("The tab 900 of Town lacks its template gone"));
  // PlayTween applies the start of the tween at once, hence alpha 0. After 0.6 seconds the tweens
  // of 0.5 are over and the button can be hit at its final place. The click then hands over
  // param_0 as StrParam.
  EXPECT_EQ(part<UiWidget>("item_3")->alpha(), 0);
  EXPECT_FALSE(isShown("item"));
  run(0.6);
  tap({200, 100});
  EXPECT_EQ(notes(), "3:forge");
}

TEST_F(Tabs, ADropDownUnfoldsAndCloses) {
  std::string items;
  for (int number = 1; number <= 3; ++number) {
    items +=
        concat("{object: btn_", number, ", pos: [0, ", -50 * number, ", 0], children: [",
               "{object: selected, children: [{object: label, components: [{UiLabel: {}}]}]}, {object: unselected, ",
               kTouchable, ", children: [{object: label, components: [{UiLabel: {text: Choice", number, "}}]}]}]},");
  }
  open(concat(
      "  - {object: drop, components: [{BrelmDropDown: {}}], children: [{object: dropList, children: [", items,
      "]}, {object: selected, ", kTouchable,
      ", children: [{object: label, components: [{UiLabel: {}}]}, {object: arrow_down}, {object: arrow_on}]}]}"));
  script("drop = part('drop', 'BrelmDropDown') drop:InitDropDown(note, note)");
  // Folded, the list shows arrow_on and hides its buttons. Unfolding notes true, choosing notes
  // the number, and folding up after the choice notes nothing more.
  EXPECT_TRUE(isShown("arrow_on") && isShown("drop/selected/label") && !isShown("arrow_down") && !isShown("btn_1"));
  tap({0, 0});
  tap({0, -100});
  EXPECT_EQ(notes(), "true 2");
  EXPECT_EQ(part<UiLabel>("drop/selected/label")->text(), "Choice2");
  EXPECT_FALSE(isShown("btn_2"));

  // With two active buttons the third stays hidden when the list unfolds. SelectDrop ignores 7,
  // which is no button, and 3 once RemoveOneBtn has taken the last one away.
  script("drop:SetActiveButtonNum(2)");
  tap({0, 0});
  EXPECT_TRUE(isShown("btn_2/selected") && !isShown("btn_2/unselected") && isShown("btn_1/unselected"));
  EXPECT_FALSE(isShown("btn_3"));
  script("drop:ClickFirstButton() drop:SelectDrop(7) drop:SelectDrop(2) drop:RemoveOneBtn() drop:SelectDrop(3)");
  EXPECT_EQ(notes(), "true 1 2");
  // The removed node is looked up after a frame has passed, not right after the call.
  stage.frame();
  EXPECT_FALSE(node("btn_3"));

  // Emptied and filled anew.
  script(R"(
    local fresh = node('drop/dropList/btn_1').object:clone(node('drop/dropList'))
    drop:Clear()
    fresh.name = 'btn_1'
    drop:AddOneBtn(fresh.transform))");
  // The copy was made before Clear, while btn_1 still existed to be copied. Nothing is chosen in
  // the refilled list, so the new button shows its unselected mark.
  tap({0, 0});
  EXPECT_TRUE(isShown("btn_1/unselected"));
}

struct TabsInAWindow : WindowStage {};

TEST_F(TabsInAWindow, OpenTheViewOfTheChosenOne) {
  addRows("ResUICommonTabList", R"(
- {ID: 901, ChildWindow: BossShowUpWindow, sort: 1, ParentWindow: ResultWindow, name: a, module: m}
- {ID: 902, ChildWindow: Popupswindow, sort: 2, ParentWindow: ResultWindow, name: b, module: m})");
  begin();
  const Ptr<BrWindow> sheet = open(kSheet);
  for (const char* view : {kBand, kPopup}) sheet->RegisterNewView(view, false, "sheet");
  AssetStore::addFile("test/tabs.prefab", R"(
object: tabs
components: [{BrelmCommonTab: {}}]
children:
  - {object: TabRoot, components: [{UiPanel: {baseRegion: [0, 0, 100, 150], depth: 90000}}]}
  - {object: selectBox}
  - {object: TabItem, components: [{UiWidget: {height: 50}}], children: [{object: selected}, {object: unselected}]}
)");
  const Ptr<SceneObject> tabs = AssetStore::load<Template>("test/tabs.prefab")->create(sheet->transform());
  CLuaSys::Instance()->Global()->set("tabs", tabs);
  // A view that is not there yet counts as not shown, so this can be polled while views load.
  const auto shows = [&](const char* name) {
    const Ptr<Transform> view = node(kSheet, name);
    return view && view->object()->isActive();
  };

  script(
      "tabs = tabs:component('BrelmCommonTab') tabs:Init('ResultWindow', nil, nil, nil) tabs:Select(901, true, false)");
  // Waits until the second view has its Lua side too. Having loaded, it must still stay hidden
  // until its tab is chosen.
  ASSERT_TRUE(runUntil([&] { return shows(kBand) && sheet->GetViewLua(kPopup) != nullptr; }));
  run(1.5);
  EXPECT_FALSE(shows(kPopup));
  tap(kSheet, "TabItem_1");
  run(0.1);
  EXPECT_TRUE(shows(kPopup) && !shows(kBand));

  // Both choices fall between two frames, and the later one wins: the first view must not remain
  // open beside the second.
  script("tabs:Select(901, true, false) tabs:Select(902, true, false)");
  run(0.1);
  EXPECT_TRUE(shows(kPopup) && !shows(kBand));

  // The window goes before the frame in which the view would open.
  script("tabs:Select(901, true, false)");
  close(kSheet);
  EXPECT_TRUE(runUntil([] { return isGone(kSheet); }));
  EXPECT_THAT(TestStage::takeErrors(), testing::IsEmpty());
}

}  // namespace
}  // namespace brelm
