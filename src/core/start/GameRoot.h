#pragma once
#include "core/systems/BrMonobehaviour.h"
#include "engine/base/SharedLogic.h"
#include "engine/scene/Routine.h"

namespace engine {
class Texture;
}

namespace brelm {

class CLoadThread;

/// Drives the running game. The start-up adds it to the root object as its last step: it creates the core systems,
/// enters the login state when they are ready, and from then on turns the callbacks of the engine into the passes of
/// the system manager.
///
/// There is one at a time. A restart destroys it, and the start-up that follows brings a new one.
class GameRoot : public BrMonobehaviour {
 public:
  /// Title and text of the question whether to quit.
  static constexpr int kNoticeText = 1005001, kQuitQuestionText = 11113804;

  GameRoot();
  /// Makes the component and its messages known by name.
  static void Register();

  // ---- For everybody, also while there is no game root

  static const Ptr<GameRoot>& Instance() { return Shared().instance; }

  /// The frame rate that the game wants, and the one that was applied last.
  static int& ms_gameFPS() { return Shared().gameFPS; }
  static int& ms_uiFPS() { return Shared().uiFPS; }
  /// While it is set, nothing but the late pass runs. For a restart.
  static bool& StopUpdate() { return Shared().stopUpdate; }

  /// Reads the client's configuration and the settings of a test device. Only the first call does.
  static void InitGameConstants();
  /// Changes one setting of the test device. A file that is there but cannot be understood stays as it is.
  static void SetPre(const std::string& key, const std::string& value);

  // Routines for code that has no component of its own. Nothing happens without a game root.
  static void StartMonoCoroutine(const Routine& routine);
  static void StartMonoCoroutine(const std::string& method, const Value& argument);
  static void StopMonoCoroutine(Routine routine);

  // ---- This game root

  /// Both phases of core systems have been initialised.
  bool m_initSysDone() const { return _m_initSysDone; }
  bool m_bePause() const {
    SharedLogic::check("who has paused");
    return _m_bePause;
  }
  bool m_bAppFocused() const { return _m_bAppFocused; }
  /// Seconds that the application was last away.
  float m_pauseTime() const { return _m_pauseTime; }

  /// The player has logged out.
  void ResetGameSys();
  void PreLoadAllTable(const Ptr<Object>& param1, const Ptr<Object>& param2);
  /// In the editor: the path of the template that the object belongs to, and the object that was made from it.
  static std::string GetPrefabPath(const Ptr<SceneObject>& go, Ptr<SceneObject>& prefab);

  // ---- Messages of the device, by their names

  void OnRequestMicPermissionsResult(const std::string& result);
  void OnRequestStoragePermissionResult(const std::string& result);
  void OnRequestPhoneStatePermissionResult(const std::string& result);
  void OnSavePhotoResult(const std::string& result);
  void ShowTips(const std::string& message);
  void OnScreenshotsResult(const std::string& path);
  void ResPushIsOpen(const std::string& result);
  void ASATokenCallback(const std::string& token);
  void ASAJsonCallback(const std::string& reply);
  void PLIXLoginCallback(const std::string& result);
  void PLIXPayCallback(const std::string& status);
  void PLIXOnBackPressedCB(const std::string&);
  void QVOnBackPressedCB(const std::string&);
  void UserAgentCallback(const std::string& userAgent);
  void SkyvaneSDKCreateFinish(const std::string&);

  // ---- Called by the engine

  void onWake() override;
  void onFrame() override;
  void onLateFrame() override;
  void onFixedStep() override;
  void onApplicationPause(bool paused) override;
  void onApplicationFocus(bool focused) override;
  void onLowMemory() override;
  /// Links to servers end before the scenes do.
  void onApplicationQuit() override;
  void onDestroy() override;

 private:
  struct ClassState {
    Ptr<GameRoot> instance;
    int gameFPS = 0, uiFPS = 0;
    bool stopUpdate = false, hasInitGameConstants = false;
  };
  static ClassState& Shared() { return processState<ClassState>(); }

  // The start
  void InitGame();
  Routine InitNeedSys();
  Routine StartDemo();
  void SetUpSceneShading();
  static void OnPressNotified();

  // The frame
  void UpdateFrameRate();
  void UpdateClocks();
  static void UpdateIntervals();

  // Events
  void HandleGamePause(const Ptr<Object>& pause, const Ptr<Object>& turnDownMusic);
  void SetPhoneMsg(const Ptr<Object>& param1, const Ptr<Object>& param2);
  static void ScreenshotsCB(const std::string& filePath, const Ptr<Texture>& texture);
  static void onBackPressed();
  static void CheckOrientation();

  Ptr<CLoadThread> m_loadThread;
  bool _m_initSysDone = false;
  bool _m_bePause = false;
  bool _m_bAppFocused = false;
  float _m_pauseTime = 0;
  double m_beginPauseTime = 0;
};

}  // namespace brelm
