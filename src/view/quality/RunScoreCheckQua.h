#pragma once
#include "Ground.h"
#include "engine/scene/Component.h"
#include "engine/scene/Routine.h"

namespace engine {
class Material;
class Mesh;
}  // namespace engine

namespace brelm {

/// The test run of an unknown device: for 31 frames it draws as many spheres as fit into a fifth of a second. The score
/// is the sum of each frame's draws per millisecond, without the best and the worst.
class RunScoreCheckQua : public Component {
 public:
  /// Calls back in a later frame and switches its object off. Without its shader the score is 0.
  void Running(const Delegate<void(float score)>& callback);

  void onWake() override;
  void onFrame() override;

 private:
  enum class Stage { Idle, Measuring, Finished };
  struct Run {
    Stage _State = Stage::Idle;
    float _runScore = 0;
    int _TotalDrawTimes = 0, _FrameCount = 0;
    int64_t _TotalDrawMilliseconds = 0;
    float m_maxScore = std::numeric_limits<float>::lowest(), m_minScore = std::numeric_limits<float>::max();
  };

  Routine WaitForScore(Delegate<void(float)> callback);
  void DrawBatches();

  Run m_run;
  Ptr<Mesh> mesh;
  Ptr<Material> mat;
};

}  // namespace brelm
