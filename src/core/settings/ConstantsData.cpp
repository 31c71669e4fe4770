/*
 * Looks up rows of the constants table and turns a missing row into 0 or an empty text, so callers
 * need no check of their own. Two distances are kept for the process after their first read.
 */
#include "core/settings/ConstantsData.h"

#include "schema/tables/texts.h"
#include "tables/TableLoader.h"

namespace brelm {
namespace {

Ptr<Constant> rowOf(int id) { return TableLoader::Instance()->GetEntry<ResConstantList>(id); }

struct ReadOnce {
  // Negative means "not read yet". A 0 from a missing row counts as read and stays, so the table
  // must be loaded before the first call.
  float rideMountDistance = -1;
  VInt showTargetNameDistance = -1;
};

}  // namespace

double ConstantsData::GetDoubleValue(int id) {
  const auto row = rowOf(id);
  return row ? row->value : 0;
}

std::string ConstantsData::GetStringSymbol(int id) {
  const auto row = rowOf(id);
  return row ? row->symbol.str() : "";
}

float ConstantsData::NAV_RIDEMOUNT_DISTANCE() {
  float& distance = processState<ReadOnce>().rideMountDistance;
  if (distance < 0) distance = GetValue(EnumConstants::Nav_RidemountDistance);
  return distance;
}

VInt ConstantsData::NAV_SHOWTARGETNAME_DISTANCE() {
  VInt& distance = processState<ReadOnce>().showTargetNameDistance;
  if (distance < VInt::zero) distance = VInt(GetValue(EnumConstants::Nav_ShowTargetNameDistance));
  return distance;
}

}  // namespace brelm
