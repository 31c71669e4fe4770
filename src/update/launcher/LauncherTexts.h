#pragma once
#include "Ground.h"
#include "engine/data/Json.h"

namespace brelm {

/// Texts by number in all languages, for the time before the game's tables can be read.
class LauncherTexts {
 public:
  /// From the folder Json. A file that cannot be read is logged, and the texts stay.
  void Load(std::string_view fileName);
  bool IsEmpty() const { return m_entries.empty(); }
  /// In the current language; empty when there is none.
  std::string Get(int id) const;
  static std::string GetStrByJson(const Json& entry);
  /// With the arguments in the places "#STR0#", "#STR1#" and so on.
  static std::string GetText(std::string text, const List<std::string>& arguments);

 private:
  List<Json> m_entries;
};

}  // namespace brelm
