#pragma once
#include <string>

#include "Ground.h"
#include "engine/scene/Component.h"
#include "update/launcher/VerUpdateCSCallLuaDel.h"

namespace brelm {

/// Runs the launcher's script, the module VerUpdateLuaLauncher, in an environment of its own: the game's is not there
/// yet. The script may define any of these:
///
///   awake(object, introductions, introductionTexts)   start()   update(seconds)   destroy()   ondestroy()
class VerUpdateUILauncher : public Component {
 public:
  VerUpdateUILauncher();
  ~VerUpdateUILauncher() override;

  /// Before the launcher's root is destroyed.
  void DestroyAllUIs();

  /// The module's file: the one that an update has brought, or else the package's.
  static std::string GetFilePath(const std::string& fileName);
  /// Its text. A file that is missing or damaged is logged.
  static MaybeText LoadFile(const std::string& filePath);
  static MaybeText CustomLoader(const std::string& module) { return LoadFile(GetFilePath(module)); }

  void onWake() override;
  void onStart() override;
  void onFrame() override;
  void onDestroy() override;

 private:
  void LoadLauncherLua();
  void OnLanguageChange();
  static Routine DisposeLater(Ptr<ScriptEnvironment> environment);

  Ptr<ScriptEnvironment> luaEnv;
  /// Has "self", and all globals.
  Ptr<ScriptTable> scriptEnv;
  Ptr<ScriptFunction> luaStart, luaDestroy, luaOnDestroy;
  VerUpdateCSCallLuaDel::f_v m_updateFunc;
};

}  // namespace brelm
