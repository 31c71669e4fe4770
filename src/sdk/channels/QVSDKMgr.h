#pragma once

#include "sdk/channels/SDKBaseMgr.h"

namespace brelm {

/// The QV channel. Its SDK lives in the Android application's main activity and answers with messages to `GameStart`.
/// It learns of the player's way through the game from the event bus. Main thread only.
class QVSDKMgr : public SDKBaseMgr {
 public:
  /// When the channel hears about the role.
  enum class Occasion {
    SelectServer = 1,
    CreateRole,
    EnterGame,
    LevelUp,
    ExitGame,
    DungeonStart,
    DungeonEnd,
    VipLevelUp
  };

  /// At every start, in every edition; only Android has an SDK to wake.
  static void InitSDK();
  static bool CheckInitSuccess() { return m_bInitSucess(); }
  static bool m_bInitSucess() { return Shared()._bInitSucess; }
  static void SetInitSucess(bool success);
  static void CallStatic(const std::string& method, bool bCheckInit);
  static void SubmitExtraData(Occasion kind);
  static void HandleExitGame() { SubmitExtraData(Occasion::ExitGame); }
  /// Made for the event bus, which has no event for it.
  static void HandleVIPLevelUp(const Ptr<Object>&, const Ptr<Object>&) { SubmitExtraData(Occasion::VipLevelUp); }
  static void Log(const std::string& message);
  /// Of the latest payment, or none.
  static const PayCallBackDelegate& GetPayCallBack() { return Shared().m_PayCallBack; }
  static void SetPayCallBack(const PayCallBackDelegate& callBack) { Shared().m_PayCallBack = callBack; }
  static void OnRelease() { SetPayCallBack(nullptr); }
  static void OpenURL(const std::string& url);
  static void UpdateFeeInfo(int /*key*/) {}
  static std::string GetDeepLinkURL() { return ""; }
  static void OpenAppraiseGuide() {}

  void SDKLogin(const LoginData&) override { SDKAutoLogin(); }
  void SDKAutoLogin() override { CallStatic("SDKLogin", true); }
  void SDKLogout() override { CallStatic("SDKLogout", true); }
  void switchAcount() override { CallStatic("SDKSwitchLoginAccount", true); }
  void Pay(const Purchase& purchase) override;
  void ExitGame() override;
  bool IsReady() override { return CheckInitSuccess(); }
  std::string GetOSLanguage() override;
  void QueryPreventAddiction() { CallStatic("queryPreventAddiction", true); }

 protected:
  void Report(const RoleReport&) override {}

 private:
  struct State {
    bool _bInitSucess = false;
    PayCallBackDelegate m_PayCallBack;
  };
  static State& Shared() { return processState<State>(); }
};

}  // namespace brelm
