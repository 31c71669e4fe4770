#pragma once
#include <unordered_map>

#include "engine/base/TypeRegistry.h"

struct lua_State;

namespace engine {

class ScriptState;

/// Shows C++ objects and the registered classes to the scripts of one environment.
class ClassBinder {
 public:
  /// Makes the global table `classes`.
  explicit ClassBinder(ScriptState& state);

  /// Makes the value that will stand for the object: a function for what can be called, for a class a table of its
  /// static members, else an object with the members of its class.
  void pushNew(lua_State* lua, Object& object);
  /// The C++ object that a value of a script stands for, or nullptr.
  static Object* objectAt(lua_State* lua, int index);
  /// Whether it stands for an object's earlier life.
  static bool hasEnded(lua_State* lua, int index);

 private:
  /// Pushes the metatable for objects of the class; nullptr for those of no registered class.
  void pushMetatable(lua_State* lua, const TypeInfo* type);
  void pushClass(lua_State* lua, TypeInfo& type);

  std::unordered_map<const TypeInfo*, int> metatables_;
};

}  // namespace engine
