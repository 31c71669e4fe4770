#pragma once
#include <optional>

#include "Ground.h"

namespace brelm {

/// One cell of the story map, as the scripts describe it.
struct ScenarioHexagonInfo : Object {
  /// The level behind it.
  int32_t scenarioID = 0;
  /// Column and row.
  int32_t x = 0, y = 0;
  int32_t state = 0;
  bool stageOpen = false;
  /// Cells of one stage share an outline.
  int32_t stageID = 0;
  bool isMainLevel = false;
  /// The real state while the cell waits to be shown as unlocked.
  int32_t tmpState = 0;
};

/// The level of the story map that was played last, and what that has unlocked.
struct ScenarioLastPlayLevelInfo : Object {
  int32_t scenarioID = 0;
  std::optional<List<int32_t>> unlockScenarioIDs;
  int32_t unlockNextScenarioID = 0;
};

}  // namespace brelm
