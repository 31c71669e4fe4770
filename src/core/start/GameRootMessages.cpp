#include "core/events/EventSys.h"
#include "core/files/JsonMgr.h"
#include "core/start/GameRoot.h"
#include "core/text/TextData.h"
#include "engine/data/Json.h"
#include "lua/CSCallLua.h"
#include "sdk/AuthSys.h"
#include "sdk/SDKManager.h"
#include "sdk/account/BrSDKMgr.h"
#include "sdk/channels/OverSeaSDKMgr.h"
#include "sdk/device/CustomiOSPlugin.h"
#include "sdk/device/NativeUtils.h"
#include "update/Version.h"

/// What the game root hears from the device, the iOS plug-in and the PLIX publisher's SDK.
namespace brelm {

void GameRoot::OnRequestMicPermissionsResult(const std::string& result) {
  if (result == "true") NativeUtils::ReqMicPermissionCb();
}

void GameRoot::OnRequestStoragePermissionResult(const std::string& result) {
  constexpr int kStorageRefusedText = 11041430;
  if (result == "false") CSCallLua::AddHintTips(TextData::GetText(kStorageRefusedText));
  if (result == "true") NativeUtils::ReqStoragePermissionCb();
}

void GameRoot::OnRequestPhoneStatePermissionResult(const std::string& result) {
  if (result == "true" && !Version::CheckIsPrePublish())
    Version::Instance()->SetIDFA(BrSDKMgr::Instance()->GetDeviceID());
}

void GameRoot::OnSavePhotoResult(const std::string& result) { NativeUtils::OnSavePhotoResult(result == "true"); }

void GameRoot::ShowTips(const std::string& message) {
  if (!message.empty()) CSCallLua::AddHintTips(message);
}

void GameRoot::OnScreenshotsResult(const std::string&) {
  if (!Version::CheckIsHalvern() || SDKManager::IsOutPackage()) return;
  SDKManager::CaptureScreen(0, 0, "", &GameRoot::ScreenshotsCB);
}
void GameRoot::ScreenshotsCB(const std::string& filePath, const Ptr<Texture>& texture) {
  if (AuthSys::Instance()->IsLoginToSvr()) CSCallLua::PopShareWindow(filePath, texture);
}

void GameRoot::ResPushIsOpen(const std::string& result) {
  EventSys::AddEvent(EEventType::UI_Msg_RefreshPushPrivacy, box(result == "true"));
}

void GameRoot::ASATokenCallback(const std::string& token) { CustomiOSPlugin::ReqASAJsonStr(token); }

void GameRoot::ASAJsonCallback(const std::string& reply) {
  const Json json = JsonMgr::GetJsonObByStr(reply);
  if (const Json* record = json.find("Version3.1")) {
    CustomiOSPlugin::SaveASAJsonStr(record->write(), "");
  } else if (const Json* error = json.find("attributionerror")) {
    CustomiOSPlugin::SaveASAJsonStr("", error->plainText());
  } else {
    Log::error(concat("ASAJsonCallback json ", reply, " not contain key Version3.1"));
  }
}

void GameRoot::PLIXLoginCallback(const std::string& result) {
  // Not used, user id, time stamp, signature and, from some versions on, the VIP level.
  auto fields = splitText(result, ";");
  if (fields.size() <= 3) fields.clear();
  fields.resize(5);
  int timestamp = 0;
  parseNumber(fields[2], timestamp);
  SDKManager::SetPLIXUserid(fields[1]);
  Version::Instance()->SetOpenID(fields[1]);
  SDKManager::SetPLIXTimestamp(timestamp);
  SDKManager::SetPLIXSign(fields[3]);
  SDKManager::SetPLIXVipLevel(fields[4]);
  SDKManager::OnLanguageChange();
  BrSDKMgr::Instance()->LoginCallBack(result);
}

void GameRoot::PLIXPayCallback(const std::string& status) {
  const PayCallBackDelegate paid = OverSeaSDKMgr::GetPayCallBack();
  if (paid && (status == "0" || status == "1")) paid(status == "0");
}

void GameRoot::PLIXOnBackPressedCB(const std::string&) { CSCallLua::OnBackPressed(); }
void GameRoot::QVOnBackPressedCB(const std::string&) { SDKManager::ExitGame(); }

void GameRoot::UserAgentCallback(const std::string& userAgent) {
  if (!userAgent.empty()) CustomiOSPlugin::SetUserAgent(userAgent);
}

void GameRoot::SkyvaneSDKCreateFinish(const std::string&) {
  EventSys::AddEventNow(EEventType::SDK_Msg_SkyvaneSDKCreateFinish);
}

void GameRoot::Register() {
  registerComponent<GameRoot, BrMonobehaviour>("GameRoot")
      .function("InitGameConstants", &GameRoot::InitGameConstants)
      .method("OnRequestMicPermissionsResult", &GameRoot::OnRequestMicPermissionsResult)
      .method("OnRequestStoragePermissionResult", &GameRoot::OnRequestStoragePermissionResult)
      .method("OnRequestPhoneStatePermissionResult", &GameRoot::OnRequestPhoneStatePermissionResult)
      .method("OnSavePhotoResult", &GameRoot::OnSavePhotoResult)
      .method("ShowTips", &GameRoot::ShowTips)
      .method("OnScreenshotsResult", &GameRoot::OnScreenshotsResult)
      .method("ResPushIsOpen", &GameRoot::ResPushIsOpen)
      .method("ASATokenCallback", &GameRoot::ASATokenCallback)
      .method("ASAJsonCallback", &GameRoot::ASAJsonCallback)
      .method("PLIXLoginCallback", &GameRoot::PLIXLoginCallback)
      .method("PLIXPayCallback", &GameRoot::PLIXPayCallback)
      .method("PLIXOnBackPressedCB", &GameRoot::PLIXOnBackPressedCB)
      .method("QVOnBackPressedCB", &GameRoot::QVOnBackPressedCB)
      .method("UserAgentCallback", &GameRoot::UserAgentCallback)
      .method("SkyvaneSDKCreateFinish", &GameRoot::SkyvaneSDKCreateFinish);
}

}  // namespace brelm
