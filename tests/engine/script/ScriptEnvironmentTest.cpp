/*
 * Checks the bridge between C++ and Lua from the side of the environment: values passed through
 * and back, modules, errors, lifetime and tables. Scripts are given as text, and the objects they
 * return are cast to ScriptFunction or ScriptTable and used from C++. Errors have to cross the
 * border in both directions and keep their message, and handles have to stay usable after their
 * environment has ended. The tests share no environment; each makes its own.
 */
#include "engine/script/ScriptEnvironment.h"

#include <gmock/gmock.h>

using namespace engine;
using testing::HasSubstr;
using testing::StartsWith;

namespace {

/// The message of the error that the call ends with.
template <class F>
std::string errorOf(F&& call) {
  try {
    call();
  } catch (const std::exception& error) {
    return error.what();
  }
  return "no error";
}

TEST(ScriptEnvironment, CarriesEveryKindOfValueBothWays) {
  ScriptEnvironment scripts;
  const auto same = as<ScriptFunction>(scripts.run("return function(...) return ... end", "").object());
  // The length is needed because the text holds zero bytes; without it the string would end before
  // the first one and be empty.
  const std::string bytes("\0\xff middle \0", 11);
  // A double cannot hold this number exactly, so it comes back right only if integers stay
  // integers on the way.
  EXPECT_EQ(same->invoke<int64_t>(INT64_MAX - 1), INT64_MAX - 1);
  EXPECT_EQ(same->invoke<std::string>(bytes), bytes);
  EXPECT_EQ(same->invoke<double>(0.1), 0.1);
  EXPECT_EQ(same->invoke<bool>(true), true);
  // Missing and empty text must stay apart, although null read as a plain string gives the empty
  // one.
  EXPECT_TRUE(same->invoke<MaybeText>(MaybeText()).isMissing());
  EXPECT_FALSE(same->invoke<MaybeText>(MaybeText("")).isMissing());
  EXPECT_EQ(same->invoke<int>(box(int16_t{7})), 7) << "a number in a box is a number to scripts";
  EXPECT_EQ(same->invoke<std::string>(nullptr), "");
  const Ptr<Object> object = make<ValueList>();
  // Comparing raw pointers shows that the object itself returns, not a copy or a wrapper.
  EXPECT_EQ(same->invoke<Value>(object).objectOrNull(), object.raw());
  EXPECT_EQ(same->invoke<Value>(same).objectOrNull(), same.raw());
}

TEST(ScriptEnvironment, LoadsEachModuleOnceAndNamesItInErrors) {
  ScriptEnvironment scripts, other;
  int loads = 0;
  // A missing text means that this loader does not know the module, and the next one is asked.
  scripts.addLoader([](const std::string&) { return MaybeText(); });
  scripts.addLoader([&](const std::string& module) -> MaybeText {
    ++loads;
    if (module == "UI.Bag")
      return "local pb = require 'pb'\nreturn {size = pb.size, open = function(x) return x.y end}";
    if (module == "Broken") return "\nlocal = 3";
    return nullptr;
  });
  scripts.addModule("pb", [&]() -> Value {
    const auto module = scripts.newTable();
    module->set("size", 12);
    return module;
  });
  const auto bag = as<ScriptTable>(scripts.require("UI.Bag").object());
  EXPECT_EQ(bag->get<int>("size"), 12);
  EXPECT_EQ(scripts.require("UI.Bag").objectOrNull(), bag.raw());
  EXPECT_EQ(loads, 1);

  EXPECT_THAT(errorOf([&] { bag->findFunction("open")->invoke(); }),
              StartsWith("UI/Bag.lua:2: attempt to index a nil"));
  EXPECT_THAT(errorOf([&] { scripts.require("Broken"); }), HasSubstr("Broken.lua:2: <name> expected near '='"));
  EXPECT_THAT(errorOf([&] { scripts.require("Nowhere"); }), HasSubstr("no script 'Nowhere'"));
  // Loaders belong to the environment they were added to; the second one has none.
  EXPECT_THAT(errorOf([&] { other.require("UI.Bag"); }), HasSubstr("module 'UI.Bag' not found"));
}

TEST(ScriptEnvironment, TurnsErrorsIntoErrorsInBothDirections) {
  ScriptEnvironment scripts;
  scripts.globals()->set("fail", Delegate<void(int)>([](int index) { List<int>{1}[index]; }));
  // Puts a C++ call between two script calls, so an error has to pass from Lua through C++ and
  // back into Lua.
  scripts.globals()->set("callBack", Delegate<void(Delegate<void()>)>([](const Delegate<void()>& f) { f(); }));
  const auto run = [&](const char* chunk) { return errorOf([&] { scripts.run(chunk, "Test.lua"); }); };

  EXPECT_EQ(run("\nfail(7)"), "Test.lua:2: index 7 is outside a list of 1");
  // Level 0 keeps error from adding a position, so the result shows that pcall receives the bare
  // message.
  EXPECT_EQ(run("local ok, text = pcall(fail, 7) error(text, 0)"), "index 7 is outside a list of 1");
  // The error crosses two script levels but carries one position, that of the inner call.
  EXPECT_EQ(run("callBack(function()\nfail(7) end)"), "Test.lua:2: index 7 is outside a list of 1");
  // The addition keeps f() from being a tail call, which would loop forever without filling the
  // stack.
  EXPECT_THAT(run("local function f() return 1 + f() end f()"), StartsWith("Test.lua:1: stack overflow"));
  // Here each round goes through C++ as well, so the native stack grows too and must not run out
  // before Lua reports the overflow.
  EXPECT_THAT(run("function f() callBack(f) end f()"), HasSubstr("stack overflow"));
  // Describing the thrown table fails in its turn; the error from __tostring takes the place of
  // the first one, and if that has no text either, a fixed message does.
  EXPECT_EQ(run("error(setmetatable({}, {__tostring = function() error('again', 0) end}))"), "again");
  EXPECT_EQ(run("error(setmetatable({}, {__tostring = function() error({}) end}))"), "an error without a text");
  EXPECT_EQ(scripts.run("return 1", "").integer(), 1) << "scripts go on after every error";

  const auto wrong = as<ScriptFunction>(scripts.run("\nreturn function() return {} end", "Test.lua").object());
  // A function is named by its chunk and the line it starts on, which the leading line break makes
  // 2.
  EXPECT_THAT(errorOf([&] { wrong->invoke<int>(); }), StartsWith("the function at Test.lua:2 returned object, wanted"));
  try {
    scripts.run("error({code = 5})", "Test.lua");
    FAIL();
  } catch (const ScriptError& error) {
    // The thrown table itself stays reachable, so a script can pass structured data to C++ and not
    // just a message.
    EXPECT_EQ(as<ScriptTable>(error.thrown().object())->get<int>("code"), 5);
    EXPECT_THAT(error.stack(), HasSubstr("Test.lua:1: in main chunk"));
  }
}

TEST(ScriptEnvironment, SurvivesAnErrorThatCannotSayWhatItIs) {
  ScriptEnvironment scripts;
  EXPECT_EQ(errorOf([&] { scripts.run("error(setmetatable({}, {__tostring = function() return nil end}))", ""); }),
            "'__tostring' must return a string");
  // The long text has been handled by the time the second argument fails, so print is left half
  // way and must still pass on that error.
  EXPECT_EQ(errorOf([&] {
              scripts.run("print('a rather long text', setmetatable({}, {__tostring = function() error('no', 0) end}))",
                          "");
            }),
            "no");
}

TEST(ScriptEnvironment, LeavesHeldReferencesHarmlessWhenItEnds) {
  // Held by a Ptr so that the test can end the environment while the handles below live on.
  auto scripts = make<ScriptEnvironment>();
  const auto table = as<ScriptTable>(scripts->run("return {a = 1}", "").object());
  auto twice = as<ScriptFunction>(scripts->run("return function(x) return 2 * x end", "").object());
  const auto delegate = twice->as<int(int)>();
  EXPECT_EQ(delegate(4), 8);

  // The script that drops its own environment still runs to its end.
  scripts->globals()->set("drop", Delegate<void()>([&] { scripts = nullptr; }));
  const auto last =
      as<ScriptFunction>(scripts->run("return function() drop() return string.rep('x', 3) end", "").object());
  // The script drops the test's last reference in the middle of this call, so the call itself has
  // to keep the environment alive until string.rep has returned.
  EXPECT_EQ(last->invoke<std::string>(), "xxx");
  // From here on the handles answer with defaults: zero, none or an empty table. Writing to the
  // table must do no harm either.
  EXPECT_EQ(delegate(4), 0);
  EXPECT_TRUE(twice->call({}).isNone() && table->get("a").isNone() && table->count() == 0);
  table->set("a", 2);
}

TEST(ScriptEnvironment, LetsGoWhatCppNoLongerHolds) {
  ScriptEnvironment scripts;
  const auto make = as<ScriptFunction>(scripts.run("return function() return {1, 2, 3} end", "").object());
  // Makes 1000 tables per frame and drops their handles at once, then returns the memory in use
  // after a full collection.
  const auto frames = [&](int count) {
    while (count-- > 0) {
      for (int i = 0; i < 1000; ++i) make->invoke<Value>();
      scripts.tick();
    }
    scripts.collectGarbage();
    return scripts.memory();
  };
  // Three frames first let the environment reach its usual size. If dropped handles kept their
  // tables, the 30000 made next would go far beyond the 1000 allowed.
  const int64_t before = frames(3);
  EXPECT_LE(frames(30), before + 1000);
}

TEST(ScriptTable, WalksItsEntriesInAnOrderOfItsOwn) {
  ScriptEnvironment scripts;
  const auto table = as<ScriptTable>(scripts.run("return {b = 1, a = 2, [30] = 3, [-1] = 4, 5, 6, 7}", "").object());
  std::string order;
  table->each([&](const Value& key, const Value& value) {
    order += key.kind() == Value::Kind::Text ? key.text() : numberText(key.integer());
    order += concat("=", value.integer(), " ");
  });
  // Lua promises no order for walking a table, so each has to sort: first the run from 1 on, then
  // the other numbers upwards, then the texts.
  EXPECT_EQ(order, "1=5 2=6 3=7 -1=4 30=3 a=2 b=1 ");
  EXPECT_EQ(table->count(), 7);
  EXPECT_EQ(Convert<List<int>>::from(scripts.run("return {3, 2, 1}", "")), (List<int>{3, 2, 1}));
}

TEST(ScriptTable, ReadsMissingNumbersOnlyWithADefault) {
  ScriptEnvironment scripts;
  const auto table = as<ScriptTable>(
      scripts.run("return setmetatable({n = 1.0, inner = {f = print}}, {__index = {far = 5}})", "").object());
  EXPECT_EQ(table->get<int>("n"), 1);
  // The value comes from the __index of the metatable, so get reads as a script would.
  EXPECT_EQ(table->get<int>("far"), 5);
  EXPECT_EQ(table->get("missing", 9), 9);
  EXPECT_EQ(table->get<std::string>("missing"), "");
  // A missing number has no natural value and throws unless a default is given, while missing text
  // just reads as empty.
  EXPECT_THROW(table->get<int>("missing"), KeyMissing);
  EXPECT_THROW(table->get<int>("inner"), InvalidCast);
  // The path is followed through tables at each dot. A table at its end, or a number in the
  // middle, gives null and not an error.
  EXPECT_TRUE(table->findFunction("inner.f") && !table->findFunction("inner") && !table->findFunction("n.f.g"));
}

}  // namespace
