#pragma once
#include <algorithm>
#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/base/Containers.h"
#include "engine/math/Rect.h"
#include "engine/render/surfaces/PixelFormat.h"

namespace engine {

struct Image;

/// Pixels for shaders to read: one picture, the six sides of a cube (+x, -x, +y, -y, +z, -z), or a stack of pictures.
/// Rows run from the bottom upwards. Its file is a PNG or JPEG file, or a text:
///
///   image: $skin.png                  # or size: [64, 64] and color: "#FF0000"
///   format: Dxt5
///   mipmaps: true
///   wrap: Clamp                       # also filter, anisotropy, isLinear, shape, layers
class Texture : public Asset {
 public:
  enum class Shape { Flat, Cube, Array };
  enum class Filter { Point, Bilinear, Trilinear };
  enum class Wrap { Repeat, Clamp, Mirror };

  /// White until something is written. A cube has 6 layers, whatever is said. Throws InvalidArgument for a size
  /// below 1.
  explicit Texture(int width = 1, int height = 1, PixelFormat format = PixelFormat::Rgba32, bool mipmaps = false,
                   Shape shape = Shape::Flat, int layers = 1);
  /// The picture of a PNG or JPEG file. Throws FormatError when it is neither, or damaged.
  static Ptr<Texture> fromFile(std::string_view file, bool mipmaps = false);
  static Ptr<Texture> white();
  static Ptr<Texture> black();

  Filter filter = Filter::Bilinear;
  Wrap wrap = Wrap::Repeat;
  int anisotropy = 1;
  /// Whether the numbers are light as it is, not as the eye sees it.
  bool isLinear = false;

  int width() const noexcept { return width_; }
  int height() const noexcept { return height_; }
  PixelFormat format() const noexcept { return format_; }
  Shape shape() const noexcept { return shape_; }
  int layers() const noexcept { return static_cast<int>(content_.size()); }
  /// Sizes that are stored: the full one, and with mipmaps each half of it down to a single pixel.
  int levels() const noexcept { return levels_; }
  int levelWidth(int level) const { return std::max(width_ >> level, 1); }
  int levelHeight(int level) const { return std::max(height_ >> level, 1); }

  // ---- Content. Reading and writing throw InvalidOperation once the texture is no longer readable, single pixels also
  // when there are only compressed blocks; what lies outside throws IndexOutOfRange.

  Color pixel(int x, int y, int level = 0, int layer = 0) const;
  void setPixel(int x, int y, const Color& color, int level = 0, int layer = 0);
  /// Row by row from the bottom.
  std::vector<Color> pixels(int level = 0, int layer = 0) const;
  std::vector<Color> pixels(int x, int y, int width, int height, int level = 0, int layer = 0) const;
  /// As many colours as there are pixels, else InvalidArgument.
  void setPixels(std::span<const Color> colors, int level = 0, int layer = 0);
  void setPixels(int x, int y, int width, int height, std::span<const Color> colors, int level = 0, int layer = 0);
  /// Copies a part of the active render target, given in its pixels, to that place.
  void readTarget(const Rect& part, int x, int y);

  /// All levels of a layer, one after the other, as they are stored.
  std::span<const uint8_t> data(int layer = 0) const;
  /// Throws InvalidArgument when the size is not that of all levels.
  void setData(std::span<const uint8_t> bytes, int layer = 0);

  /// Ends a change: makes the smaller levels anew, and takes the content from the game for good if it isn't to be
  /// readable any more. What draws pictures can still read it.
  void apply(bool updateMipmaps = true, bool keepReadable = true);
  bool isReadable() const noexcept { return readable_; }
  /// Another number after every change of the content.
  uint32_t version() const noexcept { return version_; }

  /// Takes size and content of a PNG or JPEG file, and the format unless that is a compressed one. False, with a line
  /// in the log, when it is neither or damaged, or the texture no longer readable; nothing has changed then.
  bool loadImage(std::string_view file);
  /// The full size as a PNG file.
  std::string toPng() const;
  /// For what draws pictures: always readable, but of size 0 when there are only compressed blocks.
  Image image(int layer = 0) const;

  /// New size and format; the content is white again.
  void resize(int width, int height, PixelFormat format, bool mipmaps);
  void resize(int width, int height) { resize(width, height, format_, levels_ > 1); }
  /// Takes a compressed format in name only: the pixels stay what they are.
  void compress();

  /// Becomes one picture of all the textures, with so many pixels between them and no side above the largest. The
  /// answer is where each one lies, in texture coordinates; all are halved until they fit.
  List<Rect> pack(const List<Ptr<Texture>>& textures, int padding = 0, int largestSide = 2048);

 protected:
  void readBytes(const std::string& bytes) override;
  void readText(const TextNode& text) override;
  void onUnload() override;

  /// What pixels show before something is written.
  Color blank_ = Color::white;

 private:
  using Bytes = std::vector<uint8_t>;

  /// Where a level begins in a layer; that of `levels()` is the size of a layer.
  size_t levelStart(int level) const;
  /// The bytes of a layer, made at their first use.
  Bytes& layer(int index) const;
  /// The first byte of the rectangle, after checking everything.
  uint8_t* place(int x, int y, int width, int height, int level, int layer) const;
  void updateMipmaps(int layer);
  void take(const Image& image);
  void checkReadable() const;

  int width_, height_;
  /// How it calls itself, and how the content is really stored.
  PixelFormat format_, storage_;
  Shape shape_;
  int levels_;
  bool readable_ = true;
  uint32_t version_ = 0;
  mutable std::vector<Bytes> content_;
};

}  // namespace engine
