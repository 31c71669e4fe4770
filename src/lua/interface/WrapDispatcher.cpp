#include "actors/components/ActorAttributeComponent.h"
#include "actors/creation/ActorCreators.h"
#include "actors/data/MonsterData.h"
#include "actors/kinds/CardActor.h"
#include "actors/kinds/NPCActor.h"
#include "battle/statistics/CFightInfoSys.h"
#include "battle/teams/BattleTeamMgr.h"
#include "combat/skills/combos/ActorComboComponent.h"
#include "core/settings/Constants.h"
#include "engine/render/shapes/ParticleRenderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/script/ScriptTable.h"
#include "lua/interface/Families.h"
#include "lua/interface/battle/Hero.h"
#include "map/MapDatas.h"
#include "map/MapPoint.h"
#include "schema/map/map_file.h"
#include "schema/tables/monsters.h"
#include "sdk/SDKManager.h"
#include "sdk/account/CAccMgr.h"
#include "tables/TableHelper.h"
#include "tools/GameObjectProfiler.h"
#include "ui/models/Brelm3DUIRendererMgr.h"
#include "view/input/FightInput.h"
#include "view/shaders/ShaderKeywords.h"

/// `LuaCallCS`: many small requests through one table, whose "type" names the request and which takes the answer.
namespace brelm {
namespace {

using RequestTable = const Ptr<ScriptTable>&;

int cardOf(RequestTable request) { return request->get<int>("cardID", 0); }
int64_t playerOf(RequestTable request) { return request->get<int64_t>("rid", 0); }
Ptr<Transform> nodeOf(RequestTable request, const char* key) { return request->get<Ptr<Transform>>(key); }

// ---- Models in windows

void Clear3DUIBgRender(RequestTable request) {
  const Ptr<ScriptTable> nodes = request->findTable("UIRendererTrans");
  if (!nodes) return;
  nodes->each([](const Value& key, const Value& value) {
    const Ptr<Transform> node = dynamic_cast<Transform*>(value.objectOrNull());
    if (key.kind() == Value::Kind::Integer && node) Brelm3DUIRendererMgr::Instance()->ClearUIBgRender1(node);
  });
}

template <auto setBackground>
void SetBackground(RequestTable request) {
  const Ptr<Transform> node = nodeOf(request, "trans");
  const Ptr<ScriptTable> parameters = request->findTable("extraParams");
  if (node && parameters) forwarded<setBackground>(node, parameters);
}

void ChangeSuperWeapon(RequestTable request) {
  if (const Ptr<Transform> node = nodeOf(request, "trans"))
    Brelm3DUIRendererMgr::Instance()->ChangeUISuperWeaponShow(node, request->get<int>("state", 0) > 0);
}

void SetFxGray(RequestTable request) {
  const Ptr<Transform> fx = nodeOf(request, "fx");
  if (!fx) return;
  for (const auto& renderer : fx->object()->componentsInChildren<ParticleRenderer>()) {
    for (const Ptr<Material>& material : renderer->materials()) {
      if (material) material->setKeyword(ShaderKeywords::UseGray_On, request->get<bool>("gray", false));
    }
  }
}

// ---- The battle

template <auto fraction>
void AnswerHealing(RequestTable request) {
  const int card = request->get<int>("cardID");
  request->set("result", truncateTo<int>(forwarded<fraction>(request->get<int64_t>("rid"), card) * 10000));
}

template <auto describe>
void DescribeCard(RequestTable request) {
  forwarded<describe>(cardOf(request), playerOf(request), request);
}

void UpdateTacticCombo(RequestTable request) {
  const CardActor* card = BattleTeamMgr::Instance()->GetCardByCardID(cardOf(request), playerOf(request));
  if (!card || !card->comboComponent) return;
  card->comboComponent->ChangeTacticCombo(request->findTable("comboID"), request->findTable("exSkillID"),
                                          request->findTable("oldExskillID"));
}

void GetSilenceSkill(RequestTable request) {
  if (const auto* attributes = heroPlayer() ? heroAttributes() : nullptr)
    request->set("result", attributes->m_actorStateSnapshot.GetControlLevelsByState(EActorControllState::C_Slience));
}

void BreakBattleCache(RequestTable request) {
  std::string text;
  for (const Ptr<ReqMapItem>& item : MapDatas::Instance()->GetCurrentReqMap()->m_mapItemList) {
    const auto row = typeOf(*item) == PointType::PT_Monster ? TableHelper::GetResMonster(item->m_id) : nullptr;
    if (!row || row->quality < Constants::ELITE_MIN_QULITY) continue;
    // Some modes give the point another monster when they are asked for its level.
    const auto point = make<ReqMapItem>(*item);
    if (const auto data = MonsterCreator::InitMonsterData(point)) text += concat(point->m_id, "=", data->m_maxHP(), ",");
  }
  request->set("breakBattleMonsterListStr", text);
}

void BreakBattleAccount(RequestTable request) {
  const auto& enemies = GameActorMgr::Instance()->GetAllEnemys(&required(hero()));
  if (enemies.empty()) return;
  std::string text;
  for (SceneActor* enemy : enemies) {
    const auto* monster = dynamic_cast<NPCActor*>(enemy);
    if (monster && monster->CheckIsEliteOrBoss() && monster->GetMonsterData()->m_ID > 0)
      text += concat(monster->GetMonsterData()->m_ID, "=", monster->CurrentHP(), ",");
  }
  request->set("breakBattleAliveMonsterHPStr", text);
}

constexpr std::pair<const char*, void (*)(RequestTable)> kRequests[] = {
    {"LoginWakeUpDeal", [](RequestTable) {}},
    {"Test", [](RequestTable request) { request->set("result", "test"); }},
    {"GetOpenID", [](RequestTable request) { request->set("result", SDKManager::GetLoginOpenId()); }},
    {"GameObjectProfiler",
     [](RequestTable request) { guard([&] { GameObjectProfiler::Send(request->get<std::string>("ip")); }); }},
    {"Clear3DUIBgRender", &Clear3DUIBgRender},
    {"SetUIRenderBackground", &SetBackground<&Brelm3DUIRendererMgr::SetUIRenderBackground>},
    {"SetWeaponUIRenderBackground", &SetBackground<&Brelm3DUIRendererMgr::SetWeaponUIRenderBackground>},
    {"GetTacticSkillCastTimes",
     [](RequestTable request) { request->set("result", CFightInfoSys::Instance()->GetTacticSkillCastTimes1()); }},
    {"GetCardHealingValueForPlayer", &AnswerHealing<&CFightInfoSys::GetCardHealingValueForPlayer1>},
    {"GetCardHealingValueFromPlayer", &AnswerHealing<&CFightInfoSys::GetCardHealingValueFromPlayer1>},
    {"GetTacticInfoByCardID", &DescribeCard<&CFightInfoSys::GetTacticInfoByCardID1>},
    {"GetEquipementSkillByCardID", &DescribeCard<&CFightInfoSys::GetEquipementSkillByCardID1>},
    {"UpdateTacticCombo", &UpdateTacticCombo},
    {"GetSilenceSkill", &GetSilenceSkill},
    {"SetFxGray", &SetFxGray},
    {"BreakBattleCache", &BreakBattleCache},
    {"BreakBattleAccount", &BreakBattleAccount},
    {"GetMomentumByRid", [](RequestTable request) { request->set("momentum", CAccMgr::Instance()->m_momentum); }},
    {"GetAllCardFightByRid",
     [](RequestTable request) { request->set("allCardFight", CAccMgr::Instance()->m_allCardFight); }},
    {"ChangeSuperWeapon", &ChangeSuperWeapon},
    {"MainCityChangeSuperWeapon",
     [](RequestTable request) { FightInput::Instance()->MainCityChangeSuperWapon(request->get<int>("state", 0) > 0); }},
};

Ptr<ScriptTable> LuaCallCS(RequestTable request) {
  const std::string type = request->get<std::string>("type");
  for (const auto& [name, answer] : kRequests) {
    if (type == name) answer(request);
  }
  return request;
}

}  // namespace

void registerWrapDispatcher(WrapBuilder& wrapSys) { wrapSys.function("LuaCallCS", &LuaCallCS); }

}  // namespace brelm
