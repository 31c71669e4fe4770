/*
 * Changes a skill by the rows of an adjustment group: its attacks and effects, buffs, moves,
 * bullets and sounds. Attacks and effects are first gathered from all members of the group and
 * then written by the group's policy. The other parts follow the common pattern, in which an
 * object is built from a row, takes in further stacks and is written into the skill. Entries are
 * matched by their place in the lists, and new attacks, effects and bullets are made by
 * SkillBuilder.
 */
#include "combat/damage/records/CAttackedInfo.h"
#include "combat/damage/records/DamageKinds.h"
#include "combat/skills/SkillBuilder.h"
#include "combat/skills/adjustments/BuffAdjustData.h"
#include "combat/skills/adjustments/SkillAdjustor.h"
#include "combat/skills/entries/CFx.h"
#include "combat/skills/entries/PositionMove.h"
#include "combat/summons/bullets/Bullet.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "schema/tables/damage.h"
#include "schema/tables/skill_display.h"
#include "schema/tables/skills.h"
#include "tables/TableLoader.h"
#include "view/audio/SkillSounds.h"

namespace brelm {

namespace {

/// The attacks and effects of a whole group. Unlike all else they are matched across its rows, by their place.
class SkillAttackAdjustImplement {
 public:
  using Group = SkillAdjustGroup<ResSkillDisplayAdjust>;

  explicit SkillAttackAdjustImplement(const Group& group) {
    // Members are taken in the order given, and nothing is chosen among them here. A multiplying
    // group gathers nothing, so both lists stay empty and the skill keeps its attacks.
    for (const Group::Member& member : group.members) {
      if (group.GroupPolicy == SkillAdjustGroupPolicy::Add) {
        GroupAddAdjust(member);
      } else if (group.GroupPolicy != SkillAdjustGroupPolicy::Mulitply) {
        Append(member, group.GroupPolicy == SkillAdjustGroupPolicy::Extend);
      }
    }
  }

  // Multiplying and None have no effect on attacks.
  void ApplyAdjust(CSkill& skill, SkillAdjustPolicy policy) const {
    if (policy == SkillAdjustPolicy::Add) AddAttackInfo(skill);
    if (policy == SkillAdjustPolicy::Replace) ReplaceAttackInfo(skill);
    if (policy == SkillAdjustPolicy::Extend) ExtendAttackInfo(skill);
  }

 private:
  struct AttackAdjustData {
    Ptr<ResAttackInfo> row;
    int index, repeats, formulaValue;
  };

  void GroupAddAdjust(const Group::Member& member) {
    for (int k = 0; k < member.row->Attack.count(); ++k) {
      const Ptr<ResAttackInfo>& row = member.row->Attack[k];
      if (k < m_attackList.count()) {
        m_attackList[k].repeats += member.stacks * row->RepeatTime;
      } else {
        // Places are filled without gaps, so an entry's position equals its index. A new place
        // takes its row's repeats once, and later rows add theirs times their stacks: 2, then 1
        // with three stacks, makes 5.
        m_attackList.add({row, k, row->RepeatTime, member.formulaValue});
      }
    }
  }

  /// An attack that an effect carries uses up the next of the row's effects; the others are shown.
  void Append(const Group::Member& member, bool extends) {
    const ResSkillDisplayAdjust& adjustment = *member.row;
    int nextEffect = 0;
    for (int k = 0; k < adjustment.Attack.count(); ++k) {
      const Ptr<ResAttackInfo>& row = adjustment.Attack[k];
      const Ptr<ResDamage> damage = TableLoader::Instance()->GetEntry<ResDamageList>(row->ID);
      // An attack without a table row is dropped before the effects are counted, so it uses none
      // up.
      if (!damage) continue;
      const auto scope = static_cast<DamageScope>(damage->DamageScopeType);
      const bool isCarried = scope == DamageScope::Elsewhere || (extends && scope == DamageScope::EffectCircle);
      // The counter moves only for carried attacks, as the test before it cuts the expression
      // short. An attack left without an effect is logged and dropped, because it would have
      // nothing to carry it.
      if (isCarried && nextEffect++ >= adjustment.Effect.count()) {
        Log::error(concat("SkillAttackAdjustImplement.Group", extends ? "Extend" : "Replace",
                          "Adjust找不到特效配置, adjustID:", adjustment.ID, " idx:", k));
        continue;
      }
      // Stacks repeat the attack as separate entries, while the effects below are added once per
      // member.
      for (int i = 0; i < member.stacks; ++i) m_attackList.add({row, k, row->RepeatTime, member.formulaValue});
    }
    // Starts after the effects used up above, so a row must list those of its carried attacks
    // first. With three effects and one carried attack, the second and third are shown.
    for (; nextEffect < adjustment.Effect.count(); ++nextEffect) m_effectList.add(adjustment.Effect[nextEffect]);
  }

  /// Only the repeats of attacks that the skill has already.
  void AddAttackInfo(CSkill& skill) const {
    for (const AttackAdjustData& attack : m_attackList) {
      const auto own =
          std::ranges::find(skill.m_attckedInfoList, attack.index, [](const auto& one) { return one->m_DamageIndex; });
      // Places that the skill does not have are ignored. If several attacks share an index, only
      // the first gains repeats.
      if (own != skill.m_attckedInfoList.end()) (*own)->m_repeatTime += attack.repeats;
    }
  }

  void ReplaceAttackInfo(CSkill& skill) const {
    // Attacks and effects are cleared separately, each only if there is something to put in its
    // place. A group that brings only effects therefore keeps the skill's attacks and their group.
    if (!m_attackList.empty()) {
      skill.m_attackGroup = 0;
      skill.m_attckedInfoList.clear();
    }
    if (!m_effectList.empty()) skill.m_cfx.clear();
    ExtendAttackInfo(skill);
  }

  void ExtendAttackInfo(CSkill& skill) const {
    SkillBuilder builder(skill);
    for (const AttackAdjustData& attack : m_attackList)
      builder.AddAttack(*attack.row, -attack.index, attack.repeats, attack.formulaValue);
    // The count is read again for each effect, so that it follows the list as it grows.
    for (const Ptr<ResEffect>& effect : m_effectList) builder.AddEffect(*effect, skill.m_cfx.count());
  }

  List<AttackAdjustData> m_attackList;
  List<Ptr<ResEffect>> m_effectList;
};

struct SkillMoveAdjustData {
  static bool IsCfgValid(const ResSkillDisplayAdjust& row) { return !row.PositionMove.empty(); }
  SkillMoveAdjustData(const ResSkillDisplayAdjust& row, int) : m_moveList(row.PositionMove) {}
  void GroupExtendAdjust(const SkillMoveAdjustData& stack) { AppendAll(m_moveList, stack.m_moveList); }

  void ReplaceDamageAdjust(CSkill& skill) const {
    skill.m_positionMoveList.clear();
    ExtendDamageAdjust(skill);
  }
  void ExtendDamageAdjust(CSkill& skill) const {
    // Each skill gets moves of its own, made from the shared table rows.
    for (const auto& row : m_moveList) skill.m_positionMoveList.add(make<PositionMove>(PositionMoveData(*row)));
  }

  List<Ptr<ResSkillPositionMove>> m_moveList;
};

class DisplayBulletAdjustData {
 public:
  static bool IsCfgValid(const ResSkillDisplayAdjust& row) { return !row.BulletID.empty(); }

  DisplayBulletAdjustData(const ResSkillDisplayAdjust& row, int) {
    for (int k = 0; k < row.BulletID.count(); ++k) {
      // The other columns run parallel to BulletID but may be shorter; what is missing counts as
      // 0. With three ids and two shot times the third bullet gets a shot time of 0.
      const auto at = [k](const List<int32_t>& values) { return k < values.count() ? values[k] : 0; };
      m_bulletList.add(
          {row.BulletID[k], at(row.BulletShotTime), at(row.BulletRepeatTimes), at(row.BulletShotInterval)});
    }
  }

  // Shot times do not stack; only a replacement uses them.
  void GroupAddAdjust(const DisplayBulletAdjustData& stack, int n) {
    for (int k = 0; k < m_bulletList.count(); ++k) {
      m_bulletList[k].m_shotInterval += stack.m_bulletList[k].m_shotInterval * n;
      m_bulletList[k].m_repeatTimes += stack.m_bulletList[k].m_repeatTimes * n;
    }
  }
  void GroupMultiplyAdjust(const DisplayBulletAdjustData& stack, int n) {
    // The interval serves as a factor in thousandths: 1500 with one more stack becomes 2250. No
    // factor is skipped here, so an interval of 0 stays 0.
    for (int k = 0; k < m_bulletList.count(); ++k)
      m_bulletList[k].m_shotInterval *= StackedFactor(stack.m_bulletList[k].m_shotInterval, n);
  }

  void AddDamageAdjust(CSkill& skill) const {
    ChangeEach(skill, [](Bullet& bullet, const BulletAdjustData& given) {
      bullet.m_interval += RoundedValue(given.m_shotInterval);
      bullet.m_repeatTimes += given.m_repeatTimes;
    });
  }
  void MultiplyDamageAdjust(CSkill& skill) const {
    ChangeEach(skill, [](Bullet& bullet, const BulletAdjustData& given) {
      // Rounding comes after scaling, as a bullet holds whole milliseconds: 200 with a factor of
      // 1500 gives 300.
      bullet.m_interval = RoundedValue(PerMille(VInt(bullet.m_interval) * given.m_shotInterval));
    });
  }
  void ReplaceDamageAdjust(CSkill& skill) const {
    for (int k = 0; k < CountFor(skill); ++k) {
      Ptr<Bullet>& bullet = skill.m_flyBulletList[k];
      const auto& [id, shotTime, repeats, interval] = m_bulletList[k];
      // A bullet of the same id is retuned in place and keeps everything else it has. Any other id
      // needs a new bullet, and if the id is 0 or none can be made, the old one stays.
      if (bullet->m_id == id) {
        bullet->m_repeatTimes = repeats;
        bullet->m_interval = RoundedValue(interval);
        // The bullet's own time is in seconds, unlike its interval.
        bullet->m_time.x = PerMille(shotTime);
      } else if (const auto other =
                     id ? SkillBuilder(skill).MakeBullet(id, k, shotTime, RoundedValue(interval), repeats) : nullptr) {
        bullet = other;
      }
    }
  }

 private:
  /// Times are milliseconds.
  struct BulletAdjustData {
    int m_id, m_shotTime, m_repeatTimes;
    VInt m_shotInterval;
  };

  // Bullets beyond the shorter list are left alone, so no adjustment here changes how many the
  // skill has.
  int CountFor(const CSkill& skill) const { return std::min(m_bulletList.count(), skill.m_flyBulletList.count()); }

  void ChangeEach(CSkill& skill, void (*change)(Bullet&, const BulletAdjustData&)) const {
    for (int k = 0; k < CountFor(skill); ++k) {
      change(*skill.m_flyBulletList[k], m_bulletList[k]);
      // The bullets grouped under this one get the same change, or they would fall out of step
      // with it.
      for (const Ptr<Bullet>& member : skill.m_flyBulletList[k]->m_groupBullets) change(*member, m_bulletList[k]);
    }
  }

  List<BulletAdjustData> m_bulletList;
};

/// The first stack leaves out sounds without a name; further stacks count them.
struct DisplaySoundAdjustData {
  static bool IsCfgValid(const ResSkillDisplayAdjust& row) { return !row.Sound.empty(); }

  DisplaySoundAdjustData(const ResSkillDisplayAdjust& row, int) {
    for (const Ptr<ResSound>& sound : row.Sound) {
      m_rowSounds.emplace_back(*sound);
      // m_rowSounds keeps every sound under its index in the table, while m_sounds holds what will
      // be written and can be shorter.
      if (!m_rowSounds.back().soundName.empty()) m_sounds.add(m_rowSounds.back());
    }
  }

  void GroupAddAdjust(const DisplaySoundAdjustData& stack, int n) {
    for (int k = 0; k < m_sounds.count(); ++k) {
      m_sounds[k].playTime += stack.m_rowSounds[k].playTime * n;
      m_sounds[k].endTime += stack.m_rowSounds[k].endTime * n;
    }
  }
  void GroupExtendAdjust(const DisplaySoundAdjustData& stack) { AppendAll(m_sounds, stack.m_rowSounds); }

  void AddDamageAdjust(CSkill& skill) const {
    for (int k = 0; k < std::min(m_sounds.count(), skill.m_sound.count()); ++k) {
      CSound& own = *skill.m_sound[k];
      // Both ends are set in one call from the old times, so a sound can be shifted and lengthened
      // at once.
      own.SetTimes(own.m_beginTime() + m_sounds[k].playTime, own.m_endTime() + m_sounds[k].endTime);
    }
  }
  void ReplaceDamageAdjust(CSkill& skill) const {
    skill.m_sound.clear();
    ExtendDamageAdjust(skill);
  }
  void ExtendDamageAdjust(CSkill& skill) const {
    for (const CSoundData& sound : m_sounds) skill.m_sound.add(make<CSound>(sound));
  }

  List<CSoundData> m_sounds, m_rowSounds;
};

}  // namespace

// Attacks take the group as a whole, since they are matched across its rows, and so do not go
// through Apply like the rest.
void ApplyAdjust(const SkillAdjustGroup<ResSkillDisplayAdjust>& group, CSkill& skill) {
  SkillAttackAdjustImplement(group).ApplyAdjust(skill, group.Policy);
  group.Apply<DisplayBuffAdjustData>(skill);
  group.Apply<SkillMoveAdjustData>(skill);
  group.Apply<DisplayBulletAdjustData>(skill);
  group.Apply<DisplaySoundAdjustData>(skill);
}

}  // namespace brelm
