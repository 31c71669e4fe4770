/*
 * Makes the types of this module known by name. One call registers the effect system, the
 * AttackCollision component with its method, and the enums and plain records of body state, damage
 * and buffs.
 */
#include "combat/damage/Damage.h"

#include "actors/SceneActor.h"
#include "combat/buffs/BuffBaseData.h"
#include "combat/damage/AttackCollision.h"
#include "combat/damage/HitFxMgr.h"
#include "combat/damage/records/DamageInfo.h"
#include "combat/damage/state/PABodyStateInfo.h"
#include "core/systems/RegisterSystem.h"
#include "engine/base/TypeRegistry.h"
#include "engine/scene/ComponentClass.h"

namespace brelm {

void registerDamage() {
  RegisterSystem<HitFxMgr>();
  // Scripts may set the type directly or through Init, which also clears the ground flag; the flag
  // itself is read-only to them.
  registerComponent<AttackCollision>("AttackCollision")
      .field("m_disappearType", &AttackCollision::m_disappearType)
      .readOnly("m_isColliderGround", &AttackCollision::m_isColliderGround)
      .method("Init", &AttackCollision::Init);

  // The names come without numbers, so their order has to match the enumerators.
  registerEnum<PABodyChangeState>("PABodyChangeState", {"Normal", "ReadyToCollapse", "Collapse"});
  registerEnum<WeaknessState>("WeaknessState", {"None", "Wait", "Open", "End", "Broken"});
  // Members are bound by pointer but found under the quoted name, so renaming one in C++ does not
  // rename it for scripts.
  TypeBuilder<PABodyStateInfo>("PABodyStateInfo")
      .field("m_state", &PABodyStateInfo::m_state)
      .field("m_curIndex", &PABodyStateInfo::m_curIndex)
      .field("m_valuePercent", &PABodyStateInfo::m_valuePercent)
      .field("m_weaknessState", &PABodyStateInfo::m_weaknessState)
      .field("m_weaknessTime", &PABodyStateInfo::m_weaknessTime)
      .field("m_selectActor", &PABodyStateInfo::m_selectActor);

  registerEnum<DamageType>("DamageType", {"None", "Monster", "Buff"});
  TypeBuilder<DamageInfo>("DamageInfo")
      .field("damageType", &DamageInfo::damageType)
      .field("ID", &DamageInfo::ID)
      .field("DamageValue", &DamageInfo::DamageValue);

  TypeBuilder<BuffBaseData>("BuffBaseData")
      .field("m_buffSeq", &BuffBaseData::m_buffSeq)
      .field("m_id", &BuffBaseData::m_id)
      .field("m_startTime", &BuffBaseData::m_startTime)
      .field("m_buffLastTime", &BuffBaseData::m_buffLastTime)
      .field("m_buffStackCount", &BuffBaseData::m_buffStackCount);
}

}  // namespace brelm
