#include "engine/script/ClassBinder.h"

#include <lua5.4/lua.hpp>

#include "engine/script/Lenient.h"
#include "engine/script/ScriptError.h"
#include "engine/script/ScriptState.h"

namespace engine {
namespace {

/// What an object of a script holds of its C++ side. The mark tells it from the objects of Lua's own libraries.
///
/// It means one life of the object, as a LifePtr does: when a pool has taken that back, the script holds nothing.
struct Handle {
  const void* mark;
  Object* object;
  const TypeInfo* type;
  uint32_t life;

  bool hasEnded() const { return object->lifeNumber() != life; }
};
constexpr char kMark = 0;

/// Only a call asks whether it was given something that has gone: wherever else a script puts that, it is none.
Value argumentAt(ScriptState& state, lua_State* lua, int index) {
  return ClassBinder::hasEnded(lua, index) ? Value(make<Gone>()) : state.read(lua, index);
}

/// The arguments of a call as values, in place for as many as a call ever has.
class Arguments {
 public:
  Arguments(ScriptState& state, lua_State* lua, int first) {
    const int count = std::max(0, lua_gettop(lua) - first + 1);
    if (count > kMost) throw InvalidArgument("too many arguments");
    for (; count_ < count; ++count_) new (room_ + count_ * sizeof(Value)) Value(argumentAt(state, lua, first + count_));
  }
  ~Arguments() {
    for (const Value& value : std::span<const Value>(*this)) value.~Value();
  }
  Arguments(const Arguments&) = delete;
  void dropMisfits(std::span<const FitTest> parameters) {
    for (size_t i = 0; i < std::min<size_t>(parameters.size(), count_); ++i) {
      Value& value = reinterpret_cast<Value*>(room_)[i];
      if (parameters[i](value) != Fit::No) continue;
      // A number and its text still stand for each other, but not everything is true.
      if (!relax(value, parameters[i]) || value.kind() == Value::Kind::Bool) value = {};
    }
  }
  operator std::span<const Value>() const {
    return {reinterpret_cast<const Value*>(room_), static_cast<size_t>(count_)};
  }

 private:
  static constexpr int kMost = 32;
  alignas(Value) std::byte room_[kMost * sizeof(Value)];
  int count_ = 0;
};

const Handle* handleAt(lua_State* lua, int index) {
  if (lua_type(lua, index) != LUA_TUSERDATA || lua_rawlen(lua, index) != sizeof(Handle)) return nullptr;
  const auto* handle = static_cast<const Handle*>(lua_touserdata(lua, index));
  return handle->mark == &kMark ? handle : nullptr;
}

template <class T>
const T& upvalue(lua_State* lua) {
  return *static_cast<const T*>(lua_touserdata(lua, lua_upvalueindex(1)));
}

/// Runs what a script asked of C++ and gives the script its result, if there is to be one. An error becomes one of the
/// script: its text says where the script was, unless it came out of a script itself.
template <class F>
int serve(lua_State* lua, F&& work, bool hasResult = true) {
  ScriptState& state = ScriptState::of(lua);
  {
    const ScriptState::Entered entered(state, lua);
    try {
      state.push(lua, work(state));
      return hasResult;
    } catch (const ScriptError& error) {
      state.push(lua, error.thrown());
    } catch (const std::exception& error) {
      luaL_where(lua, 1);
      lua_pushstring(lua, error.what());
      lua_concat(lua, 2);
    }
  }
  return lua_error(lua);
}

int callStatic(lua_State* lua) {
  const auto& method = upvalue<MethodGroup>(lua);
  return serve(
      lua, [&](ScriptState& state) { return method.call(nullptr, Arguments(state, lua, 1)); }, method.hasResult());
}

int callLeniently(lua_State* lua) {
  const auto& method = upvalue<MethodGroup>(lua);
  const auto work = [&](ScriptState& state) {
    Arguments arguments(state, lua, 1);
    const MethodInfo& form = *method.forms()[0];
    if (method.forms().size() == 1 && form.defaults.empty()) arguments.dropMisfits(form.parameters());
    return method.call(nullptr, arguments);
  };
  return serve(lua, work, method.hasResult());
}

/// The object that a member is asked of.
const Handle& self(lua_State* lua) {
  const Handle* handle = handleAt(lua, 1);
  if (!handle || handle->hasEnded()) throw NullReference("the script's object is gone");
  return *handle;
}
Object& liveObject(const Handle& handle) {
  if (handle.object->isDead()) throwNullReference(typeid(*handle.object).name());
  return *handle.object;
}

/// The second upvalue is the class that has the method.
int callMethod(lua_State* lua) {
  const auto& method = upvalue<MethodGroup>(lua);
  const auto work = [&](ScriptState& state) {
    const auto& owner = *static_cast<const TypeInfo*>(lua_touserdata(lua, lua_upvalueindex(2)));
    const Handle* handle = handleAt(lua, 1);
    if (!handle || !handle->type || !handle->type->isA(owner)) {
      throw InvalidArgument(concat(method.fullName(), " wants its object first: object:", method.name(), "(...)"));
    }
    if (handle->hasEnded()) throwNullReference(typeid(*handle->object).name());
    return method.call(handle->object, Arguments(state, lua, 2));
  };
  return serve(lua, work, method.hasResult());
}

int callCallable(lua_State* lua) {
  return serve(lua, [lua](ScriptState& state) {
    const Handle* handle = handleAt(lua, lua_upvalueindex(1));
    return handle ? static_cast<Callable*>(handle->object)->call(Arguments(state, lua, 1)) : Value();
  });
}

const NamedMembers* namedMembers(const Handle& handle, const Value& name) {
  return handle.type && name.kind() == Value::Kind::Text ? handle.type->facet<NamedMembers>() : nullptr;
}

/// Reads a member: a method from the table of members, the value of a field, an item of a collection, or nil.
int readMember(lua_State* lua) {
  lua_pushvalue(lua, 2);
  const int found = lua_rawget(lua, lua_upvalueindex(1));
  if (found != LUA_TLIGHTUSERDATA && found != LUA_TNIL) return 1;
  return serve(lua, [lua, found](ScriptState& state) -> Value {
    const Handle& handle = self(lua);
    if (found != LUA_TNIL) return static_cast<const FieldInfo*>(lua_touserdata(lua, -1))->get(liveObject(handle));
    const Value key = state.read(lua, 2);
    if (const auto* members = namedMembers(handle, key)) return members->read(*handle.object, key.text());
    const auto* collection = dynamic_cast<const ValueCollection*>(handle.object);
    if (!collection) return {};
    return key == "Count" ? Value(collection->count()) : collection->at(key);
  });
}

/// The name of a member for messages. No script gets to say what it looks like: its error would jump over C++.
const char* memberName(lua_State* lua, int index) {
  const char* text = lua_tostring(lua, index);
  return text ? text : luaL_typename(lua, index);
}

template <class Field>
Value fitting(const Field& field, Value value, const char* owner, const std::string& name) {
  if (!field.set) throw InvalidOperation(concat(owner, ".", name, " cannot be written"));
  if (!relax(value, field.fit)) throw InvalidCast(concat(owner, ".", name, " cannot be ", kindName(value.kind())));
  return value;
}

int writeMember(lua_State* lua) {
  return serve(lua, [lua](ScriptState& state) -> Value {
    const Handle& handle = self(lua);
    const Value name = state.read(lua, 2);
    if (const auto* members = namedMembers(handle, name)) {
      members->write(*handle.object, name.text(), state.read(lua, 3));
      return {};
    }
    const FieldInfo* field =
        handle.type && name.kind() == Value::Kind::Text ? handle.type->field(name.text()) : nullptr;
    if (!field) throw KeyMissing(concat("there is no such field: ", memberName(lua, 2)));
    const Value value = fitting(*field, state.read(lua, 3), handle.type->shortName().c_str(), field->name);
    field->set(liveObject(handle), value);
    return {};
  });
}

int countItems(lua_State* lua) {
  return serve(lua, [lua](ScriptState&) -> Value {
    const auto* collection = dynamic_cast<const ValueCollection*>(self(lua).object);
    return collection ? collection->count() : 0;
  });
}

int describe(lua_State* lua) {
  return serve(lua, [lua](ScriptState&) -> Value {
    const Handle* handle = handleAt(lua, 1);
    if (!handle) return "(gone)";
    return concat(handle->type ? handle->type->shortName() : readableName(typeid(*handle->object).name()),
                  handle->object->isGone() || handle->hasEnded() ? " (gone)" : "");
  });
}

int describeClass(lua_State* lua) {
  lua_pushstring(lua, upvalue<TypeInfo>(lua).name().c_str());
  return 1;
}

int release(lua_State* lua) {
  // Other things that end may still reach the object, and find that it has no mark any more.
  if (auto* handle = const_cast<Handle*>(handleAt(lua, 1))) {
    handle->mark = nullptr;
    handle->object->release();
  }
  return 0;
}

const StaticFieldInfo* staticField(const TypeInfo* type, const std::string& name) {
  for (; type; type = type->base()) {
    if (const StaticFieldInfo* field = type->staticFields().get(name)) return field;
  }
  return nullptr;
}

int readStatic(lua_State* lua) {
  return serve(lua, [lua](ScriptState& state) -> Value {
    const Value name = state.read(lua, 2);
    const auto* field = name.kind() == Value::Kind::Text ? staticField(&upvalue<TypeInfo>(lua), name.text()) : nullptr;
    return field ? field->get() : Value();
  });
}

int writeStatic(lua_State* lua) {
  return serve(lua, [lua](ScriptState& state) -> Value {
    const auto& type = upvalue<TypeInfo>(lua);
    const std::string name = memberName(lua, 2);
    const StaticFieldInfo* field = staticField(&type, name);
    const StaticFieldInfo readOnly{};
    const Value value = fitting(field ? *field : readOnly, state.read(lua, 3), type.shortName().c_str(), name);
    field->set(value);
    return {};
  });
}

int construct(lua_State* lua) {
  return serve(lua, [lua](ScriptState& state) -> Value {
    const auto& type = upvalue<TypeInfo>(lua);
    const Ptr<MethodGroup>* maker = type.methods().get("new");
    if (maker) return maker->raw()->call(nullptr, Arguments(state, lua, 2));
    if (lua_gettop(lua) > 1) throw InvalidArgument(concat(type.shortName(), " takes no arguments"));
    return type.create();
  });
}

int findClass(lua_State* lua) {
  return serve(lua, [lua](ScriptState& state) -> Value {
    const Value name = state.read(lua, 2);
    const TypeInfo* type = name.kind() == Value::Kind::Text ? TypeRegistry::find(name.text()) : nullptr;
    if (!type) return {};
    // The table keeps the class, so that the next look finds it there.
    const Value found = toValue(type);
    lua_pushvalue(lua, 2);
    state.push(lua, found);
    lua_rawset(lua, 1);
    return found;
  });
}

void setFunction(lua_State* lua, const char* name, lua_CFunction function, const void* upvalue = nullptr) {
  lua_pushlightuserdata(lua, const_cast<void*>(upvalue));
  lua_pushcclosure(lua, function, 1);
  lua_setfield(lua, -2, name);
}

void pushMethod(lua_State* lua, const TypeInfo& owner, const MethodGroup& method) {
  lua_pushlightuserdata(lua, const_cast<MethodGroup*>(&method));
  lua_pushlightuserdata(lua, const_cast<TypeInfo*>(&owner));
  lua_pushcclosure(lua, !method.isStatic() ? &callMethod : owner.facet<Lenient>() ? &callLeniently : &callStatic, 2);
}

/// From the farthest base to the class itself, so that what comes later wins.
std::vector<const TypeInfo*> lineage(const TypeInfo* type) {
  std::vector<const TypeInfo*> result;
  for (; type; type = type->base()) result.insert(result.begin(), type);
  return result;
}

bool isOperator(const std::string& name) { return name.starts_with("__"); }

void pushHandle(lua_State* lua, Object& object, const TypeInfo* type) {
  auto* handle = static_cast<Handle*>(lua_newuserdatauv(lua, sizeof(Handle), 0));
  object.retain();
  *handle = {&kMark, &object, type, object.lifeNumber()};
}

}  // namespace

ClassBinder::ClassBinder(ScriptState& state) {
  lua_State* lua = state.lua();
  lua_newtable(lua);
  lua_newtable(lua);
  setFunction(lua, "__index", &findClass);
  lua_setmetatable(lua, -2);
  lua_setglobal(lua, "classes");
}

Object* ClassBinder::objectAt(lua_State* lua, int index) {
  if (lua_tocfunction(lua, index) == &callCallable) {
    lua_getupvalue(lua, index, 1);
    const Handle* callable = handleAt(lua, -1);
    lua_pop(lua, 1);
    return callable ? callable->object : nullptr;
  }
  const Handle* handle = handleAt(lua, index);
  return handle ? handle->object : nullptr;
}

bool ClassBinder::hasEnded(lua_State* lua, int index) {
  const Handle* handle = handleAt(lua, index);
  return handle && handle->hasEnded();
}

void ClassBinder::pushNew(lua_State* lua, Object& object) {
  if (auto* type = dynamic_cast<TypeInfo*>(&object)) return pushClass(lua, *type);
  const TypeInfo* type = TypeRegistry::nearest(object);
  pushHandle(lua, object, type);
  pushMetatable(lua, type);
  lua_setmetatable(lua, -2);
  if (dynamic_cast<Callable*>(&object)) lua_pushcclosure(lua, &callCallable, 1);
}

void ClassBinder::pushMetatable(lua_State* lua, const TypeInfo* type) {
  int& known = metatables_[type];
  if (known) {
    lua_rawgeti(lua, LUA_REGISTRYINDEX, known);
    return;
  }
  lua_newtable(lua);  // the metatable
  setFunction(lua, "__newindex", &writeMember);
  setFunction(lua, "__len", &countItems);
  setFunction(lua, "__gc", &release);
  setFunction(lua, "__tostring", &describe);
  lua_newtable(lua);  // the members
  for (const TypeInfo* owner : lineage(type)) {
    for (const auto& [name, method] : owner->methods()) {
      if (method->isStatic() && !isOperator(name)) continue;
      pushMethod(lua, *owner, *method);
      lua_setfield(lua, isOperator(name) ? -3 : -2, name.c_str());
    }
  }
  for (const FieldInfo* field : type ? type->fields() : std::vector<const FieldInfo*>()) {
    lua_pushlightuserdata(lua, const_cast<FieldInfo*>(field));
    lua_setfield(lua, -2, field->name.c_str());
  }
  lua_pushcclosure(lua, &readMember, 1);
  lua_setfield(lua, -2, "__index");
  // These functions trust their objects to be of this class: scripts must not lend them to others.
  lua_pushboolean(lua, false);
  lua_setfield(lua, -2, "__metatable");
  lua_pushvalue(lua, -1);
  known = luaL_ref(lua, LUA_REGISTRYINDEX);
}

void ClassBinder::pushClass(lua_State* lua, TypeInfo& type) {
  lua_newtable(lua);
  for (const TypeInfo* owner : lineage(&type)) {
    for (const auto& [name, value] : owner->constants()) {
      ScriptState::of(lua).push(lua, value);
      lua_setfield(lua, -2, name.c_str());
    }
    for (const auto& [name, method] : owner->methods()) {
      if (!method->isStatic() || isOperator(name)) continue;
      pushMethod(lua, *owner, *method);
      lua_setfield(lua, -2, name.c_str());
    }
  }
  lua_newtable(lua);  // the metatable
  setFunction(lua, "__index", &readStatic, &type);
  setFunction(lua, "__newindex", &writeStatic, &type);
  setFunction(lua, "__call", &construct, &type);
  setFunction(lua, "__tostring", &describeClass, &type);
  lua_setmetatable(lua, -2);
}

}  // namespace engine
