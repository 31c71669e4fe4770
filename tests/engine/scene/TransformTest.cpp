/*
 * Checks the arithmetic and the tree rules of transforms on a chain of three objects, parent over
 * child over leaf. Tests change local or world values at one level and read the result at another,
 * so a cached value that is not renewed after a change above it shows up as a wrong position. The
 * rest covers changing parents, the order of siblings, finding by path, and moving in own or world
 * space.
 */
#include "engine/scene/Transform.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/scene/SceneObject.h"
#include "engine/testing/TestStage.h"

namespace engine {
namespace {

class TransformTest : public testing::Test {
 protected:
  static Ptr<Transform> create(const std::string& name, const Ptr<Transform>& parent = nullptr) {
    return SceneObject::create(name, parent)->transform();
  }
  // Members are initialised in the order of declaration, so the stage stands before the first
  // object is made, and a parent before its child.
  TestStage stage;
  const Ptr<Transform> parent = create("parent"), child = create("child", parent), leaf = create("leaf", child);
};

TEST_F(TransformTest, WorldValuesAreRightAfterAnyChange) {
  child->setLocalPosition({0, 0, 2});
  leaf->setLocalPosition({1, 0, 0});
  EXPECT_EQ(leaf->position(), Vector3(1, 0, 2));
  // Reading must not change the version, while a change two levels up must; that lets a holder of
  // the number notice moves it did not make.
  const uint32_t version = leaf->version();
  EXPECT_EQ(leaf->version(), version);

  parent->setEulerAngles({0, 90, 0});
  EXPECT_NE(leaf->version(), version);
  // A turn of 90 about y takes z to x and x to -z, so (1, 0, 2) becomes (2, 0, -1).
  EXPECT_EQ(leaf->position(), Vector3(2, 0, -1));
  EXPECT_EQ(leaf->forward(), Vector3::right);
  parent->setLocalScale({1, 1, 3});
  // Scale applies before the turn: (1, 0, 2) is stretched to (1, 0, 6) and then turned to (6, 0,
  // -1).
  EXPECT_EQ(leaf->position(), Vector3(6, 0, -1));
  EXPECT_EQ(leaf->scale(), Vector3(1, 1, 3));

  // World values are set below a turned and stretched parent, so the setters have to undo both to
  // find the local ones.
  leaf->setPosition({5, 6, 7});
  leaf->setRotation(Rotation::identity);
  EXPECT_EQ(leaf->position(), Vector3(5, 6, 7));
  EXPECT_EQ(leaf->forward(), Vector3::forward);
}

TEST_F(TransformTest, PointsVectorsAndDirectionsGoThereAndBack) {
  parent->setPosition({10, 0, 0});
  parent->setEulerAngles({0, 90, 0});
  parent->setLocalScale({2, 2, 2});
  // The point is scaled to (0, 0, 2), turned to (2, 0, 0) and moved to (12, 0, 0). A vector leaves
  // out the move, a direction the scale as well.
  EXPECT_EQ(parent->toWorldPoint({0, 0, 1}), Vector3(12, 0, 0));
  EXPECT_EQ(parent->toWorldVector({0, 0, 1}), Vector3(2, 0, 0));
  EXPECT_EQ(parent->toWorldDirection({0, 0, 1}), Vector3(1, 0, 0));
  EXPECT_EQ(parent->toLocalPoint({12, 0, 0}), Vector3(0, 0, 1));
  EXPECT_EQ(parent->localToWorld().point({0, 0, 1}), Vector3(12, 0, 0));
  EXPECT_EQ(parent->worldToLocal().point({12, 0, 0}), Vector3(0, 0, 1));
}

TEST_F(TransformTest, ANewParentKeepsThePlaceInTheWorldUnlessToldOtherwise) {
  const auto other = create("other");
  other->setPosition({5, 5, 5});
  other->setEulerAngles({0, 90, 0});
  other->setLocalScale({2, 2, 2});
  child->setPosition({1, 2, 3});

  child->setParent(other);
  EXPECT_EQ(child->position(), Vector3(1, 2, 3));
  EXPECT_EQ(child->forward(), Vector3::forward);
  EXPECT_EQ(child->scale(), Vector3::one);
  // With false the local values stay and the place in the world may change; as parent is still
  // unmoved at the origin, both positions agree.
  child->setParent(parent, false);
  EXPECT_EQ(child->position(), child->localPosition());
  child->setParent(nullptr);
  EXPECT_EQ(child->parent(), nullptr);

  child->setLocalScale(Vector3::one);
  // Below a scale of zero no local scale gives a world scale of one, so dividing by the parent's
  // scale cannot work here.
  other->setLocalScale(Vector3::zero);
  child->setParent(other);
  other->setLocalScale(Vector3::one);
  EXPECT_EQ(child->scale(), Vector3::one) << "below what grows from nothing it would never be seen";

  // The leaf hangs below child, so this would close a ring.
  EXPECT_THROW(child->setParent(leaf), InvalidArgument);
  const auto sleeping = SceneObject::createAsleep("template");
  EXPECT_THROW(child->setParent(sleeping->transform()), InvalidArgument);
}

TEST_F(TransformTest, ChildrenKeepTheirOrder) {
  const auto b = create("b", parent), c = create("c", parent);
  EXPECT_THAT(parent->children(), testing::ElementsAre(child, b, c));
  // The order goes from child, b, c to c, child, b, and with the next call to c, b, child.
  c->setSiblingIndex(0);
  child->setAsLastSibling();
  EXPECT_THAT(parent->children(), testing::ElementsAre(c, b, child));
  EXPECT_EQ(b->siblingIndex(), 1);
  EXPECT_THROW(parent->child(3), IndexOutOfRange);

  // Objects without a parent are siblings of one another, and parent was made first.
  const auto root = create("root");
  EXPECT_EQ(root->siblingIndex(), 1);
  root->setAsFirstSibling();
  EXPECT_EQ(parent->siblingIndex(), 1);
}

TEST_F(TransformTest, ChildrenAreFoundByPathAlsoWhenInactive) {
  leaf->object()->setActive(false);
  EXPECT_EQ(parent->find("child/leaf"), leaf);
  // A path starts at a direct child; deeper levels are not searched for a lone name.
  EXPECT_EQ(parent->find("leaf"), nullptr);
  EXPECT_EQ(leaf->root(), parent);
  EXPECT_TRUE(leaf->isChildOf(parent));
  EXPECT_FALSE(parent->isChildOf(leaf));
}

TEST_F(TransformTest, TurningAndMoving) {
  child->lookAt({10, 0, 0});
  EXPECT_EQ(child->forward(), Vector3::right);
  child->translate({0, 0, 1});
  EXPECT_EQ(child->position(), Vector3(1, 0, 0));
  child->translate({0, 0, 1}, Transform::Space::World);
  EXPECT_EQ(child->position(), Vector3(1, 0, 1));
  child->rotate({0, -90, 0});
  EXPECT_EQ(child->forward(), Vector3::forward);
  // From the centre, child lies at (1, 0, 0); the turn takes that to (0, 0, -1), and adding the
  // centre gives the origin. Its own facing turns along.
  child->rotateAround({0, 0, 1}, Vector3::up, 90);
  EXPECT_EQ(child->position(), Vector3(0, 0, 0));
  EXPECT_EQ(child->forward(), Vector3::right);
}

}  // namespace
}  // namespace engine
