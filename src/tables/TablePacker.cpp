#include "tables/TablePacker.h"

#include <unordered_map>

#include "core/files/GlobalCrypto.h"
#include "engine/data/Yaml.h"
#include "engine/device/FileStore.h"
#include "records/Codec.h"
#include "records/RecordText.h"
#include "tables/SplitRules.h"
#include "tables/TableLoader.h"

namespace brelm {
namespace {

constexpr char kRules[] = "ConfigRule.json", kPackedRules[] = "/Json/ConfigRule.bytes";

std::string partPath(const std::string& package, const std::string& part) {
  return concat(package, "/Table/", part, ".bytes");
}

/// The file's name without its ending, if it has one of these.
std::string stemOf(const std::string& file, std::initializer_list<std::string_view> endings) {
  for (const std::string_view ending : endings) {
    if (file.ends_with(ending)) return file.substr(0, file.size() - ending.size());
  }
  return "";
}

/// The encoded parts of one table, each with its rows in the order of the source.
OrderedMap<std::string, Ptr<Record>> partsOf(const std::string& table, const TextNode& source,
                                             const SplitRules& rules) {
  const RecordType* container = TableLoader::ContainerOf(table);
  if (!container) source.fail(concat("the schema has no table ", table));
  if (!source.isList()) source.fail("a list of rows is wanted here");
  const RecordField& list = *container->field("list");
  std::unordered_map<TableKey, const TextNode*> keys;
  OrderedMap<std::string, Ptr<Record>> parts;
  for (const std::string& part : rules.partsOf(table)) parts[part] = container->create();
  for (const TextNode& text : source.items) {
    const Ptr<Record> row = fromText(*list.record, text);
    if (!text.find("ID")) text.fail("a row without an ID");
    const TableKey key = keyOf(*row);
    const auto [known, isNew] = keys.emplace(key, &text);
    if (!isNew) text.fail(concat("the ID of this row is that of ", known->second->place()));
    auto& part = parts[rules.partOf(table, key.GetRealID())];
    if (!part) part = container->create();
    list.put(*part, row);
  }
  return parts;
}

/// The table that the part belongs to, itself when it is the only one.
std::string tableOf(const std::string& part, const SplitRules& rules) {
  const std::string table = TableLoader::GetStructNameByFullName(part);
  const auto parts = rules.partsOf(table);
  return std::find(parts.begin(), parts.end(), part) == parts.end() ? part : table;
}

void refuseUnknown(const Record& record, const std::string& part) {
  if (!record.extension().empty())
    throw FormatError(concat(part, " has members of ", record.recordType().name(), " that the schema does not know"));
  for (const RecordField& field : record.recordType().fields()) {
    if (field.kind != RecordField::Kind::Record) continue;
    if (field.isRepeated()) {
      for (const Object* element : field.elements(record)) refuseUnknown(*static_cast<const Record*>(element), part);
    } else if (const Object* one = field.in<Object*>(record)) {
      refuseUnknown(*static_cast<const Record*>(one), part);
    }
  }
}

/// A row to a line, so that changes of rows show as changes of lines.
std::string sourceOf(const std::string& part, const std::string& enciphered) {
  const RecordType* container = TableLoader::ContainerOf(part);
  if (!container) throw FormatError(concat("the schema has no table for ", part));
  const Ptr<Record> table = decode(*container, GlobalCrypto::Decrypte(enciphered));
  refuseUnknown(*table, part);
  std::string text;
  for (const Object* row : container->field("list")->elements(*table))
    text += concat("- ", toJson(*static_cast<const Record*>(row)).write(), "\n");
  return text;
}

}  // namespace

void TablePacker::Pack(const std::string& sources, const std::string& package) {
  SplitRules rules;
  if (const auto text = FileStore::tryRead(concat(sources, "/", kRules))) {
    rules = SplitRules::parse(*text);
    FileStore::write(package + kPackedRules, GlobalCrypto::Encrypte(GlobalCrypto::Compress(*text)));
  }
  for (const std::string& file : FileStore::list(sources)) {
    const std::string table = file == kRules ? "" : stemOf(file, {".yaml", ".json"});
    if (table.empty()) continue;
    const std::string path = concat(sources, "/", file);
    for (const auto& [part, rows] : partsOf(table, parseYaml(FileStore::read(path), path), rules))
      FileStore::write(partPath(package, part), GlobalCrypto::Encrypte(encode(*rows)));
  }
}

void TablePacker::Unpack(const std::string& package, const std::string& sources) {
  SplitRules rules;
  if (const auto packed = FileStore::tryRead(package + kPackedRules)) {
    const std::string text = GlobalCrypto::Decompress(GlobalCrypto::Decrypte(*packed));
    rules = SplitRules::parse(text);
    FileStore::write(concat(sources, "/", kRules), text);
  }
  OrderedMap<std::string, std::string> texts;
  for (const std::string& file : FileStore::list(package + "/Table")) {
    const std::string part = stemOf(file, {".bytes"});
    if (part.empty()) continue;
    texts[tableOf(part, rules)] += sourceOf(part, FileStore::read(partPath(package, part)));
  }
  for (const auto& [table, text] : texts)
    FileStore::write(concat(sources, "/", table, ".yaml"), text.empty() ? "[]\n" : text);
}

}  // namespace brelm
