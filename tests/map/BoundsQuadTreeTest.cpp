/*
 * Compares the quad tree with a plain map of rectangles that is searched from end to end. Random
 * steps add, move and remove actors in both, and after each step the same random area is asked of
 * both. Any difference stops the test and names the step, which the fixed seed makes repeatable.
 */
#include "map/collision/BoundsQuadTree.h"

#include <gtest/gtest.h>

#include <map>
#include <random>

#include "actors/kinds/NPCActor.h"
#include "engine/testing/TestStage.h"

using namespace brelm;

namespace {

TEST(BoundsQuadTree, AnswersLikeAPlainSearch) {
  TestStage stage;
  std::mt19937 random(1);
  const auto upTo = [&](int64_t limit) { return static_cast<int64_t>(random() % limit); };
  // Crowds that split nodes, and strays that make the tree grow.
  const auto anyRect = [&](int size) {
    // One rectangle in fifty may lie up to 900 units out; the others are split about evenly
    // between a reach of 60 and a crowded one of 6.
    const int64_t reach = (upTo(50) == 0 ? 900 : upTo(2) ? 60 : 6) * VInt::One.i;
    VInt numbers[4];
    // The first two numbers are a position from -reach up to reach, the last two a width and
    // height from 0 up to size, so empty rectangles can occur too.
    for (int i = 0; i < 4; ++i) numbers[i] = VInt::Raw(i < 2 ? upTo(2 * reach) - reach : upTo(size * VInt::One.i));
    return VRect(VInt2(numbers[0], numbers[1]), VInt2(numbers[2], numbers[3]));
  };
  List<Ptr<NPCActor>> actors;
  for (int64_t i = 0; i < 200; ++i) {
    actors.add(make<NPCActor>());
    // Pairs of ids that are alike in their lower half.
    actors.back()->m_SerialID = i / 2 + (i % 2 << 32);
  }

  BoundsQuadTree tree(64, VInt2::zero, 2, 1);
  std::map<BaseSceneActor*, VRect> plain;
  for (int step = 0; step < 100'000; ++step) {
    BaseSceneActor* actor = actors[static_cast<int>(upTo(actors.count()))].get();
    // The map fills and empties in turns.
    if (upTo(100) < (step / 5000 % 2 ? 97 : 10)) {
      // Remove is also called for actors that are not in the tree, and has to report that nothing
      // was removed.
      ASSERT_EQ(tree.Remove(actor), plain.erase(actor) == 1) << step;
    } else {
      // Has to be read before the assignment below, which would create the entry.
      const bool isNew = !plain.contains(actor);
      plain[actor] = anyRect(2);
      isNew ? tree.Add(actor, plain[actor]) : tree.UpdateObj(actor, plain[actor]);
    }
    const VRect asked = anyRect(12);
    List<BaseSceneActor*> expected, found = tree.QueryObjects(asked);
    for (const auto& [one, rect] : plain) {
      if (rect.Overlaps(asked)) expected.add(one);
    }
    // The plain map runs through its actors in pointer order, while the tree may return them in
    // any order, so the found ones are sorted before comparing.
    found.sort();
    ASSERT_EQ(found, expected) << step;
  }
  // The last turn is an emptying one, as 99,999 / 5000 is 19 and odd; this makes sure that Clear()
  // has something to remove.
  tree.Add(actors[0].get(), anyRect(2));
  tree.Clear();
  EXPECT_TRUE(tree.QueryObjects(VInt3(), 2000).empty());
}

}  // namespace
