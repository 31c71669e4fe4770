/*
 * Packs payloads into frames and datagrams and takes them apart again. Both have a length, a
 * checksum and the payload, with fields of 4 bytes in a frame and 2 in a datagram. Everything
 * behind the length is masked, so takeFrame can read the length straight from the stream.
 */
#include "standin/Wire.h"

#include "engine/base/Error.h"

namespace standin {
namespace {

uint32_t checksum32(std::string_view bytes) {
  uint32_t crc = 0xFFFFFFFF;
  for (const unsigned char byte : bytes) {
    crc ^= byte;
    for (int bit = 0; bit < 8; ++bit) crc = (crc >> 1) ^ (crc & 1 ? 0x82F63B78 : 0);
  }
  return ~crc;
}

uint32_t checksum16(std::string_view bytes) {
  uint32_t crc = 0xFFFF;
  for (const unsigned char byte : bytes) {
    // The entry is formed from the high bit down, while the checksum itself shifts right by whole
    // bytes; both ends must keep this mix.
    uint32_t entry = ((crc ^ byte) & 0xFF) << 8;
    for (int bit = 0; bit < 8; ++bit) entry = (entry << 1) ^ (entry & 0x8000 ? 0x1021 : 0);
    // Cuts off what the shifts have pushed above 16 bits.
    crc = (entry ^ (crc >> 8)) & 0xFFFF;
  }
  return crc ^ 0xFFFF;
}

/// All behind the length; the same step takes the mask off again.
std::string masked(std::string frame, size_t width) {
  // Depends on the size alone, which masking does not change: 300 bytes give 49, and 251 give 0,
  // which alters nothing.
  const auto mask = static_cast<char>(frame.size() % 251);
  for (char& byte : std::span(frame).subspan(width)) byte ^= mask;
  return frame;
}

/// Length and checksum are equally wide.
std::string wrapped(std::string_view payload, size_t width) {
  const uint32_t checksum = width == 4 ? checksum32(payload) : checksum16(payload);
  // The length counts the whole frame: 18 for a payload of 10 bytes at width 4. The checksum
  // covers the payload before masking.
  return masked(bytesOf(payload.size() + 2 * width, width) + bytesOf(checksum, width) + std::string(payload), width);
}

std::optional<std::string> unwrapped(std::string_view frame, size_t width) {
  if (frame.size() < 2 * width) return {};
  std::string payload = masked(std::string(frame), width).substr(2 * width);
  // Wrapping the payload again checks length, checksum and mask in one comparison.
  if (wrapped(payload, width) != frame) return {};
  return payload;
}

}  // namespace

// Lowest byte first: 1001 in 4 bytes is E9 03 00 00. Bytes beyond the width are dropped.
std::string bytesOf(uint64_t number, size_t width) {
  std::string bytes;
  for (; width > 0; --width, number >>= 8) bytes += static_cast<char>(number);
  return bytes;
}

// Throws std::out_of_range when the bytes end before the number does.
uint64_t numberAt(std::string_view bytes, size_t offset, size_t width) {
  uint64_t number = 0;
  while (width-- > 0) number = number << 8 | static_cast<unsigned char>(bytes.at(offset + width));
  return number;
}

std::string frameOf(std::string_view payload) { return wrapped(payload, 4); }
std::string datagramOf(std::string_view payload) { return wrapped(payload, 2); }
std::optional<std::string> payloadOf(std::string_view datagram) { return unwrapped(datagram, 2); }

std::optional<std::string> takeFrame(std::string& stream) {
  // Until the whole frame is there the stream stays untouched, so the caller can append and ask
  // again.
  if (stream.size() < 4 || stream.size() < numberAt(stream, 0, 4)) return {};
  const size_t length = numberAt(stream, 0, 4);
  auto payload = unwrapped(std::string_view(stream).substr(0, length), 4);
  if (!payload) throw engine::FormatError("the client has sent a frame that is not right");
  // Leaves the start of the next frame at the front.
  stream.erase(0, length);
  return payload;
}

}  // namespace standin
