#include "view/camera/follow/FightCameraPara.h"

#include "core/settings/ConstantsData.h"
#include "map/MapPoint.h"

namespace brelm {

FightCameraPara::FightCameraPara()
    : m_originalCameraEuler(ConstantsData::GetValue(EnumConstants::Camera_RotationEulerX), 0, 0),
      m_cameraFocusHeight(ConstantsData::GetValue(EnumConstants::Camera_FocusHeight)),
      m_smoothHeightSpeed(ConstantsData::GetValue(EnumConstants::Camera_SmoothHeightSpeed)),
      m_defaultMoveRadius(ConstantsData::GetValue(EnumConstants::Camera_DefaultMoveRadius)),
      m_dragSpeed(ConstantsData::GetValue(EnumConstants::Camera_DragSpeed)),
      m_minDragHeight(ConstantsData::GetValue(EnumConstants::Camera_MinDragHeight)),
      m_maxDragHeight(ConstantsData::GetValue(EnumConstants::Camera_MaxDragHeight)) {}

FightCameraPara::FightCameraPara(const ReqMapItem& point) : FightCameraPara() {
  if (point.m_originalCameraEulerX != 0) m_originalCameraEuler.x = point.m_originalCameraEulerX;
  if (point.m_cameraFocusHeight != 0) m_cameraFocusHeight = point.m_cameraFocusHeight;
  if (point.m_smoothHeightSpeed > 0) m_smoothHeightSpeed = point.m_smoothHeightSpeed;
  if (point.m_dragSpeed > 0) m_dragSpeed = point.m_dragSpeed;
  if (point.m_minDragHeight != 0) m_minDragHeight = point.m_minDragHeight;
  if (point.m_maxDragHeight > 0) m_maxDragHeight = point.m_maxDragHeight;
  if (point.m_defaultMoveRadius > 0) m_defaultMoveRadius = point.m_defaultMoveRadius;
  m_isFixPos = point.m_isFixPosCamera;
  if (!m_isFixPos) return;
  m_targetPos = {point.m_targetPosX, point.m_targetPosY, point.m_targetPosZ};
  m_forward = {point.m_targetRotX, point.m_targetRotY, point.m_targetRotZ};
}

}  // namespace brelm
