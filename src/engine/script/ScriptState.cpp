#include "engine/script/ScriptState.h"

#include <lua5.4/lua.hpp>

#include "engine/script/ClassBinder.h"
#include "engine/script/ScriptFunction.h"
#include "engine/script/ScriptTable.h"

namespace engine {
namespace {

/// A coroutine or a foreign object of a script: C++ can only hand it on.
class ScriptThing : public Object {};

/// A value as text. Only for protected calls: scripts may give a value a conversion of its own, and that may raise.
int describe(lua_State* lua) {
  luaL_tolstring(lua, 1, nullptr);
  return 1;
}

}  // namespace

ScriptState::ScriptState() : main_(luaL_newstate()), lua_(main_) {
  if (!main_) throw InvalidOperation("there is no memory for scripts");
  *static_cast<ScriptState**>(lua_getextraspace(main_)) = this;
  lua_newtable(main_);
  lua_newtable(main_);
  lua_pushstring(main_, "v");
  lua_setfield(main_, -2, "__mode");
  lua_setmetatable(main_, -2);
  objects_ = luaL_ref(main_, LUA_REGISTRYINDEX);
  lua_newtable(main_);
  holders_ = luaL_ref(main_, LUA_REGISTRYINDEX);
  classes_ = std::make_unique<ClassBinder>(*this);
}

ScriptState::~ScriptState() {
  if (main_) lua_close(main_);
}

ScriptState& ScriptState::of(lua_State* lua) { return **static_cast<ScriptState**>(lua_getextraspace(lua)); }

ScriptState::Visit::Visit(ScriptState& state) : state_(state), lua_(state.lua_), top_(lua_ ? lua_gettop(lua_) : 0) {
  ++state_.running_;
}

ScriptState::Visit::~Visit() {
  if (lua_) lua_settop(lua_, top_);
  state_.endVisit();
}

void ScriptState::close() {
  closing_ = true;
  lua_ = nullptr;
  if (running_ > 0) {
    if (main_) self_ = this;
    return;
  }
  const Ptr<ScriptState> self = this;
  self_ = nullptr;
  ++running_;  // What ends with the Lua state may still try to visit it.
  if (main_) lua_close(std::exchange(main_, nullptr));
  held_.clear();
  --running_;
}

void ScriptState::push(lua_State* lua, const Value& value) {
  switch (value.kind()) {
    case Value::Kind::Integer:
      return lua_pushinteger(lua, value.integer());
    case Value::Kind::Number:
      return lua_pushnumber(lua, value.number());
    case Value::Kind::Bool:
      return lua_pushboolean(lua, value.boolean());
    case Value::Kind::Text:
      lua_pushlstring(lua, value.text().data(), value.text().size());
      return;
    case Value::Kind::Object:
      return pushObject(lua, value.objectOrNull());
    case Value::Kind::None:
      return lua_pushnil(lua);
  }
}

void ScriptState::pushObject(lua_State* lua, Object* object) {
  lua_rawgeti(lua, LUA_REGISTRYINDEX, objects_);
  if (lua_rawgetp(lua, -1, object) == LUA_TNIL || ClassBinder::hasEnded(lua, -1)) {
    lua_pop(lua, 1);
    const Value plain = unboxed(Ptr<Object>(object));
    if (plain.kind() == Value::Kind::Object) {
      classes_->pushNew(lua, *object);
      if (lua_istable(lua, -1)) {
        lua_pushvalue(lua, -1);
        tie(lua, object, luaL_ref(lua, LUA_REGISTRYINDEX));
      } else {
        lua_pushvalue(lua, -1);
        lua_rawsetp(lua, -3, object);
      }
    } else {
      push(lua, plain);
    }
  }
  lua_remove(lua, -2);
}

Value ScriptState::read(lua_State* lua, int index) {
  if (lua_isinteger(lua, index)) return lua_tointeger(lua, index);
  switch (lua_type(lua, index)) {
    case LUA_TNONE:
    case LUA_TNIL:
      return {};
    case LUA_TBOOLEAN:
      return lua_toboolean(lua, index) != 0;
    case LUA_TNUMBER:
      return lua_tonumber(lua, index);
    case LUA_TSTRING: {
      size_t size;
      const char* text = lua_tolstring(lua, index, &size);
      return std::string(text, size);
    }
    default:
      if (ClassBinder::hasEnded(lua, index)) return {};
      if (Object* object = ClassBinder::objectAt(lua, index)) return Ptr<Object>(object);
      return hold(lua, index);
  }
}

Ptr<Object> ScriptState::hold(lua_State* lua, int index) {
  index = lua_absindex(lua, index);
  lua_rawgeti(lua, LUA_REGISTRYINDEX, holders_);
  lua_pushvalue(lua, index);
  lua_rawget(lua, -2);
  Ptr<Object> holder = static_cast<Object*>(lua_touserdata(lua, -1));
  lua_pop(lua, 2);
  if (holder.raw()) return holder;

  if (held_.size() >= sweepAt_) releaseUnused();
  lua_pushvalue(lua, index);
  const int reference = luaL_ref(lua, LUA_REGISTRYINDEX);
  if (lua_istable(lua, index)) {
    holder = Ptr<Object>(new ScriptTable(this, reference));
  } else if (lua_isfunction(lua, index)) {
    holder = Ptr<Object>(new ScriptFunction(this, reference));
  } else {
    holder = make<ScriptThing>();
  }
  tie(lua, holder, reference);
  return holder;
}

void ScriptState::tie(lua_State* lua, Ptr<Object> object, int reference) {
  lua_rawgeti(lua, LUA_REGISTRYINDEX, holders_);
  lua_rawgeti(lua, LUA_REGISTRYINDEX, reference);
  lua_pushlightuserdata(lua, object.raw());
  lua_rawset(lua, -3);
  lua_rawgeti(lua, LUA_REGISTRYINDEX, objects_);
  lua_rawgeti(lua, LUA_REGISTRYINDEX, reference);
  lua_rawsetp(lua, -2, object.raw());
  lua_pop(lua, 2);
  held_.push_back({std::move(object), reference});
}

void ScriptState::releaseUnused() {
  const Visit lua(*this);
  if (!lua) return;
  lua_rawgeti(lua, LUA_REGISTRYINDEX, objects_);
  lua_rawgeti(lua, LUA_REGISTRYINDEX, holders_);
  std::erase_if(held_, [&](const Held& held) {
    if (held.object.raw()->referenceCount() > 1) return false;
    lua_pushnil(lua);
    lua_rawsetp(lua, -3, held.object.raw());
    lua_rawgeti(lua, LUA_REGISTRYINDEX, held.reference);
    lua_pushnil(lua);
    lua_rawset(lua, -3);
    luaL_unref(lua, LUA_REGISTRYINDEX, held.reference);
    return true;
  });
  sweepAt_ = std::max<size_t>(1024, held_.size() * 2);
}

int ScriptState::noteCalls(lua_State* lua) {
  luaL_traceback(lua, lua, nullptr, 1);
  of(lua).calls_ = lua_tostring(lua, -1);
  lua_pop(lua, 1);
  return 1;
}

Value ScriptState::call(int function, std::span<const Value> arguments) {
  // Everything that C++ tells a script goes through here, so this is a visit without its conveniences. A C function
  // always finds room for some values on Lua's stack.
  constexpr int kRoom = LUA_MINSTACK / 2;
  lua_State* lua = lua_;
  if (!lua) return {};
  const int count = static_cast<int>(arguments.size());
  if (count > kRoom && !lua_checkstack(lua, count + kRoom)) throw InvalidArgument("too many arguments");
  ++running_;
  lua_pushcfunction(lua, &noteCalls);
  lua_rawgeti(lua, LUA_REGISTRYINDEX, function);
  for (const Value& argument : arguments) {
    if (argument.kind() == Value::Kind::Integer) {
      lua_pushinteger(lua, argument.integer());
    } else {
      push(lua, argument);
    }
  }
  if (lua_pcall(lua, count, 1, -count - 2) != LUA_OK) [[unlikely]] {
    const ScriptError error = takeError(lua);
    lua_pop(lua, 1);
    endVisit();
    throw error;
  }
  Value result = lua_isinteger(lua, -1) ? Value(lua_tointeger(lua, -1)) : read(lua, -1);
  lua_settop(lua, -3);
  endVisit();
  return result;
}

void ScriptState::call(lua_State* lua, int arguments, int results) {
  const int handler = lua_gettop(lua) - arguments;
  lua_pushcfunction(lua, &noteCalls);
  lua_insert(lua, handler);
  if (lua_pcall(lua, arguments, results, handler) != LUA_OK) throw takeError(lua);
  lua_remove(lua, handler);
}

ScriptError ScriptState::takeError(lua_State* lua) {
  const Value thrown = read(lua, -1);
  if (thrown.kind() != Value::Kind::Text) {
    lua_pushcfunction(lua, &describe);
    lua_insert(lua, -2);
    lua_pcall(lua, 1, 1, 0);
  }
  const char* text = lua_tostring(lua, -1);
  const std::string message = text ? text : "an error without a text";
  lua_pop(lua, 1);
  return ScriptError(message, std::exchange(calls_, {}), thrown);
}

}  // namespace engine
