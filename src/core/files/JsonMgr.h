#pragma once
#include <string>
#include <string_view>

#include "Ground.h"
#include "engine/data/Json.h"

namespace brelm {

/// The configuration files in the folder Json, and forgiving reads of their members.
class JsonMgr {
 public:
  /// The text of the file; of one that is damaged in the cache, the package's. A missing or damaged one throws.
  static std::string GetJsonStrByFileName(std::string_view fileName);
  static Json GetJsonObByFileName(std::string_view fileName);
  /// The same as a new object of a registered class: members go into the fields of their names, groups and lists into
  /// the classes of those fields. Members without a field are passed over; one that does not fit throws FormatError.
  template <class T>
  static Ptr<T> GetJsonObByFileName(std::string_view fileName) {
    return as<T>(ReadObject(fileName, typeid(T)));
  }
  static bool HasFile(std::string_view fileName);
  /// From the folder Json/Resources.
  static Json GetResourceJsonByFileName(std::string_view fileName) {
    return GetJsonObByFileName(concat("Resources/", fileName));
  }
  /// The same for a file that the game can do without: null when it is missing or, with a line in the log, damaged.
  static Json FindResourceJson(std::string_view fileName);
  static Json GetJsonObByStr(std::string_view text) { return Json::parse(text); }

  static bool JsonDataContainsKey(const Json& data, std::string_view key) { return data.has(key); }
  /// Empty when there is no such member.
  static std::string GetStrValue(const Json& data, std::string_view key);
  static bool TryGetJsonString(const Json& data, std::string_view key, std::string& value);
  /// False and 0 unless the member reads as a 32-bit integer.
  static bool TryGetJsonInt(const Json& data, std::string_view key, int& value);
  /// Whether there is the member; the value is whether it reads "true", in letters of any case.
  static bool TryGetJsonBool(const Json& data, std::string_view key, bool& value);

 private:
  static Ptr<Object> ReadObject(std::string_view fileName, const std::type_info& type);
};

}  // namespace brelm
