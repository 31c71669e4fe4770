/*
 * Gathers what one monster or hero needs before it appears. CollectMonster reads the rows, then
 * asks for model and weapon and, if m_use wants fight assets, for armour effects, skills, sounds,
 * bubble voices, buffs and clash effects. The methods keep no results: m_use steers them, and what
 * they find goes to the collector, the buff manager or the tables' own loading. Rows that are
 * missing are skipped, except that without a model nothing is collected.
 */
#include "resources/preload/MonsterPreload.h"

#include "actors/equipment/MonsterWeaponRule.h"
#include "battle/compete/CompetePlay.h"
#include "combat/buffs/BuffDataMgr.h"
#include "combat/damage/state/ActorPABodyComponent.h"
#include "engine/animation/BakedPlayer.h"
#include "engine/assets/DataFile.h"
#include "lua/CacheLuaVariable.h"
#include "resources/ResourceMgr.h"
#include "resources/ResourcePathConst.h"
#include "resources/merging/CMergeRessSys.h"
#include "resources/preload/PreLoadSys.h"
#include "resources/preload/PreloadRows.h"
#include "resources/preload/StoryPreload.h"
#include "schema/tables/bullets.h"
#include "schema/tables/npcs.h"
#include "view/quality/QualitySys.h"

namespace brelm {

namespace {

// Handed to the collector as an action on the instance of a merged model, since the baked texture
// can only be reached through a made object. It is registered under its own name, and only if the
// player is ready and has one.
void preloadBakedMovements(const Ptr<InstanceObject>& model) {
  const Ptr<BakedPlayer> player = model->m_GameObject->componentInChildren<BakedPlayer>(true);
  if (player && player->isReady() && player->texture) BakedPlayer::preload(player->texture->name(), player->texture);
}

}  // namespace

void MonsterPreload::CollectMonster(int monsterID, int level) const {
  const auto monster = PreloadRow<ResMonsterList>(monsterID);
  const auto model = PreloadModelRow(monsterID);
  // Only the model is tested: the code relies on PreloadModelRow giving none when the monster's
  // row is missing as well.
  if (!model) return;
  CollectModel(*monster, *model);
  CollectWeapon(monster->weaponID, model->isMergedModel == 1);
  if (m_use.collectFightRes) CollectFight(*monster, *model, level);
  // These three rows are only read ahead; nothing here uses their content.
  PreloadRow<ResMonsterEfficiencyList>(monster->efficiencyID);
  PreloadRow<ResMonsterBubbleList>(monster->monsterBubbleID);
  PreloadRow<ResMonsterOutputList>(monster->monsterOutputID);
}

// A merged model's path depends on the weapon too, because the weapon is part of its mesh. Other
// models lie in the effect folder for types 33 and 34 and in the monster folder otherwise.
void MonsterPreload::CollectModel(const Monster& monster, const Model& model) const {
  constexpr int kEffectModel = 33, kTrapModel = 34;
  const bool isEffect = model.type == kEffectModel || model.type == kTrapModel;
  const std::string path =
      model.isMergedModel == 1
          ? CMergeRessSys::GetMergedMonsterResPath(model, monster.weaponID)
          : ResourceMgr::GetRessTypePathWithoutSuffix(isEffect ? RessType::RT_EffectPrefab : RessType::RT_MonsterPrefab,
                                                      model.modelPath);
  // Worked out here rather than by the path helper, because the monster's own quality may lower
  // the level.
  const QualityLevel quality = QualitySys::GetQualityLevelByType(QualityType::PlayerQuality, true, false,
                                                                 QualitySys::NeedDemoteQualityLevel(monster.quality));
  m_collector.PreLoadOrWarm(
      QualitySys::ModifyResourceWithoutSuffixPathByQualitySet(QualityType::PlayerQuality, quality, path, true),
      m_use.num, model.isMergedModel == 1 ? InstanceAction(&preloadBakedMovements) : nullptr);
}

void MonsterPreload::CollectWeapon(int weaponID, bool isMerged) const {
  const bool inCity = CacheLuaVariable::GetMapTypeState(MapKind::MAINCITY);
  // The same weapon can have other controllers in the main city than in a fight, so the kind of
  // map decides which are loaded.
  const WeaponResources weapon =
      MonsterWeaponRule::Init({.m_weaponId = weaponID}, inCity ? MonsterAnimType::InCity : MonsterAnimType::InFight,
                              m_use.isPlayerModel, false);
  if (!weapon.MonsterCtrlName.empty())
    m_collector.PreLoadOrWarm(ResourceMgr::GetRessTypePath(RessType::RT_MonsterAnimController, weapon.MonsterCtrlName),
                              m_use.num);
  // The mesh already holds the weapon, so only the monster's controller was needed.
  if (isMerged) return;

  for (const std::string& name : {weapon.LeftName, weapon.RightName}) {
    if (name.empty()) continue;
    const std::string path = ResourceMgr::GetRessTypePathWithoutSuffix(RessType::RT_Weanpon, name);
    // Only weapons under the merge path are checked for variants by quality.
    const bool hasVariants = path.find(ResourcePathConst::MERGE_MESH_PATH) != std::string::npos;
    m_collector.PreLoadOrWarm(
        QualitySys::ModifyResourceWithoutSuffixPathByQualitySet(QualityType::PlayerQuality, path, hasVariants),
        m_use.num);
  }
  m_collector.PreLoad(RessType::RT_WeaponAnimController, weapon.WeaponCtrlName);
}

void MonsterPreload::CollectFight(const Monster& monster, const Model& model, int level) const {
  if (const auto battle = PreloadRow<ResMonsterBattleList>(monster.monsterBattleID)) {
    // Level 0 means that no level is known, and armour is skipped. At level 30 every entry of the
    // matching pool is gathered, or effect 1 if there is no pool. Skills are collected in either
    // case.
    if (level != 0) {
      constexpr int kPlainArmour = 1;
      if (const auto pool = ActorPABodyComponent::GetPaBodyPoolData(battle->PAbodypoolID, level))
        for (const auto& armour : pool->randomPAbody) CollectArmourEffect(armour->ID);
      else
        CollectArmourEffect(kPlainArmour);
    }
    CollectSkills(monster.weaponID, battle->cardCombo == 1);
  }
  CollectSounds(monster.soundsID);
  const bool speaks = m_use.needBubbleVoice && !m_use.isCombineSkillCard && monster.weaponID > 0;
  // Bubbles are spoken only by the player's own hero and by friends, so an enemy's voices are not
  // loaded.
  if (speaks && (m_use.isMyPlayer || monster.team == kFriendlyTeam)) CollectBubbleVoices(monster.weaponID, model);
  for (const int buffID : monster.birthbuff) CollectBuff(buffID);
  if (monster.Forcetrigger >= 1) CollectClash();
}

void MonsterPreload::CollectArmourEffect(int effectID) const {
  const auto armour = PreloadRow<ResPAbodyeffectList>(effectID);
  if (!armour) return;
  // This StoryPreload is a new one and does not see the friends or minimap points that a map's
  // survey has noted.
  if (armour->plotBubbleID > 0) StoryPreload(m_collector).CollectPlotBubble(armour->plotBubbleID);
  m_collector.PreWarm(RessType::RT_SkillItem, armour->Crashfx);
  for (const auto& weakness : armour->WeaknessOpen) m_collector.PreWarm(RessType::RT_SkillItem, weakness->Fx);
  m_collector.PreWarm(RessType::RT_SkillItem, armour->WeakCrashfx);
  m_collector.PreLoadSound(armour->WeaknessBreakSound);
  m_collector.PreLoadSound(armour->PAbodyBreakSound);
  CollectBuff(armour->WeaknessBreakBuff);
  for (const auto& crash : armour->CrashEffect) {
    CollectBuff(crash->Buff);
    CollectBuff(crash->attackerBuff);
  }
  for (const int buffID : armour->CrashEndbuff) CollectBuff(buffID);
}

void MonsterPreload::CollectSounds(int soundsID) const {
  const auto sounds = PreloadRow<ResMonsterSoundsList>(soundsID);
  if (!sounds) return;
  // One voice for each copy, but at least one: num 0 gives 1, num 3 gives 3.
  const int voices = std::max(m_use.num, 1);
  for (const auto* hit : {&sounds->hitVoice, &sounds->hitVoice1, &sounds->hitVoice2})
    m_collector.PreLoadSound(*hit, voices);
  // A card of a combined skill gets no death voice.
  if (!m_use.isCombineSkillCard) m_collector.PreLoadSound(sounds->deadvoise, voices);
}

void MonsterPreload::CollectBubbleVoices(int weaponID, const Model& model) const {
  const auto key = PreloadRow<ResBubbleLibraryKeyList>(weaponID);
  if (!key) return;
  // Reported only once the weapon is known to have a row of bubbles.
  PreLoadSys::Instance()->CollectWeaponId(weaponID);
  for (const int libraryID : key->bubbleLibraryID) {
    const auto library = PreloadRow<ResBubbleLibraryList>(libraryID);
    if (!library) continue;
    PreloadBubbleFanfare(m_collector, library->bubbleType);
    for (const auto& line : library->content) m_collector.PreLoadSound(line->Voice);
    // Inside the loop, so portrait and window are requested only if at least one library row
    // exists.
    PreloadTexture(model.cardicon);
    m_collector.PreLoad(RessType::RT_UIView, "BubbleUIView");
  }
}

void MonsterPreload::CollectClash() const {
  m_collector.PreWarm(RessType::RT_MonsterPrefab, "monster_pinzhao_FxNode");
  m_collector.PreWarmAll(RessType::RT_SkillItem, {"fx_pinzhao_01", "fx_pinzhao_01_1", "fx_pinzhao_02"});
  m_collector.PreWarmAll(RessType::RT_Uifx,
                         {"fx_pinzhao_04", "fx_pinzhao_03", "fx_pinzhao_05", "fx_pinzhao_06", "fx_pinzhao_07"});
  PreloadSpecialSound(m_collector, CompetePlay::Shared().m_audioID);
}

void MonsterPreload::CollectBuff(int buffID, int num) const {
  // Ids of 0 or below mean no buff, which lets callers pass table fields unchecked. The collector
  // goes along so that the buff manager can add to the same collection.
  if (buffID > 0) BuffDataMgr::Instance()->PreloadBuff(buffID, num, 0, &m_collector);
}

}  // namespace brelm
