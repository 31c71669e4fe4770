#pragma once
#include "Ground.h"

namespace brelm {

class BaseBuff;
class Buff;

class BuffFactory {
 public:
  /// None for an id without a row, and for a kind that no longer does anything.
  static Ptr<BaseBuff> GetBuffByType(Buff& ownBuff, int effectId);
};

}  // namespace brelm
