#pragma once
#include "Ground.h"
#include "engine/math/Vector3.h"

namespace brelm {

class SceneActor;

/// How a team stands for its Peerless, by the number of cards that join the hero. The constants know up to four.
class PeerlessFormation {
 public:
  explicit PeerlessFormation(int count) : m_count(count) {}

  Vector3 PlaceOf(int index, const SceneActor& hero) const;
  /// What the camera circles, and how far from it.
  Vector3 CameraFocus(const SceneActor& hero) const;
  float CameraRadius() const;
  /// The room that it needs, and that in which others are hidden.
  float Radius() const;
  float HideRadius() const;

 private:
  bool IsKnown() const { return m_count >= 1 && m_count <= 4; }
  int m_count;
};

}  // namespace brelm
