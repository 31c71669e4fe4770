/*
 * Exercises the pool classes by identity: a test hands objects in, takes objects out and compares
 * the pointers to learn in which order and under which class they were kept. Counters in the small
 * record types show how often a pool called their hooks. The fixture collects log lines, since
 * some pools report a refusal or an overrun there and carry on. The pool manager is shared by the
 * process, so the fixture resets that state when it ends.
 */
#include <gmock/gmock.h>

#include "core/containers/LinkedListQueue.h"
#include "core/pools/GenericPool/AutoReturnObjectPool.h"
#include "core/pools/ObjectPool.h"
#include "core/pools/ObjectPoolRef.h"
#include "core/pools/OjectListPool.h"
#include "core/pools/PoolObject.h"

using namespace brelm;
using testing::ElementsAre;

namespace {

struct Task : PoolObject {
  void Release() override { ++released; }
  int released = 0;
};
struct SpecialTask : Task {};

struct Play : Object, GenericPool::IPoolable {
  void ResetState() override {
    if (isBroken) throw InvalidOperation("cannot be cleared");
    ++resets;
  }
  int resets = 0;
  bool isBroken = false;
};

struct Lease : GenericPool::PooledObject {
  void OnReleaseResources() override { ++releases; }
  int releases = 0;
};

struct Pools : testing::Test {
  Pools() {
    Log::setQuiet(true);
    Log::addListener([this](const Log::Line& line) { log.push_back(line.text); });
  }
  ~Pools() override { resetProcessState(); }
  std::vector<std::string> log;
  GenericPool::PoolManager& manager = GenericPool::PoolManager::Instance();
};

TEST_F(Pools, HandOutUnitsInStackOrderAndDoubleWhenDry) {
  int made = 0;
  // The factory counts its calls: a pool that begins with 2 units doubles on the third fetch,
  // which brings made to 4.
  ObjectPool<Task> pool(2, 32, [&] {
    ++made;
    return make<Task>();
  });
  const auto a = pool.Fetch(), b = pool.Fetch();
  const LifePtr<Task> life(b);
  pool.Store(b);
  EXPECT_FALSE(life) << "a reference to the old life ends";
  EXPECT_EQ(pool.Fetch(), b);
  pool.Fetch();
  EXPECT_EQ(made, 4);
  EXPECT_EQ(pool.UnitPos(), 3);
  // The position falls from 3 to 0 with the first three stores. That the same unit comes back
  // again goes unnoticed, so a caller must give a unit back once.
  for (int i = 0; i < 4; ++i) pool.Store(a);
  EXPECT_EQ(pool.UnitPos(), 0) << "the fourth was one too many and is dropped";
}

TEST_F(Pools, FindRecordsByTheirExactClass) {
  const Ptr<Task> special = make<SpecialTask>();
  // The pool is chosen by the object's runtime class, not by the Ptr<Task> that holds it, so
  // Create<Task> below cannot receive it.
  special->ReturnObject();
  EXPECT_EQ(special->released, 1);
  EXPECT_NE(PoolObject::Create<Task>(), special);
  EXPECT_EQ(PoolObject::Create<SpecialTask>(), special);
  EXPECT_TRUE(PoolObject::Create<SpecialTask>()) << "a pool that began with a foreign object learns to make more";
  EXPECT_FALSE(manager.ReturnObject(nullptr));
  EXPECT_THROW(manager.ReturnObject(box(1)), InvalidArgument);
}

TEST_F(Pools, ClearWhatCanBeClearedAndDropWhatCannot) {
  const auto first = manager.GetObject<Play>(), second = manager.GetObject<Play>();
  EXPECT_TRUE(manager.ReturnObject(first));
  EXPECT_TRUE(manager.ReturnObject(second));
  EXPECT_EQ(manager.GetObject<Play>(), first) << "first in, first out";
  EXPECT_EQ(first->resets, 1);
  first->isBroken = true;
  // ResetState runs on the way in. Its exception is caught and logged, and the object is not
  // queued, which leaves second as the next one out.
  EXPECT_FALSE(manager.ReturnObject(first));
  EXPECT_THAT(log, ElementsAre("cannot be cleared"));
  EXPECT_EQ(manager.GetObject<Play>(), second);
}

TEST_F(Pools, KeepOneIdleObjectMoreThanTheirLimit) {
  const auto pool = make<GenericPool::ObjectPool<Task>>();
  pool->PreWarm(102);
  EXPECT_EQ(pool->PooledObjects().size(), 101u);
  EXPECT_TRUE(pool->Return(make<Task>())) << "dropped, but taken";
  manager.RegisterPool(typeid(Task), pool);
  manager.RegisterPool(typeid(Task), make<GenericPool::ObjectPool<Task>>());
  EXPECT_THAT(log, ElementsAre("pool for t:Task exist, now replace it with ObjectPool"));
  manager.Dispose();
  EXPECT_FALSE(GenericPool::PoolManager::Instance().ContainsPoolForType(typeid(Task)));
}

TEST_F(Pools, TakeBackWhatTheirUsersDropped) {
  auto pool = make<GenericPool::AutoReturnObjectPool<Lease>>();
  Ptr<Lease> kept = pool->Get(), dropped = pool->Get();
  // A raw address is kept because another Ptr would count as a user and hold the lease out of the
  // pool.
  const Lease* address = dropped.raw();
  dropped = nullptr;
  EXPECT_EQ(pool->Get().raw(), address);
  // While its pool lives, Dispose hands the lease back without calling OnReleaseResources, which
  // is why releases is still 1 after three calls.
  kept->Dispose();
  EXPECT_EQ(pool->Get(), kept);
  pool = nullptr;
  kept->Dispose();
  kept->Dispose();
  EXPECT_TRUE(kept->Disposed);
  EXPECT_EQ(kept->releases, 1) << "without its pool an object releases what it holds, once";
}

TEST_F(Pools, LockedPoolGrowsToItsLimitAndThenLends) {
  ObjectsPool<Task> pool(8, 0);
  std::vector<Ptr<ObjectsPool<Task>::ObjectPoolInstance>> records;
  for (int i = 0; i < 9; ++i) records.push_back(pool.Fetch());
  EXPECT_EQ(pool.Size(), 8);
  EXPECT_TRUE(records[7]->IsFromPool);
  EXPECT_FALSE(records[8]->IsFromPool);
  pool.Return(records[0]);
  pool.Return(records[1]);
  ObjectPoolRef<Task> handle(&pool);
  EXPECT_EQ(handle.FetchFromPool(), records[1]->Value());
  EXPECT_EQ(handle.FetchFromPool(), records[1]->Value());
  // The second return must do nothing. Were records[1] put back twice, both fetches below would
  // yield it and records[0] would stay behind.
  handle.ReturnToPool();
  handle.ReturnToPool();
  EXPECT_TRUE(handle.IsInvalid());
  EXPECT_EQ(pool.Fetch(), records[1]);
  EXPECT_EQ(pool.Fetch(), records[0]);
  EXPECT_THROW(ObjectPoolRef<Task>(nullptr), InvalidArgument);
}

TEST_F(Pools, StackPoolOnlyWarnsAboveItsLimit) {
  OjectListPool<Task> pool(2, [] { return make<Task>(); });
  Ptr<Task> last;
  for (int i = 0; i < 4; ++i) pool.Store(last = make<Task>());
  // Four stores against a limit of 2 give one warning, and the last object is kept all the same.
  EXPECT_THAT(log, ElementsAre("stack count out limit"));
  EXPECT_EQ(pool.Fetch(), last);
}

TEST(LinkedListQueue, TakesAndGivesAtBothEnds) {
  LinkedListQueue<int> queue;
  EXPECT_EQ(queue.Dequeue(), 0);
  for (const int item : {1, 2, 1}) queue.Enqueue(item);
  queue.PushToFirst(9);
  // The list 9, 1, 2, 1 loses its first 1 and becomes 9, 2, 1.
  EXPECT_TRUE(queue.Remove(1));
  EXPECT_FALSE(queue.Remove(7));
  EXPECT_EQ(*queue.GetFirstNode(), 9);
  EXPECT_EQ(queue.Dequeue() * 100 + queue.Dequeue() * 10 + queue.Dequeue(), 921);
}

}  // namespace
