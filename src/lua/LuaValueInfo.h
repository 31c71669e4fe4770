#pragma once
#include "Ground.h"

namespace brelm {

/// One line of the developer's view into the scripts' values.
struct LuaValueInfo : Object {
  std::string name, valueType, valueStr;
  bool isValue = false;
};

struct SearchValueInfo {
  Ptr<Object> value;
  std::string key;
  Ptr<LuaValueInfo> luaValueInfo;
};

}  // namespace brelm
