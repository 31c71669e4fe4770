#pragma once
#include "Ground.h"
#include "engine/scene/Component.h"

namespace brelm {

/// On a ghost: runs after its target, and shows itself only while it lags behind.
class SampleFollowTarget : public Component {
 public:
  void SetUp(const Ptr<Transform>& target) { m_targetTrans = target; }
  void SetShowMesh(bool show);
  /// Ghosts play the hero's clips, and make no sound.
  void PlayAudio(const std::string&) {}

  void onStart() override { SetShowMesh(true); }
  void onLateFrame() override;

  /// The part of the way that it covers in a second.
  float m_speed = 1;

 private:
  LifePtr<Transform> m_targetTrans;
  bool m_bShow = false;
};

}  // namespace brelm
