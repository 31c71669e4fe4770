/*
 * Applies a timed buff to the bosses in the scene once its start time has come. UpdateBuff is the
 * only caller of AddBuff, which leaves the item pending while no boss is present, so a later boss
 * gets just the remaining time.
 */
#include "battle/flow/GuildBossBuffItem.h"
#include "battle/Fight.h"
#include "combat/buffs/ActorBuffAddEvent.h"
#include "schema/tables/buffs.h"
#include "tables/TableHelper.h"

namespace brelm {

GuildBossBuffItem::GuildBossBuffItem(int buffId, int startSeconds) : startTime(startSeconds), m_buffId(buffId) {
  const auto row = TableHelper::GetResBuff(buffId);
  if (!row) {
    CurState = BuffState::HasTrigger;
  } else {
    // Lasttime is divided by 1000: a start of 20 with a Lasttime of 30000 ends at 50. The -1 is
    // stored unscaled, since UpdateBuff compares against it.
    endTime = row->Lasttime == -1 ? VInt::negativeOne : startTime + VInt(row->Lasttime) / 1000;
  }
}

void GuildBossBuffItem::UpdateBuff(VInt now) {
  if (CurState != BuffState::NoTrigger || now < startTime) return;
  if (endTime == VInt::negativeOne) return AddBuff(VInt::negativeOne);
  if (now < endTime) return AddBuff(endTime - now);
  // The end passed while no boss was there, so the item is spent without having applied anything.
  CurState = BuffState::HasTrigger;
}

void GuildBossBuffItem::AddBuff(VInt duration) {
  const List<SceneActor*> bosses = Fight::Actors().GetCurrentBossList();
  if (bosses.empty()) return;
  CurState = BuffState::HasTrigger;
  effectActorList.assign(bosses.begin(), bosses.end());
  // Observers of a buff may add to the list that holds this item: nothing of it is touched from here on.
  const int id = m_buffId;
  for (SceneActor* boss : bosses)
    boss->HandleAddTargetBuff({.m_targetActor = boss, .m_buffId = id, .m_duration = duration});
}

}  // namespace brelm
