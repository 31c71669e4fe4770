#pragma once
#include <iosfwd>
#include <optional>
#include <string>
#include <string_view>

#include "Ground.h"

namespace brelm {

/// The form in which the game keeps its data files: the length of the plain bytes (u32, big-endian), then AES-128 in
/// chained blocks, filled up with zeros. Scripts and JSON files are packed with gzip before that.
///
/// Key and start vector are one setting of the package, 32 hexadecimal digits in its file "DATA_KEY".
class GlobalCrypto {
 public:
  /// Reads the key; comes before any other call here. Without a good key it logs an error, and data files stay closed.
  static void InitCry();
  /// The same with a key from elsewhere, for tools that write packages. Throws FormatError for a bad one.
  static void InitCry(std::string_view hexKey);

  // From any thread, once there is a key.
  static std::string Encrypte(std::string_view plain);
  /// Exactly the plain bytes. Damaged data throw FormatError.
  static std::string Decrypte(std::string_view enciphered);
  static std::string Compress(std::string_view bytes);
  static std::string Decompress(std::string_view gzipped);

  /// A stream of two lengths (whole and packed, u32, big-endian) and an enciphered zlib stream. None without a stream;
  /// data that are not what their lengths say throw FormatError.
  static std::optional<std::string> LoadDLL(std::istream* stream);
};

}  // namespace brelm
