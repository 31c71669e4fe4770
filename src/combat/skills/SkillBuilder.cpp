#include "combat/skills/SkillBuilder.h"

#include "combat/damage/records/CAttackedInfo.h"
#include "combat/skills/entries/CFx.h"
#include "combat/summons/bullets/Bullet.h"
#include "schema/tables/bullets.h"
#include "schema/tables/skill_display.h"
#include "tables/TableLoader.h"

namespace brelm {

void SkillBuilder::AddAttack(const ResAttackInfo& row, int index, int repeatTime, int formulaValue) {
  const int group = row.MutexGroup >= 1 ? row.MutexGroup : m_skill.m_attackGroup--;
  const auto attack = make<CAttackedInfo>(
      row.ID, row.Time, m_skill.m_level, index, repeatTime, m_skill.m_id, m_skill.m_skillNumber, m_skill.m_damageType,
      m_skill.m_cardID, row.RepeatMutex == 1, m_skill.m_skillPri, group, formulaValue, row.canstaytime);
  m_attackedCheckList.add(group, attack->m_DefenserCreatureDataList);
  attack->m_DefenserCreatureDataList = m_attackedCheckList.at(group);
  m_skill.m_attckedInfoList.add(attack);
}

void SkillBuilder::AddEffect(const ResEffect& row, int index) {
  const auto fx = make<CFx>(row, index, m_skill.m_id, m_skill.m_skillNumber);
  if (fx->m_position != CFx::kHitPosition) {
    m_skill.m_cfx.add(fx);
  } else if (!m_skill.m_cfx.empty()) {
    m_skill.m_cfx.back()->m_hitFx = fx;
  }
}

Ptr<Bullet> SkillBuilder::MakeBullet(int id, int index, int shotTime, int interval, int repeatTimes) const {
  const auto tellOfMissing = [&](const char* what) -> Ptr<Bullet> {
    Log::warning(concat("Skill ", m_skill.m_id, " does not shoot: there is no ", what, " ", id));
    return nullptr;
  };
  if (Bullet::IsGroupID(id)) {
    const auto row = TableLoader::Instance()->GetEntry<ResBulleteffectgroupList>(id);
    if (!row) return tellOfMissing("volley");
    return make<Bullet>(m_skill.m_id, id, shotTime, interval, repeatTimes, *row, m_skill.m_skillNumber, index);
  }
  const auto row = TableLoader::Instance()->GetEntry<ResBulletEffectList>(id);
  if (!row) return tellOfMissing("bullet");
  const auto bullet = make<Bullet>(m_skill.m_id, id, shotTime, interval, repeatTimes, row->lifttime,
                                   row->bulletburndelay, row->bulletflyfx.str());
  bullet->m_fxIndex = index;
  bullet->m_skillNumber = m_skill.m_skillNumber;
  return bullet;
}

}  // namespace brelm
