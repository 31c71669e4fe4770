#pragma once
#include "engine/base/Value.h"

namespace engine {

class ScriptFunction;
class ScriptState;

/// A table of a script, held from C++. Reading and writing respect its metatable.
///
/// Once its environment is gone it reads as empty and writing does nothing.
class ScriptTable : public ValueCollection {
 public:
  /// None when there is no such key.
  Value get(const Value& key) const;
  /// The value as a T. A missing text or object is none, but a missing number or bool throws KeyMissing, as a value
  /// of another kind throws InvalidCast.
  template <class T>
  T get(const Value& key) const {
    const Value value = get(key);
    if (Convert<T>::fit(value) == Fit::No) refuse(key, value, typeid(T).name());
    return Convert<T>::from(value);
  }
  /// The same, with a value that stands for a missing one.
  template <class T>
  T get(const Value& key, const T& otherwise) const {
    return get(key).isNone() ? otherwise : get<T>(key);
  }
  bool has(const Value& key) const { return !get(key).isNone(); }

  /// None removes the key.
  template <class T>
  void set(const Value& key, const T& value) {
    put(key, toValue(value));
  }

  /// The value at a path of names with dots between them, none when the path ends early.
  Value find(std::string_view path) const;
  /// The table or function at the path, or none.
  Ptr<ScriptTable> findTable(std::string_view path) const;
  Ptr<ScriptFunction> findFunction(std::string_view path) const;

  /// The last of the indices 1, 2, 3 ...
  int length() const;
  /// All entries, counted one by one.
  int count() const override;
  Value at(const Value& key) const override;
  /// The entries 1, 2, 3 ... first, then other numbers by size, then texts in alphabetical order, then the rest.
  void each(const Delegate<void(const Value& key, const Value& value)>& visit) const override;

  Ptr<ScriptTable> metatable() const;
  void setMetatable(const Ptr<ScriptTable>& metatable);

 private:
  friend class ScriptState;
  ScriptTable(ScriptState* state, int reference);
  ~ScriptTable() override;
  void put(const Value& key, const Value& value);
  [[noreturn]] static void refuse(const Value& key, const Value& found, const char* wanted);

  Ptr<ScriptState> state_;
  int reference_;
};

}  // namespace engine
