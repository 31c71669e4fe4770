#pragma once
#include "core/files/GlobalCrypto.h"
#include "engine/data/Cipher.h"

namespace brelm::CompressTools {

/// Packed bytes, and packed text that travels as Base64.
struct ZipHelper {
  static std::string Compress(std::string_view bytes) { return GlobalCrypto::Compress(bytes); }
  static std::string Decompress(std::string_view gzipped) { return GlobalCrypto::Decompress(gzipped); }
  /// The empty text stays empty, both ways. What is no Base64 of packed text throws FormatError.
  static std::string GZipCompressString(std::string_view text) {
    return text.empty() ? "" : Cipher::base64(Compress(text));
  }
  static std::string GZipDecompressString(std::string_view text) {
    return text.empty() ? "" : Decompress(Cipher::fromBase64(text));
  }
};

}  // namespace brelm::CompressTools
