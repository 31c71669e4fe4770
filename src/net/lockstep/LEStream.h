#pragma once
#include "Ground.h"
#include "core/files/WireBytes.h"

namespace brelm {

struct Vector3N;

/// Reads little-endian values from a window of bytes that somebody else keeps. A read beyond the window throws
/// IndexOutOfRange and consumes nothing.
class ILEStream {
 public:
  /// Throws InvalidArgument for a window that is not inside the data.
  ILEStream(std::string_view data, int offset, int length);
  explicit ILEStream(std::string_view data) : ILEStream(data, 0, static_cast<int>(data.size())) {}

  bool IsAtEnd() const { return m_offset >= m_end; }

  uint8_t PeekByte() const { return ILEStream(*this).ReadByte(); }
  uint8_t ReadByte() { return ReadInteger<uint8_t>(); }
  bool ReadBool() { return ReadByte() != 0; }
  uint16_t ReadUInt16() { return ReadInteger<uint16_t>(); }
  char16_t ReadChar() { return ReadUInt16(); }
  int32_t ReadInt32() { return ReadInteger<int32_t>(); }
  uint32_t ReadUInt32() { return ReadInteger<uint32_t>(); }
  int64_t ReadInt64() { return ReadInteger<int64_t>(); }
  uint64_t ReadUInt64() { return ReadInteger<uint64_t>(); }
  std::string_view ReadBytes(int count);
  /// A count of 16 bits, then UTF-16 units. The count 0 is no text.
  MaybeText ReadString();
  /// A count of 16 bits, then the values, in place of those that the list had.
  void Read(List<int64_t>& values);
  void Read(Vector3N& vector);

 private:
  template <class T>
  T ReadInteger() {
    return readLittleEndian<T>(ReadBytes(sizeof(T)));
  }

  std::string_view m_data;
  int64_t m_offset, m_end;
};

/// Writes what ILEStream reads. What its counts of 16 bits cannot tell throws InvalidArgument.
class OLEStream {
 public:
  static constexpr size_t MAX_COUNT = 65535;

  void PushByte(int value) { appendLittleEndian(m_bytes, static_cast<uint8_t>(value)); }
  void Push(std::same_as<bool> auto value) { PushByte(value ? 1 : 0); }
  void PushUInt16(uint16_t value) { appendLittleEndian(m_bytes, value); }
  void PushChar(char16_t unit) { PushUInt16(unit); }
  void PushInt32(int32_t value) { appendLittleEndian(m_bytes, value); }
  void PushUInt32(uint32_t value) { appendLittleEndian(m_bytes, value); }
  void PushInt64(int64_t value) { appendLittleEndian(m_bytes, value); }
  void Push(std::string_view text);
  void Push(const List<int64_t>& values);
  void Push(const Vector3N& vector);
  /// The bytes as they are.
  void Push(std::string_view data, int offset, int count) { m_bytes += data.substr(offset, count); }

  /// All that was written; a message has at most `MAX_COUNT` bytes.
  std::string Data() const;

 private:
  void PushCount(size_t count);

  std::string m_bytes;
};

}  // namespace brelm
