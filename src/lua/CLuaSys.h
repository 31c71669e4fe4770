#pragma once
#include <optional>
#include <set>
#include <unordered_map>

#include "core/systems/TCoreSystem.h"
#include "engine/script/ScriptFunction.h"
#include "engine/script/ScriptTable.h"

namespace engine {
class ScriptEnvironment;
}

namespace brelm {

/// The scripts of the game: their one environment, and how their files are found, read and run.
///
/// An error inside a script throws ScriptError at whoever ran it. After a release or a restart there is no environment:
/// what was held of it does nothing, and the operations here give none.
class CLuaSys : public TCoreSystem<CLuaSys>, public IUpdateable, public IResetable {
 public:
  CLuaSys();
  ~CLuaSys() override;

  // ---- As a core system
  void Init() override;
  void Update() override;
  /// A logout without a restart leaves the scripts as they are.
  void Reset() override {}
  void Release() override;
  /// Drops the environment during a soft restart.
  void RestartLuaEnv();

  /// None without an environment.
  const Ptr<ScriptEnvironment>& LuaEnv() const { return m_luaEnv; }
  const Ptr<ScriptTable>& Global();
  Ptr<ScriptTable> NewLuaTable();
  /// The same, and none also when this system is gone.
  static Ptr<ScriptTable> NewTableIfRunning();

  // ---- Files
  /// The plain text of a module's file; none, and a line in the log, when it cannot be read.
  std::optional<std::string> LoadFile(const std::string& filePath);
  /// The same as the loader of the environment, which may outlive this system.
  static MaybeText CustomLoader(const std::string& filePath);

  // ---- Running. The first result counts.
  Value DoString(std::string_view chunk, const std::string& chunkName = "chunk");
  /// Runs a module's file, every time.
  Value DoFile(const std::string& moduleName);
  void RequireFile(const std::string& moduleName) { GetRequireFile(moduleName); }
  Value GetRequireFile(const std::string& moduleName);
  /// The module of a window, trigger condition or trigger by its bare name.
  Value RequireWindowFile(const std::string& name);
  Value RequireConditionFile(const std::string& name);
  Value RequireSceneTriggerFile(const std::string& name);
  /// The name under which errors of a chunk appear: the last piece of a module's name with ".lua".
  static std::string GetChunkName(const std::string& chunkName);

  // ---- Reading, by paths with dots. What is missing or of another kind is none.
  Ptr<ScriptTable> GetGlobalTablePath(std::string_view path);
  template <class Signature>
  static Delegate<Signature> GetLuaFunction(const Ptr<ScriptTable>& table, std::string_view path) {
    return Convert<Delegate<Signature>>::from(table ? table->findFunction(path) : nullptr);
  }
  /// From the global table, also while there is no environment yet.
  template <class Signature>
  static Delegate<Signature> GetLuaFunctionGlobalPath(std::string_view path) {
    const Ptr<CLuaSys> self = InstanceIfExists();
    return GetLuaFunction<Signature>(self ? self->Global() : nullptr, path);
  }

  void LuaFullGC();
  /// The modules loaded so far, which only internal builds note.
  const std::set<std::string>& GetLuaFileCache() const { return m_luaFileCache; }
  /// Hands the message descriptions in a module file to the scripts' module "pb".
  int RegisterPBFlie(const std::string& moduleFileName);

  // ---- Languages, as any environment of scripts wants to know them
  /// Fills the global table LOCATION_TABLE.
  static void InjectionLuaLocation(ScriptEnvironment& environment);
  static void TellCurrentLanguage(ScriptEnvironment& environment);

 private:
  void OnLanguageChange();
  void DropEnvironment();

  Ptr<ScriptEnvironment> m_luaEnv;
  Ptr<ScriptTable> m_global;
  float m_tickInterval = 0;
  std::set<std::string> m_luaFileCache;
  /// Where the module of a window lies, as the scripts said when it was first asked for.
  std::unordered_map<std::string, std::string> m_luaWindowFilePath;
};

}  // namespace brelm
