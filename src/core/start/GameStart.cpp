#include "core/start/GameStart.h"

#include "core/files/GlobalCrypto.h"
#include "core/files/SmallPkgFolder.h"
#include "core/logging/Debugger.h"
#include "core/settings/BrApplication.h"
#include "core/systems/ByName.h"
#include "engine/data/Cipher.h"
#include "engine/data/Json.h"
#include "engine/device/CodePatches.h"
#include "engine/device/FileStore.h"
#include "engine/device/Preferences.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"

namespace brelm {
namespace {

constexpr char kMayPatchKey[] = "CAN_QORV_UPDATE_1_7_0";
constexpr char kVersionKey[] = "BRELM_PACKAGE_VERSION";
constexpr char kBuildKey[] = "BRELM_BUILD_NUMBER";

/// Of Constants, in the order of the fields in lockStepDebug.cfg.
constexpr const char* kLockStepSwitches[] = {"ENABLE_LOCKSTEP_LOG", "ENABLE_STACK_INFO", "ENABLE_ASYNC_ACTOR_DEATH"};

/// What updates have brought for an older package.
constexpr const char* kCacheFolders[] = {"Table", "AssetBundle",   "morva",        "Lua",        "MapFile",     "Json",
                                         "video", "mergeTextures", "ColliderData", "TempUpdate", "AllResources"};
constexpr const char* kCacheFiles[] = {"/assets_md5.json", "/version_1_5.brelm"};

std::string writable(std::string_view path) { return BrApplication::persistentDataPath() + std::string(path); }

/// A file of the package.
std::string ReadStreamFile(std::string_view name) {
  const std::string path = concat(BrApplication::streamingAssetsPath(), "/", name);
  // There the package lies inside an archive, which has nothing to say about a missing file.
  if (BrApplication::platform() == Platform::Android) return FileStore::tryRead(path).value_or("");
  return FileStore::read(path);
}

std::string ReadLocalVersion(std::string_view name) { return trimText(replaceText(ReadStreamFile(name), "\n", "")); }

void DeleteDic(std::string_view name) {
  guard([&] { FileStore::remove(writable(concat("/", name))); });
}

/// Its files come before the package's own, so it goes also where a whole package follows on a small one.
void DeleteSmallPkgCache() {
  FileStore::remove(writable("/streamming_pkg.json"));
  DeleteDic(kSmallPkgFolder);
}

/// Whether the resource list of the last update vouches for the file. Its values read "<size>_<md5>".
bool isListed(const std::string& relativePath, std::string_view bytes) {
  const auto list = FileStore::tryRead(writable("/assets_md5.json"));
  if (!list) return false;
  bool matches = false;
  guard([&] {
    const Json digests = Json::parse(*list, "assets_md5.json");
    const Json* entry = digests.find(relativePath);
    if (!entry) entry = digests.find("/" + relativePath);
    matches = entry && entry->plainText().ends_with("_" + Cipher::hex(Cipher::md5(bytes)));
  });
  return matches;
}

Ptr<Object> service(const std::string& name) { return ByName::GetBaseProperty(name, "Instance").object(); }

}  // namespace

void GameStart::GameStartLog(std::string_view text) { Debugger::Log(text); }

// ---- Code patches

void GameStart::onWake() {
  if (!IsRELEASE() || Preferences::has(kMayPatchKey)) LoadPatches();
}

void GameStart::LoadPatches() {
  LoadPatch("Lua/Kelvar.patch.bytes");
  LoadPatch("Lua/Kelvar-firstpass.patch.bytes");
}

void GameStart::LoadPatch(const std::string& relativePath) {
  const std::string path = writable("/" + relativePath);
  if (!FileStore::isFile(path)) return;
  const std::string bytes = FileStore::read(path);
  if (bytes.empty()) return;
  // Whoever can write into the folder must not be able to run code.
  if (!isListed(relativePath, bytes)) {
    Log::error(concat("The code patch ", relativePath, " is not what the resource list says, and is left out"));
    return;
  }
  CodePatches::apply(bytes);
}

// ---- The start

void GameStart::onStart() {
  RUN_WITH_DLL = SKIP_START_ANIM = DISABLE_CG = false;
  GameStartLog("===>>> GameStart.Start");
  SetUpDevice();
  if (BrApplication::platform() != Platform::WindowsEditor) ReadPackageFacts();
  PackageChange();
  SetUpEnvironment();
  ByName::CallMethod("Init", "LocationManager");
  PlaySplash();
}

void GameStart::SetUpDevice() {
  // An older client may have left it there; it hides the package's own.
  const std::string shaders = writable("/AssetBundle/shader_0_0_1.brelmab");
  if (FileStore::isFile(shaders)) FileStore::move(shaders, shaders + "bak");
  DeviceFacts::current().neverSleeps = true;
  DeviceFacts::current().runsInBackground = true;
}

void GameStart::ReadPackageFacts() {
  PackageFacts& package = Shared().package;
  package.PACKAGE_VERSION = ReadLocalVersion("PACKAGE_VERSION");
  package.BUILD_NUMBER = ReadLocalVersion("BUILD_NUMBER");
  package.VERSION_TYPE = ReadLocalVersion("VERSION_TYPE");
}

void GameStart::PackageChange() {
  const PackageFacts& package = Package();
  if (Preferences::has(kVersionKey) && Preferences::has(kBuildKey) &&
      Preferences::text(kVersionKey) == package.PACKAGE_VERSION && Preferences::text(kBuildKey) == package.BUILD_NUMBER)
    return;
  for (const char* folder : kCacheFolders) DeleteDic(folder);
  for (const char* file : kCacheFiles) FileStore::remove(writable(file));
  DeleteSmallPkgCache();
  // Only now: a start that is broken off before must find the old cache out of date again.
  Preferences::set(kVersionKey, package.PACKAGE_VERSION);
  Preferences::set(kBuildKey, package.BUILD_NUMBER);
  SetUpEnvironment();
  GameStartLog("DeleteLocalRessCache succese");
}

void GameStart::SetUpEnvironment() {
  GlobalCrypto::InitCry();
  GameStartLog(concat("===>>> GameStart.LoadDLL  RUN_WITH_DLL = ", RUN_WITH_DLL));
  SetupEnv();
}

void GameStart::SetupEnv() {
  GameStartLog(
      concat("===>>> GameStart.SetupEnv  RUN_WITH_DLL = ", RUN_WITH_DLL, "      RUN_WITH_DE_LUA = ", RUN_WITH_DE_LUA));
  ByName::SetField("Constants", "GameStart_Instance", nullptr, Ptr<GameStart>(this));
  ReadLockStepDebug();
  ByName::SetField("TableLoader", "LanguageID", nullptr, Language);
  GameStartLog("===>>> GameStart.SetSDKPlatform");
  ByName::CallMethod("SetPlatformID", "Version");
  GameStartLog("===>>> GameStart.InitVersion");
  ByName::CallMethod("InitGameConstants", "GameRoot");
  ByName::CallMethod("SetPackageVersion", "Version", Package().PACKAGE_VERSION);
}

void GameStart::ReadLockStepDebug() {
  const Platform platform = BrApplication::platform();
  const bool isWindows = platform == Platform::Windows || platform == Platform::WindowsEditor;
  const std::string path = isWindows ? "lockStepDebug.cfg" : writable("/lockStepDebug.cfg");
  if (!FileStore::isFile(path)) return;
  const auto fields = splitText(FileStore::read(path), ",");
  for (size_t i = 0; i < std::min(fields.size(), std::size(kLockStepSwitches)); ++i) {
    if (fields[i] == "1") ByName::SetField("Constants", kLockStepSwitches[i], nullptr, true);
  }
}

// ---- From the splash to the game root

void GameStart::PlaySplash() {
  GameStartLog("===>>> PlaySplash start");
  if (std::exchange(Shared().hadPlaySplash, true)) return OnEndSplash();
  ByName::CallMethod("StartSplash", service("SplashManager"), bind(this, &GameStart::OnEndSplash));
}

void GameStart::OnEndSplash() {
  GameStartLog("===>>> PlaySplash end");
  object()->addComponent("SDKMono");
  ByName::CallMethod("OnBeforeSceneLoadRuntimeMethod", "SDKMono");
  object()->addComponent("NativeMsgReceiver");
  GameStartLog("===>>> GameStart.CheckUpdateByDLL");
  ByName::CallMethod("StartUpdate", service("VersionUpdateManager"), bind(this, &GameStart::OnEndUpdate), this);
}

void GameStart::OnEndUpdate(bool needRestart) {
  GameStartLog(concat("===>>> GameStart.OnEndUpdate    needRestart = ", needRestart));
  ClearAllObjects();
  if (needRestart) SetUpEnvironment();
  LoadSmallPkg();
}

void GameStart::ClearAllObjects() {
  const Ptr<SceneObject> root = SceneObject::find("_GameRoot");
  if (!root) return;
  for (const auto& component : root->components<Component>()) {
    // The small package must still hear when the network changes.
    const bool stays = typeid(*component) == typeid(GameStart) || typeid(*component) == typeid(Transform) ||
                       component->hasMethod("NetConnectWifi");
    if (!stays) destroy(component);
  }
}

void GameStart::LoadSmallPkg() {
  ByName::CallMethod("StartFetch", service("SmallPkgManager"), bind(this, &GameStart::CheckQuality), this);
}

void GameStart::CheckQuality() {
  ByName::CallMethod("CheckQuality", "DeviceQualityMgr", bind(this, &GameStart::StartGame));
}

void GameStart::StartGame() {
  ByName::CallMethod("InitWindowConfigDic", service("BrelmWindowMgr"));
  GameStartLog("===>>> GameStart.StartGame  ");
  if (std::exchange(m_startGame, true)) return;
  LoadPatches();
  GameStartLog("===>>> GameStart.Start_Android  ");
  for (const char* component : {"GameRoot", "SDKMono"}) object()->addComponent(component);
}

}  // namespace brelm
