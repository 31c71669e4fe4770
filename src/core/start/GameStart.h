#pragma once
#include "core/settings/IGameStart.h"
#include "engine/scene/Component.h"

namespace brelm {

/// Brings the program up. It is the one component of the first scene, on the object "_GameRoot", and goes step by step:
/// settings of the device, a look at the installed package, the environment of the game, the splash video, the update,
/// the small package, the quality of the device, and last the game root, which takes over.
///
/// It knows the game's classes by their names alone: an update may have just replaced them.
///
/// Each step begins in the callback of the one before. A step that throws ends the start-up. After a restart another
/// such component does all of it again.
class GameStart : public Component, public IGameStart {
 public:
  /// Makes the component, its settings and its messages known by name.
  static void Register();

  // ---- Settings of the first scene
  bool CATCH_CMD = false;
  bool IPHONE_X = false;
  bool RUN_WITH_DLL = false;
  bool RUN_WITH_DE_LUA = true;
  PayChannel PAY_CHANNEL = PayChannel::Editor;
  bool RELOAD_LUA_WINDOW_SCRIPT = true;
  bool SKIP_START_ANIM = false;
  bool IGNORE_GUIDE = true;
  bool BattleTest = false;
  bool EXSKillTest = false;
  bool RECONNECT_DONT_RETURN_LOGIN = false;
  bool DISABLE_CG = false;
  bool DISABLE_ERROR_BULLET = false;
  bool SHOW_LOCKSTEP_LOGIC_POS = false;
  bool TEST_TCP_RECONNECT = false;
  LANGUAGE Language = LANGUAGE::CHINESE;
  bool IS_NET_LISTENER = false;

  /// What the installed package says about itself.
  struct PackageFacts {
    std::string PACKAGE_VERSION = "0.0.1", BUILD_NUMBER = "1", VERSION_TYPE = "online";
  };
  static const PackageFacts& Package() { return Shared().package; }

  // ---- Answers to the rest of the program
  bool IsRELEASE() const override { return true; }
  Ptr<SceneObject> GetGameObject() const override { return object(); }
  PayChannel GetPayChannel() const override { return PAY_CHANNEL; }
  std::string GetBuildNum() const override { return Package().BUILD_NUMBER; }
  std::string GetVersionType() const override { return Package().VERSION_TYPE; }
  LANGUAGE GetLanguage() const override { return Language; }
  bool IsRunWithDll() const override { return RUN_WITH_DLL; }
  bool RunWithEnLua() const override { return true; }
  bool IsCacheCmd() const override { return CATCH_CMD; }
  bool ReconnetDontReturnLogin() const override { return RECONNECT_DONT_RETURN_LOGIN; }
  bool EditorRunIphoneX() const override { return IPHONE_X; }
  bool IsSkipStartAni() const override { return SKIP_START_ANIM; }
  bool IgnoreGuide() const override { return IGNORE_GUIDE; }
  bool ReloadLuaWindow() const override { return RELOAD_LUA_WINDOW_SCRIPT && !RUN_WITH_DE_LUA; }
  bool DisableCG() const override { return DISABLE_CG; }
  bool IsWriteBattleData() const override { return BattleTest; }
  bool IsLogBuff() const override { return EXSKillTest; }
  bool DisableErrorBullet() const override { return DISABLE_ERROR_BULLET; }
  bool ShowLockstepLogicPos() const override { return SHOW_LOCKSTEP_LOGIC_POS; }
  bool IsTestTCPReconnect() const override { return TEST_TCP_RECONNECT; }
  bool IsNetListenerLog() const override { return IS_NET_LISTENER; }

  // ---- Messages of the QV channel's SDK, by their names
  void SdkTestCallback(const std::string& text);
  void SdkInitCallback(const std::string& text);
  /// "1" for success, ";", and an object with "userID", "appID" and "token". Anything else is a failed login.
  void SdkLoginCallback(const std::string& text);
  void SdkPreventAddictionResultCallback(const std::string& text);
  void SdkSwitchAccountCallback(const std::string& text);
  void SdkLogoutCallback(const std::string& text);
  void SdkExitGameCallback(const std::string& text);
  void SdkPayCallback(const std::string& text);
  void SdkProductQueryCallback(const std::string& text);
  void SdkSubmitExtraDataCallback(const std::string& text);
  void SdkShowAccountCenterCallback(const std::string& text);
  void SdkOnEventCustomCallback(const std::string& text);

  /// For runs that nobody watches: as if this process had shown it already.
  static void SkipSplash() { Shared().hadPlaySplash = true; }

  // ---- Called by the engine
  void onWake() override;
  void onStart() override;

 private:
  struct ClassState {
    PackageFacts package;
    /// Once per process: a restart shows no second splash.
    bool hadPlaySplash = false;
  };
  static ClassState& Shared() { return processState<ClassState>(); }

  // The steps, in their order
  static void SetUpDevice();
  static void ReadPackageFacts();
  void PackageChange();
  void SetUpEnvironment();
  void SetupEnv();
  static void ReadLockStepDebug();
  void PlaySplash();
  void OnEndSplash();
  void OnEndUpdate(bool needRestart);
  static void ClearAllObjects();
  void LoadSmallPkg();
  void CheckQuality();
  void StartGame();

  static void LoadPatches();
  static void LoadPatch(const std::string& relativePath);
  static void GameStartLog(std::string_view text);

  bool m_startGame = false;
};

}  // namespace brelm
