#include "engine/math/Trigonometry.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace engine {
namespace {

using std::numbers::pi;

/// x * (1 - x^2/(2*3) * (1 - x^2/(4*5) * ...)) and its like for the cosine, enough terms for 45 degrees.
double series(double first, double square, int step) {
  double sum = 1;
  for (int n = step + 14; n > step; n -= 2) sum = 1 - sum * square / (n * (n - 1));
  return first * sum;
}

/// For slopes from 0 to 1.
double arcTangentOfSlope(double slope) {
  // Half of the angle has a slope below 0.42, a quarter one below 0.2, where the series is short.
  for (int halving = 0; halving < 2; ++halving) slope = slope / (1 + std::sqrt(1 + slope * slope));
  const double square = slope * slope;
  double sum = 0;
  for (int n = 25; n >= 1; n -= 2) sum = 1.0 / n - square * sum;
  return 4 * slope * sum;
}

}  // namespace

SinCos sinCosOfDegrees(double degrees) {
  if (!std::isfinite(degrees)) return {std::nan(""), std::nan("")};
  const double turned = std::fmod(degrees, 360);
  const double quarter = std::floor(turned / 90 + 0.5);
  const double angle = (turned - quarter * 90) * (pi / 180);
  const double sin = series(angle, angle * angle, 1), cos = series(1, angle * angle, 0);
  switch (static_cast<int>(quarter) & 3) {
    case 0:
      return {sin, cos};
    case 1:
      return {cos, -sin};
    case 2:
      return {-sin, -cos};
    default:
      return {-cos, sin};
  }
}

double arcTangent(double y, double x) {
  const double width = std::abs(x), height = std::abs(y);
  if (width == 0 && height == 0) return 0;
  double angle = height <= width ? arcTangentOfSlope(height / width) : pi / 2 - arcTangentOfSlope(width / height);
  if (x < 0) angle = pi - angle;
  return y < 0 ? -angle : angle;
}

double arcCosine(double cosine) {
  cosine = std::clamp(cosine, -1.0, 1.0);
  return arcTangent(std::sqrt((1 - cosine) * (1 + cosine)), cosine);
}

}  // namespace engine
