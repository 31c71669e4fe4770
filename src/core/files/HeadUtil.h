#pragma once
#include <iosfwd>
#include <string_view>

#include "Ground.h"

namespace brelm {

/// The frame around files that the game writes for itself: the same four bytes before and after the content. It tells a
/// complete file from an empty, foreign or truncated one. From any thread.
class HeadUtil {
 public:
  static std::string_view head() { return "\x11\x11\x11\x11"; }

  /// The content in its frame. Without a stream nothing is written; errors of the stream are the caller's.
  static void WriteDatas(std::string_view datas, std::ostream* output);
  /// The same with all that is left of the input.
  static void WriteStream(std::istream* input, std::ostream* output);

  /// Whether the whole file has its frame; then the content begins at `offset` and is `length` bytes long.
  static bool IsContains(std::string_view datas, int& offset, int& length);
};

}  // namespace brelm
