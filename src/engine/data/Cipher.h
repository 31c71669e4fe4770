#pragma once
#include <cstddef>
#include <string>
#include <string_view>

namespace engine {

/// Ciphers, digests and the byte codes around them. Bytes are strings, as everywhere in the house. From any thread.
class Cipher {
 public:
  /// Aes takes a key of 16, 24 or 32 bytes and works in blocks of 16; Des a key of 8 and blocks of 8.
  enum class Algorithm { Aes, Des };

  /// Chained blocks (CBC). The last block is filled up with zero bytes; a text of whole blocks gets none added, so
  /// whoever needs the exact length back keeps it beside the cipher text.
  /// A key or start vector of the wrong length throws InvalidArgument.
  static std::string encrypt(Algorithm algorithm, std::string_view plain, std::string_view key, std::string_view start);
  /// All blocks as they were, filling included. Anything but whole blocks throws FormatError.
  static std::string decrypt(Algorithm algorithm, std::string_view bytes, std::string_view key, std::string_view start);

  /// Digests as raw bytes; `hex` makes them readable.
  static std::string md5(std::string_view bytes);
  static std::string sha256(std::string_view bytes);
  static std::string hmacSha256(std::string_view key, std::string_view bytes);
  /// The digest of a file too large to hold. Throws IoError when it cannot be read.
  static std::string md5OfFile(const std::string& path);

  /// Tells whether the holder of the key signed exactly these bytes. Keys or signatures of a wrong length never match.
  static bool ed25519Verify(std::string_view publicKey, std::string_view bytes, std::string_view signature);

  /// Bytes that nobody can guess.
  static std::string randomBytes(size_t count);

  /// Two lower-case digits for each byte.
  static std::string hex(std::string_view bytes);
  /// Digits of either case; a last odd one makes a byte of its own. Anything else throws FormatError.
  static std::string fromHex(std::string_view digits);
  /// The standard alphabet with padding.
  static std::string base64(std::string_view bytes);
  /// Throws FormatError for anything but base 64.
  static std::string fromBase64(std::string_view text);
};

}  // namespace engine
