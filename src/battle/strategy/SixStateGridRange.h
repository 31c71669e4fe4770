#pragma once
#include <array>

#include "battle/InstanceSlot.h"
#include "engine/math/Vector3.h"

namespace brelm {

/// How far the player's lands may reach at one level: a border of four stretched edges and four corners. Level 0 is the
/// dark that lies on all beyond the highest level.
class SixStateGridRange {
 public:
  /// The cells from (x, y) to (x + width, y + height).
  struct SGridRange {
    int x = 0, y = 0, width = 0, height = 0;
  };
  /// As the scripts tell it.
  static SGridRange GetGridRange(int level);

  void Init(int level) { m_nLevel = level; }
  void OnEnterScene(const Ptr<Transform>& parent, int gridSize);
  /// One piece after the other; one that cannot be loaded is left out. They show together, and then it calls back.
  void StartLoadRes(const Delegate<void()>& done);
  void OnExitScene();

  /// Also when there is nothing to show.
  bool isLoadResDone = true;

 private:
  struct GridRangeItem {
    const char* name;
    std::string resName;
    float yaw;
    Vector3 position;
    /// Zero leaves it as it comes.
    Vector3 scale = {};
  };

  List<GridRangeItem> Pieces() const;
  void CreateRangeObj(int index, const Delegate<void()>& done);
  void Place(const GridRangeItem& piece, const Ptr<SceneObject>& model) const;

  int m_nLevel = 0;
  /// The second is the hole in the dark.
  SGridRange m_curRange, m_nextRange;
  Ptr<Transform> m_Root;
  std::array<InstanceSlot, 8> m_models;
};

}  // namespace brelm
