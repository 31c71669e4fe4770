/*
 * Checks what Lua scripts can do with C++ types registered through TypeBuilder. The fixture
 * registers a small set of types, opens a script environment and hands it one Door, which the test
 * also holds, so a change made on one side can be checked on the other. Most checks are assert
 * calls inside a chunk, where a failure comes out of run as an error; expected errors are caught
 * within Lua and compared as text.
 */
#include "engine/base/ProcessState.h"
#include "engine/base/TypeRegistry.h"
#include "engine/script/ScriptEnvironment.h"

#include <gmock/gmock.h>

using namespace engine;
using testing::HasSubstr;

namespace {

enum class Wood { Oak, Fir };

struct Prop : Object {
  std::string name = "prop";
};
struct Door : Prop {
  int width = 80;
  Wood wood = Wood::Oak;
  Delegate<void(int)> opened;
  int open(int by) {
    width += by;
    if (opened) opened(width);
    return width;
  }
  // Removal finds the handler by equality, so a script function passed twice has to arrive as
  // equal delegates.
  void onOpened(const Delegate<void(int)>& handler, bool add) { add ? opened += handler : opened -= handler; }
  Ptr<Door> self() { return this; }
};
struct Size {
  int w = 0, h = 0;
};
// The two forms of send count their calls; className, isNone, isNamed and isTrue tell how one
// script value looks to differing parameter types.
struct Tools {
  static void send(Wood, bool) { ++sent; }
  static void send(const std::string&, int) { ++sent; }
  static int sum(int a, int b) { return a + b; }
  static List<std::string> names() { return {"first", "second"}; }
  static std::string className(const TypeInfo* type) { return type ? type->name() : "none"; }
  static bool isNone(const Ptr<Object>& object) { return object == nullptr; }
  static bool isNamed(const Value& value) { return !value.isNone(); }
  static bool isTrue(bool value) { return value; }
  static int sent;
};
int Tools::sent = 0;

class ClassBinder : public testing::Test {
 protected:
  ClassBinder() {
    // Comes before the registrations, since the constructor runs for each test and registers the
    // same names again.
    resetProcessState();
    TypeBuilder<Prop>("Prop").field("name", &Prop::name);
    // The 5 after open stands in for an argument the script leaves out: at width 90, door:open()
    // gives 95.
    TypeBuilder<Door>("game.Door")
        .base<Prop>()
        .field("width", &Door::width)
        .field("wood", &Door::wood)
        .method("open", &Door::open, 5)
        .method("onOpened", &Door::onOpened)
        .method("self", &Door::self);
    TypeBuilder<Wood>("Wood").constant("Oak", Wood::Oak).constant("Fir", Wood::Fir);
    // A script reaches "new" by calling the class, as in Size(1, 2), and "__add" and "__eq"
    // through the operators + and ==. The plus before a lambda turns it into a plain function
    // pointer, whose type shows its parameters.
    TypeBuilder<Size>("Size")
        .field("w", &Size::w)
        .function(
            "new",
            +[](int w, int h) {
              return Size{w, h};
            })
        .function(
            "__add",
            +[](Size a, Size b) {
              return Size{a.w + b.w, a.h + b.h};
            })
        .function(
            "__eq", +[](Size a, Size b) { return a.w == b.w && a.h == b.h; });
    // The casts pick one overload of send each; the false is the default for the last argument of
    // the first form.
    TypeBuilder<Tools>("Tools")
        .function("send", static_cast<void (*)(Wood, bool)>(&Tools::send), false)
        .function("send", static_cast<void (*)(const std::string&, int)>(&Tools::send))
        .function("sum", &Tools::sum)
        .function("names", &Tools::names)
        .function("className", &Tools::className)
        .function("isNone", &Tools::isNone)
        .function("isNamed", &Tools::isNamed)
        .function("isTrue", &Tools::isTrue)
        .staticProperty(
            "sent", +[] { return Tools::sent; });
    scripts = make<ScriptEnvironment>();
    // The dot in 'game.Door' is part of the name, so it needs the brackets; classes.game.Door
    // would be two lookups.
    scripts->run("Door, Tools, Size, Wood = classes['game.Door'], classes.Tools, classes.Size, classes.Wood", "");
    scripts->globals()->set("door", door);
  }
  Value run(const std::string& chunk) { return scripts->run(chunk, "Test.lua"); }
  // After a failure pcall returns false and the error, and select(2, ...) keeps the error. After a
  // success without results nothing is left, which reads as "no error"; a chunk that returns a
  // value would have that value taken for the error.
  std::string errorOf(const std::string& chunk) {
    const Value error = run("return select(2, pcall(function() " + chunk + " end))");
    return error.isNone() ? "no error" : error.text();
  }

  Ptr<ScriptEnvironment> scripts;
  // Made before the constructor body runs, and so before Door is registered.
  Ptr<Door> door = make<Door>();
};

TEST_F(ClassBinder, ShowsMembersOfObjectsAndTheirBases) {
  run("door.width = 90.0; door.name = 'gate'; door.wood = Wood.Fir; assert(door:open() == 95 and door.wood == "
      "Wood.Fir)");
  EXPECT_EQ(door->width, 95);
  EXPECT_EQ(door->name, "gate");
  EXPECT_EQ(door->wood, Wood::Fir);
  run("assert(door:self() == door and door.unknown == nil and tostring(door) == 'Door')");
  // The dot instead of the colon puts 3 where the object belongs.
  EXPECT_THAT(errorOf("door.open(3)"), HasSubstr("Door.open wants its object first"));
  EXPECT_THAT(errorOf("door.width = {}"), HasSubstr("Test.lua:1: Door.width cannot be object"));
  EXPECT_THAT(errorOf("door.height = 1"), HasSubstr("no such field: height"));
  door->markDead();
  EXPECT_THAT(errorOf("door:open()"), HasSubstr("there is no"));
  EXPECT_THAT(errorOf("return door.width"), HasSubstr("there is no"));
  // Door is still referenced here, but once marked dead it equals null in C++. The number 5 does
  // not become null.
  run("assert(Tools.isNone(door) and Tools.isNone(nil) and not Tools.isNone(5))");
}

TEST_F(ClassBinder, WhatAScriptHoldsEndsWhenAPoolTakesTheObjectBack) {
  run("kept = door");
  door->endLife();
  run("assert(Tools.isNone(kept) and tostring(kept) == 'Door (gone)')");
  // What the script kept is no longer an object, yet differs from nil: as a Value it is something,
  // as a bool it is false.
  run("assert(Tools.isNamed(kept) and not Tools.isNamed(nil) and not Tools.isTrue(kept))");
  EXPECT_THAT(errorOf("kept:open()"), HasSubstr("there is no"));
  EXPECT_THAT(errorOf("kept.width = 1"), HasSubstr("gone"));
  // The same C++ object handed over again gets a new script value, so the old one does not come
  // back to life.
  scripts->globals()->set("door", door);
  run("assert(door ~= kept and door:open() == 85 and door:self() == door)");
}

TEST_F(ClassBinder, ChoosesOverloadsAndRefusesTheRest) {
  Tools::sent = 0;
  // Four calls in all, two of them relying on the default. The select checks that a void function
  // returns no result at all, rather than one nil.
  run("Tools.send(Wood.Oak); Tools.send(1, true); Tools.send('text', 3); assert(select('#', Tools.send(1)) == 0)");
  EXPECT_EQ(Tools::sent, 4);
  EXPECT_THAT(errorOf("Tools.send({})"), testing::EndsWith("invalid arguments to Tools.send!"));
  EXPECT_EQ(run("return Tools.sum('3', 4.0)").integer(), 7) << "a single form converts what can be converted";
  // A number left out counts as zero here: 3 + 0.
  EXPECT_EQ(run("return Tools.sum(3)").integer(), 3);
  EXPECT_THAT(errorOf("Tools.sum({}, 1)"), HasSubstr("invalid arguments to Tools.sum! Argument 1 is object"));
  EXPECT_EQ(run("return Tools.sent").integer(), 4);
  EXPECT_THAT(errorOf("Tools.sent = 1"), HasSubstr("Tools.sent cannot be written"));
}

TEST_F(ClassBinder, HandsOutClassesListsAndStructs) {
  run("assert(Tools.className(Door) == 'game.Door' and Tools.className(nil) == 'none')");
  // Lists count from zero as in C++, not from one as Lua tables do, so l[1] is the second entry
  // and 2 is already outside.
  run("local l = Tools.names() assert(l.Count == 2 and #l == 2 and l[1] == 'second')");
  EXPECT_THAT(errorOf("return Tools.names()[2]"), HasSubstr("index 2 is outside a list of 2"));
  run("local s = Size(1, 2) + Size(3, 4) assert(s == Size(4, 6) and s.w == 4)");
  // Door registers no "new", yet calling the class makes a default one.
  run("local d = Door() assert(d.width == 80 and d ~= door)");
}

TEST_F(ClassBinder, KeepsTheIdentityOfFunctions) {
  // The width goes from 80 to 100, and handler adds that 100 to calls.
  run("calls = 0; function handler(n) calls = calls + n end; door:onOpened(handler, true); door:open(20)");
  EXPECT_EQ(door->opened.count(), 1);
  run("assert(calls == 100); door:onOpened(handler, false)");
  EXPECT_FALSE(door->opened);
}

TEST_F(ClassBinder, LetsCoroutinesCallThroughCpp) {
  // The handler runs in Lua, called by C++, called by a coroutine. The first open makes 81 and
  // yields it; the second resume goes on from there and makes 82.
  run(R"(
    local co = coroutine.wrap(function()
      door:onOpened(function(n) seen = n end, true)
      coroutine.yield(door:open(1))
      door:open(1)
    end)
    assert(co() == 81 and seen == 81)
    co()
    assert(seen == 82))");
}

TEST_F(ClassBinder, HoldsObjectsAsLongAsScriptsDo) {
  run("keep = Door(); keep:onOpened(function() return keep end, true); keep = nil; door = nil");
  // One reference is the fixture's. The other belongs to the script value that was dropped but
  // stays until the collector runs.
  EXPECT_EQ(door->referenceCount(), 2u);
  scripts->collectGarbage();
  EXPECT_EQ(door->referenceCount(), 1u);
}

}  // namespace
