#pragma once
#include "core/systems/ICoreSystem.h"
#include "lua/CLuaDelegates.h"
#include "lua/CLuaSys.h"

namespace brelm {

/// Base of a system whose work is done by one module of the scripts, "LuaSys.<name>". The module's functions see the
/// global names, and the system itself under the key "self.csobj".
class BaseLuaSystem : public Object, public IInitializeable, public IUpdateable {
 public:
  /// Logs an error when the module gives no table; the system then does nothing.
  void InitLuaFile(const std::string& moduleName);

  void Init() override;
  void OnInitFinished() override {}
  void Release() override;
  void Update() override;

  template <class Signature>
  Delegate<Signature> GetLuaFunction(std::string_view path) const {
    return CLuaSys::GetLuaFunction<Signature>(m_scriptEnv, path);
  }

 protected:
  std::string m_luaFileName;
  Ptr<ScriptTable> m_scriptEnv;
  Delegate<CLuaDelegates::o_v> m_initFunc, m_updateFunc, m_releaseFunc;
};

}  // namespace brelm
