/*
 * Turns data files into shared tables of rows, on demand and part by part. A request with a key
 * looks in the rows at hand, then lets the rules name the part, whose file is read, deciphered,
 * decoded and joined to the rows already there. `m_lock` guards the tables, marks and rules, while
 * `Current` has a lock of its own for the one instance. InitConfigRule belongs before the first
 * table, and InitPreLoadConfig before LoadAllTable, which uses up the list it leaves.
 */
#include "tables/TableLoader.h"

#include <atomic>

#include "core/files/FilePathTool.h"
#include "core/files/GlobalCrypto.h"
#include "core/files/JsonMgr.h"
#include "core/logging/ThreadDebug.h"
#include "core/tools/M2Util.h"
#include "engine/base/Threads.h"
#include "engine/device/DeviceFacts.h"
#include "engine/device/FileStore.h"
#include "records/Codec.h"

namespace brelm {
namespace {

/// Short memory drops all tables once there are more than this.
constexpr size_t kTablesKept = 100;

// The generation is atomic because Generation() reads it without the lock.
struct Current {
  std::mutex lock;
  Ptr<TableLoader> m_instance;
  std::atomic<uint32_t> generation{1};
};

const RecordClass* knownContainer(std::string_view tableName) {
  const RecordClass* container = TableLoader::ContainerOf(tableName);
  if (!container) Log::error(concat("GetTable Null, tableName is :", tableName, " language is :", 0));
  return container;
}

void clearTablesOfScripts() {
  if (const auto& clear = TableLoader::ForLua().m_luaClearHandle) clear();
}

/// An update puts the shader bundle aside while it changes it.
void restoreShaderBundle(const std::string& persistPath) {
  const std::string bundle = persistPath + "/AssetBundle/shader_0_0_1.brelmab", backup = bundle + "bak";
  if (!FileStore::isFile(backup)) return;
  // If the bundle is there, the backup is deleted; if it is missing, the backup takes its name
  // again.
  FileStore::isFile(bundle) ? void(FileStore::remove(backup)) : FileStore::move(backup, bundle);
}

}  // namespace

// ---- The loader itself

Ptr<TableLoader> TableLoader::Instance() {
  auto& current = processState<Current>();
  const std::lock_guard lock(current.lock);
  if (!current.m_instance) current.m_instance = make<TableLoader>();
  return current.m_instance;
}

TableLoader::TableLoader() : m_persistPath(FilePathTool::CachePath()), m_streamAssets(FilePathTool::StreamPath()) {}

// The tables go before `current.lock` is taken: scripts may run in that step, and a call of
// Instance() from them would block on this lock, which is not recursive. Clearing the pointer may
// destroy this loader, so it comes last.
void TableLoader::Release() {
  UnLoadAllTable();
  auto& current = processState<Current>();
  const std::lock_guard lock(current.lock);
  ++current.generation;
  current.m_instance = nullptr;
}

uint32_t TableLoader::Generation() { return processState<Current>().generation; }

// ---- Rows

Ptr<Record> TableLoader::GetEntry(const TableKey& key, std::string_view tableName) {
  const RecordClass* container = knownContainer(tableName);
  return container ? GetEntry(key, tableName, *container) : nullptr;
}
// Tries the loaded rows first and loads a part only on a miss. An id that does not exist costs no
// file access once its part is loaded, since InitCSharpTable then returns at once.
Ptr<Record> TableLoader::GetEntry(const TableKey& key, std::string_view tableName, const RecordClass& container) {
  {
    const std::lock_guard lock(m_lock);
    const auto* loaded = Find(tableName);
    if (Ptr<Record> row = loaded ? (*loaded)->find(key) : nullptr) return row;
  }
  const auto rows = GetTable(container, tableName, &key);
  return rows ? rows->find(key) : nullptr;
}

Ptr<const TableRows> TableLoader::GetTable(std::string_view tableName, const TableKey* key) {
  const RecordClass* container = knownContainer(tableName);
  return container ? GetTable(*container, tableName, key) : nullptr;
}

Ptr<const TableRows> TableLoader::GetTable(const RecordClass& container, std::string_view tableName,
                                           const TableKey* key) {
  Ptr<const TableRows> rows;
  {
    const std::lock_guard lock(m_lock);
    const auto* found = Find(tableName);
    if (found && (!key || (*found)->contains(*key))) return *found;
    const std::string name(tableName);
    InitCSharpTable(key ? m_rules.partOf(name, key->GetRealID()) : name, name, container);
    // Looked up again because a load puts a new object into the map. If the load failed, the rows
    // of parts loaded earlier are still returned.
    if ((found = Find(tableName))) rows = *found;
    if (m_systemMap.size() <= kTablesKept) return rows;
  }
  // Reached from the 101st table on, and outside the block so that scripts are not run under
  // `m_lock`. `rows` keeps the wanted table alive even when the map drops it here.
  if (M2Util::IsMemoryNotEnough()) {
    Log::error("UnLoadAllTable");
    UnLoadAllTable();
  }
  return rows;
}

// The result points into the map: use it only under `m_lock` and before the entry is erased.
const Ptr<const TableRows>* TableLoader::Find(std::string_view tableName) const {
  const auto found = m_systemMap.find(tableName);
  return found == m_systemMap.end() ? nullptr : &found->second;
}

void TableLoader::LoadFullConfig(std::string_view tableName) {
  const RecordClass* container = knownContainer(tableName);
  const std::lock_guard lock(m_lock);
  if (!container || m_hasLoadFullTable.contains(tableName)) return;
  const std::string name(tableName);
  bool isComplete = true;
  // `&=` does not stop at a failure, so one bad part does not keep the others out. The table is
  // then not marked as full, and the next call tries again just the parts that are lacking.
  for (const std::string& part : m_rules.partsOf(name)) isComplete &= InitCSharpTable(part, name, *container);
  if (isComplete) m_hasLoadFullTable.insert(name);
}

bool TableLoader::InitCSharpTable(const std::string& partName, const std::string& tableName,
                                  const RecordClass& container) {
  if (m_hasLoadTable.contains(partName)) return true;
  // A file that is just being replaced may read well the second time.
  for (int attempt = 1; attempt <= 2; ++attempt) {
    const auto bytes = LoadAndCache(partName);
    if (!bytes || !InitTable(*bytes, tableName, partName, container, attempt)) continue;
    m_hasLoadTable.insert(partName);
    return true;
  }
  Log::error("InitCSharpTable has error:" + partName);
  return false;
}

bool TableLoader::InitTable(const std::string& bytes, const std::string& tableName, const std::string& partName,
                            const RecordClass& container, int attempt) {
  try {
    const auto* before = Find(tableName);
    const int part = List<std::string>(m_rules.partsOf(tableName)).indexOf(partName);
    // Builds a new object on top of the earlier rows instead of changing the old one, which other
    // threads may be reading. If decoding throws, the map is left as it was. For
    // "ResMonsterList_s1", the second in the list of parts, `part` is 1.
    m_systemMap[tableName] = make<TableRows>(before ? before->raw() : nullptr, decode(container, bytes), part);
    return true;
  } catch (const std::exception& error) {
    ThreadDebug::LogError(
        concat("tableLoader decodeCS:", tableName, " index:", attempt, "#data:\n Error:", error.what()));
    return false;
  }
}

// ---- Forgetting

void TableLoader::UnloadTable(std::string_view tableName) {
  const std::string name(tableName);
  const std::lock_guard lock(m_lock);
  m_systemMap.erase(name);
  m_hasLoadFullTable.erase(name);
  m_hasLoadTable.erase(name);
  // The marks must go together with the rows. A mark left behind would make InitCSharpTable take
  // the part for loaded, and its rows would not come back.
  for (const std::string& part : m_rules.partsOf(name)) m_hasLoadTable.erase(part);
}

void TableLoader::UnLoadAllTable() {
  {
    const std::lock_guard lock(m_lock);
    m_systemMap.clear();
    m_hasLoadTable.clear();
    m_hasLoadFullTable.clear();
  }
  // Scripts run on the main thread only, and may ask for tables again.
  MainThread::isCurrent() ? clearTablesOfScripts() : MainThread::post(&clearTablesOfScripts);
}

// ---- Parts

const RecordClass* TableLoader::ContainerOf(std::string_view tableName) {
  // "ResMonsterList_s1" becomes "brelm_resource.ResMonsterList"; a name without an underscore is
  // used whole. A record type without a `list` does not count as a table.
  const RecordClass* type = RecordClass::find(concat("brelm_resource.", tableName.substr(0, tableName.find('_'))));
  return type && type->field("list") ? type : nullptr;
}

std::string TableLoader::GetConfigNameByID(std::string_view tableName, double id) const {
  const std::lock_guard lock(m_lock);
  return m_rules.partOf(std::string(tableName), id);
}

// ---- Start-up

void TableLoader::InitConfigRule(bool) {
  {
    // Tables and marks are dropped with the rules, because both depend on how the old rules named
    // the parts. The rules are emptied before parsing, so a text that fails to parse leaves none
    // behind.
    const std::lock_guard lock(m_lock);
    m_systemMap.clear();
    m_hasLoadTable.clear();
    m_hasLoadFullTable.clear();
    m_rules = {};
    // Without rules no table is split.
    guard([&] { m_rules = SplitRules::parse(M2Util::GetJsonStrByFileName("ConfigRule.bytes")); });
  }
  restoreShaderBundle(m_persistPath);
}

void TableLoader::InitPreLoadConfig() {
  guard([&] {
    PreLoadConfig config;
    const Json list = Json::parse(M2Util::GetJsonStrByFileName("PreLoadTable.json"), "PreLoadTable.json");
    for (const Json& name : list["Table"].items()) config.Table.push_back(name.text());
    // The list is filled apart and moved in at the end, so a failure halfway leaves the earlier
    // one in place. The file is read before the lock is taken.
    const std::lock_guard lock(m_lock);
    m_preLoadConfig = std::move(config);
  });
}

void TableLoader::LoadAllTable() {
  if (M2Util::IsLowMemoryDevice(true)) return;
  const std::lock_guard lock(m_lock);
  // The exchange empties the list, so a second call loads nothing. LoadFullConfig locks again on
  // this thread, which works only because `m_lock` is recursive.
  if (const auto config = std::exchange(m_preLoadConfig, {})) {
    for (const std::string& name : config->Table) LoadFullConfig(name);
  }
}

// ---- Files and languages

std::optional<std::string> TableLoader::Load(const std::string& fileName, bool decipher) const {
  // A file below the cache root wins over the one of the same name in the package.
  const std::string updated = concat(m_persistPath, "/", fileName);
  auto bytes = FilePathTool::ReadFile(FileStore::isFile(updated) ? updated : concat(m_streamAssets, "/", fileName));
  if (!bytes || !decipher) return bytes;
  try {
    return GlobalCrypto::Decrypte(*bytes);
  } catch (const std::exception& error) {
    ThreadDebug::LogError(concat(fileName, " cannot be deciphered: ", error.what()));
    return {};
  }
}

std::optional<std::string> TableLoader::LoadAndCache(const std::string& partName) const {
  const std::string fileName = concat("Table/", partName, ".bytes");
  auto bytes = Load(fileName, true);
  if (!bytes) Log::error(fileName + "  load failed");
  return bytes;
}

std::string TableLoader::GetLanguageCode() {
  const bool isEditor = DeviceFacts::current().platform == Platform::WindowsEditor;
  return isEditor ? processState<Language>().LanguageCode : "";
}

// ---- Tables of the scripts

void TableLoader::LoadFullConfigForLua(std::string_view tableName) {
  const std::string name(tableName);
  std::vector<std::string> parts;
  {
    // Held just long enough to copy the names, so that reading files and running the scripts'
    // decoder do not block other threads. No marks are kept on this path: each call reads the
    // files again.
    const std::lock_guard lock(m_lock);
    parts = m_rules.partsOf(name);
  }
  for (const std::string& part : parts) LoadLuaTable(name, part);
}

void TableLoader::LoadLuaTable(const std::string& tableName, const std::string& partName) {
  const auto bytes = LoadAndCache(partName);
  const auto& decoder = ForLua().m_callDecodeFuncHandle;
  if (bytes && decoder) decoder(*bytes, tableName, partName);
}

}  // namespace brelm
