/*
 * Builds the timeline entry for a single bullet, or for a volley whose members are entries too,
 * and copies such entries.
 */
#include "combat/summons/bullets/Bullet.h"

#include "combat/damage/records/Thousandths.h"
#include "schema/tables/bullets.h"
#include "tables/TableLoader.h"

namespace brelm {

Bullet::Bullet(int skillID, int bulletID, int createTime, int createInterval, int repeatTimes, int duration, int delay,
               std::string flyFx)
    : m_id(bulletID),
      m_interval(createInterval),
      m_repeatTimes(repeatTimes),
      m_delay(static_cast<float>(delay)),
      m_flyFx(std::move(flyFx)),
      m_skillID(skillID) {
  m_time.x = FromThousandthsAsFloat(createTime);
  // Created at 200 with a duration of 1000 and a delay of 300, it lasts from 0.2 to 1.5. m_delay
  // itself stays in milliseconds.
  m_time.y = m_time.x + FromThousandthsAsFloat(duration) + FromThousandthsAsFloat(delay);
}

// A zero in the row's groupmutex or differtarget turns the matching flag on.
Bullet::Bullet(int skillID, int groupID, int createTime, int createInterval, int repeatTimes,
               const ResBulleteffectgroup& row, int skillNumber, int bulletIndex)
    : m_id(groupID),
      m_interval(createInterval),
      m_repeatTimes(repeatTimes),
      m_skillID(skillID),
      m_isGroup(true),
      m_mutex(row.groupmutex == 0),
      m_groupTargetMutex(row.differtarget == 0) {
  // No end time is set for the volley; each member works out its own from its row.
  m_time.x = FromThousandthsAsFloat(createTime);
  for (const int id : row.bulletID) {
    const auto effect = TableLoader::Instance()->GetEntry<ResBulletEffectList>(id);
    if (!effect) {
      Log::warning(concat("Volley ", groupID, " of skill ", skillID, " lacks a shot: there is no bullet ", id));
      continue;
    }
    const auto member = make<Bullet>(skillID, id, createTime, createInterval, repeatTimes, effect->lifttime,
                                     effect->bulletburndelay, effect->bulletflyfx);
    member->m_skillNumber = skillNumber;
    member->m_fxIndex = bulletIndex;
    member->m_mutex = m_mutex;
    member->m_groupTargetMutex = m_groupTargetMutex;
    m_groupBullets.add(member);
  }
}

Ptr<Bullet> Bullet::Clone() const {
  const auto copy = make<Bullet>(*this);
  // m_time is copied as it is, so its end still counts the delay that is cleared here.
  copy->m_delay = 0;
  copy->m_skillLevel = copy->m_fxIndex = 0;
  return copy;
}

}  // namespace brelm
