#pragma once
#include <deque>

#include "core/systems/TCoreSystem.h"
#include "engine/base/Threads.h"
#include "engine/render/surfaces/PixelFormat.h"

namespace engine {
class Texture;
}

namespace brelm {

/// Makes a compressed copy of a texture that was built while the game runs: at once, or on a thread of its own, which
/// sees nothing but bytes. The copy has the same levels, and cannot be read.
class TexCompressTool : public TCoreSystem<TexCompressTool>, public IUpdateable {
 public:
  /// The encoder writes blocks that both read.
  enum class Codec { CODEC_ETC = 0, CODEC_ETC2 = 1 };
  enum class CompressFormat {
    ETC1_RGB_NO_MIPMAPS = 0,
    ETC2PACKAGE_RGB_NO_MIPMAPS = 1,
    ETC2PACKAGE_RGBA_NO_MIPMAPS = 3,
    ETC2PACKAGE_RGBA1_NO_MIPMAPS = 4,
    ETC2PACKAGE_R_NO_MIPMAPS = 5,
    ETC2PACKAGE_RG_NO_MIPMAPS = 6,
  };
  using Callback = Delegate<void(const Ptr<Texture>& compressed)>;

  /// The callback gets the copy: inside the call, and then it is the result too, or in a later frame, in the order of
  /// the requests. A texture of another format than RGB24 or RGBA32 is logged, and nobody is called.
  Ptr<Texture> CompressTexture(const Ptr<Texture>& texture, Codec codec, CompressFormat format, bool isLinear,
                               bool async, const Callback& callback);

  static bool CheckSupport(PixelFormat format) { return format == PixelFormat::Rgb24 || format == PixelFormat::Rgba32; }
  static PixelFormat GetTextureFormat(CompressFormat format);
  /// In bytes; 0 for an unknown format.
  static int CalculateImageSize(int width, int height, CompressFormat format);
  static int CalculateImageMipMapSize(int width, int height, CompressFormat format, int levels);

  void Init() override {}
  void Update() override;
  /// Waits for the thread; who has not been called yet never will be.
  void Release() override;

 private:
  struct CompressJob;

  std::deque<Ptr<CompressJob>> compressJobs;
  /// Last, so that it ends before the jobs on which it works.
  std::unique_ptr<WorkerPool> compressThread;
};

}  // namespace brelm
