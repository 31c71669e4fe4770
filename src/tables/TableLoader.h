#pragma once
#include "Ground.h"

namespace brelm {

/// Rows of the text and constants tables.
struct ResText : Object {
  MaybeText text;
};
using ResLocationText = ResText;
struct Constant : Object {
  double value = 0;
  MaybeText symbol;
};
struct ResTextList {
  using Row = ResText;
};
struct ResConstantList {
  using Row = Constant;
};

/// Finds rows of the data tables.
class TableLoader : public Object {
 public:
  static Ptr<TableLoader> Instance();
  /// None when the table has no such row.
  Ptr<Object> GetEntry(int key, const char* table);
  template <class List>
  Ptr<typename List::Row> GetEntry(int key) {
    return as<typename List::Row>(GetEntry(key, typeid(List).name()));
  }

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
