/*
 * Follows table rows from a weapon to its combos, from those to skill ids, and from each skill to
 * the effects, bullets, sounds, damage and buffs it names. A row that is missing ends only its own
 * branch. Names end up in the shared collector, which merges repeats, so the methods here may name
 * one path many times. Effects and bullets meet in CollectEffect, which alone chooses the quality
 * and the number of instances.
 */
#include "actors/presentation/effects/ActorEffectController.h"
#include "combat/skills/combos/ActorComboComponent.h"
#include "combat/skills/combos/SkillSys.h"
#include "core/files/JsonMgr.h"
#include "core/time/LockStep.h"
#include "engine/effects/ParticleSystem.h"
#include "lua/CacheLuaVariable.h"
#include "resources/ResourceMgr.h"
#include "resources/instances/InstanceObject.h"
#include "resources/preload/MonsterPreload.h"
#include "resources/preload/PreloadRows.h"
#include "schema/tables/bullets.h"
#include "schema/tables/damage.h"
#include "schema/tables/shared_records.h"
#include "schema/tables/skill_display.h"
#include "schema/tables/skills.h"
#include "schema/tables/weapons.h"
#include "view/quality/QualitySys.h"

namespace brelm {
namespace {

// Handed to the collector with each effect. The controller is added only where the object has
// none, so an instance may pass here twice without getting a second.
void prepareWarmedEffect(const Ptr<InstanceObject>& effect) {
  const Ptr<SceneObject> object = effect->m_GameObject;
  if (!object->component<ActorEffectController>()) object->addComponent<ActorEffectController>();
  if (!MonsterPreload::m_filterSkillFxList1().contains(effect->m_ResourcePrefabPath)) return;
  for (const auto& particles : object->componentsInChildren<ParticleSystem>(true)) particles->isLocal = true;
}

}  // namespace

MonsterPreload::Settings::Settings() {
  const Json paths = JsonMgr::FindResourceJson("riderEffects.json");
  // A file that is absent or holds no list leaves the set empty, and then no effect has its
  // particles switched to local.
  if (!paths.isList()) return;
  for (const Json& path : paths.items()) followingEffects.add(path.plainText());
}

void MonsterPreload::CollectSkills(int weaponID, bool isCard) const {
  const auto weapon = PreloadRow<ResWeaponList>(weaponID);
  if (!weapon) return;
  for (const auto& voice : weapon->frameVoice) m_collector.PreLoadSound(voice->path);
  for (const auto& voice : weapon->intervalMoveVoice) m_collector.PreLoadSound(voice->path);

  const Ptr<ActorSkill> skills = SkillSys::Instance()->GenActorSkill(weapon->set, !isCard, false);
  if (!skills) return Log::error(concat("No such weapon:", weapon->set));
  // A card that only joins in does not count as the player's own here, even with isMyPlayer set.
  const bool isMyCard = m_use.isMyPlayer && !m_use.isCombineSkillCard;
  // Several combos may lead to one skill; the set has each collected once.
  OrderedSet<int> skillIDs;
  for (const auto& [key, skill] : skills->m_skillDic())
    for (const auto& combo : skill.m_combos)
      if (ActorComboComponent::NeedInitCombo(isMyCard, m_use.isCombineSkillCard, combo->Begin))
        skillIDs.add(combo->SkillID);
  // Only plain ids are kept, so the generated skills can go back before those ids are followed.
  SkillSys::Instance()->RecycleActorSkill(skills);
  for (const int skillID : skillIDs) CollectSkillById(skillID);
}

void MonsterPreload::CollectSkillById(int skillId) const {
  const auto skill = PreloadRow<ResSkillDisplayList>(skillId);
  if (!skill) return;
  // Without fight resources the effects, bullets, warnings and slow-motion effects are left out;
  // sounds, damage and buffs are still collected.
  if (m_use.collectFightRes) CollectSkillEffects(*skill);
  for (const auto& attack : skill->Attack) CollectDamage(attack->ID);
  for (const auto& sound : skill->Sound) {
    int32_t randomVoiceID = 0;
    // A name that parses as a number is the id of a row of random voices, and all of that row's
    // voices are collected. Other names are taken as the sound itself.
    if (!parseNumber(sound->Name, randomVoiceID))
      m_collector.PreLoadSound(sound->Name);
    else if (const auto voices = PreloadRow<ResVoiceRandomList>(randomVoiceID))
      for (const auto& voice : voices->VRsound) m_collector.PreLoadSound(voice);
  }
  for (const auto& buff : skill->Buff) CollectBuff(buff->id);
}

void MonsterPreload::CollectSkillEffects(const ResSkillDisplay& skill) const {
  constexpr int kFirstVolley = 10000, kLastVolley = 99999;
  for (const auto& effect : skill.Effect) CollectEffect(effect->Type);
  for (const int id : skill.BulletID) {
    // Ids of five digits stand for a group: 9999 is a single bullet, 10000 is looked up as a
    // volley and replaced by its bullets.
    if (id < kFirstVolley || id > kLastVolley)
      CollectBullet(id);
    else if (const auto volley = PreloadRow<ResBulleteffectgroupList>(id))
      for (const int bulletID : volley->bulletID) CollectBullet(bulletID);
  }
  // Types count from 1 and the array from 0: type 4 takes index 3, Warning_Sector, while 0 and 5
  // are passed over.
  for (const auto& warning : skill.Warning)
    if (warning->Type >= 1 && warning->Type <= std::ssize(kWarningShapes))
      m_collector.PreLoad(RessType::RT_MapElement, kWarningShapes[static_cast<size_t>(warning->Type - 1)]);
  if (skill.slowframe && skill.slowframe->endTime > 0)
    for (const auto& effect : skill.slowframe->fx) m_collector.PreLoad(RessType::RT_SkillItem, effect->name);
}

void MonsterPreload::CollectBullet(int bulletID) const {
  if (const auto bullet = PreloadRow<ResBulletEffectList>(bulletID))
    for (const auto* name : {&bullet->bulletflyfx, &bullet->bullethitfx, &bullet->bulletendfx}) CollectEffect(*name);
}

void MonsterPreload::CollectEffect(const std::string& name) const {
  if (name.empty()) return;
  const std::string path = ResourceMgr::GetRessTypePathWithoutSuffix(RessType::RT_SkillItem, name);
  const auto collect = [&](QualityLevel level) {
    m_collector.PreLoadOrWarm(
        QualitySys::ModifyResourceWithoutSuffixPathByQualitySet(QualityType::ParticleQuality, level, path, true),
        m_use.num, &prepareWarmedEffect);
  };
  // The player's own effects come at the current quality, those of others at low. Both are wanted
  // when others watch the player; if the current quality is low already, the two paths coincide
  // and the collector keeps one entry with the same number, not the double.
  if (m_use.isMyPlayer) collect(QualitySys::GetQualityLevelByType(QualityType::ParticleQuality));
  if (!m_use.isMyPlayer || (m_use.needLowFx && CacheLuaVariable::Shared().m_isMultiActorGame))
    collect(QualityLevel::Low);
}

void MonsterPreload::CollectDamage(int damageID) const {
  // One blow strikes many at once.
  constexpr int kVoices = 5, kLockStepVictims = 10, kVictims = 20;
  const auto damage = PreloadRow<ResDamageList>(damageID);
  if (!damage) return;
  // The collector keeps the highest number, so a sound named elsewhere with 1 rises to 5 here.
  for (const auto& sound : damage->Sound) m_collector.PreLoadSound(sound, kVoices);
  for (const auto& buff : damage->Buff) CollectBuff(buff->id, LockStep::IsOn() ? kLockStepVictims : kVictims);
}

}  // namespace brelm
