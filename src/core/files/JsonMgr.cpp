#include "core/files/JsonMgr.h"

#include "core/files/FilePathTool.h"
#include "core/files/GlobalCrypto.h"
#include "engine/base/TypeRegistry.h"
#include "engine/data/Yaml.h"
#include "engine/device/DeviceFacts.h"
#include "engine/device/FileStore.h"

namespace brelm {

namespace {

Value valueOfType(const TextNode& text, const FieldType& type);

Ptr<Object> objectOfClass(const TextNode& text, const std::type_info& type) {
  const TypeInfo* info = TypeRegistry::find(type);
  if (!info || !text.isMap()) text.fail(concat("this is no ", readableName(type.name())));
  const Ptr<Object> object = info->create();
  for (const auto& [name, member] : text.members) {
    const FieldInfo* field = info->field(name);
    if (field && field->set && !member.isNone()) field->set(*object, valueOfType(member, *field->type));
  }
  return object;
}

Value valueOfType(const TextNode& text, const FieldType& type) {
  if (text.isMap()) return objectOfClass(text, *type.type);
  if (text.isList() && type.item) {
    const auto list = make<ValueList>();
    for (const TextNode& item : text.items) list->items.add(valueOfType(item, *type.item));
    return list;
  }
  const Value value = text.value();
  if (type.fit(value) == Fit::No) text.fail(concat("this is no ", readableName(type.type->name())));
  return value;
}

std::string textIn(const std::string& path) {
  const auto bytes = FilePathTool::ReadFile(path);
  if (!bytes) throw IoError("No JSON file " + path);
  // The editor reads the sources, not the package.
  if (DeviceFacts::current().platform == Platform::WindowsEditor) return *bytes;
  try {
    return GlobalCrypto::Decompress(GlobalCrypto::Decrypte(*bytes));
  } catch (const std::exception& error) {
    throw FormatError(concat(path, " is damaged: ", error.what()));
  }
}

}  // namespace

bool JsonMgr::HasFile(std::string_view fileName) {
  return FilePathTool::ReadFile(FilePathTool::GetJsonPath(concat("Json/", fileName))).has_value();
}

Json JsonMgr::GetJsonObByFileName(std::string_view fileName) {
  return Json::parse(GetJsonStrByFileName(fileName), std::string(fileName));
}

Ptr<Object> JsonMgr::ReadObject(std::string_view fileName, const std::type_info& type) {
  // JSON is YAML, whose reader knows the line of each member.
  return objectOfClass(parseYaml(GetJsonStrByFileName(fileName), std::string(fileName)), type);
}

std::string JsonMgr::GetJsonStrByFileName(std::string_view fileName) {
  const std::string path = FilePathTool::GetJsonPath(concat("Json/", fileName)),
                    shipped = concat(FilePathTool::StreamPath(), "/Json/", fileName);
  try {
    return textIn(path);
  } catch (const FormatError& error) {
    // One that an update has brought. Where the next update is to be found may stand in this very file.
    if (path == shipped || !FileStore::isFile(shipped)) throw;
    Log::error(error.what());
    return textIn(shipped);
  }
}

Json JsonMgr::FindResourceJson(std::string_view fileName) {
  Json found;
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

bool JsonMgr::TryGetJsonBool(const Json& data, std::string_view key, bool& value) {
  std::string text;
  const bool isThere = TryGetJsonString(data, key, text);
  value = lowerText(text) == "true";
  return isThere;
}

}  // namespace brelm
