/*
 * Registers two functions on WrapSys: a null test for system objects, and the running of Lua text
 * through CLuaSys.
 */
#include "lua/interface/WrapBasics.h"

#include "engine/assets/Asset.h"
#include "engine/base/TypeRegistry.h"
#include "engine/scene/SceneObject.h"
#include "lua/CLuaSys.h"
#include "lua/interface/WrapSys.h"

namespace brelm {

void WrapBasics::Register(TypeBuilder<WrapSys>& wrapSys) {
  wrapSys.function("ObjectIsNull", &ObjectIsNull).function("DoLuaString", &DoLuaString);
}

bool WrapBasics::ObjectIsNull(const Ptr<Object>& obj) {
  // One successful cast makes it false; a boxed text fails all three and counts as null.
  return !as<SceneObject>(obj) && !as<Component>(obj) && !as<Asset>(obj);
}

Value WrapBasics::DoLuaString(const std::string& str) { return CLuaSys::Instance()->DoString(str); }

}  // namespace brelm
