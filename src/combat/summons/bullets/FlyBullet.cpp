#include "combat/summons/bullets/FlyBullet.h"

#include "actors/components/collision/ActorColliderHelper.h"
#include "combat/summons/bullets/BulletDamageMgr.h"
#include "combat/summons/bullets/FlyBulletAI.h"
#include "schema/tables/bullets.h"
#include "schema/tables/skill_display.h"
#include "tables/TableHelper.h"
#include "tables/TableLoader.h"

namespace brelm {

bool FlyBullet::CanBeMade(const SummonConfig& config) {
  const auto refuse = [&](std::string_view why) {
    Log::error(concat("Bullet ", config.m_bulletID, " of skill ", config.m_skillID, " is not shot: ", why));
    return false;
  };
  const auto row = TableLoader::Instance()->GetEntry<ResBulletEffectList>(config.m_bulletID);
  if (!row) return refuse("it has no row");
  if (!FlyBulletAIFactory::IsKind(row->bulletkind)) return refuse(concat("there is no kind ", row->bulletkind));
  if (!TableHelper::GetResSkillDisplay(config.m_skillID)) return refuse("the skill has no display row");
  return true;
}

void FlyBullet::Init(const SummonConfig& config) {
  m_bulletKind = BulletKind{TableLoader::Instance()->GetEntry<ResBulletEffectList>(config.m_bulletID)->bulletkind};
  m_isAttack = m_hasColliderGround = false;
  SummonItem::Init(config);
  m_needUpdateCollider = false;
}

FlyBulletAI* FlyBullet::BulletAI() const { return static_cast<FlyBulletAI*>(m_ai.get()); }

void FlyBullet::OnCollideActor(SceneActor*, bool) {
  FlyBulletAI* ai = BulletAI();
  if (!ai || !ai->m_isLogicInit || std::exchange(m_isAttack, true)) return;
  SetEndUpdateCollider(true);
  if (ai->DisappearsAtActors()) return ai->OnCollideDisapear(true);
  ai->StartAttack();
}

void FlyBullet::OnCollideBuildingOrGround() {
  FlyBulletAI* ai = BulletAI();
  if (!ai || !ai->m_isLogicInit || std::exchange(m_hasColliderGround, true)) return;
  SetEndUpdateCollider(true);
  if (!ai->DisappearsAtGround()) return;
  m_isAttack = true;
  ai->OnCollideDisapear(false);
}

void FlyBullet::LifeEnd() {
  if (const auto& hits = BulletDamageMgr::InstanceIfExists()) hits->RemoveBySummmonAI(m_ai.get());
}

void FlyBullet::StoreSummonAI() { FlyBulletAIFactory::StoreBulletAI(m_bulletKind, std::exchange(m_ai, nullptr)); }

void FlyBulletCollider::InitColliider() {
  const int bulletID = m_summonItem->m_ai->m_config.m_bulletID;
  const ColliderExportInfo* shape = ActorColliderHelper::Instance()->GetBulletColliderInfo(bulletID);
  if (!shape) Log::warning(concat("Bullet ", bulletID, " hits nobody: the collider data has no shape for it"));
  InitColliderByColliderExportInfo(shape);
}

}  // namespace brelm
