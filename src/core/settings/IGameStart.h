#pragma once
#include <string>

#include "Ground.h"

namespace engine {
class SceneObject;
}

namespace brelm {

/// The languages that have a table of location texts.
enum class LANGUAGE : int32_t { CHINESE = 1, ENGLISH = 2, CHINESE_HK = 3, MAS = 4 };

/// Through whom players of a build pay.
enum class PayChannel : int32_t { Editor = 1, HalvernAndroid = 1001, HalvernIOS = 1002, plix = 2001 };

/// What the installed build is and which debug switches it was started with. The start-up component answers; everybody
/// else asks through `Constants::GameStart_Instance`. The answers never change while that component lives.
///
/// The answers given here are those of a plain developer's build.
class IGameStart {
 public:
  virtual bool IsRELEASE() const { return false; }
  /// The root object that outlives the scenes.
  virtual Ptr<SceneObject> GetGameObject() const;
  virtual PayChannel GetPayChannel() const { return PayChannel::Editor; }
  virtual std::string GetBuildNum() const { return ""; }
  virtual std::string GetVersionType() const { return ""; }
  virtual LANGUAGE GetLanguage() const { return LANGUAGE::CHINESE; }
  /// The game's code came as a separate image.
  virtual bool IsRunWithDll() const { return false; }
  /// Scripts are read in their enciphered form, never from a developer's sources.
  virtual bool RunWithEnLua() const { return false; }

  // ---- Debug switches
  virtual bool IsCacheCmd() const { return false; }
  virtual bool ReconnetDontReturnLogin() const { return false; }
  virtual bool EditorRunIphoneX() const { return false; }
  virtual bool IsSkipStartAni() const { return false; }
  virtual bool IgnoreGuide() const { return false; }
  virtual bool ReloadLuaWindow() const { return false; }
  virtual bool DisableCG() const { return false; }
  virtual bool IsWriteBattleData() const { return false; }
  virtual bool IsLogBuff() const { return false; }
  virtual bool DisableErrorBullet() const { return false; }
  virtual bool ShowLockstepLogicPos() const { return false; }
  virtual bool IsTestTCPReconnect() const { return false; }
  virtual bool IsNetListenerLog() const { return false; }

 protected:
  ~IGameStart() = default;
};

}  // namespace brelm
