/*
 * Builds effect actors for monsters that stand at points of the map. InitNewEffectActor fills a
 * record from the point and the monster's data; CreateEffectActor checks it, reuses a known actor
 * or fetches one from the pool, and sets up its display at once unless models stream in. The
 * pool's callback turns the actor's box collider into a trigger.
 */
#include "actors/creation/ActorCreators.h"
#include "actors/creation/CreationSteps.h"
#include "actors/data/MonsterData.h"
#include "actors/kinds/EffectActor.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/physics/BoxCollider.h"
#include "engine/scene/SceneObject.h"

namespace brelm {
namespace {

void CreateEffectInstanceEndCB(BaseSceneActor* actor) {
  if (actor->gameObject()) BrelmTools::GetOrAddComponent<BoxCollider>(actor->gameObject())->isTrigger = true;
}

}  // namespace

EffectActor* EffectCreator::InitNewEffectActor(const ReqMapItem& reqMapItem, const Ptr<MonsterData>& monsterData) {
  if (typeOf(reqMapItem) != PointType::PT_Monster && typeOf(reqMapItem) != PointType::PT_Trap) return nullptr;
  const auto param = make<CreateEffectParam>();
  param->m_creatureData = monsterData;
  param->m_PrefabID = static_cast<uint32_t>(reqMapItem.m_id);
  param->m_SerialID = GameActorMgr::Instance()->GetSerailID(reqMapItem.m_id);
  param->m_machineType = ActorMachineType::MONSTER_MACHINE;
  // The monster's type number is taken over unchanged, so it must be 33 or 34 to match a named
  // effect.
  param->m_effectType = static_cast<EffectActorType>(monsterData->m_type);
  placeAt(*param, reqMapItem);
  // Replaces the scale that placeAt has just copied, since InitNewMonster has already multiplied
  // the point's scale into m_modelScale.
  param->m_scale = Vector3::one * monsterData->m_modelScale.scalar();
  return CreateEffectActor(param);
}

EffectActor* EffectCreator::CreateEffectActor(const Ptr<CreateEffectParam>& param) {
  if (!MonsterCreator::IsComplete(param->m_creatureData)) return nullptr;
  GameActorMgrHelper& helper = *GameActorMgrHelper::Instance();
  if (BaseSceneActor* known = helper.Reinitialize(ActorType::Effect, param)) return static_cast<EffectActor*>(known);

  auto* effect = static_cast<EffectActor*>(helper.FetchFromPool(ActorType::Effect, *param, &CreateEffectInstanceEndCB));
  if (!helper.OnCreate(effect, param)) return nullptr;
  return helper.EnableStreamLoading ? effect : showAtOnce(effect);
}

}  // namespace brelm
