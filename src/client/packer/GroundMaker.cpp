#include "client/packer/GroundMaker.h"

#include <ranges>

#include "core/files/ByteReader.h"
#include "engine/data/Yaml.h"
#include "engine/device/FileStore.h"
#include "map/collision/GroundFile.h"
#include "schema/map/map_file.h"
#include "view/camera/CameraWalls.h"
#include "view/camera/effects/CameraEffect.h"

namespace brelm {

namespace {

/// The camera passes over what is lower, such as lamps and stalls, and stays before a wall of this height.
constexpr float kKeepsCameraOut = 3;
/// Actors step over what is lower.
constexpr float kLowestCollider = 0.5f;

std::string listOf(float x, float y, float z) { return concat("[", x, ", ", y, ", ", z, "]"); }

}  // namespace

GroundMaker::GroundMaker(std::string scene, const TextNode& text) : m_scene(std::move(scene)) {
  const auto origin = text.get("origin", List<int>{0, 0});
  if (origin.count() != 2) text.fail("the origin is two numbers");
  m_originX = origin[0];
  m_originZ = origin[1];

  const auto read = [](const TextNode& node, const Sign& plain) {
    return Sign{node.get("height", plain.height),
                node.get("wall", plain.wall),
                node.get("area", plain.area),
                node.get("door", 0),
                node.get("hole", false),
                node.get("paved", plain.isPaved),
                node.get("color", plain.color),
                node.get("shows", plain.shows),
                node.get("seeThrough", plain.isSeenThrough)};
  };
  const Sign plain = read(text.at("plain"), {});
  for (const auto& [sign, node] : text.at("signs").members) {
    if (sign.size() != 1) node.fail("a sign is one character");
    m_signs[sign[0]] = read(node, plain);
  }

  const TextNode& drawing = text.at("drawing");
  for (const std::string& row : splitText(drawing.text, "\n")) {
    if (row.empty()) continue;
    if (!m_rows.empty() && row.size() != m_rows.front().size())
      drawing.fail(concat("this row is not as long as the first: ", row));
    for (const char sign : row) {
      if (!m_signs.contains(sign)) drawing.fail(concat("the sign \"", std::string(1, sign), "\" means nothing"));
    }
    m_rows.add(row);
  }
  if (m_rows.empty()) drawing.fail("the drawing is empty");
  std::ranges::reverse(m_rows);
}

const GroundMaker::Sign& GroundMaker::At(int x, int z) const {
  return m_signs.at(m_rows[std::clamp(z, 0, Depth() - 1)][static_cast<size_t>(std::clamp(x, 0, Width() - 1))]);
}

/// Actors look for walls only from cells that are marked. Were those the walls' own, they would step into a wall, be
/// put back by their radius, and step in again.
bool GroundMaker::IsNearBlocked(int x, int z) const {
  for (int around = 0; around < 9; ++around) {
    if (At(x + around % 3 - 1, z + around / 3 - 1).IsBlocked()) return true;
  }
  return false;
}

/// Covers the cells, or so many parts of each side of them, with rectangles of one kind; those of no kind stay out.
template <class KindOf>
List<GroundMaker::Patch> GroundMaker::Patches(KindOf kindOf, int parts) const {
  List<Patch> patches;
  Grid<uint8_t> taken(parts * Width(), parts * Depth());
  for (int z = 0; z < taken.CountZ(); ++z) {
    for (int x = 0; x < taken.CountX(); ++x) {
      const auto kind = kindOf(x, z);
      if (!kind || taken(x, z)) continue;
      const auto fits = [&](int fromX, int width, int row) {
        for (int column = fromX; column < fromX + width; ++column) {
          if (!taken.Contains(column, row) || taken(column, row) || kindOf(column, row) != kind) return false;
        }
        return true;
      };
      Patch patch{x, z, 1, 1};
      while (fits(x + patch.width, 1, z)) ++patch.width;
      while (fits(x, patch.width, z + patch.depth)) ++patch.depth;
      for (int cell = 0; cell < patch.width * patch.depth; ++cell)
        taken(x + cell % patch.width, z + cell / patch.width) = 1;
      patches.add(patch);
    }
  }
  return patches;
}

// ---- For battle logic

std::string GroundMaker::BlockedBits() const {
  std::string bits;
  for (int z = 0; z < Depth(); ++z) {
    for (int x = 0; x < Width(); ++x) {
      if (x % 8 == 0) bits += '\0';
      bits.back() = static_cast<char>(bits.back() | At(x, z).IsBlocked() << x % 8);
    }
  }
  return bits;
}

void GroundMaker::WriteGrids(const std::string& package) const {
  GroundFile ground;
  ground.heightStart = ground.colliderStart = {VInt(m_originX) - VInt::PointFive, VInt(m_originZ) - VInt::PointFive};
  ground.heights = Grid<int32_t>(2 * Width() + 1, 2 * Depth() + 1);
  ground.blocked = Grid<uint8_t>(Width(), Depth());
  Grid<int32_t> areas = ground.heights;
  for (int x = 0; x < areas.CountX(); ++x) {
    for (int z = 0; z < areas.CountZ(); ++z) {
      const Sign& sign = At(x / 2, z / 2);
      // On the line between two cells the higher counts, or who stands at the edge of a step would sink into it.
      const float top = std::max({sign.height, At((x - 1) / 2, z / 2).height, At(x / 2, (z - 1) / 2).height,
                                  At((x - 1) / 2, (z - 1) / 2).height});
      ground.heights(x, z) = sign.isHole ? GroundFile::kHole : VInt(top).v();
      areas(x, z) = sign.area;
      if (ground.blocked.Contains(x / 2, z / 2)) ground.blocked(x / 2, z / 2) = IsNearBlocked(x / 2, z / 2);
    }
  }
  FileStore::write(concat(package, "/MapFile/", m_scene, ".mhd"), ground.Encode());
  FileStore::write(concat(package, "/MapFile/", m_scene, "_Area.mhd"), GroundFile::EncodeAreas(areas));

  std::string bare;
  for (const int32_t number : {Depth(), Width(), m_originZ, m_originX}) appendLittleEndian(bare, number);
  FileStore::write(concat(package, "/MapFile/collider/", m_scene, ".col"), bare + BlockedBits());
}

void GroundMaker::Complete(ReqMap& map) const {
  const auto collider = map.m_ColliderDataInt = make<ColliderDataInt>();
  collider->x = m_originX;
  collider->z = m_originZ;
  collider->width = Width();
  collider->depth = Depth();
  collider->data = BlockedBits();
  for (const auto& point : map.m_mapItemList) {
    for (int cell = 0; point->m_uid != 0 && cell < Width() * Depth(); ++cell) {
      const int x = cell % Width(), z = cell / Width();
      if (At(x, z).door == point->m_uid) point->colliderArea.add(make<ReqVector2>(m_originX + x, m_originZ + z));
    }
  }
}

// ---- For the scene

/// The text of a mesh as it grows.
class GroundMaker::FloorText {
 public:
  explicit FloorText(const GroundMaker& ground) : m_ground(ground) {}

  size_t Count() const { return m_vertices.size(); }
  /// At a corner of cells, or between.
  void AddVertex(const Sign& sign, float x, float y, float z) {
    const float east = static_cast<float>(m_ground.m_originX) + x - 0.5f,
                north = static_cast<float>(m_ground.m_originZ) + z - 0.5f;
    m_vertices.push_back(listOf(east, y, north));
    m_uv.push_back(sign.isPaved ? concat("[", east / 4, ", ", north / 4, "]") : "[0.1, 0.1]");
    m_colors.push_back(concat("\"", sign.color, "\""));
  }
  void AddTriangle(size_t a, size_t b, size_t c) { m_triangles.push_back(concat(a, ", ", b, ", ", c)); }
  std::string Whole() const {
    return concat("vertices: [", joinText(m_vertices, ", "), "]\nuv: [", joinText(m_uv, ", "), "]\ncolors: [",
                  joinText(m_colors, ", "), "]\nsubmeshes: [[", joinText(m_triangles, ", "), "]]\n");
  }

 private:
  const GroundMaker& m_ground;
  std::vector<std::string> m_vertices, m_uv, m_colors, m_triangles;
};

/// From a corner of a patch to the next, round it as the hand of a clock goes.
struct GroundMaker::Side {
  int x, z, stepX, stepZ, length;
  /// From a corner to the cell on the other side of the step that begins there.
  int beyondX, beyondZ;

  static std::array<Side, 4> Of(const Patch& patch) {
    const int west = patch.x, south = patch.z, east = west + patch.width, north = south + patch.depth;
    return {{{west, south, 0, 1, patch.depth, -1, 0},
             {west, north, 1, 0, patch.width, 0, 0},
             {east, north, 0, -1, patch.depth, 0, -1},
             {east, south, -1, 0, patch.width, -1, -1}}};
  }
  std::pair<int, int> Corner(int i) const { return {x + i * stepX, z + i * stepZ}; }
  std::pair<int, int> Beyond(int i) const { return {Corner(i).first + beyondX, Corner(i).second + beyondZ}; }
};

/// A floor for each patch, with a wall down to the foot where the ground beside it is lower.
///
/// A corner of one patch that lies on another's edge is a vertex of both. With an edge that passes it by, rounding
/// would leave cracks that blink while the camera moves.
std::string GroundMaker::FloorMesh() const {
  const List<Patch> patches = Patches([this](int x, int z) {
    const Sign& sign = At(x, z);
    return sign.isHole ? std::nullopt : std::optional(std::tuple(sign.height, sign.color, sign.isPaved));
  });
  std::set<std::pair<int, int>> corners;
  for (const Patch& patch : patches) {
    for (const Side& side : Side::Of(patch)) corners.insert(side.Corner(0));
  }
  FloorText text(*this);
  for (const Patch& patch : patches) {
    AddFloor(text, patch, corners);
    for (const Side& side : Side::Of(patch)) AddWall(text, At(patch.x, patch.z), side);
  }
  return text.Whole();
}

/// Triangles from the middle to every two neighbours on the edge.
void GroundMaker::AddFloor(FloorText& text, const Patch& patch, const std::set<std::pair<int, int>>& corners) const {
  const Sign& sign = At(patch.x, patch.z);
  const size_t middle = text.Count();
  text.AddVertex(sign, static_cast<float>(2 * patch.x + patch.width) / 2, sign.height,
                 static_cast<float>(2 * patch.z + patch.depth) / 2);
  for (const Side& side : Side::Of(patch)) {
    for (int i = 0; i < side.length; ++i) {
      const auto [x, z] = side.Corner(i);
      if (corners.contains({x, z})) text.AddVertex(sign, static_cast<float>(x), sign.height, static_cast<float>(z));
    }
  }
  const size_t around = text.Count() - middle - 1;
  for (size_t i = 0; i < around; ++i) text.AddTriangle(middle, middle + 1 + i, middle + 1 + (i + 1) % around);
}

void GroundMaker::AddWall(FloorText& text, const Sign& sign, const Side& side) const {
  const auto isLower = [&](int i) {
    const Sign& beyond = At(side.Beyond(i).first, side.Beyond(i).second);
    return beyond.isHole || beyond.height < sign.height;
  };
  if (std::ranges::none_of(std::views::iota(0, side.length), isLower)) return;
  const size_t first = text.Count();
  for (const auto& [i, y] : {std::pair(0, 0.f), {side.length, 0.f}, {side.length, sign.height}, {0, sign.height}})
    text.AddVertex(sign, static_cast<float>(side.Corner(i).first), y, static_cast<float>(side.Corner(i).second));
  text.AddTriangle(first, first + 1, first + 2);
  text.AddTriangle(first, first + 2, first + 3);
}

/// Paths keep half a cell away from what is blocked, and lead wherever an actor fits.
std::string GroundMaker::WalkableMesh() const {
  constexpr int kHalves = 2;
  const auto level = [this](int x, int z) -> std::optional<float> {
    for (int near = 0; near < 9; ++near) {
      if (At((x - 1 + near % 3) / kHalves, (z - 1 + near / 3) / kHalves).IsBlocked()) return std::nullopt;
    }
    return At(x / kHalves, z / kHalves).height;
  };
  std::string text = concat("navigation: ", m_scene, "\npolygons:\n");
  for (const Patch& patch : Patches(level, kHalves)) {
    const auto edge = [](int origin, int half) {
      return static_cast<float>(origin) - 0.5f + static_cast<float>(half) / kHalves;
    };
    const float west = edge(m_originX, patch.x), east = edge(m_originX, patch.x + patch.width);
    const float south = edge(m_originZ, patch.z), north = edge(m_originZ, patch.z + patch.depth);
    const float y = At(patch.x / kHalves, patch.z / kHalves).height;
    text += concat("  - [", listOf(west, y, south), ", ", listOf(east, y, south), ", ", listOf(east, y, north), ", ",
                   listOf(west, y, north), "]\n");
  }
  return text;
}

std::string GroundMaker::Template() const {
  std::string text =
      concat("object: ", m_scene, "Ground\nlayer: Ground\ncomponents:\n  - MeshRenderer: {mesh: $", m_scene,
             "Floor.mesh, material: $paving.mat}\n  - NavigationSurface: {mesh: $", m_scene, ".nav}\nchildren:\n");
  /// Its collider reaches from the floor to `top`, up or down.
  const auto add = [&](const Patch& patch, const char* layer, float top, const std::string& mesh) {
    const bool isSeenThrough = At(patch.x, patch.z).isSeenThrough;
    const float width = static_cast<float>(patch.width), depth = static_cast<float>(patch.depth);
    const std::string place =
        listOf(static_cast<float>(m_originX + patch.x) + (width - 1) / 2, At(patch.x, patch.z).height,
               static_cast<float>(m_originZ + patch.z) + (depth - 1) / 2);
    const std::string tag =
        !isSeenThrough && top >= kKeepsCameraOut ? concat(", tag: ", CameraWalls::CameraColliderTag) : "";
    const std::string solid =
        concat("layer: ", layer, tag, ", components: [{BoxCollider: {center: ", listOf(0, top / 2, 0),
               ", size: ", listOf(1, std::abs(top), 1), "}}",
               mesh.empty() ? "" : concat(", {MeshRenderer: {mesh: $", mesh, ", material: $scenery.mat}}"), "]");
    text += concat("  - {object: ", layer, ", pos: ", place, ", scale: ", listOf(width, 1, depth), ", ");
    // A roof or a treetop juts out and hides the hero where nothing blocks him. So the camera's ray looks for what is
    // drawn, on a layer where nobody else looks.
    text += isSeenThrough && !mesh.empty()
                ? concat("layer: TransparentFX, tag: ", CameraEffect::OccluderTag,
                         ", components: [{MeshCollider: {mesh: $", mesh, "}}], children: [{object: Solid, ", solid,
                         "}]}\n")
                : concat(solid, "}\n");
  };
  const auto level = [this](int x, int z) { return At(x, z).isHole ? std::nullopt : std::optional(At(x, z).height); };
  for (const Patch& patch : Patches(level)) add(patch, "Ground", -1, "");
  for (const Patch& patch : Patches([this](int x, int z) { return At(x, z).wall > 0 ? &At(x, z) : nullptr; }))
    add(patch, "Building", std::max(At(patch.x, patch.z).wall, kLowestCollider), At(patch.x, patch.z).shows);
  return text;
}

void GroundMaker::WriteAssets(const std::string& folder) const {
  const std::string start = concat(folder, "/", m_scene);
  FileStore::write(start + "Floor.mesh", FloorMesh());
  FileStore::write(start + ".nav", WalkableMesh());
  FileStore::write(start + "Ground.prefab", Template());
}

}  // namespace brelm
