#pragma once

namespace brelm {

/// The views of the story map: four of the heroes before it, then the flight to the map and the views over it.
enum class EScenarioStateType {
  Empty = -1,
  HeroView,
  HeroForward,
  HeroIdle,
  HeroBack,
  MapForward,
  MapView,
  MapBack,
  MapDetail,
  MoveToState,
  StateView,
  Max
};

}  // namespace brelm
