#pragma once
#include "battle/sandtable/EScenarioStateType.h"
#include "engine/math/Rotation.h"
#include "view/camera/maps/CameraDragMono.h"

namespace brelm {

/// The camera over the sand table of the story. It keeps its view on the table, glides to cells, and changes the
/// table's state as it comes closer or goes away.
class ScenarioCamera : public CameraDragMono {
 public:
  void OnEnter(const Ptr<Transform>& cameraTrans, EScenarioStateType state);
  /// Glides back to its rest, switches itself off and calls back.
  void OnExit(const Delegate<void()>& callback);
  /// Switches itself off where it is. Nobody hears of the glide that was under way.
  void Stop();
  /// Looks down on the cell at 45 degrees. After a click in a window the cell is selected as well.
  void MoveToCenter(int x, int y, bool atOnce, bool fromUIClick);

  /// Local, as far as the bounds allow.
  void SetPosition(const Vector3& position);
  Vector3 GetCameraPositionBounds(Vector3 position) const;
  /// Of flags and grid, which fade out above the middle height.
  float GetAlpha() const;

  void DragCamera(const Vector2& delta, float speed, float deltaTime) override;
  void ZoomCamera(float zoom) override;
  void OnClick(const Vector3& screenPosition, bool isClick) override;
  void onFrame() override;

  float MoveSpeed = 3;

 private:
  bool CanDrag() const;
  bool CanGlide() const;
  float MiddleHeight() const { return (m_zoomMinY + m_zoomMaxY) / 2; }
  void SetPitch(float degrees);
  void UpdateAngleInfo();
  void StartGlide(const Vector3& to);
  bool PreUpdate();
  void GlideToRest(float t);
  void GlideToCenter(float t);
  void ExitDone();
  void ReportAlpha() const;

  Ptr<Camera> m_camera;
  /// The pose of rest.
  Ptr<Transform> m_cameraInfoTs;
  EScenarioStateType m_scenarioStateType = EScenarioStateType::Empty;
  /// Heights: the highest, the lowest, and where the view of the map becomes that of states.
  float m_zoomStateY = 1.655f, m_zoomMinY = 0.39f, m_zoomMaxY = 0.8f;
  /// The table.
  float m_minZ = -0.9f, m_maxZ = 1, m_minX = -0.93f, m_maxX = 1.07f;
  float m_cameraAngleX = 0, m_cameraAngleTan = 0, m_cameraAngleCos = 1;
  float m_minAngleTan = 0, m_maxAngleTan = 0, m_horizontalAngleTan = 0;

  // ---- Glides
  bool m_bNeedExit = false, m_bMoveToCenter = false, m_bUIClick = false;
  float m_curTime = 0, m_totalTime = 1, m_fromAngle = 0;
  Vector3 m_fromPosition, m_toPosition;
  Rotation m_exitEulerAngles;
  Vector2 m_forwardPoint;
  Delegate<void()> m_exitCallback;
};

}  // namespace brelm
