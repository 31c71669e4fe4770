/*
 * Opens, marks, moves and leaves the strategy map of a running client, and reads the outcome from
 * scene objects, positions and materials. Orders go in as events and script calls, and much of
 * their effect comes in later frames, so the tests run frames before they look. The fixture enters
 * the city and puts its own click functions into SLGSys; what these write to the global Clicks is
 * read and emptied by clicks().
 */
#include "battle/modes/ModesStage.h"
#include "battle/strategy/SixStateSceneManager.h"
#include "engine/render/Camera.h"
#include "engine/render/shapes/MeshRenderer.h"
#include "engine/render/surfaces/Material.h"
#include "view/camera/maps/SixStateCamera.h"

namespace {

using namespace brelm;

struct StrategyMap : ModesStage, testing::Test {
  void SetUp() override {
    enterCity();
    // A tap that chooses a cell leaves "x,y " in Clicks and one that lets it go leaves "- ", so
    // two taps on 51,50 would read "51,50 - ".
    script(R"(
      SLGSys.size, Clicks = 100, ''
      function SLGSys.DragEndSLGScene() end
      function SLGSys.ClickSLGScene(x, y, isChosen) Clicks = Clicks .. (isChosen and x .. ',' .. y or '-') .. ' ' return 7 end
    )");
  }

  static SixStateSceneManager& map() { return *SixStateSceneManager::Instance(); }
  static void show(bool isShown, const char* type = "1") {
    send(EEventType::UI_Msg_EnterSLGMap, box(isShown), box(type));
  }
  static std::string clicks() { return script("local all = Clicks; Clicks = ''; return all").text(); }
  static Ptr<Material> lookOf(const Ptr<Transform>& node) {
    return node->object()->component<MeshRenderer>()->material();
  }
  static Ptr<Transform> markerOn(int x, int y) {
    for (const auto& marker : shownBelow("GridRoot")) {
      if (marker->localPosition() == map().GridPosToScenePosition(x, y)) return marker;
    }
    return nullptr;
  }
};

TEST_F(StrategyMap, KeepsTheCameraOnItAndGroundUnderIt) {
  show(true, "2");
  const auto camera = SceneObject::findComponent<SixStateCamera>();
  EXPECT_EQ(map().ScenePositionToGridPos({1.0871763f, 0, 7.6633581f}), Vector2(2, 3));
  // A place off the map is not pulled onto it: its column stays -1. The camera's bounds do clamp,
  // from -1 to 0, and leave the height of 5 alone.
  EXPECT_EQ(map().ScenePositionToGridPos({-1, 0, 0.5f}), Vector2(-1, 0));
  EXPECT_EQ(map().GetCameraPositionBounds({-1, 5, 0}), Vector3(0, 5, 0));
  run(1);
  ASSERT_EQ(shownBelow("MapRoot").count(), 4);
  EXPECT_TRUE(SceneObject::find("SLG_Ground_2"));
  EXPECT_FALSE(SceneObject::find("SLG_Ground_1"));

  camera->SetPosition({-500, 0, -500});
  run(1);
  EXPECT_EQ(map().GetSLGCameraPosition(), Vector3::zero);
  for (const auto& [hill, isShown] : {std::pair("RightUPRoot", true),
                                      {"RightRoot", true},
                                      {"UpRoot", true},
                                      {"LeftRoot", false},
                                      {"DownRoot", false}})
    EXPECT_EQ(SceneObject::find(hill) != nullptr, isShown) << hill;

  script("WrapSys.SLG_JumpToGrid(200, 200)");
  run(2);
  // The camera's position runs from 0 in the first corner to 1 at cell 200,200.
  EXPECT_LT(Vector3::distance(map().GetSLGCameraPosition(), {1, 0, 1}), 1e-4f);
  EXPECT_FALSE(SceneObject::find("RightUPRoot"));
  EXPECT_LE(lent("Model_SLG_01"), 7);
}

TEST_F(StrategyMap, DrawsTheBordersOfTheLevels) {
  script(R"(function SLGSys.GetSLGViewRange(level)
    return ({{downX = 10, downY = 20, upX = 15, upY = 23}, {downX = 40, downY = 40, upX = 60, upY = 60}})[level]
  end)");
  show(true);
  ASSERT_TRUE(runUntil([] { return shownBelow("GridRangeRoot_2").count() == 8; }));
  const Ptr<Transform> top = SceneObject::find("GridRangeRoot_1/top")->transform();
  EXPECT_EQ(top->parent()->localPosition(), map().GridPosToScenePosition(10, 20) + Vector3::up * 0.11f);
  // The root stands on the lower corner, 10,20, and the top edge is placed from there: 15 - 10 = 5
  // columns along and 23 - 20 + 1 = 4 rows up, as the last row lies within the border.
  EXPECT_EQ(top->localPosition(), map().GridPosToScenePosition(5, 4) + Vector3(1.6544726f, 0, 0));
  EXPECT_FLOAT_EQ(top->localScale().x, 4.604f);
  // With 201 cells to a side, the rectangle runs from 90 / 201, about 0.448, to 111 / 201, about
  // 0.552.
  EXPECT_EQ(lookOf(SceneObject::find("GridRangeRoot_0/center")->transform())->getVector("_ClipRect"),
            Vector4(90, 111, 90, 111) / 201);
  EXPECT_FALSE(SceneObject::find("GridRangeRoot_3"));
}

TEST_F(StrategyMap, MarksCellsAndPulsesTheGroupThatIsTapped) {
  show(true);
  // Three markers come of these calls: 50,50 is hidden once and then asked for twice, yet counts
  // once, and neither the column -1 nor the kind 9 gives one.
  script(R"(
    local mark = WrapSys.SLG_ShowOrHideGrid
    mark(true, 50, 50, 3, false, 7); mark(false, 50, 50, 0, false, 0); mark(true, 50, 50, 3, true, 7)
    mark(true, 50, 50, 3, true, 7)
    mark(true, 51, 50, 1, false, 7); mark(true, 52, 50, 1, false, 8)
    mark(true, -1, 50, 1, false, 7); mark(true, 53, 50, 9, false, 7)
  )");
  run(1);
  ASSERT_EQ(shownBelow("GridRoot").count(), 3);
  EXPECT_EQ(lent("SLG_Small_WoFang"), 1);
  EXPECT_EQ(markerOn(50, 50)->childCount(), 1);

  // Of two taps whose marker has yet to come, the second counts.
  const auto tap = [](int x, int y) {
    const Vector3 seen = Camera::main()->worldToScreen(map().GetGridPointAtWorldPosition(x, y));
    SceneObject::findComponent<SixStateCamera>()->OnClick(seen, true);
  };
  tap(49, 49);
  tap(51, 50);
  run(0.5);
  EXPECT_EQ(clicks(), "51,50 ");
  // Of the three markers just 51,50 pulses; 52,50 differs from it in the last argument, 50,50 in
  // its kind.
  EXPECT_LT(lookOf(markerOn(51, 50))->getFloat("_Alpha"), 1);
  EXPECT_EQ(lookOf(markerOn(52, 50))->getFloat("_Alpha"), 1);
  EXPECT_EQ(lookOf(markerOn(50, 50))->getFloat("_Alpha"), 1);
  tap(51, 50);
  EXPECT_EQ(clicks(), "- ");
  EXPECT_EQ(lookOf(markerOn(51, 50))->getFloat("_Alpha"), 1);
}

TEST_F(StrategyMap, CanBeLeftAtAnyMoment) {
  const Ptr<Transform> home = Camera::main()->transform()->parent();
  for (const int frames : {0, 1, 2, 3, 5, 8, 13, 60}) {
    SCOPED_TRACE(frames);
    show(true);
    script("WrapSys.SLG_ShowOrHideGrid(true, 50, 50, 3, true, 1)");
    send(EEventType::SLG_DragSceneEnd, box(50), box(51));
    stage.frames(frames, kFrame);
    show(false);
    // Drops what the open map has recorded, so that the check below hears just the events sent
    // after the leaving.
    clicks();
    send(EEventType::SLG_ChangeType, box(2));
    send(EEventType::SLG_DragSceneEnd, box(50), box(52));
    script("WrapSys.SLG_ShowOrHideGrid(true, 50, 50, 3, true, 1); WrapSys.SLG_JumpToGrid(1, 1)");
    // Gives loads begun earlier the time to arrive: a model that comes late must go back too, or
    // it would still count as lent.
    run(0.5);
    EXPECT_EQ(clicks(), "");
    for (const char* name : {"Model_SLG_01", "SLG_Small_WoFang", "SLG_Small_XuanZhong", "SLG_Small_AnSeQu",
                             "SLG_Small_Leve1_C", "SLG_Small_Leve2_A"})
      EXPECT_EQ(lent(name), 0) << name;
    EXPECT_EQ(Camera::main()->transform()->parent(), home);
    forgetTemplates();
  }
  // Anew while the first is loading; and off to another map without leaving.
  show(true);
  frame();
  send(EEventType::SLG_ChangeType, box(3));
  ASSERT_TRUE(runUntil([] { return shownBelow("GridRangeRoot_2").count() == 8; }));
  EXPECT_EQ(lent("SLG_Small_Leve1_C"), 4);
  EXPECT_TRUE(SceneObject::find("SLG_Ground_3"));
  enter(kYard);
  EXPECT_FALSE(map().IsInSixStateScene());
}

}  // namespace
