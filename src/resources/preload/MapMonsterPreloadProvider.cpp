/*
 * Walks the points of a map and asks for what its monsters, NPCs, triggers and drops will show.
 * Collect makes a fresh Survey, whose Run works in two passes: visiting the points requests some
 * icons at once and notes monsters, triggers, friends and minimap points, and the notes are then
 * worked through. Models, weapons and fight assets of a monster are left to MonsterPreload,
 * stories and guides to StoryPreload. Without a map set, nothing is collected.
 */
#include "resources/preload/MapMonsterPreloadProvider.h"

#include "actors/GameActorMgr.h"
#include "actors/creation/ActorCreators.h"
#include "battle/teams/BattleContextMgr.h"
#include "combat/buffs/BuffDataMgr.h"
#include "core/settings/Constants.h"
#include "core/settings/ConstantsData.h"
#include "lua/CacheLuaVariable.h"
#include "lua/calls/ScenarioCalls.h"
#include "map/MapPoint.h"
#include "map/SceneDataCenter.h"
#include "resources/ResourceMgr.h"
#include "resources/ResourcePathConst.h"
#include "resources/loaders/TextureLoaderManager.h"
#include "resources/preload/MonsterPreload.h"
#include "resources/preload/PreloadRows.h"
#include "resources/preload/StoryPreload.h"
#include "schema/tables/cards.h"
#include "schema/tables/maps.h"
#include "schema/tables/models.h"
#include "schema/tables/npcs.h"
#include "tables/TableHelper.h"
#include "view/quality/QualitySys.h"

namespace brelm {

// Holds what the points have yielded so far, so one object serves one Run. It only borrows the
// collector, which has to outlive it.
class MapMonsterPreloadProvider::Survey {
 public:
  explicit Survey(PreloadResourceCollector& collector) : m_collector(collector), m_story(collector) {}

  void Run(const ReqMap& map) {
    for (const auto& point : map.m_mapItemList)
      if (point) VisitPoint(point);
    // Triggers wait until all points are visited, because only then does m_story have its full
    // list of friends and minimap points.
    for (const int triggerID : m_triggers) m_story.CollectTrigger(triggerID);
    CollectDrops(CSCallLua::ScenarioSys_GetDropList());

    const bool inCity = CacheLuaVariable::GetMapTypeState(MapKind::MAINCITY);
    // In the main city the fight assets are left out, as are the guides, lent cards and fight
    // effects further down.
    const MonsterPreload monsters(m_collector,
                                  {.collectFightRes = !inCity, .needBubbleVoice = true, .needLowFx = true});
    for (const auto& [monsterID, level] : m_levels) {
      monsters.CollectMonster(monsterID, level);
      const auto monster = PreloadRow<ResMonsterList>(monsterID);
      // No test for null is needed: an id enters m_levels only through Meet, which has already
      // found its row.
      LoadImpostor(*monster);
      CollectHeadItems(*monster);
    }
    m_collector.PreWarm(RT_UIItem, "TopNameUIView", inCity ? 20 : 50);
    if (!inCity) {
      m_story.CollectFightGuides(CacheLuaVariable::Shared().m_currentMapId);
      CollectLentCards();
      CollectFightEffects();
    }
    CollectBattleMode();
  }

 private:
  using enum RessType;

  // The threshold itself counts as elite.
  static bool IsElite(const ResMonster& monster) { return monster.quality >= Constants::ELITE_MIN_QULITY; }

  void VisitPoint(const Ptr<ReqMapItem>& point) {
    switch (typeOf(*point)) {
      case PointType::PT_Monster:
        return VisitMonsterPoint(point);
      case PointType::PT_Player:
        return m_collector.PreLoad(RT_UIItem, "SmallMe");
      case PointType::PT_NPC:
        return VisitNpcPoint(*point);
      case PointType::SceneTriggerId:
        return m_triggers.add(point->m_triggerId);
      case PointType::PT_MiniMapPoint:
        // The first point with an id is kept; later ones with the same id are ignored.
        if (!m_story.miniMapPoints.contains(point->m_id)) m_story.miniMapPoints[point->m_id] = point;
        return;
      default:
        return;
    }
  }

  /// The row of a monster that is met for the first time.
  Ptr<ResMonster> Meet(int monsterID) {
    // A monster already met gives none, just like a missing row, so callers do their work once per
    // id. Three points with the same monster yield its row once and then none twice.
    const auto monster = m_levels.contains(monsterID) ? nullptr : PreloadRow<ResMonsterList>(monsterID);
    if (!monster) return nullptr;
    // Marks the monster as met. MeetFighter replaces the 0 with the real level; a monster first
    // met at an NPC point keeps it, and MonsterPreload then skips its armour effects.
    m_levels[monsterID] = 0;
    if (monster->team == kFriendlyTeam) m_story.friends.add(monsterID);
    return monster;
  }

  void VisitMonsterPoint(const Ptr<ReqMapItem>& point) {
    MeetFighter(point);
    if (!point->IsAddMemElite) return;
    if (!point->m_customInts.empty()) {
      // The elite that joins later has no point of its own. One is made with the type of this
      // point and the first custom number as its monster id, which leaves the map's own point
      // untouched.
      const auto reinforcement = make<ReqMapItem>();
      reinforcement->m_pointType = point->m_pointType;
      reinforcement->m_id = point->m_customInts[0];
      MeetFighter(reinforcement);
    }
    m_collector.PreLoad(RT_MapElement, "fx_zengyuan");
  }

  void MeetFighter(const Ptr<ReqMapItem>& point) {
    // Some modes give the point another monster when they are asked for its level.
    const int monsterID = point->m_id;
    const auto monster = Meet(monsterID);
    if (!monster) return;
    if (monster->team != kFriendlyTeam)
      m_collector.PreLoad(RT_UIItem, IsElite(*monster) ? "enemyNPCMini" : "enemySoldiers");
    int level = 0, difficulty = 0;
    BattleContextMgr::Instance()->GetMonsterLevelAndDifficult(point, level, difficulty);
    m_levels[monsterID] = level;
    // The results of this lookup and the next are dropped; the calls are made for the lookups
    // themselves, with the level and difficulty just filled in.
    TableHelper::GetResLevelFunction(level);
    if (const auto attributes = PreloadRow<ResMonsterAttrList>(monster->monsterAttrID))
      TableHelper::GetResMonsterModel(level, attributes->modelQuality, difficulty);
  }

  // The point carries two ids: m_id is the monster that stands there, m_npcID the row of its talk.
  // Without the second, only the small icon is requested; without talk content, the talk window
  // and story are left out.
  void VisitNpcPoint(const ReqMapItem& point) {
    if (const auto monster = Meet(point.m_id))
      m_collector.PreLoad(RT_UIItem, monster->team == kFriendlyTeam ? "myNPCMini" : "enemyNPCMini");
    if (point.m_npcID < 1) return;
    m_collector.PreLoad(RT_UIView, "NPCActionUIWindow");
    m_collector.PreLoad(RT_SkillItem, "fx_SelectNPC_01");
    const auto npc = PreloadRow<ResNPCList>(point.m_npcID);
    if (!npc || npc->talkContent < 1) return;
    m_collector.PreLoad(RT_UIView, "NPCTalkUIWindow");
    m_collector.PreLoad(RT_MapElement, "HeadTipItem");
    m_story.CollectStory(npc->talkContent);
  }

  // The ids come from Lua and are not entered in m_levels. These monsters therefore get model,
  // drops and buffs here, but no level and no items above the head.
  void CollectDrops(const List<int>& monsterIDs) {
    if (monsterIDs.empty()) return;
    m_collector.PreLoad(RT_Uifx, "cardSoulItem");
    m_collector.PreLoad(RT_UIView, "HintUIWindow");
    m_collector.PreLoad(RT_UIItem, "hint_prefab");
    for (const int monsterID : monsterIDs) {
      const auto monster = PreloadRow<ResMonsterList>(monsterID);
      if (!monster) continue;
      if (const auto model = PreloadModelRow(monsterID))
        m_collector.Collect2PreLoad(QualitySys::ModifyResourceWithoutSuffixPathByQualitySet(
            QualityType::PlayerQuality, ResourceMgr::GetRessTypePathWithoutSuffix(RT_MonsterPrefab, model->modelPath),
            true));
      if (const auto output = PreloadRow<ResMonsterOutputList>(monster->monsterOutputID)) CollectOutput(*output);
      for (const int buffID : monster->BuffId) BuffDataMgr::Instance()->PreloadBuff(buffID, 1);
    }
  }

  void CollectOutput(const ResMonsterOutput& output) {
    for (const auto& item : output.dropItem) {
      if (item->ID <= 0) continue;
      const bool isSoul = DropCreator::IsSoulDrop(item->ID);
      // The name is put together from the drop's id. If GetFxToFromId gives "x", a soul asks for
      // "fx_diaoluo_buff_x" and any other drop for "fx_diaoluo_buff_x_item".
      m_collector.PreLoad(RT_SkillItem,
                          concat("fx_diaoluo_buff_", DropCreator::GetFxToFromId(item->ID), isSoul ? "" : "_item"));
      if (const auto soul = isSoul ? PreloadRow<ResCardWarSoulList>(item->ID) : nullptr) PreloadTexture(soul->icon);
    }
    // The effect is needed only if the drop's end time lies beyond the fly delay.
    if (output.disappearEndTime > ConstantsData::GetValue(EnumConstants::Drop_FlyDelay))
      m_collector.PreLoad(RT_SkillItem, "fx_diaoluo_zidongshiqu");
  }

  // Goes straight to the texture loader with no callback, so the collector does not know of this
  // texture. A missing battle row or impostor means there is nothing to load.
  static void LoadImpostor(const ResMonster& monster) {
    const auto battle = PreloadRow<ResMonsterBattleList>(monster.monsterBattleID);
    if (const auto impostor = battle ? TableHelper::GetResImpostor(battle->ImpostorID) : nullptr)
      TextureLoaderManager::Instance()->LoadTextureAsync(
          concat(ResourcePathConst::COMMON_TEXTURE_PATH, impostor->AnimaTexture.str()), nullptr, nullptr,
          JobPriority::UI_Normal);
  }

  // Picks the name and health bar. The arena takes one bar by side alone. Elsewhere absolute
  // health is tested first, so it wins even over a granary's own bar. A friendly elite gets
  // TopNameNpcNameItem and TopNameHpFriendNormalItem; an enemy elite without absolute health gets
  // TopNameBossNameItem and TopNameHpEliteItem; a friendly granary never gets a name item.
  void CollectHeadItems(const ResMonster& monster) {
    constexpr int kGranaryModel = 32;
    const bool isFriend = monster.team == kFriendlyTeam;
    if (CacheLuaVariable::GetMapTypeState(MapKind::ARENA))
      return m_collector.PreLoad(RT_UIItem, isFriend ? "TopNameHpNormalFriendItem" : "TopNameHpNormalItem");

    const auto model = PreloadModelRow(monster.ID);
    const bool isGranary = isFriend && model && model->type == kGranaryModel;
    if (IsElite(monster) && !isGranary)
      m_collector.PreLoad(RT_UIItem, isFriend ? "TopNameNpcNameItem" : "TopNameBossNameItem");
    const auto attributes = PreloadRow<ResMonsterAttrList>(monster.monsterAttrID);
    if ((attributes && attributes->absoluteHp > 0) || (isFriend && !isGranary))
      m_collector.PreLoad(RT_UIItem, "TopNameHpFriendNormalItem");
    else if (isGranary)
      m_collector.PreLoad(RT_UIItem, "TopNameHpGrainItem");
    else
      m_collector.PreLoad(RT_UIItem, IsElite(monster) ? "TopNameHpEliteItem" : "TopNameHpNormalItem");
  }

  /// The heroes that a scenario puts in place of the player's own.
  void CollectLentCards() {
    constexpr int kScenarioWithGuest = 1010202;
    // isMyPlayer lets the hero's bubble voices through whatever team its row names.
    const MonsterPreload hero(m_collector,
                              {.isMyPlayer = true, .num = 0, .isPlayerModel = true, .needBubbleVoice = true});
    const auto collect = [&](int cardID) {
      const auto card = PreloadRow<ResCardStateList>(cardID);
      if (!card) return;
      hero.CollectMonster(card->monsterID);
      PreloadTexture(card->cg);
    };
    const Ptr<SceneDataCenter> rows = GameActorMgr::Instance()->sceneDataCenter;
    // No scene data or no scenario means that no hero is exchanged.
    if (const auto scenario = rows ? rows->GetCurrentMapResScenario() : nullptr)
      for (const auto& exchange : scenario->exchange) collect(exchange->Hero);
    // This map adds a guest, whose card id stands in the constants, on top of any exchanged
    // heroes.
    if (CacheLuaVariable::Shared().m_currentMapTableId == kScenarioWithGuest)
      collect(static_cast<int>(ConstantsData::GetValue(EnumConstants::WarmWine_GuestCard)));
  }

  void CollectFightEffects() {
    constexpr int kFirstTunedEffect = 2007160, kLastTunedEffect = 2007163;
    for (const char* shape : kWarningShapes) m_collector.PreLoad(RT_MapElement, shape);
    m_collector.PreLoad(RT_Uifx, "fx_ruodian_screen");
    // Both ends are included, so four effect names are read from the constants.
    for (int id = kFirstTunedEffect; id <= kLastTunedEffect; ++id)
      m_collector.PreLoad(RT_SkillItem, ConstantsData::GetStringSymbol(id));
  }

  // At most one branch applies. The rogue-like monster is named by a constant and does not pass
  // through m_levels, so it gets no items above the head; a storm warms 120 soldier icons.
  void CollectBattleMode() {
    constexpr int kRogueLikeMonster = 2182701, kStormSoldiers = 120;
    if (CacheLuaVariable::GetMapTypeState(MapKind::ROGUELIKEBATTLE))
      MonsterPreload(m_collector, {.collectFightRes = false, .needLowFx = true})
          .CollectMonster(ConstantsData::GetIntValue(kRogueLikeMonster));
    else if (CacheLuaVariable::GetMapTypeState(MapKind::STORM))
      m_collector.PreWarm(RT_UIItem, "enemySoldiers", kStormSoldiers);
  }

  PreloadResourceCollector& m_collector;
  StoryPreload m_story;
  /// Of each monster, at the first of its points.
  OrderedMap<int, int> m_levels;
  // Filled during the walk over the points and read only after it.
  List<int> m_triggers;
};

void MapMonsterPreloadProvider::Collect(PreloadResourceCollector& collector, const PreloadContext&, bool) {
  // A new Survey each time, so nothing met on one map carries over to the next. m_reqMap itself
  // stays until SetReqMap replaces it.
  if (m_reqMap) Survey(collector).Run(*m_reqMap);
}

}  // namespace brelm
