#pragma once
#include <cstddef>
#include <string>
#include <string_view>

namespace engine {

/// Bytes made smaller and whole again, as a zlib stream or as a gzip file. From any thread.
class Compression {
 public:
  /// A few bytes can claim to be gigabytes: what would grow beyond the limit throws FormatError, as do damaged bytes
  /// and those that end too early.
  static constexpr size_t kSizeLimit = size_t{256} << 20;

  static std::string deflate(std::string_view bytes);
  static std::string inflate(std::string_view bytes, size_t limit = kSizeLimit);
  static std::string gzip(std::string_view bytes);
  static std::string gunzip(std::string_view bytes, size_t limit = kSizeLimit);
};

}  // namespace engine
