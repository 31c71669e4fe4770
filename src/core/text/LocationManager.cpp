/*
 * Holds the current language and looks up label texts in the table that belongs to it. `Init`
 * hands the lookup to DllBridge and selects Chinese. `ChangeLanguage` stores the new language
 * before it calls the listeners, so a listener that asks for a text already gets the new one.
 */
#include "core/text/LocationManager.h"

#include "core/events/DllBridge.h"
#include "schema/tables/texts.h"
#include "tables/TableLoader.h"

namespace brelm {
namespace {

// Also the list of selectable languages: one without a row here is refused by `ChangeLanguage`.
constexpr std::pair<LANGUAGE, const char*> kTables[] = {
    {LANGUAGE::CHINESE, "ResLocationList"},
    {LANGUAGE::ENGLISH, "ResLocationList_en"},
    {LANGUAGE::CHINESE_HK, "ResLocationList_hk"},
    {LANGUAGE::MAS, "ResLocationList_mas"},
};

const char* tableOf(LANGUAGE language) {
  const auto* found =
      std::find_if(std::begin(kTables), std::end(kTables), [=](const auto& table) { return table.first == language; });
  return found == std::end(kTables) ? nullptr : found->second;
}

struct Languages {
  LANGUAGE current = LANGUAGE::CHINESE;
  OrderedMap<Ptr<Object>, Delegate<void()>> listeners;
};

}  // namespace

void LocationManager::Init() {
  DllBridge::InjectorGetTextForLabel(&GetTextForLabel);
  ChangeLanguage(static_cast<int>(LANGUAGE::CHINESE));
}

LANGUAGE LocationManager::GetCurrentLanguage() { return processState<Languages>().current; }

std::string LocationManager::NameOf(LANGUAGE language) {
  static constexpr const char* kNames[] = {"CHINESE", "ENGLISH", "CHINESE_HK", "MAS"};
  // Value 1 is the first name. Zero wraps round to a huge index, so the single comparison below
  // catches both ends, and such values come out as `concat` writes them.
  const size_t index = static_cast<size_t>(language) - 1;
  return index < std::size(kNames) ? kNames[index] : concat(language);
}

void LocationManager::ChangeLanguage(int language) {
  auto& languages = processState<Languages>();
  // An unknown number changes nothing and calls no listener. The current language therefore has a
  // table whenever `GetTextForLabel` asks for one.
  if (!tableOf(LANGUAGE{language})) return;
  languages.current = LANGUAGE{language};
  for (const auto& [owner, listener] : languages.listeners) listener();
}

void LocationManager::AddOnLuanguageChange(const Ptr<Object>& owner, const Delegate<void()>& listener) {
  // Empty delegates are dropped here because `ChangeLanguage` calls each entry without a test.
  if (listener) processState<Languages>().listeners.add(owner, listener);
}

void LocationManager::RemoveOnLuangeChange(const Ptr<Object>& owner) {
  processState<Languages>().listeners.remove(owner);
}

std::string LocationManager::GetTextForLabel(int label) {
  const auto row = as<ResLocationText>(TableLoader::Instance()->GetEntry(label, tableOf(GetCurrentLanguage())));
  // A label without a row shows as its own number.
  return row ? row->text.str() : numberText(int64_t{label});
}

OrderedMap<int, std::string> LocationManager::GetLocationDic() {
  OrderedMap<int, std::string> names;
  // The values are table names, not the names that `NameOf` gives.
  for (const auto& [language, table] : kTables) names[static_cast<int>(language)] = table;
  return names;
}

}  // namespace brelm
