#pragma once
#include "Ground.h"

namespace engine {
template <class T>
class TypeBuilder;
class Value;
}  // namespace engine

namespace brelm {

class WrapSys;

/// What scripts need to deal with the system's objects at all.
class WrapBasics {
 public:
  static void Register(TypeBuilder<WrapSys>& wrapSys);

  /// True for none, for a destroyed scene object, component or asset, and for everything that is none of these.
  static bool ObjectIsNull(const Ptr<Object>& obj);
  /// Runs the text as a script without a name and gives its first result.
  static Value DoLuaString(const std::string& str);
};

}  // namespace brelm
