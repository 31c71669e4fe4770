#pragma once
#include "Ground.h"

namespace engine {
template <class T>
class TypeBuilder;
class Value;
}  // namespace engine

namespace brelm {

class WrapSys;

/// Whether an object of the system is still there, and Lua that comes as a text.
class WrapBasics {
 public:
  static void Register(TypeBuilder<WrapSys>& wrapSys);

  /// True for none, for a destroyed scene object, component or asset, and for everything that is none of these.
  static bool ObjectIsNull(const Ptr<Object>& obj);
  /// Runs the text as a script without a name and gives its first result.
  static Value DoLuaString(const std::string& str);
};

}  // namespace brelm
