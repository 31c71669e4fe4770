#pragma once
#include "records/RecordType.h"

namespace brelm {

/// Finds rows of the data tables.
class TableLoader : public Object {
 public:
  static Ptr<TableLoader> Instance();
  /// None when the table has no such row.
  Ptr<Record> GetEntry(int key, const char* table);
  /// The same with the table's container as its name: GetEntry<ResTextList>(51).
  template <class Table>
  auto GetEntry(int key) {
    using Row = typename decltype(Table::list)::value_type::element_type;
    return as<Row>(GetEntry(key, Table::kType.name().data()));
  }

  /// What the scripts want of the loader. Empty until they say so.
  struct LuaHandles {
    /// Takes the plain bytes of a table that only scripts read, its name and the name of its part.
    Delegate<void(const std::string& bytes, const std::string& table, const std::string& part)> m_callDecodeFuncHandle;
    Delegate<void()> m_luaCallPreloadGameTableHandle;
  };
  static LuaHandles& ForLua() { return processState<LuaHandles>(); }

  /// The language of the text tables.
  static int& LanguageID() { return processState<Language>().id; }

  /// Begins anew with the rules by which tables are split into parts.
  void InitConfigRule(bool isStart);
  /// Reads which tables are to be loaded whole at the start.
  void InitPreLoadConfig();
  /// Asks the scripts to load their tables.
  void PreloadLuaTable();
  /// Drops all tables and rules.
  void Release();

 private:
  struct Language {
    int id = 1;
  };
};

}  // namespace brelm
