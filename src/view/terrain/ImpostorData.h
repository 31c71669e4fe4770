#pragma once
#include "Ground.h"
#include "engine/math/Vector3.h"

namespace brelm {

/// One picture that stands in for an actor. Whoever changes one that is drawn tells `ImpostorSys::UpdateImpostor`.
class ImpostorData : public Object {
 public:
  /// The id of a row of the impostor table.
  explicit ImpostorData(int id);

  /// The heading is in degrees.
  void Init(const Vector3& position, float heading, float scale, int clip, float startTime);
  ImpostorData& SetPosAndRotate(const Vector3& position, float heading);
  /// The clip that plays already goes on.
  ImpostorData& SetAnimation(int clip, float startTime);

  const int m_id;
  /// The table has its row.
  const bool m_legally;
  Vector3 m_worldPosition;
  /// The share of a full turn.
  float m_rotation = 0;
  float m_scale = 1, m_animaStartTime = 0;
  int m_animaClipID = 0;
  /// It is drawn, in that slot of its draw call.
  bool m_enable = false;
  int m_idxInDrawCall = 0;
};

}  // namespace brelm
