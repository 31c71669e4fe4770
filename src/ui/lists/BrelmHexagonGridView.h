#pragma once
#include "Ground.h"
#include "engine/math/Vector4.h"
#include "engine/scene/Component.h"
#include "ui/events/TrackedTouches.h"

namespace brelm {

/// A map of hexagonal cells in a window, which one finger pans and two fingers or the wheel zoom between 1 and 2.
/// Scripts make the cells and ask where they go. The events HexagonGrid_ScaleStart and _ScaleEnd frame each zoom.
class BrelmHexagonGridView : public Component {
 public:
  /// The box collider of the scroll root is the area that answers to touches. Any `childScale` but 1 halves how far one
  /// finger may pan.
  void Init(const Ptr<Transform>& scrollRoot, int baseIndex, int yMax, float baseInter, const Vector2& baseCoord,
            float childScale);
  /// The place of a cell and its two coordinates on the hexagons: (x, y, column, row).
  Vector4 GetCoord(int index) const;
  /// Off freezes the map.
  void SetCanDrog(bool canDrag) { m_CanDrog = canDrag; }
  /// Follows the touch that is being told of, or lets it go. Two at most.
  void OnPress(const Ptr<SceneObject>&, bool pressed) { m_touches.OnPress(pressed); }
  void OnDrag(const Ptr<SceneObject>& gb, const Vector2& delta);

  void onLateFrame() override;

  /// What is panned and zoomed.
  Ptr<Transform> m_scrollRoot;
  /// Zoom for each unit of the wheel.
  float MouseScrollSpped = 1;
  /// For the scripts' own use.
  Vector2 ZoomRange{1, 2}, ContentOffset;

 private:
  /// Puts the root there, as far as the part of the map that its zoom has added allows.
  void Place(const Vector3& position, float limitScale) const;
  /// What lies at the one point of the world goes to the other.
  void Zoom(float ratio, const Vector3& from, const Vector3& to);

  int m_yMax = 19, m_baseIndex = 1;
  float m_baseInter = 53;
  Vector2 m_baseCoord{-500, -350};
  Vector2 m_areaSize;
  float childScale = 1;
  bool m_CanDrog = true;
  Ptr<Transform> m_rootTrans;
  TrackedTouches m_touches;
  bool m_isScaleChange = false;
  /// Frames since the last step of a zoom.
  int m_scaleChangeNum = 0;
};

}  // namespace brelm
