#include "update/SmallPkgManager.h"

#include "core/events/EventSys.h"
#include "core/files/FilePathTool.h"
#include "core/files/SmallPkgFolder.h"
#include "core/settings/BrApplication.h"
#include "core/settings/ClientConfig.h"
#include "core/settings/Constants.h"
#include "engine/device/FileStore.h"
#include "sdk/device/NativeUtils.h"
#include "sdk/device/SDKSys.h"
#include "update/Version.h"
#include "update/VersionManager.h"
#include "update/downloads/DownloadManager.h"
#include "update/launcher/Launcher.h"

namespace brelm {
namespace {

constexpr char PKG_INFO_NAME[] = "streamming_pkg.json";
constexpr double kSecondsBeforeRetry = 2;

template <class... Pieces>
void logSmallPkg(const Pieces&... pieces) {
  Log::plain(concat("[SmallPkg]", pieces...));
}

const char* stateName(ProcessState state) {
  return std::array{
      "None",     "ResourceInfoChecking", "DiskSpaceNotEnough", "ConfirmDownload",       "Downloading", "Unzipping",
      "Finished", "DownloadFail",         "DownloadPause",      "ResourceInfoCheckError"}
      .at(static_cast<size_t>(state));
}

std::optional<SmallPkgDownloadInfo> GetLocalResourceInfo(const std::string& path) {
  try {
    return SmallPkgDownloadInfo::From(FileStore::read(path));
  } catch (const std::exception&) {
    return {};
  }
}

}  // namespace

SmallPkgManager::SmallPkgManager() { logSmallPkg("Init"); }

int64_t SmallPkgManager::DownloadedSize() const { return DownloadManager::Instance()->GetDownloadBytesNum(); }
int64_t SmallPkgManager::TotalSize() const { return DownloadManager::Instance()->GetTotleSize(); }
int SmallPkgManager::DownloadSpeed() const { return DownloadManager::Instance()->GetDownloadSpeed(); }
float SmallPkgManager::UnzipProgress() const { return DownloadManager::Instance()->GetUnzipProgress(); }

std::string SmallPkgManager::GetUpdateTxt(int id) {
  if (m_updateJson.IsEmpty()) m_updateJson.Load("ResSmallPkgTxtList.json");
  return m_updateJson.Get(id);
}

bool SmallPkgManager::IsFullPkg() {
  return !FileStore::isFile(BrApplication::streamingAssetsPath() + "/SMALL_PKG.mark");
}

void SmallPkgManager::SetState(ProcessState state) {
  if (state == m_state) return;
  logSmallPkg("State from:", stateName(std::exchange(m_state, state)), " to:", stateName(state));
  EventSys::AddEventNow(EEventType::SmallPkgProcessStateChange, box(state));
}

void SmallPkgManager::StartFetch(const Delegate<void()>& endCallback, const Ptr<Component>& host) {
  m_canDownloadThroughCarrierDataNetwork = false;
  m_onFinishedCallback = endCallback;
  if (IsFullPkg()) return OnProcessFinish();
  logSmallPkg("StartFetch");
  m_host = host;
  CheckResourceInfo();
}

void SmallPkgManager::CheckResourceInfo() {
  Launcher::OpenSmallPkgDownloadUIWindow();
  m_infoPath = concat(FilePathTool::CachePath(), "/", PKG_INFO_NAME);
  m_localDownloadInfo = GetLocalResourceInfo(m_infoPath);
  StartCheckResource();
}

void SmallPkgManager::OnProcessFinish() {
  m_host = nullptr;
  if (const auto finished = std::exchange(m_onFinishedCallback, nullptr)) finished();
}

// ---- What is missing

std::string SmallPkgManager::GetSmallPkgUrlRoot() {
  const ClientConfig& config = ClientConfig::Shared();
  return concat(Constants::RELEASE() ? config.CDN_DOWNLOAD_URL : config.CDN_DOWNLOAD_URL_TEST, kSmallPkgFolder, "/");
}

std::string SmallPkgManager::GetResourcePkgUrl() {
  return concat(GetSmallPkgUrlRoot(), Version::GetOSName(), "/", Version::Instance()->GetPackageVersion(), "/",
                ClientConfig::Shared().CDN_DOWNLOAD_NUM);
}

void SmallPkgManager::StartCheckResource() {
  SetState(ProcessState::ResourceInfoChecking);
  m_host->startRoutine(CheckHttpRequest());
}

Routine SmallPkgManager::CheckHttpRequest() {
  const Ptr<SmallPkgManager> self = this;
  const std::string url = concat(GetResourcePkgUrl(), "/", PKG_INFO_NAME);
  logSmallPkg("Small pkg info url: ", url);
  std::string reply;
  const Worker thread("small package", [&](const Worker& self) {
    reply = VersionManager::HttpRequest(url, /*showError=*/true, self);
  });
  while (!thread.isDone()) co_yield endOfFrame;
  OnHttpRequest(reply);
}

void SmallPkgManager::OnHttpRequest(const std::string& reply) {
  if (reply.empty() || reply.starts_with(VersionManager::kRequestFailed)) {
    if (!reply.empty()) Log::error(reply);
    return SetState(ProcessState::ResourceInfoCheckError);
  }
  try {
    if (Decide(SmallPkgDownloadInfo::From(reply))) return AskOrStart();
  } catch (const std::exception& error) {
    Log::error(concat("Get Streaming Package Info Error : ", error.what()));
    return SetState(ProcessState::ResourceInfoCheckError);
  }
  SetState(ProcessState::Finished);
  Launcher::CloseSmallPkgDownloadUIWindow();
  OnProcessFinish();
}

bool SmallPkgManager::Decide(SmallPkgDownloadInfo offered) {
  const std::lock_guard lock(m_lock);
  if (m_localDownloadInfo && m_localDownloadInfo->jobNum > offered.jobNum) return false;
  if (!m_localDownloadInfo || m_localDownloadInfo->jobNum < offered.jobNum) {
    if (FileStore::remove(concat(FilePathTool::CachePath(), "/", kSmallPkgFolder)))
      logSmallPkg("删除本地已解压的小包资源");
    for (SmallPkgInfo& archive : offered.fullPkgs) archive.isDone = false;
    m_localDownloadInfo = std::move(offered);
  } else if (std::ranges::all_of(m_localDownloadInfo->fullPkgs, &SmallPkgInfo::isDone)) {
    CheckLocalResources();
  }
  readyDownloadSize = needSpace = 0;
  for (const SmallPkgInfo& archive : m_localDownloadInfo->fullPkgs) {
    if (archive.isDone) continue;
    readyDownloadSize += archive.size;
    needSpace += archive.size + archive.originalSize;
  }
  return !std::ranges::all_of(m_localDownloadInfo->fullPkgs, &SmallPkgInfo::isDone);
}

void SmallPkgManager::CheckLocalResources() {
  int incomplete = 0;
  for (SmallPkgInfo& archive : m_localDownloadInfo->fullPkgs) {
    for (const std::string& file : archive.fileList) {
      const std::string path = concat(FilePathTool::CachePath(), "/", file);
      if (FileStore::isFile(path) || FileStore::isFolder(path)) continue;
      logSmallPkg("本地小包资源校验失败，资源缺失：", path);
      archive.isDone = false;
      ++incomplete;
      break;
    }
  }
  incomplete ? logSmallPkg("本地小包资源校验失败，缺失资源包数量：", incomplete) : logSmallPkg("本地小包资源校验成功");
}

void SmallPkgManager::AskOrStart() {
  if (needSpace >= NativeUtils::GetStorageFreeSize()) return SetState(ProcessState::DiskSpaceNotEnough);
  const Reachability network = SDKSys::NetworkReachability();
  constexpr const char* kNames[] = {"None", "Carrier", "LocalNetwork"};
  logSmallPkg("网络连接状态:", kNames[static_cast<int>(network)]);
  if (network == Reachability::LocalNetwork) return StartDownloadResourcePkg();
  SetState(network == Reachability::Carrier ? ProcessState::ConfirmDownload : ProcessState::DownloadFail);
}

// ---- Fetching it

void SmallPkgManager::StartDownloadResourcePkg() { m_host->startRoutine(DownloadPkg()); }

void SmallPkgManager::StartDownloadResourcePkgThroughCarrierNetwork() {
  m_canDownloadThroughCarrierDataNetwork = true;
  StartDownloadResourcePkg();
}

bool SmallPkgManager::NeedToPauseDownloadPkg() const {
  return SDKSys::NetworkReachability() == Reachability::Carrier && !m_canDownloadThroughCarrierDataNetwork;
}

void SmallPkgManager::PauseForCarrier() {
  DownloadManager::Instance()->Pause();
  SetState(ProcessState::DownloadPause);
}

void SmallPkgManager::QueueArchives() {
  DownloadManager& downloads = *DownloadManager::Instance();
  downloads.SetTimerSpace(1);
  downloads.ResetSize();
  downloads.Release();
  const List<SmallPkgInfo> archives = (std::lock_guard(m_lock), m_localDownloadInfo->fullPkgs);
  const std::string url = GetResourcePkgUrl();
  logSmallPkg("Small pkg url: ", url);
  for (const SmallPkgInfo& archive : archives) {
    if (!archive.isDone)
      downloads.AddDownloadFile(
          {url, archive.file, archive.size, archive.md5, bind(this, &SmallPkgManager::OnUpdateFileDownloadState)});
  }
  downloads.SetSavePath(FilePathTool::CachePath());
  downloads.StartDownload(/*needSequence=*/false, m_maxDownloadNum(), /*allowBlock=*/false);
}

Routine SmallPkgManager::DownloadPkg() {
  using Status = DownloadManager::Status;
  const Ptr<SmallPkgManager> self = this;
  const Ptr<DownloadManager> downloads = DownloadManager::Instance();
  logSmallPkg("DownloadPkg download mgr status:", DownloadManager::NameOf(downloads->m_statusType()));
  downloads->m_statusType() == Status::Pause ? downloads->Continue() : QueueArchives();
  for (Status status = Status::Downloading; status != Status::Finished; status = downloads->m_statusType()) {
    if (status == Status::Fail) co_yield realSeconds(kSecondsBeforeRetry);
    if (NeedToPauseDownloadPkg()) co_return PauseForCarrier();
    if (status == Status::Fail) {
      if (SDKSys::NetworkReachability() == Reachability::None) co_return SetState(ProcessState::DownloadFail);
      QueueArchives();
    }
    SetState(downloads->GetSizeProgress() < 1 ? ProcessState::Downloading : ProcessState::Unzipping);
    co_yield nextFrame;
    downloads->Update();
  }
  HandleDownloadSuc();
  SetState(ProcessState::Finished);
}

void SmallPkgManager::HandleDownloadSuc() {
  logSmallPkg("资源包下载并解压完成");
  // The content is in place: a description that cannot be written must not keep the player out.
  guard([this] {
    const std::lock_guard lock(m_lock);
    SaveResourceInfo();
  });
  DownloadManager::Instance()->UpdateStartSize();
  DownloadManager::Instance()->Dispose();
}

void SmallPkgManager::SaveResourceInfo() const {
  FileStore::write(m_infoPath, m_localDownloadInfo->ToJson().write(/*indent=*/4));
}

void SmallPkgManager::OnUpdateFileDownloadState(float, bool isDone, const std::string& file) {
  if (!isDone) return;
  const std::lock_guard lock(m_lock);
  for (SmallPkgInfo& archive : m_localDownloadInfo->fullPkgs) archive.isDone |= archive.file == file;
  SaveResourceInfo();
}

}  // namespace brelm
