#include "engine/base/TypeRegistry.h"

#include <gtest/gtest.h>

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

void registerAll() {
  TypeBuilder<Shape>("test.Shape");
  TypeBuilder<Body>("test.Body").field("weight", &Body::weight);
  TypeBuilder<Ball>("test.Ball")
      .base<Body>()
      .implements<Shape>()
      .field("colour", &Ball::colour)
      .method("scaled", static_cast<float (Ball::*)(float) const>(&Ball::scaled))
      .method("scaled", static_cast<std::string (Ball::*)(const std::string&) const>(&Ball::scaled))
      .method("kick", &Ball::kick, 2)
      .function("balls", &Ball::balls);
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
  EXPECT_THROW(type->field("colour")->set(*ball, 5), InvalidCast);
  const auto call = [&](const char* name, std::vector<Value> values) { return type->call(ball.get(), name, values); };
  EXPECT_EQ(call("scaled", {2}).number(), 2);
  EXPECT_EQ(call("scaled", {"m"}).text(), "1m");
  EXPECT_EQ(call("kick", {3}).integer(), 11) << "the missing argument takes its default";
  EXPECT_EQ(call("balls", {Convert<Delegate<int(int)>>::to([](int n) { return n + 1; })}).integer(), 21);
  EXPECT_THROW(call("kick", {}), InvalidArgument);
  EXPECT_THROW(call("nothing", {}), KeyMissing);
  EXPECT_EQ(TypeRegistry::find("Nobody"), nullptr);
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
  EXPECT_EQ(Convert<Speed>::from(2), Speed::Slow);
  EXPECT_EQ(Convert<Speed>::fit("Faster"), Fit::No);
  EXPECT_THROW(Convert<Speed>::from("Faster"), InvalidCast);
}

}  // namespace
