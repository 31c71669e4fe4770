#pragma once
#include "Ground.h"
#include "engine/math/Vector3.h"

namespace brelm {

struct ReqMapItem;

/// How a map wants its battles framed.
class FightCameraPara : public Object {
 public:
  /// As the constants have it.
  FightCameraPara();
  /// The same, but for what a camera point of the map says.
  explicit FightCameraPara(const ReqMapItem& point);

  /// x is the pitch.
  Vector3 m_originalCameraEuler;
  float m_cameraFocusHeight, m_smoothHeightSpeed, m_defaultMoveRadius;
  float m_dragSpeed, m_minDragHeight, m_maxDragHeight;
  /// The camera does not follow anybody: it frames this point as if somebody stood there and looked that way.
  bool m_isFixPos = false;
  Vector3 m_targetPos, m_forward = Vector3::forward;
};

/// The framings of a map, each of which may be none: one for the fixed camera, one for the camera that follows.
struct FightCameraParaMgr {
  Ptr<FightCameraPara> m_fixCamera, m_moveCamera;
};

}  // namespace brelm
