/*
 * Checks that a mesh keeps its channels consistent, that the built-in shapes face outwards, and
 * that combining, skinning, loading and colliders all use the same vertex data. Rejected changes
 * throw and leave the mesh as it was. The helper boned() supplies a small triangle with two bones,
 * which the tests of combining and skinning share. Triangles are wound clockwise as seen from the
 * front.
 */
#include "engine/render/shapes/Mesh.h"

#include <gtest/gtest.h>

#include "RenderStage.h"
#include "engine/assets/Template.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/shapes/SkinnedRenderer.h"

using namespace engine;

namespace {

TEST(Mesh, ChannelsFitTogether) {
  const auto mesh = make<Mesh>();
  mesh->setVertices({{0, 0}, {0, 1}, {1, 1}, {1, 0}});
  mesh->setUv({{0, 0}, {0, 1}, {1, 1}, {1, 0}});
  mesh->setIndexes({0, 1, 2, 3}, 0, Mesh::Topology::Quads);
  mesh->updateNormals();
  EXPECT_EQ(mesh->normals()[3], Vector3::back) << "clockwise seen from the front";
  // The quad 0, 1, 2, 3 is split along the diagonal from 0 to 2.
  EXPECT_EQ(mesh->triangles(), (std::vector<int>{0, 1, 2, 0, 2, 3}));
  EXPECT_EQ(mesh->bounds().size(), Vector3(1, 1, 0));

  // Every channel needs one entry per vertex, here four. Below, index 4 lies past the last vertex,
  // and two indexes make no triangle.
  EXPECT_THROW(mesh->setColors({Color::red}), InvalidArgument);
  EXPECT_THROW(mesh->setTriangles({0, 1, 4}), InvalidArgument);
  EXPECT_THROW(mesh->setTriangles({0, 1}), InvalidArgument);
  EXPECT_THROW(mesh->setVertices({{0, 0}}), InvalidArgument) << "the quad still needs four";
  EXPECT_EQ(mesh->vertexCount(), 4);
  mesh->clear();
  mesh->setVertices({{0, 0}});
  // clear() drops the other channels too, otherwise four old uv entries would stand beside one
  // vertex.
  EXPECT_TRUE(mesh->uv().empty());
}

TEST(Mesh, ShapesLookOutwards) {
  RenderStage stage;
  using Shape = Mesh::Shape;
  for (const auto& [shape, size] : {std::pair(Shape::Cube, Vector3(1, 1, 1)),
                                    {Shape::Sphere, {1, 1, 1}},
                                    {Shape::Capsule, {1, 2, 1}},
                                    {Shape::Cylinder, {1, 2, 1}}}) {
    const auto mesh = Mesh::shape(shape);
    EXPECT_EQ(mesh->bounds().size(), size) << mesh->name();
    const std::vector<int> corners = mesh->triangles();
    for (size_t i = 0; i < corners.size(); i += 3) {
      const Vector3 &a = mesh->vertices()[corners[i]], &b = mesh->vertices()[corners[i + 1]],
                    &c = mesh->vertices()[corners[i + 2]];
      const Vector3 normal = Vector3::cross(b - a, c - a);
      // The shapes surround the origin, so a + b + c points from the centre towards the triangle
      // and must agree with its normal. A triangle without area gives a zero product and passes.
      EXPECT_GE(Vector3::dot(normal, a + b + c), -1e-6f) << mesh->name() << " triangle " << i / 3;
      EXPECT_GE(Vector3::dot(normal, mesh->normals()[corners[i]]), -1e-6f) << mesh->name() << " normal " << i / 3;
    }
  }
}

// Builds a triangle whose corners hang on bone 0, on both bones by halves, and on bone 1. The
// vertices come first because the other channels and the indexes are checked against their count.
Ptr<Mesh> boned(float x) {
  const auto mesh = make<Mesh>();
  mesh->setVertices({{x, 0}, {x, 1}, {x + 1, 0}});
  mesh->setNormals({Vector3::back, Vector3::back, Vector3::back});
  mesh->setTriangles({0, 1, 2});
  mesh->setBoneWeights({{{0}, {1}}, {{0, 1}, {0.5f, 0.5f}}, {{1}, {1}}});
  mesh->setBindPoses({Matrix4(), Matrix4()});
  return mesh;
}

TEST(Mesh, CombinesPartsWithTheirBones) {
  const auto whole = make<Mesh>();
  const Matrix4 lifted = Matrix4::placement({0, 5, 0}, Rotation::identity);
  whole->combine({{boned(0), 0, lifted}, {boned(3), 0, lifted}});
  EXPECT_EQ(whole->submeshCount(), 1);
  EXPECT_EQ(whole->triangles(), (std::vector<int>{0, 1, 2, 3, 4, 5}));
  // Vertex 4 is the second corner of the second part: (3, 1) lifted by 5.
  EXPECT_EQ(whole->vertices()[4], Vector3(3, 6));
  // The bones of the second part are counted on after the two of the first, so its bone 1 becomes
  // 3.
  EXPECT_EQ(whole->boneWeights()[5].bones[0], 3);
  EXPECT_EQ(whole->bindPoses().size(), 4u);
  // The two flags keep the parts as separate submeshes and ignore their matrices. The old content
  // is replaced, not added to.
  whole->combine({{boned(0), 0, lifted}, {boned(3), 0, lifted}}, false, false);
  EXPECT_EQ(whole->submeshCount(), 2);
  EXPECT_EQ(whole->vertices()[4], Vector3(3, 1));
}

TEST(Mesh, SkinnedOnesFollowTheirBones) {
  RenderStage stage;
  const auto skin = RenderStage::place<SkinnedRenderer>("hero", {10, 0, 0});
  const auto left = RenderStage::place<MeshRenderer>("left"), right = RenderStage::place<MeshRenderer>("right");
  skin->mesh = boned(0);
  skin->bones = {left->transform(), right->transform()};
  right->transform()->setPosition({0, 4, 0});
  const auto baked = make<Mesh>();
  skin->bake(*baked);
  // The result is in the space of the object at x = 10. The middle corner is halfway between (0,
  // 1) and (0, 5), so (0, 3) in the world and (-10, 3) here.
  EXPECT_EQ(baked->vertices(), (std::vector<Vector3>{{-10, 0}, {-10, 3}, {-9, 4}}));
  EXPECT_EQ(baked->triangles().size(), 3u);

  skin->rootBone = right->transform();
  // With a root bone the bounds move along with that bone, which stands 4 up, and no longer with
  // the object.
  EXPECT_EQ(skin->bounds().min(), Vector3(0, 4));
  destroyNow(right->object());
  skin->bake(*baked);
  EXPECT_EQ(baked->vertices()[2], Vector3(1, 0)) << "without its bone a part stays at the object";
}

TEST(Mesh, IsReadFromText) {
  RenderStage stage;
  AssetStore::addFile("sail.mesh", "{vertices: [[0, 0, 0], [0, 1, 0], [1, 1, 0]], submeshes: [[0, 1, 2]]}");
  AssetStore::addFile("box.mesh", "shape: Cube");
  AssetStore::addFile("bad.mesh", "{vertices: [[0, 0, 0]], submeshes: [[0, 1, 2]]}");
  // The file gives no normals, so they are worked out from the triangles.
  EXPECT_EQ(AssetStore::load<Mesh>("sail.mesh")->normals()[0], Vector3::back);
  // Each of the six faces has four corners of its own, so that normals stay flat.
  EXPECT_EQ(AssetStore::load<Mesh>("box.mesh")->vertexCount(), 24);
  EXPECT_EQ(AssetStore::load<Mesh>("bad.mesh"), nullptr);
  EXPECT_EQ(TestStage::takeErrors().size(), 1u);
}

TEST(Mesh, CollidersTakeItsSurface) {
  RenderStage stage;
  // The prefab names a collider, a type that the stage's own constructor does not register.
  registerPhysics();
  AssetStore::addFile("box.mesh", "shape: Cube");
  AssetStore::addFile("house.prefab", "{object: house, components: [{MeshCollider: {mesh: $box.mesh}}]}");
  const auto house = AssetStore::load<Template>("house.prefab")->create();
  EXPECT_EQ(house->component<Collider>()->bounds().size(), Vector3::one);
  EXPECT_EQ(house->clone()->component<Collider>()->bounds().size(), Vector3::one);
  EXPECT_EQ(TestStage::takeErrors().size(), 0u);
}

}  // namespace
