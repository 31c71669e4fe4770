/*
 * Describes the math classes to the type registry under the names and operators scripts use. The
 * three vector classes share one template for construction, arithmetic and measuring, and
 * registerMath chains their fields onto the builder it returns. Rotation, Color and Rect are
 * spelled out because their sets of functions differ.
 */
#include "engine/math/Registration.h"

#include "engine/base/TypeRegistry.h"
#include "engine/math/Color.h"
#include "engine/math/Rect.h"
#include "engine/math/Rotation.h"
#include "engine/math/Vector4.h"

namespace engine {
namespace {

/// A class with a constructor from its numbers and the operators that all vectors have.
template <class V, class... Numbers>
TypeBuilder<V> vectorClass(const char* name) {
  // V must be constructible from exactly the listed numbers. Both orders of number and vector are
  // registered for __mul, and both compute a * factor, so V only needs the operator with the
  // number on the right. The plus before each lambda turns it into a plain function pointer.
  return TypeBuilder<V>(name)
      .function(
          "new", +[](Numbers... numbers) { return V(numbers...); })
      .function(
          "__add", +[](const V& a, const V& b) -> V { return a + b; })
      .function(
          "__sub", +[](const V& a, const V& b) -> V { return a - b; })
      .function(
          "__mul", +[](const V& a, float factor) -> V { return a * factor; })
      .function(
          "__mul", +[](float factor, const V& a) -> V { return a * factor; })
      .function(
          "__div", +[](const V& a, float divisor) -> V { return a / divisor; })
      .function(
          "__unm", +[](const V& a) -> V { return -a; })
      .function(
          "__eq", +[](const V& a, const V& b) { return a == b; })
      .function("distance", &V::distance)
      .function("dot", &V::dot)
      .function("lerp", &V::lerp)
      .method("length", &V::length)
      .method("normalized", &V::normalized);
}

}  // namespace

void registerMath() {
  vectorClass<Vector2, float, float>("Vector2").field("x", &Vector2::x).field("y", &Vector2::y);
  vectorClass<Vector3, float, float, float>("Vector3")
      .field("x", &Vector3::x)
      .field("y", &Vector3::y)
      .field("z", &Vector3::z)
      .function("cross", &Vector3::cross);
  vectorClass<Vector4, float, float, float, float>("Vector4")
      .field("x", &Vector4::x)
      .field("y", &Vector4::y)
      .field("z", &Vector4::z)
      .field("w", &Vector4::w);
  // The cast picks the overload of euler with three floats. A function pointer carries no default
  // arguments, so the up direction for look is handed over separately, the same one its
  // declaration uses. The two __mul entries differ in the right operand: a rotation is combined
  // and applied first, a vector is turned.
  TypeBuilder<Rotation>("Rotation")
      .property("eulerAngles", &Rotation::eulerAngles)
      .function("euler", static_cast<Rotation (*)(float, float, float)>(&Rotation::euler))
      .function("angleAxis", &Rotation::angleAxis)
      .function("look", &Rotation::look, Convert<Vector3>::to(Vector3::up))
      .function("slerp", &Rotation::slerp)
      .function(
          "__mul", +[](const Rotation& a, const Rotation& b) { return a * b; })
      .function(
          "__mul", +[](const Rotation& a, const Vector3& b) { return a * b; });
  // Unlike the vectors, Color and Rect get no operators here, just a constructor and their fields.
  TypeBuilder<Color>("Color")
      .function(
          "new", +[](float r, float g, float b, float a) { return Color(r, g, b, a); }, 1)
      .field("r", &Color::r)
      .field("g", &Color::g)
      .field("b", &Color::b)
      .field("a", &Color::a);
  TypeBuilder<Rect>("Rect")
      .function(
          "new", +[](float x, float y, float width, float height) { return Rect(x, y, width, height); })
      .field("x", &Rect::x)
      .field("y", &Rect::y)
      .field("width", &Rect::width)
      .field("height", &Rect::height);
}

}  // namespace engine
