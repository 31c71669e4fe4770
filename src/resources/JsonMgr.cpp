/*
 * Reads JSON files by name and takes single members out of parsed data. Outside the Windows editor
 * the bytes are decrypted first and decompressed after that. The getters for text, int and bool
 * all rest on TryGetJsonString, which works on a member's plain text.
 */
#include "resources/JsonMgr.h"

#include "core/files/GlobalCrypto.h"
#include "engine/device/DeviceFacts.h"
#include "engine/device/FileStore.h"
#include "resources/FilePathTool.h"

namespace brelm {

std::string JsonMgr::GetJsonStrByFileName(std::string_view fileName) {
  const std::string path = FilePathTool::GetJsonPath(concat("Json/", fileName));
  const auto bytes = FilePathTool::ReadFile(path);
  if (!bytes) throw IoError("No JSON file " + path);
  // The editor reads the sources, not the package.
  if (DeviceFacts::current().platform == Platform::WindowsEditor) return *bytes;
  return GlobalCrypto::Decompress(GlobalCrypto::Decrypte(*bytes));
}

Json JsonMgr::FindResourceJson(std::string_view fileName) {
  Json found;
  // A file that is not there is no error here: the check comes first, and an untouched Json is
  // returned.
  if (FileStore::isFile(FilePathTool::GetJsonPath(concat("Json/Resources/", fileName))))
    guard([&] { found = GetResourceJsonByFileName(fileName); });
  return found;
}

std::string JsonMgr::GetStrValue(const Json& data, std::string_view key) {
  std::string value;
  TryGetJsonString(data, key, value);
  return value;
}

bool JsonMgr::TryGetJsonString(const Json& data, std::string_view key, std::string& value) {
  const Json* member = data.find(key);
  value = member ? member->plainText() : "";
  return member;
}

bool JsonMgr::TryGetJsonInt(const Json& data, std::string_view key, int& value) {
  value = 0;
  return parseNumber(GetStrValue(data, key), value);
}

// True means that the member is there, not that it holds a boolean: the text "yes" returns true
// with value false.
bool JsonMgr::TryGetJsonBool(const Json& data, std::string_view key, bool& value) {
  std::string text;
  const bool isThere = TryGetJsonString(data, key, text);
  value = lowerText(text) == "true";
  return isThere;
}

}  // namespace brelm
