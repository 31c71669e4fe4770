#pragma once

#include "sdk/account/BrelmTokenData.h"

namespace brelm_resource {
struct PayItem;
}

namespace brelm {

/// Hears whether a payment went through.
using PayCallBackDelegate = Delegate<void(bool success)>;

/// What the game server has said about a purchase.
struct PayExtraInfo {
  bool CanBuy = false;
  int PayIndex = -1, GlobalID = 0;
  std::string Msg;
};

/// A purchase that the game server allows.
struct Purchase {
  int payId = 0;
  std::string goodsName, goodsDec;
  bool isFirstCharge = false;
  PayCallBackDelegate payCb;
  PayExtraInfo payParam;
  Ptr<brelm_resource::PayItem> resPay;
};

/// What a publisher may want to know of a role. Each report fills what belongs to it.
struct RoleReport {
  std::string strZoneID, strZoneName, strRoleName, strRoleLev, strRoleID, strVip, strBalance, strParty, strExt,
      timeInfo;
  std::string strRoleFight, strRoleProfession, strRolePayTotal, strRoleCoin1, strRoleCoin2;
  std::string strTaskID, strTaskName, strTaskStatus, strTaskDetail, strHonorID, strHonorName, strHonorDetail;
};

/// A publisher's channel: it logs the player in and out and takes the money. What it cannot do throws.
class SDKBaseMgr : public Object {
 public:
  /// The result goes to `BrSDKMgr::LoginCallBack`, later.
  virtual void SDKLogin(const LoginData&) { Lacks(); }
  virtual void SDKAutoLogin() { Lacks(); }
  virtual void SDKLogout() { Lacks(); }
  virtual void switchAcount() { Lacks(); }
  virtual void Pay(const Purchase&) { Lacks(); }
  virtual void ExitGame() { Lacks(); }
  /// Until it is, the channel passes over whatever it is asked, and nobody would ever get an answer.
  virtual bool IsReady() { return true; }

  virtual void CreatRole(const RoleReport& role) { Report(role); }
  virtual void EnterGame(const RoleReport& role) { Report(role); }
  virtual void GameUpdateLevel(const RoleReport& role) { Report(role); }
  virtual void GameUpdateRoleName(const RoleReport& role) { Report(role); }
  virtual void GameSubmitGenaralInfo(const RoleReport& role) { Report(role); }
  virtual void GameSubmitTaskInfo(const RoleReport& role) { Report(role); }
  virtual void GameSubmitHonorInfo(const RoleReport& role) { Report(role); }

  virtual std::string GetOSLanguage() { return ""; }
  virtual std::string GetFeeInfo(int /*key*/) { return ""; }
  virtual std::string GetChannelSortId() { return ""; }

  // ---- For a channel that fetches the resources by itself
  virtual bool isDownloadFinished() { return true; }
  virtual int64_t getTotalSize() { return 0; }
  virtual int64_t getCurrentDlSize() { return 0; }
  virtual void openDownload() {}
  virtual void closeDownload() {}
  virtual bool isSmallPkg() { return false; }
  virtual void downloadFullRes(bool /*noPrompt*/) {}

 protected:
  /// Where the reports go that a channel has nothing of its own for.
  virtual void Report(const RoleReport&) { Lacks(); }
  [[noreturn]] static void Lacks() { throw InvalidOperation("not implemented"); }
};

/// Of every edition that has no channel of its own.
class FallbackSDKMgr : public SDKBaseMgr {
 public:
  std::string GetFeeInfo(int) override { Lacks(); }
  std::string GetChannelSortId() override { Lacks(); }
};

class HalvernSDKMgr : public SDKBaseMgr {
 public:
  void switchAcount() override {}
};

}  // namespace brelm
