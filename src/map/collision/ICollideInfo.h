#pragma once
#include "Ground.h"

namespace brelm {

/// A grid as the path finder sees it. `param` is whatever the searcher was given.
class ICollideInfo : public Object {
 public:
  virtual bool CheckPass(int /*fromX*/, int /*fromY*/, int toX, int toY, const Ptr<Object>& param = nullptr) const {
    return CheckStand(toX, toY, param);
  }
  virtual bool CheckStand(int /*x*/, int /*y*/, const Ptr<Object>& /*param*/ = nullptr) const { return true; }
  /// The cell is the target, or no farther than `d` from it.
  virtual bool CheckFinish(int x, int y, int toX, int toY, const Ptr<Object>& /*param*/, int d) const {
    return (x == toX && y == toY) || (d > 0 && d * d >= (toX - x) * (toX - x) + (toY - y) * (toY - y));
  }
  virtual int GetHeuristic(int fromX, int fromY, int toX, int toY) const {
    return (std::abs(toX - fromX) + std::abs(toY - fromY)) * 10;
  }
  /// The cost of one step.
  virtual int GetG(int fromX, int fromY, int toX, int toY) const { return fromX == toX || fromY == toY ? 10 : 14; }

  virtual int GetWidth() const { return 0; }
  virtual int GetHeight() const { return 0; }
  virtual int GetStartX() const { return 0; }
  virtual int GetStartY() const { return 0; }
};

}  // namespace brelm
