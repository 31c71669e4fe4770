#include "engine/render/Camera.h"
#include "engine/ui/layout/UiScrollView.h"
#include "ui/BrelmUITools.h"
#include "ui/models/ViewStage.h"
#include "ui/models/lists/Brelm3DScrollView.h"
#include "ui/models/lists/Brelm3DScrollViewCamera.h"
#include "ui/windows/BrWindow.h"

namespace brelm {

namespace {

/// The roll of heroes, which the tests give areas of their own.
struct ListsInWindows : ViewStage {
  void openRoll() {
    script("UIManager.Open 'HeroesWindow'");
    ASSERT_TRUE(
        runUntil([] { return script("return (UIManager.ScriptOf 'HeroesWindow' or {}).model ~= nil").boolean(); }, 5));
    script("roll = UIManager.ScriptOf 'HeroesWindow'");
  }

  static Ptr<Transform> addArea(const std::string& name) {
    const Ptr<Transform> area = addNode(name, BrelmWindowMgr::Instance()->GetWindow("HeroesWindow")->transform());
    area->object()->addComponent<BoxCollider>()->size = {600, 200, 0};
    area->object()->addComponent<UiPanel>()->depth = 90000;
    area->object()->addComponent<UiWidget>();
    return area;
  }

  void SetUp() override {
    begin();
    destroy(widget->object());
  }
};

TEST_F(ListsInWindows, AScriptsListFollowsTheFingerAndItsCameraTheArea) {
  openRoll();
  const Ptr<Transform> area = addArea("area");
  script(R"(
    calls = {}
    local function tell(what) return function() if calls[#calls] ~= what then calls[#calls + 1] = what end end end
    list = classes.Brelm3DScrollView.Create(roll.csobj, 'area', 50, function(item, index) item.object.name = 'at' .. index end,
      roll:Node('card').object, true, false, false, 'Left', 0, tell 'drag', tell 'start', tell 'end', tell 'stop')
  )");
  frame();
  drag({-300, 0}, 10);
  run(0.5);
  EXPECT_EQ(script("return table.concat(calls, ' ')").text(), "start drag end stop");
  EXPECT_EQ(script("return list:GetIndex()").integer(), 2);
  EXPECT_EQ(script("return list:GetBigIndex()").integer(), 4);

  // Its page is hidden under the finger, and it comes to rest when it is seen again.
  script("calls = {}");
  Input::touch(0, TouchPhase::Began, middle()), frame();
  Input::touch(0, TouchPhase::Moved, middle() + Vector2(30, 0)), frame();
  area->object()->setActive(false);
  Input::touch(0, TouchPhase::Ended, middle() + Vector2(30, 0)), frame();
  area->object()->setActive(true);
  run(0.5);
  EXPECT_EQ(script("return table.concat(calls, ' ')").text(), "start drag end stop");
  script("list:Refresh(47)");
  EXPECT_TRUE(script("return list:IsDragToEnd()").boolean());
  EXPECT_TRUE(area->find("items/at49"));

  const Ptr<Camera> camera = area->object()->componentInChildren<Camera>();
  // Its window closes, and slides in while it grows from nothing.
  area->setLocalScale(Vector3::zero), frame();
  area->setLocalScale(Vector3::one / 2), frame();
  area->setLocalScale(Vector3::one), area->setLocalPosition({100, 0, 0}), frame();
  EXPECT_NEAR(Vector2::distance(camera->pixelRect().center(), middle() + Vector2(100, 0)), 0, 1);
  EXPECT_NEAR(camera->pixelWidth(), 600, 1);

  script("classes.Brelm3DScrollView.SetActive('HeroesWindow', false)");
  EXPECT_FALSE(area->object()->activeSelf());
  script("UIManager.Close 'HeroesWindow'");
  run(0.5);
  script("classes.Brelm3DScrollView.SetActive('HeroesWindow', true)");
}

TEST_F(ListsInWindows, AnAreaBeyondTheWindowsCameraStillFollowsTheFinger) {
  openRoll();
  const Ptr<Transform> area = addArea("area");
  area->setLocalPosition({0, 0, 10000});
  script(R"(list = classes.Brelm3DScrollView.Create(roll.csobj, 'area', 50, nil, roll:Node('card').object, false, false,
    false, 'Left', 0, nil, nil, nil, nil))");
  frame();
  drag({-300, 0}, 10);
  EXPECT_GT(script("return list:GetIndex()").integer(), 0);
}

TEST_F(ListsInWindows, ACarouselCentresWhatItIsToldAndAnAreaWithoutABoxIsAnError) {
  openRoll();
  const Ptr<Transform> area = addArea("area");
  area->object()->addComponent<UiScrollView>();
  addNode("Grid", area);
  addNode("bare", area);
  script(R"(
    carousel = classes.Brelm3DCenterScaleScrollView.Create(area, roll:Node('card').object:clone(area), function() end, 4, 0,
      function(item) centred = item.object.name end, function() end, 1.8)
    carousel:Init(area, 0, 1.8)
    carousel:InitLayer()
    carousel:InitCamera()
    carousel:OnRefresh(6)
    carousel:JumpToCenter(4)
  )");
  run(2);
  EXPECT_EQ(script("return centred").text(), "item_4");
  EXPECT_NEAR(area->find("Grid/item_4")->position().x, 0, 0.005f);
  EXPECT_EQ(area->find("Grid/item_5")->localPosition().x - area->find("Grid/item_4")->localPosition().x, 98);

  EXPECT_FALSE(script(R"(
    local list = classes.Brelm3DScrollView.Create(roll.csobj, 'bare', 5, nil, 'NpcCameraPos', 1, 0, false, false, false, 0, 0, nil, nil, nil, nil)
    return (pcall(list.DragOne, list))
  )")
                   .boolean());
  EXPECT_THAT(TestStage::takeErrors(), testing::ElementsAre("scrollview need a boxcollider"));
  frame();
}

TEST_F(ListsInWindows, AWindowThatClosesLeavesNoViewAtWork) {
  const auto before = lent();
  const int textures = RenderTexture::temporariesOut(), notices = Camera::beforeRenderOfAny().count();
  // Its script forgets the view, and it is closed sooner and later.
  script("require('Window.HeroesWindow').OnDisableView = function() end");
  for (int frames = 0; frames < 8; ++frames) {
    script("UIManager.Open 'HeroesWindow'");
    run(frames * kFrame);
    script("UIManager.Close 'HeroesWindow'");
    run(0.5);
    ASSERT_EQ(lent(), before) << frames;
    ASSERT_EQ(RenderTexture::temporariesOut(), textures) << frames;
    ASSERT_EQ(Camera::beforeRenderOfAny().count(), notices) << frames;
  }
}

}  // namespace

}  // namespace brelm
