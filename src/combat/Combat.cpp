/*
 * Registers the systems of battle in one call and a fixed order: damage first, then the managers
 * of bullets and summoned items, and skills last.
 */
#include "combat/Combat.h"

#include "combat/damage/Damage.h"
#include "combat/skills/Skills.h"
#include "combat/summons/SummonItemManager.h"
#include "combat/summons/bullets/BulletBezierMgr.h"
#include "combat/summons/bullets/BulletDamageMgr.h"
#include "combat/summons/bullets/FailLoadBulletMgr.h"
#include "core/systems/RegisterSystem.h"

namespace brelm {

void registerCombat() {
  registerDamage();
  RegisterSystem<BulletBezierMgr>();
  RegisterSystem<BulletDamageMgr>();
  RegisterSystem<FailLoadBulletMgr>();
  RegisterSystem<SummonItemManager>();
  registerSkills();
}

}  // namespace brelm
