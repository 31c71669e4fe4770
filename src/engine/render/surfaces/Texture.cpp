/*
 * Holds the pixels of a texture in main memory, one byte array per layer with its levels one after
 * another, the largest first and rows from the bottom up. An array stays empty until layer() needs
 * it and fills it with blank_. Pixel access runs through place(), which checks range and
 * readability, and a codec for storage_. That is the layout really held, while format_ is the one
 * named; they differ after compress(). Changes of content raise version_.
 */
#include "engine/render/surfaces/Texture.h"

#include <bit>
#include <cstring>

#include "engine/assets/AssetText.h"
#include "engine/base/Log.h"
#include "engine/base/ProcessState.h"
#include "engine/base/Text.h"
#include "engine/data/ImageFile.h"
#include "engine/render/Graphics.h"

namespace engine {
namespace {

int levelCount(int width, int height, bool mipmaps) {
  // The longer side decides: 256 x 64 gives 9 levels, 5 x 3 gives 3.
  return mipmaps ? std::bit_width(static_cast<unsigned>(std::max(width, height))) : 1;
}

void checkSize(int width, int height) {
  if (width < 1 || height < 1) throw InvalidArgument(concat("texture of ", width, " x ", height, " pixels"));
}

void checkCount(size_t found, size_t wanted, const char* what) {
  if (found != wanted)
    throw InvalidArgument(concat("texture needs ", int64_t(wanted), " ", what, ", found ", int64_t(found)));
}

struct PlainTextures {
  // White is not painted, it relies on the fill colour of a new texture. Black needs exactly 16
  // colours for its 4 x 4 pixels, or setPixels throws.
  Ptr<Texture> white = make<Texture>(4, 4), black = make<Texture>(4, 4);
  PlainTextures() { black->setPixels(std::vector<Color>(16, Color::black)); }
};

/// Every second pixel of the mean of its neighbours.
std::vector<Color> halved(const std::vector<Color>& pixels, int width, int height) {
  const int newWidth = std::max(width / 2, 1), newHeight = std::max(height / 2, 1);
  std::vector<Color> result;
  for (int y = 0; y < newHeight; ++y) {
    // The second row and column are clamped for sides of one pixel, which then count twice. With
    // an odd side the last one is left out: a width of 5 gives 2, from columns 0 to 3.
    const size_t low = size_t(width) * y * 2, high = size_t(width) * std::min(y * 2 + 1, height - 1);
    for (int x = 0; x < newWidth; ++x) {
      const int left = x * 2, right = std::min(left + 1, width - 1);
      result.push_back((pixels[low + left] + pixels[low + right] + pixels[high + left] + pixels[high + right]) * 0.25f);
    }
  }
  return result;
}

}  // namespace

// A cube has six layers whatever number is passed; other shapes have at least one.
Texture::Texture(int width, int height, PixelFormat format, bool mipmaps, Shape shape, int layers)
    : width_(width),
      height_(height),
      format_(format),
      storage_(format),
      shape_(shape),
      levels_(levelCount(width, height, mipmaps)),
      content_(shape == Shape::Cube ? 6 : std::max(layers, 1)) {
  checkSize(width, height);
}

Ptr<Texture> Texture::fromFile(std::string_view file, bool mipmaps) {
  const Image image = ImageFile::read(file);
  const auto texture =
      make<Texture>(image.width, image.height, image.hasAlpha ? PixelFormat::Rgba32 : PixelFormat::Rgb24, mipmaps);
  texture->take(image);
  return texture;
}
Ptr<Texture> Texture::white() { return processState<PlainTextures>().white; }
Ptr<Texture> Texture::black() { return processState<PlainTextures>().black; }

// ---- Where things lie

size_t Texture::levelStart(int level) const {
  // With the level count as argument this is the size of a whole layer. For 4 x 4 in Rgba32 with
  // mipmaps, the levels start at 0, 64 and 80, and the layer takes 84 bytes.
  size_t start = 0;
  for (int i = 0; i < level; ++i) start += pictureSize(storage_, levelWidth(i), levelHeight(i));
  return start;
}

Texture::Bytes& Texture::layer(int index) const {
  if (index < 0 || index >= layers()) throwIndexOutOfRange(index, content_.size());
  Bytes& bytes = content_[index];
  // Empty means untouched, which is why resize and onUnload only have to empty the arrays.
  if (!bytes.empty()) return bytes;
  bytes.resize(levelStart(levels_));
  // Blocks cannot be written pixel by pixel, so these bytes stay zero.
  if (isCompressed(storage_)) return bytes;
  const PixelCodec& codec = pixelCodec(storage_);
  codec.write(bytes.data(), blank_);
  // The colour is encoded once and then copied, over all levels.
  for (size_t at = codec.size; at < bytes.size(); at += codec.size) std::memcpy(&bytes[at], bytes.data(), codec.size);
  return bytes;
}

void Texture::checkReadable() const {
  if (!readable_) throw InvalidOperation(concat("texture ", name(), " is no longer readable"));
}

// Checks the whole rectangle, so callers may walk it without further tests, and gives the address
// of its lower left pixel. The address holds until the layer's array is emptied or resized.
uint8_t* Texture::place(int x, int y, int width, int height, int level, int layerIndex) const {
  checkReadable();
  if (level < 0 || level >= levels_) throwIndexOutOfRange(level, levels_);
  if (x < 0 || width < 0 || x + width > levelWidth(level)) throwIndexOutOfRange(x, levelWidth(level));
  if (y < 0 || height < 0 || y + height > levelHeight(level)) throwIndexOutOfRange(y, levelHeight(level));
  const size_t pixel = size_t(y) * levelWidth(level) + x;
  return layer(layerIndex).data() + levelStart(level) + pixel * pixelCodec(storage_).size;
}

// ---- Pixels

Color Texture::pixel(int x, int y, int level, int layer) const {
  return pixelCodec(storage_).read(place(x, y, 1, 1, level, layer));
}

void Texture::setPixel(int x, int y, const Color& color, int level, int layer) {
  pixelCodec(storage_).write(place(x, y, 1, 1, level, layer), color);
  ++version_;
}

std::vector<Color> Texture::pixels(int level, int layer) const {
  return pixels(0, 0, levelWidth(level), levelHeight(level), level, layer);
}

std::vector<Color> Texture::pixels(int x, int y, int width, int height, int level, int layer) const {
  const PixelCodec& codec = pixelCodec(storage_);
  const uint8_t* row = place(x, y, width, height, level, layer);
  std::vector<Color> colors;
  colors.reserve(size_t(width) * height);
  // The step is a full row of the level, not of the rectangle: in a level 8 pixels wide with 4
  // bytes each, it is 32 bytes even for a part 2 wide.
  for (int i = 0; i < height; ++i, row += size_t(codec.size) * levelWidth(level)) {
    for (int j = 0; j < width; ++j) colors.push_back(codec.read(row + size_t(codec.size) * j));
  }
  return colors;
}

void Texture::setPixels(std::span<const Color> colors, int level, int layer) {
  setPixels(0, 0, levelWidth(level), levelHeight(level), colors, level, layer);
}

void Texture::setPixels(int x, int y, int width, int height, std::span<const Color> colors, int level, int layer) {
  const PixelCodec& codec = pixelCodec(storage_);
  uint8_t* row = place(x, y, width, height, level, layer);
  // Comes before the first write, so a wrong count leaves no half-painted rectangle.
  checkCount(colors.size(), size_t(width) * height, "colours");
  const Color* next = colors.data();
  for (int i = 0; i < height; ++i, row += size_t(codec.size) * levelWidth(level)) {
    for (int j = 0; j < width; ++j) codec.write(row + size_t(codec.size) * j, *next++);
  }
  ++version_;
}

void Texture::readTarget(const Rect& part, int x, int y) {
  const Ptr<Texture> content = Graphics::targetContent();
  const int left = truncateTo<int>(part.x), bottom = truncateTo<int>(part.y);
  const int width = truncateTo<int>(part.width), height = truncateTo<int>(part.height);
  // The colours are copied out before anything is written, so the target may be this texture
  // itself. Fractions of the rectangle were cut off above.
  setPixels(x, y, width, height, content->pixels(left, bottom, width, height));
}

std::span<const uint8_t> Texture::data(int index) const {
  checkReadable();
  // The bytes are laid out as storage_ says, which after compress() is still plain pixels. An
  // untouched layer is filled first.
  return layer(index);
}

void Texture::setData(std::span<const uint8_t> bytes, int index) {
  checkReadable();
  // Given bytes are in the named format, and levelStart below measures by storage_, so the switch
  // has to come first.
  storage_ = format_;
  checkCount(bytes.size(), levelStart(levels_), "bytes");
  layer(index).assign(bytes.begin(), bytes.end());
  ++version_;
}

// ---- Smaller levels

void Texture::updateMipmaps(int index) {
  std::vector<Color> colors = pixels(0, index);
  for (int level = 1; level < levels_; ++level) {
    // Each level is made from the one before, so the sizes passed are those of the previous level.
    colors = halved(colors, levelWidth(level - 1), levelHeight(level - 1));
    setPixels(colors, level, index);
  }
}

void Texture::apply(bool mipmaps, bool keepReadable) {
  checkReadable();
  for (int i = 0; mipmaps && levels_ > 1 && !isCompressed(storage_) && i < layers(); ++i) {
    // An untouched layer would be filled with one colour on all levels, so there is nothing to
    // compute.
    if (!content_[i].empty()) updateMipmaps(i);
  }
  // Set only after the levels are made, since reading and writing pixels demands a readable
  // texture. Once it is false, another apply throws.
  readable_ = keepReadable;
  ++version_;
}

// ---- Image files

void Texture::take(const Image& image) {
  checkReadable();
  const PixelFormat natural = image.hasAlpha ? PixelFormat::Rgba32 : PixelFormat::Rgb24;
  // Saved before resize overwrites format_, and put back after it: a texture named Dxt5 keeps that
  // name while its pixels are stored plain.
  const PixelFormat named = isCompressed(format_) ? format_ : natural;
  resize(image.width, image.height, natural, levels_ > 1);
  format_ = named;
  const int size = pixelCodec(storage_).size;
  uint8_t* to = layer(0).data();
  // Images begin with the top row, textures with the bottom one: of three rows, image row 2
  // becomes texture row 0.
  for (int y = image.height; y-- > 0;) {
    const uint8_t* from = &image.pixels[size_t{4} * image.width * y];
    // The source has four bytes for each pixel. With Rgb24 only three are copied and the alpha is
    // skipped.
    for (int x = 0; x < image.width; ++x, to += size, from += 4) std::memcpy(to, from, size);
  }
  apply();
}

bool Texture::loadImage(std::string_view file) {
  return guard([&] { take(ImageFile::read(file)); }, this);
}

std::string Texture::toPng() const {
  checkReadable();
  // Called only so that block formats fail here; image() would hand back an empty picture for
  // them.
  pixelCodec(storage_);
  Image whole = image();
  whole.hasAlpha = format_ != PixelFormat::Rgb24;
  return ImageFile::writePng(whole);
}

Image Texture::image(int index) const {
  // Unlike pixels(), this gives an empty image for blocks and does not ask whether the texture is
  // readable.
  if (isCompressed(storage_)) return {};
  const PixelCodec& codec = pixelCodec(storage_);
  Image image{width_, height_, {}};
  image.pixels.reserve(size_t{4} * width_ * height_);
  const Bytes& bytes = layer(index);
  for (int y = height_; y-- > 0;) {
    for (int x = 0; x < width_; ++x) {
      const auto channels = codec.read(&bytes[(size_t(width_) * y + x) * codec.size]).bytes();
      image.pixels.insert(image.pixels.end(), channels.begin(), channels.end());
    }
  }
  return image;
}

void Texture::readBytes(const std::string& bytes) {
  // The content decides, not a file name; what is neither PNG nor JPEG goes to the base class.
  if (ImageFile::isPng(bytes) || ImageFile::isJpeg(bytes)) return take(ImageFile::read(bytes));
  Asset::readBytes(bytes);
}

void Texture::readText(const TextNode& text) {
  const Vector2 size = text.get("size", Vector2(4, 4));
  shape_ = text.get("shape", Shape::Flat);
  constexpr int kMostLayers = 2048;
  const int layers = shape_ == Shape::Cube ? 6 : std::max(text.get("layers", 1), 1);
  if (layers > kMostLayers) text.fail(concat("a texture has at most ", kMostLayers, " layers"));
  // Layers and fill colour are set before resize, which empties the arrays, so each layer is
  // filled anew with the right colour and size when first used.
  content_.resize(layers);
  blank_ = text.get("color", Color::white);
  resize(truncateTo<int>(size.x), truncateTo<int>(size.y), text.get("format", PixelFormat::Rgba32),
         text.get("mipmaps", false));
  if (const TextNode* image = text.find("image")) {
    // Comes after resize, so the size of the image wins over the one in the text. Only layer 0
    // receives it.
    if (const auto other = AssetText::asset<Texture>(*image)) take(other->image());
  }
  AssetText::fill(*this, text, {"size", "shape", "layers", "color", "format", "mipmaps", "image"});
}

void Texture::onUnload() {
  // Swapping with an empty array frees the memory, which clear() would keep as capacity.
  for (Bytes& bytes : content_) Bytes().swap(bytes);
}

// ---- Other sizes and formats

void Texture::resize(int width, int height, PixelFormat format, bool mipmaps) {
  // Checked before any member changes, so a bad size leaves the texture as it was.
  checkSize(width, height);
  width_ = width;
  height_ = height;
  format_ = storage_ = format;
  levels_ = levelCount(width, height, mipmaps);
  for (Bytes& bytes : content_) bytes.clear();
  ++version_;
}

void Texture::compress() {
  // Only the name changes; storage_ keeps the plain layout, so pixels can still be read and
  // written.
  if (!isCompressed(format_)) format_ = format_ == PixelFormat::Rgb24 ? PixelFormat::Dxt1 : PixelFormat::Dxt5;
}

// Lays all textures into this one and returns their places as fractions of its sides, in the order
// given. The sheet grows from 1 x 1 up to the largest side; if that is too small, all pieces are
// halved until they fit.
List<Rect> Texture::pack(const List<Ptr<Texture>>& textures, int padding, int largestSide) {
  struct Piece {
    int index, width, height;
    std::vector<Color> colors;
    int x = 0, y = 0;
  };
  std::vector<Piece> pieces;
  for (const Ptr<Texture>& texture : textures) {
    // The pixels are copied before this texture is resized, so it may be among the sources.
    pieces.push_back({static_cast<int>(pieces.size()), texture->width(), texture->height(), texture->pixels()});
  }
  // With the high ones first, the first piece of a row sets its height. Stable, so pieces of equal
  // height keep their order.
  stableSort(pieces.begin(), pieces.end(), [](const Piece& a, const Piece& b) { return a.height > b.height; });

  // Rows of pieces, the high ones first.
  const auto arrange = [&](int width, int height) {
    int x = 0, y = 0, row = 0;
    for (Piece& piece : pieces) {
      if (x + piece.width > width) {
        x = 0;
        y += row + padding;
        row = 0;
      }
      // Asked again after the line break, for a piece wider than the whole sheet. Two 4 x 4 pieces
      // with padding 1 fail at 8 x 8: the second would begin at 5 and end at 9, in either
      // direction.
      if (x + piece.width > width || y + piece.height > height) return false;
      piece.x = x;
      piece.y = y;
      x += piece.width + padding;
      row = std::max(row, piece.height);
    }
    return true;
  };
  int width = 1, height = 1;
  while (!arrange(width, height)) {
    // The shorter side doubles, the width first when equal, so the sides stay powers of two. Those
    // two pieces pass 8 x 4 and 8 x 8 and fit at 16 x 8.
    if (width * 2 <= largestSide || height * 2 <= largestSide) {
      (width <= height && width * 2 <= largestSide ? width : height) *= 2;
      continue;
    }
    // Pieces of one pixel cannot shrink, so without this the loop would never end.
    if (std::all_of(pieces.begin(), pieces.end(), [](const Piece& one) { return one.width * one.height == 1; })) {
      throw InvalidArgument(concat(textures.count(), " textures do not fit into one of ", largestSide));
    }
    // Halving keeps the order of heights, so no new sort is needed. The colours come first, as
    // halved needs the old size.
    for (Piece& piece : pieces) {
      piece.colors = halved(piece.colors, piece.width, piece.height);
      piece.width = std::max(piece.width / 2, 1);
      piece.height = std::max(piece.height / 2, 1);
    }
  }

  resize(width, height, PixelFormat::Rgba32, levels_ > 1);
  // Gaps and padding get the default colour instead of blank_.
  setPixels(std::vector<Color>(size_t(width) * height));
  List<Rect> places(textures.size());
  for (const Piece& piece : pieces) {
    setPixels(piece.x, piece.y, piece.width, piece.height, piece.colors);
    const auto w = static_cast<float>(width), h = static_cast<float>(height);
    // The second piece, at x = 5 on 16 x 8, gives x 0.3125, y 0, width 0.25 and height 0.5. The
    // index undoes the sorting.
    places[piece.index] = Rect(piece.x / w, piece.y / h, piece.width / w, piece.height / h);
  }
  apply();
  return places;
}

}  // namespace engine
