#include "update/VersionUpdateManager.h"

#include "core/logging/Debugger.h"
#include "core/settings/ClientConfig.h"
#include "core/systems/SystemManager.h"
#include "engine/device/DeviceFacts.h"
#include "sdk/SDKManager.h"
#include "sdk/account/BrelmSDKTools.h"
#include "sdk/device/NativeUtils.h"
#include "tools/LogUIMgr.h"
#include "update/AssetUpdateMgr.h"
#include "update/Version.h"
#include "update/VersionManager.h"
#include "update/downloads/DownloadManager.h"
#include "update/launcher/Launcher.h"
#include "update/launcher/VerUpdateUIWindow.h"

namespace brelm {
namespace {

constexpr int kForcedPackageText = 1, kOptionalPackageText = 2;
/// Two of the launcher's texts are settings.
constexpr int kLeastMemoryText = 14, kRefuses32BitText = 16;
constexpr int kUsualLeastMemory = 2500;

}  // namespace

void VersionUpdateManager::LoadVerUpdateSplashWindow(const Ptr<SplashParameter>& parameter) {
  Launcher::LoadVerUpdateSplashWindow(parameter);
}

std::string VersionUpdateManager::GetUpdateTxt(int id) {
  // A window of the framework asks when no update is running.
  if (m_updateJson.IsEmpty()) InitUpdateJson();
  return m_updateJson.Get(id);
}

// ---- The service

void VersionUpdateManager::StartUpdate(const Delegate<void(bool)>& endCallback, const Ptr<Component>& host) {
  Debugger::Log("[VersionUpdate] StartUpdate");
  LogUIMgr::Instance()->Init(host, /*showError=*/false);
  m_needReloadDLL = false;
  m_endAction = endCallback;
  m_mono = host;
  InitUpdateJson();
  Launcher::OpenVerUpdateUIWindow();
  SDKManager::PostCheckUpdateEvent();
  DeviceFacts::current().neverSleeps = true;
  m_mono->startRoutine(PreEnterCheck());
}

Routine VersionUpdateManager::PreEnterCheck() {
  co_yield nextFrame;
  ReStartUpdate();
}

void VersionUpdateManager::ReStartUpdate() { VersionManager::Instance()->StartFetchUpdateConfig(m_mono); }

void VersionUpdateManager::CheckUpdateSuccess(const Ptr<UpdateCheckResult>& result) {
  m_updateCheckResult = result;
  const UpdateInfo& info = *result->updateInfo;
  ClientConfig& config = ClientConfig::Shared();
  BrelmSDKTools::UpdateHttps(info.sdkLoginUrl);
  config.InitReleaseValue(info.serverUrl);
  if (!info.cdnAddrNormal.empty()) config.CDN_DOWNLOAD_URL = info.cdnAddrNormal;
  if (!info.noticeUrl.empty()) config.NOTICE_URL = info.noticeUrl;
  if (!result->IsPackageUpdate) return CheckResourceUpdate();

  const bool isForced = result->NeedForcedUpdate();
  const std::string text = info.forcedUpdateDesc.empty()
                               ? GetUpdateTxt(isForced ? kForcedPackageText : kOptionalPackageText)
                               : info.forcedUpdateDesc;
  Launcher::verUpdateWindow()->UpdateEditionInfo(
      info.forcedUpdateTitle, text, info.forcedUpdateUrl,
      isForced ? nullptr : weakly(this, &VersionUpdateManager::CheckResourceUpdate));
}

void VersionUpdateManager::ErrorHandle(const UpdateCheckResult& result) {
  if (result.ErrorCode != VersionUpdateErrorCode::WebCallbackFailed) return EnterCheckErrorState(result.ErrorCode);
  if (const auto& window = Launcher::verUpdateWindow()) window->ShowWebCallBackError(result.ErrorMsg);
}

void VersionUpdateManager::EnterCheckErrorState(VersionUpdateErrorCode code) {
  Debugger::LogError("[VersionUpdate] EnterCheckErrorState - ErrorCode:" + NameOf(code));
  if (const auto& window = Launcher::verUpdateWindow())
    code == VersionUpdateErrorCode::DiskSpaceNotEnough ? window->ShowDiskSpaceNotEnough()
                                                       : window->ShowNetworkAlert(true);
  SDKManager::PostDownloadUpdateFail(static_cast<int>(code));
}

void VersionUpdateManager::ShowEditorInfo(const UpdateCheckResult& result) {
  if (const auto& window = Launcher::verUpdateWindow()) window->ShowEditorInfo(result.RequestUrl, result.updateInfo);
}

// ---- The resources

void VersionUpdateManager::CheckResourceUpdate() {
  // Files of a move that never ended are neither the old version nor the new one, also when that has been withdrawn.
  m_updateCheckResult->IsResourceUpdate || AssetUpdateMgr::IsHalfMoved() ? HandleCheckResVersion() : EnterFinish();
}

Routine VersionUpdateManager::HandleCheckResVersionCoroutine() {
  const Ptr<UpdateCheckResult> result = m_updateCheckResult;
  co_yield AssetUpdateMgr::GetAssetInfo(result);
  if (!result->Success()) {
    EnterCheckErrorState(result->ErrorCode);
  } else if (!result->IsResourceUpdate) {
    // With nothing to fetch the version is the new one all the same, or the main city would ask for it for ever.
    result->changedFiles ? ApplyUpdate() : EnterFinish();
  } else if (result->IsSilentUpdate()) {
    Launcher::verUpdateWindow()->SetSilent();
    EnterDownload();
  } else {
    Launcher::verUpdateWindow()->UpdateDailyInfo(result->TotalSize, weakly(this, [this](bool) { EnterDownload(); }),
                                                 /*enableCancel=*/false);
  }
}

void VersionUpdateManager::AddLoadFileToManager() const {
  DownloadManager& downloads = *DownloadManager::Instance();
  downloads.ResetSize();
  downloads.SetTimerSpace(0.1f);
  downloads.Release();
  downloads.SetSavePath(AssetUpdateMgr::TempFolder());
  for (const AssetInfo& asset : m_updateCheckResult->AssetInfoList)
    downloads.AddDownloadFile({asset.cdnPath, asset.path, asset.size, asset.md5});
  // Comes on the downloads' thread, which has ended before anybody reads the list.
  downloads.SetUnzipCompleteCallBack([result = m_updateCheckResult](const std::string& archive, const auto& files) {
    result->ReplaceArchive(archive, files, AssetUpdateMgr::TempFolder());
  });
}

Routine VersionUpdateManager::StartResourceUpdate() {
  co_yield nextFrame;
  const Ptr<UpdateCheckResult> result = m_updateCheckResult;
  if (!NativeUtils::CheckFreeSizeEnough(result->TotalSize))
    co_return EnterCheckErrorState(VersionUpdateErrorCode::DiskSpaceNotEnough);
  Debugger::Log(concat("[VersionUpdate] 开始下载 ", result->AssetInfoList.count(),
                       " 个文件，总大小:", result->TotalSize, " 字节"));
  Launcher::verUpdateWindow()->StartLoading();
  SDKManager::PostStartDownload();
  AddLoadFileToManager();

  const Ptr<DownloadManager> downloads = DownloadManager::Instance();
  downloads->StartDownload(/*needSequence=*/false, m_maxDownloadNum(), /*allowBlock=*/false);
  for (; downloads->m_statusType() == DownloadManager::Status::Downloading; downloads->Update()) co_yield nextFrame;
  const DownloadManager::Status status = downloads->m_statusType();
  Launcher::verUpdateWindow()->SetLoadingComplete();
  downloads->Dispose();

  if (status == DownloadManager::Status::Finished) {
    Debugger::Log("[VersionUpdate] 下载完成");
    co_return ApplyUpdate();
  }
  Debugger::LogError("[VersionUpdate] 下载批次失败");
  Debugger::LogError("[VersionUpdate] 下载失败 - " + DownloadManager::NameOf(status));
  EnterCheckErrorState(VersionUpdateErrorCode::DownloadResourceFailed);
}

/// Also when an earlier run has fetched the code: what counts is that it goes into the cache now.
void VersionUpdateManager::CheckNeedReloadDLL() {
  m_needReloadDLL |= std::ranges::any_of(*m_updateCheckResult->changedFiles, [](const std::string& path) {
    return path.find(VersionManager::DLL_NAME) != std::string::npos;
  });
}

void VersionUpdateManager::ApplyUpdate() {
  const UpdateCheckResult& result = *m_updateCheckResult;
  CheckNeedReloadDLL();
  if (!guard([&] { AssetUpdateMgr::DownloadEnd(result); })) {
    if (!result.changedFiles->empty()) return EnterCheckErrorState(VersionUpdateErrorCode::DownloadResourceFailed);
    // A full disk has no room for the new list, but one can play on it.
    AssetUpdateMgr::SaveVersion(result);
  }
  EnterFinish();
}

// ---- The end

void VersionUpdateManager::SkipUpdate() {
  CloseVerUpdateUIWindow();
  EnterFinish();
}

void VersionUpdateManager::CloseVerUpdateUIWindow() { Launcher::CloseVerUpdateUIWindow(); }

Routine VersionUpdateManager::EnterFinishCoroutine() {
  const Ptr<VersionUpdateManager> self = this;
  co_yield nextFrame;
  if (!CheckCanPlayGame()) {
    Debugger::LogWarning("[VersionUpdate] 设备配置不足");
    co_return Launcher::OpenCheckCanPlayUIWindow();
  }
  CloseVerUpdateUIWindow();
  const auto ended = m_endAction;
  Dispose();
  SDKManager::PostDownloadFinish();
  if (!ended) co_return;
  if (m_needReloadDLL) {
    Debugger::Log("[VersionUpdate] 需要重载DLL");
    LogUIMgr::Instance()->Dispose();
    DisposeInstance();
  }
  ended(m_needReloadDLL);
}

bool VersionUpdateManager::CheckCanPlayGame() {
  // The update may have brought other limits.
  InitUpdateJson();
  int leastMemory = kUsualLeastMemory, refuses32Bit = 1;
  parseNumber(GetUpdateTxt(kLeastMemoryText), leastMemory);
  parseNumber(GetUpdateTxt(kRefuses32BitText), refuses32Bit);
  if (SDKManager::CheckEmulator()) return Debugger::Log("[VersionUpdate] is Emulator"), true;
  if (sizeof(void*) == 4 && refuses32Bit == 1) return Debugger::LogError("CheckCanPlayGame 32BIT"), false;
  const int memory = DeviceFacts::current().systemMemory;
  if (memory < leastMemory) Debugger::LogError(concat("CheckCanPlayGame memory:", memory, ",need:", leastMemory));
  return memory >= leastMemory;
}

void VersionUpdateManager::DisposeInstance() { SystemManager::Instance()->Dispose(); }

void VersionUpdateManager::Dispose() {
  m_endAction = nullptr;
  m_mono = nullptr;
  if (const Ptr<DownloadManager> downloads = DownloadManager::InstanceIfExists()) downloads->Dispose();
  TSingleton::Dispose();
}

}  // namespace brelm
