/*
 * Checks that the members of a singleton can be reached by class and member names given as text.
 * The fixture registers Gate's field, method and static function, and the tests go through ByName
 * to read, write and call them or to collect the error for a missing name.
 */
#include <gmock/gmock.h>

#include "core/systems/ByName.h"
#include "core/systems/TSingleton.h"
#include "engine/testing/TestStage.h"

using namespace brelm;

namespace {

struct Gate : TSingleton<Gate> {
  int width = 3;
  int widen(int by) { return width += by; }
  static std::string material() { return "oak"; }
};

struct ByNameTest : testing::Test {
  ByNameTest() {
    // A name is found only after being registered here, under its exact text; "Window" never is.
    registerService<Gate, TSingleton>("Gate")
        .field("width", &Gate::width)
        .method("widen", &Gate::widen)
        .function("material", &Gate::material);
  }
  /// The message of the error.
  template <class Action>
  static std::string errorOf(Action action) {
    // Only KeyMissing is caught, so an error of another kind still fails the test; an empty result
    // means nothing was thrown.
    try {
      action();
    } catch (const KeyMissing& error) {
      return error.what();
    }
    return "";
  }
  TestStage stage;
};

TEST_F(ByNameTest, ReachesAServiceAndItsClass) {
  const Ptr<Object> gate = ByName::GetBaseProperty("Gate", "Instance").object();
  EXPECT_EQ(gate, Gate::Instance());
  // The write and the call must meet in the same object: 5 is set, widen adds 2, and the field
  // then reads 7.
  ByName::SetField("Gate", "width", gate, 5);
  EXPECT_EQ(ByName::CallMethod("widen", gate, 2), Value(7));
  EXPECT_EQ(ByName::GetProperty("Gate", "width", gate), Value(7));
  EXPECT_EQ(ByName::CallMethod("material", "Gate"), Value("oak"));
}

TEST_F(ByNameTest, SaysWhatIsMissing) {
  EXPECT_EQ(errorOf([] { ByName::CallMethod("open", "Window"); }), "there is no class Window");
  EXPECT_EQ(errorOf([] { ByName::CallMethod("open", "Gate"); }), "Gate has no method open");
  EXPECT_EQ(errorOf([] { ByName::SetField("Gate", "width", nullptr, 5); }), "Gate has no field width")
      << "it is one of the object, not of the class";
}

}  // namespace
