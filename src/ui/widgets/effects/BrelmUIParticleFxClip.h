#pragma once
#include <optional>

#include "Ground.h"
#include "engine/math/Vector4.h"
#include "engine/scene/Component.h"

namespace engine {
class Material;
}

namespace brelm {

enum class BrelmUIParticleFxClipType { BOTTOM_TO_TOP, RADIAL };

/// Shows only a part of the effect below it, like a bar or a clock. It does nothing until it gets a rate.
class BrelmUIParticleFxClip : public Component {
 public:
  BrelmUIParticleFxClipType m_clipType = BrelmUIParticleFxClipType::BOTTOM_TO_TOP;
  /// Of what is seen at the rate 1, from the bottom up.
  Vector2 m_size{100, 100};

  /// Held to 0..1; -1 until it is set.
  float rate() const { return m_clipValue; }
  void SetRate(float rate);
  /// Gives the renderers materials of their own, once.
  void Init();
  /// Tells the materials.
  void SetClipValue(float rate) const;
  /// Left, bottom, right and top in the world.
  Vector4 GetClipRect(const Transform& trans, float width, float height, float rate) const;

  void onFrame() override;

 private:
  std::optional<List<List<Ptr<Material>>>> m_materialList;
  float m_clipValue = -1;
  /// Where it was, and how large, when it last followed its object.
  Vector3 m_pos, m_scale;
};

}  // namespace brelm
