#pragma once
#include "math/VInt.h"
#include "records/Record.h"

namespace brelm_resource {
struct ResHardRelatedShape;
}  // namespace brelm_resource

namespace brelm {

/// What a card changes in one shape of stagger, in the thousandths of the tables. A type of 0 changes nothing.
struct HardAdjustData {
  /// None is a shape of zeros.
  void Init(const Ptr<ResHardRelatedShape>& shape);
  /// So many more stacks.
  void GroupAddAdjust(const HardAdjustData& stack, int cnt);
  void GroupMultiplyAdjust(const HardAdjustData& stack, int cnt);

  int m_HardType = 0;
  VInt m_HardHTime, m_HardHSpeed, m_HardHFix, m_HAddSpeedFix, m_HardHDistance;
  VInt m_HardVSpeed, m_HardVFix, m_HardHightMax;
};

}  // namespace brelm
