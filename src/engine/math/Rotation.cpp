/*
 * Makes quaternions from angles, axes and directions, reads angles back out of them and blends
 * between them. Trigonometry goes through the engine's own degree-based sine and cosine and its
 * arc functions. Since q and -q are the same turn, the comparing and blending functions look at
 * the sign of the dot product and take the shorter way. Most builders rely on unit-length input,
 * so directions and axes are normalized before they reach the helpers.
 */
#include "engine/math/Rotation.h"

namespace engine {
namespace {

// The axis must have length 1, or the result does not. A quaternion holds half the angle: 90
// degrees about y gives about (0, 0.707, 0, 0.707).
Rotation turnAbout(const Vector3& axis, double degrees) {
  const SinCos half = sinCosOfDegrees(degrees / 2);
  const Vector3 part = axis * static_cast<float>(half.sin);
  return {part.x, part.y, part.z, static_cast<float>(half.cos)};
}

float degreesOf(double radians) { return static_cast<float>(radians * (180 / 3.14159265358979323846)); }

/// [0, 360), where a hair below 0 is 0 and not 360.
float turnOf(double radians) {
  const float degrees = degreesOf(radians);
  // In float, -0.000001 + 360 rounds to 360 itself, which the next line brings back to 0.
  const float turned = degrees < 0 ? degrees + 360 : degrees;
  return turned >= 360 ? 0 : turned;
}

/// The rotation whose three axes are the given ones, each of length 1 and square to the others.
Rotation ofAxes(const Vector3& right, const Vector3& up, const Vector3& forward) {
  // The largest of the four numbers is taken from its own square; the others follow by division through it.
  const float trace = right.x + up.y + forward.z;
  // Here size is 4w, as 1 + trace equals 4w squared. A half turn has trace -1 and would divide by
  // 0, so it goes to a later branch: about x, right.x is 1 and the others -1, size is 4 and x
  // comes out as 1.
  if (trace > 0) {
    const float size = std::sqrt(1 + trace) * 2;
    return {(up.z - forward.y) / size, (forward.x - right.z) / size, (right.y - up.x) / size, size / 4};
  }
  if (right.x >= up.y && right.x >= forward.z) {
    const float size = std::sqrt(1 + right.x - up.y - forward.z) * 2;
    return {size / 4, (up.x + right.y) / size, (forward.x + right.z) / size, (up.z - forward.y) / size};
  }
  if (up.y >= forward.z) {
    const float size = std::sqrt(1 + up.y - right.x - forward.z) * 2;
    return {(up.x + right.y) / size, size / 4, (forward.y + up.z) / size, (forward.x - right.z) / size};
  }
  const float size = std::sqrt(1 + forward.z - right.x - up.y) * 2;
  return {(forward.x + right.z) / size, (forward.y + up.z) / size, size / 4, (right.y - up.x) / size};
}

}  // namespace

// The right factor acts first, so this order is z, x, y. eulerAngles takes apart exactly this
// order; the two must change together.
Rotation Rotation::euler(const Vector3& degrees) {
  return turnAbout(Vector3::up, degrees.y) * turnAbout(Vector3::right, degrees.x) *
         turnAbout(Vector3::forward, degrees.z);
}

Vector3 Rotation::eulerAngles() const {
  const Rotation unit = normalized();
  const double qx = unit.x, qy = unit.y, qz = unit.z, qw = unit.w;
  const double sine = 2 * (qw * qx - qy * qz);
  // Looking straight up or down, turns about y and z are the same thing: all of it is told as y.
  if (std::abs(sine) > 0.999999) {
    // With forward vertical its heading is lost, so the turn is read from where the right axis
    // points.
    const double turn = arcTangent(2 * (qw * qy - qx * qz), 1 - 2 * (qy * qy + qz * qz));
    return {sine > 0 ? 90.0f : 270.0f, turnOf(turn), 0};
  }
  // The second argument is never negative, so x stays within 90 degrees of level. Angles may
  // therefore come back in another form: euler(100, 0, 0) reads as (80, 180, 180), the same
  // rotation.
  return {turnOf(arcTangent(sine, std::sqrt(1 - sine * sine))),
          turnOf(arcTangent(2 * (qx * qz + qw * qy), 1 - 2 * (qx * qx + qy * qy))),
          turnOf(arcTangent(2 * (qx * qy + qw * qz), 1 - 2 * (qx * qx + qz * qz)))};
}

Rotation Rotation::angleAxis(float degrees, const Vector3& axis) {
  const Vector3 unit = axis.normalized();
  return unit.lengthSquared() == 0 ? identity : turnAbout(unit, degrees);
}

void Rotation::toAngleAxis(float& degrees, Vector3& axis) const {
  const Rotation q = normalized();
  const Vector3 part(q.x, q.y, q.z);
  const float sine = part.length();
  // sine is not negative, so the arc is 0 to 180 degrees and its double 0 to 360. A negative w
  // gives more than 180.
  degrees = degreesOf(2 * arcTangent(sine, q.w));
  axis = sine < 1e-6f ? Vector3::right : part / sine;
}

Rotation Rotation::look(const Vector3& forward, const Vector3& up) {
  const Vector3 ahead = forward.normalized();
  if (ahead.lengthSquared() == 0) return identity;
  const Vector3 right = Vector3::cross(up, ahead).normalized();
  // No right axis can be found when `up` is parallel to the direction, so any roll will do.
  if (right.lengthSquared() == 0) return between(Vector3::forward, ahead);
  return ofAxes(right, Vector3::cross(ahead, right), ahead);
}

Rotation Rotation::between(const Vector3& from, const Vector3& to) {
  const Vector3 start = from.normalized(), end = to.normalized();
  const float cosine = Vector3::dot(start, end);
  if (cosine < -0.999999f) {
    // For opposite directions the cross product vanishes. Any axis square to start serves; the
    // helper axis is switched when start lies close to x, to keep this product well away from 0.
    const Vector3 aside = Vector3::cross(start, std::abs(start.x) < 0.9f ? Vector3::right : Vector3::up);
    return angleAxis(180, aside);
  }
  const Vector3 axis = Vector3::cross(start, end);
  // Sine times axis and 1 + cosine are in the ratio of the half angle's sine and cosine, so
  // normalizing halves the angle without trigonometry. At 90 degrees both parts are 1 and become
  // 0.707.
  return Rotation(axis.x, axis.y, axis.z, 1 + cosine).normalized();
}

float Rotation::angle(const Rotation& a, const Rotation& b) {
  const float cosine = std::abs(dot(a, b));
  // The cosine belongs to half the turn, hence the doubling. The threshold is that of operator==,
  // so rotations that count as equal are 0 apart.
  return cosine > 1 - 1e-6f ? 0 : 2 * degreesOf(arcCosine(cosine));
}

Rotation Rotation::lerp(const Rotation& from, const Rotation& to, float factor) {
  const float share = clamp01(factor), rest = 1 - share, towards = dot(from, to) < 0 ? -share : share;
  return Rotation(from.x * rest + to.x * towards, from.y * rest + to.y * towards, from.z * rest + to.z * towards,
                  from.w * rest + to.w * towards)
      .normalized();
}

Rotation Rotation::slerp(const Rotation& from, const Rotation& to, float factor) {
  const float cosine = dot(from, to);
  // When the two nearly coincide, `whole` approaches 0 and the division below would lose its
  // precision.
  if (std::abs(cosine) > 0.9995f) return lerp(from, to, factor);
  const double share = clamp01(factor), arc = degreesOf(arcCosine(std::abs(cosine)));
  const double whole = sinCosOfDegrees(arc).sin;
  const auto rest = static_cast<float>(sinCosOfDegrees(arc * (1 - share)).sin / whole);
  const auto part = static_cast<float>(sinCosOfDegrees(arc * share).sin / whole) * (cosine < 0 ? -1.0f : 1.0f);
  return {from.x * rest + to.x * part, from.y * rest + to.y * part, from.z * rest + to.z * part,
          from.w * rest + to.w * part};
}

Rotation Rotation::rotateTowards(const Rotation& from, const Rotation& to, float degrees) {
  const float way = angle(from, to);
  // Equal rotations would divide by 0. With 40 degrees to go and 10 allowed the factor is 0.25;
  // above 1 it is clamped by slerp, which stops at the target.
  return way == 0 ? to : slerp(from, to, degrees / way);
}

Rotation Rotation::normalized() const {
  const float size = std::sqrt(dot(*this, *this));
  return size > 1e-6f ? Rotation(x / size, y / size, z / size, w / size) : identity;
}

Fit Convert<Rotation>::fit(const Value& value) {
  if (value.kind() != Value::Kind::Object) return Fit::No;
  if (holds<Rotation>(value.object())) return Fit::Exact;
  return isNumberList(value, 3, 4) ? Fit::Converted : Fit::No;
}

Rotation Convert<Rotation>::from(const Value& value) {
  if (holds<Rotation>(value.object())) return unbox<Rotation>(value.object());
  float n[4];
  // The list is read before either branch is chosen. With three numbers n[3] stays unset and is
  // not touched; four are taken as they are, without normalizing.
  return readNumberList(value, n, 3) == 3 ? Rotation::euler(n[0], n[1], n[2]) : Rotation(n[0], n[1], n[2], n[3]);
}

}  // namespace engine
