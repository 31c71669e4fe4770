#pragma once
#include <array>
#include <functional>
#include <typeindex>
#include <unordered_map>

#include "core/systems/TCoreSystem.h"
#include "engine/base/SharedLogic.h"
#include "lua/CLuaDelegates.h"
#include "lua/CLuaSys.h"
#include "lua/LuaName.h"

namespace brelm {

/// Runs the scripts' module GameManager inside the frame, and finds the functions of their systems for everybody who
/// calls scripts.
///
/// An error inside a script is logged in the frame's passes and at the release: the other systems have their turn all
/// the same. Elsewhere it reaches the caller.
class CLuaSystemManager : public TCoreSystem<CLuaSystemManager>,
                          public IUpdateable,
                          public IFixedUpdateable,
                          public ILateUpdateable {
 public:
  /// Receives the bytes, the table's name and the part's name of a table that only scripts read.
  using TableDecoder = Delegate<CLuaDelegates::byteArr_str_v>;

  CLuaSystemManager();

  // ---- As a core system
  /// Requires the module and calls its "Init". Logs an error when there is no environment of scripts.
  void Init() override { Start("Init"); }
  /// The same with "InitTest".
  void InitTest() { Start("InitTest"); }
  void Update() override;
  void FixedUpdate() override;
  void LateUpdate() override;
  /// Calls "Release" and forgets the scripts, but for the functions for windows and reloads: windows may end later.
  void Release() override;

  // ---- Functions of the scripts' systems

  /// The function at a path inside the system's table; empty when there is none now. `system` becomes the system's
  /// table: the one at the path of the name, or the instance that it keeps under "__InvokeInit".
  ///
  /// Functions are found once and kept until the release; each must always be asked for with the same signature. Throws
  /// KeyMissing when the scripts have no such system. While there are no scripts there is no function either.
  template <class Signature>
  const Delegate<Signature>& GetLuaSysFunction(const LuaName& systemName, const LuaName& functionName,
                                               Ptr<ScriptTable>* system = nullptr) {
    if constexpr (!std::is_void_v<typename std::function<Signature>::result_type>)
      SharedLogic::check("what the scripts say");
    const uint64_t key = systemName.hash * 31 + functionName.hash;
    const LuaFunction* known = FindKnown(key);
    if (known && known->system == systemName.text && known->name == functionName.text) [[likely]] {
      if (known->signature != typeid(Signature)) RefuseSignature(systemName, functionName);
      if (system) *system = known->table;
      return static_cast<Typed<Signature>*>(known->function.raw())->function;
    }
    static const Delegate<Signature> none;
    const Ptr<ScriptTable> table = FindSystem(systemName.text);
    if (system) *system = table;
    const Ptr<ScriptFunction> function = table ? table->findFunction(functionName.text) : nullptr;
    if (!function) return none;
    const auto typed = make<Typed<Signature>>(function->as<Signature>());
    m_luaFuncCache.insert_or_assign(key, LuaFunction{std::string(systemName.text), std::string(functionName.text),
                                                     typeid(Signature), table, typed});
    return typed.raw()->function;
  }

  /// The table of a system; none while there are no scripts. Throws KeyMissing when they have no such system.
  Ptr<ScriptTable> FindSystem(std::string_view name);

  /// Their scripts have ended.
  void ForgetFunctions();

  // ---- Windows and reloads

  /// Throws NullReference when the module lacks "DestoryWindow".
  void DestoryLuaWindow(const std::string& windowName) { m_destoryWindownFunc(windowName); }
  void ReloadLuaSys(const std::string& systemName, const std::string& systemType);
  void ReloadLuaWindow(const std::string& windowName);
  /// Throws NullReference when the module lacks "CheckAllNeedAlready".
  bool CheckAllLuaReqAlready();

  // ---- Tables that only the scripts read

  /// Called by the scripts: everything that the table loader hands over from now on goes to this decoder.
  static void InitLuaTableDecodeFunc(const TableDecoder& decoder);

 private:
  template <class Signature>
  struct Typed : Object {
    explicit Typed(Delegate<Signature> function) : function(std::move(function)) {}
    Delegate<Signature> function;
  };
  struct LuaFunction {
    std::string system, name;
    std::type_index signature;
    Ptr<ScriptTable> table;
    Ptr<Object> function;
  };

  /// Most calls repeat those of the frame before: they are found without a search.
  const LuaFunction* FindKnown(uint64_t key) {
    auto& [recentKey, recent] = m_recentFuncs[key % m_recentFuncs.size()];
    if (recent && recentKey == key) [[likely]]
      return recent;
    const auto found = m_luaFuncCache.find(key);
    if (found == m_luaFuncCache.end()) return nullptr;
    recentKey = key;
    return recent = &found->second;
  }

  void Start(const char* initFunction);
  template <class Signature>
  void Read(Delegate<Signature>& function, std::string_view name) const;
  [[noreturn]] static void RefuseSignature(const LuaName& systemName, const LuaName& functionName);

  Ptr<ScriptTable> m_scriptEnv;
  Delegate<CLuaDelegates::v_v> m_initFunc, m_lateUpdateFunc, m_releaseFunc;
  Delegate<CLuaDelegates::f_v> m_updateFunc, m_fixedUpdateFunc;
  Delegate<CLuaDelegates::s_v> m_destoryWindownFunc;
  Delegate<CLuaDelegates::o_o_v> m_reloadLuaSysFunc;
  Delegate<CLuaDelegates::o_v> m_reloadLuaWindowFunc;
  std::unordered_map<std::string, Ptr<ScriptTable>> m_luaSysCache;
  /// By the hash of both names; of two functions with the same hash only the latter is kept.
  std::unordered_map<uint64_t, LuaFunction> m_luaFuncCache;
  /// Into the cache above, and emptied with it.
  std::array<std::pair<uint64_t, const LuaFunction*>, 256> m_recentFuncs{};
};

}  // namespace brelm
