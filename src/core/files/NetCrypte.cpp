/*
 * Frames payloads for the network and enciphers data with a block cipher. The receiving functions
 * check the claimed length before they call unframe. Both directions send the payload through one
 * Pass, which masks or unmasks a byte and updates the checksum in the same step. The member
 * functions share blockSize, key and iv: choose the cipher first, because blockSize decides how
 * many digits setKey and setIV take, and set both before enciphering.
 */
#include "core/files/NetCrypte.h"

#include <array>

#include "core/files/WireBytes.h"
#include "core/logging/FileLog.h"
#include "engine/data/Cipher.h"

namespace brelm {
namespace {

/// Client and server must agree on it; what remains of a division by it fits into the one byte of the mask.
constexpr uint32_t kMaskModulus = 251;

/// CRC-32C (Castagnoli), reflected.
struct Checksum32 {
  using Value = uint32_t;
  static constexpr Value entry(uint32_t i) {
    for (int bit = 0; bit < 8; ++bit) i = i & 1 ? i >> 1 ^ 0x82F63B78u : i >> 1;
    return i;
  }
};

/// The table of the CCITT polynomial, highest bit first, walked lowest byte first. The server does the same.
struct Checksum16 {
  using Value = uint16_t;
  static constexpr Value entry(uint32_t i) {
    i <<= 8;
    // Bits pushed above bit 15 stay in i until the cast drops them. Entry 1 starts as 0x100,
    // reaches 0x8000 after seven shifts and ends as 0x1021.
    for (int bit = 0; bit < 8; ++bit) i = i & 0x8000 ? i << 1 ^ 0x1021 : i << 1;
    return static_cast<Value>(i);
  }
};

template <class Kind>
constexpr auto kTable = [] {
  std::array<typename Kind::Value, 256> table{};
  for (uint32_t i = 0; i < 256; ++i) table[i] = Kind::entry(i);
  return table;
}();

/// Checksum and masking in one pass over the plain bytes.
template <class Kind>
class Pass {
 public:
  using Value = typename Kind::Value;
  // A frame of 300 bytes is masked with 300 % 251 = 49, so both sides need the same total, header
  // included, before the first payload byte.
  explicit Pass(size_t total) : mask_(static_cast<uint8_t>(total % kMaskModulus)) {}

  // The checksum takes in the plain byte, not the masked one, so the bytes must pass once each and
  // in order.
  char hide(char plain) {
    crc_ = static_cast<Value>(kTable<Kind>[(crc_ ^ static_cast<uint8_t>(plain)) & 0xFF] ^ crc_ >> 8);
    return static_cast<char>(plain ^ mask_);
  }
  char show(char masked) {
    const char plain = static_cast<char>(masked ^ mask_);
    // Called for the checksum alone; the masked byte it returns is the one that came in.
    hide(plain);
    return plain;
  }
  // Inverts the running value and puts the mask on each of its bytes: with mask 0x31 a 16-bit
  // checksum is XORed with 0x3131. Call it after the last payload byte.
  Value maskedChecksum() const {
    Value value = static_cast<Value>(~crc_);
    for (size_t i = 0; i < sizeof(Value); ++i) value ^= static_cast<Value>(Value{mask_} << (8 * i));
    return value;
  }

 private:
  uint8_t mask_;
  Value crc_ = static_cast<Value>(~Value{0});
};

/// Length, checksum and payload; the length is as wide as its type says.
template <class Length, class Kind>
std::string frame(std::string_view payload) {
  constexpr size_t kHeader = sizeof(Length) + sizeof(typename Kind::Value);
  const size_t total = payload.size() + kHeader;
  Pass<Kind> pass(total);
  std::string bytes;
  bytes.reserve(total);
  // The length goes in unmasked, because the receiver has to derive the mask from it.
  appendLittleEndian(bytes, static_cast<Length>(total));
  bytes.resize(total);
  for (size_t i = 0; i < payload.size(); ++i) bytes[kHeader + i] = pass.hide(payload[i]);
  // Ready only now that the whole payload has passed; it fills the gap left between length and
  // payload.
  const auto checksum = pass.maskedChecksum();
  for (size_t i = 0; i < sizeof checksum; ++i) bytes[sizeof(Length) + i] = static_cast<char>(checksum >> (8 * i));
  return bytes;
}

/// The payload of exactly one frame, or none when the checksum does not match.
template <class Length, class Kind>
std::optional<std::string> unframe(std::string_view bytes) {
  constexpr size_t kHeader = sizeof(Length) + sizeof(typename Kind::Value);
  Pass<Kind> pass(bytes.size());
  // The bytes must be exactly one frame and no shorter than the header: fewer would wrap this
  // subtraction, and extra ones would change the total that the mask comes from.
  std::string payload(bytes.size() - kHeader, '\0');
  for (size_t i = 0; i < payload.size(); ++i) payload[i] = pass.show(bytes[kHeader + i]);
  if (readLittleEndian<typename Kind::Value>(bytes, sizeof(Length)) != pass.maskedChecksum()) return {};
  return payload;
}

Cipher::Algorithm algorithm(int blockSize) {
  return blockSize == 128 ? Cipher::Algorithm::Aes : Cipher::Algorithm::Des;
}

}  // namespace

// Ten bytes become a payload of 16 (4 for the command, 2 for the sequence number) and a frame of
// 24.
std::string NetCrypte::Encrypte_CRC32(std::string_view bytes, int32_t nCMD, uint16_t nSeq) {
  std::string payload;
  payload.reserve(bytes.size() + 6);
  appendLittleEndian(payload, nCMD);
  appendLittleEndian(payload, nSeq);
  payload += bytes;
  return EncryptCRC32Data(payload);
}

std::string NetCrypte::EncryptCRC32Data(std::string_view data) { return frame<uint32_t, Checksum32>(data); }

NetCrypte::Result NetCrypte::Decrypte_CRC32(std::string_view received, size_t capacity, std::string& payload) {
  if (received.size() < sizeof(uint32_t)) return Result::Incomplete;
  const size_t total = readLittleEndian<uint32_t>(received);
  // Checked before waiting for more: a total below the 8 header bytes would break unframe, and one
  // above the capacity could never arrive whole.
  if (total < 8 || total > capacity) return Result::Corrupt;
  if (received.size() < total) return Result::Incomplete;
  if (auto content = unframe<uint32_t, Checksum32>(received.substr(0, total))) {
    payload = std::move(*content);
    return Result::Complete;
  }
  const auto byteAt = [&](size_t i) { return static_cast<uint8_t>(received[i]); };
  Log::error(concat(byteAt(0), ",", byteAt(1), ",", byteAt(2), ",", byteAt(3)));
  Log::error(concat(total, ",", received.size()));
  FileLog::PushTrace("Decrypte_CRC32 fail:", received.size(), total);
  return Result::Corrupt;
}

std::optional<std::string> NetCrypte::Decrypte_CRC32(std::string_view frame) {
  if (frame.size() < 6) return {};
  const size_t total = readLittleEndian<uint16_t>(frame);
  if (total < 6 || total > frame.size()) return {};
  return unframe<uint16_t, Checksum32>(frame.substr(0, total));
}

std::optional<std::string> NetCrypte::EncryptCRC16(std::string_view data) {
  // The total must fit into 16 bits, so the longest payload is 65531 bytes.
  if (data.size() + 4 > UINT16_MAX) return {};
  return frame<uint16_t, Checksum16>(data);
}

std::optional<std::string> NetCrypte::DecryptCRC16(std::string_view data) {
  const size_t total = data.size() < sizeof(uint16_t) ? 0 : readLittleEndian<uint16_t>(data);
  if (data.size() < total || total < 4) {
    FileLog::Push("[error]DecryptCRC16 length error:", data.size(), total);
    return {};
  }
  auto payload = unframe<uint16_t, Checksum16>(data.substr(0, total));
  if (!payload) FileLog::PushTrace("DecryptCRC16 fail:", data.size(), total);
  return payload;
}

NetCrypte::NetCrypte(std::string_view defaultKey) {
  // Sets blockSize before the key is parsed, so a defaultKey has to bring at least 128 / 4 = 32
  // digits; the same digits serve as key and start vector.
  InitAes();
  if (defaultKey.empty()) return;
  setIV(defaultKey);
  setKey(defaultKey);
}

void NetCrypte::InitAes() { blockSize = 128; }
void NetCrypte::InitDes() { blockSize = 64; }
void NetCrypte::setIV(std::string_view hexString) { iv = ParseKey(hexString); }
void NetCrypte::setKey(std::string_view hexString) { key = ParseKey(hexString); }

std::string NetCrypte::ParseHexString(std::string_view hexString) { return Cipher::fromHex(hexString); }

std::string NetCrypte::ParseKey(std::string_view hexString) const {
  const size_t digits = static_cast<size_t>(blockSize) / 4;
  if (hexString.size() < digits) throw FormatError(concat("A key needs ", digits, " hexadecimal digits"));
  return ParseHexString(hexString.substr(0, digits));
}

std::string NetCrypte::Encrypte(std::string_view inData) const {
  if (!isCrypte) return std::string(inData);
  std::string bytes;
  // Highest byte first: with pkgLen 2, 300 bytes of input give 0x01 0x2C.
  for (int i = pkgLen; i-- > 0;) bytes += static_cast<char>(inData.size() >> (8 * i));
  return bytes + Cipher::encrypt(algorithm(blockSize), inData, key, iv);
}

std::string NetCrypte::Decrypte(std::string_view inData) const {
  if (!isCrypte) return std::string(inData);
  const size_t prefix = static_cast<size_t>(pkgLen);
  if (inData.size() < prefix) {
    Log::error(concat("indata len less then ", prefix, ".", inData.size()));
    throw FormatError("Enciphered data without its length");
  }
  size_t length = 0;
  for (size_t i = 0; i < prefix; ++i) length = length << 8 | static_cast<uint8_t>(inData[i]);
  std::string plain = DecryptBlocks(inData.substr(prefix));
  // Needed before the resize, which would otherwise lengthen the text with zeros instead of
  // cutting the padding off.
  if (length > plain.size()) {
    throw FormatError(concat("Enciphered data claim ", length, " bytes and hold ", plain.size()));
  }
  plain.resize(length);
  return plain;
}

std::string NetCrypte::DecryptBlocks(std::string_view blocks) const {
  return Cipher::decrypt(algorithm(blockSize), blocks, key, iv);
}

std::function<std::string(std::string_view)> NetCrypte::GetCryptoTransform() const {
  // The copy of the codec and the waiting bytes live in the function object, so each stream needs
  // its own, fed in order.
  return [codec = *this, waiting = std::string()](std::string_view piece) mutable {
    waiting += piece;
    // With 16-byte blocks, 37 waiting bytes give whole = 32 and leave 5 for the next call.
    const size_t block = static_cast<size_t>(codec.blockSize) / 8, whole = waiting.size() / block * block;
    if (whole == 0) return std::string();
    std::string plain = codec.DecryptBlocks(std::string_view(waiting).substr(0, whole));
    // Each block is chained to the enciphered one before it.
    codec.iv = waiting.substr(whole - block, block);
    waiting.erase(0, whole);
    return plain;
  };
}

}  // namespace brelm
