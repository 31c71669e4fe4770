/*
 * Packs text rows into enciphered table files and turns such files back into text. When packing,
 * files are gathered by table and parsed, partsOf decodes the rows against the schema, refuses
 * repeated IDs and sorts the rows into parts by the split rules, and writeTable encodes and
 * enciphers each part. Unpacking goes the other way and joins the parts of a table again by the
 * same rules, which is why it reads the rules before the tables. Nothing is kept between calls.
 */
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

/// Names tables that get their files even without a row.
constexpr char kWanted[] = "Wanted.txt";
// The packed name begins with a slash because it is appended straight to the package path; the
// source name gets its slash from the callers.
constexpr char kRules[] = "ConfigRule.json", kPackedRules[] = "/Json/ConfigRule.bytes";

// For the part ResTextList of a package "out" this gives "out/Table/ResTextList.bytes".
std::string partPath(const std::string& package, const std::string& part) {
  return concat(package, "/Table/", part, ".bytes");
}

/// The file's name without its ending, if it has one of these.
std::string stemOf(const std::string& file, std::initializer_list<std::string_view> endings) {
  for (const std::string_view ending : endings) {
    if (file.ends_with(ending)) return file.substr(0, file.size() - ending.size());
  }
  // Empty also comes out for a file named just ".yaml"; the callers skip both cases alike.
  return "";
}

/// What tells rows apart. Keys that are records go by their members, also those by which no lookup finds a row.
std::string idOf(const Record& row) {
  const Value id = row.recordClass().field("ID")->get(row);
  const auto* record = dynamic_cast<const Record*>(id.objectOrNull());
  return record ? encode(*record) : toText(boxed(id));
}

/// The encoded parts of one table, each with its rows in the order of the sources.
OrderedMap<std::string, Ptr<Record>> partsOf(const std::string& table, const List<TextNode>& sources,
                                             const SplitRules& rules) {
  // At least one source is needed, even for a table without rows, as the errors of the whole table
  // are reported at the first one.
  const RecordClass* container = TableLoader::ContainerOf(table);
  if (!container) sources[0].fail(concat("the schema has no table ", table));
  const RecordField& list = *container->field("list");
  const RecordField* id = list.record->field("ID");
  // Only an instance tells whether the key's type derives from KeyRecord. Rows are sent to parts
  // by GetRealID, so a table with another kind of record as its key must stay in one part.
  const bool hasPlainKey = id && id->record && !as<KeyRecord>(id->record->create());
  if (hasPlainKey && rules.partsOf(table).size() > 1) sources[0].fail(concat("the key of ", table, " cannot split it"));
  // Points into the sources, so that a repeated ID can name the place of the first. It spans all
  // sources of the table: the same ID in two files or two parts is refused too.
  std::unordered_map<std::string, const TextNode*> keys;
  OrderedMap<std::string, Ptr<Record>> parts;
  // Made before any row is seen, so that a part that gets no rows is still written, as an empty
  // table.
  for (const std::string& part : rules.partsOf(table)) parts[part] = container->create();
  for (const TextNode& source : sources) {
    if (!source.isList()) source.fail("a list of rows is wanted here");
    for (const TextNode& text : source.items) {
      const Ptr<Record> row = fromText(*list.record, text);
      // Asked of the text, because keyOf takes whatever number an integer field holds and could
      // not tell a missing ID from a written one.
      if (!text.find("ID")) text.fail("a row without an ID");
      const auto [known, isNew] = keys.emplace(idOf(*row), &text);
      if (!isNew) text.fail(concat("the ID of this row is that of ", known->second->place()));
      auto& part = parts[rules.partOf(table, keyOf(*row).GetRealID())];
      // The rules may send a row to a part that they did not list for the table.
      if (!part) part = container->create();
      list.put(*part, row);
    }
  }
  return parts;
}

/// The files of each table, by their names.
OrderedMap<std::string, List<std::string>> filesOfTables(const std::string& sources) {
  OrderedMap<std::string, List<std::string>> tables;
  List<std::string> files(FileStore::list(sources, true));
  // The order of the files becomes the order of the rows, so it must not depend on how the folder
  // is listed.
  files.sort();
  for (const std::string& file : files) {
    const std::string stem = file == kRules ? "" : stemOf(file, {".yaml", ".json"});
    // Both "ResTextList.yaml" and "ResTextList/a.yaml" come under "ResTextList": without a slash,
    // find gives npos and substr keeps the whole stem.
    if (!stem.empty()) tables[stem.substr(0, stem.find('/'))].add(concat(sources, "/", file));
  }
  return tables;
}

List<TextNode> parsed(const List<std::string>& paths) {
  List<TextNode> texts;
  for (const std::string& path : paths) texts.add(parseYaml(FileStore::read(path), path));
  return texts;
}

// Without a rules file the default rules hold.
SplitRules rulesOf(const std::string& sources) {
  const auto text = FileStore::tryRead(concat(sources, "/", kRules));
  return text ? SplitRules::parse(*text) : SplitRules();
}

void writeTable(const std::string& table, const List<TextNode>& texts, const SplitRules& rules,
                const std::string& package) {
  // All parts are built before the first is written, so a bad row leaves the files of this table
  // as they were.
  for (const auto& [part, rows] : partsOf(table, texts, rules))
    FileStore::write(partPath(package, part), GlobalCrypto::Encrypte(encode(*rows)));
}

/// The table that the part belongs to, itself when it is the only one.
std::string tableOf(const std::string& part, const SplitRules& rules) {
  // The name found this way is only a candidate. It counts when the rules list this very part for
  // it; otherwise the part is a table of its own.
  const std::string table = TableLoader::GetStructNameByFullName(part);
  const auto parts = rules.partsOf(table);
  return std::find(parts.begin(), parts.end(), part) == parts.end() ? part : table;
}

// Goes down through single and repeated records, since an unknown member may sit at any depth and
// would be lost in the text.
void refuseUnknown(const Record& record, const std::string& part) {
  if (!record.extension().empty())
    throw FormatError(concat(part, " has members of ", record.recordClass().name(), " that the schema does not know"));
  for (const RecordField& field : record.recordClass().fields()) {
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
  const RecordClass* container = TableLoader::ContainerOf(part);
  if (!container) throw FormatError(concat("the schema has no table for ", part));
  const Ptr<Record> table = decode(*container, GlobalCrypto::Decrypte(enciphered));
  refuseUnknown(*table, part);
  std::string text;
  for (const Object* row : container->field("list")->elements(*table))
    text += concat("- ", toJson(*static_cast<const Record*>(row)).write(), "\n");
  // Empty for a table without rows, so that the texts of several parts can simply be joined;
  // Unpack puts in the empty list at the end.
  return text;
}

}  // namespace

void TablePacker::Pack(const std::string& sources, const std::string& package) {
  const SplitRules rules = rulesOf(sources);
  if (const auto text = FileStore::tryRead(concat(sources, "/", kRules)))
    FileStore::write(package + kPackedRules, GlobalCrypto::Encrypte(GlobalCrypto::Compress(*text)));
  const auto tables = filesOfTables(sources);
  // Tables are written one after another: when a later one throws, the earlier ones are already in
  // the package.
  for (const auto& [table, files] : tables) writeTable(table, parsed(files), rules, package);
  const std::string wanted = concat(sources, "/", kWanted);
  for (const std::string& table : splitText(FileStore::tryRead(wanted).value_or(""), "\n", /*keepEmpty=*/false)) {
    // Lines with # are skipped, and a table that has files was written above. The empty list gives
    // writeTable the one source it needs.
    if (!table.starts_with('#') && !tables.contains(table))
      writeTable(table, {parseYaml("[]", wanted)}, rules, package);
  }
}

void TablePacker::PackWith(const std::string& sources, const std::string& table, const std::string& rows,
                           const std::string& package) {
  // A table without files starts from an empty list here and then consists of the added rows
  // alone.
  List<TextNode> texts = parsed(filesOfTables(sources)[table]);
  TextNode added = parseYaml(rows, "more rows of " + table);
  // Decodes the row first, so that IDs are compared by value and not by how they are spelled in
  // the text.
  const auto idIn = [&](const TextNode& text) {
    const RecordClass* container = TableLoader::ContainerOf(table);
    if (!container) text.fail(concat("the schema has no table ", table));
    return idOf(*fromText(*container->field("list")->record, text));
  };
  for (const TextNode& row : added.items) {
    const std::string id = idIn(row);
    // The old rows have to go before the new ones join them, as partsOf refuses an ID that comes
    // twice. Two added rows with the same ID are still refused.
    for (TextNode& text : texts) std::erase_if(text.items, [&](const TextNode& old) { return idIn(old) == id; });
  }
  texts.add(std::move(added));
  writeTable(table, texts, rulesOf(sources), package);
}

void TablePacker::Unpack(const std::string& package, const std::string& sources) {
  SplitRules rules;
  if (const auto packed = FileStore::tryRead(package + kPackedRules)) {
    // Undoes Pack in reverse order: the rules were compressed and then enciphered, while tables
    // are enciphered only.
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
  // A table without rows becomes "[]", because packing it again demands a list.
  for (const auto& [table, text] : texts)
    FileStore::write(concat(sources, "/", table, ".yaml"), text.empty() ? "[]\n" : text);
}

}  // namespace brelm
