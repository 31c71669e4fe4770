/*
 * Hosts the launcher's script for as long as its component lives. onWake() creates the
 * environment, runs the module through CustomLoader and keeps the functions that it finds; the
 * later life-cycle calls pass on to these if they exist. onDestroy() lets go of the functions
 * first and of the environment a frame later.
 */
#include "update/launcher/VerUpdateUILauncher.h"

#include "core/files/FilePathTool.h"
#include "core/files/GlobalCrypto.h"
#include "core/settings/BrApplication.h"
#include "core/text/LocationManager.h"
#include "engine/device/FileStore.h"
#include "engine/scene/Clock.h"
#include "engine/scene/SceneObject.h"
#include "engine/script/ScriptEnvironment.h"
#include "engine/script/ScriptFunction.h"
#include "engine/script/ScriptTable.h"
#include "engine/ui/widgets/UiRoot.h"
#include "lua/CLuaSys.h"
#include "update/launcher/Launcher.h"

namespace brelm {

VerUpdateUILauncher::VerUpdateUILauncher() = default;
VerUpdateUILauncher::~VerUpdateUILauncher() = default;

// ---- The script's files

std::string VerUpdateUILauncher::GetFilePath(const std::string& fileName) {
  // For "VerUpdateLuaLauncher" the file is /Lua/VerUpdate/VerUpdateLuaLauncher.lua, looked for
  // under the cache path first and then taken from the streaming assets.
  const std::string file = concat("/Lua/VerUpdate/", fileName, ".lua"), updated = FilePathTool::CachePath() + file;
  return FileStore::isFile(updated) ? updated : BrApplication::streamingAssetsPath() + file;
}

MaybeText VerUpdateUILauncher::LoadFile(const std::string& filePath) {
  const auto bytes = FilePathTool::ReadFile(filePath);
  if (!bytes) return Log::plain("Read file failed! path : " + filePath), MaybeText();
  try {
    // The bytes are decrypted first and unpacked afterwards. An exception from either step ends in
    // the same empty result as a file that could not be read.
    return GlobalCrypto::Decompress(GlobalCrypto::Decrypte(*bytes));
  } catch (const std::exception&) {
    return Log::error("lua file decrypte error:" + filePath), MaybeText();
  }
}

// ---- Its life

void VerUpdateUILauncher::onWake() {
  luaEnv = make<ScriptEnvironment>();
  // Has to be there before LoadLauncherLua(), whose require finds the module through it.
  luaEnv->addLoader(&CustomLoader);
  const Ptr<ScriptTable> inheritance = luaEnv->newTable();
  // A name that scriptEnv lacks is read from the globals, while a plain assignment to a new name
  // stays in scriptEnv.
  inheritance->set("__index", luaEnv->globals());
  scriptEnv = luaEnv->newTable();
  scriptEnv->setMetatable(inheritance);
  scriptEnv->set("self", Ptr<Component>(this));
  CLuaSys::InjectionLuaLocation(*luaEnv);
  LocationManager::AddOnLuanguageChange(this, bind(this, &VerUpdateUILauncher::OnLanguageChange));

  LoadLauncherLua();
  // The lookups come after the module has run, since the script defines its functions only then.
  luaStart = scriptEnv->findFunction("start");
  // Converted to a typed delegate once, so that onFrame() needs no lookup.
  if (const auto update = scriptEnv->findFunction("update")) m_updateFunc = update->as<void(float)>();
  luaDestroy = scriptEnv->findFunction("destroy");
  luaOnDestroy = scriptEnv->findFunction("ondestroy");
  if (const Ptr<Object> awake = scriptEnv->findFunction("awake")) {
    const auto awakeDelegate = Convert<VerUpdateCSCallLuaDel::uo_v>::from(awake);
    awakeDelegate(object(), Launcher::GetLoadingIntroductionStr(), Launcher::GetLoadingIntroductionTextStr());
  }
}

void VerUpdateUILauncher::LoadLauncherLua() { luaEnv->run("require 'VerUpdateLuaLauncher'", "chunk"); }

void VerUpdateUILauncher::onStart() {
  if (luaStart) luaStart->invoke<void>();
}

void VerUpdateUILauncher::onFrame() {
  if (m_updateFunc) m_updateFunc(Clock::delta());
}

void VerUpdateUILauncher::DestroyAllUIs() {
  if (luaDestroy) luaDestroy->invoke<void>();
}

void VerUpdateUILauncher::OnLanguageChange() {
  // After onDestroy() there is no environment left to tell.
  if (luaEnv) CLuaSys::TellCurrentLanguage(*luaEnv);
}

void VerUpdateUILauncher::onDestroy() {
  // Comes first, while the environment and the other references still exist for the script to use.
  if (luaOnDestroy) guard([&] { luaOnDestroy->invoke<void>(); });
  luaStart = luaDestroy = luaOnDestroy = nullptr;
  m_updateFunc = nullptr;
  scriptEnv = nullptr;
  LocationManager::RemoveOnLuangeChange(this);
  // What goes together with this object may still call functions of the script.
  Ptr<ScriptEnvironment> environment = std::exchange(luaEnv, nullptr);
  const Ptr<SceneObject> root = SceneObject::find("UIRoot");
  // The routine runs on the UiRoot because this component is going away. Without that host the
  // local reference ends with this method.
  if (const auto host = root ? root->component<UiRoot>() : nullptr; host && environment)
    host->startRoutine(DisposeLater(std::move(environment)));
}

Routine VerUpdateUILauncher::DisposeLater(Ptr<ScriptEnvironment> environment) {
  co_yield nextFrame;
  // The exchange moves the reference into a temporary, so it is dropped right after the collection
  // and not kept until the routine itself is gone.
  std::exchange(environment, nullptr)->collectGarbage();
}

}  // namespace brelm
