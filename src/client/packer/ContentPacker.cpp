#include "client/packer/ContentPacker.h"

#include "HouseRoot.h"
#include "client/packer/BundlePacker.h"
#include "client/packer/GroundMaker.h"
#include "client/packer/ModelMaker.h"
#include "client/packer/SoundMaker.h"
#include "core/files/GlobalCrypto.h"
#include "engine/assets/AssetPath.h"
#include "engine/data/Cipher.h"
#include "engine/data/Json.h"
#include "engine/data/Yaml.h"
#include "engine/device/FileStore.h"
#include "map/collision/ColliderExportTool.h"
#include "math/VInt.h"
#include "records/Codec.h"
#include "records/RecordText.h"
#include "resources/ResourceMgr.h"
#include "resources/ResourcePathConst.h"
#include "schema/map/map_file.h"
#include "sdk/account/BrSDKEncrypte.h"
#include "tables/TablePacker.h"
#include "ui/windows/WindowTypes.h"
#include "ui/windows/Windows.h"

namespace brelm {
namespace {

constexpr char kKeyFile[] = "/DATA_KEY";

/// Calls for every file below the folder, with its path from there and its content.
template <class Use>
void eachFile(const std::string& folder, Use use) {
  if (!FileStore::isFolder(folder)) return;
  for (const std::string& file : FileStore::list(folder, true)) {
    if (!file.ends_with('/')) use(file, FileStore::read(concat(folder, "/", file)));
  }
}

void removeOld(const std::string& package) {
  if (!FileStore::isFolder(package)) return;
  if (!FileStore::list(package).empty() && !FileStore::isFile(package + kKeyFile))
    throw InvalidArgument(package + " is no package and is not replaced by one");
  FileStore::remove(package);
}

/// The maps and the grounds that they are played on. What the scenes need of those goes into `assets`.
void packMaps(const std::string& sources, const std::string& assets, const std::string& package) {
  OrderedMap<std::string, GroundMaker> grounds;
  eachFile(sources + "/Ground", [&](const std::string& file, const std::string& text) {
    const GroundMaker ground(AssetPath::name(file), parseYaml(text, concat(sources, "/Ground/", file)));
    ground.WriteGrids(package);
    ground.WriteAssets(assets);
    grounds.add(AssetPath::name(file), ground);
  });
  eachFile(sources + "/MapFile", [&](const std::string& file, const std::string& text) {
    const auto map = as<ReqMap>(fromText(ReqMap::kType, parseYaml(text, concat(sources, "/MapFile/", file))));
    if (const auto* ground = grounds.get(AssetPath::name(map->m_sceneName.str()))) ground->Complete(*map);
    FileStore::write(concat(package, "/MapFile/", AssetPath::withoutExtension(file), ".mapFile"), encode(*map));
  });
}

/// By id: `{radius: 0.3}` or `{box: [across, up, along]}`, in metres.
std::string packedColliders(const std::string& text, const std::string& path) {
  const auto raw = [](const TextNode& metres) { return static_cast<int32_t>(VInt(metres.as<float>()).i); };
  ColliderExportTool::Table table;
  const TextNode shapes = parseYaml(text, path);
  for (const auto& [name, shape] : shapes.members) {
    const auto info = make<ColliderExportInfo>();
    if (const TextNode* box = shape.find("box")) {
      if (box->items.size() != 3) box->fail("a box has three sizes");
      info->m_colliderType = ActorColliderType::Box;
      info->m_param0 = raw(box->items[0]);
      info->m_param1 = raw(box->items[1]);
      info->m_param2 = raw(box->items[2]);
    } else {
      info->m_colliderType = ActorColliderType::Sphere;
      info->m_param0 = raw(shape.at("radius"));
    }
    int id = 0;
    if (!parseNumber(name, id)) shape.fail(name + " is no id");
    table.add(id, info);
  }
  return GlobalCrypto::Encrypte(ColliderExportTool::Encode(table));
}

void writeEnciphered(const std::string& path, std::string_view text) {
  FileStore::write(path, GlobalCrypto::Encrypte(GlobalCrypto::Compress(text)));
}

/// What scripts need and nobody should keep by hand: the names of their systems, and the schema.
void writeMadeScripts(const std::string& sources, const std::string& package) {
  List<std::string> systems;
  eachFile(sources + "/Lua/Systems", [&](const std::string& file, const std::string&) {
    systems.add(concat("'", file.substr(0, file.rfind('.')), "'"));
  });
  systems.sort();
  writeEnciphered(package + "/Lua/Systems/Index.lua", concat("return {", joinText(systems, ", "), "}"));
  writeEnciphered(package + "/Lua/Records.lua", FileStore::read(HOUSE_BUILD "/generated/schema/records.pb"));
}

/// What the client must know of windows, textures and atlases before it loads them, taken from the assets themselves.
void writeInterfaceLists(const std::string& sources, const std::string& package) {
  registerWindowTypes();
  Json windows = Json::object();
  OrderedMap<std::string, Json> lists;
  for (const char* list : {"TextureNames", "TexturePaths", "AtlasNames", "AtlasPaths"}) lists[list] = Json::list();
  eachFile(sources + "/AssetBundle", [&](const std::string& file, const std::string& text) {
    const std::string path = file.substr(file.find('/') + 1), name = AssetPath::name(file);
    const bool isTexture = path.starts_with(ResourcePathConst::TEXTURE_PATH) && path.ends_with(".png");
    if (isTexture || path.ends_with(".atlas")) {
      lists[isTexture ? "TextureNames" : "AtlasNames"].add(name);
      lists[isTexture ? "TexturePaths" : "AtlasPaths"].add(path);
    }
    if (!path.starts_with(ResourceMgr::GetAssetPathByType(RessType::RT_UIView)) || !path.ends_with(".prefab")) return;
    const TextNode root = parseYaml(text, concat(sources, "/AssetBundle/", file)), none;
    for (const TextNode& component : (root.find("components") ? root.at("components") : none).items) {
      const TextNode* settings = component.find("BrelmUIAttr");
      if (!settings) continue;
      const auto layer = settings->get("LayerType", BrelmUILayerType::NormalLayer);
      const auto priority = settings->get("PriorityType", BrelmUIPriorityType::Prio_NormalLayer);
      windows.set(name, Json::list({settings->get("IsFullScreen", false), static_cast<int>(layer),
                                    static_cast<int>(priority)}));
    }
  });
  Json textures = Json::object();
  for (const auto& [name, list] : lists) textures.set(name, list);
  writeEnciphered(package + "/Json/Resources/BrWindowConfig.json", windows.write());
  writeEnciphered(package + "/Json/Resources/textureList.json", textures.write());
}

/// What an update compares with, for as long as there has been none.
void writeAssetList(const std::string& package) {
  Json list;
  eachFile(package, [&](const std::string& file, const std::string& bytes) {
    list.set("/" + file, concat(bytes.size(), "_", Cipher::hex(Cipher::md5(bytes))));
  });
  FileStore::write(package + "/assets_md5.json", list.write());
}

}  // namespace

void ContentPacker::Pack(const std::string& sources, const std::string& package) {
  removeOld(package);
  eachFile(sources + "/Package", [&](const std::string& file, const std::string& bytes) {
    FileStore::write(concat(package, "/", file), bytes);
  });
  GlobalCrypto::InitCry(trimText(FileStore::read(package + kKeyFile)));
  for (const char* folder : {"/Lua", "/Json"}) {
    eachFile(sources + folder, [&](const std::string& file, const std::string& text) {
      writeEnciphered(concat(package, folder, "/", file), text);
    });
  }
  writeMadeScripts(sources, package);
  writeInterfaceLists(sources, package);
  FileStore::write(package + "/GameData.cf", BrSDKEncrypte::Encrypte(FileStore::read(sources + "/Channels.json")));
  eachFile(sources + "/Autoplay", [&](const std::string& file, const std::string& text) {
    FileStore::write(concat(package, "/Autoplay/", file), text);
  });
  const std::string made = package + "/Made";
  ModelMaker::Make(sources + "/Models", made, package);
  SoundMaker::Make(sources + "/Sounds.yaml", made + "/sounds");
  packMaps(sources, made + "/grounds", package);
  BundlePacker::Pack({sources + "/AssetBundle", made}, package);
  FileStore::remove(made);
  TablePacker::Pack(sources + "/Table", package);
  eachFile(sources + "/ColliderData", [&](const std::string& file, const std::string& text) {
    FileStore::write(concat(package, "/ColliderData/", file.substr(0, file.rfind('.')), ".bytes"),
                     packedColliders(text, concat(sources, "/ColliderData/", file)));
  });
  writeAssetList(package);
}

}  // namespace brelm
