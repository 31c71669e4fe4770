#pragma once
#include <mutex>
#include <optional>
#include <unordered_map>
#include <unordered_set>

#include "tables/SplitRules.h"
#include "tables/TableRows.h"

namespace brelm {

/// The type of the rows in a table: of the elements in its container's `list`.
template <class Table>
using RowOf = typename decltype(Table::list)::value_type::element_type;

/// Finds the data tables and keeps their rows: GetEntry<ResDamageList>(51). Large tables are split, and only the part
/// that holds the wanted row is loaded. Errors are logged; the caller gets none.
///
/// From any thread. Rows are shared: nobody changes them, and they stay good after their table was dropped.
class TableLoader : public Object {
 public:
  static Ptr<TableLoader> Instance();
  TableLoader();

  // ---- Rows

  /// None when the table has no such row.
  template <class Table>
  Ptr<RowOf<Table>> GetEntry(const TableKey& key) {
    return static_cast<RowOf<Table>*>(GetEntry(key, Table::kType.name(), Table::kType).raw());
  }
  Ptr<Record> GetEntry(const TableKey& key, std::string_view tableName);

  /// All rows of the table, of every part that can be loaded.
  template <class Table>
  Rows<RowOf<Table>> GetTable() {
    LoadFullConfig(Table::kType.name());
    return Rows<RowOf<Table>>(GetTable(Table::kType.name()));
  }
  /// The rows that are there, after part 0 or, with a key, the part that may hold it was loaded if need be.
  Ptr<const TableRows> GetTable(std::string_view tableName, const TableKey* key = nullptr);

  /// Loads every part.
  void LoadFullConfig(std::string_view tableName);

  // ---- Forgetting

  template <class Table>
  void UnloadTable() {
    UnloadTable(Table::kType.name());
  }
  void UnloadTable(std::string_view tableName);
  void RemoveTable(std::string_view tableName) { UnloadTable(tableName); }
  /// The scripts are asked to drop their tables too, on the main thread.
  void UnLoadAllTable();
  /// Ends this loader with all that was read through it; the next `Instance` begins without rules.
  void Release();
  /// Changes with every release. Whoever keeps rows beside the loader forgets them then: another version of the tables
  /// may follow.
  static uint32_t Generation();

  // ---- Parts

  /// The part that holds the id of a row.
  std::string GetConfigNameByID(std::string_view tableName, double id) const;
  static std::string GetConfigNameByIndex(std::string_view tableName, int index) {
    return SplitRules::partName(std::string(tableName), index);
  }
  /// The type of the record that a table's file holds: it bears the name before the first underscore. nullptr when the
  /// schema has no such table.
  static const RecordClass* ContainerOf(std::string_view tableName);
  /// The table of a part.
  static std::string GetStructNameByFullName(std::string_view partName) {
    return std::string(partName.substr(0, partName.find("_s")));
  }

  // ---- Start-up. Main thread only

  /// Begins anew with the rules by which tables are split into parts.
  void InitConfigRule(bool isStart);
  /// Reads which tables are to be loaded whole at the start.
  void InitPreLoadConfig();
  /// Loads them, unless the device has little memory.
  void LoadAllTable();

  // ---- Files and languages

  /// A data file from the cache root or else the package. None, and a line in the log, when it cannot be read.
  std::optional<std::string> Load(const std::string& fileName, bool decipher) const;

  static int& LanguageID() { return processState<Language>().LanguageID; }
  /// Empty outside of a developer's editor.
  static std::string GetLanguageCode();

  // ---- Tables of the scripts, which read them by themselves. Main thread only

  /// What the scripts want of the loader.
  struct LuaHandles {
    /// Takes the plain bytes of one part, the table's name and the part's.
    Delegate<void(const std::string& bytes, const std::string& table, const std::string& part)> m_callDecodeFuncHandle;
    Delegate<void()> m_luaCallPreloadGameTableHandle;
    /// Drops the tables that the scripts have decoded.
    Delegate<void()> m_luaClearHandle;
  };
  static LuaHandles& ForLua() { return processState<LuaHandles>(); }

  /// Hands every part over, in order.
  void LoadFullConfigForLua(std::string_view tableName);
  void LoadLuaTable(const std::string& tableName, const std::string& partName);
  /// The scripts load their tables when they need them.
  void PreloadLuaTable() {}

 private:
  static constexpr const char* LanguageCodeLs[] = {"zh-CN", "zh-TW", "kr", "en", "vn", "th", "ar", "ir"};
  struct Language {
    int LanguageID = 0;
    std::string LanguageCode = LanguageCodeLs[0];
  };
  struct PreLoadConfig {
    std::vector<std::string> Table;
  };
  struct NameHash : std::hash<std::string_view> {
    using is_transparent = void;
  };
  using Names = std::unordered_set<std::string, NameHash, std::equal_to<>>;

  Ptr<Record> GetEntry(const TableKey& key, std::string_view tableName, const RecordClass& container);
  Ptr<const TableRows> GetTable(const RecordClass& container, std::string_view tableName, const TableKey* key);
  const Ptr<const TableRows>* Find(std::string_view tableName) const;
  bool InitCSharpTable(const std::string& partName, const std::string& tableName, const RecordClass& container);
  bool InitTable(const std::string& bytes, const std::string& tableName, const std::string& partName,
                 const RecordClass& container, int attempt);
  std::optional<std::string> LoadAndCache(const std::string& partName) const;

  const std::string m_persistPath, m_streamAssets;

  /// Guards all that follows.
  mutable std::recursive_mutex m_lock;
  std::unordered_map<std::string, Ptr<const TableRows>, NameHash, std::equal_to<>> m_systemMap;
  Names m_hasLoadTable, m_hasLoadFullTable;
  SplitRules m_rules;
  std::optional<PreLoadConfig> m_preLoadConfig;
};

}  // namespace brelm
