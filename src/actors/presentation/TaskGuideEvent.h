#pragma once

namespace brelm {

struct TaskGuideEvent {
  /// What the goal of the guide is given as: ids are those of the minimap's points, and the nearest counts.
  enum class TaskGuideType { Position = 0, Direction = 1, NavPositionID = 2, NavPositionIDList = 3 };
};

}  // namespace brelm
