/*
 * Reads and writes the little-endian values of lockstep messages. Reads go through ReadBytes,
 * which checks the window before it moves the offset; writes append to one string, and lists and
 * texts put a 16-bit count first.
 */
#include "net/lockstep/LEStream.h"

#include "schema/wire/shared_basics.h"

namespace brelm {

ILEStream::ILEStream(std::string_view data, int offset, int length)
    : m_data(data), m_offset(offset), m_end(int64_t{offset} + length) {
  // The end was summed in 64 bits, so a large offset plus length cannot wrap round and pass.
  if (offset < 0 || m_end > std::ssize(data)) {
    throw InvalidArgument(concat("ILEStream invalid[off,len,dlen]: ", offset, ",", length, ",", data.size()));
  }
}

std::string_view ILEStream::ReadBytes(int count) {
  const int64_t end = m_offset + count;
  if (count < 0 || end > m_end) throw IndexOutOfRange(concat("ILEStream out of range:", end, "/", m_end));
  // From offset 2, a count of 4 gives bytes 2 to 5 and leaves the offset at 6.
  return m_data.substr(std::exchange(m_offset, end), count);
}

MaybeText ILEStream::ReadString() {
  // Units are gathered before conversion because a surrogate pair spans two of them.
  std::u16string units;
  for (int left = ReadUInt16(); left > 0; --left) units += ReadChar();
  return units.empty() ? MaybeText() : MaybeText(toUtf8(units));
}

void ILEStream::Read(List<int64_t>& values) {
  values.clear();
  for (int left = ReadUInt16(); left > 0; --left) values.add(ReadInt64());
}

void ILEStream::Read(Vector3N& vector) {
  vector.x = ReadInt32();
  vector.y = ReadInt32();
  vector.z = ReadInt32();
}

void OLEStream::PushCount(size_t count) {
  // Checked before the cast, which would turn 65536 into 0.
  if (count > MAX_COUNT) throw InvalidArgument(concat("OLEStream count too large:", count));
  PushUInt16(static_cast<uint16_t>(count));
}

void OLEStream::Push(std::string_view text) {
  // The count is of UTF-16 units, not of the bytes in text.
  const std::u16string units = toUtf16(text);
  PushCount(units.size());
  for (const char16_t unit : units) PushChar(unit);
}

void OLEStream::Push(const List<int64_t>& values) {
  PushCount(values.size());
  for (const int64_t value : values) PushInt64(value);
}

void OLEStream::Push(const Vector3N& vector) {
  PushInt32(vector.x);
  PushInt32(vector.y);
  PushInt32(vector.z);
}

std::string OLEStream::Data() const {
  if (m_bytes.size() > MAX_COUNT) throw InvalidArgument(concat("OLEStream message too long:", m_bytes.size()));
  return m_bytes;
}

}  // namespace brelm
