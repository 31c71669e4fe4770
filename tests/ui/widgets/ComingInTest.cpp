/*
 * Compares pages that were filled in a still sheet with the same pages filled at the very start of
 * a tween. show() builds the sheet, starts its tweens, switches the page on, runs the page's Lua
 * and lets a second pass, by which time the moving tweens of 0.3 are over. seen() then writes
 * names, places, scales and sizes into one text, so a single comparison covers the whole page and
 * a failure shows which line differs. The number of widgets right after the filling is compared as
 * well.
 */
#include <cmath>

#include "engine/ui/tweens/Tween.h"
#include "engine/ui/widgets/UiWidget.h"
#include "ui/widgets/WidgetStage.h"

namespace brelm {
namespace {

/// Windows are filled while their sheet still grows or slides in. Once it has come to rest everything in it is where it
/// would be in a sheet that never moved.
struct ComingIn : WidgetStage, testing::Test {
  /// The sheet has one page, which is switched on and filled when the sheet is at the start of its tweens.
  void show(const std::string& tweens, const std::string& page, const std::string& filling) {
    open(concat("  - object: sheet\n    components: [{UiPanel: {depth: 1}}, ", tweens,
                "]\n    children:\n      - object: page\n        active: false\n        children:\n", page));
    // The tweens are put to their start before the page is switched on. What a widget measures on
    // being enabled is thus measured in the shrunken or displaced sheet, which is the case in
    // question.
    for (const auto& tween : node("sheet")->object()->components<Tween>())
      BrelmUITools::PlayUITween(tween, nullptr, /*isForward=*/true, /*bNeedReset=*/true);
    node("page")->object()->setActive(true);
    script("page = classes.SceneObject.find('Test').transform:find('sheet/page')");
    // `node` and `part` are local and stand in the same script as the filling, so that its paths
    // are looked up beneath the page alone. `page` is found by its full path from the root of the
    // test.
    script(concat("local function node(path) return page:find(path) end ",
                  "local function part(path, class) return node(path).object:component(class) end ", filling));
    // Counted before the second is run. A list that misjudged its view could put the number right
    // during that time, and seen() would not tell.
    filled = node("page")->object()->componentsInChildren<UiWidget>().count();
    run(1);
  }

  /// The places and sizes of all that is shown, in units of the screen.
  std::string seen() const {
    std::string text;
    // Halves may come out a little smaller or larger.
    const auto whole = [](float number) { return std::lround(number + 0.01f); };
    // Thanks to the 0.01 above, 12.499 and 12.501 both come out as 13, where plain rounding would
    // give 12 and 13 and so a false difference between two runs.
    for (const auto& one : node("page")->object()->componentsInChildren<Transform>()) {
      // Places are taken relative to the root, and below its scale is divided out, so the text
      // does not depend on how large the root is on the screen.
      const Vector3 place = root->toLocalPoint(one->position());
      const auto widget = one->object()->component<UiWidget>();
      text += concat(one->object()->name(), " at ", whole(place.x), " ", whole(place.y), ", ",
                     whole(100 * one->scale().x / root->scale().x), "%");
      if (widget) text += concat(", ", widget->width(), " by ", widget->height());
      text += "\n";
    }
    return text;
  }

  int filled = 0;
};

// `what` names the page in messages, `nodes` is indented to fit beneath the `children:` that
// show() writes, and `filling` is Lua that runs once the page is active.
struct Page {
  const char *what, *nodes, *filling;
};

// Each page depends on measured places in its own way. Lists measure their view, the slider places
// its knob along the bar, and anchored widgets take their places from a target. `frame` moves
// along with the sheet, while the root that `once` is anchored to stands still, so the two
// anchored widgets are different cases. In the scroll view the grid is laid out first, since `c`
// must have its place before it can be centred.
constexpr Page kPages[] = {
    {"a grid list", R"(
        - {object: list, pos: [50, 20, 0], components: [{BoxCollider: {size: [300, 400, 0]}}, {BrelmScrollView: {}}]}
        - {object: Cell, active: false, components: [{BoxCollider: {size: [300, 60, 0]}}]})",
     R"(local list = part('list', 'BrelmScrollView')
        list:Init(node('Cell').object, nil, nil, nil, 1)
        list:RefreshScroll(50, true, 7, true, false))"},
    {"a long chat and a short one", R"(
        - {object: long, pos: [50, 20, 0], components: [{BoxCollider: {size: [300, 400, 0]}}, {BrelmNewChatScrollView: {}}]}
        - {object: short, pos: [-300, 0, 0], components: [{BoxCollider: {size: [300, 400, 0]}}, {BrelmNewChatScrollView: {}}]}
        - {object: Line, active: false, components: [{BoxCollider: {size: [300, 60, 0]}}]})",
     R"(local function fill(name, lines)
          local chat = part(name, 'BrelmNewChatScrollView')
          chat:Init(1)
          chat:SetIsReverse(true)
          chat:AddItem(node('Line').object)
          chat:SetGetItemNameCallback(function() return 'Line' end)
          chat:RefreshScroll(lines, true, 0)
        end
        fill('long', 300) fill('short', 2))"},
    {"paragraphs", R"(
        - {object: list, components: [{UiPanel: {clip: Soft, baseRegion: [0, 0, 200, 200]}}, {VariableScrollView: {}}]}
        - {object: Text, active: false, components: [{UiWidget: {width: 200, height: 70}}]})",
     R"(local story = part('list', 'VariableScrollView')
        story:Init(1)
        story:AddItemPrefab(node('Text').object)
        story:AddScrollItem('Text', 5, 0))"},
    {"a bar of tabs", R"(
        - object: bar
          components: [{BrelmBtnTab: {}}]
          children:
            - {object: tab1, pos: [-100, 0, 0], children: [{object: selected}, {object: unselected}]}
            - {object: tab2, pos: [100, 0, 0], children: [{object: selected}, {object: unselected}]}
            - {object: SelectedBox, scale: [2, 2, 2], components: [{UiWidget: {}}]})",
     R"(local bar = part('bar', 'BrelmBtnTab')
        bar:InitBtnTab(node('bar'), nil, nil, 0, true)
        bar:SetSelORUnSel(2, true))"},
    {"a slider", R"(
        - {object: knob}
        - {object: bar, pos: [0, 50, 0], components: [{UiTexture: {width: 200, height: 20}}, {UiSlider: {}}]})",
     R"(part('bar', 'UiSlider').thumb = node('knob')
        part('bar', 'UiSlider').value = 0.75)"},
    {"the child in the middle", R"(
        - object: view
          components: [{UiPanel: {clip: Soft, baseRegion: [0, 0, 100, 200]}}, {UiScrollView: {movement: Vertical}}]
          children:
            - object: grid
              components: [{UiGrid: {perLine: 1, cellHeight: 100}}]
              children: [{object: a, components: [{UiWidget: {}}]}, {object: b, components: [{UiWidget: {}}]}, {object: c, components: [{UiWidget: {}}]}])",
     R"(part('view/grid', 'UiGrid'):layOut()
        W.WidgetTools_SetCenterOnTarget(W.WidgetTools_GetOrAddUIOffsetCenterOnChild(node('view/grid'), 0, 0, 0, nil),
                                        node('view/grid/c'), 0))"},
    {"what stands at the sides of the screen", R"(
        - {object: corner, components: [{UiAnchor: {side: TopRight}}]}
        - {object: frame, components: [{UiWidget: {width: 300, height: 200}}]}
        - {object: always, components: [{UiWidget: {}}]}
        - {object: once, components: [{UiWidget: {}}]})",
     R"(part('always', 'UiWidget'):setAnchor(node('frame'))
        part('once', 'UiWidget').follow = classes.UiFollow.WhenEnabled
        part('once', 'UiWidget'):setAnchor(classes.SceneObject.find('Test').transform))"},
};

TEST_F(ComingIn, LeavesEverythingWhereItWouldBeInAStillWindow) {
  for (const Page& page : kPages) {
    // A fade leaves places and sizes alone, so this gives the page as a still sheet has it. It
    // goes through the same show() as the others, so that nothing but the tween differs.
    show("{TweenAlpha: {}}", page.nodes, page.filling);
    const std::string still = seen();
    const int filledStill = filled;
    // A scale of zero leaves nothing to divide by when screen places are turned into local ones.
    // At a tenth, 300 units measured on the screen would pass for 30. The slide keeps the scale
    // and starts 1140 to the right, which catches places that were remembered in screen
    // coordinates.
    for (const char* tween : {
             "{TweenScale: {from: [0, 0, 0], to: [1, 1, 1], duration: 0.3}}",
             "{TweenScale: {from: [0.1, 0.1, 1], to: [1, 1, 1], duration: 0.3}}",
             "{TweenPosition: {from: [1140, 0, 0], to: [0, 0, 0], duration: 0.3}}",
         }) {
      show(tween, page.nodes, page.filling);
      EXPECT_EQ(seen(), still) << page.what << " with " << tween;
      EXPECT_EQ(filled, filledStill) << page.what << " with " << tween;
    }
  }
}

}  // namespace
}  // namespace brelm
