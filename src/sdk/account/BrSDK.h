#pragma once
#include "Ground.h"
#include "engine/device/NativeBridge.h"

namespace brelm {

/// The device's own side of the account service. Its answers come later, as messages to "BrelmSDKRoot". Without such a
/// side every operation does nothing.
class BrSDK : public Object {
 public:
  using Text = const std::string&;

  virtual void InitSDK(Text /*className*/) {}
  virtual void Login(Text /*loginJson*/) {}
  /// A login will be answered.
  virtual bool CanLogIn() const { return false; }
  virtual std::string GetDeviceID() { return ""; }
  virtual std::string GetDeviceModel() { return ""; }
  virtual std::string GetDeviceOS() { return ""; }
  virtual std::string GetChannelLabel() { return ""; }
  virtual void Logout() {}
  virtual void CreatRole(Text /*roleJson*/) {}
  virtual void EnterGame(Text /*roleJson*/) {}
  virtual void GameUpdeteLevel(Text /*roleJson*/) {}
  virtual void GameUpdateRoleName(Text /*roleJson*/) {}
  virtual void CustomerService(int /*type*/) {}
  virtual void ExitGame() {}
  virtual void GetGuestUUIDByGuid(Text /*guid*/) {}
};

class BrSDKDebug : public BrSDK {};

class BrSDKiOS : public BrSDK {
 public:
  std::string GetIDFA() { return ""; }
  bool CanLogIn() const override { return true; }
};

/// Speaks to the application's main activity. What that lacks throws.
class BrSDKAndroid final : public BrSDK {
 public:
  explicit BrSDKAndroid(Text className) { InitSDK(className); }

  void InitSDK(Text className) override { m_ajc = NativeBridge::classOf(className); }
  void Login(Text loginJson) override { m_ajc->call("Login", loginJson); }
  bool CanLogIn() const override { return true; }
  std::string GetDeviceID() override;
  std::string GetDeviceModel() override;
  std::string GetDeviceOS() override;
  std::string GetChannelLabel() override;
  void Logout() override { m_ajc->call("Logout"); }
  void CreatRole(Text roleJson) override { m_ajc->call("CreatRole", roleJson); }
  void EnterGame(Text roleJson) override { m_ajc->call("EnterGame", roleJson); }
  void GameUpdeteLevel(Text roleJson) override { m_ajc->call("GameUpdateLevel", roleJson); }
  void GameUpdateRoleName(Text roleJson) override { m_ajc->call("GameUpdateRoleName", roleJson); }
  void CustomerService(int type) override { m_ajc->call("CustomerService", type); }
  void ExitGame() override { m_ajc->call("ExitGame"); }

 private:
  Ptr<NativeObject> m_ajc;
};

}  // namespace brelm
