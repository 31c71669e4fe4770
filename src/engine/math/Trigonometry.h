#pragma once

/// Trigonometry for results that battles may depend on. It is made of the basic operations and the square root alone,
/// which every machine rounds alike; the functions of the C library give no such promise.
namespace engine {

struct SinCos {
  double sin, cos;
};
/// Exact at multiples of 90.
SinCos sinCosOfDegrees(double degrees);
/// The angle of the point (x, y) in radians, -pi to pi; 0 for the origin.
double arcTangent(double y, double x);
/// In radians, 0 to pi; the cosine is held to -1..1.
double arcCosine(double cosine);

}  // namespace engine
