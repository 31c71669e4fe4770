/*
 * Owns the script environment and everything that reaches it: `Init` builds it, with a loader that
 * reads and if needed decrypts script files, and the other methods run text, require modules or
 * look up tables in it. Many of them give an empty result while there is no environment. The
 * current language is kept in a global table of the scripts and renewed whenever it changes.
 */
#include "lua/CLuaSys.h"

#include "core/events/EventSys.h"
#include "core/files/FilePathTool.h"
#include "core/files/GlobalCrypto.h"
#include "core/logging/DebugBr.h"
#include "core/settings/Constants.h"
#include "core/text/LocationManager.h"
#include "engine/scene/Clock.h"
#include "engine/script/ScriptEnvironment.h"
#include "lua/CLuaSystemManager.h"
#include "lua/CacheLuaVariable.h"
#include "lua/PBDLL.h"
#include "lua/calls/BridgeCalls.h"
#include "tools/LogUIMgr.h"

namespace brelm {
namespace {

constexpr char LOCATION_TABLE[] = "LOCATION_TABLE";
constexpr char LUA_LANGUAGE_KEY[] = "CURRENT_LANGUAGE";
constexpr std::pair<const char*, LANGUAGE> kLanguages[] = {
    {"CHINESE", LANGUAGE::CHINESE},
    {"ENGLISH", LANGUAGE::ENGLISH},
    {"CHINESE_HK", LANGUAGE::CHINESE_HK},
    {"MAS", LANGUAGE::MAS},
};

}  // namespace

CLuaSys::CLuaSys() { SetExecuteOrder(SystemModuleType::Initializeable, -100); }
CLuaSys::~CLuaSys() = default;

void CLuaSys::Init() {
  m_luaEnv = make<ScriptEnvironment>();
  m_luaEnv->addLoader(&CustomLoader);
  m_luaEnv->addNativeModule("pb", &PBDLL::LoadPB);
  // Comes before any script has run, so that scripts find the language table from their first
  // line.
  InjectionLuaLocation(*m_luaEnv);
  // Hands over a way to look the function up and not the function itself, as no script has defined
  // it yet.
  EventSys::FindLuaFunction() = [] {
    return GetLuaFunctionGlobalPath<void(uint32_t, const Ptr<Object>&, const Ptr<Object>&)>("LuaEvent.HandleEvent");
  };
  LocationManager::AddOnLuanguageChange(this, bind(this, &CLuaSys::OnLanguageChange));
}

void CLuaSys::Update() {
  m_tickInterval += Clock::delta();
  // The excess is dropped, not carried over: with steps of 0.4 the sum reaches 1.2 at the third,
  // the environment ticks, and counting starts again at 0.
  if (m_tickInterval <= 1) return;
  m_tickInterval = 0;
  if (m_luaEnv) m_luaEnv->tick();
}

void CLuaSys::Release() { DropEnvironment(); }
void CLuaSys::RestartLuaEnv() { DropEnvironment(); }

// Lets go of what others hold from the environment first, then of the globals, and of the
// environment last. Afterwards there is none until `Init` runs again, also after `RestartLuaEnv`.
void CLuaSys::DropEnvironment() {
  LocationManager::RemoveOnLuangeChange(this);
  CacheLuaVariable::ForgetMapTypes();
  if (const auto& manager = CLuaSystemManager::InstanceIfExists()) manager->ForgetFunctions();
  m_luaWindowFilePath.clear();
  m_global = nullptr;
  m_luaEnv = nullptr;
}

const Ptr<ScriptTable>& CLuaSys::Global() {
  if (!m_global && m_luaEnv) m_global = m_luaEnv->globals();
  return m_global;
}

Ptr<ScriptTable> CLuaSys::NewLuaTable() { return m_luaEnv ? m_luaEnv->newTable() : nullptr; }
Ptr<ScriptTable> CLuaSys::NewTableIfRunning() { return InstanceIfExists() ? Instance()->NewLuaTable() : nullptr; }

// Static, because the loader is given only a path. Once the system is gone it answers with no
// text.
MaybeText CLuaSys::CustomLoader(const std::string& filePath) {
  const Ptr<CLuaSys> self = InstanceIfExists();
  auto text = self ? self->LoadFile(filePath) : std::nullopt;
  return text ? MaybeText(std::move(*text)) : MaybeText();
}

std::optional<std::string> CLuaSys::LoadFile(const std::string& filePath) {
  if (LogUIMgr::IsIntrannet() && !Constants::RELEASE()) {
    const bool hasSuffix = filePath.ends_with(".lua");
    // The ending has to go before the dots are replaced: "LuaSys.Bag.lua" becomes "LuaSys/Bag",
    // not "LuaSys/Bag/lua".
    m_luaFileCache.insert(replaceText(filePath.substr(0, filePath.size() - (hasSuffix ? 4 : 0)), ".", "/"));
  }
  bool needCry;
  // `needCry` has no value until `LuaPath` sets it, so it must not be read earlier.
  const std::string path = FilePathTool::LuaPath(filePath, needCry, !Constants::GameStart_Instance().RunWithEnLua());
  auto bytes = FilePathTool::ReadFile(path);
  if (!bytes) {
    DebugBr::LogError(concat("load lua file name:", path, " Error"));
    return std::nullopt;
  }
  if (!needCry) return bytes;
  // A text that can't be decrypted is logged and then reported like a missing file, so callers
  // have one case to check.
  try {
    return GlobalCrypto::Decompress(GlobalCrypto::Decrypte(*bytes));
  } catch (const std::exception& ex) {
    Log::error(concat("lua file decrypte error:", path, "\nex:", ex.what()));
    return std::nullopt;
  }
}

std::string CLuaSys::GetChunkName(const std::string& chunkName) {
  // "LuaSys.Bag" gives "Bag.lua". Without a dot, `rfind` returns `npos`, and adding 1 wraps it to
  // 0, which keeps the whole name.
  return chunkName == "chunk" ? "" : chunkName.substr(chunkName.rfind('.') + 1) + ".lua";
}

Value CLuaSys::DoString(std::string_view chunk, const std::string& chunkName) {
  return m_luaEnv ? m_luaEnv->run(chunk, GetChunkName(chunkName)) : Value();
}

Value CLuaSys::DoFile(const std::string& moduleName) {
  // Reads and runs the file anew at each call, unlike `GetRequireFile`, which leaves that to the
  // environment's `require`.
  const auto text = LoadFile(moduleName);
  if (!text) throw IoError(concat("the script ", moduleName, " cannot be loaded"));
  return DoString(*text, moduleName);
}

Value CLuaSys::GetRequireFile(const std::string& moduleName) {
  return m_luaEnv ? m_luaEnv->require(moduleName) : Value();
}

Value CLuaSys::RequireWindowFile(const std::string& name) {
  if (!m_luaEnv) return {};
  auto known = m_luaWindowFilePath.find(name);
  // The path of a window is asked for once per name and remembered until the environment is
  // dropped.
  if (known == m_luaWindowFilePath.end()) {
    known = m_luaWindowFilePath.emplace(name, "Window." + CSCallLua::GetUIWindowPath(name)).first;
  }
  return GetRequireFile(known->second);
}

Value CLuaSys::RequireConditionFile(const std::string& name) {
  return GetRequireFile("LuaSys.SceneTrigger.Conditions." + name);
}
Value CLuaSys::RequireSceneTriggerFile(const std::string& name) {
  return GetRequireFile("LuaSys.SceneTrigger.Triggers." + name);
}

Ptr<ScriptTable> CLuaSys::GetGlobalTablePath(std::string_view path) {
  return Global() ? Global()->findTable(path) : nullptr;
}

void CLuaSys::LuaFullGC() {
  if (m_luaEnv) m_luaEnv->collectGarbage();
}

int CLuaSys::RegisterPBFlie(const std::string& moduleFileName) {
  const auto descriptions = LoadFile(moduleFileName);
  if (!descriptions) throw IoError(concat("the message descriptions ", moduleFileName, " cannot be loaded"));
  return Convert<Ptr<ScriptTable>>::from(GetRequireFile("pb"))->findFunction("load")->invoke<int>(*descriptions);
}

void CLuaSys::InjectionLuaLocation(ScriptEnvironment& environment) {
  const auto location = environment.newTable(), names = environment.newTable(), numbers = environment.newTable();
  // The table is reachable before it is filled, which works because tables are shared by
  // reference; `TellCurrentLanguage` at the end finds it through the globals.
  environment.globals()->set(LOCATION_TABLE, location);
  for (const auto& [language, table] : LocationManager::GetLocationDic()) names->set(language, table);
  location->set("language_dic", names);
  for (const auto& [name, language] : kLanguages) numbers->set(name, language);
  location->set("LANGUAGE", numbers);
  TellCurrentLanguage(environment);
}

void CLuaSys::TellCurrentLanguage(ScriptEnvironment& environment) {
  const auto location = environment.globals()->findTable(LOCATION_TABLE);
  // Does nothing if the scripts have removed the table.
  if (location) location->set(LUA_LANGUAGE_KEY, LocationManager::GetCurrentLanguage());
}

void CLuaSys::OnLanguageChange() {
  if (m_luaEnv) TellCurrentLanguage(*m_luaEnv);
}

}  // namespace brelm
