#include "combat/damage/HitFeedback.h"

#include <algorithm>
#include <string>

#include "actors/GameActorMgr.h"
#include "actors/SceneActor.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/ActorComponentEvents.h"
#include "actors/data/MonsterData.h"
#include "actors/data/MonsterTypeEnum.h"
#include "actors/kinds/CardActor.h"
#include "battle/display/SceneActorShowCtrlSys.h"
#include "combat/damage/Blow.h"
#include "combat/damage/FightRecords.h"
#include "combat/damage/Fighter.h"
#include "combat/damage/HitFxMgr.h"
#include "combat/skills/combos/CCombo.h"
#include "core/events/EventSys.h"
#include "core/settings/Constants.h"
#include "core/settings/ConstantsData.h"
#include "engine/base/Random.h"
#include "engine/base/SharedLogic.h"
#include "engine/math/Vector3.h"
#include "engine/render/Camera.h"
#include "engine/scene/Clock.h"
#include "engine/scene/Transform.h"
#include "lua/CacheLuaVariable.h"
#include "math/geometry/MathUtil.h"
#include "net/lockstep/LockStepNetMsgLogic.h"
#include "schema/enums/EEventType.h"
#include "schema/tables/damage.h"
#include "schema/tables/monsters.h"
#include "schema/tables/weapons.h"
#include "tables/TableHelper.h"
#include "ui/hud/DamagePopupInfo.h"
#include "ui/hud/DamagePopupMgr.h"
#include "view/audio/AudioSys.h"
#include "view/audio/BattleSoundCtrlSys.h"
#include "view/camera/follow/FollowCamera.h"
#include "view/camera/skills/ShakeCamera.h"

namespace brelm {
namespace {

constexpr float kHitShowInterval = 0.2f;
/// The state of a weapon's voice that belongs to landing.
constexpr int kFloatingVoiceState = 4;
/// Monsters of this type show no hits at all.
constexpr MonsterTypeEnum kUnmarkedMonsterType{11};
constexpr float kHeroShakeTime = 0.33f, kHeroShakeStrength = 0.08f;

/// Tells whether it is the time, and begins the next wait if so.
bool isDue(double& next) {
  const double now = Clock::realTime();
  if (now < next) return false;
  next = now + kHitShowInterval;
  return true;
}

void playLimited(const std::string& sound, const SceneActor& actor, double& lastPlayTime) {
  if (BattleSoundCtrlSys::Instance()->Play(sound, actor.GetPosition(), 1, nullptr, lastPlayTime))
    lastPlayTime = Clock::time();
}

Ptr<DamagePopupInfo> popupOf(const Blow& blow, int damage, DamagePopupType type) {
  const DamageResult& result = *blow.result;
  const auto popup = make<DamagePopupInfo>();
  popup->mDamage = damage;
  popup->mBlockValueReduce = result.blockReduce;
  popup->mIsBlock = result.isBlockSuc;
  popup->m_shieldDamage = result.sheildReduce;
  popup->mIsCrit = result.isCrit && type != DamagePopupType::extraAtk;
  popup->m_nAntiSkill = blow.Record().m_nDefenseAntiSkill;
  popup->damageLabelType = type;
  popup->m_isKnockOff =
      blow.victim->m_isHero() && blow.Record().IsCriticalDamage() && !result.isBlockSuc && result.sheildReduce == 0;
  popup->m_prefix = std::max(blow.Record().GetDamagePrefix(), 0);
  return popup;
}

bool drawsVoice(int weight) {
  constexpr int kAlways = 1000;
  return weight >= kAlways || (weight >= 1 && Random::range(1, kAlways + 1) <= weight);
}

}  // namespace

void HitFeedback::InitData(const MonsterData* monster) {
  const Ptr<ResWeapon> weapon =
      monster && monster->m_weaponID != 0 ? TableHelper::GetResWeapon(monster->m_weaponID) : nullptr;
  if (!weapon) return;
  const auto voice = std::ranges::find_if(weapon->intervalMoveVoice,
                                          [](const auto& one) { return one->state == kFloatingVoiceState; });
  if (voice != weapon->intervalMoveVoice.end()) m_floatingVoice = (*voice)->path.str();
}

void HitFeedback::DamagePop(const Blow& blow) {
  const SharedLogic::ForTheView onlySeen;
  if (!blow.result || blow.wasDead || LockStepNetMsgLogic::IsInStartingPhase()) return;
  if (blow.applied <= 0 && !blow.IsBlocked() && blow.result->sheildReduce < 1) return;
  SceneActor* const victim = blow.victim;
  if (!Fighter::WantsPopups(victim) && !Fighter::WantsPopups(blow.attacker)) return;
  if (!DamagePopupMgr::Instance()->CheckDamagePopupEnable(victim)) return;
  if (!victim->GetMonsterData() || Fighter::IsOfType(victim, {MonsterTypeEnum::Item})) return;

  victim->m_isBoss = Fighter::IsEnemyBoss(victim);
  const int extra = blow.applied > 0 && blow.result->isExtraAtk ? static_cast<int>(blow.result->extraAtkDmg) : 0;
  const LifePtr<SceneActor> stillHere(victim);
  if (extra > 0) FightRecords::PopUp(victim, popupOf(blow, extra, DamagePopupType::extraAtk));
  const int rest = blow.applied - extra;
  if (stillHere && (rest > 0 || blow.IsBlocked() || blow.result->sheildReduce >= 1))
    FightRecords::PopUp(victim, popupOf(blow, rest, DamagePopupType::Normal));
}

void HitFeedback::ShowHit(const Blow& blow, bool isKill) {
  const SharedLogic::ForTheView onlySeen;
  const SceneActor* victim = blow.victim;
  if (LockStepNetMsgLogic::IsInStartingPhase() || !victim->m_isInView() ||
      Fighter::IsOfType(victim, {kUnmarkedMonsterType}))
    return;
  if (victim->attributeComponent->needHitLight()) AddHitLight(blow, isKill);
  if (victim->attributeComponent->needHitFx()) AddHitFx(blow, isKill);
}

void HitFeedback::AddHitLight(const Blow& blow, bool isKill) {
  if (isDue(m_nextAddHitLightTime))
    HitFxMgr::Instance()->AddHitLight(blow.victim, blow.attacker, isKill, blow.IsBlocked());
}

void HitFeedback::AddHitFx(const Blow& blow, bool isKill) {
  const bool isElite = Fighter::QualityOf(blow.victim) >= Constants::ELITE_MIN_QULITY;
  if (!isElite && !HitFxMgr::Instance()->CanAddHitFx()) return;
  if (!blow.Record().m_resDamage || (!blow.victim->m_isHero() && !Fighter::IsHero(blow.attacker))) return;
  AddHitFxEvent spark;
  spark.m_name = HitFxName(blow, isKill);
  if (spark.m_name.empty()) return;
  spark.m_forceAdd = isElite;
  spark.m_attackerPos = blow.attacker ? blow.attacker->GetPosition() : blow.hurt->m_attackPos.vec3();
  spark.m_dmgInfo = blow.hurt->m_damageInfo();
  blow.victim->HandleAddHitFx(spark);
}

std::string HitFeedback::HitFxName(const Blow& blow, bool isKill) {
  const ResDamage& row = *blow.Record().m_resDamage;
  if (isKill) return row.KillEffect.str();
  if (blow.IsBlocked()) return HitFxMgr::kBlockFx;
  if (blow.BreaksBlock() && Fighter::QualityOf(blow.victim) >= Constants::ELITE_MIN_QULITY)
    return HitFxMgr::kBlockBreakFx;
  if (!isDue(m_nextAddHitFxTime)) return {};
  const Ptr<MonsterData>& monster = blow.victim->GetMonsterData();
  const bool isBox = monster && monster->resMonsterBattleData && monster->resMonsterBattleData->BoxSwitch == 1;
  return (isBox ? row.BoxEffect : row.Effect).str();
}

void HitFeedback::playHitAndVoice(SceneActor& victim, bool playHitShout, const Ptr<ResDamage>& damage) {
  const SharedLogic::ForTheView onlySeen;
  const Ptr<MonsterData>& monster = victim.GetMonsterData();
  if (!damage || !monster || monster->bPlayedDeadVoide || LockStepNetMsgLogic::IsInStartingPhase()) return;
  if (victim.IsDead()) {
    monster->bPlayedDeadVoide = true;
    if (!monster->m_deadVoise.empty()) BattleSoundCtrlSys::Instance()->Play(monster->m_deadVoise, victim.GetPosition());
  }
  const Ptr<ResMonsterSounds>& sounds = monster->resMonsterSoundData;
  if (!sounds) return;
  if (sounds->IsBanSound != 1) PlayHitSound(victim, *damage);
  if (!playHitShout || !drawsVoice(damage->HitnoisyWeight)) return;
  const MaybeText& voice = damage->Hitnoisy == 2   ? sounds->hitVoice2
                           : damage->Hitnoisy == 1 ? sounds->hitVoice1
                                                   : sounds->hitVoice;
  if (!voice.empty()) PlayHitVoiceHandle(victim, voice);
}

void HitFeedback::PlayHitSound(SceneActor& victim, const ResDamage& damage) {
  const std::string sound = damage.Sound.empty() ? std::string() : std::string(damage.Sound[0]);
  if (!Fighter::AsCard(&victim)) {
    if (!sound.empty()) playLimited(sound, victim, m_lastPlayWeaponHitVoiceTime);
    return;
  }
  if (!sound.empty()) {
    victim.m_isMyCard&& victim.m_isPlayer() ? AudioSys::Instance()->PlayEffectOfPlayer(sound, Vector3::zero)
                                            : AudioSys::Instance()->PlayEffect(sound, victim.GetPosition());
  }
  if (victim.m_isHero())
    EventSys::AddEventNow(EEventType::ShakeCamera, make<ShakeCamera>(kHeroShakeTime, kHeroShakeStrength), box(false));
}

void HitFeedback::PlayHitVoiceHandle(SceneActor& victim, const std::string& voice) {
  if (Fighter::AsCard(&victim) && victim.m_isPlayer()) {
    AudioSys::Instance()->OnPlayVoiceRefresh(victim.m_SerialID, voice, victim.GetPosition());
  } else {
    playLimited(voice, victim, m_lastPlayHitVoiceTime);
  }
}

void HitFeedback::PlayFloatingAudio(SceneActor& victim) const {
  const SharedLogic::ForTheView onlySeen;
  if (m_floatingVoice.empty() || Fighter::AsCard(&victim) || !victim.m_isInView() ||
      LockStepNetMsgLogic::IsInStartingPhase())
    return;
  BattleSoundCtrlSys::Instance()->Play(m_floatingVoice, victim.GetPosition(),
                                       ConstantsData::GetValue(EnumConstants::Voice_StepVolume));
}

void HitFeedback::HandleEliteMonsterDead(const Blow& blow) {
  const SharedLogic::ForTheView onlySeen;
  SceneActor* const dead = blow.victim;
  if (CacheLuaVariable::Shared().m_isPeakednessPVP || Fighter::QualityOf(dead) < Constants::ELITE_MIN_QULITY) return;
  if (dead->IsFriend() || Fighter::IsOfType(dead, {MonsterTypeEnum::SmashDoor, MonsterTypeEnum::Ballista})) return;
  SceneActor* const hero = GameActorMgr::Instance()->GetHero();
  if (!hero || !Fighter::IsHero(blow.attacker) || Fighter::IsRiding(hero) || hero->attributeComponent->IsInCombineSkill)
    return;
  if (const CardActor* card = Fighter::AsCard(hero); card && card->IsNuPao()) return;
  if (const Ptr<CCombo> combo = Fighter::CurrentCombo(hero); combo && combo->m_disableDeathCamera) return;
  const Ptr<Camera>& camera = FollowCamera::Shared().m_Camera;
  if (!camera) return;
  const Ptr<Transform> place = camera->transform();
  SceneActorShowCtrlSys::Instance()->HandleEliteMonsterDeadCameraEffect(
      hero, KillCameraAnimation(place->position(), place->right(), hero->GetPosition(), dead->GetPosition()), dead);
}

const char* HitFeedback::KillCameraAnimation(const Vector3& camera, const Vector3& cameraRight, const Vector3& hero,
                                             const Vector3& dead) {
  const bool isRight = MathUtil::Vector3Dot(dead - camera, cameraRight) >= 0;
  if (MathUtil::Vector3Dot(camera - hero, dead - hero) <= 0)
    return isRight ? "zhansha_camera_anim_1" : "zhansha_camera_anim_2";
  return isRight ? "zhansha_camera_anim_3" : "zhansha_camera_anim_4";
}

}  // namespace brelm
