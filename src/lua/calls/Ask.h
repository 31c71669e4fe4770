#pragma once
#include <optional>

#include "lua/CLuaSystemManager.h"

/// What the definitions of the catalogue are made of. Only they include it.
namespace brelm::CSCallLua {

using namespace CLuaDelegates;

template <class Signature>
struct Parts;
template <class R, class... P>
struct Parts<R(P...)> {
  using Result = R;
  static constexpr size_t count = sizeof...(P);
};
template <class Signature>
using ResultOf = typename Parts<Signature>::Result;

/// Hands the function of the scripts to `use`, with the system's table before the arguments if it is a method: its
/// signature then has one parameter more. Nothing happens when the scripts have none of that name or are not there.
///
/// Whoever calls them is in the middle of something of his own, on one client of a shared battle perhaps. So what they
/// raise is logged here, and he goes on.
template <class Signature, class Use, class... A>
void CallScripts(const LuaName& system, const LuaName& function, const Use& use, const A&... arguments) {
  const Ptr<CLuaSystemManager>& lua = CLuaSystemManager::InstanceIfExists();
  if (!lua) return;
  guard([&] {
    if constexpr (Parts<Signature>::count > sizeof...(A)) {
      Ptr<ScriptTable> self;
      const auto& found = lua->GetLuaSysFunction<Signature>(system, function, &self);
      if (found) use([&] { return found(self, arguments...); });
    } else {
      const auto& found = lua->GetLuaSysFunction<Signature>(system, function);
      if (found) use([&] { return found(arguments...); });
    }
  });
}

/// The result of a function of the scripts, or what was handed in when there is none, or it fails.
template <class Signature, class... A>
ResultOf<Signature> Ask(const LuaName& system, const LuaName& function, ResultOf<Signature> answer,
                        const A&... arguments) {
  const auto take = [&](const auto& call) { answer = call(); };
  CallScripts<Signature>(system, function, take, arguments...);
  return answer;
}

/// The same where no result is wanted.
template <class Signature, class... A>
void Tell(const LuaName& system, const LuaName& function, const A&... arguments) {
  const auto run = [](const auto& call) { call(); };
  CallScripts<Signature>(system, function, run, arguments...);
}

/// The same for a table; any other result is none.
template <class Signature, class... A>
Ptr<ScriptTable> AskTable(const LuaName& system, const LuaName& function, const A&... arguments) {
  return as<ScriptTable>(Ask<Signature>(system, function, nullptr, arguments...));
}

/// The table that stands for a system.
inline Ptr<ScriptTable> SystemTable(std::string_view system) {
  return CLuaSystemManager::Instance()->FindSystem(system);
}

/// The fields of a table, to be read into a record: `{.level = fields["level"]}`. One that is missing reads as 0, false
/// or none, and so do all fields of a missing table; one of another kind as well, with an error in the log.
class Fields {
 public:
  explicit Fields(Ptr<ScriptTable> table) : table_(std::move(table)) {}

  class Field {
   public:
    Field(const Ptr<ScriptTable>& table, Value key) : table_(table), key_(std::move(key)) {}
    template <class T>
    operator T() const {
      T value{};
      if (table_) guard([&] { value = table_->get<T>(key_, T()); });
      return value;
    }

   private:
    const Ptr<ScriptTable>& table_;
    Value key_;
  };
  Field operator[](Value key) const { return {table_, std::move(key)}; }
  /// The table in a field; anything else is none.
  Ptr<ScriptTable> Table(const Value& key) const { return table_ ? as<ScriptTable>(boxed(table_->get(key))) : nullptr; }
  explicit operator bool() const { return bool(table_); }

 private:
  Ptr<ScriptTable> table_;
};

/// Calls `visit` with each table among the entries 1 to `count`.
template <class Visit>
void EachTable(const Ptr<ScriptTable>& list, int count, Visit visit) {
  const Fields entries(list);
  for (int i = 1; entries && i <= count; ++i) {
    if (const Ptr<ScriptTable> entry = entries.Table(i)) visit(entry);
  }
}

/// The entries 1 to `count` as numbers; a missing one is 0.
List<int> Numbers(const Ptr<ScriptTable>& list, int count);
/// The same for a table that says itself how many it has: {count = 2, data = {7, 9}}.
std::optional<List<int>> CountedList(const Ptr<ScriptTable>& table);

}  // namespace brelm::CSCallLua
