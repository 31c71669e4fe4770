// How BattleContextMgr decides the level and difficulty of a map's monsters.
#include "battle/Fight.h"
#include "battle/teams/BattleContextMgr.h"
#include "engine/base/SharedLogic.h"
#include "lua/calls/Ask.h"
#include "lua/calls/BossCalls.h"
#include "lua/calls/TeamPveCalls.h"
#include "map/SceneDataCenter.h"
#include "schema/map/map_file.h"
#include "schema/tables/maps.h"

namespace brelm {

namespace {

constexpr int kTrialDifficultyConstant = 2180007;
constexpr int kLoadDropTreasure = 3, kLoadRakaiMettle = 4;

/// Each source overwrites what it knows and leaves the rest.
struct MonsterStrength {
  ReqMapItem* item;
  int level = 1, difficult = 1;

  void Set(int newLevel, int newDifficult) { *this = {item, newLevel, newDifficult}; }
  void SetMonster(int id) const {
    if (item) item->m_id = id;
  }
  void FromItem() {
    if (item && item->m_level > 0) level = item->m_level;
  }
  void FromMap() {
    if (const auto map = Fight::Actors().sceneDataCenter->GetCurrentMap()) Set(map->monsterlevel, map->difficult);
  }
  void FromScript(const LuaName& system, const LuaName& function, const char* levelKey, const char* difficultKey) {
    if (const auto table = CSCallLua::AskTable<CLuaDelegates::ltb_o>(system, function))
      Set(table->get<int>(levelKey, level), table->get<int>(difficultKey, difficult));
  }
  /// The point leaves it to the scripts what stands there.
  void FromItemsScript() {
    const auto loaded = CSCallLua::GetLoadMonsterDataFromLua(item->LoadTypeForLua, item->LuaLoadParams);
    if (loaded.monsterId > 0) item->m_id = loaded.monsterId;
    if (loaded.uid > 0) item->m_uid = loaded.uid;
    if (loaded.level > 0) item->m_level = level = loaded.level;
    if (loaded.difficult > 0) difficult = loaded.difficult;
  }
  void FromLoader(int kind) {
    const auto loaded = CSCallLua::GetLoadMonsterDataFromLua(kind, {item ? item->m_id : -1, item ? item->m_uid : -1});
    Set(std::max(loaded.level, 1), std::max(loaded.difficult, 1));
  }
  void FromTrial() {
    const auto basic = Fight::Row<ResScenarioBasicList>(*make<ResScenarioID>(Fight::Map().m_currentMapTableId, 1));
    if (const auto race = basic ? Fight::Row<ResScenarioraceList>(basic->raceid) : nullptr) level = race->monsterlevel;
    difficult = ConstantsData::GetIntValue(kTrialDifficultyConstant);
  }
  void FromScenario() {
    if (Fight::Map().m_scenarioEventMonsterLevel >= 1) {
      level = Fight::Map().m_scenarioEventMonsterLevel;
    } else if (const auto scenario = Fight::Actors().sceneDataCenter->GetCurrentMapResScenario()) {
      level = scenario->monsterlevel;
    }
    difficult = Fight::Map().m_currentMapDiff;
  }
  void FromItemAndMap() {
    FromItem();
    FromMap();
  }
};

struct StrengthRule {
  std::variant<FightType, MapKind> mode;
  void (*decide)(MonsterStrength&);

  bool Applies() const {
    const FightType* type = std::get_if<FightType>(&mode);
    return type ? Fight::Type() == *type : isOnMap(std::get<MapKind>(mode));
  }
};

/// The first that applies counts.
constexpr StrengthRule kStrengthRules[] = {
    {FightType::TYPE_Fuben, [](MonsterStrength& s) { Fight::Map().m_isFuBenTrial ? s.FromTrial() : s.FromScenario(); }},
    {MapKind::EXPERIENCEFIGHT, [](MonsterStrength& s) { s.FromMap(); }},
    {MapKind::STORM,
     [](MonsterStrength& s) {
       const auto storm = CSCallLua::StormSys_GetStormMonsterDifficultData();
       s.Set(storm.monsterLevel, storm.difficult);
     }},
    {MapKind::BAIHUA,
     [](MonsterStrength& s) {
       if (const auto data = CSCallLua::GetBaiHuaMonsterData(); data && data->count() >= 2)
         s.Set((*data)[0], (*data)[1]);
     }},
    {MapKind::BREAK_BATTLE,
     [](MonsterStrength& s) { s.FromScript("BreakBattleSys", "GetCurLevelCfg", "monsterlevel", "monsterdifficult"); }},
    {FightType::TYPE_RakaiMettle, [](MonsterStrength& s) { s.FromLoader(kLoadRakaiMettle); }},
    {FightType::TYPE_DropTreasure, [](MonsterStrength& s) { s.FromLoader(kLoadDropTreasure); }},
    {FightType::TYPE_Greatsecret,
     [](MonsterStrength& s) {
       const auto secret = CSCallLua::GetCurGreatsecretData();
       s.Set(secret.monsterLevel, secret.difficult);
     }},
    {FightType::TYPE_GuildBoss,
     [](MonsterStrength& s) {
       const auto boss = CSCallLua::GuildBossSystem_GetCurBossInfo();
       s.Set(boss.level, boss.difficult);
     }},
    {FightType::TYPE_WorldBoss,
     [](MonsterStrength& s) {
       const auto boss = CSCallLua::GetWorldBossDifficultData();
       s.Set(boss.level, boss.difficult);
       s.SetMonster(boss.monsterId);
     }},
    {FightType::TYPE_SevenDay, [](MonsterStrength& s) { s.FromMap(); }},
    {FightType::TYPE_TeamPVEMijing,
     [](MonsterStrength& s) {
       s.FromMap();
       const auto realm = CSCallLua::TeamMysterySys_GetCurMonsterlevel();
       s.Set(realm.level > 0 ? realm.level : s.level, realm.difficult > 0 ? realm.difficult : s.difficult);
     }},
    {FightType::TYPE_RogueLikeBattle,
     [](MonsterStrength& s) {
       s.FromMap();
       s.level = CSCallLua::GetCurrentRogueLikeMonsterLevel();
     }},
    {FightType::TYPE_FubenTeach, [](MonsterStrength& s) { s.FromItemAndMap(); }},
    {MapKind::CARDCOMPETE,
     [](MonsterStrength& s) {
       s.FromMap();
       s.level = CSCallLua::GetCurrentBossRoomLevel();
       s.SetMonster(CSCallLua::GetCurrentBossRoomBossId());
     }},
    {MapKind::XUNLEI,
     [](MonsterStrength& s) { s.FromScript("XunleiSystem", "GetCurLevelCfg", "monsterlevel", "monsterdifficult"); }},
    {MapKind::CARDROLE_BATTLE, [](MonsterStrength& s) { s.FromItemAndMap(); }},
    {MapKind::SEASON_BIOGRAPHY_BATTLE,
     [](MonsterStrength& s) {
       s.FromItemAndMap();
       s.FromScript("SeasonBiographySys", "GetCurMonsterLevelCfg", "monsterLevel", "difficult");
     }},
};

}  // namespace

void BattleContextMgr::GetMonsterLevelAndDifficult(const Ptr<ReqMapItem>& item, int& level, int& difficult) const {
  const SharedLogic::ToldToAll byTheServer;
  MonsterStrength strength{item.get()};
  if (item && item->LoadFromLua) strength.FromItemsScript();
  const auto rule = std::ranges::find_if(kStrengthRules, &StrengthRule::Applies);
  rule == std::end(kStrengthRules) ? strength.FromItem() : rule->decide(strength);
  level = strength.level;
  difficult = strength.difficult;
}

}  // namespace brelm
