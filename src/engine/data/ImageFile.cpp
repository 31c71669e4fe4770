/*
 * Decodes PNG and JPEG files to RGBA pixels with libpng and TurboJPEG, and encodes such pixels as
 * PNG. The first bytes of a file choose the decoder. Both decoders keep one order: read the
 * header, check the sides, compare the claimed area with the length of the file, then allocate and
 * decode. A short file that claims a huge picture is thus refused before its pixels take memory.
 */
#include "engine/data/ImageFile.h"

#include <png.h>
#include <turbojpeg.h>

#include <memory>

#include "engine/base/Error.h"
#include "engine/base/Text.h"

namespace engine {
namespace {

// The parameters are 64 bits wide so that libpng's unsigned sides arrive unchanged. After this
// check, four bytes a pixel come to 2^30 at most, which still fits 32-bit arithmetic.
void checkSize(int64_t width, int64_t height) {
  if (width < 1 || height < 1 || width > ImageFile::kLargestSide || height > ImageFile::kLargestSide) {
    throw FormatError(concat("image of ", width, " x ", height, " pixels"));
  }
}

/// The library's state, with what it holds of its own.
struct PngFile : png_image {
  PngFile() : png_image{} { version = PNG_IMAGE_VERSION; }
  ~PngFile() { png_image_free(this); }
  [[noreturn]] void fail() const { throw FormatError(concat("PNG file: ", message)); }
};

// A picture of 16384 by 16384 passes the length check from 32514 bytes of file upwards, as one bit
// a pixel makes 33554432 bytes.
Image readPng(std::string_view file) {
  PngFile png;
  if (!png_image_begin_read_from_memory(&png, file.data(), file.size())) png.fail();
  checkSize(png.width, png.height);
  // A pixel takes a bit at least, and packed bytes become 1032 times as many at most.
  if (size_t{1} * png.width * png.height / 8 > file.size() * 1032)
    throw FormatError("PNG file: too short for its picture");
  // The alpha flag has to be read before the next line overwrites the format that the file came
  // with.
  Image image{static_cast<int>(png.width), static_cast<int>(png.height), {}, (png.format & PNG_FORMAT_FLAG_ALPHA) != 0};
  png.format = PNG_FORMAT_RGBA;
  image.pixels.resize(PNG_IMAGE_SIZE(png));
  if (!png_image_finish_read(&png, nullptr, image.pixels.data(), 0, nullptr)) png.fail();
  return image;
}

Image readJpeg(std::string_view file) {
  const std::unique_ptr<void, int (*)(tjhandle)> reader(tjInitDecompress(), &tjDestroy);
  if (!reader) throw std::bad_alloc();
  const auto* bytes = reinterpret_cast<const unsigned char*>(file.data());
  const auto check = [&](int result) {
    // A warning, for instance of superfluous bytes, still gives a picture.
    if (result != 0 && tjGetErrorCode(reader.get()) == TJERR_FATAL) {
      throw FormatError(concat("JPEG file: ", tjGetErrorStr2(reader.get())));
    }
  };
  int width = 0, height = 0, sampling = 0, colors = 0;
  check(tjDecompressHeader3(reader.get(), bytes, file.size(), &width, &height, &sampling, &colors));
  checkSize(width, height);
  // Even a blank block of 8 by 8 pixels takes a bit of the file.
  if (size_t{1} * width * height / 64 > file.size() * 8) throw FormatError("JPEG file: too short for its picture");
  // At 16384 by 16384 there are 4194304 blocks, so such a file got here with at least 524288
  // bytes. JPEG has no transparency, and the library fills alpha with 255.
  Image image{width, height, std::vector<uint8_t>(size_t{4} * width * height), false};
  check(tjDecompress2(reader.get(), bytes, file.size(), image.pixels.data(), width, 0, height, TJPF_RGBA, 0));
  return image;
}

}  // namespace

bool ImageFile::isPng(std::string_view file) { return file.starts_with("\x89PNG\r\n\x1a\n"); }
bool ImageFile::isJpeg(std::string_view file) { return file.starts_with("\xff\xd8\xff"); }

Image ImageFile::read(std::string_view file) {
  if (isPng(file)) return readPng(file);
  if (isJpeg(file)) return readJpeg(file);
  throw FormatError("neither a PNG nor a JPEG file");
}

std::string ImageFile::writePng(const Image& image) {
  // Sides below 1 are turned away first, since a negative one would become a huge number in the
  // unsigned product.
  if (image.width < 1 || image.height < 1 || image.pixels.size() != size_t{4} * image.width * image.height) {
    throw InvalidArgument(
        concat("image of ", image.width, " x ", image.height, " with ", int64_t(image.pixels.size()), " bytes"));
  }
  PngFile png;
  png.width = static_cast<png_uint_32>(image.width);
  png.height = static_cast<png_uint_32>(image.height);
  png.format = image.hasAlpha ? PNG_FORMAT_RGBA : PNG_FORMAT_RGB;

  std::vector<uint8_t> opaque;
  if (!image.hasAlpha) {
    for (size_t i = 0; i < image.pixels.size(); ++i) {
      // Drops bytes 3, 7, 11 and so on, the alpha: two pixels of 8 bytes become 6, as
      // PNG_FORMAT_RGB expects.
      if (i % 4 != 3) opaque.push_back(image.pixels[i]);
    }
  }
  const auto& pixels = image.hasAlpha ? image.pixels : opaque;
  // The macro gives an upper bound, so one write is enough; the call puts the real length into
  // size.
  png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(png);
  std::string file(size, '\0');
  if (!png_image_write_to_memory(&png, file.data(), &size, 0, pixels.data(), 0, nullptr)) png.fail();
  file.resize(size);
  return file;
}

}  // namespace engine
