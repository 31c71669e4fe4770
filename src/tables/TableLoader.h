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

  /// What the scripts want of the loader. Empty until they say so.
  struct LuaHandles {
    /// Takes the plain bytes of a table that only scripts read, its name and the name of its part.
    Delegate<void(const std::string& bytes, const std::string& table, const std::string& part)> m_callDecodeFuncHandle;
    Delegate<void()> m_luaCallPreloadGameTableHandle;
  };
  static LuaHandles& ForLua() { return processState<LuaHandles>(); }
};

}  // namespace brelm
