#pragma once
#include <mutex>
#include <optional>

#include "core/systems/TSingleton.h"
#include "engine/scene/Component.h"
#include "engine/scene/Routine.h"
#include "update/SmallPkgDownloadInfo.h"
#include "update/launcher/LauncherTexts.h"

namespace brelm {

/// How the fetch stands. Those that need the player's answer stay until it has come.
enum class ProcessState {
  None,
  ResourceInfoChecking,
  DiskSpaceNotEnough,
  ConfirmDownload,
  Downloading,
  Unzipping,
  Finished,
  DownloadFail,
  DownloadPause,
  ResourceInfoCheckError
};

/// Fetches what a small installation package has left out, archive by archive; each is noted as soon as it is unpacked,
/// so that a kill loses one at most. The carrier's network is used only with the player's consent. Every change of the
/// state is an event, `SmallPkgProcessStateChange`. Main thread only.
class SmallPkgManager : public TSingleton<SmallPkgManager> {
 public:
  /// Downloads at a time.
  static int& m_maxDownloadNum() { return processState<Limits>().downloads; }
  SmallPkgManager();
  static bool IsFullPkg();
  static bool IsTestMode() { return false; }

  /// Calls back once; at once when the installed package is a full one. The host runs the routines.
  void StartFetch(const Delegate<void()>& endCallback, const Ptr<Component>& host);

  // ---- For the window
  ProcessState State() const { return m_state; }
  int64_t DownloadedSize() const;
  int64_t TotalSize() const;
  /// Bytes per second.
  int DownloadSpeed() const;
  float UnzipProgress() const;
  std::string GetUpdateTxt(int id);
  void StartCheckResource();
  void StartDownloadResourcePkg();
  void StartDownloadResourcePkgThroughCarrierNetwork();
  void OnProcessFinish();

  /// Of the missing archives: their bytes, and those with what is in them.
  int64_t readyDownloadSize = 0, needSpace = 0;

 private:
  struct Limits {
    int downloads = 4;
  };

  void SetState(ProcessState state);
  void CheckResourceInfo();
  static std::string GetSmallPkgUrlRoot();
  static std::string GetResourcePkgUrl();
  Routine CheckHttpRequest();
  void OnHttpRequest(const std::string& reply);
  /// Marks what is missing as not done; tells whether anything is.
  bool Decide(SmallPkgDownloadInfo offered);
  void CheckLocalResources();
  void AskOrStart();
  Routine DownloadPkg();
  void QueueArchives();
  bool NeedToPauseDownloadPkg() const;
  void PauseForCarrier();
  void HandleDownloadSuc();
  /// Under the lock.
  void SaveResourceInfo() const;
  /// On the thread of the downloads.
  void OnUpdateFileDownloadState(float progress, bool isDone, const std::string& file);

  LauncherTexts m_updateJson;
  Delegate<void()> m_onFinishedCallback;
  Ptr<Component> m_host;
  bool m_canDownloadThroughCarrierDataNetwork = false;
  ProcessState m_state = ProcessState::None;

  /// Guards the description and its file. Never held during a call to the downloads.
  std::mutex m_lock;
  std::optional<SmallPkgDownloadInfo> m_localDownloadInfo;
  std::string m_infoPath;
};

}  // namespace brelm
