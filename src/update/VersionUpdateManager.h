#pragma once

#include "core/systems/TSingleton.h"
#include "engine/scene/Component.h"
#include "engine/scene/Routine.h"
#include "update/UpdateCheckResult.h"
#include "update/launcher/LauncherTexts.h"

namespace brelm {

/// A video that plays before anything else is there.
struct SplashParameter : Object {
  std::string videoPath;
  /// Where the path leads, as MediaExpandTools tells it.
  int pathType = 0;
  Delegate<void()> startCallback, endCallback, errorCallback;
};

/// Brings the resources up to date before the game begins:
///
///   ask the service -> a new package? -> compare the lists -> ask the player -> fetch -> move -> can the device play?
///
/// A failure stands in the window until the player tries again, which begins with the first step. One instance for each
/// run of it. Main thread only.
class VersionUpdateManager : public TSingleton<VersionUpdateManager> {
 public:
  /// Downloads at a time.
  static int& m_maxDownloadNum() { return processState<Limits>().downloads; }

  /// Calls back once, at the end, and tells whether the game's code itself has changed. The host runs the routines.
  void StartUpdate(const Delegate<void(bool needRestart)>& endCallback, const Ptr<Component>& host);
  /// Plays the video; however it ends, `endCallback` comes.
  void LoadVerUpdateSplashWindow(const Ptr<SplashParameter>& parameter);
  void CloseVerUpdateUIWindow();
  /// The device has the memory and the processor that the launcher's settings ask for. An emulator always has.
  bool CheckCanPlayGame();

  // ---- The service's answer
  void CheckUpdateSuccess(const Ptr<UpdateCheckResult>& result);
  void ErrorHandle(const UpdateCheckResult& result);
  void ShowEditorInfo(const UpdateCheckResult& result);

  // ---- For the windows
  void ReStartUpdate();
  void SkipUpdate();
  std::string GetUpdateTxt(int id);

  void Dispose() override;
  /// Before the game's code is loaded anew.
  static void DisposeInstance();

 private:
  struct Limits {
    int downloads = 4;
  };

  void InitUpdateJson() { m_updateJson.Load("ResUpdateTxtList.json"); }
  Routine PreEnterCheck();
  void CheckResourceUpdate();
  void HandleCheckResVersion() { m_mono->startRoutine(HandleCheckResVersionCoroutine()); }
  Routine HandleCheckResVersionCoroutine();
  void EnterDownload() { m_mono->startRoutine(StartResourceUpdate()); }
  Routine StartResourceUpdate();
  void AddLoadFileToManager() const;
  void CheckNeedReloadDLL();
  void ApplyUpdate();
  void EnterFinish() { m_mono->startRoutine(EnterFinishCoroutine()); }
  Routine EnterFinishCoroutine();
  static void EnterCheckErrorState(VersionUpdateErrorCode code);

  LauncherTexts m_updateJson;
  Delegate<void(bool)> m_endAction;
  Ptr<Component> m_mono;
  Ptr<UpdateCheckResult> m_updateCheckResult;
  bool m_needReloadDLL = false;
};

}  // namespace brelm
