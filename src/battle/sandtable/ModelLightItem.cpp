/*
 * Moves a light's values step by step from what they are to a row of the look table, found by card
 * and type. `ChangeLight` sets both ends, and `Update` has to run every frame to get there.
 */
#include "battle/sandtable/ModelLightItem.h"

#include "engine/base/Log.h"
#include "engine/render/lights/Light.h"
#include "engine/scene/Clock.h"
#include "schema/tables/maps.h"
#include "tables/TableLoader.h"

namespace brelm {

void ModelLightItem::ChangeLight(int toType, float duration, bool bRightNow) {
  if (!m_light) return;
  ResScenarioModelLightID key;
  key.card = m_cardID;
  key.type = toType;
  const auto row = TableLoader::Instance()->GetEntry<ResScenarioModelLightList>(key);
  if (!row) {
    return Log::error(
        concat("ModelLightItem::ChangeLight not find ResScenarioModelLight by card=", m_cardID, " type=", toType));
  }
  // Read from the light itself, so a change that interrupts another starts without a jump.
  m_from = {m_light->range, m_light->spotAngle, m_light->intensity, m_light->bounceIntensity, m_light->color};
  m_to = {row->range, row->spotAngle, row->intensity, row->intensityMultiplier, Color::white};
  Color::parse("#" + row->color, m_to.color);
  m_curTime = 0;
  m_duration = bRightNow ? 0 : duration;
  m_bUpdate = true;
  if (bRightNow) Update();
}

void ModelLightItem::Update() {
  if (!m_bUpdate || !m_light) return;
  m_curTime += Clock::delta();
  m_bUpdate = m_curTime < m_duration;
  // On the last step both ends are the target and the share is 1, so the values are exact and a
  // duration of 0 is never divided by.
  const Look& from = m_bUpdate ? m_from : m_to;
  const float share = m_bUpdate ? m_curTime / m_duration : 1;
  m_light->range = lerp(from.range, m_to.range, share);
  m_light->color = Color::lerp(from.color, m_to.color, share);
  m_light->intensity = lerp(from.intensity, m_to.intensity, share);
  m_light->bounceIntensity = lerp(from.bounceIntensity, m_to.bounceIntensity, share);
  if (m_light->type == Light::Type::Spot) m_light->spotAngle = lerp(from.spotAngle, m_to.spotAngle, share);
}

}  // namespace brelm
