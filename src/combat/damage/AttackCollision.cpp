/*
 * Latches a ground contact for attacks of one disappear type and, when a player or enemy leaves,
 * switches that actor's own collider off and on. The capsule is tried first, the box only for
 * enemies.
 */
#include "combat/damage/AttackCollision.h"

#include "core/settings/LayerConstants.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/physics/Collider.h"
#include "engine/scene/SceneObject.h"

namespace brelm {

void AttackCollision::Init(int disappearType) {
  m_disappearType = disappearType;
  m_isColliderGround = false;
}

void AttackCollision::onTriggerEnter(const Ptr<Collider>& other) {
  if (m_disappearType == kDisappearOnGround && other->object()->layer() == LayerConstants::Ground())
    m_isColliderGround = true;
}

void AttackCollision::onTriggerExit(const Ptr<Collider>& other) {
  const Ptr<SceneObject> body = other->object();
  const bool isEnemy = body->layer() == LayerConstants::Enemy();
  if (!isEnemy && body->layer() != LayerConstants::Player()) return;
  Ptr<Collider> collider = body->component<CapsuleCollider>();
  if (!collider && isEnemy) collider = body->component<BoxCollider>();
  if (!collider) return;
  // The pair ends with the collider enabled, whatever it was before; actors without a fitting
  // collider have returned above.
  collider->setEnabled(false);
  collider->setEnabled(true);
}

}  // namespace brelm
