#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "schema/enums/EnumText.h"

namespace brelm {

/// The texts that the player reads, by their number in the text table.
///
/// A text or an argument that is "@" and a number stands for that label in the current language. Arguments take the
/// places "#STR0#", "#STR1#" and so on; one may bring the place of a later one along.
class TextData {
 public:
  /// "[NO LABEL]" and the number when the table has no such text.
  static std::string GetText(int id);
  static std::string GetText(int id, const std::vector<std::string>& arguments);
  static std::string GetText(int id, int argument);

  static std::string GetText(EnumText id) { return GetText(static_cast<int>(id)); }
  static std::string GetText(EnumText id, const std::vector<std::string>& arguments) {
    return GetText(static_cast<int>(id), arguments);
  }

  /// The same with a text that is at hand.
  static std::string GetText(std::string_view text, const std::vector<std::string>& arguments = {});
  static std::string GetText(std::string_view text, int argument);

  /// The text with the labels inside it, "… @12 …", written out. Labels may lead to further ones, ten at most.
  static std::string ReplaceLocationString(std::string text);
};

}  // namespace brelm
