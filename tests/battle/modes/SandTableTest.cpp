/*
 * Plays the sand table, a scene over the city with several views of a country made of hexagons.
 * Scripts start and end a visit, and the tests run frames until ScenarioManager reports a view or
 * a cell changes its state. SetUp hooks into the scripts, so that the views entered and the steps
 * of the flag are collected in Lua tables and the first view can be chosen. A won cell is first
 * shown as passed, and then its neighbours open one after another.
 */
#include "battle/modes/ModesStage.h"
#include "battle/sandtable/CHexagonMesh.h"
#include "battle/sandtable/CreateHexgonMeshSys.h"
#include "battle/sandtable/ScenarioManager.h"
#include "engine/render/Camera.h"
#include "engine/render/lights/Environment.h"
#include "engine/render/shapes/SkinnedRenderer.h"
#include "engine/render/surfaces/Material.h"
#include "view/camera/maps/ScenarioCamera.h"

namespace {

using namespace brelm;
using TableView = EScenarioStateType;

struct SandTable : ModesStage, testing::Test {
  void SetUp() override {
    enterCity();
    // FirstView replaces the usual first view once it is set; a view numbered 0 works too, since 0
    // counts as true in Lua. Take joins what was collected and empties the table, so each check
    // sees only what came since the last one.
    script(R"(
      Views, Steps = {}, {}
      local usual = ScenarioSys.Scenario_GetEnterMapType
      function ScenarioSys.Scenario_GetEnterMapType() return FirstView or usual() end
      LuaEvent.Add(classes.EEventType.Scenario_EnterState, function(view) table.insert(Views, view) end)
      LuaEvent.Add(classes.EEventType.Scenario_FlagAnim, function(step) table.insert(Steps, step) end)
      function Take(name) local text = table.concat(_G[name], ' '); _G[name] = {}; return text end
    )");
  }

  static ScenarioManager& table() { return *ScenarioManager::Instance(); }
  static std::string take(const char* name) { return script(concat("return Take('", name, "')")).text(); }
  static void beginIn(TableView view) { script(concat("FirstView = ", view, "; ScenarioSys.Enter()")); }
  // The result is taken before the extra 0.2 seconds, which run whether or not the view was
  // reached.
  bool reach(TableView view) {
    const bool isThere = runUntil([&] { return table().GetCurStateID() == view; }, 5);
    run(0.2);
    return isThere;
  }
  // Needs a cell that exists in the country now shown, as the state is read without a check.
  static EnumHexagonState cell(int x, int y) {
    return CreateHexgonMeshSys::Instance()->m_storySHU()->GetHexagonState(x, y)->BaseState;
  }
  /// The first cell is won, and the player is back at the table.
  void win() {
    // Views is emptied at the end but Steps is not, so a later take of Steps still holds those of
    // this win.
    script("ScenarioSys.Enter(); WrapSys.Scenario_ClickCell(1, 3); ScenarioSys.WinChosenCell(); Views = {}");
  }
};

TEST_F(SandTable, LeadsFromTheLordsToTheMapAndBack) {
  script("ScenarioSys.Enter(); HintSys.AddHints = function(text) Hint = text end");
  ASSERT_TRUE(runUntil([] { return shownBelow("Model_Left/playerRoot").count() == 1; }));
  // The first view has nothing to return to, and the lords 2 and 3 cannot be chosen. The replaced
  // AddHints keeps the text of the refusal.
  EXPECT_FALSE(table().ReturnWindow());
  EXPECT_FALSE(table().ClickCardModel(2));
  EXPECT_FALSE(table().ClickCardModel(3));
  EXPECT_EQ(script("return Hint").text(), "The South is not open yet.");

  ASSERT_TRUE(table().ClickCardModel(1));
  ASSERT_TRUE(reach(TableView::HeroIdle));
  script("WrapSys.Scenario_EnterViewMap()");
  ASSERT_TRUE(reach(TableView::MapDetail));
  // The views passed on the way are recorded as well; the visit begins in 0 and ends in 7, which
  // is MapDetail.
  EXPECT_EQ(take("Views"), "0 1 2 4 8 7");

  // A tap where a cell is seen selects it, and marks those around it that are locked.
  const Vector3 seen = table().mCamera->worldToScreen(CreateHexgonMeshSys::Instance()->GridToWorldPosition(2, 3));
  table().DragCamera()->OnClick(seen, true);
  // Of the six cells around this one, five are locked.
  EXPECT_EQ(shownBelow("FXRoot/Adjacent").count(), 5);
  run(1);

  script("WrapSys.Scenario_ShowFlag(1, 3, true, 1, false, false); WrapSys.Scenario_ShowShield(2, 2)");
  script("WrapSys.Scenario_ShowShield(2, 2); WrapSys.Scenario_HideShield(5, 5)");
  // The shield was asked for twice, and one was hidden that had never been shown: a single flag
  // and a single shield remain.
  ASSERT_TRUE(runUntil([] { return shownBelow("FlagRoot").count() == 2; }));
  // The material is fetched before the zoom and its colour read afterwards, when the flag has to
  // be half transparent.
  const auto silk = shownBelow("FlagRoot")[0]->object()->componentInChildren<SkinnedRenderer>()->sharedMaterial();
  table().DragCamera()->ZoomCamera(-0.1f);
  ASSERT_TRUE(reach(TableView::MapView));
  EXPECT_NEAR(silk->color().a, 0.5f, 0.01f);
  EXPECT_TRUE(shownBelow("FXRoot/Adjacent").empty());

  EXPECT_TRUE(table().ReturnWindow());
  ASSERT_TRUE(reach(TableView::StateView));
  EXPECT_TRUE(shownBelow("FlagRoot").empty());
  table().ReturnWindow();
  ASSERT_TRUE(reach(TableView::HeroView));
  EXPECT_EQ(take("Views"), "5 9 6 0");
  EXPECT_EQ(table().mCamera->transform()->parent()->object()->name(), "CameraInfo");
}

TEST_F(SandTable, RevealsWhatAWinHasOpenedCellByCell) {
  using enum EnumHexagonState;
  win();
  // The win does not show at once: the cell keeps its old state until frames have run.
  EXPECT_EQ(cell(1, 3), EHS_UnPass);
  const auto opened = [] {
    return std::ranges::count_if(CreateHexgonMeshSys::GetAdjacentCell(1, 3),
                                 [](auto near) { return cell(near.x, near.y) == EHS_UnPass; });
  };
  ASSERT_TRUE(runUntil([] { return cell(1, 3) == EHS_Passed; }));
  run(0.6);
  // Times count from the moment the cell is passed: no neighbour is open after 0.6 seconds, one
  // after 0.8 and all six after 2.4. Step 1 is reported by the time the first one opens, step 2
  // only later.
  EXPECT_EQ(opened(), 0);
  run(0.2);
  EXPECT_EQ(opened(), 1);
  EXPECT_EQ(take("Steps"), "1");
  run(1.6);
  EXPECT_EQ(opened(), 6);
  EXPECT_EQ(take("Steps"), "2");
}

TEST_F(SandTable, ShowsEachWinHoweverSoonItFollows) {
  win();
  for (const int x : {2, 3}) {
    // The cells that the last win has opened are still being shown.
    run(1);
    script(concat("WrapSys.Scenario_ClickCell(", x, ", 3); ScenarioSys.WinChosenCell()"));
    frame();
    // One second after a win its neighbours are not all revealed. The next win must not wait for
    // them: a frame later its own cell already shows as open, but not yet as passed.
    EXPECT_EQ(cell(x, 3), EnumHexagonState::EHS_UnPass);
  }
  EXPECT_TRUE(runUntil([] { return cell(3, 3) == EnumHexagonState::EHS_Passed; }, 5));
  script("ScenarioSys.Leave(); ScenarioSys.Enter()");
  EXPECT_EQ(table().GetCurStateID(), TableView::HeroView);
}

TEST_F(SandTable, RevealsAllAtOnceWhenTheFlagGoesBeforeItHasOpened) {
  win();
  ASSERT_TRUE(runUntil([] { return !shownBelow("FlagRoot").empty(); }));
  // In frames so long that the wait is over before the view has its camera.
  table().UnlockCountryResult(true);
  stage.frames(3, 0.1);
  // The won cell and its neighbour have both changed within 0.3 seconds, and step 1 is left out.
  EXPECT_EQ(cell(1, 3), EnumHexagonState::EHS_Passed);
  EXPECT_EQ(cell(1, 4), EnumHexagonState::EHS_UnPass);
  EXPECT_TRUE(reach(TableView::HeroView));
  EXPECT_EQ(take("Steps"), "2");
}

TEST_F(SandTable, ShowsAnotherPlayersCountryAndTheOwnAgain) {
  beginIn(TableView::MapView);
  ASSERT_TRUE(reach(TableView::MapDetail));
  // The number 5 << 32 has only zeros in its low 32 bits, so cutting it to 32 bits would give 0.
  // The country made up here has one cell at (40, player >> 32), which is (40, 5) only if the
  // number arrives whole.
  script(R"(
    function ScenarioSys.GetScenarioListByCountryAndPlayerID(_, player)
      return {count = 1, list = {{x = 40, y = player >> 32, state = 4}}}
    end
    function ScenarioResSys.CS_CheckClickCell(_, _, player) Host = player end
    classes.EventSys.AddEventNow(classes.EEventType.UI_ScenarioRes_VisitePlayer, 5 << 32, 2)
    WrapSys.Scenario_ClickCell(40, 5)
  )");
  EXPECT_EQ(script("return Host").integer(), int64_t{5} << 32);
  send(EEventType::UI_ScenarioRes_UnVisitePlayer, box(1));
  // The own cells are back without a frame between; the grids are counted a second later, when
  // just one of the two may still be lent.
  EXPECT_EQ(cell(1, 3), EnumHexagonState::EHS_UnPass);
  run(1);
  EXPECT_EQ(lent("zxjq_WangGe_2"), 0);
  EXPECT_EQ(lent("zxjq_WangGe_1"), 1);
}

TEST_F(SandTable, CanBeLeftAtAnyMoment) {
  const float cityFog = Environment::current().fogEnd;
  for (const TableView first : {TableView::HeroView, TableView::MapView, TableView::MapDetail, TableView::MapForward}) {
    // Four first views and seven counts of frames make 28 visits, each cut short at another
    // moment.
    for (const int frames : {0, 1, 2, 3, 5, 20, 30}) {
      SCOPED_TRACE(concat("view ", first, " after ", frames));
      beginIn(first);
      EXPECT_NE(Environment::current().fogEnd, cityFog);
      script("WrapSys.Scenario_ShowFlag(1, 3, true, 1, true, true); WrapSys.Scenario_ShowShield(2, 2)");
      stage.frames(frames, kFrame);
      // Begins a step back, so that the visit ends one frame later while that may still be under
      // way.
      table().ReturnWindow();
      frame();
      script("ScenarioSys.Leave()");
      run(0.1);
      EXPECT_TRUE(shownBelow("Scene_MainRoot").empty());
      EXPECT_EQ(Environment::current().fogEnd, cityFog);
      EXPECT_EQ(lent("flag_blue") + lent(RessType::RT_SkillItem, "fx_guozhan_qizhao_01"), 0);

      // Nothing of that visit moves the next.
      beginIn(TableView::HeroView);
      run(0.7);
      EXPECT_EQ(table().GetCurStateID(), TableView::HeroView);
      EXPECT_FALSE(table().DragCamera()->enabled());
      script("ScenarioSys.Leave()");
      send(EEventType::ManualChangeQuality);
      EXPECT_EQ(lent(RessType::RT_MonsterPrefab, "lord_north_H") + lent("zxjq_Color_1"), 0);
      // Empties the pool, so that the next round has to wait for its templates again.
      forgetTemplates();
    }
  }
}

TEST_F(SandTable, StaysHiddenWhenItsSceneLacksSomethingAndEndsWithTheCity) {
  const Ptr<SceneObject> effects =
      SceneObject::find("Scene_MainRoot")->transform()->find("CameraAndModelRoot_Prefab/FXRoot")->object();
  // Under another name the object is not found by the table. The pointer is kept to give the name
  // back, which the visits below need.
  effects->setName("Other");
  table().OnEnter(1);
  EXPECT_THAT(TestStage::takeErrors(), testing::ElementsAre(testing::HasSubstr("FXRoot is Null")));
  EXPECT_FALSE(table().IsInScenario());
  EXPECT_TRUE(shownBelow("Scene_MainRoot").empty());

  effects->setName("FXRoot");
  beginIn(TableView::MapDetail);
  run(0.5);
  // The map changes in the middle of the visit, without Leave being called.
  enter(kYard);
  EXPECT_FALSE(table().IsInScenario());
  enterCity();
  beginIn(TableView::MapView);
  EXPECT_TRUE(reach(TableView::MapDetail));
  script("ScenarioSys.Leave()");

  // Who still sits down while the city is being left asks for materials that find no table.
  send(EEventType::ManualChangeQuality);
  forgetTemplates();
  // EnterMap only begins the change, so this visit starts while the old city is still there. It
  // has to go down with the city and log no error.
  script("MapManager.EnterMap(9)");
  beginIn(TableView::MapView);
  EXPECT_TRUE(runUntil([] { return !SceneObject::find("Scene_MainRoot"); }));
  run(2);
  EXPECT_THAT(TestStage::takeErrors(), testing::IsEmpty());
}

}  // namespace
