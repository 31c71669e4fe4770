#include "battle/SceneBaseMonsterComponent.h"
#include "lua/CLuaSys.h"
#include "lua/CSCallLua.h"
#include "lua/CacheLuaVariable.h"
#include "lua/interface/WrapQuality.h"

namespace brelm {

void CacheLuaVariable::PreEndCreateSceneInit() { pending("CacheLuaVariable::PreEndCreateSceneInit"); }
int CacheLuaVariable::GetEnPworldMapType(const std::string&) {
  pending("CacheLuaVariable::GetEnPworldMapType");
  return -1;
}

void CLuaSys::Init() { pending("CLuaSys::Init"); }
void CLuaSys::LuaFullGC() { pending("CLuaSys::LuaFullGC"); }
Value CLuaSys::DoString(std::string_view, const std::string&) {
  pending("CLuaSys::DoString");
  return {};
}
Value CLuaSys::GetGlobalPath(const std::string&) {
  pending("CLuaSys::GetLuaFunctionGlobalPath");
  return {};
}

void CSCallLua::CallVoidMapFuncByName(std::string_view, std::string_view) {
  pending("CSCallLua::CallVoidMapFuncByName");
}
void CSCallLua::AddHintTips(const std::string&) { pending("CSCallLua::AddHintTips"); }
void CSCallLua::ShowPopupsWindow(const std::string&, const std::string&, const Delegate<void()>&,
                                 const Delegate<void()>&) {
  pending("CSCallLua::ShowPopupsWindow");
}
void CSCallLua::PopShareWindow(const std::string&, const Ptr<Texture>&) { pending("CSCallLua::PopShareWindow"); }
void CSCallLua::OnBackPressed() { pending("CSCallLua::OnBackPressed"); }
void CSCallLua::LuaTableSys_Clear() { pending("CSCallLua::LuaTableSys_Clear"); }
void CSCallLua::RestartMgr_Restart(bool) { pending("CSCallLua::RestartMgr_Restart"); }

void WrapQuality::EnableAntiAliasing(bool) { pending("WrapSys::EnableAntiAliasing"); }
void WrapQuality::EnableSkinRender(bool) { pending("WrapSys::EnableSkinRender"); }

}  // namespace brelm
