/*
 * Turns the colliders of a summon's model, or an exported record, into flat shapes and tests them
 * against the enemies of its summoner. Init ties item and collider to each other and builds the
 * shapes once. UpdateLogic then gathers candidates with one search, tests each shape at each place
 * and hands touches and exits to the item. The shapes live on between tests, and each tells for
 * itself whether an enemy stays or has left.
 */
#include "combat/summons/SummonCollider.h"

#include "actors/GameActorMgr.h"
#include "actors/SceneActor.h"
#include "combat/damage/Blow.h"
#include "combat/summons/SummonAI.h"
#include "combat/summons/SummonItem.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/physics/SphereCollider.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "map/collision/ColliderData2D.h"
#include "map/collision/ColliderExportInfo.h"
#include "math/geometry/VRect.h"
#include "resources/instances/InstanceObject.h"

namespace brelm {
namespace {

Ptr<SceneObject> modelOfSummon(const SummonItem& item) {
  return item.m_instanceObject() ? item.m_instanceObject()->m_GameObject : nullptr;
}

// Spheres and capsules both become circles and boxes become rectangles. Another kind of collider
// gives null, which AddShapesOf skips.
Ptr<ColliderData2D> groundShapeFor(const Ptr<Collider>& collider) {
  if (as<SphereCollider>(collider) || as<CapsuleCollider>(collider)) return make<ColliderCircleData2D>();
  if (as<BoxCollider>(collider)) return make<ColliderRectangleData2D>();
  return nullptr;
}

}  // namespace

SummonCollider::SummonCollider() = default;
SummonCollider::~SummonCollider() = default;

void SummonCollider::Init(SummonItem& item) {
  if (!item.IsAlive()) return;
  m_summonItem = &item;
  item.m_collider = this;
  // The flag is set even when the model is not there yet, so a later Init does not build again
  // until Clear has reset it. That later Init keeps the shapes and only clears each of them.
  if (!std::exchange(m_hasInitCollider, true)) return InitColliider();
  for (const auto& shape : m_colliders) shape->Clear();
}

void SummonCollider::InitColliider() { AddShapesOf(modelOfSummon(*m_summonItem)); }

void SummonCollider::AddShapesOf(const Ptr<SceneObject>& model) {
  if (!model) return;
  for (const Ptr<Collider>& collider : model->componentsInChildren<Collider>(true)) {
    const Ptr<ColliderData2D> shape = groundShapeFor(collider);
    if (!shape) continue;
    shape->InitColiderInfo(model->transform(), collider);
    // The largest radius of the shapes, because SearchRect widens its rectangle by this one value
    // for all of them.
    m_maxRadius = VInt::Max(m_maxRadius, shape->m_raidus());
    m_colliders.add(shape);
  }
}

void SummonCollider::InitColliderByColliderExportInfo(const ColliderExportInfo* info) {
  if (!info || !m_summonItem) return;
  Ptr<ColliderData2D> shape;
  if (info->m_colliderType == ActorColliderType::Box) shape = make<ColliderRectangleData2D>();
  if (info->m_colliderType == ActorColliderType::Sphere) shape = make<ColliderCircleData2D>();
  if (!shape) return;
  const Ptr<SceneObject> model = modelOfSummon(*m_summonItem);
  // The shape only reads the record.
  shape->InitColliderByExportData(const_cast<ColliderExportInfo*>(info), model ? model->transform() : nullptr);
  m_maxRadius = shape->m_raidus();
  m_colliders.add(shape);
}

void SummonCollider::Clear() {
  m_hasInitCollider = false;
  m_colliders.clear();
  m_enemys.clear();
  m_maxRadius = VInt::zero;
}

VRect SummonCollider::SearchRect(const List<VInt3>& positions, VInt yaw) const {
  // The rectangle starts inside out, so the first point sets all four edges. With points at x 2
  // and 5 and a largest radius of 1, it reaches from 1 to 6. UpdateLogic makes sure that there is
  // at least one shape and one place.
  VInt left = VInt::MaxValue, top = left, right = -left, bottom = right;
  for (const auto& shape : m_colliders) {
    const VInt3 offset = shape->OffsetVector().RotateY(yaw.scalari());
    for (const VInt3& position : positions) {
      const VInt3 point = position + offset;
      left = VInt::Min(left, point.x);
      right = VInt::Max(right, point.x);
      top = VInt::Min(top, point.z);
      bottom = VInt::Max(bottom, point.z);
    }
  }
  return {left - m_maxRadius, top - m_maxRadius, right + m_maxRadius, bottom + m_maxRadius};
}

void SummonCollider::UpdateLogic(VInt yaw) {
  if (!m_summonItem || !m_summonItem->IsAlive() || m_colliders.empty()) return;
  SummonItem& item = *m_summonItem;
  const List<VInt3>& positions = item.m_ai->GetFramePosList();
  if (positions.empty() || !item.SummonActor()) return;

  // Hurts are queued, so a touch takes nobody out of the battle: one search serves all the places.
  GameActorMgr& actors = *GameActorMgr::Instance();
  GameActorMgr::Actors untouchable;
  // Actors that cannot be hurt are collected only while misses are logged; otherwise that list
  // stays empty and the loop over it does nothing.
  actors.GetCanAttackEnemys(item.SummonActor(), SearchRect(positions, yaw), m_enemys, HitTeamType::Enemy,
                            Blow::IsLoggingMisses() ? &untouchable : nullptr);
  for (int i = 0; i < positions.count(); ++i) {
    for (const auto& shape : m_colliders) {
      shape->UpdatePosition(positions[i], yaw);
      for (SceneActor* spared : untouchable) {
        if (shape->Touches(*spared))
          Blow::LogMiss(Blow::VerdictOnState(*spared), item.SummonActor(), *spared, /*damageId=*/0);
      }
      for (SceneActor* enemy : m_enemys) {
        bool isStay = false;
        if (!shape->IsIntersectActor(enemy, isStay)) continue;
        item.OnCollideActor(enemy, isStay);
        // The touch may have ended the item, which drops its model and may give away the AI that
        // owns the positions, so nothing more may be read from either.
        if (!item.IsAlive()) return;
      }
      // Exits come as ids, and an id for which no scene actor is found is passed over.
      for (const int64_t id : shape->GetLastActors()) {
        if (auto* left = dynamic_cast<SceneActor*>(actors.GetActorByID(id))) item.OnCollideActorExit(left);
      }
    }
  }
  m_enemys.clear();
}

}  // namespace brelm
