#pragma once

#include "Ground.h"
#include "core/files/WireBytes.h"

namespace brelm {

/// Builds a small binary message. All integers are little-endian.
class NetBinaryWriter {
 public:
  NetBinaryWriter& PushByte(uint8_t value) { return PushInteger(value); }
  NetBinaryWriter& PushBool(bool value) { return PushByte(value); }
  NetBinaryWriter& PushUInt16(uint16_t value) { return PushInteger(value); }
  NetBinaryWriter& PushUInt32(uint32_t value) { return PushInteger(value); }
  NetBinaryWriter& PushUInt64(uint64_t value) { return PushInteger(value); }
  /// The bytes behind their count; what `popString` reads.
  NetBinaryWriter& PushString(const List<uint8_t>& bytes) {
    return PushUInt16(static_cast<uint16_t>(bytes.size())).PushData(std::string(bytes.begin(), bytes.end()));
  }
  /// The count of UTF-16 units, the count of bytes in groups of seven bits, the bytes. No text is the first count
  /// alone.
  NetBinaryWriter& PushString(const MaybeText& text);
  NetBinaryWriter& PushData(std::string_view bytes) {
    m_bytes += bytes;
    return *this;
  }
  NetBinaryWriter& Push(std::string_view data, size_t offset, size_t length) {
    if (offset > data.size() || length > data.size() - offset) throw IndexOutOfRange("no such range of bytes");
    return PushData(data.substr(offset, length));
  }
  const std::string& getBytes() const { return m_bytes; }

 private:
  template <class T>
  NetBinaryWriter& PushInteger(T value) {
    appendLittleEndian(m_bytes, value);
    return *this;
  }

  std::string m_bytes;
};

/// Reads what the writer writes, from bytes that somebody else keeps. A number beyond the end throws IndexOutOfRange;
/// who asks for bytes gets what is left.
class NetBinaryReader {
 public:
  explicit NetBinaryReader(std::string_view bytes) : m_rest(bytes) {}

  uint8_t PopByte() { return PopInteger<uint8_t>(); }
  bool popBool() { return PopByte() != 0; }
  uint16_t popUInt16() { return PopInteger<uint16_t>(); }
  uint32_t popUInt32() { return PopInteger<uint32_t>(); }
  uint64_t popUInt64() { return PopInteger<uint64_t>(); }
  std::string_view popString() { return popData(popUInt16()); }
  std::string_view popData(uint16_t len);
  std::string_view popLastData() { return popData(UINT16_MAX); }
  size_t Left() const { return m_rest.size(); }

 private:
  template <class T>
  T PopInteger() {
    if (Left() < sizeof(T)) throw IndexOutOfRange("the message ends within a number");
    return readLittleEndian<T>(popData(sizeof(T)));
  }

  std::string_view m_rest;
};

}  // namespace brelm
