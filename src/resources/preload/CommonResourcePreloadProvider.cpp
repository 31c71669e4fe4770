/*
 * Asks for the assets that do not depend on which monsters a map holds. Each call takes the chat
 * templates and the interface atlas; at game start it ends there. Otherwise fight assets and those
 * of the battle mode follow outside a city, and then, in a city too, the NPC window, a few effects
 * and the voice packs. Map type and ids come from CacheLuaVariable, which must therefore describe
 * the new map before such a call.
 */
#include "resources/preload/CommonResourcePreloadProvider.h"

#include "engine/device/DeviceFacts.h"
#include "lua/CacheLuaVariable.h"
#include "resources/preload/PreloadResourceCollector.h"
#include "resources/textures/TextureManager.h"
#include "schema/tables/audio.h"
#include "schema/tables/scene_triggers.h"
#include "tables/TableLoader.h"
#include "view/audio/AudioButtonExpand.h"

namespace brelm {

void CommonResourcePreloadProvider::Collect(PreloadResourceCollector& collector, const PreloadContext&,
                                            bool isGameStart) {
  // These go in by full path and stay cached for good, unlike the requests below, which name a
  // type and an asset.
  for (const char* path : {"Assets/Morva/Resources/BrelmUI/View/ChatItemUIView.prefab",
                           "Assets/Morva/Resources/BrelmUI/Font/chatFont.prefab"})
    collector.Collect2PreLoad(path, CacheType::Permanent);
  TextureManager::Instance()->PreloadUIAtlas();
  // What follows depends on the current map.
  if (isGameStart) return;

  if (!CacheLuaVariable::GetMapTypeState(MapKind::CITY)) {
    CollectFight(collector);
    CollectBattleMode(collector);
  }
  collector.PreLoad(RessType::RT_UIView, "NPCActionUIWindow");
  collector.PreLoad(RessType::RT_SkillItem, "fx_SelectNPC_01");
  collector.PreWarm(RessType::RT_SkillItem, "fx_run_smoke", 2);
  CollectVoicePacks(collector);
}

void CommonResourcePreloadProvider::CollectFight(PreloadResourceCollector& collector) {
  using enum RessType;
  collector.PreLoadAll(RT_MapElement, {"arrow1", "arrow2"});
  collector.PreLoad(RT_Uifx, "fx_lock_quan");
  collector.PreLoadAll(RT_SkillItem, {"fx_skill01_dun_jihuo", "fx_skill01_zhen_xifu", "fx_skill01_tu_mingzhong",
                                      "fx_skill01_po_mingzhong", "fx_huanjue_01"});
  for (const char* sound : {"otherevent/block", "otherevent/jipao", "otherevent/kalvoren_fill", "otherevent/item_get",
                            "otherevent/huanhusheng", "plotvoice/huanhusheng", "atmosphere/battlenoisy"})
    collector.PreLoadSound(sound);
  collector.PreLoadSound("otherevent/jipao", 2);

  collector.PreWarmAll(RT_UIItem, {"PlayerDamageLabel", "DamagePopupNode"});
  // Takes a count of its own, 45, while the labels in the line above share the default of
  // PreWarmAll.
  collector.PreWarm(RT_UIItem, "DamageLabel", 45);
  collector.PreWarmAll(RT_SkillItem,
                       {"fx_gedang", "fx_blockbreak", "fx_bossbreak", "fx_lianjichuxian_jineng", "fx_lianjichuxian",
                        "fx_huanrenqiangdiao", "fx_jinengfankui", "fx_huanrenlengque", "fx_jineng_lengque"});
  collector.PreWarmAll(RT_Uifx, {"fxui_skillcombo_01", "fx_jinengfankui_B", "fx_jinengfankui_peerless", "fx_ExRoot",
                                 "fx_dianji_fankui_lingxing", "fx_castcombo", "fx_EXSkill_UI", "fx_fuben_ms_guang",
                                 "mainTask", "fx_fuben_renwus_guang"});
  collector.PreWarmAll(RT_SkillItem, {"fx_husongmubiao", "fx_weicheng_zhiyin_01"});
}

void CommonResourcePreloadProvider::CollectBattleMode(PreloadResourceCollector& collector) {
  const CacheLuaVariable& map = CacheLuaVariable::Shared();
  const Ptr<TableLoader> tables = TableLoader::Instance();
  const bool isDungeon = CacheLuaVariable::GetMapTypeState(MapKind::SINGLEDUNGEON);
  // A single dungeon finds its guide row by the table id of the map, other maps by the map id.
  if (tables->GetEntry<ResBattleGuideList>(isDungeon ? map.m_currentMapTableId : map.m_currentMapId))
    collector.PreLoad(RessType::RT_UIView, "InvadingenemyWindow");
  if (CacheLuaVariable::GetMapTypeState(MapKind::WORLDBOSS))
    collector.PreLoad(RessType::RT_UIView, "SuperPlusTipsUIWindow");
  // Any hero may turn up in this mode, and phones are slow to read a table's part in the middle of a fight.
  if (DeviceFacts::current().platform == Platform::Android && CacheLuaVariable::GetMapTypeState(MapKind::BAIHUA)) {
    for (const char* table :
         {"ResDamageList", "ResSkillDisplayList", "ResSkillList", "ResBuffList", "ResBuffEffectList", "ResComBoList"})
      tables->LoadFullConfig(table);
    // ResBuffList is read by both sides, so it is loaded in the loop above and once more for Lua.
    tables->LoadFullConfigForLua("ResBuffList");
  }
}

void CommonResourcePreloadProvider::CollectVoicePacks(PreloadResourceCollector& collector) {
  const int ground = AudioButtonExpand::GetLevelConfigDefault(CacheLuaVariable::Shared().m_currentMapId);
  // The ground is an index into each pack's sounds. With three sounds, ground 2 takes the last one
  // and ground 3 skips the pack; a negative ground skips all packs.
  for (const auto& pack : TableLoader::Instance()->GetTable<ResVoicePackList>())
    if (ground >= 0 && ground < pack->voiceForNum.count()) collector.PreLoadSound(pack->voiceForNum[ground]);
}

}  // namespace brelm
