/*
 * Copies a point light's position, range, color and intensity into numbered properties of the
 * target's shared material in every frame, then adds its direction and distance as seen from the
 * target's root node. Without a target, a material or a light of type point it writes nothing.
 */
#include "view/materials/CharacterLightTools.h"

#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/render/lights/Light.h"
#include "engine/render/shapes/Renderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"

namespace brelm {

void CharacterLightTools::onFrame() {
  if (!m_Target) return;
  Ptr<Transform> node = m_Target->transform()->find("Root_node");
  if (!node) {
    Log::error("角色找不到Root_node节点，请检查美术资源！");
    node = m_Target->transform();
  }
  const Ptr<Light> light = object()->component<Light>();
  const Ptr<Renderer> renderer = m_Target->componentInChildren<Renderer>();
  const Ptr<Material> material = renderer ? renderer->sharedMaterial() : nullptr;
  if (!light || !material || light->type != Light::Type::Point) return;

  // The slot number ends the property name: index 2 writes _PointLightInfo2.
  material->setVector(concat("_PointLightInfo", m_LightIndex), Vector4(transform()->position(), light->range));
  material->setColor(concat("_PointLightColor", m_LightIndex), light->color);
  material->setFloat(concat("_PointLightIntensity", m_LightIndex), light->intensity);

  const Vector3 way = transform()->position() - node->position();
  // Undoing the node's rotation gives the direction in the node's own frame, so it stays the same
  // when light and character turn together.
  const Rotation turn = node->rotation().inverse() * Rotation::look(way.normalized());
  material->setVector(concat("_LocalPointLightInfo", m_LightIndex), {turn.x, turn.y, turn.z, turn.w});
  // One vector holds the distances of the three slots, so it is read first to keep the other two.
  Vector4 distances = material->getVector("_LocalPointLightDistance");
  (m_LightIndex == 1 ? distances.x : m_LightIndex == 2 ? distances.y : distances.z) = way.length();
  material->setVector("_LocalPointLightDistance", distances);
}

}  // namespace brelm
