/*
 * Hashes and prints a rectangle by its minimum corner and its size, so equal rectangles give equal
 * hashes and texts.
 */
#include "math/geometry/VRect.h"

namespace brelm {

int32_t VRect::GetHashCode() const {
  return HashOf(xMinRaw) ^ (width().GetHashCode() << 2) ^ (HashOf(yMinRaw) >> 2) ^ (height().GetHashCode() >> 1);
}

std::string VRect::ToString() const {
  return concat("(x:", xMin().ToString(), ", y:", yMin().ToString(), ", width:", width().ToString(),
                ", height:", height().ToString(), ")");
}

}  // namespace brelm
