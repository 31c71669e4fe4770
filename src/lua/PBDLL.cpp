/*
 * Translates between Lua tables and Protocol Buffers bytes, following descriptions that scripts
 * load at run time. `load` reads a descriptor set into a Messages map, which the three functions
 * of one opened module share. `encode` and `decode` look a message up there by its full name, so
 * `load` must have run before them. A Translator then walks the table or the bytes and calls
 * itself for embedded messages. The value at work lies on the top of the Lua stack, so each helper
 * has to push and pop exactly what its caller counts on.
 */
#include "lua/PBDLL.h"

#include <bit>
#include <lua5.4/lua.hpp>
#include <protozero/pbf_reader.hpp>
#include <protozero/pbf_writer.hpp>
#include <unordered_map>

#include "Ground.h"
#include "engine/base/Value.h"

namespace brelm {
namespace {

using protozero::data_view;
using protozero::pbf_reader;
using protozero::pbf_wire_type;
using protozero::pbf_writer;

/// Types of fields, as descriptor sets number them.
enum class Type {
  // readField casts the number in the descriptor straight to this type, so the order must stay as
  // it is: counting from Double = 1, Int32 is 5, Message 11 and SInt64 18.
  Double = 1,
  Float,
  Int64,
  UInt64,
  Int32,
  Fixed64,
  Fixed32,
  Bool,
  String,
  Group,
  Message,
  Bytes,
  UInt32,
  Enum,
  SFixed32,
  SFixed64,
  SInt32,
  SInt64
};
// Labels as the descriptor numbers them; the 1 that Field::rule starts with is an optional field.
constexpr int kRequired = 2, kRepeated = 3;
/// Messages embedded in one another deeper than this are refused.
constexpr int kDeepest = 100;

struct Message;

// For an embedded message `typeName` is its key in Messages. `initial` keeps the default as text,
// which pushInitial turns into a value of the field's type.
struct Field {
  std::string name, typeName, initial;
  int tag = 0, rule = 1;
  Type type = Type::Int32;

  bool isText() const { return type == Type::String || type == Type::Bytes; }
  // How a single value of this type is laid out. decode skips a field whose wire type differs from
  // this, except for packed lists, which come length-delimited whatever their items are.
  pbf_wire_type wireType() const {
    switch (type) {
      case Type::Double:
      case Type::Fixed64:
      case Type::SFixed64:
        return pbf_wire_type::fixed64;
      case Type::Float:
      case Type::Fixed32:
      case Type::SFixed32:
        return pbf_wire_type::fixed32;
      case Type::String:
      case Type::Bytes:
      case Type::Message:
        return pbf_wire_type::length_delimited;
      default:
        return pbf_wire_type::varint;
    }
  }
};

struct Message {
  std::string name;
  std::vector<Field> fields;
  /// Where the metatable of decoded tables lies in Lua's registry, once there is one.
  int metatable = 0;

  // Gives null for a number that the schema does not know, and decode then skips the field. The
  // pointer leads into `fields` and holds only while that vector is unchanged.
  const Field* find(uint32_t tag) const {
    const auto found = std::find_if(fields.begin(), fields.end(),
                                    [=](const Field& field) { return field.tag == static_cast<int>(tag); });
    return found == fields.end() ? nullptr : &*found;
  }
};

/// All messages that one environment knows, by their full names.
using Messages = std::unordered_map<std::string, Message>;

// ---- Descriptor sets

// The reader trusts its caller to ask for the type that is there.
constexpr uint32_t bytesAt(uint32_t tag) { return protozero::tag_and_type(tag, pbf_wire_type::length_delimited); }
constexpr uint32_t numberAt(uint32_t tag) { return protozero::tag_and_type(tag, pbf_wire_type::varint); }

// Number and wire type are compared together, so an entry with a known number but another wire
// type is skipped instead of misread.
Field readField(pbf_reader data) {
  Field field;
  while (data.next()) {
    switch (data.tag_and_type()) {
      case bytesAt(1):
        field.name = data.get_string();
        break;
      case numberAt(3):
        field.tag = data.get_int32();
        break;
      case numberAt(4):
        field.rule = data.get_enum();
        break;
      case numberAt(5):
        field.type = static_cast<Type>(data.get_enum());
        break;
      case bytesAt(6):
        // ".brelm.CSPackage" becomes "brelm.CSPackage", the way readMessage spells its keys.
        field.typeName = data.get_string().substr(1);  // begins with a dot
        break;
      case bytesAt(7):
        field.initial = data.get_string();
        break;
      default:
        data.skip();
    }
  }
  return field;
}

void readMessage(Messages& messages, const std::string& package, pbf_reader data, int depth = 0) {
  constexpr int kDeepest = 32;
  // The outermost message has depth 0, so 33 levels pass and the 34th is refused.
  if (depth > kDeepest) throw FormatError("descriptions of messages are nested too deep");
  Message message;
  // Nested descriptions wait until the loop is over: their names begin with the name of this
  // message, which may come after them in the bytes.
  std::vector<pbf_reader> nested;
  while (data.next()) {
    switch (data.tag_and_type()) {
      case bytesAt(1):
        message.name = package + data.get_string();
        break;
      case bytesAt(2):
        message.fields.push_back(readField(data.get_message()));
        break;
      case bytesAt(3):
        nested.push_back(data.get_message());
        break;
      default:
        data.skip();
    }
  }
  // Inside "brelm.Pack" a nested "Item" becomes "brelm.Pack.Item". This has to happen before the
  // move below takes the name away.
  for (const pbf_reader& inner : nested) readMessage(messages, message.name + ".", inner, depth + 1);
  messages[message.name] = std::move(message);
}

// Messages are collected first because the package may follow them in the bytes. "brelm" gives the
// prefix "brelm."; without a package the names get none.
void readFile(Messages& messages, pbf_reader data) {
  std::string package;
  std::vector<pbf_reader> found;
  while (data.next()) {
    if (data.tag_and_type() == bytesAt(2)) {
      package = data.get_string() + ".";
    } else if (data.tag_and_type() == bytesAt(4)) {
      found.push_back(data.get_message());
    } else {
      data.skip();
    }
  }
  for (const pbf_reader& message : found) readMessage(messages, package, message);
}

// ---- Values

/// A number as it stands in the message, for the script.
void pushNumber(lua_State* lua, Type type, uint64_t raw) {
  // Undoes the zigzag coding, which puts the sign into the lowest bit: 3 gives 1 ^ -1 = -2, and 4
  // gives 2 ^ 0 = 2.
  const auto zigzag = static_cast<int64_t>(raw >> 1) ^ -static_cast<int64_t>(raw & 1);
  switch (type) {
    case Type::Double:
      return lua_pushnumber(lua, std::bit_cast<double>(raw));
    case Type::Float:
      return lua_pushnumber(lua, std::bit_cast<float>(static_cast<uint32_t>(raw)));
    case Type::Bool:
      return lua_pushboolean(lua, raw != 0);
    case Type::Int32:
    case Type::Enum:
    case Type::SFixed32:
      // A negative Int32 arrives stretched to 64 bits, an SFixed32 with its upper half zero. The
      // low 32 bits alone give -1 for both.
      return lua_pushinteger(lua, static_cast<int32_t>(raw));
    case Type::UInt32:
    case Type::Fixed32:
      return lua_pushinteger(lua, static_cast<uint32_t>(raw));
    case Type::SInt32:
    case Type::SInt64:
      return lua_pushinteger(lua, zigzag);
    default:
      // Lua's integers are signed, so a UInt64 or Fixed64 from 2^63 upwards reads as negative:
      // 2^64 - 1 becomes -1.
      return lua_pushinteger(lua, static_cast<int64_t>(raw));
  }
}

/// Pushes the value that the field has when nobody has set it: nothing for a record.
void pushInitial(lua_State* lua, const Field& field) {
  // One such list serves all decoded tables of a message, so an item put into it would show up in
  // each of them. As it has no entries, every ordinary assignment ends in __newindex.
  if (field.rule == kRepeated) {
    lua_newtable(lua);
    lua_newtable(lua);
    lua_pushcfunction(lua, [](lua_State* l) { return luaL_error(l, "this empty list belongs to all messages"); });
    lua_setfield(lua, -2, "__newindex");
    lua_setmetatable(lua, -2);
  } else if (field.type == Type::String && field.rule != kRequired) {
    lua_pushlstring(lua, field.initial.data(), field.initial.size());
  } else if (field.isText() || field.type == Type::Message) {
    // Bytes, records and required strings read as nil, so that a script can tell they are missing.
    lua_pushnil(lua);
  } else if (field.type == Type::Bool) {
    lua_pushboolean(lua, field.initial == "true");
  } else if (lua_stringtonumber(lua, field.initial.c_str()) == 0) {
    // lua_stringtonumber pushes the number if it can read the text and pushes nothing if it
    // returns 0. The zero here keeps the count at exactly one value.
    pushNumber(lua, field.type, 0);
  }
}

// Leaves the metatable on the stack. It is built at first use and kept in the registry; a message
// that `load` replaces starts at 0 again and so gets one that fits its new fields.
void pushMetatable(lua_State* lua, Message& message) {
  if (message.metatable) {
    lua_rawgeti(lua, LUA_REGISTRYINDEX, message.metatable);
    return;
  }
  lua_newtable(lua);
  lua_newtable(lua);
  for (const Field& field : message.fields) {
    pushInitial(lua, field);
    lua_setfield(lua, -2, field.name.c_str());
  }
  lua_setfield(lua, -2, "__index");
  // luaL_ref pops what it stores, so a copy goes in and the original stays for the caller.
  lua_pushvalue(lua, -1);
  message.metatable = luaL_ref(lua, LUA_REGISTRYINDEX);
}

/// One function of the module at work, on the state and the messages of its environment.
class Translator {
 public:
  Translator(lua_State* lua, Messages& messages) : lua_(lua), messages_(messages) {}

  Message& message(const std::string& name) {
    const auto found = messages_.find(name);
    if (found == messages_.end()) throw KeyMissing("there is no message " + name);
    return found->second;
  }

  /// Pushes the table of a message.
  void decode(Message& message, pbf_reader data, int depth = 0) {
    enter(message, depth);
    lua_newtable(lua_);
    while (data.next()) {
      const Field* field = message.find(data.tag());
      // Numbers in a list may come one by one or packed, many in one length-delimited block, and
      // both forms are accepted. Texts and records are length-delimited anyway, so for them that
      // wire type means a single item.
      const bool isPacked = field && field->rule == kRepeated && !field->isText() && field->type != Type::Message &&
                            data.wire_type() == pbf_wire_type::length_delimited;
      if (!field || (!isPacked && data.wire_type() != field->wireType())) {
        data.skip();
      } else if (field->rule == kRepeated) {
        decodeItems(*field, data, isPacked, depth);
      } else {
        decodeOne(*field, data, depth);
        // A single field that comes twice keeps the last value; a second record replaces the first
        // as a whole.
        lua_setfield(lua_, -2, field->name.c_str());
      }
    }
    // Fields that did not come are not stored in the table; reading one goes through __index of
    // this metatable.
    pushMetatable(lua_, message);
    lua_setmetatable(lua_, -2);
  }

  /// Writes the table on the top of the stack.
  void encode(const Message& message, pbf_writer& out, int depth = 0) {
    enter(message, depth);
    if (!lua_istable(lua_, -1)) throw InvalidArgument(concat(message.name, " must be a table"));
    for (const Field& field : message.fields) {
      lua_pushstring(lua_, field.name.c_str());
      // The raw read passes by the metatable, so initial values of a decoded table are not
      // mistaken for fields that were set.
      lua_rawget(lua_, -2);
      if (field.rule != kRepeated) {
        if (!isOmitted(field)) encodeOne(message, field, out, depth);
      } else if (lua_istable(lua_, -1)) {
        // The list ends at its first nil: {7, 9, nil, 4} writes 7 and 9. Each item gets a tag of
        // its own, and the pop after the loop removes that nil.
        for (lua_Integer i = 1; lua_rawgeti(lua_, -1, i) != LUA_TNIL; ++i) {
          encodeOne(message, field, out, depth);
          lua_pop(lua_, 1);
        }
        lua_pop(lua_, 1);
      } else if (!lua_isnil(lua_, -1)) {
        refuse(message, field, "a list");
      }
      lua_pop(lua_, 1);
    }
  }

 private:
  void enter(const Message& message, int depth) {
    if (depth > kDeepest) throw FormatError(message.name + " is embedded too deep");
    // Lua grants a C function only 20 free slots, and each level of embedding leaves values on the
    // stack, so every level asks for its own room.
    luaL_checkstack(lua_, 8, "too many messages in one another");
  }

  // Pushes exactly one value for the caller to store. The wire type must have been checked before,
  // since the bytes are read here as the schema describes them.
  void decodeOne(const Field& field, pbf_reader& data, int depth) {
    if (field.type == Type::Message) return decode(message(field.typeName), data.get_message(), depth + 1);
    switch (field.wireType()) {
      case pbf_wire_type::length_delimited: {
        const data_view text = data.get_view();
        lua_pushlstring(lua_, text.data(), text.size());
        return;
      }
      case pbf_wire_type::fixed64:
        return pushNumber(lua_, field.type, data.get_fixed64());
      case pbf_wire_type::fixed32:
        return pushNumber(lua_, field.type, data.get_fixed32());
      default:
        return pushNumber(lua_, field.type, data.get_uint64());
    }
  }

  /// Appends to the list in the table on the top of the stack.
  void decodeItems(const Field& field, pbf_reader& data, bool isPacked, int depth) {
    lua_pushstring(lua_, field.name.c_str());
    // The list is made at its first item; later items find it again, even when other fields came
    // in between.
    if (lua_rawget(lua_, -2) == LUA_TNIL) {
      lua_pop(lua_, 1);
      lua_newtable(lua_);
      lua_pushvalue(lua_, -1);
      lua_setfield(lua_, -3, field.name.c_str());
    }
    // Counting goes on from what is there: after 7 and 9 the next item goes to index 3.
    auto next = static_cast<lua_Integer>(lua_rawlen(lua_, -1)) + 1;
    if (!isPacked) {
      decodeOne(field, data, depth);
      lua_rawseti(lua_, -2, next);
    } else {
      const data_view items = data.get_view();
      const char *at = items.data(), *end = at + items.size();
      while (at != end) {
        pushNumber(lua_, field.type, packedItem(field.wireType(), at, end));
        lua_rawseti(lua_, -2, next++);
      }
    }
    lua_pop(lua_, 1);
  }

  // Reads one item and moves `at` past it. A block that ends within an item throws: ten bytes of
  // Fixed32 give two items, then the two left over end the decoding.
  static uint64_t packedItem(pbf_wire_type type, const char*& at, const char* end) {
    if (type == pbf_wire_type::varint) return protozero::decode_varint(&at, end);
    const size_t size = type == pbf_wire_type::fixed64 ? 8 : 4;
    if (static_cast<size_t>(end - at) < size) throw protozero::end_of_buffer_exception();
    uint64_t raw = 0;
    // On a little-endian machine four bytes fill the low half of `raw`, which is where pushNumber
    // looks for them.
    std::memcpy(&raw, at, size);
    at += size;
    return raw;
  }

  /// Whether the value on the top need not be written.
  bool isOmitted(const Field& field) {
    const bool isRecord = field.isText() || field.type == Type::Message;
    // A required number or bool that is nil is not omitted: encodeOne writes it as 0 or false.
    if (lua_isnil(lua_, -1)) return isRecord || field.rule != kRequired;
    if (field.rule == kRequired || field.type == Type::Bytes || field.type == Type::Message) return false;
    // Only optional numbers, bools and strings get here, and items of lists never do. With an
    // initial value of 5, a 5 is left out but a 0 is written, as a reader would take the missing
    // field for 5.
    pushInitial(lua_, field);
    const bool isInitial = lua_rawequal(lua_, -1, -2);
    lua_pop(lua_, 1);
    return isInitial;
  }

  void encodeOne(const Message& owner, const Field& field, pbf_writer& out, int depth) {
    const auto tag = static_cast<protozero::pbf_tag_type>(field.tag);
    if (field.type == Type::Message) {
      // The length of the embedded message is settled when `inner` is destroyed, so nothing may be
      // written to `out` before that.
      pbf_writer inner(out, tag);
      return encode(message(field.typeName), inner, depth + 1);
    }
    if (field.isText()) {
      size_t size;
      // Lua counts numbers as strings here, so 12 is written as "12". The conversion changes the
      // copy on the stack, not the script's table.
      const char* text = lua_isstring(lua_, -1) ? lua_tolstring(lua_, -1, &size) : nullptr;
      if (!text) refuse(owner, field, "a string");
      return out.add_bytes(tag, text, size);
    }
    if (field.type == Type::Bool) return out.add_bool(tag, lua_toboolean(lua_, -1));
    // Nil gets this far only for a required number, and lua_tonumber makes it 0.
    if (!lua_isnil(lua_, -1) && !lua_isnumber(lua_, -1)) refuse(owner, field, "a number");
    const lua_Number number = lua_tonumber(lua_, -1);
    // Integers do not take the way through lua_Number, a double, which would round 2^53 + 1 to
    // 2^53.
    const int64_t integer = Value(lua_isinteger(lua_, -1) ? Value(lua_tointeger(lua_, -1)) : number).wholeNumber();
    switch (field.type) {
      case Type::Double:
        return out.add_double(tag, number);
      case Type::Float:
        return out.add_float(tag, static_cast<float>(number));
      case Type::Fixed64:
      case Type::SFixed64:
        return out.add_sfixed64(tag, integer);
      case Type::Fixed32:
      case Type::SFixed32:
        return out.add_fixed32(tag, static_cast<uint32_t>(integer));
      case Type::UInt32:
        return out.add_uint32(tag, static_cast<uint32_t>(integer));
      case Type::Int32:
      case Type::Enum:
        return out.add_int32(tag, static_cast<int32_t>(integer));
      case Type::SInt32:
      case Type::SInt64:
        // SInt32 can share the 64-bit call, as zigzag gives the same result for any value that
        // fits 32 bits: -2 becomes 3.
        return out.add_sint64(tag, integer);
      default:
        return out.add_int64(tag, integer);
    }
  }

  // Names the type of the value on the top of the stack, so the refused value must still lie
  // there.
  [[noreturn]] void refuse(const Message& message, const Field& field, const char* wanted) {
    throw InvalidArgument(
        concat(message.name, ".", field.name, " must be ", wanted, ", not a ", luaL_typename(lua_, -1)));
  }

  lua_State* lua_;
  Messages& messages_;
};

// ---- Functions of the module. The messages are their upvalue.

Messages& messagesOf(lua_State* lua) { return *static_cast<Messages*>(lua_touserdata(lua, lua_upvalueindex(1))); }

// The length comes from Lua, so bytes with zeros among them stay whole.
std::string text(lua_State* lua, int argument) {
  size_t size;
  const char* found = luaL_checklstring(lua, argument, &size);
  return {found, size};
}

/// Errors of C++ become errors of the script.
template <int (*function)(lua_State*)>
int guarded(lua_State* lua) {
  try {
    return function(lua);
  } catch (const std::exception& error) {
    // The text is copied to the Lua stack and raised only after the catch block, because
    // luaL_error does not return and the exception has to be destroyed first.
    lua_pushstring(lua, error.what());
  }
  return luaL_error(lua, "%s", lua_tostring(lua, -1));
}

int load(lua_State* lua) {
  // The readers only point into these bytes, so the copy must outlive them.
  const std::string bytes = text(lua, 1);
  Messages found;
  pbf_reader data(bytes);
  while (data.next(1, pbf_wire_type::length_delimited)) readFile(found, data.get_message());
  if (found.empty()) throw FormatError("these are no descriptions of messages");
  // Counts the messages of this set alone, nested ones included.
  lua_pushinteger(lua, static_cast<lua_Integer>(found.size()));
  // Known messages change only after the whole set has been read, so a malformed one leaves them
  // as they were. One of the same name is replaced.
  for (auto& [name, message] : found) messagesOf(lua)[name] = std::move(message);
  return 1;
}

int encode(lua_State* lua) {
  Translator translator(lua, messagesOf(lua));
  std::string bytes;
  pbf_writer out(bytes);
  // Drops surplus arguments and fills a missing one with nil, so that the table is on the top,
  // where the translator expects it.
  lua_settop(lua, 2);
  translator.encode(translator.message(text(lua, 1)), out);
  lua_pushlstring(lua, bytes.data(), bytes.size());
  return 1;
}

int decode(lua_State* lua) {
  Translator translator(lua, messagesOf(lua));
  size_t size;
  const char* bytes = luaL_checklstring(lua, 2, &size);
  // The reader points into Lua's own string, which stays alive as argument 2 during the call.
  translator.decode(translator.message(text(lua, 1)), pbf_reader(bytes, size));
  return 1;
}

}  // namespace

int PBDLL::LoadPB(lua_State* lua) {
  constexpr luaL_Reg kFunctions[] = {
      {"load", &guarded<load>}, {"encode", &guarded<encode>}, {"decode", &guarded<decode>}, {nullptr, nullptr}};
  luaL_newlibtable(lua, kFunctions);
  // The map lives in memory that Lua owns and frees without knowing C++, hence the placement new
  // here and the destructor call in __gc.
  new (lua_newuserdatauv(lua, sizeof(Messages), 0)) Messages();
  lua_newtable(lua);
  lua_pushcfunction(lua, [](lua_State* l) {
    std::destroy_at(static_cast<Messages*>(lua_touserdata(l, 1)));
    return 0;
  });
  lua_setfield(lua, -2, "__gc");
  lua_setmetatable(lua, -2);
  // Pops the map and makes it the one upvalue of all three functions, so it lives as long as any
  // of them.
  luaL_setfuncs(lua, kFunctions, 1);
  return 1;
}

}  // namespace brelm
