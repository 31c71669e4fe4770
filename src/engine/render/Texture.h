#pragma once
#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "engine/base/Containers.h"
#include "engine/math/Color.h"
#include "engine/math/Rect.h"
#include "engine/render/PixelFormat.h"

namespace engine {

/// Pixels for shaders to read: one picture, the six sides of a cube, or a stack of pictures. Rows run from the bottom
/// upwards.
class Texture : public Object {
 public:
  enum class Shape { Flat, Cube, Array };
  enum class Filter { Point, Bilinear, Trilinear };
  enum class Wrap { Repeat, Clamp, Mirror };

  /// White until something is written. `layers` is 6 for a cube. Throws InvalidArgument for a size below 1.
  Texture(int width, int height, PixelFormat format = PixelFormat::Rgba32, bool mipmaps = false,
          Shape shape = Shape::Flat, int layers = 1);
  /// The picture of a PNG or JPEG file; none when it is neither.
  static Ptr<Texture> fromImage(std::string_view file, bool mipmaps = false);
  static Ptr<Texture> white();
  static Ptr<Texture> black();

  std::string name;
  Filter filter = Filter::Bilinear;
  Wrap wrap = Wrap::Repeat;
  int anisotropy = 1;
  /// Whether the numbers are light as it is, not as the eye sees it.
  bool isLinear = false;

  int width() const noexcept { return width_; }
  int height() const noexcept { return height_; }
  PixelFormat format() const noexcept { return format_; }
  Shape shape() const noexcept { return shape_; }
  int layers() const noexcept { return layers_; }
  /// Levels of detail, the full size included.
  int levels() const noexcept { return levels_; }
  int levelWidth(int level) const { return std::max(width_ >> level, 1); }
  int levelHeight(int level) const { return std::max(height_ >> level, 1); }

  // ---- Content. Reading or writing throws InvalidOperation once the texture is no longer readable, and for single
  // pixels when the format is compressed; coordinates and indexes outside throw IndexOutOfRange.

  Color pixel(int x, int y, int level = 0, int layer = 0) const;
  void setPixel(int x, int y, const Color& color, int level = 0, int layer = 0);
  /// Row by row from the bottom.
  std::vector<Color> pixels(int level = 0, int layer = 0) const;
  std::vector<Color> pixels(int x, int y, int width, int height, int level = 0, int layer = 0) const;
  void setPixels(std::span<const Color> colors, int level = 0, int layer = 0);
  void setPixels(int x, int y, int width, int height, std::span<const Color> colors, int level = 0, int layer = 0);
  /// The colour at a place between 0 and 1, between pixels mixed.
  Color sample(float u, float v) const;

  /// All levels of a layer, one after the other, as the format stores them.
  std::span<const uint8_t> data(int layer = 0) const;
  /// Throws InvalidArgument when the size is not that of all levels.
  void setData(std::span<const uint8_t> bytes, int layer = 0);

  /// Ends a change: makes the smaller levels anew, and gives the content up for good if it is no longer to be read.
  void apply(bool updateMipmaps = true, bool keepReadable = true);
  bool isReadable() const noexcept { return readable_; }
  /// Another number after every change of the content.
  uint32_t version() const noexcept { return version_; }

  /// Replaces size, format and content by those of the image. False, and nothing happens, when it is neither PNG nor
  /// JPEG.
  bool loadImage(std::string_view file);
  /// The full size as a PNG file.
  std::string toPng() const;
  /// New size and format; the content is white again.
  void resize(int width, int height, PixelFormat format, bool mipmaps);
  void resize(int width, int height) { resize(width, height, format_, levels_ > 1); }
  /// Takes a compressed format, the better one on demand. The pixels stay as they are and readable.
  void compress(bool highQuality);

  /// Becomes one picture of all the textures, at most so large and with so many pixels between them. The answer is
  /// where each one lies, in texture coordinates; they are made smaller when they do not fit.
  List<Rect> pack(const List<Ptr<Texture>>& textures, int padding = 0, int maximumSize = 2048);

 protected:
  /// Without content, for those that the graphics processor writes.
  struct Empty {};
  Texture(Empty, int width, int height, PixelFormat format, bool mipmaps, Shape shape, int layers);

 private:
  size_t place(int x, int y, int level, int layer) const;
  void checkReadable(bool singlePixels) const;

  int width_, height_;
  PixelFormat format_;
  Shape shape_;
  int layers_, levels_;
  bool readable_ = true;
  uint32_t version_ = 0;
  /// How the content is stored: it stays uncompressed after `compress`.
  PixelFormat storage_;
  std::vector<std::vector<uint8_t>> content_;
};

}  // namespace engine
