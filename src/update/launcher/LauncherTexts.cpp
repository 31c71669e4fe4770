/*
 * Keeps the entries of a JSON list and finds a text by its number, in the field named after the
 * current language. Filling in arguments is a separate step.
 */
#include "update/launcher/LauncherTexts.h"

#include "core/files/JsonMgr.h"
#include "core/text/LocationManager.h"

namespace brelm {

void LauncherTexts::Load(std::string_view fileName) {
  guard([&] { m_entries = JsonMgr::GetJsonObByFileName(fileName)["list"].items(); });
}

std::string LauncherTexts::Get(int id) const {
  for (const Json& entry : m_entries) {
    if (JsonMgr::GetStrValue(entry, "ID") == concat(id)) return GetStrByJson(entry);
  }
  return "";
}

std::string LauncherTexts::GetStrByJson(const Json& entry) {
  const std::string language = LocationManager::NameOf(LocationManager::GetCurrentLanguage());
  return replaceText(JsonMgr::GetStrValue(entry, language), "\\n", "\n");
}

std::string LauncherTexts::GetText(std::string text, const List<std::string>& arguments) {
  // Replacement runs in order, so a "#STR1#" inside argument 0 is itself filled by argument 1.
  for (int i = 0; i < arguments.count(); ++i) text = replaceText(std::move(text), concat("#STR", i, "#"), arguments[i]);
  return text;
}

}  // namespace brelm
