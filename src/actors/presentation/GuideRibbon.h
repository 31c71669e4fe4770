#pragma once
#include "Ground.h"
#include "engine/math/Vector3.h"

namespace engine {
class Mesh;
class SceneObject;
}  // namespace engine

namespace brelm {

/// The band on the ground that leads the hero along a path. There is one for all guides.
class GuideRibbon {
 public:
  struct Segment {
    Vector3 m_pos, m_nextPos, m_dir;
    float m_lenToNextPos;
  };

  static GuideRibbon& Shared() { return processState<GuideRibbon>(); }

  /// A little above the path. Long ways are cut into pieces that follow the ground.
  static List<Segment> SegmentsOf(const List<Vector3>& path);

  /// Unless it is there. It goes with its scene.
  void Load();
  bool IsLoaded() const { return m_object != nullptr; }
  void Show(bool show) const;
  void Generate(const List<Vector3>& path);
  /// Takes away what lies behind the walker.
  void EatUpTo(const Vector3& position);

  /// It shows the present goal's path.
  bool ms_needShowNavLine = false;
  /// It appears only for a player who takes longer than expected: at this actor time, once that is worked out.
  double ms_navLineAppearTime = 0;
  bool ms_needCalcNavLinAppearTime = false;

 private:
  void OnLoaded(const Ptr<SceneObject>& object);

  Ptr<SceneObject> m_object;
  Ptr<Mesh> m_mesh;
  List<Segment> m_segments;
  std::vector<Vector3> m_vertices;
  std::vector<Vector2> m_uvs;
};

}  // namespace brelm
