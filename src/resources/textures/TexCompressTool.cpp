#include "resources/textures/TexCompressTool.h"

#include <atomic>

#include "engine/base/TypeRegistry.h"
#include "engine/render/surfaces/Texture.h"
#include "resources/textures/EtcPack.h"

namespace brelm {
namespace {

struct EtcFormat {
  TexCompressTool::CompressFormat format;
  PixelFormat result;
  std::array<EtcPack::Plane, 2> planes;
  int planeCount = 1;
};

constexpr EtcFormat kEtcFormats[] = {
    {TexCompressTool::CompressFormat::ETC1_RGB_NO_MIPMAPS, PixelFormat::Etc1Rgb, {EtcPack::Plane::Color}},
    {TexCompressTool::CompressFormat::ETC2PACKAGE_RGB_NO_MIPMAPS, PixelFormat::Etc2Rgb, {EtcPack::Plane::Color}},
    {TexCompressTool::CompressFormat::ETC2PACKAGE_RGBA_NO_MIPMAPS,
     PixelFormat::Etc2Rgba8,
     {EtcPack::Plane::Alpha, EtcPack::Plane::Color},
     2},
    {TexCompressTool::CompressFormat::ETC2PACKAGE_RGBA1_NO_MIPMAPS,
     PixelFormat::Etc2Rgba1,
     {EtcPack::Plane::ColorWithHoles}},
    {TexCompressTool::CompressFormat::ETC2PACKAGE_R_NO_MIPMAPS, PixelFormat::EacR, {EtcPack::Plane::Red}},
    {TexCompressTool::CompressFormat::ETC2PACKAGE_RG_NO_MIPMAPS,
     PixelFormat::EacRg,
     {EtcPack::Plane::Red, EtcPack::Plane::Green},
     2},
};

/// The last for an unknown one.
const EtcFormat& etcFormatOf(TexCompressTool::CompressFormat format) {
  return *std::ranges::find(std::begin(kEtcFormats), std::end(kEtcFormats) - 1, format, &EtcFormat::format);
}

std::string nameOfFormat(PixelFormat format) {
  if (const TypeInfo* formats = TypeRegistry::find<PixelFormat>()) {
    for (const auto& [name, value] : formats->constants()) {
      if (value == Value(format)) return name;
    }
  }
  return concat(format);
}

}  // namespace

struct TexCompressTool::CompressJob : Object {
  /// One level, with four bytes a pixel.
  struct Image {
    int width, height;
    std::vector<uint8_t> imageData;
  };

  CompressJob(const Texture& source, CompressFormat format, bool isLinear, Callback callback)
      : format(etcFormatOf(format)), isLinear(isLinear), callback(std::move(callback)) {
    for (int level = 0; level < source.levels(); ++level) {
      Image& image = mipImages.emplace_back(Image{source.levelWidth(level), source.levelHeight(level)});
      for (const Color& color : source.pixels(level))
        std::ranges::copy(color.bytes(), std::back_inserter(image.imageData));
    }
    output.reserve(
        static_cast<size_t>(CalculateImageMipMapSize(source.width(), source.height(), format, source.levels())));
  }

  void DoCompress() {
    const std::span planes(format.planes.data(), static_cast<size_t>(format.planeCount));
    for (const Image& image : mipImages)
      EtcPack::compressImageData(image.imageData, image.width, image.height, planes, output);
    compressCompleted = true;
  }

  Ptr<Texture> GenerateCompressedTexture() const {
    const auto texture = make<Texture>(mipImages[0].width, mipImages[0].height, format.result, mipImages.size() > 1);
    texture->isLinear = isLinear;
    texture->setData(output);
    texture->apply(false, false);
    if (callback) callback(texture);
    return texture;
  }

  const EtcFormat& format;
  const bool isLinear;
  const Callback callback;
  std::vector<Image> mipImages;
  std::vector<uint8_t> output;
  std::atomic<bool> compressCompleted{false};
};

PixelFormat TexCompressTool::GetTextureFormat(CompressFormat format) { return etcFormatOf(format).result; }

int TexCompressTool::CalculateImageSize(int width, int height, CompressFormat format) {
  const EtcFormat& known = etcFormatOf(format);
  const int bitsPerPixel = known.format == format ? 4 * known.planeCount : 0;
  return (std::max(width, 4) * std::max(height, 4) * bitsPerPixel + 7) / 8;
}

int TexCompressTool::CalculateImageMipMapSize(int width, int height, CompressFormat format, int levels) {
  int size = 0;
  for (int level = 0; level < levels && width != 0 && height != 0; ++level)
    size += CalculateImageSize(width >> level, height >> level, format);
  return size;
}

Ptr<Texture> TexCompressTool::CompressTexture(const Ptr<Texture>& texture, Codec, CompressFormat format, bool isLinear,
                                              bool async, const Callback& callback) {
  if (!CheckSupport(texture->format())) {
    Log::error("TexCompressTool: Unsupported Texture Format: " + nameOfFormat(texture->format()));
    return nullptr;
  }
  const auto job = make<CompressJob>(*texture, format, isLinear, callback);
  if (!async) {
    job->DoCompress();
    return job->GenerateCompressedTexture();
  }
  if (!compressThread) compressThread = std::make_unique<WorkerPool>(1, INT32_MAX);
  compressJobs.push_back(job);
  compressThread->run([held = job.raw()] { held->DoCompress(); });
  return nullptr;
}

void TexCompressTool::Update() {
  while (!compressJobs.empty() && compressJobs.front()->compressCompleted) {
    const Ptr<CompressJob> job = std::move(compressJobs.front());
    compressJobs.pop_front();
    guard([&] { job->GenerateCompressedTexture(); });
  }
}

void TexCompressTool::Release() {
  compressThread = nullptr;
  compressJobs.clear();
}

}  // namespace brelm
