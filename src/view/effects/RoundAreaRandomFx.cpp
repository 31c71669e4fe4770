#include "view/effects/RoundAreaRandomFx.h"

#include <cmath>
#include <utility>

#include "engine/base/Random.h"
#include "engine/scene/Clock.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "view/effects/small/EffectParts.h"

namespace brelm {
namespace {

constexpr float kLastDropLingers = 3;

}  // namespace

void RoundAreaRandomFx::Init() {
  if (const auto data = object()->component<RoundAreaRandomFxData>()) {
    FxObject = data->FxObject;
    Interval = data->Interval;
    radius = data->radius;
    time = data->time;
    init_num = data->init_num;
    delay = data->delay;
    createFxDuration = data->createFxDuration;
  }
  if (init_num < 1) return;
  m_available = FxObject != nullptr;
  for (int i = 0; m_available && i < init_num; ++i) FxObject->clone()->setActive(false);
}

void RoundAreaRandomFx::onEnable() { m_isShowing = FxObject != nullptr; }

void RoundAreaRandomFx::onDisable() {
  m_isShowing = false;
  m_showTime = 0;
  m_dropNum = 0;
}

void RoundAreaRandomFx::onFrame() {
  if (!m_available || !m_isShowing) return;
  if (std::exchange(m_showTime, m_showTime + Clock::delta()) < delay) return;
  const float dropping = m_showTime - delay;
  if (dropping > time + kLastDropLingers) return object()->setActive(false);
  if (dropping <= time && dropping > Interval * static_cast<float>(m_dropNum) && FxObject) Drop();
}

void RoundAreaRandomFx::Drop() {
  const float distance = Random::range(0.f, static_cast<float>(radius));
  const float x = std::sin(Random::range(0.f, 2 * kPi));
  const float z = std::cos(Random::range(0.f, 2 * kPi));
  const Ptr<SceneObject> drop = FxObject->clone();
  drop->transform()->setPosition(transform()->position() + Vector3(x, 0, z) * distance);
  drop->setActive(true);
  ++m_dropNum;
}

}  // namespace brelm
