#include "lua/Lua.h"

#include "core/systems/RegisterSystem.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/Transform.h"
#include "lua/CLuaSystemManager.h"
#include "lua/CSCallLua.h"
#include "lua/LuaUIEditorWindowConfig.h"
#include "lua/LuaValueInfo.h"
#include "lua/interface/WrapSys.h"
#include "tables/TableLoader.h"

namespace brelm {

void registerLua() {
  RegisterSystem<CLuaSys>();
  RegisterSystem<CLuaSystemManager>();

  TypeBuilder<CLuaSys>("CLuaSys")
      .staticProperty("Instance", &CLuaSys::Instance)
      .method("RegisterPBFlie", &CLuaSys::RegisterPBFlie);
  TypeBuilder<CLuaSystemManager>("CLuaSystemManager")
      .function("InitLuaTableDecodeFunc", &CLuaSystemManager::InitLuaTableDecodeFunc);
  TypeBuilder<LuaValueInfo>("LuaValueInfo")
      .field("name", &LuaValueInfo::name)
      .field("valueType", &LuaValueInfo::valueType)
      .field("valueStr", &LuaValueInfo::valueStr)
      .field("isValue", &LuaValueInfo::isValue);
  registerComponent<LuaUIEditorWindowConfig>("LuaUIEditorWindowConfig")
      .field("recrodNode_normalTrans", &LuaUIEditorWindowConfig::recrodNode_normalTrans)
      .field("recordNode_btnTab", &LuaUIEditorWindowConfig::recordNode_btnTab)
      .field("recordNode_scrollView", &LuaUIEditorWindowConfig::recordNode_scrollView)
      .field("recordNode_scrollViewChildItem", &LuaUIEditorWindowConfig::recordNode_scrollViewChildItem)
      .field("recordNode_clickItem", &LuaUIEditorWindowConfig::recordNode_clickItem);
  WrapSys::Register();
  TableLoader::ForLua().m_luaClearHandle = &CSCallLua::LuaTableSys_Clear;
}

}  // namespace brelm
