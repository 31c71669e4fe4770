/*
 * Opens, hides and closes windows through the manager, through events and through script calls,
 * and checks what the scripts go through and what remains afterwards. Each test starts with
 * begin(), which installs scripts that note their steps in the Lua table "heard" and run whatever
 * the test puts into "on". Loading takes frames, so tests wait with open() or runUntil() before
 * they look at a window, and takeHeard() empties the notes between two checks. Table rows must be
 * added before begin(). Functions of UIManager that a test replaces need ForgetFunctions() before
 * the manager calls the new ones.
 */
#include "client/Player.h"
#include "core/start/GameRoot.h"
#include "core/start/GameStart.h"
#include "engine/script/ScriptEnvironment.h"
#include "engine/ui/UiState.h"
#include "engine/ui/UiTools.h"
#include "engine/ui/tweens/TweenAlpha.h"
#include "lua/CLuaSystemManager.h"
#include "lua/calls/WindowCalls.h"
#include "resources/ResourceMgr.h"
#include "ui/windows/BrelmUIAttr.h"
#include "ui/windows/WindowStage.h"

namespace brelm {
namespace {

using testing::Contains;
using testing::HasSubstr;
using Windows = WindowStage;

/// Makes the window fade for so long when it closes.
void giveCloseTween(const Ptr<BrWindow>& window, float seconds) {
  // The component is added to a window that already exists, so the tween has to be handed to the
  // window for its close to wait for it.
  const auto fade = window->object()->addComponent<TweenAlpha>();
  fade->useType = Tween::Close, fade->duration = seconds;
  window->AddDynamicTweens({fade});
}

TEST_F(Windows, GoThroughTheirStepsInOrder) {
  begin();
  // The listeners note an event's number with + for opening and - for closing, in between the
  // steps of the scripts. The two requests at the end fall into one load, so the window must open
  // once, with the state and parameters of the second.
  script(R"(
    for _, event in ipairs {'UIViewOpenClose', 'UI_Msg_ViewRealOpenClose', 'UI_Msg_ViewOpenClose_HandlePause', 'OpenUIFinished'} do
      local number = classes.EEventType[event]
      LuaEvent.Add(number, function(isOpen) heard[#heard + 1] = number .. (isOpen and '+' or '-') end)
    end
    on['ResultWindow.InitView'] = function(_, state, parameters) given = state .. parameters.word end
    WrapSys.BrelmWindowMgr_SetWindowStatus('ResultWindow', 1, 1, {word = 'first'})
    WrapSys.BrelmWindowMgr_SetWindowStatus('ResultWindow', 1, 2, {word = 'last'}))");
  ASSERT_TRUE(runUntil([] { return isOpen(kSheet); }));
  // Event 1246 comes twice during an opening, once before InitView and once at the end.
  EXPECT_EQ(takeHeard(), "OnCreate 1246+ InitView 9+ 896+ 1246+");
  // State 2 and the word "last" belong to the second request; the first has been overtaken.
  EXPECT_EQ(script("return given").text(), "2last");
  script("on = {}");
  run(0.4);
  EXPECT_EQ(takeHeard(), "788+") << "its tween is through";

  tap(kSheet, "home");
  // The script's CanButtonClick returns false while isLocked is set, so of the two taps only the
  // one on "home" may be heard.
  script("isLocked = true"), tap(kSheet, "again"), script("isLocked = false");
  EXPECT_EQ(takeHeard(), "HandleWidgetClick:home");

  giveCloseTween(window(kSheet), 0.3f);
  int callbacks = 0;
  // The second call meets a close already under way. It must neither start another nor lead to a
  // second callback.
  for (int twice = 0; twice < 2; ++twice) window(kSheet)->DisableSelf(false, [&](const auto&) { ++callbacks; });
  // After 0.2 of the 0.3 seconds of fading only the first event is out. The next 0.2 pass the end,
  // and the remaining steps follow.
  run(0.2);
  EXPECT_EQ(takeHeard(), "9-");
  run(0.2);
  EXPECT_EQ(takeHeard(), "OnDisableView Release 1246- 896- OnDestory");
  EXPECT_EQ(callbacks, 1);
  EXPECT_TRUE(isGone(kSheet));

  const Ptr<BrWindow> closing = open(kSheet);
  // Five seconds of fading keep the window closing for the whole rest of the test unless something
  // cuts it short.
  giveCloseTween(closing, 5);
  closing->DisableSelf();
  // In Lua 0 counts as true, so "refuses and 0 or allow(...)" yields 0 while refuses is set and
  // otherwise asks the original function.
  script(
      "allow = UIManager.CS_CheckCanOpenUIByPrio UIManager.CS_CheckCanOpenUIByPrio = function(...) return refuses and "
      "0 or allow(...) end");
  // The manager must look the function up again, or it would go on calling the one from before the
  // replacement.
  CLuaSystemManager::Instance()->ForgetFunctions();
  script("refuses = true WrapSys.BrelmWindowMgr_SetWindowStatus('ResultWindow', 1, 0) refuses = false");
  EXPECT_TRUE(closing->isClosing) << "a refused request changes nothing";
  // The new request does not revive the closing window but yields another object, although the
  // fade of the old one has seconds left.
  EXPECT_NE(open(kSheet).raw(), closing.raw()) << "a close under way ends at once";
  EXPECT_TRUE(isOpen(kSheet) && !UiTools::isHidden(window(kSheet)->transform()));
}

TEST_F(Windows, MishapsLeaveTheOthersAndTheInputWorking) {
  begin();
  // Counting has to start before the request, since the test expects exactly one such event from
  // the cancelled load.
  const auto dropped = Heard::of(EEventType::RemoveLoadingWindow);
  windows().SetWindowStatus(kBand, true), close(kBand);
  run(0.5);
  EXPECT_EQ(dropped->first.count(), 1);
  EXPECT_TRUE(isGone(kBand) && takeHeard().empty()) << "closed during its load";

  windows().SetWindowStatus(kSheet, true), close(kSheet), windows().SetWindowStatus(kSheet, true);
  run(0.5);
  EXPECT_TRUE(isOpen(kSheet)) << "closed and opened again during its load";
  const int depth = window(kSheet)->GetWindowDepth();
  // Opening an open window again must neither repeat OnCreate and InitView nor raise its depth.
  open(kSheet);
  EXPECT_EQ(takeHeard(), "OnCreate InitView") << "opened twice";
  EXPECT_EQ(window(kSheet)->GetWindowDepth(), depth);
  close(kSheet), frame();

  // The first deed raises an error; the other three close the window from within its own script,
  // by way of the scripts, the window itself and the manager.
  const char* kDeeds[] = {"error('boom')", "UIManager.Close 'ResultWindow'", "self.csobj:DisableSelf(false)",
                          "classes.BrelmWindowMgr.Instance:CloseAllPopWindows(nil)"};
  // Six steps with four deeds each make 24 rounds, and each round must leave the window closed and
  // the battle's button working.
  for (const std::string step :
       {"OnCreate", "InitView", "HandleWidgetClick", "OnDisableView", "Release", "OnDestory"}) {
    for (const std::string deed : kDeeds) {
      SCOPED_TRACE(step + ": " + deed);
      script(concat("on = {['ResultWindow.", step, "'] = function(self) ", deed, " end}"));
      // A synchronous load has the window there at once, so the deed in OnCreate or InitView
      // happens inside this very call.
      windows().SetWindowStatus(kSheet, true, 0, nullptr, nullptr, /*isSync=*/true);
      frame();
      // The deed may have closed the window already; only if it is still there can a tap lead to
      // HandleWidgetClick.
      if (window(kSheet)) tap(kSheet, "home");
      close(kSheet), frame();
      EXPECT_TRUE(isGone(kSheet));
      // Errors must be logged in the round that raises one and in no other: closing from within a
      // step is no mistake.
      EXPECT_EQ(TestStage::takeErrors().empty(), deed != kDeeds[0]);
      EXPECT_TRUE(touchesWork());
    }
  }
  script("on = {}");

  // The failing load is tried both ways, because an asynchronous one fails later, outside the
  // call.
  for (const bool isSync : {false, true}) windows().SetWindowStatus("NoSuchWindow", true, 0, nullptr, nullptr, isSync);
  run(0.2);
  EXPECT_TRUE(isGone("NoSuchWindow"));
  // Empties the errors of the missing window, so that the next check sees only those of the broken
  // script.
  TestStage::takeErrors();

  addScript("Window.NetLoadingWindow", "error 'broken'");
  open("NetLoadingWindow"), close("NetLoadingWindow");
  EXPECT_THAT(TestStage::takeErrors(), Contains("init lua file error NetLoadingWindow"));

  // The object disappears without any call to the manager, which must then undo by itself what the
  // full-screen window did: the battle is visible again, on top and open to touches.
  destroy(open(kFull)->object());
  run(0.3);
  EXPECT_TRUE(isGone(kFull)) << "destroyed behind the manager's back";
  EXPECT_EQ(window("PlayUIWindow")->object()->component<UiPanel>()->alpha(), 1);
  EXPECT_EQ(BrelmUILayerMgr::Instance()->GetTopWindowName(), "PlayUIWindow");
  EXPECT_TRUE(touchesWork());

  destroy(open(kFull)->object());
  open(kFull);
  run(0.3);
  EXPECT_TRUE(isOpen(kFull)) << "opened again in the frame in which it was destroyed";
}

TEST_F(Windows, TwoHundredOpeningsLeaveNothing) {
  begin();
  // The keys of "alive" are weak, so an entry lasts only as long as something else holds its
  // table. The closure holdsAll captures the window's script and its parameters and is given to
  // native listeners; if one of them kept it after the close, both tables would stay alive.
  script(R"(
    alive = setmetatable({}, {__mode = 'k'})
    on['ResultWindow.InitView'] = function(self, _, parameters)
      alive[self], alive[parameters] = true, true
      local function holdsAll() return self, parameters end
      classes.WindowEventLister.Instance:RegisterOnClick(self.csobj:GetTrans('home').object, holdsAll)
      classes.BrelmUIEventComponent.CreatePress(self.csobj, self.csobj:GetTrans 'again', classes.Vector2(9, 9), holdsAll)
      self.csobj:RegisterNewView('BossShowUpWindow', true, 'sheet')
    end
    on['BossShowUpWindow.InitView'] = function(self) alive[self] = true end)");
  // Keeps a pointer to the parts of each opening, so that their reference counts can be read after
  // they are destroyed.
  List<Ptr<Object>> parts;
  const auto openAndClose = [&] {
    script("UIManager.Open('ResultWindow', {}) heard = {}");
    // The view inside the window must have arrived too, since its script and its node are among
    // the things checked.
    ASSERT_TRUE(runUntil([] { return windows().GetViewLua(kSheet, kBand) != nullptr; }));
    parts.addRange({window(kSheet), node(kSheet, "home")->object(), node(kSheet, kBand)->object()});
    close(kSheet), frame();
  };
  // One opening goes before the count, so that whatever is created once on first use is not taken
  // for a leak.
  openAndClose();
  const int components = SceneObject::findComponents<Component>(true).count();
  for (int i = 0; i < 200; ++i) openAndClose();
  run(0.5);
  // Several rounds are needed because what one collection frees may let go of objects that only
  // the next can collect.
  for (int round = 0; round < 4; ++round) CLuaSys::Instance()->LuaEnv()->tick(), CLuaSys::Instance()->LuaFullGC();

  EXPECT_EQ(SceneObject::findComponents<Component>(true).count(), components);
  // There were 201 openings, so even one leftover entry for each would go far beyond this bound.
  EXPECT_LT(UiState::get().homes.count(), 40);
  EXPECT_TRUE(script("return next(alive) == nil").boolean()) << "a table of the scripts is still held";
  // The one remaining reference is that of the list itself. The remainder tells which part is
  // held: 0 the window, 1 its button, 2 the node of the inner view.
  for (int i = 0; i < parts.count(); ++i) ASSERT_EQ(parts[i].raw()->referenceCount(), 1u) << "part " << i % 3;
}

TEST_F(Windows, FullScreenOnesPauseWhatTheyCover) {
  begin();
  const Ptr<UiPanel> battle = window("PlayUIWindow")->object()->component<UiPanel>();
  const Ptr<BrelmUILayerMgr> layers = BrelmUILayerMgr::Instance();
  // Records the last call as the window's name followed by its flag, such as "LoginWindow1", in
  // place of the real handling of the camera.
  script("function UIManager.CS_CheckSceneCameraForUI(name, _, isShown) camera = name .. isShown end");
  CLuaSystemManager::Instance()->ForgetFunctions();
  open(kPopup), open(kFull);
  // The popup was opened first but belongs to a higher layer, so it stays above the full-screen
  // window.
  EXPECT_GT(window(kPopup)->GetWindowDepth(), window(kFull)->GetWindowDepth());
  EXPECT_GT(window(kFull)->GetWindowDepth(), battle->depth);
  // While the full-screen window is still opening, touches are blocked and the battle already
  // counts as covered, but the scripts have not yet been told about the camera.
  EXPECT_FALSE(WindowEventLister::m_canReceiveUIEvent() || layers->IsVisible("PlayUIWindow"));
  EXPECT_TRUE(script("return camera == nil").boolean());
  run(0.3);
  EXPECT_TRUE(WindowEventLister::m_canReceiveUIEvent());
  EXPECT_EQ(battle->alpha(), 0);
  EXPECT_EQ(script("return camera").text(), "LoginWindow1");
  // The two queries differ here: the name is that of the popup, while the window returned is the
  // full-screen one beneath it.
  EXPECT_EQ(layers->GetTopWindowName(), kPopup);
  EXPECT_EQ(layers->GetTopWindow(), window(kFull));

  for (const bool hide : {true, false}) {
    // Hiding everything switches off the camera of the windows and leaves the windows as they are.
    EventSys::AddEventNow(EEventType::UI_Msg_HideAllUI, box(hide));
    EXPECT_NE(windows().m_uicamera->enabled(), hide);
  }
  // HideWindow spares the window that it names and hides the others.
  script("WrapSys.HideWindow 'Popupswindow'");
  EXPECT_TRUE(window(kPopup)->isActive() && !window(kFull)->isActive());
  script("WrapSys.OpenHideWindow() WrapSys.CloseAllWindowExcept()");
  run(0.3);
  // Closing all windows without naming an exception still leaves the battle's own window, which
  // must be visible again.
  EXPECT_TRUE(isGone(kPopup) && isGone(kFull) && layers->IsVisible("PlayUIWindow"));
  EXPECT_EQ(battle->alpha(), 1);
  EXPECT_EQ(script("return camera").text(), "LoginWindow0");

  // The cover closes while a camera's show hides them all.
  open(kFull), run(0.3);
  // The popup is gone by now, so the name spares no open window. The battle must be restored even
  // though its cover went away while both were hidden.
  script("WrapSys.HideWindow 'Popupswindow'"), close(kFull), run(0.3);
  script("WrapSys.OpenHideWindow()"), run(0.3);
  EXPECT_EQ(battle->alpha(), 1);

  // Whatever stops the timers must not leave the touches blocked.
  const std::pair<const char*, Delegate<void()>> kEnds[] = {
      {"the window closes", [] { close(kFull); }},
      {"the network asks", [] { CSCallLua::ShowNetPopupsWindow("a", "b", nullptr, nullptr, nullptr, nullptr); }},
      {"a logout", [] { GameRoot::Instance()->ResetGameSys(); }},
      {"the manager goes", [] { windows().Dispose(); }}};
  for (const auto& [why, end] : kEnds) {
    // Each round opens the window afresh, since touches are blocked only during an opening; the
    // end has to come before any frame runs.
    close(kFull), open(kFull);
    ASSERT_FALSE(WindowEventLister::m_canReceiveUIEvent()) << why;
    end();
    EXPECT_TRUE(WindowEventLister::m_canReceiveUIEvent()) << why;
  }
}

TEST_F(Windows, LoadViewsIntoThemselves) {
  // The row makes Popupswindow a tab of ResultWindow, on which the last check of this test
  // depends.
  addRows("ResUICommonTabList",
          "- {ID: 9001, ChildWindow: Popupswindow, sort: 1, ParentWindow: ResultWindow, name: a, module: b}");
  begin();
  const Ptr<BrWindow> sheet = open(kSheet, 7);
  takeHeard();
  script("on['BossShowUpWindow.InitView'] = function(_, state, parameters) given = state .. parameters end");
  sheet->RegisterNewView(kBand, false, "sheet", true);
  // The view is still loading at this point. Enabling and hiding it must be remembered and applied
  // when it arrives.
  sheet->EnableNewView(kBand, box("late"));
  sheet->SetViewActive(kBand, false);
  ASSERT_TRUE(runUntil([&] { return sheet->GetViewLua(kBand) != nullptr; }));
  const Ptr<SceneObject> band = node(kSheet, "sheet/BossShowUpWindow")->object();
  // The 7 is the state with which the window was opened, and "late" is the parameter given to
  // EnableNewView.
  EXPECT_EQ(script("return given").text(), "7late");
  EXPECT_FALSE(band->activeSelf());
  // A view takes the depth of its window, or it would be drawn above or below the rest of it.
  EXPECT_EQ(band->component<UiPanel>()->depth, sheet->GetWindowDepth());
  sheet->CloseNewView(kBand);
  // Closing a view only disables it: neither Release nor OnDestory is heard.
  EXPECT_EQ(takeHeard(), "OnCreate InitView OnDisableView");

  sheet->RegisterNewView("NoSuchView", true, "sheet"), frame();
  // The expected line is below the level of an error, so the log has to take in more than errors.
  TestStage::takeLog(), Log::setErrorsOnly(false);
  sheet->EnableNewView("NoSuchView");
  EXPECT_THAT(TestStage::takeLog(), Contains(testing::Field(&Log::Line::text, HasSubstr("not contain this viewName"))))
      << "the window no longer waits for it";

  // Two requests for one template must yield two separate copies, each handed to its own callback.
  script(R"(
    got = {}
    local parent = classes.BrelmWindowMgr.Instance:GetWindow('ResultWindow').transform
    for _ = 1, 2 do
      classes.BrelmWindowMgr.Instance:LoadUIView('HintUIWindow', parent, function(view) got[#got + 1] = view end)
    end)");
  EXPECT_TRUE(
      runUntil([] { return script("return #got == 2 and got[1] ~= got[2] and got[2].layer == 21").boolean(); }, 1));

  // One whose node does not exist still belongs to the window.
  sheet->RegisterNewView(kFull, true, "noSuchNode", true);
  ASSERT_TRUE(runUntil([&] { return sheet->GetViewLua(kFull) != nullptr; }));
  // Without its node the view hangs below the root of all windows. It still gets the depth of the
  // sheet and must go away with it.
  const Ptr<Transform> stray = BrelmUITools::GetTrans(windows().m_windowRootTrans, kFull);
  EXPECT_EQ(stray->object()->component<UiPanel>()->depth, sheet->GetWindowDepth());

  open(kPopup), close(kSheet), frame();
  // The pointer was used just above, so its testing false now means that the node has been
  // destroyed.
  EXPECT_FALSE(stray);
  EXPECT_TRUE(isGone(kPopup)) << "the window of a tab closes with its parent";
}

TEST_F(Windows, GetWhatTheyWaitForThoughOthersGiveUp) {
  begin();
  const Ptr<BrWindow> sheet = open(kSheet), popup = open(kPopup);
  // Both windows wait for the same template. The one that closes first must not take the load away
  // from the other.
  for (const Ptr<BrWindow>& one : {sheet, popup}) one->RegisterNewView(kBand, true, "noSuchNode", true);
  close(kSheet);
  EXPECT_TRUE(runUntil([&] { return popup->GetViewLua(kBand) != nullptr; }, 1));

  // One that arrives hidden waits for its first showing.
  takeHeard();
  popup->RegisterNewView(kFull, false, "noSuchNode");
  EXPECT_TRUE(runUntil([&] { return popup->GetViewLua(kFull) != nullptr; }, 1));
  // Leaves time for an InitView that should not come before the view is shown.
  run(0.1);
  EXPECT_EQ(takeHeard(), "OnCreate");

  // A change of scene drops all loads.
  windows().SetWindowStatus(kSheet, true);
  // The manager must forget the window together with its load. Otherwise the next open() would
  // wait for something that never arrives, and give up.
  ResourceMgr::CancelLoadingRes();
  EXPECT_TRUE(isGone(kSheet));
  open(kSheet);
}

TEST_F(Windows, OfferTheirToolsToScripts) {
  begin();
  open(kSheet), run(0.4);
  // Goes through the calls that scripts use: static ones on View that take a node, and methods of
  // the window that take a node or its name. Changes are read back, such as the red 'ff0000ff'
  // that must return after the grey is lifted. The calls under pcall are meant to raise an error,
  // for a window that is not open or for nil.
  script(R"(
    local View, Tools = classes.BaseUIViewComponent, classes.BrelmUITools
    local view = classes.BrelmWindowMgr.Instance:GetWindow 'ResultWindow'
    local root, title, home = view.m_currentTrans, view:GetTrans 'title', view:GetTrans('sheet', 'home')
    local label = title.object:component 'UiLabel'
    assert(View.GetTrans(root, 'title') == title)
    View.SetLabel(title, 'static') assert(label.text == 'static')
    view:SetLabel('title', 'by name') assert(label.text == 'by name')
    view:SetLabel(title, 7) assert(label.text == '7')
    View.SetActive(home, false, false) assert(not WrapSys.WidgetTools_GetActive(home))
    view:SetActive('home', true) assert(WrapSys.WidgetTools_GetActive(home))
    local x = home.localPosition.x
    View.Show(home, false, true) assert(home.localPosition.x ~= x)
    view:Show('home', true) assert(home.localPosition.x == x)
    view:SetSpriteColor(title, 255, 0, 0) assert(View.GetColor(title) == 'ff0000ff')
    view:SetGray('title', true) assert(View.GetColor(title) ~= 'ff0000ff')
    view:SetGray(title, false) assert(View.GetColor(title) == 'ff0000ff')
    Tools.SetWidgetGradientColor(label, 1, 0, 0, 1, 0, 0, 1, 1)
    Tools.SetWidgetGradientColor(label, '#ff0000', '#0000ff')
    view:PlayNormalTweenByGameObject(home.object, true, true, function(from) played = from end)
    assert(played == view)
    local function nothing() end
    classes.BrelmUIEventComponent.AddDragCallBack(nothing, nothing, nothing, classes.Vector4(0, 0, 1, 1))
    classes.BrelmUIEventComponent.Create(view, 'home', classes.Vector2(9, 9), nothing, nothing, nothing):Release()

    WrapSys.BrelmUITools_HideUIByLayer(home, false)
    WrapSys.WidgetTools_SetLayerExcept(root.object, 0, home.object.layer)
    assert(title.object.layer == 0 and home.object.layer ~= 0)
    WrapSys.WidgetTools_SetUILayer(root.object) assert(home.object.layer == 21)
    WrapSys.WidgetTools_RefreshTransPosition(nil)
    WrapSys.AddTopBarWindow 'ResultWindow' WrapSys.AddTopBarWindow 'Popupswindow' assert(WrapSys.GetTopBarCount() == 1)
    WrapSys.HideWindows {'PlayUIWindow'} assert(not WrapSys.WidgetTools_GetActive(root))
    WrapSys.NpcShowingCallBack() assert(WrapSys.WidgetTools_GetActive(root))
    assert(not pcall(WrapSys.GetIsFullScreen, 'Popupswindow'))
    assert(not pcall(WrapSys.WidgetTools_SetLayer, nil, 0) and not pcall(WrapSys.WidgetTools_GetActive, nil))
    WrapSys.BrelmWindowMgr_SetWindowStatus('ResultWindow', 2, 0))");
  // The script's last request passes 2 where 1 would open the window, and so closes it.
  EXPECT_TRUE(isGone(kSheet));
}

TEST_F(Windows, ReadTheirScriptAnewOnceOutOfSight) {
  begin();
  open(kSheet);
  SceneObject::find("_GameRoot")->component<GameStart>()->RUN_WITH_DE_LUA = false;
  const auto isKnown = [] { return script("return package.loaded['Window.ResultWindow'] ~= nil").boolean(); };
  // The reload is only noted while the window is open: its module stays in package.loaded until
  // the window has closed.
  script("classes.BrelmWindowMgr.Instance:ReloadLuaWindowScript 'ResultWindow'"), run(0.2);
  EXPECT_TRUE(isKnown() && isOpen(kSheet));
  close(kSheet), run(0.2);
  EXPECT_FALSE(isKnown());
}

TEST_F(Windows, AreSeenAgainAtTheLoginThoughAScriptHasHiddenThemAll) {
  begin();
  // No matching call with false follows, so only the logout can switch the camera on again.
  EventSys::AddEventNow(EEventType::UI_Msg_HideAllUI, box(true));
  EventSys::AddEventNow(EEventType::UI_Msg_LoginOut);
  ASSERT_TRUE(runUntil([] { return state() == EGameStateType::LoginState; }));
  EXPECT_TRUE(windows().m_uicamera->enabled());
}

TEST_F(Windows, StayLoadedForTheDelayUnlessTheTableKeepsThem) {
  // Only the band has a row. It gives the band the index 50 checked below, and the band is also
  // the window that outlasts its close.
  addRows("ResWindowConfigList", "- {ID: 9001, windowName: BossShowUpWindow, viewOption: 5, staticLayer: 50}");
  begin();
  // The delay is in milliseconds: a window closed for 0.6 seconds is still there, one closed for
  // 1.6 seconds is not.
  windows().m_destoryDelayTime = 1000;
  const Ptr<BrWindow> sheet = open(kSheet), band = open(kBand);
  const int depth = sheet->GetWindowDepth();
  EXPECT_EQ(BrelmUILayerMgr::Instance()->GetLayerData(kBand)->m_index, 50);
  close(kSheet), close(kBand), run(0.6);
  // Opened again within the delay, the same object comes back with its former depth, not a new
  // copy.
  EXPECT_EQ(open(kSheet).raw(), sheet.raw());
  EXPECT_EQ(sheet->GetWindowDepth(), depth);
  // By now 1.8 seconds have passed since the first close. The reopening must have called off the
  // pending destruction.
  run(1.2);
  EXPECT_TRUE(isOpen(kSheet));
  close(kSheet), run(1.6);
  // The sheet has been destroyed, while the band, closed much longer, is still loaded and merely
  // not open.
  EXPECT_TRUE(!sheet && band && !band->m_open());
}

}  // namespace
}  // namespace brelm
