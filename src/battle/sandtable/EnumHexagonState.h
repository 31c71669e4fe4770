#pragma once

namespace brelm {

/// What a cell of the sand table shows, or a piece of a stage's outline.
enum class EnumHexagonState {
  EHS_Null,
  EHS_Lock,
  EHS_UnPass,
  EHS_LockAdjacent,
  EHS_Passed,
  EHS_SelectAdjacent,
  EHS_Select,
  EHS_UnlockDivideLine,
  EHS_LockDivideLine,
  EHS_Max
};

}  // namespace brelm
