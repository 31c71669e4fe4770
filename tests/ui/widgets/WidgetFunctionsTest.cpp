/*
 * Calls the functions that WrapSys offers to scripts, as W, and reads the touched components back
 * in C++ or through notes. It covers single widgets, tweens, layout and, on a stage of its own,
 * textures and model materials. The steps of a test build on each other: a tween starts from where
 * the step before left its node. Calls that put up with nil stand among the ordinary script lines,
 * while calls that must raise an error go through expectErrors.
 */
#include "actors/presentation/model/ActorTransformCacher.h"
#include "core/start/GameRoot.h"
#include "engine/device/DebugGui.h"
#include "engine/render/shapes/Renderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/ui/text/UiLabel.h"
#include "engine/ui/tweens/TweenPosition.h"
#include "engine/ui/widgets/UiTexture.h"
#include "tools/LogUIMgr.h"
#include "tools/PerfDebugTool.h"
#include "ui/models/ViewStage.h"
#include "ui/widgets/WidgetStage.h"
#include "view/shaders/ShaderConstant.h"

namespace brelm {
namespace {

struct WidgetFunctions : WidgetStage, testing::Test {
  // Each call runs inside pcall, whose first result is false when the call raises. The extra
  // parentheses drop the error message, so a single boolean comes back, and a failure names the
  // call that went through.
  static void expectErrors(std::initializer_list<const char*> calls) {
    for (const char* call : calls)
      EXPECT_FALSE(script(concat("return (pcall(function() ", call, " end))")).boolean()) << call;
  }
};

TEST_F(WidgetFunctions, ChangeSingleWidgets) {
  // The label is 60 wide at font size 20. With characters half as wide as the font size, six of
  // them fit, which leaves three letters and three dots of the twelve letters.
  open(R"(
  - {object: name, components: [{UiLabel: {text: abcdefghijkl, fontSize: 20, overflow: Cut, width: 60, height: 20}}]}
  - {object: icon, pos: [0, 200, 0], components: [{UiSprite: {}}, {UiTexture: {type: Filled}}, {BoxCollider: {}}]}
  - {object: volume, pos: [0, -200, 0], components: [{UiTexture: {width: 200}}, {BoxCollider: {size: [200, 50, 0]}}, {UiSlider: {}}]}
  - {object: story, components: [{UiLabel: {text: ab}}, {UiTypewriter: {}}]}
)");
  script(R"(
    local size = W.WidgetText_CalculatePrintedSize(part('name', 'UiLabel'), 'abcde', 15, 10)
    note(size.x, size.y, W.FormatChatEmojiID(7), W.FormatChatEmojiID(-7), W.GetColor('#00FF00').g, W.GetColor(0.5, 0, 0).r)
    W.WrapMoreLable(node('name'))
    W.SetSlider(node('icon'), 0.25)
    W.SetSpriteColor(node('icon'), true, 255, 0, 0)
    W.SetGray(node('icon'), true, true)
    note(part('icon', 'BoxCollider').enabled, part('icon', 'UiSprite').color.r)
    W.SetGray(node('icon'), false)
    W.WidgetTools_SetAlpha(node('icon'), 0.5)
    W.SetDepth(node('icon'), 7)
    W.SetSpriteScale(node('icon'), 500)
    W.SetTextureUVRect(node('icon'), classes.Vector2(0, 0.5), classes.Vector2(1, 0.5))
    W.SetSlider(nil, 1) W.SetDepth(nil, 1) W.SetTextureBlendModel(nil, true) W.SetUIProgressBar(nil)
    W.TypewriteOnfinish(part('story', 'UiTypewriter'), function() note('written') end)
    W.SetSliderOnValueChange(node('volume'), node('volume'), function(value) note(math.floor(value * 100 + 0.5)) end))");
  // The size fits "abcde" at font size 10 within a width of 15: characters 5 wide, three on the
  // first line and two on the second, make 15 by 20. Emoji numbers are padded to four digits after
  // the sign. Graying has switched the collider off and taken the red down to 0.
  EXPECT_EQ(notes(), "15.0:20.0:/e0007:/e-0007:1.0:0.5 false:0.0");
  EXPECT_EQ(part<UiLabel>("name")->text(), "abc...");
  EXPECT_EQ(part<UiTexture>("icon")->fillAmount(), 0.25f);
  EXPECT_EQ(part<UiTexture>("icon")->uvRect(), Rect(0, 0.5f, 1, 0.5f));
  // The red set before graying is back once graying ends, and the alpha set later leaves it alone.
  EXPECT_EQ(part<UiWidget>("icon")->color(), Color(1, 0, 0, 0.5f));
  EXPECT_EQ(part<UiWidget>("icon")->depth, 7);
  // SetSpriteScale counts in thousandths, so 500 is half size.
  EXPECT_THAT(node("icon")->localScale(), IsAt(0.5, 0.5));
  // Gives the typewriter time to finish its two letters before the slider is touched.
  run(0.5);
  // The slider reaches from -100 to 100. The pull first jumps 30 to the right, which is 130 of 200
  // or 65 percent, and then goes 20 further, to 150 of 200 or 75 percent. Letting go adds no note.
  touch(TouchPhase::Ended, pull({0, -200}, {20, 0}, 1));
  EXPECT_EQ(notes(), "written 65 75");
  // SetTextureBlendModel passes over nil, as the script above shows, but raises for this texture.
  expectErrors({"W.WrapMoreLable(node('icon'))", "W.SetButtonBoxColliderEnable(nil, true)",
                "W.SetSliderOnValueChange(node('volume'), nil)",
                "W.SetTextureBlendModel(part('icon', 'UiTexture'), true)"});

  // OpenAutoTest is called twice on purpose: the count of 1 below shows that the logged line is
  // not drawn a second time.
  script("W.OpenAutoTest() W.OpenAutoTest() W.SwitchSceneQuality() W.AddCameraControlTestMono(node('icon'))");
  DebugGui::click("Bloom");
  Log::error("for the overlay");
  // The error was logged just to give the overlay something to show. Taking it keeps the fixture's
  // destructor content and does not remove it from the overlay.
  TestStage::takeErrors();
  stage.frame();
  EXPECT_TRUE(LogUIMgr::IsIntrannet());
  EXPECT_FALSE(PerfDebugTool::Shared().SEnableBloom);
  EXPECT_EQ(std::ranges::count(DebugGui::controls(), "for the overlay", &DebugGui::Control::text), 1);
  EXPECT_EQ(std::ranges::count(DebugGui::controls(), "Field of view", &DebugGui::Control::text), 1);
}

TEST_F(WidgetFunctions, PlayAndCopyTweens) {
  open(R"(
  - object: window
    components: [{BrelmUIAttr: {}}]
    children:
      - {object: card, components: [{TweenPosition: {to: [5, 0, 0], useType: 3, group: 2}}]}
      - {object: other, components: [{TweenPosition: {to: [0, 8, 0], useType: 4}}]}
  - {object: copy, pos: [10, 0, 0]}
  - {object: box, pos: [-100, 0, 0], active: false}
)");
  // No frame runs before the checks, so these arguments put the tweens at their end and call back
  // immediately.
  script("W.PlayTweensInclueChild(node('window'), true, false, true, function() note('at once') end)");
  EXPECT_EQ(notes(), "at once");
  EXPECT_THAT(placeOf("card"), IsAt(5, 0));
  // The card is in group 2 and returns to its start. The other node sets no group and stays where
  // its tween ended.
  script("W.StopUITweens(node('window'), false) W.ResetGroupTweens(node('window'), 99, 2, true)");
  run(0.1);
  EXPECT_THAT(placeOf("card"), IsAt(0, 0));
  EXPECT_THAT(placeOf("other"), IsAt(0, 8));
  script("W.PlayGroupTweens(node('window'), 2, true, 1)");
  EXPECT_FALSE(part<Tween>("card")->enabled());

  // Plays the card's tween backwards: it jumps to 5 at once and is back at 0 after 1.1 seconds.
  script("W.AddUIAttrTweensByItems(node('window'), {node('window/card')}) W.PlayUIAttrTweens(node('window'), 2)");
  EXPECT_THAT(placeOf("card"), IsAt(5, 0));
  run(1.1);
  EXPECT_THAT(placeOf("card"), IsAt(0, 0));
  script("W.PlayTweenFromBeginning(node('window'), 0, 2, true)");
  run(0.5);
  // Halfway through one second the card is at half of 5. It moves 0.1 in a frame of 0.02 seconds,
  // so the tolerance allows for two frames.
  EXPECT_THAT(placeOf("card"), IsAt(2.5, 0, 0.2));

  // The copied tween runs from 0 to 5, but its node stands at 10. InitDynamicTweenPosition shifts
  // the path so that it ends where the node stands, from 5 to 10. The finish callbacks come along
  // with the copy, the group does not.
  script("W.CopyTween('TweenPosition', node('window/card'), node('copy')) W.InitDynamicTweenPosition({node('copy')})");
  const auto copy = part<TweenPosition>("copy");
  EXPECT_THAT(copy->from, IsAt(5, 0));
  EXPECT_THAT(copy->to, IsAt(10, 0));
  EXPECT_EQ(copy->onFinished, part<Tween>("card")->onFinished);
  EXPECT_EQ(copy->group, 0);

  // Asking twice for the tween of the same box must give the same one, not add another. The box
  // then travels to the place of the chosen node, and its own callback comes before that of the
  // tab.
  script(R"(
    assert(W.UICommonTab_InitSelectBoxTween(node('box')) == W.UICommonTab_InitSelectBoxTween(node('box')))
    W.UICommonTab_PlaySelectBoxTween(node('box'), nil, node('window/other'),
        {OnSelectBoxFinish = function() note('box') end, OnUnSelectedFinish = function() note('tab') end}, false))");
  run(1.1);
  EXPECT_EQ(notes(), "box tab");
  EXPECT_THAT(placeOf("box"), IsAt(0, 8));
  expectErrors({"W.StopUITweens(nil, true)", "W.InitDynamicTweenPosition(nil)", "W.UICommonTab_InitSelectBoxTween(nil)",
                "W.UICommonTab_PlaySelectBoxTween(node('window'), nil, node('copy'), {}, true)"});
}

TEST_F(WidgetFunctions, LayThingsOut) {
  open(R"(
  - object: view
    components: [{UiPanel: {clip: Soft, depth: 1}}]
    children:
      - object: grid
        components: [{UiGrid: {perLine: 1}}]
        children:
          - {object: a, components: [{UiWidget: {}}, {BoxCollider: {size: [100, 100, 0]}}, {UiDragScrollView: {}}]}
          - {object: b, components: [{UiWidget: {}}]}
  - {object: frame, components: [{UiWidget: {width: 10}}]}
)");
  // The second call finds the scroll view made by the first and returns it, and its callback
  // replaces both old ones, so the drag below notes a single word.
  script(R"(
    W.WidgetTools_TryToSetPanelClip(node('view'), classes.Vector4(0, 0, 100, 100))
    W.SetGridCellSize(node('view/grid'), 100)
    view = W.WidgetTools_GetOrAddUIScrollView(node('view'), true, function() note('old') end, function() note('old') end)
    assert(view == W.WidgetTools_GetOrAddUIScrollView(node('view'), false, function() note('drag') end))
    W.WidgetTools_SetAnchor(node('frame'), node('view/grid/b'))
    W.SetAnchorPoint(part('frame', 'UiWidget'):side(1), node('view/grid/b'), 20, 1)
    W.WidgetTools_ResetAndUpdateAnchors(node('frame')))");
  EXPECT_THAT(placeOf("b"), IsAt(0, -200));
  // The width of 10 from the template gives way to the width of b plus the 20 by which one side is
  // moved outwards.
  EXPECT_EQ(part<UiWidget>("frame")->width(), 120);
  // Lets the new layout and scroll view pass through a frame before they are touched.
  stage.frame();
  drag({0, 0}, {0, 100});
  EXPECT_EQ(notes(), "drag");
  // GetChild counts from 0, so 1 is b. Two seconds let the movement settle, and b rests 10 below
  // the middle instead of on it.
  script(R"(
    local centring = W.WidgetTools_GetOrAddUIOffsetCenterOnChild(node('view/grid'), 0, 20, 0, function(child) note(child.name) end)
    W.WidgetTools_SetCenterOnTarget(centring, W.GetChild(node('view/grid'), 1), 10))");
  run(2);
  EXPECT_EQ(notes(), "b");
  EXPECT_THAT(placeOf("b"), IsAt(0, -10, 0.5));

  // The 60 fits a sum of products over x and y alone, which is 1, divided by lengths that include
  // z, √2 times √2: the arc cosine of 0.5. Equal vectors must give 0. Flooring after adding 0.5
  // rounds to a whole number, which is noted without a decimal point.
  script(R"(
    W.SetLocalPosition(node('view'), 1, 2, 0) W.SetLocalRoation(node('view'), 0, 0, 90) W.SetLocalScale(nil, 1, 1, 1)
    local function angle(a, b) return math.floor(W.GetAngle(classes.Vector3(table.unpack(a)), classes.Vector3(table.unpack(b))) + 0.5) end
    note(angle({1, 0, 0}, {0, 1, 0}), angle({1, 0, 1}, {1, 0, -1}), angle({2, 3, 0}, {2, 3, 0}), W.GetChildCount(nil)))");
  EXPECT_EQ(notes(), "90:60:0:0");
  EXPECT_THAT(node("view")->right(), IsAt(0, 1));
  EXPECT_THAT(placeOf("view"), IsAt(1, 2));
  // The view has the grid as its child at index 0, so index 1 is past the end and raises instead
  // of returning nil.
  expectErrors({"W.GetChild(node('view'), 1)", "W.SetGridCellSize(nil)",
                "W.WidgetTools_SetCenterOnTarget(nil, node('view'))",
                "W.HexagonGridView_SetPosition(node('view/grid'), 1)"});
}

// This stage has its own note, which is given objects or tables with a name, and it does not
// define W, so the first script does.
struct PictureFunctions : ViewStage {};

TEST_F(PictureFunctions, LoadTexturesAndShadeModels) {
  begin();
  const auto picture = widget->object()->component<UiTexture>();
  // Both textures are requested for one widget before either has been waited for. The later
  // request wins, and the callback of the first must not run. The last argument makes the widget
  // as wide as its texture.
  script(R"(
    W = classes.WrapSys
    W.SetTexture(widget, 'bg_guajizhandou', function() note({name = 'overtaken'}) end)
    W.SetTexture(widget, 'fade_blur', function() note(widget.object) end, true))");
  EXPECT_EQ(awaitShown(), "widget");
  EXPECT_EQ(picture->mainTexture()->name(), "fade_blur");
  EXPECT_EQ(picture->width(), picture->mainTexture()->width());

  script("showHero(101, {done = function(made) model = made note(made) end})");
  awaitShown();
  const auto model = CLuaSys::Instance()->Global()->get<Ptr<SceneObject>>("model");
  // Looks the material up anew on each use, so the checks hold even if a call puts another one in
  // its place.
  const auto material = [&] { return model->component<RendererCacher>()->RendererComponent->sharedMaterial(); };
  // Gray is set before the shader is switched, so the check also shows that the value survives the
  // switch.
  script("W.SetModelGray(model, true) W.ToggleModelUIShader(model, false)");
  EXPECT_EQ(material()->getFloat("_Gray"), 1);
  EXPECT_EQ(material()->shader()->name(), ShaderConstant::CharactorRoughnessShader);
  script("W.SetModelGray(model, false) W.ToggleModelUIShader(model, true)");
  EXPECT_EQ(material()->getFloat("_Gray"), 0);
  EXPECT_EQ(material()->shader()->name(), ShaderConstant::UICharactorRoughnessShader);
}

}  // namespace
}  // namespace brelm
