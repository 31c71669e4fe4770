/*
 * Exercises handler lists that are called, changed and broken while a call is running. The
 * handlers note their numbers in heard, which invoke clears first, and log gathers what gets
 * reported. FastEvent catches an exception and logs it, while DynamicFastEvent lets it reach the
 * caller.
 */
#include <gmock/gmock.h>

#include "core/events/DynamicFastEvent.h"

using namespace brelm;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::StartsWith;

namespace {

using Handler = Delegate<void(int)>;

struct FastEvents : testing::Test {
  FastEvents() {
    Log::setQuiet(true);
    // The listener keeps a pointer to this fixture, so it must not be called once the fixture is
    // gone.
    Log::addListener([this](const Log::Line& line) { log.push_back(line.text); });
  }
  ~FastEvents() override { resetProcessState(); }

  template <class Event>
  std::vector<int> invoke(Event& event) {
    heard.clear();
    event.Invoke(1);
    return heard;
  }
  Handler hear(int name) {
    return [this, name](int) { heard.push_back(name); };
  }

  std::vector<int> heard;
  std::vector<std::string> log;
  FastEvent<Handler> event;
  DynamicFastEvent<Handler> dynamic;
};

TEST_F(FastEvents, RemoveHandlersOnlyAfterTheOutermostCall) {
  const Handler second = hear(2);
  Handler first = [&](int depth) {
    heard.push_back(1);
    // Removal waits for the outermost call: the nested Invoke(2) still hears 1, 2, 2, and the
    // outer call then adds its own 2, 2. The four requests together take away one registration of
    // second.
    event.UnRegisterHandler(second);
    event.UnRegisterHandler(second);
    if (depth == 1) event.Invoke(2);
  };
  event.RegisterHandler(first);
  event.RegisterHandler(second);
  event.RegisterHandler(second);
  EXPECT_THAT(invoke(event), ElementsAre(1, 1, 2, 2, 2, 2));
  EXPECT_THAT(invoke(event), ElementsAre(1, 1, 2, 2)) << "two removals in one call take one registration";
  event.Invoke("a text", 3);
  EXPECT_THAT(log, testing::IsEmpty()) << "foreign arguments reach nobody";
}

TEST_F(FastEvents, EndACallThatChangesTheirList) {
  event.RegisterHandler([this](int) {
    heard.push_back(1);
    // Registering here ends the running call with an exception, before hear(2) has its turn.
    event.RegisterHandler(hear(3));
  });
  event.RegisterHandler(hear(2));
  EXPECT_THAT(invoke(event), ElementsAre(1));
  ASSERT_EQ(log.size(), 1u);
  EXPECT_THAT(log[0], StartsWith("Caught an exception while calling FastEvent.Invoke().\nArguments :\n"
                                 "Exception message :\nA handler list"));
  EXPECT_THAT(log[0], HasSubstr("\nCall stack :\n"));
  event.UnRegisterAllHandlers();
  EXPECT_THAT(invoke(event), ElementsAre());
}

/// The next user of an actor registers while the former one's blow is being told.
TEST_F(FastEvents, KeepWhoComesBackDuringACall) {
  // Captures by reference because the handler names itself; a copy would be taken before self
  // exists.
  Handler self = [&](int) {
    heard.push_back(1);
    dynamic.UnRegisterHandler(self);
    dynamic.UnRegisterAllHandlers();
    dynamic.RegisterHandler(self, true);
  };
  dynamic.RegisterHandler(self, true);
  for (int call = 0; call < 2; ++call) {
    EXPECT_THROW(invoke(dynamic), InvalidOperation);
    EXPECT_THAT(heard, ElementsAre(1));
  }
}

TEST_F(FastEvents, CallDynamicHandlersLastAndDropThemTogether) {
  // Registered first but called last, since true marks it as dynamic.
  dynamic.RegisterHandler(hear(3), true);
  dynamic.RegisterHandler(hear(1), false);
  EXPECT_THAT(invoke(dynamic), ElementsAre(1, 3));
  dynamic.UnRegisterAllDynamicHandlers();
  EXPECT_THAT(invoke(dynamic), ElementsAre(1));
}

TEST_F(FastEvents, RemoveDynamicHandlersEvenWhenOneFails) {
  const Handler last = hear(2);
  dynamic.RegisterHandler(
      [&](int) {
        dynamic.UnRegisterHandler(last);
        // invoke empties heard, so the first call throws with the removal already asked for.
        // Setting heard to {0} keeps the second call from throwing, and a handler that had
        // survived would append its 2.
        if (heard.empty()) throw InvalidOperation("on purpose");
      },
      false);
  dynamic.RegisterHandler(last, true);
  EXPECT_THROW(invoke(dynamic), InvalidOperation);
  heard = {0};
  dynamic.Invoke(1);
  EXPECT_THAT(heard, ElementsAre(0));
}

}  // namespace
