#pragma once
#include <string>

#include "core/settings/IGameStart.h"

namespace brelm {

/// The language of the game, its table of location texts, and who wants to hear when it changes.
class LocationManager {
 public:
  /// At the start, once the data files can be read.
  static void Init();

  static LANGUAGE GetCurrentLanguage();
  static bool CheckIsCHINESE() { return GetCurrentLanguage() == LANGUAGE::CHINESE; }
  /// "ENGLISH": what the variants of resources in that language are marked with.
  static std::string NameOf(LANGUAGE language);
  /// Tells all listeners, in the order in which they came. A language without a table changes nothing.
  static void ChangeLanguage(int language);
  /// An owner's first listener stays until the owner removes it.
  static void AddOnLuanguageChange(const Ptr<Object>& owner, const Delegate<void()>& listener);
  static void RemoveOnLuangeChange(const Ptr<Object>& owner);

  /// The label's text in the current language; its number when there is none.
  static std::string GetTextForLabel(int label);
  /// The name of each language's table.
  static OrderedMap<int, std::string> GetLocationDic();
  /// Where players pay: "CNY".
  static std::string GetChargePoint() { return "CNY"; }
};

}  // namespace brelm
