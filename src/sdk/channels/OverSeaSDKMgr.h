#pragma once

#include "core/systems/TCoreSystem.h"
#include "sdk/channels/SDKBaseMgr.h"

namespace engine {
class ScriptTable;
}

namespace brelm {

/// The publisher abroad. Its SDK logs the player in by itself; what it has answered is kept here. As a channel it does
/// nothing.
class OverSeaSDKMgr : public SDKBaseMgr {
 public:
  using Text = const std::string&;
  static constexpr int kFeeKey = 101462667;

  static Text GetUserid() { return Shared().m_userid; }
  static void SetUserid(Text userId) { Shared().m_userid = userId; }
  static int GetTimestamp() { return Shared().m_timestamp; }
  static void SetTimestamp(int timestamp) { Shared().m_timestamp = timestamp; }
  static Text GetSign() { return Shared().m_sign; }
  static void SetSign(Text sign) { Shared().m_sign = sign; }
  static Text PlixVIPLevel() { return Shared().m_plixVIPLevel; }
  static void SetPlixVIPLevel(Text level) { Shared().m_plixVIPLevel = level; }
  /// Of the payment that is under way, or none.
  static const PayCallBackDelegate& GetPayCallBack() { return Shared().m_PayCallBack; }
  static void SetPayCallBack(const PayCallBackDelegate& callBack) { Shared().m_PayCallBack = callBack; }
  static void OnRelease() { SetPayCallBack(nullptr); }

  static void InitSDK() {}
  static bool m_bInitSucess() { return true; }
  static void OnLanguageChange() { UpdateFeeInfo(kFeeKey); }
  static void UpdateFeeInfo(int /*key*/) {}
  static void OpenAppraiseGuide() {}
  static std::string GetDeepLinkURL() { return ""; }

  void SDKLogin(const LoginData&) override {}
  void SDKAutoLogin() override {}
  void SDKLogout() override {}
  void switchAcount() override {}
  void Pay(const Purchase&) override {}
  void ExitGame() override {}

 protected:
  void Report(const RoleReport&) override {}

 private:
  struct State {
    PayCallBackDelegate m_PayCallBack;
    std::string m_userid, m_sign, m_plixVIPLevel;
    int m_timestamp = 0;
  };
  static State& Shared() { return processState<State>(); }
};

/// Tells that publisher when the language changes.
class OverSeaMgr : public TCoreSystem<OverSeaMgr> {
 public:
  void Init() override;
};

/// Where events would be tracked for that publisher. None is.
class PLIXTrackDataMgr : public TCoreSystem<PLIXTrackDataMgr> {
 public:
  using Data = OrderedMap<std::string, std::string>;

  static void PLIXSubmitTrackData(const std::string& /*tag*/, const Data&) {}
  static void PLIXSubmitTrackDataHandler(const std::string& /*tag*/, const Data&) {}
  static void InsertLuaDataToDic(Data&, const Ptr<ScriptTable>&) {}
  static void HandleFinshLaunch() {}
  static void HandleStartLoading() {}
  static void HandleFinishLoading() {}

  // ---- Made for the event bus, which is not told of them
  using Param = const Ptr<Object>&;
  static void HandleRoleSelectServer(Param, Param) {}
  static void HandleCreateRole(Param, Param) {}
  static void HandlekRoleLogin(Param, Param) {}
  static void HandleGamePass(Param, Param) {}
  static void HandleStartGuide(Param, Param) {}
  static void HandleFinishGuide(Param, Param) {}
  static void HandleRoleLevelUp(Param, Param) {}
  static void HandleVIPLevelUp(Param, Param) {}
  static void HandleDeliverGoods(Param, Param) {}

  void Init() override {}
};

}  // namespace brelm
