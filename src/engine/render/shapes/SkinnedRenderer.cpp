/*
 * Computes where bones carry a mesh. `pose` gives one matrix per bind pose, and `bake` blends them
 * by the weights of each vertex and writes the result into another mesh. `bounds` follows the root
 * bone alone and does not look at the pose.
 */
#include "engine/render/shapes/SkinnedRenderer.h"

#include "engine/render/shapes/Mesh.h"
#include "engine/scene/Transform.h"

namespace engine {

std::vector<Matrix4> SkinnedRenderer::pose() const {
  if (!mesh || bones.empty() || mesh->bindPoses().empty()) return {};
  // Starting from the placement also covers a bone list shorter than the bind poses.
  std::vector<Matrix4> pose(mesh->bindPoses().size(), placement());
  for (size_t i = 0; i < pose.size() && i < bones.size(); ++i) {
    // Read from right to left: the bind pose takes a point into the bone's space, the bone takes
    // it into the world.
    if (const Ptr<Transform>& bone = bones[i]) pose[i] = bone->localToWorld() * mesh->bindPoses()[i];
  }
  return pose;
}

void SkinnedRenderer::bake(Mesh& target) const {
  if (!mesh) return target.clear();
  // Scale is left out of the inverse and so stays in the baked vertices: without bones, a vertex
  // at x = 1 on an object scaled by 2 is baked at x = 2.
  const Matrix4 toObject = Matrix4::placement(transform()->position(), transform()->rotation()).inverse();
  const std::vector<Matrix4> pose = this->pose();
  const auto& weights = mesh->boneWeights();

  std::vector<Vector3> vertices = mesh->vertices(), normals = mesh->normals();
  for (size_t i = 0; i < vertices.size(); ++i) {
    Vector3 vertex, normal;
    const auto add = [&](const Matrix4& place, float weight) {
      vertex += place.point(vertices[i]) * weight;
      if (!normals.empty()) normal += place.direction(normals[i]) * weight;
    };
    // Without a pose or weights the whole mesh moves rigidly with the object.
    if (pose.empty() || weights.empty()) {
      add(placement(), 1);
    } else {
      for (int j = 0; j < 4; ++j) {
        // Unused slots are skipped before their bone index is looked up, as `at` throws on a bad
        // one. The sum is not divided by the total, so the weights of a vertex have to add up to
        // 1.
        if (weights[i].weights[j] != 0) add(pose.at(weights[i].bones[j]), weights[i].weights[j]);
      }
    }
    vertices[i] = toObject.point(vertex);
    if (!normals.empty()) normals[i] = toObject.direction(normal).normalized();
  }

  target.clear();
  target.setVertices(std::move(vertices));
  target.setNormals(std::move(normals));
  for (int i = 0; i < Mesh::kUvChannels; ++i) target.setUv(mesh->uv(i), i);
  target.setColors(mesh->colors());
  for (int i = 0; i < mesh->submeshCount(); ++i) {
    target.setIndexes(mesh->submesh(i).indexes, i, mesh->submesh(i).topology, false);
  }
  target.updateBounds();
}

Bounds SkinnedRenderer::bounds() const {
  // With neither a box nor a mesh the base class answers with a point at the object.
  if (!localBounds && !mesh) return Renderer::bounds();
  const Matrix4 place = rootBone ? rootBone->localToWorld() : placement();
  return (localBounds ? *localBounds : mesh->bounds()).placedBy(place);
}

}  // namespace engine
