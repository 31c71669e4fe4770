/*
 * Checks the basic parts that other code stands on: references to counted objects, delegates,
 * containers, boxes, text, logging, process state and threads. Each test sets up what it needs,
 * and Lamp serves where an object is wanted whose counter shows that a call arrived. Some tests
 * change a delegate or a map from within the very call or loop that is using it, which must
 * neither break the walk nor free what is still in use.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/base/Box.h"
#include "engine/base/Containers.h"
#include "engine/base/Delegate.h"
#include "engine/base/Log.h"
#include "engine/base/MaybeText.h"
#include "engine/base/ProcessState.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "engine/base/Threads.h"

using namespace engine;
using testing::ElementsAre;

namespace {

struct Lamp : Object {
  int lit = 0;
  void light(int by) { lit += by; }
  int count() const { return lit; }
};

TEST(Ptr, LivesThroughTheThreeStatesOfAnObject) {
  const Ptr<Lamp> lamp = make<Lamp>();
  const Ptr<Lamp> other = make<Lamp>();
  EXPECT_TRUE(lamp && lamp != nullptr && lamp != other);
  // Gone makes the pointer compare equal to null though -> still works; dead makes -> throw as
  // well.
  lamp->markGone();
  EXPECT_TRUE(lamp == nullptr && lamp.get() == nullptr);
  EXPECT_EQ(lamp->count(), 0) << "a gone object can still be reached";
  lamp->markDead();
  EXPECT_THROW(lamp->count(), NullReference);
  EXPECT_THROW(Ptr<Lamp>()->count(), NullReference);
  OrderedMap<Ptr<Lamp>, int> map;
  map[other] = 1;
  map[lamp] = 2;
  EXPECT_TRUE(map.remove(lamp)) << "a dead key stays removable";
}

TEST(LifePtr, EndsWhenThePoolTakesTheObjectBack) {
  const Ptr<Lamp> lamp = make<Lamp>();
  const LifePtr<Lamp> life(lamp);
  EXPECT_TRUE(life);
  // The object itself lives on, since lamp can start a new LifePtr below; only references taken
  // before this call end.
  lamp->endLife();
  EXPECT_FALSE(life);
  EXPECT_THROW(life->count(), NullReference);
  EXPECT_TRUE(LifePtr<Lamp>(lamp)) << "a new life counts anew";
}

TEST(Delegate, ComparesByTargetAndMethod) {
  const Ptr<Lamp> a = make<Lamp>(), b = make<Lamp>();
  Delegate<void(int)> list = bind(a, &Lamp::light);
  list += bind(b, &Lamp::light);
  list += bind(a, &Lamp::light);
  // Removes one of the two entries for a, so a and b each get a single call with 2.
  list -= bind(a, &Lamp::light);
  list(2);
  EXPECT_EQ(a->lit, 2);
  EXPECT_EQ(b->lit, 2);
  EXPECT_EQ(list.withoutTarget(b.get()), (bind(a, &Lamp::light)));
  const Delegate<void(int)> lambda = [](int) {}, same = lambda, twin = [](int) {};
  EXPECT_TRUE(lambda == same);
  EXPECT_FALSE(lambda == twin);
  EXPECT_THROW(Delegate<void()>()(), NullReference);
}

TEST(Delegate, WalksTheListOfTheMomentAndKeepsItsTarget) {
  Delegate<int()> list;
  int calls = 0;
  // Empties the list while its own entry runs, then still uses a captured variable, so the running
  // entry must be kept alive. The second entry runs too and returns 10 * 2.
  list = [&] {
    list = nullptr;
    return ++calls;
  };
  list += [&] { return 10 * ++calls; };
  EXPECT_EQ(list(), 20) << "the last result counts, also after the list was emptied";
  Ptr<Lamp> lamp = make<Lamp>();
  const Delegate<void(int)> strong = bind(lamp, &Lamp::light), weak = weakly(lamp, &Lamp::light);
  lamp->markDead();
  strong(1);
  weak(1);
  EXPECT_EQ(lamp.raw()->lit, 1);
}

TEST(OrderedMap, MayChangeWhileItIsWalked) {
  OrderedMap<int, std::string> map{{1, "a"}, {2, "b"}, {3, "c"}};
  std::string seen;
  for (auto& [key, value] : map) {
    seen += value;
    if (key == 1) {
      // The walk goes on with 3, then meets 4 and the new 2 at the end; the old 2 is never seen.
      map.remove(1);
      map.remove(2);
      map[4] = "d";
      map[2] = "e";
    }
  }
  EXPECT_EQ(seen, "acde");
  EXPECT_EQ(map.count(), 3);
  EXPECT_THROW(map.at(9), KeyMissing);
  int steps = 0;
  for (const auto& entry : map) {
    (void)entry;
    map.clear();
    ++steps;
  }
  EXPECT_EQ(steps, 1);
}

TEST(OrderedMap, MayBeReplacedOrMovedAwayWhileItIsWalked) {
  OrderedMap<int, std::string> map{{1, "one"}, {2, "two"}, {3, "three"}}, taken;
  std::string seen;
  for (const auto& [key, text] : map) {
    // The walk moves on to 7 in the new contents and skips 3. The key is read again after the
    // change, so the entry under the loop must outlive its place in the map.
    if (key == 2) map = {{7, "seven"}};
    if (key == 7) taken = std::move(map);
    seen += std::to_string(key);
  }
  EXPECT_EQ(seen, "127");
  EXPECT_TRUE(map.empty());
  EXPECT_EQ(taken.at(7), "seven");
}

TEST(List, ChecksItsIndexAndSortsStably) {
  List<int> list{31, 12, 32, 11, 22};
  EXPECT_THROW(list[5], IndexOutOfRange);
  EXPECT_THROW(list[-1], std::out_of_range);
  list.sort([](int a, int b) { return a / 10 < b / 10; });
  // Sorted by tens only, so 12 stays before 11 and 31 before 32.
  EXPECT_THAT(list, ElementsAre(12, 11, 22, 31, 32));
  List<int> many;
  for (int i = 0; i < 1000; ++i) many.add(i * 7919 % 1000);
  // Such a comparison is no valid order and would be undefined behaviour in std::sort; here the
  // call must come back and leave a list that sorts normally.
  many.sort([](int, int) { return true; });
  many.sort();
  EXPECT_TRUE(std::is_sorted(many.begin(), many.end()));
}

TEST(Box, HasAnIdentityAndReadsAsAnyNumber) {
  const Ptr<Object> five = box(5), alsoFive = box(5);
  EXPECT_FALSE(five == alsoFive);
  EXPECT_EQ(toInt64(five), 5);
  EXPECT_EQ(toText(box(2.5)), "2.5");
  EXPECT_EQ(unbox<std::string>(box("x")), "x");
  EXPECT_THROW(unbox<int64_t>(five), InvalidCast);
  EXPECT_THROW(unbox<int>(nullptr), NullReference);
}

TEST(Text, CountsAndCutsInUtf16Units) {
  const std::string text = "赵a😀b";
  // The emoji takes two units and the other characters one each: 1 + 1 + 2 + 1.
  EXPECT_EQ(textLength(text), 5);
  EXPECT_EQ(textPart(text, 1, 3), "a😀");
  EXPECT_EQ(textPart(text, 0, 3), "赵a\uFFFD") << "half a pair";
  EXPECT_EQ(textFind(text, "b"), 4);
  EXPECT_THROW(textPart(text, 6), IndexOutOfRange);
  EXPECT_EQ(textLength("\xff\xfe"), 2) << "broken UTF-8 is counted, never read beyond";
}

TEST(Text, WritesAndReadsNumbers) {
  EXPECT_EQ(concat(0.1, " ", 0.1f, " ", 3, " ", true), "0.1 0.1 3 True");
  EXPECT_EQ(fixedText(0.125, 2), "0.12") << "halves go to the even digit";
  EXPECT_EQ(paddedText(-7, 3), "-007");
  int number = 9;
  EXPECT_TRUE(parseNumber(" +12 ", number));
  EXPECT_FALSE(parseNumber("12x", number));
  // Too large for an int; a failed read leaves number at the 12 read before.
  EXPECT_FALSE(parseNumber("99999999999", number));
  EXPECT_EQ(number, 12);
}

TEST(MaybeText, TellsMissingFromEmptyOnlyWhenAsked) {
  const MaybeText missing, empty("");
  EXPECT_TRUE(missing.isMissing() && !empty.isMissing());
  EXPECT_TRUE(missing == empty && missing == "");
  const std::string& text = missing;
  EXPECT_TRUE(text.empty());
}

TEST(Guard, LogsWhatLeavesAndGoesOn) {
  Log::setQuiet(true);
  std::vector<Log::Line> lines;
  Log::addListener([&](const Log::Line& line) { lines.push_back(line); });
  EXPECT_FALSE(guard([] { Ptr<Lamp>()->count(); }));
  EXPECT_TRUE(guard([] {}));
  ASSERT_EQ(lines.size(), 1u);
  EXPECT_THAT(lines[0].text, testing::StartsWith("NullReference: there is no "));
  EXPECT_FALSE(lines[0].stack.empty());
}

TEST(ProcessState, ComesBackFreshAfterAReset) {
  struct Counter {
    int value = 1;
  };
  processState<Counter>().value = 7;
  resetProcessState();
  EXPECT_EQ(processState<Counter>().value, 1);
}

TEST(Threads, HandWorkToTheMainThread) {
  MainThread::claim();
  std::thread::id ranOn;
  {
    // The worker's scope ends before runPosted, which can only run what has been posted by then.
    Worker worker("poster", [&](const Worker&) {
      EXPECT_FALSE(MainThread::isCurrent());
      MainThread::post([&] { ranOn = std::this_thread::get_id(); });
    });
  }
  MainThread::runPosted();
  EXPECT_EQ(ranOn, std::this_thread::get_id());
}

TEST(WorkerPool, RefusesWhatItCannotTake) {
  std::atomic<bool> go{false};
  std::atomic<int> done{0};
  WorkerPool pool(1, 1);
  // Holds the pool back until go is set, so that it fills up and run() finally returns false. go
  // must be set before drain(), or the jobs would never end.
  const auto job = [&] {
    while (!go) std::this_thread::yield();
    ++done;
  };
  int taken = 0;
  while (pool.run(job)) ++taken;
  go = true;
  pool.drain();
  EXPECT_GE(taken, 1);
  EXPECT_EQ(done, taken);
}

}  // namespace
