/*
 * Replays the log of the last frame with a studio shared by the process, and hands the result out
 * as an image, a PNG file or a texture for the game. The log must keep poses before that frame is
 * drawn, which prepare sees to.
 */
#include "engine/picture/FramePicture.h"

#include "engine/base/ProcessState.h"
#include "engine/device/FileStore.h"
#include "engine/picture/FrameReplay.h"
#include "engine/render/DrawLog.h"
#include "engine/render/Graphics.h"
#include "engine/render/surfaces/RenderTexture.h"

namespace engine {

void FramePicture::prepare() {
  DrawLog::setKeepsPoses(true);
  Graphics::setPictureSource([](const Ptr<RenderTexture>& target) {
    auto& studio = processState<Studio>();
    const Image& image = FrameReplay(studio, target.raw()).image(target.raw());
    studio.queue.finish();
    const auto content = make<Texture>(image.width, image.height);
    content->loadImage(ImageFile::writePng(image));
    return content;
  });
}

Image FramePicture::take(const Extras& extras) {
  auto& studio = processState<Studio>();
  FrameReplay replay(studio);
  if (extras.colliders) replay.addColliders();
  if (extras.names) replay.addNames();
  // Extras are queued before this, and the image is copied after it, when the painting is done.
  studio.queue.finish();
  Image image = replay.image(nullptr);
  // The flag is changed on the copy, so the studio's own canvas keeps its setting.
  image.hasAlpha = false;
  return image;
}

Image FramePicture::take() { return take({}); }

void FramePicture::save(const std::string& file, const Extras& extras) {
  FileStore::write(file, ImageFile::writePng(take(extras)));
}

}  // namespace engine
