#pragma once
#include "Ground.h"
#include "core/files/WireBytes.h"

namespace brelm {

/// Reads the little-endian numbers of a data file, which may be cut or made up: whatever reaches past its end throws
/// FormatError. The bytes must outlive the reader.
class ByteReader {
 public:
  explicit ByteReader(std::string_view bytes) : m_rest(bytes) {}

  size_t Left() const { return m_rest.size(); }

  std::string_view ReadBytes(size_t count) {
    if (count > m_rest.size()) throw FormatError("the file ends too early");
    const std::string_view bytes = m_rest.substr(0, count);
    m_rest.remove_prefix(count);
    return bytes;
  }
  uint8_t ReadByte() { return readLittleEndian<uint8_t>(ReadBytes(1)); }
  bool ReadBoolean() { return ReadByte() != 0; }
  int32_t ReadInt32() { return readLittleEndian<int32_t>(ReadBytes(4)); }

  /// The number of records that follow, each of at least so many bytes. A negative one counts as 0.
  int ReadCount(size_t smallestRecord) {
    const int count = std::max(ReadInt32(), 0);
    if (static_cast<size_t>(count) > Left() / smallestRecord)
      throw FormatError(concat("the file is too short for ", count, " records"));
    return count;
  }

 private:
  std::string_view m_rest;
};

}  // namespace brelm
