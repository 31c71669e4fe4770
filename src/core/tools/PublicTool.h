#pragma once
#include <string>
#include <string_view>
#include <typeindex>

#include "Ground.h"

namespace brelm {

class PublicTool {
 public:
  /// A version as a number that can be compared: "1.5.12" is 1,050,012, and what follows a third point doesn't count.
  /// A text without points is the number itself, an empty one 0. Anything else throws FormatError.
  static int GetVerInit(std::string_view version);
  /// The short name of a class. From any thread.
  static const std::string& GetName(std::type_index type);
  /// The first IPv4 address of this device; empty when it has none. For people to read: when the look-up fails, the
  /// reason stands in its place.
  static std::string GetLocalIP();
};

}  // namespace brelm
