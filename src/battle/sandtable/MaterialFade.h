#pragma once
#include <optional>

#include "Ground.h"
#include "engine/base/Ptr.h"
#include "engine/math/Color.h"
#include "engine/render/surfaces/Material.h"

namespace brelm {

/// Leads a colour or a number of a material to another value. Without a material it does nothing.
template <class T>
class MaterialFade {
 public:
  explicit MaterialFade(const char* property) : m_property(property) {}

  void Start(const T& to, bool bRightNow) {
    if (!material) return;
    if constexpr (std::is_same_v<T, Color>) {
      m_from = material->getColor(m_property);
    } else {
      m_from = material->getFloat(m_property);
    }
    m_to = to;
    m_progress = 0;
    if (bRightNow) Advance(1);
  }

  /// By a part of the whole way.
  void Advance(float step) {
    if (!m_to || !material) return;
    m_progress += step;
    const T value = m_progress < 1 ? m_from + (*m_to - m_from) * m_progress : *std::exchange(m_to, std::nullopt);
    if constexpr (std::is_same_v<T, Color>) {
      material->setColor(m_property, value);
    } else {
      material->setFloat(m_property, value);
    }
  }

  void Stop() { m_to.reset(); }

  Ptr<Material> material;

 private:
  PropertyId m_property;
  T m_from{};
  std::optional<T> m_to;
  float m_progress = 0;
};

}  // namespace brelm
