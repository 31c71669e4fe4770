/// Videos that are fetched on demand, files, digests and pictures from the web.
#include "core/files/FilePathTool.h"
#include "core/logging/FileLog.h"
#include "core/tools/BrelmTools/Format.h"
#include "engine/device/FileStore.h"
#include "engine/physics/BoxCollider.h"
#include "engine/render/surfaces/Texture.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/widgets/UiTexture.h"
#include "lua/calls/BridgeCalls.h"
#include "lua/interface/Families.h"
#include "net/WWWRequest.h"
#include "resources/ResourcePathConst.h"
#include "resources/loaders/TextureLoaderManager.h"
#include "view/video/MediaExpandTools.h"
#include "view/video/MediaPlayerMgrBase.h"

namespace brelm {

namespace {

void CreateDownLoadTask(const std::string& filename) {
  MediaExpandTools::AddDownLoadTask(MediaExpandTools::AssemblyQualityPath(filename));
}

// Unlike the others it takes the name of the file, with its quality.
void StopDownLoadTask(const std::string& filename) { MediaExpandTools::ChangeLoadTask(filename, false); }

void CheckAndCreateDir(const std::string& path) {
  const size_t slash = path.rfind('/');
  if (slash == std::string::npos) throw InvalidArgument(concat("\"", path, "\" names no folder"));
  FileStore::makeFolder(path.substr(0, slash + 1));
}

void StartWWWTexture(const std::string& url, const Ptr<Object>& cb, ValueCollection* header, const MaybeText& data) {
  const auto headers = Convert<WWWRequest::Headers>::from(toValue(header));
  WWWRequest::StartWWWTexture(url, CSCallLua::CsCallLuaBridgeWWWTexture(cb), header ? &headers : nullptr, data);
}

void LoadTexture(const std::string& path, const Ptr<Transform>& trans) {
  const Ptr<UiTexture> widget = trans && !path.empty() ? trans->object()->component<UiTexture>() : nullptr;
  if (!widget) return;
  if (const Ptr<Texture> picture = TextureLoaderManager::Instance()->LoadTexture(ResourcePathConst::GetBgImgPath(path)))
    widget->setMainTexture(picture);
}

}  // namespace

void registerWrapMedia(WrapBuilder& wrapSys) {
  using Videos = MediaExpandTools;
  wrapSys.function("FileIsExist", &Videos::VideoDownState)
      .function("FileIsExistFromCache", &Videos::GettVideoDownStateFromCache)
      .function("FileIsStreamingExist", &Videos::FileIsStreamingExist)
      .function("CreateDownLoadTask", &CreateDownLoadTask)
      .function("StopDownLoadTask", &StopDownLoadTask)
      .function("StartDownLoadTask", &Videos::StartDownLoad)
      .function("StopAllDownLoadTask", &Videos::StopAllLoadTask)
      .function("GetDownFileProgress", &Videos::GetTaskProgress)
      .function("GetVideoAllTaskProgress", &Videos::GetTaskAllProgress)
      .function("VideoDeleteFile", &Videos::VideoDeleteFile)
      .function("GetSystemRemainingMemory", &Videos::GetSystemRemainingMemory)
      .function("GetNetWorkStateIsWIFI", &Videos::GetNetWorkState)
      .function("InitMoviePlay", &MediaPlayerMgrBase::InitMoviePlay);

  wrapSys.function("CheckAndCreateDir", &CheckAndCreateDir)
      .function("GetMd5", &FilePathTool::GetMD5)
      .function("BrelmTools_UrlEncode_New", &BrelmTools::UrlEncode_New, false)
      .function("StartWWWTexture", &StartWWWTexture, nullptr, nullptr)
      .function("LoadTexture", &LoadTexture)
      .function("LogToFile", +[](const std::string& log) { FileLog::Push(log); });
}

}  // namespace brelm
