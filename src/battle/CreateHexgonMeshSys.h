#pragma once
#include "core/systems/TCoreSystem.h"
#include "engine/math/Vector3.h"

namespace brelm {

/// The hexagons of the story map.
class CreateHexgonMeshSys : public TCoreSystem<CreateHexgonMeshSys> {
 public:
  struct State {
    float m_hexagon_side = 1;
  };
  static State& Shared() { return processState<State>(); }

  /// On the ground.
  Vector3 GridToWorldPosition(int x, int y) const;
  Vector2 PositionToGrid(const Vector2& position) const;
  bool CheckCanClick(const Vector2& cell) const;
  void ClickHexagon(const Vector2& cell, bool isClick);

  void Init() override;
};

}  // namespace brelm
