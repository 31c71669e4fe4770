#pragma once

struct lua_State;

namespace brelm {

/// The scripts' module "pb": Protocol Buffers messages as tables.
///
///   pb.load(descriptions)    makes the messages of a descriptor set known, tells how many there are
///   pb.encode(name, table)   the bytes of the message "brelm.CSPackage"
///   pb.decode(name, bytes)   a table with the fields that the bytes hold
///
/// A field that is not there reads as its initial value, and an empty list must be replaced before something is put
/// into it. Writing keeps to the rules of the schema: an optional number, bool or text only when it differs from its
/// initial value, a required number or bool always.
class PBDLL {
 public:
  /// Opens the module: leaves it on the stack and returns 1.
  static int LoadPB(lua_State* lua);
};

}  // namespace brelm
