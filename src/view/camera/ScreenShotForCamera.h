#pragma once
#include <array>

#include "Ground.h"
#include "engine/math/Rect.h"
#include "engine/scene/Component.h"
#include "engine/scene/Routine.h"

namespace engine {
class Texture;
}  // namespace engine

namespace brelm {

using CaptureScreenCB = Delegate<void(const std::string& path, const Ptr<Texture>& texture)>;

/// Pictures of the screen or of one camera, as textures and PNG files. A file that is there is replaced; one that
/// cannot be written throws IoError.
class ScreenShotForCamera : public Component {
 public:
  /// Three frames from now: the middle of the screen, so large in a layout of 1280 by 720, or all of it for 0 by 0.
  /// Without a path the file goes into the cache's folder "ScreenShot", named by the time.
  static void CaptureScreen(int textureWidth, int textureHeight, const std::string& path,
                            const CaptureScreenCB& callback);
  static Routine CaptureScreenCoroutine(int textureWidth, int textureHeight, std::string path,
                                        CaptureScreenCB callback);
  /// That middle in pixels: left, bottom, right, top.
  static std::array<float, 4> GetTexturePos(int textureWidth, int textureHeight);

  /// With transparency. Without a path the file is "Screenshot.png" in the project's folder.
  static Ptr<Texture> CaptureCamera(const Ptr<Camera>& camera, const Rect& rect, int destX, int destY, bool createFile,
                                    const std::string& path);
  /// Into "Screenshot.png" of the package.
  Ptr<Texture> CaptureCamera(const Ptr<Camera>& camera, const Rect& rect);
  /// The same with the main camera's whole picture.
  void ScreenST();
  /// No larger than 1024 by 720. Without a name the file goes into the cache, named by the time.
  static void CaptureScreenByRT(const Ptr<Camera>& camera, const std::string& fileName);

  Ptr<Camera> mainCamera, uiCamera;
};

}  // namespace brelm
