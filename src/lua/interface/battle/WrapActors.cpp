#include <limits>

#include "actors/components/ActorAttributeComponent.h"
#include "actors/data/MonsterCreatureTemplateMgr.h"
#include "actors/data/MonsterData.h"
#include "actors/kinds/CardActor.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/model/ActorMainModelComponent.h"
#include "actors/states/MoveState.h"
#include "actors/states/StateEvents.h"
#include "battle/teams/BattleTeamMgr.h"
#include "combat/buffs/ActorBuffAddEvent.h"
#include "combat/buffs/ActorBuffComponent.h"
#include "combat/buffs/BuffBaseData.h"
#include "combat/skills/timeline/ActorFightLogicComponent.h"
#include "engine/render/Camera.h"
#include "engine/script/ScriptTable.h"
#include "engine/ui/widgets/UiSprite.h"
#include "lua/interface/Families.h"
#include "lua/interface/battle/Hero.h"
#include "ui/BaseUITools.h"

/// Finding actors, and reading and setting how they stand: place, health, state, buffs.
namespace brelm {
namespace {

using SomeActor = const Ptr<SceneActor>&;

// ---- Lookup and position

bool hasBuff(const SceneActor* actor, int buffID) {
  return actor && actor->buffComponent && actor->buffComponent->Constains(buffID);
}

SceneActor* GetActorByBuffID(int buffID) {
  for (SceneActor* actor : GameActorMgr::Instance()->GetAllActors()) {
    if (hasBuff(actor, buffID)) return actor;
  }
  return nullptr;
}

Ptr<Transform> GetActorRootNodeTransform(int monsterID) {
  const auto& actors = GameActorMgr::Instance()->GetActorsByMonsterID(monsterID);
  return actors.empty() ? nullptr : actors[0]->viewComponent->m_mainModelComponent->GetTrans("Root_node");
}

Vector3 GetPlayerPosByRid(int64_t rid) {
  constexpr float kNowhere = std::numeric_limits<float>::infinity();
  const BaseSceneActor* actor = GameActorMgr::Instance()->GetActorByID(rid);
  return actor ? actor->GetPosition() : Vector3(kNowhere, kNowhere, kNowhere);
}

Vector3 HeroWorldToScreenPos() {
  return BaseUITools::WorldToScreenPos(GameActorMgr::Instance()->GetControlActorViewPos());
}

void registerLookups(WrapBuilder& wrapSys) {
  wrapSys.function("GameActorManager_GetActorByID", &sceneActorOf)
      .function(
          "GetActorMonsterData", +[](SceneActor* actor) { return actor ? actor->GetMonsterData() : nullptr; })
      .function(
          "GetActorIsCardActor", +[](SceneActor* actor) { return dynamic_cast<CardActor*>(actor) != nullptr; })
      .function("GetActorByBuffID", &GetActorByBuffID)
      .function("GetActorRoot", forwarded<&GameActorMgr::GetActorParentRootByType>)
      .function("GetActorRootNodeTransform", &GetActorRootNodeTransform)
      .function(
          "GetPlayerPos", +[] { return hero() ? hero()->GetPosition() : Vector3::zero; })
      .function("GetPlayerPosByRid", &GetPlayerPosByRid)
      .function("BaseUITools_HeroWorldToScreenPos", &HeroWorldToScreenPos)
      .function(
          "GetDesVec", +[](SomeActor a, SomeActor b) { return a->GetPosition() - b->GetPosition(); })
      .function(
          "GetActorPosition",
          +[](SomeActor actor) { return actor->attributeComponent ? actor->attributeComponent->m_position : 0; });
}

// ---- Health and attributes

float GetActorCurrentHp(SomeActor actor) { return static_cast<float>(actor->GetCreatureData()->m_currentHP()); }
float GetActorMaxHp(SomeActor actor) { return actor->GetCreatureData()->m_maxHP().scalar(); }
float GetActorHpPercent(SomeActor actor) {
  return actor->GetCreatureData() ? GetActorCurrentHp(actor) / GetActorMaxHp(actor) : 0;
}

double GetActorOrignalAttrributeByID(SomeActor actor, int serverID) {
  const auto* attribute = MonsterCreatureTemplateMgr::Instance()->GetAttributeTypeMapData(serverID);
  if (!actor->GetMonsterData() || !attribute) return 0;
  const VInt value =
      actor->GetMonsterData()->GetAttributeValue(attribute->m_attribType, CreatureAttributeValueType::Original);
  // Not `scalarD`, which would show 2000 as 1999.99995.
  return static_cast<double>(value.i) / 10000;
}

/// A chart of attributes, as quads that the sprite draws in place of its own.
void DrawAttrMap(const Ptr<ScriptTable>& points, const Ptr<ScriptTable>& corners, const Ptr<ScriptTable>& colors,
                 const Ptr<UiSprite>& sprite) {
  const List<Vector2> vertices = countedData<Vector2>(points);
  if (vertices.empty() || !sprite) return;
  List<int> indexes;
  for (const int number : countedData<int>(corners)) indexes.add(number - 1);
  if (indexes.empty() || indexes.count() % 4 != 0) return;
  List<Color> tints;
  for (const Vector4& color : countedData<Vector4>(colors)) tints.add({color.x, color.y, color.z, color.w});
  sprite->setShape(vertices, indexes, tints);
}

void registerHealth(WrapBuilder& wrapSys) {
  wrapSys.function(
             "GetSceneActorHPRatio", +[](SceneActor* actor) { return actor ? actor->HPRatio().scalar() : 0.f; })
      .function("GetActorHpPercent", &GetActorHpPercent)
      .function("GetActorCurrentHp", &GetActorCurrentHp)
      .function("GetActorMaxHp", &GetActorMaxHp)
      .function("GetActorOrignalAttrributeByID", &GetActorOrignalAttrributeByID)
      .function("DrawAttrMap", &DrawAttrMap);
}

// ---- State

bool ActorIsInDeadState(const Value& who) {
  const SceneActor* actor = named(who, hero());
  return actor && actor->ActiveState() && actor->ActiveState()->GetStateType() == ActorStateType::Dead;
}
bool CheckIsFullSpeedMove() {
  return heroAttributes() && heroAttributes()->m_moveData.m_moveType() == EMoveType::FullSpeedRun;
}
bool PlayerIsNav() {
  const MoveState* moving = MoveState::Of(hero());
  return moving && moving->IsInNavigation();
}

void SetActorIdealState(const Value& who) {
  SceneActor* actor = named(who, hero());
  if (actor) actor->TryChangeState(IdleEvent());
}

void stopHeroAttack(AttackClearing how) {
  how.isForceIdle = how.clearAll = how.clearAllFX = true;
  if (hero() && hero()->fightLogicComponent) hero()->fightLogicComponent->ClearAttack(how);
}
void ClearPlayerAttack() {
  stopHeroAttack({.revertConsume = false});
  EventSys::AddEventNow(EEventType::CameraReset);
}

void SetHeroInvincible(bool isInvincible, const Value& who) {
  const SceneActor* actor = named(who, heroPlayer());
  if (actor && actor->attributeComponent) actor->attributeComponent->SetIsInvincible(isInvincible);
}
void SetActorHpProtect(int monsterID, int minHP) {
  for (SceneActor* actor : GameActorMgr::Instance()->GetActorsByMonsterID(monsterID))
    actor->attributeComponent->SetMinHP(minHP);
}

void registerStates(WrapBuilder& wrapSys) {
  wrapSys.function("ActorIsInDeadState", &ActorIsInDeadState)
      .function(
          "isDamageState", +[] { return heroPlayer() && heroPlayer()->StateType == ActorStateType::Damage; })
      .function("CheckIsFullSpeedMove", &CheckIsFullSpeedMove)
      .function("PlayerIsNav", &PlayerIsNav)
      .function(
          "IsHeroInNavigation", +[] { return heroAttributes() && heroAttributes()->IsNav(); })
      .staticProperty(
          "GameRoot_GameTime", +[] { return GameActorMgr::m_fActorTime().scalarD(); })
      .function("GameActorManager_ResetState", forwarded<&GameActorMgr::ResetStateControlActor>)
      .function("SetActorIdealState", &SetActorIdealState)
      .function(
          "SetPlayerIdleForce", +[] { stopHeroAttack({.revertConsume = true}); })
      .function("ClearPlayerAttack", &ClearPlayerAttack)
      .function("SetHeroInvincible", &SetHeroInvincible)
      .function("SetActorHpProtect", &SetActorHpProtect)
      // Scripts still call it.
      .function("PromoteHeroPower", +[] {});
}

// ---- Buffs

void addBuff(SceneActor* target, int buffID) {
  if (target) target->HandleAddTargetBuff({.m_targetActor = target, .m_buffId = buffID});
}
void AddBuffToTarget(int buffID, const Value& who, int cardID) {
  addBuff(named(who, BattleTeamMgr::Instance()->GetCardByCardID(cardID)), buffID);
}
void RemoveBuffByTarget(int buffID, SceneActor* actor) {
  if (actor) actor->HanleRemoveBuff(buffID);
}

Value GetActorBuffData(SceneActor* actor) {
  const ActorBuffComponent* buffs = actor ? actor->buffComponent.get() : nullptr;
  return buffs ? Value(make<SharedList<Ptr<BuffBaseData>>>(buffs, buffs->BuffBaseDataList())) : Value();
}
Value GetCurrentTargetBossBuffList() {
  const SceneActor* boss = GameActorMgr::Instance()->CurrentTargetBoss();
  return boss && boss->buffComponent ? toValue(boss->buffComponent->BuffBaseDataList()) : Value();
}

void registerBuffs(WrapBuilder& wrapSys) {
  wrapSys.function("AddBuffToTarget", &AddBuffToTarget)
      .function(
          "AddBuffBySerialId", +[](int64_t serialID, int buffID) { addBuff(sceneActorOf(serialID), buffID); })
      .function("RemoveBuffByTarget", &RemoveBuffByTarget)
      .function(
          "CheckCardActorHasBuff",
          +[](SceneActor* actor, int buffID) { return hasBuff(dynamic_cast<CardActor*>(actor), buffID); })
      .function(
          "CheckHeroHasBuff", +[](int buffID) { return hasBuff(heroPlayer(), buffID); })
      .function("GetActorBuffData", &GetActorBuffData)
      .function("GetCurrentTargetBossBuffList", &GetCurrentTargetBossBuffList);
}

}  // namespace

void registerWrapActors(WrapBuilder& wrapSys) {
  registerLookups(wrapSys);
  registerHealth(wrapSys);
  registerStates(wrapSys);
  registerBuffs(wrapSys);
}

}  // namespace brelm
