/*
 * Describes sample types with TypeBuilder, then creates objects and reaches fields and methods by
 * name, with Values as arguments and results, the way a script does. registerAll empties the
 * process state and registers the sample types afresh, so the tests that look them up call it
 * first and take their TypeInfo pointers only afterwards. Other tests cover Value itself and the
 * conversions of maps and enums.
 */
#include "engine/base/TypeRegistry.h"

#include <gtest/gtest.h>

#include "engine/base/ProcessState.h"

using namespace engine;

namespace {

struct Shape {
  virtual ~Shape() = default;
};
struct Body : Object {
  int weight = 1;
};
struct Ball : Body, Shape {
  std::string colour = "red";
  float radius = 1;
  float scaled(float by) const { return radius * by; }
  std::string scaled(const std::string& unit) const { return numberText(radius) + unit; }
  int kick(int force, int times) { return weight += force * times; }
  static int balls(Delegate<int(int)> f) { return f(20); }
};
struct Point {
  int x = 0, y = 0;
  int sum() const { return x + y; }
};

enum class Colour { Red, Green };
struct Tools {
  static std::string pick(Colour) { return "colour"; }
  static std::string pick(int, bool) { return "int"; }
  static std::string pick(double) { return "number"; }
  static std::string paint(const std::string& what, Colour colour, const List<int>& sizes) {
    return concat(what, colour, sizes.count());
  }
  static std::string write(const std::string& text, int times, bool loud) { return concat(text, times, loud); }
  static int level;
};
int Tools::level = 1;

void registerAll() {
  // Several tests register the same names; starting from empty state keeps the registrations from
  // piling up.
  resetProcessState();
  TypeBuilder<Shape>("test.Shape");
  TypeBuilder<Body>("test.Body").field("weight", &Body::weight);
  // scaled has two forms, so each needs a cast to name the one meant. The trailing 2 for kick is
  // the default of its last parameter.
  TypeBuilder<Ball>("test.Ball")
      .base<Body>()
      .implements<Shape>()
      .field("colour", &Ball::colour)
      .method("scaled", static_cast<float (Ball::*)(float) const>(&Ball::scaled))
      .method("scaled", static_cast<std::string (Ball::*)(const std::string&) const>(&Ball::scaled))
      .method("kick", &Ball::kick, 2)
      .function("balls", &Ball::balls);
  TypeBuilder<Tools>("test.Tools")
      .function("pick", static_cast<std::string (*)(Colour)>(&Tools::pick))
      .function("pick", static_cast<std::string (*)(double)>(&Tools::pick))
      .function("pick", static_cast<std::string (*)(int, bool)>(&Tools::pick), true)
      .function("paint", &Tools::paint, Colour::Green, nullptr)
      .function("write", &Tools::write)
      .staticProperty(
          "level", +[] { return Tools::level; }, +[](int level) { Tools::level = level; });
  TypeBuilder<Point>("test.Point").field("x", &Point::x).method("sum", &Point::sum);
}

TEST(TypeRegistry, ReachesClassesFieldsAndMethodsByName) {
  registerAll();
  const TypeInfo* type = TypeRegistry::find("Ball");
  ASSERT_TRUE(type && type == TypeRegistry::find("test.Ball") && type == TypeRegistry::find<Ball>());
  EXPECT_TRUE(type->isA(*TypeRegistry::find<Shape>()) && !TypeRegistry::find<Body>()->isA(*type));
  const Ptr<Object> ball = type->create();
  EXPECT_EQ(TypeRegistry::of(*ball), type);
  type->field("weight")->set(*ball, 5);
  EXPECT_EQ(type->field("weight")->get(*ball).integer(), 5);
  // Setting a field is stricter than a call: write takes a 5 for its text in the next test.
  EXPECT_THROW(type->field("colour")->set(*ball, 5), InvalidCast);
  const auto call = [&](const char* name, std::vector<Value> values) { return type->call(ball.get(), name, values); };
  EXPECT_EQ(call("scaled", {2}).number(), 2);
  EXPECT_EQ(call("scaled", {"m"}).text(), "1m");
  // The weight is 5 by now, so 5 + 3 * 2 = 11.
  EXPECT_EQ(call("kick", {3}).integer(), 11) << "the missing argument takes its default";
  EXPECT_EQ(call("balls", {Convert<Delegate<int(int)>>::to([](int n) { return n + 1; })}).integer(), 21);
  EXPECT_THROW(call("kick", {}), InvalidArgument);
  EXPECT_THROW(call("nothing", {}), KeyMissing);
  EXPECT_EQ(TypeRegistry::find("Nobody"), nullptr);
}

TEST(TypeRegistry, ChoosesOverloadsAsScriptsExpect) {
  registerAll();
  const TypeInfo* tools = TypeRegistry::find("Tools");
  const auto call = [&](const char* name, std::vector<Value> values) {
    return tools->call(nullptr, name, values).text();
  };
  // All three forms could take 1, the int form through its default of true. The double form wins
  // over both.
  EXPECT_EQ(call("pick", {1}), "number") << "a number is a member of an enumeration only if nothing else takes it";
  EXPECT_EQ(call("pick", {1, false}), "int");
  // Green is written as 1, and nullptr as the default for sizes becomes an empty list with count
  // 0.
  EXPECT_EQ(call("paint", {"wall"}), "wall10");
  // 5 becomes "5", "3" becomes 3, "yes" becomes true and the fourth value is dropped. This
  // leniency holds where a name has one form; pick refuses "red" below.
  EXPECT_EQ(call("write", {5, "3", "yes", "too many"}), "53True") << "a single form takes what the caller may mean";
  EXPECT_EQ(call("write", {}), "0False");
  const auto refusal = [&](const char* name, std::vector<Value> values) -> std::string {
    try {
      return call(name, values);
    } catch (const InvalidArgument& error) {
      return error.what();
    }
  };
  EXPECT_EQ(refusal("pick", {"red"}), "invalid arguments to Tools.pick!");
  // With one form the message can name the argument at fault; with several it names none.
  EXPECT_EQ(refusal("write", {"a", "b"}), "invalid arguments to Tools.write! Argument 2 is text");

  // Tools::level is a plain static that registerAll does not set back, so it stays 7 after this
  // test.
  const StaticFieldInfo* level = tools->staticFields().get("level");
  level->set(7);
  EXPECT_EQ(level->get(), Value(7));
}

TEST(TypeRegistry, TakesAnUnregisteredClassForItsNearestBase) {
  struct Football : Ball {};
  registerAll();
  EXPECT_EQ(TypeRegistry::of(*make<Football>()), nullptr);
  EXPECT_EQ(TypeRegistry::nearest(*make<Football>()), TypeRegistry::find<Ball>());
}

TEST(Value, HoldsEveryKindAndReadsNoPointerAsBool) {
  const Ptr<Object> ball = make<Ball>();
  for (const Value& value :
       {Value(), Value(true), Value(-1), Value(0.5), Value("a text too long for the inside"), Value(ball)}) {
    Value copy = value, moved = std::move(copy);
    copy = moved;
    EXPECT_TRUE(copy == value && moved.kind() == value.kind());
  }
  // The copies made in the loop are gone, so anything above 1 would be a leaked reference.
  EXPECT_EQ(ball->referenceCount(), 1u);
  // Without this a pointer would silently turn into a bool.
  static_assert(!std::is_constructible_v<Value, const Point*>);
  EXPECT_EQ(Value(1e300).wholeNumber(), INT64_MIN);

  const OrderedMap<int, std::string> names{{3, "c"}, {1, "a"}};
  const auto back = Convert<OrderedMap<int, std::string>>::from(Convert<OrderedMap<int, std::string>>::to(names));
  // 3 comes before 1 as it was put in, so the round trip must not sort the keys.
  EXPECT_EQ(back.begin()->first, 3);
  EXPECT_EQ(back.at(1), "a");
}

TEST(TypeRegistry, TreatsPlainStructsAsBoxes) {
  registerAll();
  const TypeInfo* type = TypeRegistry::find<Point>();
  const Ptr<Object> point = box(Point{3, 4});
  type->field("x")->set(*point, 10);
  EXPECT_EQ(type->call(point.get(), "sum", {}).integer(), 14);
  EXPECT_TRUE(type->isInstance(point.get()));
}

TEST(TypeRegistry, TakesMembersOfAnEnumerationByName) {
  enum class Speed { Slow = 2, Fast = 7 };
  TypeBuilder<Speed>("test.Speed").constant("Slow", Speed::Slow).constant("Fast", Speed::Fast);
  EXPECT_EQ(Convert<Speed>::from("Fast"), Speed::Fast);
  // 2 is the value of Slow, not its position.
  EXPECT_EQ(Convert<Speed>::from(2), Speed::Slow);
  EXPECT_EQ(Convert<Speed>::fit("Faster"), Fit::No);
  EXPECT_THROW(Convert<Speed>::from("Faster"), InvalidCast);
}

}  // namespace
