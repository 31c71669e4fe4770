#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

/// A picture as image files hold it: four bytes a pixel (red, green, blue, alpha), row by row from the top.
struct Image {
  int width = 0, height = 0;
  std::vector<uint8_t> pixels;
  /// Whether the file had transparency.
  bool hasAlpha = true;
};

/// PNG and JPEG files. From any thread.
class ImageFile {
 public:
  /// A file that claims to be larger throws FormatError.
  static constexpr int kLargestSide = 16384;

  static bool isPng(std::string_view file);
  static bool isJpeg(std::string_view file);
  /// Throws FormatError for damaged files and for any other kind.
  static Image read(std::string_view file);
  /// Without alpha if the image has none. Throws InvalidArgument when there are not as many pixels as the size says.
  static std::string writePng(const Image& image);
};

}  // namespace engine
