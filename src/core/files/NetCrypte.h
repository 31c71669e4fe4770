#pragma once
#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "Ground.h"

namespace brelm {

/// Payloads as they travel to the game server and back, and the block cipher behind the game's data files.
///
/// A TCP frame is its total length (u32), the CRC-32C of the payload and the payload; a UDP datagram the same with
/// 16-bit length and checksum. All integers are little-endian. Checksum and payload are masked with a byte that
/// follows from the total length. The framing functions may be called from any thread.
class NetCrypte {
 public:
  enum class Result { Complete, Incomplete, Corrupt };

  /// A request payload (command, sequence number, bytes) in its TCP frame.
  static std::string Encrypte_CRC32(std::string_view bytes, int32_t nCMD, uint16_t nSeq);
  /// A ready payload in its TCP frame.
  static std::string EncryptCRC32Data(std::string_view data);
  /// Looks for a whole frame at the beginning of what has been received. `capacity` is the most that the receiver can
  /// hold: a frame that claims to be larger is corrupt. The caller drops the frame's 8 + payload bytes itself.
  static Result Decrypte_CRC32(std::string_view received, size_t capacity, std::string& payload);

  /// The content of a whole frame with a 16-bit length and the CRC-32C; none when the checksum does not match.
  static std::optional<std::string> Decrypte_CRC32(std::string_view frame);

  /// None when the datagram would be too long to be sent.
  static std::optional<std::string> EncryptCRC16(std::string_view data);
  /// None for anything but a whole datagram; bytes behind it are ignored.
  static std::optional<std::string> DecryptCRC16(std::string_view data);

  /// The block cipher: AES or DES, chained blocks filled up with zeros, behind the big-endian length of the plain
  /// bytes. Calls only read the codec, so several threads may use one that is set up.
  ///
  /// `defaultKey` is key and start vector; without it there is none until they are set.
  explicit NetCrypte(std::string_view defaultKey = {});

  void InitAes();
  void InitDes();
  /// Take the digits that the cipher needs (32 or 16) from the beginning of the text. Fewer throw FormatError.
  void setIV(std::string_view hexString);
  void setKey(std::string_view hexString);
  /// A byte for every two digits, and one for a last digit that stands alone.
  static std::string ParseHexString(std::string_view hexString);

  std::string Encrypte(std::string_view inData) const;
  /// Exactly the plain bytes. Bytes that are no whole blocks, or a length that they cannot hold, throw FormatError.
  std::string Decrypte(std::string_view inData) const;
  /// Blocks without a length in front, all of them, with the zeros that fill the last one.
  std::string DecryptBlocks(std::string_view blocks) const;
  /// For a stream of such blocks that comes in pieces of any size: each call answers with the blocks that its piece
  /// completes. It keeps the key and start vector of this moment.
  std::function<std::string(std::string_view piece)> GetCryptoTransform() const;

  /// Off: data passes unchanged.
  bool isCrypte = true;
  /// Width of the length in front: 2 or 4 bytes.
  int pkgLen = 2;
  /// In bits.
  int blockSize = 128;

 private:
  std::string ParseKey(std::string_view hexString) const;
  std::string key, iv;
};

}  // namespace brelm
