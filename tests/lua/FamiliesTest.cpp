/*
 * Calls the wrapper functions that scripts use and checks what comes back, both in Lua and in the
 * engine objects behind it. Each test enters or logs in first and then calls begin(), because the
 * expressions use its globals. Lua callbacks leave their results in global variables, which later
 * expressions read after the client has run for a while. State is carried from step to step within
 * a test, so child counts and flags depend on the order of the chunks.
 */
#include "core/settings/LayerConstants.h"
#include "engine/render/Camera.h"
#include "engine/script/ScriptTable.h"
#include "lua/Families.h"
#include "ui/events/WindowEventLister.h"
#include "view/camera/follow/FollowCamera.h"

namespace brelm {
namespace {

TEST_F(Families, TellOfTheBuildAndTalkToTheServer) {
  logIn();
  begin();
  // Besides plain values this pins what happens to unfit input: a number in place of a version
  // type raises an error, while an unknown command or table name comes back as its own text, so -7
  // gives '-7'.
  expectAll(
      {"W.ENGINE_EDITOR() == false and W.IsRunWithDll == false and W.Constants_IsLowMemoryDevice == false",
       "W.GetCachePath():sub(-1) == '/'", "W.GetMobileInfo().mobile_carrier == ''",
       "W.Version_GetVersionWithType(classes.VersionType.PackageVersion) ~= ''",
       "not pcall(W.Version_GetVersionWithType, 2)", "W.GetCAccMgrName() == classes.CAccMgr.Instance.Name",
       "W.ServersListMgr_getCurServer().name == W.ServersListMgr_Servers()[0].name",
       "W.ServersListMgr_getCurZoneNodeName() == 'Peach Garden'",
       "W.GetMsgCmdStr(classes.CS_CMD.CS_PROXY_SELECT_SERVER) == 'CS_PROXY_SELECT_SERVER'",
       "W.GetMsgCmdStr(-7) == '-7'", "W.GetConfigSubName('Unknown', 5) == 'Unknown'",
       "select(2, pcall(W.SendLuaNetMsg, 'x', 1, true)):find('invalid arguments to WrapSys.SendLuaNetMsg!') ~= nil"});
  script("W.LoadFullLuaTable('ResMapList')");
  expectAll({"LuaTableSys.Get('ResMapList')[2].ID == 2"});

  // A request of the scripts is answered to them; a push comes only while somebody has asked for it.
  constexpr CS_CMD kCommand = CS_CMD::CS_AREA_CMD_FRAME_STATE_GET;
  // The answer has to be set up before the script below sends its request.
  Game().On(kCommand, [](const standin::GameServer::Request& request) { request.Answer(); });
  // The command is registered twice and unregistered once, and its handler must still be reached.
  // Each call appends the sequence it was given, so the request sent with 77 shows up as heard[1].
  script(concat("command, heard = ", static_cast<int>(kCommand), R"(, {}
    LuaNetWork.Register(command, function(_, _, sequence) heard[#heard + 1] = sequence end)
    W.RegisterLuaCMD(command); W.RegisterLuaCMD(command); W.UnRegisterCMD(command)
    W.SendLuaNetMsg(command, 77, false, ''))"));
  ASSERT_TRUE(await([] { return script("return heard[1] == 77").boolean(); }));
  // Sent without a request and with sequence 0, so a last entry of 0 in heard can come from this
  // push and not from the answer to 77.
  Game().Links().back()->Send(kCommand, 0);
  ASSERT_TRUE(await([] { return script("return heard[#heard] == 0").boolean(); }));

  // Nobody answers where there is no address.
  script("times = {}; W.StartPing('', function(time) times[#times + 1] = time end)");
  // The limit for an answer lies between the two checks: nothing has been called after 3 seconds,
  // and after 4.5 in all there has been exactly one call, with -1 as the time.
  run(3);
  expectAll({"#times == 0"});
  run(1.5);
  expectAll({"#times == 1 and times[1] == -1"});
}

TEST_F(Families, PlaceEffectsAndGiveThemBack) {
  enter();
  begin();
  // Two of these requests must never reach their callbacks: one loses its parent in the same
  // chunk, the other is cancelled through the handle that AddFxAsync returned. The first one
  // carries a position of 1, 2, 3 and a parent on layer 5, both of which are looked for on the
  // placed effect.
  script(R"(
    parent, doomed = thing 'parent', thing 'doomed'
    parent.object.layer = 5
    W.AddFxAsync('fx_glint', parent, function(fx) placed = fx end, 1, 2, 3)
    W.AddFxAsync('fx_glint', doomed, function() orphan = true end)
    W.CancelAsyncInstanceCallBack(W.AddFxAsync('fx_glint', parent, function() cancelled = true end))
    W.DestoryResource(doomed)
    W.AddFx(parent, 'fx_glint', 'named', false, function(fx) named = fx end)
    W.LoadCardPieceModel(parent, 1, function(fx) piece = fx end))");
  // Waits for the last two requests of the chunk; the checks below count on the first having been
  // answered by then too.
  ASSERT_TRUE(runUntil([] { return script("return piece ~= nil and named ~= nil").boolean(); }));
  // The three children are placed, named and piece. Asking again for the name 'named' returns 0
  // and hands over the existing object before the call returns, as again is compared in the same
  // expression. The last truth adds a child through AddFxSync, so the parent goes on with four.
  expectAll({"placed.layer == 5 and placed.transform.localPosition.z == 3", "not orphan and not cancelled",
             "parent.childCount == 3 and not piece.transform:find('air_andi').object.activeSelf",
             "W.AddFx(parent, 'fx_glint', 'named', false, function(fx) again = fx end) == 0 and again == named",
             "W.AddFxSync('fx_glint', parent).name == 'fx_glint' and W.AddFxSync('fx_glint', doomed) == nil"});

  // Hangs an effect on the placed one, so that releasing the placed one below has something to
  // take along.
  script("W.AddFx(placed.transform, 'fx_glint')");
  run(0.2);
  script("W.AddFx(parent, 'fx_glint', 'named', true); W.AddFx(parent, 'fx_glint', '', true); W.ReleaseFx(placed)");
  run(0.2);
  // Four children before, less the released one, and four again now: the two calls with true add
  // one between them, so the one for 'named' does not pile up a second effect.
  expectAll({"parent.object.activeSelf", "parent:find('named') ~= nil and parent.childCount == 4"});
  EXPECT_FALSE(SceneObject::find("/fx_glint(Clone)")) << "what hung on one has gone with it";

  script(
      "W.BrelmTools_AddFx('fx_glint', 1, parent, classes.Vector3(0, 0, 0), false, classes.RessType.RT_Uifx,"
      " function() hasEnded = true end)");
  // The effect was given a time of 1. Half a second in, it is the fifth child and its callback is
  // still silent; at 1.5 seconds it is gone and the callback has run.
  run(0.5);
  expectAll({"parent.childCount == 5 and not hasEnded"});
  run(1);
  // A component can be asked for by name or by class, on a transform or on its object, and the
  // second request finds the component that the first one added. A name without a class gives nil
  // and no error.
  expectAll({"parent.childCount == 4 and hasEnded",
             "W.BrelmTools_GetOrAddComponent(parent, 'UiLabel') == W.BrelmTools_GetOrAddComponent(parent.object, "
             "classes.UiLabel)",
             "W.BrelmTools_GetOrAddComponent(parent, 'NoSuchClass') == nil"});

  // Lua's own error function stands in the place of the success callback, so a call to it would
  // raise. The last function collects the names that failed, once for the immediate request and
  // once for the later one.
  script(
      "failed = {}; for _, isLater in ipairs{false, true} do"
      " W.CreateInstantiateUIAsset('NoSuchView', isLater, error, function(name) failed[#failed + 1] = name end) end");
  run(0.2);
  expectAll({"#failed == 2 and failed[2] == 'NoSuchView'"});
  TestStage::takeErrors();
}

TEST_F(Families, SwitchTheCameraAndActAsFingers) {
  enter();
  begin();
  const Ptr<Camera> camera = FollowCamera::Shared().m_Camera;
  const int children = camera->transform()->childCount();
  // Adding, disabling and adding again must leave one child that is active, not two, which is why
  // the count is compared with the one taken beforehand.
  script("W.AddCameraEffect 'fx_glint'; W.DisableCameraEffect 'fx_glint'; W.AddCameraEffect 'fx_glint'");
  ASSERT_EQ(camera->transform()->childCount(), children + 1);
  EXPECT_TRUE(camera->transform()->find("fx_glint")->object()->isActive());
  EXPECT_EQ(camera->transform()->find("fx_glint")->object()->layer(), LayerConstants::HeadName());
  script("W.SetMainCameraEnabled(false)");
  EXPECT_FALSE(camera->enabled());
  script("W.SetMainCameraEnabled(true)");
  CLuaSys::Instance()->Global()->set("eye", camera->transform());
  // A point behind the eye has no place on the screen and is answered with an x of 2^31. A point
  // straight ahead comes out near 0, so x is counted from the middle of the screen.
  expectAll({"W.BaseUITools_WorldToScreenPos(eye.position - eye.forward).x == 2^31",
             "math.abs(W.BaseUITools_WorldToScreenPos(eye.position + eye.forward).x) < 1"});
  name("soldier", spawn(kSoldier, {1, 0, 3}));
  script(
      "icon = thing 'icon'; W.BaseUITools_SetPosition(icon, soldier); W.BaseUITools_SetPosition_Tips(icon, soldier)");
  expectAll({"icon.object.activeSelf"});
  script("W.SetCameraCullMaskOr(eye, 5, 37)");
  // The 37 leaves no trace of its own. Taken as a shift within 32 bits it would wrap round to 5,
  // so bit 5 alone is right whether it wraps or is passed over.
  EXPECT_EQ(camera->cullingMask, 1u << 5);

  // SetEventData gives the button a number too large for 32 bits and a text; the click handler
  // below notes the text, and the number is read back at the end.
  script(R"(
    button, model = thing 'button', thing 'model'
    W.BrelmTools_GetOrAddComponent(button, 'UIBrEventTigger')
    W.SetEventData(button, 1 << 40, 'text')
    W.RegisterOnDragAndRotate(button, model, 0.5))");
  const auto button = object<SceneObject>("button.object");
  const auto& events = WindowEventLister::Instance();
  events->RegisterOnPress(button, [](auto&, bool isPressed, auto&) { TestStage::note(isPressed ? "down" : "up"); });
  events->RegisterOnClick(button, [](auto&, const Ptr<UIEventData>& data) { TestStage::note(data->StrParam.str()); });
  script("W.CallOnPressEvent(button.object); W.CallClickEvent(button.object); W.CallClickEvent(button.object)");
  // One press event makes both notes, "down" and then "up", and each of the two clicks brings the
  // text stored with the button.
  EXPECT_EQ(TestStage::takeCalls(), "down up text text");
  // With the factor 0.5 a drag of 10 sideways turns the model by 5 degrees backwards, which reads
  // as 355. The 99 has no influence on that angle.
  events->OnDrag(button, {10, 99}, nullptr);
  expectAll({"math.abs(model.eulerAngles.y - 355) < 0.01", "W.GetEventData(button).IntParam == 1 << 40"});

  Input::touch(0, TouchPhase::Began, {3, 4}), Input::touch(1, TouchPhase::Began, {5, 6});
  frame();
  // The list counts from 0, unlike a Lua table, so [1] is the second finger, which lies at 5, 6.
  expectAll({"W.GetTouchPosition().Count == 2 and W.GetTouchPosition()[1].y == 6"});
}

TEST_F(Families, AnswerMistakesWithErrors) {
  enter();
  begin();
  SceneActor* soldier = spawn(kSoldier, {1, 0, 3});
  name("soldier", soldier);
  // Scripts keep hold of the component while its actor is destroyed below, so the later call
  // through walk meets an object whose owner is gone.
  script("walk = soldier.moveComponent");
  GameActorMgrHelper::Instance()->Destroy(soldier->m_SerialID, true);
  run(0.1);
  // The result of the first pcall is not looked at: the call may raise or return, as long as the
  // client lives on. The two components are put on bare things, and the calls checked next must
  // raise errors.
  script(R"(
    pcall(walk.SetForword, walk, V(0, 1, 1))
    tree = W.BrelmTools_GetOrAddComponent(thing 'tree', 'BrBehaviorTree')
    update = W.BrelmTools_GetOrAddComponent(thing 'update', 'VersionUpdateWindow'))");
  expectAll({"not pcall(tree.AddSign, tree, 1, classes.VInt(2))", "not pcall(update.StartCheck, update)",
             "not pcall(update.HideAllView, update)"});
}

}  // namespace

}  // namespace brelm
