#include "view/camera/ScreenShotForCamera.h"

#include "core/files/FilePathTool.h"
#include "core/start/GameRoot.h"
#include "engine/device/DeviceFacts.h"
#include "engine/device/FileStore.h"
#include "engine/render/Camera.h"
#include "engine/render/surfaces/RenderTexture.h"
#include "engine/scene/Clock.h"
#include "engine/scene/SceneObject.h"

namespace brelm {

namespace {

Vector2 screenSize() {
  const DeviceFacts& device = DeviceFacts::current();
  return {static_cast<float>(device.screenWidth), static_cast<float>(device.screenHeight)};
}

/// Milliseconds since 1970 by the local clock.
std::string stampedFile(const std::string& folder) {
  const int64_t stamp = Clock::unixMilliseconds() + int64_t{Clock::zoneOffset(Clock::utcTicks())} * 1000;
  return concat(folder, "/", stamp, ".png");
}

Ptr<Texture> readTarget(const Rect& part, PixelFormat format, int destX = 0, int destY = 0) {
  const auto texture = make<Texture>(static_cast<int>(part.width), static_cast<int>(part.height), format);
  texture->readTarget(part, destX, destY);
  texture->apply();
  return texture;
}

Ptr<Texture> renderOnce(Camera& camera, const Rect& part, int depthBits, PixelFormat format, int destX = 0,
                        int destY = 0) {
  struct Borrowed {
    ~Borrowed() {
      camera.target = nullptr;
      RenderTexture::setActive(nullptr);
      destroy(target);
    }
    Camera& camera;
    Ptr<RenderTexture> target;
  } borrowed{camera, make<RenderTexture>(static_cast<int>(part.width), static_cast<int>(part.height), depthBits)};
  camera.target = borrowed.target;
  camera.render();
  RenderTexture::setActive(borrowed.target);
  return readTarget(part, format, destX, destY);
}

}  // namespace

void ScreenShotForCamera::CaptureScreen(int textureWidth, int textureHeight, const std::string& path,
                                        const CaptureScreenCB& callback) {
  GameRoot::Instance()->startRoutine(CaptureScreenCoroutine(textureWidth, textureHeight, path, callback));
}

Routine ScreenShotForCamera::CaptureScreenCoroutine(int textureWidth, int textureHeight, std::string path,
                                                    CaptureScreenCB callback) {
  // Whatever the caller has hidden for the picture has gone by then.
  for (int frame = 0; frame < 3; ++frame) co_yield endOfFrame;
  Rect area({}, screenSize());
  if (textureWidth != 0 || textureHeight != 0) {
    const std::array<float, 4> edges = GetTexturePos(textureWidth, textureHeight);
    area = Rect::fromCorners({edges[0], edges[1]}, {edges[2], edges[3]});
  }
  const Ptr<Texture> texture = readTarget(area, PixelFormat::Rgb24);
  if (path.empty()) path = stampedFile(FilePathTool::CachePath() + "/ScreenShot");
  FileStore::write(path, texture->toPng());
  if (callback) callback(path, texture);
}

std::array<float, 4> ScreenShotForCamera::GetTexturePos(int textureWidth, int textureHeight) {
  const Vector2 screen = screenSize();
  const float scale = std::min(screen.x / 1280, screen.y / 720);
  const float left = (screen.x - static_cast<float>(textureWidth) * scale) / 2;
  const float bottom = (screen.y - static_cast<float>(textureHeight) * scale) / 2;
  return {left, bottom, screen.x - left, screen.y - bottom};
}

Ptr<Texture> ScreenShotForCamera::CaptureCamera(const Ptr<Camera>& camera, const Rect& rect, int destX, int destY,
                                                bool createFile, const std::string& path) {
  const Ptr<Texture> texture = renderOnce(*camera, rect, 24, PixelFormat::Argb32, destX, destY);
  if (createFile) {
    FileStore::write(path.empty() ? FileStore::folder(FileStore::Folder::Project) + "/Screenshot.png" : path,
                     texture->toPng());
  }
  return texture;
}

Ptr<Texture> ScreenShotForCamera::CaptureCamera(const Ptr<Camera>& camera, const Rect& rect) {
  const Ptr<Texture> texture = renderOnce(*camera, rect, 0, PixelFormat::Rgb24);
  FileStore::write(FileStore::folder(FileStore::Folder::Package) + "/Screenshot.png", texture->toPng());
  return texture;
}

void ScreenShotForCamera::ScreenST() { CaptureCamera(mainCamera, Rect({}, screenSize())); }

void ScreenShotForCamera::CaptureScreenByRT(const Ptr<Camera>& camera, const std::string& fileName) {
  const Rect area({}, Vector2::min(screenSize(), {1024, 720}));
  FileStore::write(fileName.empty() ? stampedFile(FilePathTool::CachePath()) : fileName,
                   renderOnce(*camera, area, 0, PixelFormat::Rgb24)->toPng());
}

}  // namespace brelm
