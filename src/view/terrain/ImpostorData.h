#pragma once
#include "Ground.h"
#include "engine/math/Vector3.h"

namespace brelm {

/// One picture that stands in for an actor.
class ImpostorData : public Object {
 public:
  explicit ImpostorData(int id) : m_id(id) {}

  /// The heading is in degrees.
  void Init(const Vector3& position, float heading, float scale, int clip, float startTime);
  void SetPosAndRotate(const Vector3& position, float heading);
  /// The clip that plays already goes on.
  void SetAnimation(int clip, float startTime);

  const int m_id;
  int m_animationClipID = 0;
  /// It is drawn.
  bool m_enable = false;
};

}  // namespace brelm
