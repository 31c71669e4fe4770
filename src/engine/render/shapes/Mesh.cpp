/*
 * Keeps a mesh's channels and submeshes consistent while they are set, combined or read from text.
 * Places come first, since the other channels are checked against their number and indexes must
 * point at them. Changes of corners, channels or submeshes through the setters raise the version,
 * by which `collisionMesh` knows that its cached result is out of date. Reading solids goes
 * through `combine`, which builds new data apart and swaps it in at the end.
 */
#include "engine/render/shapes/Mesh.h"

#include "engine/base/Text.h"
#include "engine/base/TextNode.h"
#include "engine/physics/CollisionMesh.h"

namespace engine {
namespace {

// In the order of `Topology`: the number of indexes must be a multiple of this. A strip may have
// any number.
constexpr int kCornersOf[] = {3, 4, 2, 1, 1};

/// Adds one part's values of a channel behind those of the parts before, which have `before` corners. Who lacks the
/// channel while others have it gets zeros.
template <class T>
void appendChannel(std::vector<T>& all, const std::vector<T>& part, size_t before, size_t count) {
  // A channel that no part has had so far stays empty instead of being filled with zeros.
  if (all.empty() && part.empty()) return;
  // Makes up for earlier parts without the channel. With 4 corners before and a part of 3, an
  // empty channel grows to 4 zeros, takes the 3 values and ends at 7.
  all.resize(before);
  all.insert(all.end(), part.begin(), part.end());
  all.resize(before + count);
}

}  // namespace

size_t Mesh::checkedChannel(int channel) {
  if (channel < 0 || channel >= kUvChannels) throwIndexOutOfRange(channel, kUvChannels);
  return static_cast<size_t>(channel);
}

template <class T>
void Mesh::setChannel(std::vector<T>& channel, std::vector<T> values, const char* what) {
  // An empty list is allowed and removes the channel.
  if (!values.empty() && values.size() != data_.vertices.size()) {
    throw InvalidArgument(
        concat("mesh ", name(), " has ", vertexCount(), " corners, but got ", int64_t(values.size()), " ", what));
  }
  channel = std::move(values);
  ++version_;
}

// The check of the indexes precedes any change, so a throw leaves the mesh as it was. The bounds
// are not touched here; `setIndexes` or `updateBounds` makes them anew.
void Mesh::setVertices(std::vector<Vector3> vertices) {
  const int count = static_cast<int>(vertices.size());
  for (const Submesh& submesh : data_.submeshes) {
    for (const int index : submesh.indexes) {
      if (index < count) continue;
      throw InvalidArgument(
          concat("mesh ", name(), " still connects corner ", index, "; clear it before it gets ", count));
    }
  }
  data_.vertices = std::move(vertices);
  const auto fit = [count](auto& channel) {
    // Empty channels stay empty. Going from 4 corners to 6 gives a present channel two default
    // values at its end.
    if (!channel.empty()) channel.resize(count);
  };
  fit(data_.normals);
  fit(data_.tangents);
  fit(data_.colors);
  for (auto& uv : data_.uv) fit(uv);
  fit(data_.boneWeights);
  ++version_;
}

void Mesh::setNormals(std::vector<Vector3> normals) { setChannel(data_.normals, std::move(normals), "normals"); }
void Mesh::setColors(std::vector<Color> colors) { setChannel(data_.colors, std::move(colors), "colours"); }
void Mesh::setUv(std::vector<Vector2> uv, int channel) {
  setChannel(data_.uv[checkedChannel(channel)], std::move(uv), "texture coordinates");
}
void Mesh::setBoneWeights(std::vector<BoneWeight> weights) {
  setChannel(data_.boneWeights, std::move(weights), "bone weights");
}

void Mesh::setSubmeshCount(int count) {
  data_.submeshes.resize(static_cast<size_t>(std::max(count, 0)));
  ++version_;
}

// Both checks come before the first change. `submesh` may be at most `submeshCount()`, which adds
// one; the places must already be set.
void Mesh::setIndexes(std::vector<int> indexes, int submesh, Topology topology, bool boundsToo) {
  const int corners = kCornersOf[static_cast<int>(topology)];
  if (indexes.size() % corners != 0) {
    throw InvalidArgument(
        concat("mesh ", name(), " got ", int64_t(indexes.size()), " indexes, no multiple of ", corners));
  }
  for (const int index : indexes) {
    if (index < 0 || index >= vertexCount()) {
      throw InvalidArgument(concat("mesh ", name(), " has ", vertexCount(), " corners, but got index ", index));
    }
  }
  if (submesh == submeshCount()) data_.submeshes.emplace_back();
  data_.submeshes[submesh] = {topology, std::move(indexes)};
  if (boundsToo) updateBounds();
  ++version_;
}

// A quad 0, 1, 2, 3 becomes 0, 1, 2 and 0, 2, 3, which keeps the direction in which the corners
// run. Lines and points give nothing, so the result always comes in threes for `updateNormals`.
std::vector<int> Mesh::triangles(int submesh) const {
  const auto& [topology, indexes] = data_.submeshes[submesh];
  if (topology == Topology::Triangles) return indexes;
  std::vector<int> result;
  if (topology == Topology::Quads) {
    for (size_t i = 0; i < indexes.size(); i += 4) {
      result.insert(result.end(), {indexes[i], indexes[i + 1], indexes[i + 2]});
      result.insert(result.end(), {indexes[i], indexes[i + 2], indexes[i + 3]});
    }
  }
  return result;
}

std::vector<int> Mesh::triangles() const {
  std::vector<int> all;
  for (int i = 0; i < submeshCount(); ++i) {
    const std::vector<int> some = triangles(i);
    all.insert(all.end(), some.begin(), some.end());
  }
  return all;
}

void Mesh::updateBounds() {
  if (data_.vertices.empty()) {
    data_.bounds = {};
    return;
  }
  // Starts from a real corner, as starting from zero would stretch the box to the origin.
  Vector3 min = data_.vertices.front(), max = min;
  for (const Vector3& vertex : data_.vertices) {
    min = Vector3::min(min, vertex);
    max = Vector3::max(max, vertex);
  }
  data_.bounds = Bounds::fromCorners(min, max);
}

void Mesh::updateNormals() {
  data_.normals.assign(data_.vertices.size(), Vector3());
  const std::vector<int> corners = triangles();
  for (size_t i = 0; i < corners.size(); i += 3) {
    const Vector3& a = data_.vertices[corners[i]];
    // The length of the cross product is twice the triangle's area, so adding it before
    // normalizing lets larger triangles count more. Corners at the same place but with different
    // indexes are not blended, which keeps hard edges.
    const Vector3 normal = Vector3::cross(data_.vertices[corners[i + 1]] - a, data_.vertices[corners[i + 2]] - a);
    for (size_t j = i; j < i + 3; ++j) data_.normals[corners[j]] += normal;
  }
  for (Vector3& normal : data_.normals) normal = normal.normalized();
  ++version_;
}

void Mesh::clear() {
  data_ = {};
  ++version_;
}

// Copies the data but not the cached collision mesh; the copy makes its own when asked.
Ptr<Mesh> Mesh::clone() const {
  const auto copy = make<Mesh>();
  copy->data_ = data_;
  copy->setName(name());
  return copy;
}

Ptr<CollisionMesh> Mesh::collisionMesh() {
  // Made at the first request and again only after the version has changed, so repeated calls
  // share one object.
  if (!collision_ || collisionVersion_ != version_) collision_ = make<CollisionMesh>(data_.vertices, triangles());
  collisionVersion_ = version_;
  return collision_;
}

// Collects into `whole` and reads the parts' data only before the final move, so this mesh may
// itself be one of the parts.
void Mesh::combine(const List<Part>& parts, bool mergeSubmeshes, bool usePlaces) {
  Data whole;
  for (const Part& part : parts) {
    const Data& mesh = part.mesh->data_;
    const size_t before = whole.vertices.size(), count = mesh.vertices.size();
    // Bones are numbered on from the bind poses gathered so far: after a part with 2 of them, bone
    // 0 of the next part becomes 2.
    const int firstBone = static_cast<int>(whole.bindPoses.size());
    appendChannel(whole.vertices, mesh.vertices, before, count);
    appendChannel(whole.normals, mesh.normals, before, count);
    appendChannel(whole.tangents, mesh.tangents, before, count);
    appendChannel(whole.colors, mesh.colors, before, count);
    for (int i = 0; i < kUvChannels; ++i) appendChannel(whole.uv[i], mesh.uv[i], before, count);
    appendChannel(whole.boneWeights, mesh.boneWeights, before, count);
    whole.bindPoses.insert(whole.bindPoses.end(), mesh.bindPoses.begin(), mesh.bindPoses.end());

    if (usePlaces) {
      // The inverse transpose keeps normals at right angles to surfaces under uneven scale: at
      // size (2, 1, 1) the direction (1, 1, 0) turns into (0.5, 1, 0) before it is normalized.
      const Matrix4 turn = part.place.inverse().transposed();
      for (size_t i = before; i < before + count; ++i) {
        whole.vertices[i] = part.place.point(whole.vertices[i]);
        if (!whole.normals.empty()) whole.normals[i] = turn.direction(whole.normals[i]).normalized();
      }
    }
    for (size_t i = before; i < whole.boneWeights.size(); ++i) {
      for (int& bone : whole.boneWeights[i].bones) bone += firstBone;
    }
    // When merging, only the first part opens a submesh and the later ones add to it.
    if (!mergeSubmeshes || whole.submeshes.empty()) whole.submeshes.emplace_back();
    // Indexes count from the part's own first corner, so they are shifted by the corners before
    // it. Quads arrive here as triangles.
    for (const int index : part.mesh->triangles(part.submesh)) {
      whole.submeshes.back().indexes.push_back(static_cast<int>(before) + index);
    }
  }
  data_ = std::move(whole);
  updateBounds();
  ++version_;
}

void Mesh::readSolids(const TextNode& solids, const List<Vector3>& pivots) {
  List<Part> parts;
  for (const TextNode& solid : solids.items) {
    // The simple shapes are shared, so colours and weights go onto a clone.
    const Ptr<Mesh> mesh = shape(solid.at("shape").as<Shape>())->clone();
    const size_t count = mesh->vertices().size();
    mesh->setColors(std::vector(count, solid.get("color", Color::white)));
    if (!pivots.empty()) {
      const int bone = solid.get("bone", 0);
      if (bone < 0 || bone >= pivots.count()) solid.fail(concat("there is no bone ", bone));
      // Every corner follows its one bone with full weight, which makes the solid stiff.
      mesh->setBoneWeights(std::vector(count, BoneWeight{{bone}, {1}}));
    }
    const Rotation turn = Rotation::euler(solid.get("rot", Vector3()));
    parts.add({mesh, 0, Matrix4::placement(solid.get("pos", Vector3()), turn, solid.get("size", Vector3::one))});
  }
  combine(parts);
  // Added after `combine`, which replaces all data including bind poses. An unturned bone at (0,
  // 1.5, 0) has the inverse placement (0, -1.5, 0).
  for (const Vector3& pivot : pivots) data_.bindPoses.push_back(Matrix4::placement(-pivot, {}));
}

void Mesh::readText(const TextNode& text) {
  if (const TextNode* shapeName = text.find("shape")) {
    data_ = shape(shapeName->as<Shape>())->data_;
    return;
  }
  using Vectors = List<Vector3>;
  if (const TextNode* solids = text.find("solids")) return readSolids(*solids, text.get("pivots", Vectors()));
  setVertices(text.at("vertices").as<Vectors>());
  setUv(text.get("uv", List<Vector2>()));
  setColors(text.get("colors", List<Color>()));
  // Starting from none, each list is set at the index `submeshCount()` and is thereby appended:
  // the first at 0, the next at 1.
  setSubmeshCount(0);
  for (const TextNode& submesh : text.at("submeshes").items) setTriangles(submesh.as<List<int>>(), submeshCount());
  // Comes last because computed normals need the triangles.
  text.find("normals") ? setNormals(text.at("normals").as<Vectors>()) : updateNormals();
}

}  // namespace engine
