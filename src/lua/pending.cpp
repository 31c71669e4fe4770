#include "battle/SceneBaseMonsterComponent.h"
#include "lua/CSCallLua.h"
#include "lua/CacheLuaVariable.h"
#include "lua/interface/WrapQuality.h"

namespace brelm {

void CacheLuaVariable::PreEndCreateSceneInit() { pending("CacheLuaVariable::PreEndCreateSceneInit"); }
int CacheLuaVariable::GetEnPworldMapType(const std::string&) {
  pending("CacheLuaVariable::GetEnPworldMapType");
  return -1;
}

void CSCallLua::AddHintTips(const std::string&) { pending("CSCallLua::AddHintTips"); }
void CSCallLua::ShowPopupsWindow(const std::string&, const std::string&, const Delegate<void()>&,
                                 const Delegate<void()>&) {
  pending("CSCallLua::ShowPopupsWindow");
}
void CSCallLua::PopShareWindow(const std::string&, const Ptr<Texture>&) { pending("CSCallLua::PopShareWindow"); }
void CSCallLua::OnBackPressed() { pending("CSCallLua::OnBackPressed"); }
void CSCallLua::RestartMgr_Restart(bool) { pending("CSCallLua::RestartMgr_Restart"); }

void WrapQuality::EnableAntiAliasing(bool) { pending("WrapSys::EnableAntiAliasing"); }
void WrapQuality::EnableSkinRender(bool) { pending("WrapSys::EnableSkinRender"); }

void CSCallLua::SetGuildID(int32_t) { pending("CSCallLua::SetGuildID"); }
void CSCallLua::InitRankTypeMap() { pending("CSCallLua::InitRankTypeMap"); }
void CSCallLua::InitFightRankTypeMap(int32_t, int32_t, int32_t, int32_t, int32_t, int32_t) {
  pending("CSCallLua::InitFightRankTypeMap");
}

}  // namespace brelm
