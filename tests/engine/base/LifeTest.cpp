/*
 * Checks what references, delegates and loops do when an object's life ends or a list changes
 * under them. An object can end one life and go on with the next, so callbacks and LifePtrs made
 * earlier must stay silent without becoming equal to those made later. Boss has two bases to show
 * that binding compares the method and the object, not the class used to name them.
 */
#include <gmock/gmock.h>

#include <unordered_set>

#include "engine/base/Containers.h"
#include "engine/base/Delegate.h"
#include "engine/base/Text.h"
#include "engine/base/Value.h"

using namespace engine;
using testing::ElementsAre;

namespace {

struct Voice {
  virtual ~Voice() = default;
  void Shout() { ++shouts; }
  int shouts = 0;
};
struct Monster : Object {
  virtual void Hit() { ++hits; }
  int hits = 0;
};
struct Boss : Monster, Voice {
  void Hit() override { hits += 10; }
};

TEST(Life, ACallbackOfAFormerLifeDoesNothing) {
  const auto monster = make<Monster>();
  const Delegate<void()> method = weakly(monster, &Monster::Hit), lambda = weakly(monster, [&] { monster->Hit(); });
  method(), lambda();
  EXPECT_EQ(monster->hits, 2);
  EXPECT_EQ(lambda.target(), monster.raw());
  monster->endLife();
  method(), lambda();
  EXPECT_EQ(monster->hits, 2);
  EXPECT_FALSE(method == weakly(monster, &Monster::Hit)) << "the next life could not register its own";
}

TEST(Life, EndedReferencesStayApart) {
  const auto a = make<Monster>(), b = make<Monster>();
  const LifePtr<Monster> formerA = a, formerB = b;
  List<LifePtr<Monster>> list{formerA, formerB};
  const std::unordered_set<LifePtr<Monster>> set{formerB};
  a->endLife(), b->endLife();
  EXPECT_TRUE(formerA == nullptr && formerB == nullptr && formerA != a.raw());
  // Both compare equal to null, yet matching them through that would give 0 here, so the search
  // must tell them apart by the object they were made for.
  EXPECT_EQ(list.indexOf(formerB), 1);
  EXPECT_EQ(list.indexOf(b), -1);
  EXPECT_TRUE(set.contains(formerB) && !set.contains(b));
  EXPECT_TRUE(toValue(formerA).isNone());
  EXPECT_EQ(toValue(LifePtr<Monster>(a)).objectOrNull(), a.raw());
}

TEST(Life, AMethodIsTheSameThroughWhateverClassItIsBound) {
  const auto boss = make<Boss>();
  Monster* const monster = boss.raw();
  EXPECT_TRUE(bind(boss, &Monster::Hit) == bind(monster, &Monster::Hit));
  EXPECT_TRUE(bind(boss, &Boss::Hit) == bind(monster, &Monster::Hit));
  EXPECT_FALSE(bind(boss, &Boss::Shout) == bind(boss, &Boss::Hit));
  EXPECT_FALSE(bind(boss, &Boss::Hit) == bind(make<Boss>(), &Boss::Hit));
}

TEST(Life, AConstructorMayHandOutItself) {
  // The temporary Ptr takes and drops a reference during construction; the count must not reach
  // zero there, or the unfinished object would be destroyed.
  struct Eager : Voice, Object {
    // The argument is made into an object of its own on the way in.
    Eager(const Delegate<void()>&, bool fails) {
      (void)Ptr<Eager>(this);
      if (fails) throw InvalidOperation("no");
    }
  };
  EXPECT_EQ(make<Eager>([] {}, false)->referenceCount(), 1u);
  EXPECT_THROW(make<Eager>([] {}, true), InvalidOperation);
}

TEST(Life, AWalkSurvivesWhatItsBodyDoes) {
  List<Ptr<Monster>> monsters{make<Monster>(), make<Monster>(), make<Monster>()};
  int visits = 0;
  // Adds three entries during the walk, which visits just the three it began with.
  for (const auto& monster : walk(monsters)) monsters.add(monster), ++visits;
  EXPECT_EQ(visits, 3);
  for (const auto& monster : walk(monsters)) {
    // The list drops its references here, so the walk itself must keep monster alive for the Hit
    // that follows.
    monsters.clear();
    monster->Hit();
    ++visits;
  }
  EXPECT_EQ(visits, 4);
}

TEST(Text, RoundNumbersAreWrittenOut) {
  // The shortest form would be 1e+05 and 4e-04 for the first two.
  EXPECT_THAT((List<std::string>{numberText(100000.0), numberText(0.0004f), numberText(0.1), numberText(1e20)}),
              ElementsAre("100000", "0.0004", "0.1", "1e+20"));
}

}  // namespace
