#pragma once
#include <string>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/base/Containers.h"
#include "engine/math/Bounds.h"
#include "engine/math/Color.h"
#include "engine/math/Matrix4.h"
#include "engine/physics/CollisionSource.h"

namespace engine {

/// Corners and what connects them. Triangles are seen from the side on which their corners run clockwise.
///
/// Every channel but the places is empty or as long as the places; setting one of another length throws
/// InvalidArgument. New places cut or fill up the other channels. Its file:
///
///   shape: Cube                       # or its own corners:
///   vertices: [[0, 0, 0], [0, 1, 0], [1, 1, 0]]
///   uv: [[0, 0], [0, 1], [1, 1]]      # also normals, colors
///   submeshes: [[0, 1, 2]]
///
/// Or simple shapes together, each stiff on one bone; `pivots` are where the bones stand, unturned, in the mesh:
///
///   pivots: [[0, 0, 0], [0, 1.5, 0]]
///   solids:
///     - {shape: Sphere, pos: [0, 1.7, 0], rot: [0, 0, 0], size: [0.3, 0.3, 0.3], color: "#E0B090", bone: 1}
class Mesh : public Asset, public CollisionSource {
 public:
  enum class Topology { Triangles, Quads, Lines, LineStrip, Points };
  struct Submesh {
    Topology topology = Topology::Triangles;
    std::vector<int> indexes;
  };
  /// Up to four bones that move a corner, with weights that sum up to 1.
  struct BoneWeight {
    int bones[4] = {};
    float weights[4] = {};
  };
  static constexpr int kUvChannels = 4;

  const std::vector<Vector3>& vertices() const noexcept { return data_.vertices; }
  const std::vector<Vector3>& normals() const noexcept { return data_.normals; }
  const std::vector<Vector4>& tangents() const noexcept { return data_.tangents; }
  const std::vector<Color>& colors() const noexcept { return data_.colors; }
  const std::vector<Vector2>& uv(int channel = 0) const { return data_.uv[checkedChannel(channel)]; }
  const std::vector<BoneWeight>& boneWeights() const noexcept { return data_.boneWeights; }
  /// The inverse of each bone's place when the mesh was bound to it.
  const std::vector<Matrix4>& bindPoses() const noexcept { return data_.bindPoses; }

  void setVertices(std::vector<Vector3> vertices);
  void setNormals(std::vector<Vector3> normals);
  void setColors(std::vector<Color> colors);
  void setUv(std::vector<Vector2> uv, int channel = 0);
  void setBoneWeights(std::vector<BoneWeight> weights);
  void setBindPoses(std::vector<Matrix4> poses) { data_.bindPoses = std::move(poses); }

  int vertexCount() const noexcept { return static_cast<int>(data_.vertices.size()); }
  int submeshCount() const noexcept { return static_cast<int>(data_.submeshes.size()); }
  /// New ones are empty.
  void setSubmeshCount(int count);
  const Submesh& submesh(int index) const { return data_.submeshes[index]; }
  /// An index that is no corner throws InvalidArgument. Adds the submesh when it is the next one. The bounds are made
  /// anew unless told otherwise.
  void setIndexes(std::vector<int> indexes, int submesh = 0, Topology topology = Topology::Triangles,
                  bool updateBounds = true);
  void setTriangles(std::vector<int> indexes, int submesh = 0) { setIndexes(std::move(indexes), submesh); }
  /// The corners of all triangles of all submeshes, quads as two.
  std::vector<int> triangles() const;
  std::vector<int> triangles(int submesh) const;

  const Bounds& bounds() const noexcept { return data_.bounds; }
  void setBounds(const Bounds& bounds) { data_.bounds = bounds; }
  void updateBounds();
  /// The mean of the triangles at each corner, larger ones counting more.
  void updateNormals();

  /// No corners, no submeshes.
  void clear();
  Ptr<Mesh> clone() const;
  /// Another number after every change.
  uint32_t version() const noexcept { return version_; }

  /// All triangles, for colliders.
  Ptr<CollisionMesh> collisionMesh() override;

  struct Part {
    Ptr<Mesh> mesh;
    int submesh = 0;
    Matrix4 place;
  };
  /// Becomes all the parts together, as one submesh or as one for each part, at their places unless told otherwise.
  /// Bones are listed one part after the other.
  void combine(const List<Part>& parts, bool mergeSubmeshes = true, bool usePlaces = true);

  // ---- Simple shapes around the origin, shared by all who ask. They are 1 wide; capsule and cylinder are 2 high, the
  // plane, which looks up, is 10 by 10. The quad looks back.
  enum class Shape { Cube, Sphere, Capsule, Cylinder, Plane, Quad };
  static Ptr<Mesh> shape(Shape shape);

 protected:
  void readText(const TextNode& text) override;
  void onUnload() override { clear(); }

 private:
  struct Data {
    std::vector<Vector3> vertices, normals;
    std::vector<Vector4> tangents;
    std::vector<Color> colors;
    std::vector<Vector2> uv[kUvChannels];
    std::vector<BoneWeight> boneWeights;
    std::vector<Matrix4> bindPoses;
    List<Submesh> submeshes;
    Bounds bounds;
  };
  void readSolids(const TextNode& solids, const List<Vector3>& pivots);
  static size_t checkedChannel(int channel);
  template <class T>
  void setChannel(std::vector<T>& channel, std::vector<T> values, const char* what);

  Data data_;
  uint32_t version_ = 0;
  Ptr<CollisionMesh> collision_;
  uint32_t collisionVersion_ = 0;
};

}  // namespace engine
