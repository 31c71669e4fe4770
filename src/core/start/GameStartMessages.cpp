#include "core/files/JsonMgr.h"
#include "core/logging/Debugger.h"
#include "core/start/GameRoot.h"
#include "core/start/GameStart.h"
#include "core/text/TextData.h"
#include "engine/data/Json.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/Engine.h"
#include "lua/CSCallLua.h"
#include "net/NetUIMgr.h"
#include "sdk/SDKManager.h"
#include "sdk/ServersListMgr.h"
#include "sdk/account/BrSDKMgr.h"
#include "sdk/channels/QVSDKMgr.h"
#include "update/Version.h"

/// What the start-up component hears from the QV channel's SDK.
namespace brelm {
namespace {

void note(std::string_view what, std::string_view text) { Debugger::Log(concat("SdkCallBack ", what, text)); }

/// A text with an object in it, as it may be logged: the object's token opens the player's account.
std::string withoutToken(const std::string& text) {
  const size_t start = text.find('{');
  if (start == std::string::npos) return text;
  try {
    Json object = Json::parse(std::string_view(text).substr(start));
    if (object.has("token")) object.set("token", "");
    return text.substr(0, start) + object.write();
  } catch (const FormatError&) {
    return text.substr(0, start);
  }
}

}  // namespace

void GameStart::SdkTestCallback(const std::string& text) { note("Test => ", text); }
void GameStart::SdkPreventAddictionResultCallback(const std::string& text) { note("PreventAddiction=> ", text); }
void GameStart::SdkSwitchAccountCallback(const std::string& text) { note("SwitchAccount=> ", withoutToken(text)); }
void GameStart::SdkProductQueryCallback(const std::string& text) { note("ProductQuery=> ", text); }
void GameStart::SdkSubmitExtraDataCallback(const std::string& text) { note("SubmitExtraData=> ", text); }
void GameStart::SdkShowAccountCenterCallback(const std::string& text) { note("ShowAccountCenter=> ", text); }
void GameStart::SdkOnEventCustomCallback(const std::string& text) { note("OnEventCustom=> ", text); }

void GameStart::SdkInitCallback(const std::string& text) {
  note("Init=> ", text);
  QVSDKMgr::SetInitSucess(text.substr(0, text.find(';')) == "1");
}

void GameStart::SdkLoginCallback(const std::string& text) {
  note("Login=> ", withoutToken(text));
  const auto fields = splitText(text, ";");
  const std::string& result = fields[0];
  Json account;
  if (fields.size() > 1) guard([&] { account = JsonMgr::GetJsonObByStr(fields[1]); });
  const std::string userId = JsonMgr::GetStrValue(account, "userID");
  const std::string appId = JsonMgr::GetStrValue(account, "appID");
  const std::string info = concat(result, ";", userId, ";", appId, ";");
  Log::plain("SdkCallBack Login info=> " + info);
  if (result != "1" || !account.isObject()) return NetUIMgr::ShowLoading(false, NetLoadingType::Login, 0);
  SDKManager::SetUserid(userId);
  Version::Instance()->SetOpenID(userId);
  SDKManager::SetChannelID(appId);
  ServersListMgr::Instance()->SetCurServerByLoginType(appId);
  BrSDKMgr::Instance()->LoginCallBack(info + JsonMgr::GetStrValue(account, "token"));
}

void GameStart::SdkLogoutCallback(const std::string& text) {
  note("Logout=> ", text);
  CSCallLua::RestartMgr_Restart(false);
}

void GameStart::SdkExitGameCallback(const std::string& text) {
  note("ExitGame => ", text);
  CSCallLua::ShowPopupsWindow(TextData::GetText(GameRoot::kNoticeText), TextData::GetText(GameRoot::kQuitQuestionText),
                              &Engine::quit, nullptr);
}

void GameStart::SdkPayCallback(const std::string& text) {
  note("Pay=> ", text);
  if (const PayCallBackDelegate paid = QVSDKMgr::GetPayCallBack()) paid(text == "10");
}

void GameStart::Register() {
  registerComponent<GameStart>("GameStart")
      .field("CATCH_CMD", &GameStart::CATCH_CMD)
      .field("IPHONE_X", &GameStart::IPHONE_X)
      .field("RUN_WITH_DLL", &GameStart::RUN_WITH_DLL)
      .field("RUN_WITH_DE_LUA", &GameStart::RUN_WITH_DE_LUA)
      .field("PAY_CHANNEL", &GameStart::PAY_CHANNEL)
      .field("RELOAD_LUA_WINDOW_SCRIPT", &GameStart::RELOAD_LUA_WINDOW_SCRIPT)
      .field("SKIP_START_ANIM", &GameStart::SKIP_START_ANIM)
      .field("IGNORE_GUIDE", &GameStart::IGNORE_GUIDE)
      .field("BattleTest", &GameStart::BattleTest)
      .field("EXSKillTest", &GameStart::EXSKillTest)
      .field("RECONNECT_DONT_RETURN_LOGIN", &GameStart::RECONNECT_DONT_RETURN_LOGIN)
      .field("DISABLE_CG", &GameStart::DISABLE_CG)
      .field("DISABLE_ERROR_BULLET", &GameStart::DISABLE_ERROR_BULLET)
      .field("SHOW_LOCKSTEP_LOGIC_POS", &GameStart::SHOW_LOCKSTEP_LOGIC_POS)
      .field("TEST_TCP_RECONNECT", &GameStart::TEST_TCP_RECONNECT)
      .field("Language", &GameStart::Language)
      .field("IS_NET_LISTENER", &GameStart::IS_NET_LISTENER)
      .method("SdkTestCallback", &GameStart::SdkTestCallback)
      .method("SdkInitCallback", &GameStart::SdkInitCallback)
      .method("SdkLoginCallback", &GameStart::SdkLoginCallback)
      .method("SdkPreventAddictionResultCallback", &GameStart::SdkPreventAddictionResultCallback)
      .method("SdkSwitchAccountCallback", &GameStart::SdkSwitchAccountCallback)
      .method("SdkLogoutCallback", &GameStart::SdkLogoutCallback)
      .method("SdkExitGameCallback", &GameStart::SdkExitGameCallback)
      .method("SdkPayCallback", &GameStart::SdkPayCallback)
      .method("SdkProductQueryCallback", &GameStart::SdkProductQueryCallback)
      .method("SdkSubmitExtraDataCallback", &GameStart::SdkSubmitExtraDataCallback)
      .method("SdkShowAccountCenterCallback", &GameStart::SdkShowAccountCenterCallback)
      .method("SdkOnEventCustomCallback", &GameStart::SdkOnEventCustomCallback);
}

}  // namespace brelm
