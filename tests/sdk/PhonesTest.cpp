/*
 * Runs the client against a scripted phone and checks both directions of the native bridge.
 * become() picks the platform and lays in the answers, which the tests do before the client starts
 * or logs in. tell() plays the phone's own messages, and calls() returns what the client asked of
 * the phone. Because calls() also empties the record, tests call it just before the step they
 * check.
 */
#include <gmock/gmock.h>

#include "client/OnlineStage.h"
#include "core/settings/ClientConfig.h"
#include "engine/device/DeviceFacts.h"
#include "engine/device/Preferences.h"
#include "engine/device/ScriptedPlatform.h"
#include "engine/physics/BoxCollider.h"
#include "engine/scene/Transform.h"
#include "engine/ui/widgets/UiRoot.h"
#include "schema/wire/account.h"
#include "sdk/device/CustomiOSPlugin.h"
#include "sdk/device/NativeUtils.h"
#include "sdk/device/SDKSys.h"
#include "sdk/device/WebViewBehavior.h"
#include "ui/events/UIBrEventTigger.h"

namespace brelm {
namespace {

using testing::ElementsAre;

/// The whole client on a phone that answers what it is told to.
struct PhonesTest : testing::Test, OnlineStage {
  void become(Platform platform, const std::string& nativeClass, const OrderedMap<std::string, Value>& answers) {
    DeviceFacts::current().platform = platform;
    NativeBridge::setPlatform(phone);
    for (const auto& [member, value] : answers) phone->answer(concat(nativeClass, ".", member), value);
  }
  void tell(const std::string& message, const std::string& text) {
    NativeBridge::sendMessage("_GameRoot", message, text);
    frame();
  }
  /// Since the last time, without their classes.
  List<std::string> calls() {
    List<std::string> calls;
    // The last dot before the opening bracket ends the class, so dots in arguments such as
    // /cache/shot.png survive. If there is no dot, rfind gives npos, and npos + 1 is 0, which
    // keeps the whole call.
    for (const std::string& call : phone->calls()) calls.add(call.substr(call.rfind('.', call.find('(')) + 1));
    phone->forgetCalls();
    return calls;
  }

  const Ptr<ScriptedPlatform> phone = make<ScriptedPlatform>();
};

struct AndroidTest : PhonesTest {
  static constexpr char kActivity[] = "com.brelm.sample.MainActivity";

  AndroidTest() {
    become(Platform::Android, kActivity,
           {{"InitSDK", {}},
            {"GetNetWorkType", "4G"},
            {"GetTeleCom", "Han Mobile"},
            {"getIMEI", "1"},
            {"getIMSI", "2"},
            {"getAndroidId", "3"},
            {"GetWindowOffset", 40},
            {"MicIsOpen", false},
            {"StorageIsOpen", false},
            {"ReqMicPermissions", {}},
            {"RequestStoragePermission", {}},
            {"GoToAppSetting", {}},
            {"SavePhotos", {}}});
    // Calls on such an object are looked up under its name, as in Activity.getSystemService.
    // Services plays two parts, as the result of getSystemService and of registerReceiver, so
    // getIntExtra is answered there too.
    const Value activity = phone->objectOf("Activity"), services = phone->objectOf("Services");
    const OrderedMap<std::string, Value> framework = {
        {"com.brelm.player.Player.currentActivity", activity},
        {"com.brelmnative.NativeHelper.CheckEmulator", 1},
        {"com.brelm.utils.NativeUtils.getStorageFreeSize", int64_t{1} << 33},
        {"com.brelm.device.brelm_device.GetAdresseMAC", "02:00"},
        {"android/app/ActivityManager$MemoryInfo.availMem", int64_t{3} << 30},
        {"android.content.IntentFilter.any", {}},
        {"Activity.getApplication", activity},
        {"Activity.getSystemService", services},
        {"Activity.registerReceiver", services},
        {"Services.getMemoryInfo", {}},
        {"Services.getIntExtra", 4000}};
    for (const auto& [member, value] : framework) phone->answer(member, value);
  }
};

TEST_F(AndroidTest, TellsOfNetworkMemoryAndBatteryAndShowsAPage) {
  logIn();
  EXPECT_EQ(SDKSys::NetworkReachability(), Reachability::Carrier);
  tell("NetConnectWifi", "wifi");
  EXPECT_EQ(SDKSys::NetworkReachability(), Reachability::LocalNetwork);
  EXPECT_EQ(NativeUtils::GetDeviceTypeName(), "(phone)") << "one sign of an emulator is not enough";
  // availMem was answered as 3 * 2^30 bytes, which is 3072 * 2^20.
  EXPECT_EQ(NativeUtils::GetRemainMemory(), 3072);
  EXPECT_FALSE(NativeUtils::CheckFreeSizeEnough(int64_t{1} << 33));

  // The charge in millionths, the current in thousandths, and the per cent.
  std::map<int64_t, int> battery = {{1, 2'000'000}, {2, 500}, {4, 50}};
  phone->answerBy("Services.getIntProperty",
                  [&](std::span<const Value> id) { return Value(battery[id[0].integer()]); });
  run(1.1);
  EXPECT_EQ(NativeUtils::CurrentElectricityCapacity(), 4000);
  EXPECT_FLOAT_EQ(NativeUtils::Power(), 2);
  // No full charge can be worked out from 0 per cent, hence the -1. The lambda holds the map by
  // reference, so the next reading sees the change.
  battery[4] = 0;
  run(1.1);
  EXPECT_EQ(NativeUtils::CurrentElectricityCapacity(), -1);

  become(Platform::Android, "com.brelm.webview.WebViewPlugin",
         {{"Init", {}}, {"SetVisibility", {}}, {"SetMargins", {}}, {"LoadURL", {}}, {"Destroy", {}}});
  const auto root = SceneObject::create("root"), page = SceneObject::create("page");
  const auto sizes = root->addComponent<UiRoot>();
  page->transform()->setParent(root->transform());
  page->addComponent<BoxCollider>()->size = Vector3(200, 100, 0) * sizes->pixelSize();
  // Drops the calls made since the start, so that the exact list below holds the page's calls
  // alone.
  calls();
  WebViewBehavior::LoadUrl("http://page", page->transform());
  destroyNow(root);
  EXPECT_THAT(calls(), ElementsAre("WebViewPlugin()", "Init(_GameRoot)", "SetVisibility(True)",
                                   testing::StartsWith("SetMargins(56"), "LoadURL(http://page)", "SetVisibility(False)",
                                   "Destroy()"));
}

TEST_F(AndroidTest, AsksForAPermissionOnceAndThenLeadsToTheSettings) {
  ASSERT_TRUE(start());
  int grants = 0;
  // The first press of the button asks the system; after a refusal the second press leads to the
  // settings. The half second lets the sheet come up before its button is looked for.
  for (const char* way : {"ReqMicPermissions()", "GoToAppSetting()"}) {
    NativeUtils::ReqMicPermission([&] { ++grants; });
    run(0.5);
    calls();
    SceneObject::find("sheet/right")->component<UIBrEventTigger>()->onClick();
    EXPECT_THAT(calls(), ElementsAre(way));
    tell("OnRequestMicPermissionsResult", "false");
  }
  EXPECT_EQ(grants, 0);
  tell("OnRequestMicPermissionsResult", "true");
  // Both passes handed over a callback, yet the count ends at 1: a refusal leaves a request
  // waiting, the first grant runs one callback and a repeated grant runs none.
  tell("OnRequestMicPermissionsResult", "true");
  EXPECT_EQ(grants, 1);

  SDKSys::SaveToPhoto("/cache/shot.png");
  // The fixture answered that storage is closed, so the picture waits. Opening it here does not
  // release it; the permission message does. The second argument, shot, is the file name without
  // folder and extension.
  phone->answer(concat(kActivity, ".StorageIsOpen"), true);
  EXPECT_THAT(calls(), testing::Not(testing::Contains(testing::StartsWith("SavePhotos"))));
  tell("OnRequestStoragePermissionResult", "true");
  EXPECT_THAT(calls(), testing::Contains("SavePhotos(/cache/shot.png, shot)"));
}

TEST_F(PhonesTest, AnIPhoneHasItsAddressesItsMicrophoneAndItsAttribution) {
  become(Platform::IPhone, "CustomiOSPlugin",
         {{"GetOSVersion", "17"},
          {"GetPhoneVersion", "15"},
          {"GetIDFA", "a"},
          {"GetIDFV", "v"},
          {"GetTeleCom", "Han Mobile"},
          {"GetIphoneOffset", 44},
          {"GetUsedMemory", 2048.5},
          {"IosGetStorageFreeSize", int64_t{1} << 33},
          {"GetIPv6", {}},
          {"ReqMicPermission", {}},
          {"ReqUserAgent", {}},
          {"GetASAAttribution", {}},
          {"ReqDefaultPermission", {}}});
  logIn();
  EXPECT_EQ(NativeUtils::GettCurrentProcessMemoryImmediately(), 2);
  // The address counts when it is tagged ipv6. Another tag, no tag or an empty answer falls back
  // to the host passed in.
  for (const auto& [answer, address] :
       {std::pair("::1&&ipv6", "::1"), {"::1&&ipv4", "host"}, {"::1", "host"}, {"", "host"}}) {
    phone->answer("CustomiOSPlugin.GetIPv6", answer);
    EXPECT_EQ(CustomiOSPlugin::getIPType("host", "80"), address);
  }

  bool isGranted = false;
  NativeUtils::ReqMicPermission([&] { isGranted = true; });
  tell("OnRequestMicPermissionsResult", "true");
  EXPECT_TRUE(isGranted);
  tell("UserAgentCallback", "Browser");
  EXPECT_EQ(NativeUtils::GetUserAgent(), "Browser");

  ClientConfig::Shared().ATTRIBUTION_URL = "http://standin:8080";
  // 5,000,000,000 is above 4,294,967,295, so org_id needs more than 32 bits; it is taken from
  // orgId, not from iad-org-id. The reply is in place before the token message, which sets off the
  // request.
  servers().Web().Put("/api/v1/", R"({"iad-org-id": 5, "orgId": 5000000000, "attribution": true})");
  tell("ASATokenCallback", "token");
  ASSERT_TRUE(await([] { return CustomiOSPlugin::GetIADInfo()->attribution; }));
  EXPECT_EQ(CustomiOSPlugin::GetIADInfo()->org_id, 5'000'000'000);
  EXPECT_EQ(servers().Web().Requests("/api/v1/").at(0).body, "token");
}

}  // namespace
}  // namespace brelm
