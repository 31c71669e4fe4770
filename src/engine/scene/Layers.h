#pragma once
#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>

namespace engine {

/// The 32 layers by which cameras, queries and lights choose objects. Their names are a text table of the game.
class Layers {
 public:
  static constexpr int kCount = 32;

  /// One layer a line, "number name"; blank lines and such that begin with "#" are skipped. Replaces the table. Throws
  /// FormatError with the line.
  static void load(std::string_view table);
  /// -1 when no layer has the name.
  static int number(std::string_view name);
  /// Empty when the layer has no name; a number outside 0..31 throws IndexOutOfRange.
  static std::string name(int number);
  /// One bit for each of the layers that exist.
  static uint32_t mask(std::initializer_list<std::string_view> names);
};

}  // namespace engine
