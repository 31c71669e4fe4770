#pragma once
#include "Ground.h"
#include "engine/base/Ptr.h"
#include "engine/math/Color.h"

namespace engine {
class Light;
}

namespace brelm {

/// A light on a hero before the sand table. It goes over from one look of his card's to another.
class ModelLightItem {
 public:
  ModelLightItem() = default;
  ModelLightItem(const Ptr<Light>& light, int cardID) : m_light(light), m_cardID(cardID) {}

  const Ptr<Light>& GetLight() const { return m_light; }
  /// A look that the table lacks is logged, and changes nothing.
  void ChangeLight(int toType, float duration, bool bRightNow);
  void Update();

 private:
  struct Look {
    float range = 0, spotAngle = 0, intensity = 0, bounceIntensity = 0;
    Color color;
  };

  Ptr<Light> m_light;
  int m_cardID = 0;
  Look m_from, m_to;
  float m_curTime = 0, m_duration = 0;
  bool m_bUpdate = false;
};

}  // namespace brelm
