#pragma once
#include <string>

#include "core/settings/Constants.h"
#include "math/VInt.h"
#include "schema/enums/EnumConstants.h"

namespace brelm {

/// Tuning values of the constants table, by number or name. A missing one is 0, a missing symbol empty.
class ConstantsData {
 public:
  static float GetValue(int id) { return static_cast<float>(GetDoubleValue(id)); }
  static float GetValue(EnumConstants name) { return GetValue(static_cast<int>(name)); }
  /// To the nearest number, halves to the even one.
  static int GetIntValue(int id) { return RoundHalfEven<int32_t>(GetValue(id)); }
  static int GetIntValue(EnumConstants name) { return GetIntValue(static_cast<int>(name)); }
  /// One that is given in thousandths or milliseconds, in units.
  static float GetThousandths(int id) { return GetValue(id) * Constants::VALUE_RATIO; }
  /// The same for battle logic. Exact: cells in thousandths are whole numbers.
  static VInt GetThousandthsVInt(int id) { return VInt(GetIntValue(id)) * Constants::VALUE_RATIO_VINT; }
  static double GetDoubleValue(int id);
  static std::string GetStringSymbol(int id);

  // Read once: asked for every frame.
  static float NAV_RIDEMOUNT_DISTANCE();
  static VInt NAV_SHOWTARGETNAME_DISTANCE();
};

}  // namespace brelm
