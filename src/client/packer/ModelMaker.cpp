/*
 * Turns each YAML description in a folder into text assets: shader, materials, meshes, clips,
 * controllers and prefabs. Make builds one ModelFamily per file; its constructor reads the
 * skeleton, which the writers of clips, meshes and prefabs then share. A bone's place in m_bones
 * is its number in the meshes, so pivots and the renderer's bone list must keep that order.
 * AddMoves gathers clip lengths and ways from the families into two common tables, which Make
 * encodes and writes once after the last file.
 */
#include "client/packer/ModelMaker.h"

#include "core/files/GlobalCrypto.h"
#include "core/motion/AnimationMoveExportTool.h"
#include "engine/assets/AssetPath.h"
#include "engine/assets/NameHash.h"
#include "engine/data/Yaml.h"
#include "engine/device/FileStore.h"
#include "engine/math/Vector3.h"
#include "resources/ResourcePathConst.h"

namespace brelm {
namespace {

constexpr const char* kHitSides[] = {"F", "B", "L", "R", "None"};
// Poses hold it beside their bones and ValueIn looks it up in the same way, so no bone may have
// this key.
constexpr char kShift[] = "shift";

std::string textOf(const Vector3& v) { return concat("[", v.x, ", ", v.y, ", ", v.z, "]"); }

/// A member that may be left out.
const TextNode& partOf(const TextNode& node, std::string_view name) {
  static const TextNode none;
  const TextNode* found = node.find(name);
  return found ? *found : none;
}

/// The node as it was written, in one line.
std::string textOf(const TextNode& node) {
  if (node.isScalar()) return node.quoted ? concat("\"", node.text, "\"") : node.text;
  std::vector<std::string> parts;
  for (const TextNode& item : node.items) parts.push_back(textOf(item));
  for (const auto& member : node.members) parts.push_back(concat(member.name, ": ", textOf(member.node)));
  return concat(node.isList() ? "[" : "{", joinText(parts, ", "), node.isList() ? "]" : "}");
}

/// One file of descriptions, and the assets that are made of it.
class ModelFamily {
 public:
  ModelFamily(std::string name, TextNode text, const std::string& bundles)
      : m_name(std::move(name)),
        m_text(std::move(text)),
        m_folder(concat(bundles, "/", m_name, "/", ResourcePathConst::RESOURCE_ROOT_PATH, "Prefab/")) {
    // A bone must be listed after its parent, since AddBone looks the parent up among the bones
    // added so far.
    for (const auto& [key, bone] : partOf(m_text, "bones").members) AddBone(key, bone);
  }

  void Write() const {
    Write(m_name + "/surface.shader",
          "shader: Sample/Surface\nproperties: {_MainTex: {type: texture, default: white}, _Color: color}");
    Write(m_name + "/surface.mat", "shader: $character.shader\nvalues: {_Color: [1, 1, 1, 1]}");
    Write(m_name + "/shadow.mat", "shader: $surface.shader\nqueue: 3000\nvalues: {_Color: [0, 0, 0, 0.3]}");
    // WriteModel hangs this disc at y 0.1 and leaves its height unscaled, so its middle lies at
    // 0.1 - 0.08 = 0.02, just above the model's origin.
    Write(m_name + "/shadow.mesh", "solids: [{shape: Cylinder, pos: [0, -0.08, 0], size: [1, 0.002, 1]}]");
    // The shared clips come first: the controllers of styles refer to those files for each clip
    // that they do not change.
    if (m_text.find("clips")) WriteController("", {});
    for (const auto& [style, keys] : partOf(m_text, "styles").members) WriteController(style, keys);
    for (const auto& [path, model] : m_text.at("models").members) WriteModel(path, model);
  }

  void AddMoves(AnimationMoveExportTool::Infos& infos, AnimationMoveExportTool::Clips& clips) const {
    if (!m_text.find("weaponSets")) return;
    const auto info = make<AnimationMoveExportInfo>();
    for (const auto& [name, clip] : m_text.at("clips").members) {
      const VInt length(clip.at("length").as<float>());
      const Vector3 way = clip.get("move", Vector3());
      for (const std::string& state : StatesOf(name, clip)) {
        const auto move = make<AnimationMoveClipInfo>();
        move->m_nameHash = nameHash(state);
        move->m_length = length;
        // Two keys, the start and the whole way at the clip's end; the y of `move` is dropped. A
        // clip without `move` gets only its length.
        if (clip.find("move")) move->m_keys = {{}, {VInt(way.x), VInt(way.z), length}};
        // `clips` spans the files, so a state name may occur once among all families with weapon
        // sets.
        if (!clips.add(move->m_nameHash, move)) clip.fail(concat("battle logic knows a state ", state, " already"));
        info->m_states[move->m_nameHash] = move;
      }
    }
    for (const int set : m_text.at("weaponSets").as<List<int>>()) infos[set] = info;
  }

 private:
  struct Bone {
    std::string node, parent, path;
    Vector3 at, local;
    int index = 0;
  };

  void Write(const std::string& path, const std::string& text) const { FileStore::write(m_folder + path, text + "\n"); }

  // ---- The skeleton

  void AddBone(const std::string& key, const TextNode& text) {
    Bone bone{.node = text.get("node", key),
              .parent = text.get<std::string>("on", ""),
              .at = text.get("at", Vector3()),
              .index = m_bones.count()};
    const Bone* parent = bone.parent.empty() ? nullptr : &BoneOf(bone.parent, text);
    bone.path = parent ? concat(parent->path, "/", bone.node) : bone.node;
    // Places are given in the model, but objects need them from their parent: [0, 1.2, 0] on a
    // bone at [0, 0.9, 0] becomes [0, 0.3, 0]. Subtraction is enough, as BonesOn writes no
    // rotation at rest.
    bone.local = parent ? bone.at - parent->at : bone.at;
    m_bones[key] = bone;
  }

  const Bone& BoneOf(const std::string& key, const TextNode& place) const {
    if (!m_bones.contains(key)) place.fail("there is no bone " + key);
    return m_bones.at(key);
  }

  /// The objects of the bones that hang on that one.
  std::vector<std::string> BonesOn(const std::string& parent) const {
    // An empty name yields the bones without a parent. The recursion ends because a bone can hang
    // only on an earlier one.
    std::vector<std::string> objects;
    for (const auto& [key, bone] : m_bones) {
      if (bone.parent == parent)
        objects.push_back(concat("{object: ", bone.node, ", pos: ", textOf(bone.local), ", children: [",
                                 joinText(BonesOn(key), ", "), "]}"));
    }
    return objects;
  }

  // ---- Movements

  /// What the pose says, or else the one that it is like.
  Vector3 ValueIn(const TextNode& poseName, const std::string& member) const {
    const TextNode& poses = m_text.at("poses");
    const TextNode* name = &poseName;
    // A chain of `like` without repetition visits at most as many poses as there are, so a longer
    // one goes in circles. With `bow: {like: ready, hips: [30, 0, 0]}`, hips comes from bow and
    // the other bones from ready; what no pose of the chain names is zero, the pose at rest.
    for (size_t step = 0; step <= poses.members.size(); ++step) {
      const TextNode* pose = poses.find(name->text);
      if (!pose) name->fail("there is no pose " + name->text);
      if (const TextNode* value = pose->find(member)) return value->as<Vector3>();
      name = pose->find("like");
      if (!name) return {};
    }
    name->fail(concat("the pose ", name->text, " is like itself"));
  }

  std::string TrackOf(const TextNode& keys, float length, const std::string& member, const Vector3& rest) const {
    std::vector<std::string> track;
    OrderedSet<std::string> values;
    for (const auto& [part, pose] : keys.members) {
      float share = 0;
      if (!parseNumber(part, share)) pose.fail(part + " is no part of the length");
      const std::string value = textOf(rest + ValueIn(pose, member));
      values.add(value);
      // Keys are parts of the length: 0.3 of a clip of 0.4 seconds is written as 0.12.
      track.push_back(concat(share * length, ": ", value));
    }
    return values.count() == 1 ? *values.begin() : concat("{", joinText(track, ", "), "}");
  }

  /// It sets every bone that any pose turns, so that nothing stays of the clip before.
  void WriteClip(const std::string& path, const TextNode& clip, const TextNode& keys) const {
    const float length = clip.at("length").as<float>();
    std::string text = concat("length: ", length, "\nloop: ", clip.get("loop", false) ? "true" : "false", "\nbones:");
    for (const auto& [key, bone] : m_bones) {
      const auto turnsIt = [&key = key](const TextNode::Member& pose) { return pose.node.find(key); };
      // The second bone listed is written even if no pose turns it, for it carries the shift,
      // added to its place at rest: a height of 0.9 with a shift of -0.1 gives 0.8. Looking in
      // each pose itself is enough, since those named by `like` are in the list too.
      if (bone.index != 1 && std::ranges::none_of(m_text.at("poses").members, turnsIt)) continue;
      text += concat("\n  ", bone.path, ": {rot: ", TrackOf(keys, length, key, {}));
      text += bone.index == 1 ? concat(", pos: ", TrackOf(keys, length, kShift, bone.local), "}") : "}";
    }
    Write(path, text);
  }

  // AddMoves and WriteController both go through here, so battle logic and animator know the same
  // names. `hit_*` yields hit_F, hit_B, hit_L, hit_R and hit_None. The clip's own name stays
  // first, because states[0] names the clip file.
  static List<std::string> StatesOf(const std::string& name, const TextNode& clip) {
    List<std::string> names = clip.get("also", List<std::string>()), states;
    names.insertAt(0, name);
    for (const std::string& one : names) {
      if (!one.ends_with('*')) states.add(one);
      for (const char* side : kHitSides) {
        if (one.ends_with('*')) states.add(replaceText(one, "*", side));
      }
    }
    return states;
  }

  /// Without a style: the one that the models bring along, and the clips that all share.
  void WriteController(const std::string& style, const TextNode& ownKeys) const {
    std::string text = "states:";
    for (const auto& [name, clip] : m_text.at("clips").members) {
      const List<std::string> states = StatesOf(name, clip);
      // Looked up by the name as written, star included, so a style changes all sides of `hit_*`
      // together. Length, loop and next still come from the shared clip.
      const TextNode* own = ownKeys.find(name);
      const std::string file = concat(m_name, "/", own ? style + "/" : "", states[0], ".clip");
      if (own || style.empty()) WriteClip(file, clip, own ? *own : clip.at("keys"));
      const std::string next = clip.find("next") ? concat(", next: ", clip.at("next").text) : "";
      for (const std::string& state : states) text += concat("\n  ", state, ": {clip: $", file, next, "}");
    }
    const std::string controller = concat(m_name, "/", style.empty() ? m_name : style, ".controller");
    Write(controller, text);
    if (style.empty()) return;
    // Battles, windows and the idle battle each ask for one of their own.
    for (const char* use : {"", "_simple", "_show", "_guaji"})
      Write(concat("AnimatorController/Monster/monster_animator_", style, use, ".prefab"),
            concat("components: [{Animator: {controller: $", controller, "}}]"));
  }

  // ---- Models

  std::string SolidOf(const TextNode& solid, const TextNode& colors, const std::string& bone, float side) const {
    const auto& parts = solid.items;
    const TextNode* named = colors.find(parts[2].text);
    Vector3 place = parts[3].as<Vector3>(), turn = parts.size() > 5 ? parts[5].as<Vector3>() : Vector3();
    // Mirroring at the plane x = 0 flips the x of a place, but of a turn it flips y and z and
    // keeps x.
    place.x *= side;
    turn = {turn.x, turn.y * side, turn.z * side};
    return concat("\n  - {shape: ", parts[0].text, ", color: \"", (named ? *named : parts[2]).text,
                  "\", pos: ", textOf(place), ", rot: ", textOf(turn), ", size: ", textOf(parts[4]),
                  ", bone: ", m_bones.empty() ? 0 : BoneOf(bone, solid).index, "}");
  }

  std::string MeshOf(const TextNode& model) const {
    std::vector<std::string> pivots;
    // Pivots are places in the model, not from the parent, and stand in the order of Bone::index,
    // by which the solids name them.
    for (const auto& [key, bone] : m_bones) pivots.push_back(textOf(bone.at));
    std::string text = concat("pivots: [", joinText(pivots, ", "), "]\nsolids:");
    for (const TextNode& kit : model.at("wears").items) {
      for (const TextNode& solid : m_text.at("kits").at(kit.text).items) {
        // Guards parts[0] to parts[4] in SolidOf; the turn, a sixth part, may be missing.
        if (solid.items.size() < 5) solid.fail("wanted a shape, a bone, a colour, a place and a size");
        const std::string& bone = solid.items[1].text;
        text += SolidOf(solid, partOf(model, "colors"), replaceText(bone, "*", "R"), 1);
        // `arm*` with x 0.3 gives a solid on armR there and one on armL at -0.3.
        if (bone.ends_with('*')) text += SolidOf(solid, partOf(model, "colors"), replaceText(bone, "*", "L"), -1);
      }
    }
    return text;
  }

  void WriteModel(const std::string& path, const TextNode& model) const {
    // Only this part of the path names the mesh, so two models of a family for which it is the
    // same would write to one file.
    const std::string mesh = concat(m_name, "/", AssetPath::name(path), ".mesh");
    Write(mesh, MeshOf(model));

    std::vector<std::string> bones, children = BonesOn(""), components;
    // The renderer sits in a child object, so each path first climbs to the model. The order must
    // stay that of the bone indices in the mesh.
    for (const auto& [key, bone] : m_bones) bones.push_back("../" + bone.path);
    const std::string looks = concat("mesh: $", mesh, ", material: $", m_name, "/surface.mat");
    const std::string renderer = bones.empty()
                                     ? concat("MeshRenderer: {", looks, "}")
                                     : concat("SkinnedRenderer: {", looks, ", bones: [", joinText(bones, ", "), "]}");
    children.push_back(concat("{object: MeshRenderer, components: [{", renderer, "}]}"));
    if (const float width = model.get("shadow", 0.0f); width > 0)
      children.push_back(concat("{object: plane, pos: [0, 0.1, 0], scale: ", textOf(Vector3(width, 1, width)),
                                ", components: [{MeshRenderer: {mesh: $", m_name, "/shadow.mesh, material: $", m_name,
                                "/shadow.mat}}]}"));
    for (const TextNode& child : partOf(model, "children").items) children.push_back(textOf(child));

    // Logic moves the actors, never their clips.
    if (m_text.find("clips"))
      components.push_back(
          concat("{Animator: {controller: $", m_name, "/", m_name, ".controller, rootMotion: false}}"));
    // Half the height as centre puts the feet at 0: height 2 and shadow 1 give centre 1 and radius
    // 0.5. Without `shadow` the radius is 0.5 as well, though no disc is drawn.
    if (const float height = model.get("height", 0.0f); height > 0)
      components.push_back(concat("{CharacterController: {center: [0, ", height / 2, ", 0], height: ", height,
                                  ", radius: ", model.get("shadow", 1.0f) / 2, "}}"));
    for (const TextNode& component : partOf(model, "components").items) components.push_back(textOf(component));

    List<std::string> paths = model.get("also", List<std::string>());
    paths.add(path);
    for (const std::string& one : paths)
      Write(one + ".prefab",
            concat("components: [", joinText(components, ", "), "]\nchildren:\n  - ", joinText(children, "\n  - ")));
  }

  std::string m_name;
  TextNode m_text;
  std::string m_folder;
  /// Parents first.
  OrderedMap<std::string, Bone> m_bones;
};

}  // namespace

void ModelMaker::Make(const std::string& sources, const std::string& bundles, const std::string& package) {
  FileStore::makeFolder(bundles);
  if (!FileStore::isFolder(sources)) return;
  AnimationMoveExportTool::Infos infos;
  AnimationMoveExportTool::Clips clips;
  for (const std::string& file : FileStore::list(sources)) {
    const std::string path = concat(sources, "/", file);
    const ModelFamily family(AssetPath::name(file), parseYaml(FileStore::read(path), path), bundles);
    family.Write();
    family.AddMoves(infos, clips);
  }
  // Written even when no family has weapon sets. If a description fails, the exception leaves the
  // assets of earlier families in place and this file unwritten.
  FileStore::write(concat(package, "/", AnimationMoveExportTool::MOVE_FILE),
                   GlobalCrypto::Encrypte(AnimationMoveExportTool::EncodeMoves(infos, clips)));
}

}  // namespace brelm
