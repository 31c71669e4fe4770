#pragma once
#include "Ground.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"

namespace engine {
class Mesh;
}  // namespace engine

namespace brelm {

/// A beam between two nodes: a flat strip, shown by the first child, along which the texture repeats. When either end
/// goes, the last strip stays.
class RepeateConstructor : public Component {
 public:
  void Init(const Ptr<Transform>& from, const Ptr<Transform>& to, const Vector3& fromOffset, const Vector3& toOffset);
  void Release();

  void onWake() override;
  void onLateFrame() override;

  LifePtr<Transform> m_from, m_to;
  /// In the world.
  Vector3 m_fromOffset, m_toOffset;
  float m_defaultWidth = 1;
  /// The length of the strip.
  float m_maxWidth = 10;
  /// How often the texture repeats.
  int m_count = 1;

 private:
  Ptr<Mesh> m_mesh;
  bool m_enable = false;
};

}  // namespace brelm
