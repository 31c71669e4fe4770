/*
 * Turns a skill's display row into timed items and plays them for a hero of the idle battle.
 * InitData makes blows, effects, weapon moves, sounds and bullets from the row's lists, with their
 * times in seconds; Reset rewinds an item, and Update then carries it through StartExecute,
 * OnUpdate and EndExecute. Blows and bullets both strike through hitEnemies, which notes the
 * monsters it has hit in a set: a hero's blows share his m_hitEnemySet, while the bullets of one
 * shot have a set of their own. Effects and bullets ask for their instances when they are made, so
 * a cast only places, shows and hides them.
 */
#include "battle/idle/IdleBattleSkillEffectDataBase.h"

#include "battle/InstanceSlot.h"
#include "battle/idle/IdleBattleEnemyController.h"
#include "battle/idle/IdleBattlePlayerController.h"
#include "battle/idle/IdleBattleSceneManager.h"
#include "combat/damage/records/DamageKinds.h"
#include "core/settings/Constants.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/scene/Clock.h"
#include "map/collision/Collision2DUtil.h"
#include "schema/tables/bullets.h"
#include "schema/tables/damage.h"
#include "schema/tables/skill_display.h"
#include "schema/tables/weapons.h"
#include "tables/TableHelper.h"
#include "tables/TableLoader.h"
#include "ui/BrelmUITools.h"
#include "view/audio/AudioButtonExpand.h"
#include "view/audio/AudioSys.h"
#include "view/effects/small/DelayedFx.h"
#include "view/quality/QualitySys.h"

namespace brelm {

namespace {

using IdleHero = IdleBattlePlayerController;
using IdleItem = IdleBattleSkillEffectDataBase;

IdleBattleSceneManager& idleBattle() { return *IdleBattleSceneManager::Instance(); }

// The reference stays good while more items are added, because the list holds pointers and not the
// items themselves.
template <class Item>
Item& addIdleItem(IdleItem::Items& items, float start, float end) {
  const auto item = make<Item>();
  item->m_startTime = start;
  item->m_endTime = end;
  items.add(item);
  return *item;
}

/// The numbers between the commas; none unless all are numbers.
List<float> numbersOfCell(const std::string& text) {
  List<float> numbers;
  for (const std::string& piece : splitText(text, ",")) {
    // One bad piece empties the whole result, so callers check the count and keep their default
    // offset or rotation when it does not fit.
    if (!parseNumber(piece, numbers.emplace_back())) return {};
  }
  return numbers;
}

// The small shape gives the stagger time, and its HardType tells whether the blow launches. If it
// does, the speeds come from that same shape, otherwise from the floating one. With neither shape
// the fall is still gravity.
IdleBattleHardData reactionTo(const ResDamage& damage) {
  using enum HitType;
  constexpr HitType kLaunching[] = {HT_BeatFloating, HT_CircleBeatFloating, HT_FloatingZhong,
                                    HT_CircleBeatFloatingZhong};
  constexpr float kDamping = 0.8f;
  IdleBattleHardData hard{.m_floatVSpeedReduce = Constants::gravity};
  if (const auto& shape = damage.small) {
    hard.m_hardTime = idleThousandths(shape->HardHTime);
    hard.m_isHitFloat = std::ranges::count(kLaunching, static_cast<HitType>(shape->HardType)) > 0;
  }
  if (const auto& shape = hard.m_isHitFloat ? damage.small : damage.floating) {
    // A HardHSpeed of 5000 becomes 5 * 0.8 = 4.
    hard.m_floatHSpeed = idleThousandths(shape->HardHSpeed) * kDamping;
    hard.m_floatVSpeed = idleThousandths(shape->HardVSpeed) * kDamping;
    // Gravity is the lower limit, so a small or zero HardVFix cannot leave a monster floating.
    hard.m_floatVSpeedReduce = std::max(idleThousandths(shape->HardVFix) * kDamping, Constants::gravity);
  }
  return hard;
}

/// Hits the monsters in reach that are not in the set yet, and enters them.
template <class IsInReach>
void hitEnemies(OrderedSet<int>& hit, const Vector3& from, const IdleBattleHardData& hard, IsInReach isInReach) {
  for (const auto& enemy : idleBattle().GetEnemyList()) {
    // Adding to the set has to be the last test: it also records the monster, and one that is out
    // of reach must stay free to be hit later.
    if (enemy && enemy->CanGetAttack() && isInReach(enemy->GetPosition()) && hit.add(enemy->m_UID))
      enemy->OnGetAttack(from, hard);
  }
}

// ---- Blows

struct IdleBattleSkillDamageData : IdleItem {
  enum Scope { kCircle = 1, kSector = 2, kRectangle = 3, kOtherSector = 7 };

  // Strikes once, in the frame in which it starts; the time until m_endTime brings no more hits.
  // Reach is measured from the shifted origin, but OnGetAttack is given the hero's own position.
  void StartExecute(IdleHero& hero) override {
    // This must come before the hits, since monsters still in the set are passed over.
    if (m_clearHitList) hero.m_hitEnemySet.clear();
    const Vector3 forward = hero.GetForward();
    const Vector3 origin = hero.GetPosition() + forward * m_offset.x + hero.GetRight() * m_offset.z;
    hitEnemies(hero.m_hitEnemySet, hero.GetPosition(), m_hardData,
               [&](const Vector3& enemy) { return Reaches(origin, forward, enemy); });
  }

  bool Reaches(const Vector3& origin, const Vector3& forward, const Vector3& enemy) const {
    constexpr float kBody = 0.5f;
    // The monster counts as a disc of radius 0.5, so a circle of radius 3 reaches one whose centre
    // is up to 3.5 away.
    if (m_dmgType == kCircle) return Vector3::distance(origin + forward * m_dmgParam2, enemy) <= m_dmgParam1 + kBody;
    // Both kinds of sector come here, and they alone are turned by m_angleOffset.
    if (m_dmgType != kRectangle)
      return Collision2DUtil::CheckCircleSector(enemy, kBody, origin, m_dmgParam1, m_angleOffset * forward,
                                                m_dmgParam2);
    // The centre lies half the length ahead, so the rectangle begins at the origin: width 2 and
    // length 6 give a centre 3 ahead and half sizes of 1 and 3.
    return Collision2DUtil::CheckCircleObb(enemy, kBody, origin + forward * (m_dmgParam2 / 2), forward, m_dmgParam1 / 2,
                                           m_dmgParam2 / 2);
  }

  void Read(const ResDamage& damage) {
    m_dmgType = damage.DamageScopeType;
    m_dmgParam1 = idleThousandths(damage.DamageScopeParam1);
    // For a sector this is an angle and stays as it is; for the other two it is a distance in
    // thousandths.
    m_dmgParam2 = m_dmgType == kCircle || m_dmgType == kRectangle ? idleThousandths(damage.DamageScopeParam2)
                                                                  : static_cast<float>(damage.DamageScopeParam2);
    m_angleOffset = Rotation::euler(0, static_cast<float>(damage.DamageScopeParam5), 0);
    if (const auto offset = numbersOfCell(damage.DamageDeflection); offset.count() >= 2)
      m_offset = Vector3(offset[0], 0, offset[1]) * Constants::VALUE_RATIO;
    m_hardData = reactionTo(damage);
  }

  /// Entries that follow each other in one group hit a monster once between them.
  static void Init(Items& items, const ResSkillDisplay& display) {
    constexpr int kKnownScopes[] = {kCircle, kSector, kRectangle, kOtherSector};
    // Means that there is no group to continue.
    int lastGroup = -1;
    for (const auto& attack : display.Attack) {
      const auto damage = attack->ID > 0 ? TableHelper::GetResDamage(attack->ID) : nullptr;
      // A skipped entry leaves lastGroup alone, so the entries on both sides of it can still
      // belong together.
      if (!damage || !std::ranges::count(kKnownScopes, damage->DamageScopeType)) continue;
      const float start = idleThousandths(attack->Time, 0), end = idleThousandths(attack->Time, 1);
      for (int repeat = 0; repeat < std::max(attack->RepeatTime, 1); ++repeat) {
        // Each repeat begins where the one before it ends: times 200 and 500 with three repeats
        // give starts at 0.2, 0.5 and 0.8.
        const float later = static_cast<float>(repeat) * (end - start);
        auto& blow = addIdleItem<IdleBattleSkillDamageData>(items, start + later, end + later);
        blow.Read(*damage);
        // An entry without repeats keeps the set only if it continues the group before it. One
        // with repeats clears it at its first blow and again at each later one, unless RepeatMutex
        // is 1, which lets the whole series hit a monster just once.
        blow.m_clearHitList =
            attack->RepeatTime < 1 ? lastGroup != attack->MutexGroup : repeat == 0 || attack->RepeatMutex != 1;
      }
      // Group 0 is stored as -1, so two entries of group 0 in a row do not count as one group.
      // Groups 0, 0, 5, 5 without repeats clear, clear, clear and keep.
      lastGroup = attack->MutexGroup == 0 ? -1 : attack->MutexGroup;
    }
  }

  int m_dmgType = 0;
  /// A circle's radius and distance ahead, a sector's radius and degrees, a rectangle's width and length.
  float m_dmgParam1 = 0, m_dmgParam2 = 0;
  Rotation m_angleOffset;
  /// x is ahead of the hero, z to his right.
  Vector3 m_offset;
  bool m_clearHitList = false;
  IdleBattleHardData m_hardData;
};

// ---- What is seen

/// It shows an instance while it runs; a cast before that has come goes without.
struct IdleBattleShownData : IdleItem {
  void Load(const std::string& name, const Ptr<Transform>& parent) {
    const std::string path = QualitySys::ModifyPlayerResourceWithoutSuffixPathByQualitySet(
        QualityLevel::Low, ResourceMgr::GetAssetPathByType(RessType::RT_SkillItem) + name, QualityType::PlayerQuality,
        QualityLevel::Num);
    // The instance may come in the middle of a cast. It is hidden first and waits for the next
    // StartExecute.
    m_fx.Request(path, [parent](const Ptr<SceneObject>& effect) {
      effect->setActive(false);
      BrelmTools::SetParentKeepLocalState(effect->transform(), parent);
      effect->transform()->setLocalRotation(Rotation::identity);
    });
  }
  // The values are local to the parent, so this is meant for instances under m_rootTrans, not for
  // those that hang on the hero.
  void Put(const Vector3& position, const Rotation& rotation) const {
    if (!m_fx.obj()) return;
    m_fx.obj()->transform()->setLocalPosition(position);
    m_fx.obj()->transform()->setLocalRotation(rotation);
  }
  void EndExecute(IdleHero&) override { BrelmTools::SetActive(m_fx.obj(), false); }
  void Release() override { m_fx.Release(); }

  InstanceSlot m_fx;
};

struct IdleBattleSkillFXData : IdleBattleShownData {
  // Free effects and those at the hero are put where he stands at the start and then stay behind
  // when he moves. The other two are children of the hero or of his bone and go with him.
  enum Place { kFree = 0, kOnHero = 1, kAtHero = 2, kOnBone = 3 };

  void StartExecute(IdleHero& hero) override {
    const Ptr<SceneObject>& effect = m_fx.obj();
    if (!effect) return;
    if (m_posType == kFree || m_posType == kAtHero) Put(hero.GetPosition(), hero.GetRotation());
    effect->setActive(true);
    if (!m_ignoreDelayTime) return;
    for (const auto& delay : effect->componentsInChildren<BrelmDelayShowFx>(true)) delay->SetIgnoreDelayTime();
    for (const auto& delay : effect->componentsInChildren<BrelmDelayDeathFx>(true)) delay->SetIgnoreDelayTime();
  }

  static void Init(Items& items, const ResSkillDisplay& display, const IdleHero& hero) {
    for (const auto& entry : display.Effect) {
      if (entry->Type.empty() || entry->Position < kFree || entry->Position > kOnBone) continue;
      const Ptr<Transform> parent = entry->Position == kOnHero ? hero.transform()
                                    : entry->Position == kOnBone
                                        ? BrelmUITools::GetTrans(hero.transform(), entry->BoneName)
                                        : idleBattle().m_rootTrans;
      auto& effect =
          addIdleItem<IdleBattleSkillFXData>(items, idleThousandths(entry->Time, 0), idleThousandths(entry->Time, 1));
      effect.m_ignoreDelayTime = entry->IgnoreDelayTime == 1;
      effect.m_posType = entry->Position;
      // A bone that is not found falls back to the hero himself.
      effect.Load(entry->Type, parent ? parent : hero.transform());
    }
  }

  int m_posType = kFree;
  bool m_ignoreDelayTime = false;
};

// It flies and strikes by its own m_pos, not by the instance, so a bullet with no effect, or one
// whose effect has not come yet, still hits.
struct IdleBattleSkillBulletData : IdleBattleShownData {
  struct HitSet : Object {
    OrderedSet<int> enemies;
  };

  void StartExecute(IdleHero& hero) override {
    m_pos = hero.GetPosition() + hero.GetForward() * m_posOffset.z + hero.GetRight() * m_posOffset.x;
    // The height comes from the table alone, whatever the hero's own height is.
    m_pos.y = m_posOffset.y;
    m_moveDir = m_rotationOffset * hero.GetForward();
    m_hitEnemySet->enemies.clear();
    Put(m_pos, Rotation::look(m_moveDir));
    BrelmTools::SetActive(m_fx.obj(), true);
  }

  void OnUpdate() override {
    constexpr float kReach = 2;
    // This runs in the starting frame too, so the bullet is already one step ahead of its offset
    // when it first looks for monsters.
    m_pos += m_moveDir * m_moveSpeed * Clock::delta();
    Put(m_pos, Rotation::look(m_moveDir));
    hitEnemies(m_hitEnemySet->enemies, m_pos, m_hardData,
               [this](const Vector3& enemy) { return (enemy - m_pos).lengthSquared() <= kReach * kReach; });
  }

  void Read(const ResBulletEffect& row, const ResSkillDisplay& display) {
    m_moveSpeed = idleThousandths(row.bulletspeed);
    // Here z is ahead and x to the right, the other way round from the offset of a blow.
    if (const auto at = numbersOfCell(row.shotposition); at.count() == 3)
      m_posOffset = Vector3(at[0], at[1], at[2]) * Constants::VALUE_RATIO;
    if (const auto turn = numbersOfCell(row.shotangle); turn.count() == 3)
      m_rotationOffset = Rotation::euler(turn[0], turn[1], turn[2]);
    // The table counts attacks from 1: flyattackindex 1 means Attack[0], and 0 means none, which
    // leaves a fixed stagger time and plain gravity.
    if (const int attack = row.flyattackindex - 1; attack < 0 || attack >= display.Attack.count()) {
      m_hardData.m_hardTime = 0.567f;
    } else if (const auto damage = TableHelper::GetResDamage(display.Attack[attack]->ID)) {
      m_hardData = reactionTo(*damage);
    }
    if (!row.bulletflyfx.empty()) Load(row.bulletflyfx, idleBattle().m_rootTrans);
  }

  /// Numbers of five digits are groups.
  static List<int> BulletsOf(int id) {
    // So 730 is a bullet itself, while 10001 is looked up as a group; a group that is not found
    // gives no bullets.
    if (id < 10000 || id > 99999) return {id};
    const auto group = TableLoader::Instance()->GetEntry<ResBulleteffectgroupList>(id);
    return group ? group->bulletID : List<int>();
  }

  static void Init(Items& items, const ResSkillDisplay& display) {
    for (int shot = 0; shot < display.BulletID.count(); ++shot) {
      const auto hit = make<HitSet>();
      for (const int id : BulletsOf(display.BulletID[shot])) {
        const auto row = TableLoader::Instance()->GetEntry<ResBulletEffectList>(id);
        if (!row) continue;
        // Shot time 300, delay 100 and life 2000 give a bullet from 0.4 to 2.4 seconds. A shot
        // without a time of its own counts from 0.
        const float start = idleThousandths(display.BulletShotTime, shot) + idleThousandths(row->bulletburndelay);
        auto& bullet = addIdleItem<IdleBattleSkillBulletData>(items, start, start + idleThousandths(row->lifttime));
        bullet.m_hitEnemySet = hit;
        bullet.Read(*row, display);
      }
    }
  }

  float m_moveSpeed = 0;
  /// To the hero's right, above the ground, ahead of him.
  Vector3 m_posOffset;
  Rotation m_rotationOffset;
  Vector3 m_pos, m_moveDir;
  /// Without gravity a monster that it finds in the air would hang there for good.
  IdleBattleHardData m_hardData{.m_floatVSpeedReduce = Constants::gravity};
  /// Shared by the bullets of one shot.
  Ptr<HitSet> m_hitEnemySet;
};

struct IdleBattleSkillWeaponAnimationData : IdleItem {
  void StartExecute(IdleHero& hero) override { hero.PlayWeaponAnimation(m_animName); }
  void EndExecute(IdleHero& hero) override { hero.PlayWeaponAnimation("idle"); }

  static void Init(Items& items, const ResSkillDisplay& display) {
    for (const auto& entry : display.WeaponAnims) {
      const auto row = entry->Id > 0 ? TableLoader::Instance()->GetEntry<ResWeaponAnimList>(entry->Id) : nullptr;
      if (row)
        addIdleItem<IdleBattleSkillWeaponAnimationData>(items, 0, idleThousandths(row->StartTime)).m_animName =
            row->AnimName;
    }
  }

  std::string m_animName;
};

// ---- What is heard

struct IdleBattleSkillSoundData : IdleItem {
  void StartExecute(IdleHero&) override {
    // A copy, because GetRandomVoice may change the string it is given and the next cast needs the
    // name from the table again.
    std::string sound = m_soundName;
    AudioButtonExpand::GetRandomVoice(sound);
    if (!sound.empty()) AudioSys::Instance()->PlayEffect(sound, idleBattle().SoundPlayerPos);
  }

  static void Init(Items& items, const ResSkillDisplay& display) {
    for (const auto& entry : display.Sound) {
      if (entry->Name.empty()) continue;
      addIdleItem<IdleBattleSkillSoundData>(items, idleThousandths(entry->Time), idleThousandths(entry->EndTime))
          .m_soundName = entry->Name;
    }
  }

  std::string m_soundName;
};

}  // namespace

// Parents and bones are looked up here, once, so the hero's transform must already be in place.
IdleItem::Items IdleBattleSkillEffectDataBase::InitData(IdleHero& hero, const ResSkillDisplay& display) {
  Items items;
  IdleBattleSkillDamageData::Init(items, display);
  IdleBattleSkillFXData::Init(items, display, hero);
  IdleBattleSkillWeaponAnimationData::Init(items, display);
  IdleBattleSkillSoundData::Init(items, display);
  IdleBattleSkillBulletData::Init(items, display);
  return items;
}

// Needed before each new cast: while m_hasStarted is set, StartExecute is not called again.
void IdleBattleSkillEffectDataBase::Reset() {
  m_curTime = 0;
  m_hasStarted = false;
}

// An item shorter than a frame, or with its end before its start, still gets StartExecute, one
// OnUpdate and EndExecute, all in one frame. Once this returns true the caller has to stop until
// Reset, or EndExecute would run at each further call.
bool IdleBattleSkillEffectDataBase::Update(IdleHero& hero) {
  m_curTime += Clock::delta();
  if (m_curTime < m_startTime) return false;
  if (!std::exchange(m_hasStarted, true)) StartExecute(hero);
  OnUpdate();
  if (m_curTime < m_endTime) return false;
  EndExecute(hero);
  return true;
}

}  // namespace brelm
