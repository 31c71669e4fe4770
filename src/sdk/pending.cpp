/*
 * Defines methods of the account, login, device and SDK classes that pass their own qualified name
 * to pending and touch no state of their class. Those with a result then return a constant, one of
 * their arguments or a new object. Callers therefore get the same kind of answer whatever happened
 * before, and no call here prepares another.
 */
#include "sdk/AuthSys.h"
#include "sdk/BannedWordChecker.h"
#include "sdk/BrSDKMgr.h"
#include "sdk/CustomiOSPlugin.h"
#include "sdk/LoginSys.h"
#include "sdk/NativeUtils.h"
#include "sdk/SDKManager.h"
#include "sdk/SDKMono.h"
#include "sdk/account/BrelmSDKTools.h"

namespace brelm {

void BannedWordChecker::Init() { pending("BannedWordChecker::Init"); }

void AuthSys::Init() { pending("AuthSys::Init"); }
// Answers false while IsLogin below answers true, so code that checks both sees a player who is
// logged in but not to the server.
bool AuthSys::IsLoginToSvr() const {
  pending("AuthSys::IsLoginToSvr");
  return false;
}

void BrSDKMgr::LoginCallBack(const std::string&) { pending("BrSDKMgr::LoginCallBack"); }
// Callers get an empty id and have to cope with that.
std::string BrSDKMgr::GetDeviceID() const {
  pending("BrSDKMgr::GetDeviceID");
  return "";
}

void CustomiOSPlugin::ReqASAJsonStr(const std::string&) { pending("CustomiOSPlugin::ReqASAJsonStr"); }
void CustomiOSPlugin::SaveASAJsonStr(const std::string&, const std::string&) {
  pending("CustomiOSPlugin::SaveASAJsonStr");
}
void CustomiOSPlugin::SetUserAgent(const std::string&) { pending("CustomiOSPlugin::SetUserAgent"); }

void LoginSys::Init() { pending("LoginSys::Init"); }
void LoginSys::InLogin(const Ptr<Object>&, const Ptr<Object>&) { pending("LoginSys::InLogin"); }

int NativeUtils::GettCurrentProcessMemoryImmediately() {
  pending("NativeUtils::GettCurrentProcessMemoryImmediately");
  return 0;
}
void NativeUtils::OnPressNotified() { pending("NativeUtils::OnPressNotified"); }
void NativeUtils::OnSavePhotoResult(bool) { pending("NativeUtils::OnSavePhotoResult"); }
// Neither this nor the storage counterpart below runs a waiting callback.
void NativeUtils::ReqMicPermissionCb() { pending("NativeUtils::ReqMicPermissionCb"); }
void NativeUtils::ReqStoragePermissionCb() { pending("NativeUtils::ReqStoragePermissionCb"); }

// With false, GetDeviceTypeName in NativeUtils gives "(phone)" and GetDeviceName adds no suffix.
bool SDKManager::CheckEmulator() {
  pending("SDKManager::CheckEmulator");
  return false;
}
void SDKManager::InitTrevlySDK(const std::string&) { pending("SDKManager::InitTrevlySDK"); }
void SDKManager::SetTrevlyUserId(const std::string&) { pending("SDKManager::SetTrevlyUserId"); }
void SDKManager::SetUserid(const std::string&) { pending("SDKManager::SetUserid"); }
void SDKManager::SetChannelID(const std::string&) { pending("SDKManager::SetChannelID"); }
void SDKManager::SDKLogout() { pending("SDKManager::SDKLogout"); }
void SDKManager::SetPLIXUserid(const std::string&) { pending("SDKManager::SetPLIXUserid"); }
void SDKManager::SetPLIXTimestamp(int) { pending("SDKManager::SetPLIXTimestamp"); }
void SDKManager::SetPLIXSign(const std::string&) { pending("SDKManager::SetPLIXSign"); }
void SDKManager::SetPLIXVipLevel(const std::string&) { pending("SDKManager::SetPLIXVipLevel"); }
void SDKManager::OnLanguageChange() { pending("SDKManager::OnLanguageChange"); }
bool SDKManager::IsOutPackage() {
  pending("SDKManager::IsOutPackage");
  return false;
}
// The callback is not called, so nothing that depends on it goes ahead.
void SDKManager::CaptureScreen(int, int, const std::string&, const CaptureCallback&) {
  pending("SDKManager::CaptureScreen");
}
void SDKManager::ExitGame() { pending("SDKManager::ExitGame"); }

void SDKMono::OnBeforeSceneLoadRuntimeMethod() { pending("SDKMono::OnBeforeSceneLoadRuntimeMethod"); }

// Returns the address unchanged and ignores the second argument.
std::string CustomiOSPlugin::getIPType(const std::string& address, const std::string&) {
  pending("CustomiOSPlugin::getIPType");
  return address;
}

// The domain itself comes back, so the result can be used wherever a host name is accepted.
std::string SDKManager::GetAddr(const std::string& domain) {
  pending("SDKManager::GetAddr");
  return domain;
}
// Makes a new object at each call, so values set on one result are not seen through the next.
// Callers can use the pointer without a null check.
Ptr<BrelmSDKTools> BrelmSDKTools::Instance() {
  pending("BrelmSDKTools::Instance");
  return make<BrelmSDKTools>();
}
bool AuthSys::IsLogin() const {
  pending("AuthSys::IsLogin");
  return true;
}

}  // namespace brelm
