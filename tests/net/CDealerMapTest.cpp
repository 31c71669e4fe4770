/*
 * Checks the map that hands an event, known by its id, to the handlers registered for it.
 * Observers write their number into a log shared with the fixture, so that each test can compare
 * who was called and in which order. The simple cases cover registration and the ways to remove
 * handlers. The later ones change the map from within its own handlers, in nested dispatches, and
 * with a handler that throws.
 */
#include "core/events/CDealerMap.h"

#include <gmock/gmock.h>

using namespace brelm;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

using CallBack = Delegate<void(int)>;
using Map = CDealerMap<uint32_t, CDealerCB<CallBack>>;

// Each call makes a new record. Removing with a fresh one works because the callback is compared,
// not the record.
Ptr<CDealerCB<CallBack>> record(CallBack callBack) { return make<CDealerCB<CallBack>>(std::move(callBack)); }

struct Observer : Object {
  explicit Observer(std::vector<int>& log, int name = 0) : heard(log), name(name) {}
  void hear(int) { heard.push_back(name); }
  void leave(int) {
    heard.push_back(name);
    // This drops the references that the map holds to the observer. The pointer in the fixture
    // keeps it alive while the method is still running.
    map->RemoveHandleByTarget(this);
  }
  // The minus sign tells the second method from the first in the log.
  void hearToo(int) { heard.push_back(-name); }
  /// As a window does that closes and opens on an event.
  void returnAtOnce(int) {
    leave(0);
    map->AddHandle(7, record(bind(this, &Observer::returnAtOnce)));
  }
  std::vector<int>& heard;
  int name;
  // Must be set before leave or returnAtOnce is called.
  Map* map = nullptr;
};
// Adds nothing but a class of its own, for the removal by class.
struct OtherObserver : Observer {
  using Observer::Observer;
};

struct DealerMap : testing::Test {
  // Starts with an empty log, so the result holds this dispatch alone, with the dispatches nested
  // in it. The argument 0 marks the outer level; nested dispatches pass 1.
  std::vector<int> send(uint32_t id) {
    heard.clear();
    map.Dispatch(id, [](const Ptr<CDealerCB<CallBack>>& one) { one->cb(0); });
    return heard;
  }
  // Declared first and so destroyed last, because the observers refer to it.
  std::vector<int> heard;
  Map map;
  Ptr<Observer> one = make<Observer>(heard, 1), two = make<Observer>(heard, 2);
};

TEST_F(DealerMap, KeepsEachCallbackOnceInTheOrderOfRegistration) {
  map.AddHandle(7, record(nullptr));
  // A null callback is not registered and does not even create the id.
  EXPECT_EQ(map.GetDealer(7), nullptr);
  // The second round must add nothing, as the same target with the same method is already there.
  for (int i = 0; i < 2; ++i) {
    map.AddHandle(7, record(bind(one, &Observer::hear)));
    map.AddHandle(7, record(bind(two, &Observer::hear)));
    map.AddHandle(7, record(bind(one, &Observer::hearToo)));
  }
  EXPECT_THAT(send(7), ElementsAre(1, 2, -1));
  map.RemoveHandleById(7, record(bind(one, &Observer::hear)));
  // This method was never registered, so nothing may happen, although the target has other
  // handlers.
  map.RemoveHandleById(7, record(bind(one, &Observer::leave)));
  map.AddHandle(7, record(bind(one, &Observer::hear)));
  EXPECT_THAT(send(7), ElementsAre(2, -1, 1)) << "registered again: to the end";
}

TEST_F(DealerMap, LosesAllHandlersOfATarget) {
  map.AddHandle(7, record(bind(one, &Observer::hear)));
  map.AddHandle(7, record(bind(one, &Observer::hearToo)));
  map.AddHandle(8, record(bind(one, &Observer::hear)));
  map.AddHandle(8, record([this](int) { heard.push_back(9); }));
  // The lambda under id 8 has no target object, and removing null must not take it along.
  map.RemoveHandleByTarget(nullptr);
  map.RemoveHandleByTarget(one.raw());
  // Losing its last handler removes the id itself.
  EXPECT_EQ(map.GetDealer(7), nullptr);
  EXPECT_THAT(send(8), ElementsAre(9));
  EXPECT_EQ(one->referenceCount(), 1u) << "nothing of the map holds the target any more";
}

TEST_F(DealerMap, LosesAllHandlersOfOneClass) {
  const auto other = make<OtherObserver>(heard, 3);
  map.AddHandle(7, record(bind(one, &Observer::hear)));
  // Bound through the base class, so that only the actual class of the object tells the two apart.
  // The removal spares the derived class.
  map.AddHandle(7, record(bind(Ptr<Observer>(other), &Observer::hear)));
  map.AddHandle(7, record(bind(two, &Observer::hear)));
  map.RemoveHandleByType<Observer>();
  EXPECT_THAT(send(7), ElementsAre(3));
}

TEST_F(DealerMap, MissesNobodyWhileHandlersComeAndGo) {
  one->map = &map;
  map.AddHandle(7, record(bind(one, &Observer::leave)));
  map.AddHandle(7, record(bind(two, &Observer::hear)));
  // Adds its handler on the first call only. The new one is reached in the dispatch that is still
  // running, hence the -2 in the first result.
  map.AddHandle(7, record([this, isNew = true](int) mutable {
                  if (std::exchange(isNew, false)) map.AddHandle(7, record(bind(two, &Observer::hearToo)));
                }));
  // The first observer leaves during its call, and the second, who moves up into its place, must
  // not be skipped.
  EXPECT_THAT(send(7), ElementsAre(1, 2, -2));
  EXPECT_THAT(send(7), ElementsAre(2, -2));
}

TEST_F(DealerMap, CallsWhoComesBackOnce) {
  one->map = two->map = &map;
  const auto leaver = record(bind(two, &Observer::hear));
  map.AddHandle(7, record(bind(one, &Observer::returnAtOnce)));
  // Removes the leaver before his turn, then dispatches again from the outer level only, or it
  // would never end. The inner dispatch logs 1 and 2, with the leaver brought back by the last
  // handler. The outer one then still owes him his call, but not the first observer, whom it has
  // already called.
  map.AddHandle(7, record([&](int depth) {
                  map.RemoveHandleById(7, leaver);
                  if (depth == 0) map.Dispatch(7, [](const Ptr<CDealerCB<CallBack>>& each) { each->cb(1); });
                }));
  map.AddHandle(7, leaver);
  map.AddHandle(7, record([&](int) { map.AddHandle(7, leaver); }));
  EXPECT_THAT(send(7), ElementsAre(1, 1, 2, 2)) << "in each of the two dispatches, also who had left before his turn";
  map.RemoveHandleByTarget(two.raw());
  // What remains is the first observer and the two lambdas.
  EXPECT_EQ(map.Count(), 3);
}

TEST_F(DealerMap, CallsEachOnceAlsoInADispatchWithinAnother) {
  const auto tellAgain = [this] { map.Dispatch(7, [](const Ptr<CDealerCB<CallBack>>& each) { each->cb(1); }); };
  const auto guest = record(bind(one, &Observer::hear)), teller = record([&](int depth) {
                                                           heard.push_back(2);
                                                           if (depth == 0) tellAgain();
                                                         });
  // Moves the teller to the end on each level. The outer dispatch must remember that it has called
  // him, although the inner one has called him since and he is registered anew.
  map.AddHandle(7, record([&](int) { map.RemoveHandleById(7, teller), map.AddHandle(7, teller); }));
  map.AddHandle(7, teller);
  EXPECT_THAT(send(7), ElementsAre(2, 2)) << "he tells it again, and comes back each time";

  map.RemoveHandleById(7);
  map.AddHandle(7, guest);
  // The outer level removes the guest after his call, and the inner one registers him again. He is
  // new to the inner dispatch but not to the outer, so he is called once in each.
  map.AddHandle(7, record([&](int depth) {
                  if (depth == 1) return map.AddHandle(7, guest);
                  map.RemoveHandleById(7, guest);
                  tellAgain();
                }));
  EXPECT_THAT(send(7), ElementsAre(1, 1)) << "he has come back for the inner one";
}

TEST_F(DealerMap, ReachesTheNextUserOfAPooledObject) {
  map.AddHandle(7, record(bind(one, &Observer::hear)));
  map.AddHandle(7, record([&](int) {
                  map.RemoveHandleByTarget(one.raw());
                  // The end of its life makes the object a new target. The same pointer with the
                  // same method then counts as a new handler and is called in the same dispatch,
                  // unlike an observer that merely comes back.
                  one->endLife();
                  map.AddHandle(7, record(bind(one, &Observer::hear)));
                }));
  EXPECT_THAT(send(7), ElementsAre(1, 1));
}

TEST_F(DealerMap, SurvivesLosingTheWholeIdWhileItIsDispatched) {
  map.AddHandle(7, record([this](int) {
                  // This removes the running handler too. Its record has to outlive the call,
                  // because the lambda goes on to use what it captured.
                  map.RemoveHandleById(7);
                  map.AddHandle(7, record(bind(one, &Observer::hear)));
                  throw InvalidOperation("and then it fails");
                }));
  map.AddHandle(7, record(bind(two, &Observer::hear)));
  EXPECT_THROW(send(7), InvalidOperation);
  // The exception must leave no trace of the broken dispatch: the handler added before it is
  // called, and the removed ones are not.
  EXPECT_THAT(send(7), ElementsAre(1));
}

TEST_F(DealerMap, KeepsItsIdsWhenItIsCleared) {
  map.AddHandle(7, record(bind(one, &Observer::hear)));
  map.Clear();
  // Clearing keeps the id with an empty list, whereas removing the last handler drops the id. The
  // check is an ASSERT because the next line follows the pointer.
  ASSERT_NE(map.GetDealer(7), nullptr);
  EXPECT_THAT(*map.GetDealer(7), IsEmpty());
  map.AddHandle(7, record(bind(one, &Observer::hear)));
  EXPECT_THAT(send(7), ElementsAre(1));
}

}  // namespace
