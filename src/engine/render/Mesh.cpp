/*
 * Stores a mesh as parallel channels: normals, tangents, colours, texture coordinates and bone
 * weights are each either empty or as long as vertices_. The setters check this before they change
 * anything, so vertices come first, then the other channels and the indexes that refer to them.
 * Changes to channels and indexes raise version_, by which a change can be noticed. combine()
 * builds its result in a separate mesh and takes it over at the end.
 */
#include "engine/render/Mesh.h"

#include "engine/base/Text.h"

namespace engine {
namespace {

// Corners for each shape, looked up by the number of the Topology, so the order must match that
// enum. A 1 lets any count of indexes pass.
constexpr int kCornersOf[] = {3, 4, 2, 1, 1};

/// Adds one part's values of a channel behind those of the parts before, which have `before` corners. Who lacks the
/// channel while others have it gets zeros.
template <class T>
void appendChannel(std::vector<T>& all, const std::vector<T>& part, size_t before, size_t count) {
  if (all.empty() && part.empty()) return;
  // If normals first appear in a second part of 3 corners after one of 4, this adds 4 default
  // values, the insert brings 3, and the last resize keeps 7. If the part lacks them, the last
  // resize fills its 3 instead.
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
  if (!values.empty() && values.size() != vertices_.size()) {
    throw InvalidArgument(
        concat("mesh ", name, " has ", vertexCount(), " corners, but got ", int64_t(values.size()), " ", what));
  }
  channel = std::move(values);
  ++version_;
}

void Mesh::setVertices(std::vector<Vector3> vertices) {
  const int count = static_cast<int>(vertices.size());
  // All indexes are checked before anything is replaced, so a throw leaves the mesh as it was.
  // Index 5, for example, forbids a list of 4 corners.
  for (const Submesh& submesh : submeshes_) {
    for (const int index : submesh.indexes) {
      if (index < count) continue;
      throw InvalidArgument(
          concat("mesh ", name, " still connects corner ", index, "; clear it before it gets ", count));
    }
  }
  vertices_ = std::move(vertices);
  // Channels in use are cut or padded to the new count, and empty ones stay empty. The bounds are
  // not renewed here; that takes updateBounds() or setIndexes() with boundsToo.
  const auto fit = [count](auto& channel) {
    if (!channel.empty()) channel.resize(count);
  };
  fit(normals_);
  fit(tangents_);
  fit(colors_);
  for (auto& uv : uv_) fit(uv);
  fit(boneWeights_);
  ++version_;
}

void Mesh::setNormals(std::vector<Vector3> normals) { setChannel(normals_, std::move(normals), "normals"); }
void Mesh::setTangents(std::vector<Vector4> tangents) { setChannel(tangents_, std::move(tangents), "tangents"); }
void Mesh::setColors(std::vector<Color> colors) { setChannel(colors_, std::move(colors), "colours"); }
void Mesh::setUv(std::vector<Vector2> uv, int channel) {
  setChannel(uv_[checkedChannel(channel)], std::move(uv), "texture coordinates");
}
void Mesh::setBoneWeights(std::vector<BoneWeight> weights) {
  setChannel(boneWeights_, std::move(weights), "bone weights");
}

void Mesh::setSubmeshCount(int count) {
  submeshes_.resize(static_cast<size_t>(std::max(count, 0)));
  ++version_;
}

void Mesh::setIndexes(std::vector<int> indexes, int submesh, Topology topology, bool boundsToo) {
  const int corners = kCornersOf[static_cast<int>(topology)];
  if (indexes.size() % corners != 0) {
    throw InvalidArgument(
        concat("mesh ", name, " got ", int64_t(indexes.size()), " indexes, no multiple of ", corners));
  }
  for (const int index : indexes) {
    if (index < 0 || index >= vertexCount()) {
      throw InvalidArgument(concat("mesh ", name, " has ", vertexCount(), " corners, but got index ", index));
    }
  }
  // The number just past the last submesh appends one. Anything higher needs setSubmeshCount()
  // first.
  if (submesh == submeshCount()) submeshes_.emplace_back();
  submeshes_[submesh] = {topology, std::move(indexes)};
  if (boundsToo) updateBounds();
  ++version_;
}

std::vector<int> Mesh::triangles(int submesh) const {
  const auto& [topology, indexes] = submeshes_[submesh];
  if (topology == Topology::Triangles) return indexes;
  std::vector<int> result;
  // A quad 0 1 2 3 becomes 0 1 2 and 0 2 3, which keeps its direction of turning. Topologies other
  // than triangles and quads give an empty list.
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
  if (vertices_.empty()) {
    bounds_ = {};
    return;
  }
  // Starting from a real corner rather than from zero keeps the origin out of the box unless the
  // mesh reaches it.
  Vector3 min = vertices_.front(), max = min;
  for (const Vector3& vertex : vertices_) {
    min = Vector3::min(min, vertex);
    max = Vector3::max(max, vertex);
  }
  bounds_ = Bounds::fromCorners(min, max);
}

void Mesh::updateNormals() {
  normals_.assign(vertices_.size(), Vector3());
  const std::vector<int> corners = triangles();
  for (size_t i = 0; i < corners.size(); i += 3) {
    const Vector3& a = vertices_[corners[i]];
    // The cross product is left at its length, twice the triangle's area, so large triangles weigh
    // more in the sum. Corners are smoothed only across triangles that share their index.
    const Vector3 normal = Vector3::cross(vertices_[corners[i + 1]] - a, vertices_[corners[i + 2]] - a);
    for (size_t j = i; j < i + 3; ++j) normals_[corners[j]] += normal;
  }
  for (Vector3& normal : normals_) normal = normal.normalized();
  ++version_;
}

void Mesh::clear() { copyFrom(Mesh()); }

Ptr<Mesh> Mesh::clone() const {
  const auto copy = make<Mesh>();
  copy->copyFrom(*this);
  copy->name = name;
  return copy;
}

void Mesh::copyFrom(const Mesh& other) {
  // The assignment below also overwrites name and version, so both are saved. Counting on from the
  // own version keeps it rising: a mesh at 7 that copies one at 2 ends at 8.
  const uint32_t next = version_ + 1;
  std::string ownName = std::move(name);
  *this = other;
  name = std::move(ownName);
  version_ = next;
}

// Each part brings all corners of its mesh but only the triangles of its one submesh. Since this
// mesh stays untouched until the end, it may be among the parts itself.
void Mesh::combine(const List<Part>& parts, bool mergeSubmeshes, bool usePlaces) {
  Mesh whole;
  for (const Part& part : parts) {
    const Mesh& mesh = *part.mesh;
    const size_t before = whole.vertices_.size(), count = mesh.vertices_.size();
    const int firstBone = static_cast<int>(whole.bindPoses_.size());
    appendChannel(whole.vertices_, mesh.vertices_, before, count);
    appendChannel(whole.normals_, mesh.normals_, before, count);
    appendChannel(whole.tangents_, mesh.tangents_, before, count);
    appendChannel(whole.colors_, mesh.colors_, before, count);
    for (int i = 0; i < kUvChannels; ++i) appendChannel(whole.uv_[i], mesh.uv_[i], before, count);
    appendChannel(whole.boneWeights_, mesh.boneWeights_, before, count);
    whole.bindPoses_.insert(whole.bindPoses_.end(), mesh.bindPoses_.begin(), mesh.bindPoses_.end());

    if (usePlaces) {
      // Normals need the inverse transposed matrix to stay upright on their surface when the place
      // scales unevenly; normalizing then restores their length.
      const Matrix4 turn = part.place.inverse().transposed();
      for (size_t i = before; i < before + count; ++i) {
        whole.vertices_[i] = part.place.point(whole.vertices_[i]);
        if (!whole.normals_.empty()) whole.normals_[i] = turn.direction(whole.normals_[i]).normalized();
      }
    }
    // Bone numbers count within their own mesh. After a part with 2 bind poses, bone 0 of the next
    // becomes 2. Without weights the loop does not run.
    for (size_t i = before; i < whole.boneWeights_.size(); ++i) {
      for (int& bone : whole.boneWeights_[i].bones) bone += firstBone;
    }
    // Merging puts all triangles into the first submesh; otherwise each part gets its own, even if
    // it has no triangles.
    if (!mergeSubmeshes || whole.submeshes_.empty()) whole.submeshes_.emplace_back();
    for (const int index : mesh.triangles(part.submesh)) {
      // Indexes move behind the corners of earlier parts: with 4 before, index 2 becomes 6.
      whole.submeshes_.back().indexes.push_back(static_cast<int>(before) + index);
    }
  }
  whole.updateBounds();
  copyFrom(whole);
}

}  // namespace engine
