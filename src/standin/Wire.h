#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/base/Text.h"

namespace standin {

/// The framing, written a second time and the slow way: a mistake in the client's codec must not cancel itself out.

/// A number of so many bytes, lowest first.
std::string bytesOf(uint64_t number, size_t width);
uint64_t numberAt(std::string_view bytes, size_t offset, size_t width);

std::string frameOf(std::string_view payload);
/// Takes the first frame off the stream, if it is whole. Throws FormatError for one that is not right.
std::optional<std::string> takeFrame(std::string& stream);

std::string datagramOf(std::string_view payload);
/// Nothing for one that is not right.
std::optional<std::string> payloadOf(std::string_view datagram);

}  // namespace standin
