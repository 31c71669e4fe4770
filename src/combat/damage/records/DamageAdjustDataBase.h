#pragma once
#include "records/Record.h"

namespace brelm_resource {
struct ResDamageAdjust;
}  // namespace brelm_resource

namespace brelm {

/// What one kind of skill adjustment keeps of a row of the damage adjustment table.
class DamageAdjustDataBase {
 public:
  virtual ~DamageAdjustDataBase() = default;

  /// That of the row.
  virtual int m_ID() const = 0;
  virtual void Init(const Ptr<ResDamageAdjust>& row, int formulaValue) = 0;
  /// Whether the row carries an adjustment of this kind.
  virtual bool IsCfgValid(const Ptr<ResDamageAdjust>& row) const = 0;
};

}  // namespace brelm
