// Choosing and testing the target, signs and alarms.
#include "actors/GameActorMgr.h"
#include "actors/LockStepRoles.h"
#include "actors/data/CollectionData.h"
#include "actors/data/MonsterData.h"
#include "actors/kinds/CardActor.h"
#include "actors/kinds/CollectionActor.h"
#include "ai/AiConstants.h"
#include "ai/AiWorld.h"
#include "ai/tasks/BrelmTask.h"
#include "battle/flow/SceneBattlePvPComponent.h"
#include "battle/statistics/CFightInfoSys.h"
#include "battle/teams/BattleContextMgr.h"
#include "battle/teams/BattleTeamMgr.h"
#include "combat/buffs/BuffKinds.h"
#include "combat/damage/records/Thousandths.h"
#include "core/time/LockStep.h"
#include "lua/CacheLuaVariable.h"
#include "map/MapDatas.h"
#include "map/MapPoint.h"
#include "map/MapTools.h"
#include "schema/tables/items.h"

namespace brelm::tasks {
namespace {

bool isHeroCard(const SceneActor& actor) { return actor.GetSceneActorType() == ActorType::Player; }

/// Takes a target of its type, or of the first of its table that yields one; else the threat list chooses.
class SearchTarget : public BrelmAction {
 public:
  SearchTargetType m_targetType = SearchTargetType::None;
  List<SearchTargetType> m_tableType;
  SharedInt m_monsterID;
  /// Tree files set it; it changes nothing.
  SharedBool m_forceToRefresh;

  TreeStatus onUpdate() override {
    if (CacheLuaVariable::GetMapTypeState(MapKind::CARDCOMPETE)) {
      m_bTree->SetCardCompeteTarget();
    } else if (m_targetType == SearchTargetType::TeamLeaderTarget) {
      const int64_t lastHit =
          CFightInfoSys::Instance()->GetPlayerLastHitTarget(BattleTeamMgr::Instance()->TeamLeader());
      m_bTree->SetTarget(dynamic_cast<SceneActor*>(AiWorld::Actors().GetActorByID(lastHit)));
    } else {
      const Tools::Actors excluded = LeftToThePlayer();
      const auto finds = [&](SearchTargetType type) { return Search(type, excluded); };
      if (!finds(m_targetType) && std::ranges::none_of(m_tableType, finds))
        m_bTree->BehaviorThreatFunc().ChooseThreatTarget(std::exchange(m_firstSearch, false), &excluded);
    }
    return TreeStatus::Success;
  }

 private:
  void InitDelegate() override { m_firstSearch = true; }

  /// The player's other cards keep off the enemies that are close to the player.
  Tools::Actors LeftToThePlayer() const {
    if (!CacheLuaVariable::Shared().m_isMultiActorGame || m_actor->m_isHero()) return {};
    const CardActor* player = Tools::GetCurCampPlayer(CampType::GreenCamp);
    const VInt radius = AiTuning::Thousandths(AiConstant::PlayersOwnRadius);
    if (!player || radius <= VInt::zero || player->attrCompCamp() != m_actor->attrCompCamp()) return {};
    return AiWorld::ActorsAround(player->GetLogicPosition(), radius);
  }

  bool Search(SearchTargetType type, const Tools::Actors& excluded) {
    const GameActorMgr& actors = AiWorld::Actors();
    const SceneActor* kept = Target() && m_bTree->BehaviorThreatFunc().CheckTargetDisEnable() ? Target() : nullptr;
    const MonsterData* keptData = kept ? kept->GetMonsterData().get() : nullptr;
    switch (type) {
      case SearchTargetType::Player:
        if (!m_actor->CanExecuteLogic()) return false;
        return (kept && isHeroCard(*kept)) ||
               SetMinDisTarget(BattleTeamMgr::Instance()->GetAllPlayerMainActors(), excluded);
      case SearchTargetType::MonsterID: {
        SceneActor* monster = Tools::GetActorByMonsterID(*m_monsterID);
        return monster && monster->CanExecuteLogic() == m_actor->CanExecuteLogic() && Take(monster);
      }
      case SearchTargetType::Building:
        return (keptData && keptData->m_type == MonsterTypeEnum::Building) ||
               SetMinDisTarget(actors.GetBuildings(), excluded);
      case SearchTargetType::Elite:
        return (keptData && keptData->m_quality >= Constants::ELITE_MIN_QULITY) ||
               SetMinDisTarget(actors.GetActorByViewType(EnumActorViewType::Elite), excluded);
      case SearchTargetType::Monster:
        return (keptData && keptData->m_quality < Constants::ELITE_MIN_QULITY) ||
               SetMinDisTarget(actors.GetActorByViewType(EnumActorViewType::Monster), excluded);
      case SearchTargetType::AutoLock:
        // Whom the player has locked is known to his own client alone.
        return !LockStep::IsOn() && Take(actors.CurrentTargetBoss());
      case SearchTargetType::SelfHero:
        m_bTree->SetTarget(Tools::GetHeroFor(m_actor));
        return true;
      default:
        return false;
    }
  }

  template <class Candidates>
  bool SetMinDisTarget(const Candidates& candidates, const Tools::Actors& excluded) {
    Tools::Actors fit;
    for (BaseSceneActor* candidate : candidates) {
      auto* actor = dynamic_cast<SceneActor*>(candidate);
      if (!actor || actor->attrCompCamp() == m_actor->attrCompCamp() || actor->StateType == ActorStateType::Dead)
        continue;
      if (actor->CanExecuteLogic() == m_actor->CanExecuteLogic() && !excluded.contains(actor)) fit.add(actor);
    }
    return Take(Tools::GetClosestTarget(m_actor, fit));
  }

  bool Take(SceneActor* target) {
    if (target) m_bTree->SetTarget(target);
    return target;
  }

  bool m_firstSearch = true;
};

/// Is there such an actor or collection within the radius, in thousandths?
class SearchHasTargetObject : public BrelmConditional {
 public:
  SearchTargetType targetType = SearchTargetType::None;
  int TargetID = 0, Radius = 0, Quality = 0;
  Operation operation = Operation::LessThan;

  TreeStatus onUpdate() override {
    if (targetType == SearchTargetType::None || Radius < 1) return TreeStatus::Failure;
    return Answer(std::ranges::any_of(AiWorld::ActorsAround(Position(), FromThousandths(Radius)),
                                      [&](const SceneActor* actor) { return actor != m_actor && Matches(*actor); }));
  }

 private:
  bool Matches(const SceneActor& actor) const {
    const MonsterData* monster = isHeroCard(actor) ? nullptr : actor.GetMonsterData().get();
    switch (targetType) {
      case SearchTargetType::Player:
        return isHeroCard(actor);
      case SearchTargetType::MonsterID:
        return monster && monster->m_ID == TargetID;
      case SearchTargetType::Elite:
        return monster && monster->m_quality >= Constants::ELITE_MIN_QULITY;
      case SearchTargetType::Monster:
        return monster && Tools::Compare(monster->m_quality, Quality, operation);
      case SearchTargetType::Collection: {
        const auto* collection = dynamic_cast<const CollectionActor*>(&actor);
        const auto row = collection && collection->m_collection ? collection->m_collection->m_collectionTable : nullptr;
        return row && row->ID == TargetID && Tools::Compare(row->quality, Quality, operation);
      }
      default:
        return false;
    }
  }
};

class HasTarget : public BrelmConditional {
 public:
  TreeStatus onUpdate() override { return Answer(Target() && Target()->CanExecuteLogic()); }
};

/// About the first monster of that id; one that never came is not dead.
class CheckTargetIsDead : public BrelmConditional {
 public:
  SharedInt monsterID;

  TreeStatus onUpdate() override {
    const SceneActor* monster = Tools::GetActorByMonsterID(*monsterID);
    if (!monster) return Answer(AiWorld::Actors().CheckMonsterDeathByID(*monsterID));
    return Answer(monster->StateType == ActorStateType::Dead || monster->IsDead());
  }
};

class CheckTargetActorState : public BrelmConditional {
 public:
  RealStateType stateType = RealStateType::None;

  TreeStatus onUpdate() override {
    return Answer(Target() && stateType != RealStateType::None &&
                  LockStepRoles::StateOf(*Target()) == static_cast<int>(stateType));
  }
};

/// Wakes the allies around, unless a shout has woken this one. A stalker among them smothers it.
class Shout : public BrelmAction {
 public:
  SharedFloat shoutDistance;

  TreeStatus onUpdate() override {
    if (m_bTree->m_shouted || OnlyPressesKeys()) return TreeStatus::Success;
    for (SceneActor* ally : AiWorld::ActorsAround(Position(), *shoutDistance)) {
      BrBehaviorTree* agent = AiWorld::AgentOf(ally);
      if (!agent || ally == m_actor || !ally->CanExecuteLogic() || ally->attrCompCamp() != m_actor->attrCompCamp())
        continue;
      if (ally->m_reqMapItem && ally->m_reqMapItem->SlinkMonster) break;
      agent->HandleShouted();
    }
    return TreeStatus::Success;
  }

 private:
  static constexpr VInt m_maxShoutDis = 12;
  void OnAwake() override { FillIn(shoutDistance, m_maxShoutDis); }
};

/// Puts a sign on those in a shape. Its numbers are thousandths, but for `sign` and `offsetAngle`.
class BroadcastSign : public BrelmAction {
 public:
  ScopeType scopeType = ScopeType::None;
  BuffTargetType targetType = BuffTargetType::BTT_None;
  SharedInt sign, existTime, paramX, paramZ, offsetX, offsetZ, offsetAngle;

  TreeStatus onUpdate() override {
    if (scopeType == ScopeType::None) return TreeStatus::Failure;
    if (OnlyPressesKeys()) return TreeStatus::Success;
    for (BaseSceneActor* actor : Reached()) {
      if (Tools::CheckBuffTargetType(m_actor, actor, targetType))
        Tools::SendAddSignEvent(actor, *sign, FromThousandths(*existTime));
    }
    return TreeStatus::Success;
  }

 private:
  List<BaseSceneActor*> Reached() const {
    const VInt3 forward = m_actor->GetLogicForward();
    const VInt3 centre = Position() + m_actor->GetLogicRight() * *offsetX * Constants::VALUE_RATIO_VINT +
                         forward * *offsetZ * Constants::VALUE_RATIO_VINT;
    const VInt x = FromThousandths(*paramX), z = FromThousandths(*paramZ);
    if (scopeType == ScopeType::Rectangle) return Tools::GetRectangleActors(centre, forward, x, z);
    if (scopeType == ScopeType::Sector) return Tools::GetSectorActors(centre, forward.RotateY(*offsetAngle), x, z);
    if (scopeType == ScopeType::Circle) return MapDatas::Instance()->QueryMapActors(centre, x);
    return {Target()};
  }
};

class AddSign : public BrelmAction {
 public:
  int addSign = 0;
  SharedFloat stayTime;

  TreeStatus onUpdate() override {
    m_bTree->AddSign(addSign, *stayTime);
    return TreeStatus::Success;
  }
};

/// Everybody has sign 0.
class HasSign : public BrelmConditional {
 public:
  int sign = 0;

  TreeStatus onUpdate() override {
    return Answer(sign == 0 || m_bTree->BehaviorSignFunc().CurrentAISign().contains(sign));
  }
};

/// Never true where each client calls its own side green.
class CheckCampActorNum : public BrelmConditional {
 public:
  CampType campType = CampType::RedCamp;
  SharedInt number;
  Operation operation = Operation::LessThan;

  TreeStatus onUpdate() override {
    return Answer(!LockStepRoles::AreCampsRelative() &&
                  Tools::Compare(AiWorld::Actors().GetFriendsByCampType(campType).count(), *number, operation));
  }
};

/// Has the player fought within the last seconds? Always so in lockstep battles.
class CheckHeroJoinAttack : public BrelmConditional {
 public:
  SharedFloat checkTime;

  TreeStatus onUpdate() override {
    return Answer(LockStep::IsOn() || AiWorld::Now() - CFightInfoSys::Instance()->m_lastFightTime <= *checkTime);
  }
};

/// Does this card's side lead in a PvP battle?
class CheckScoreValue : public BrelmConditional {
 public:
  /// Tree files set it; it changes nothing.
  SharedInt paramX;

  TreeStatus onUpdate() override {
    if (!isHeroCard(*m_actor)) return TreeStatus::Failure;
    const int camp =
        BattleContextMgr::Instance()->GetPvpCamp(BattleTeamMgr::Instance()->GetPlayerRIDByCard(m_actor->m_SerialID));
    const auto battle = camp != 0 ? MapTools::GetSceneComponentEntity<SceneBattlePvPComponent>() : nullptr;
    if (!battle) return TreeStatus::Failure;
    const int lead = battle->GetResourceScoreByCamp(PvpCamp{1}) - battle->GetResourceScoreByCamp(PvpCamp{2});
    return Answer(camp == 2 ? lead < 0 : lead > 0);
  }
};

/// One of the player's other cards appears in its slot beside the hero, and plays its entrance.
class FollowCardEnter : public BrelmAction {
 public:
  void onStart() override {
    auto* card = dynamic_cast<CardActor*>(m_actor);
    if (!card || LockStep::IsOn()) return;
    const bool isLower = std::ranges::any_of(BattleTeamMgr::Instance()->GetFightCards(), [&](const CardActor* other) {
      return !other->m_isHero() && other->m_cardID > card->m_cardID;
    });
    Tools::ChangeFollowCardState(card, isLower);
  }
  TreeStatus onUpdate() override { return DoneWhen(!IsIn(ActorStateType::Skill)); }
};

/// Has a follower fallen behind its player?
class CanFollowPlayer : public BrelmConditional {
 public:
  SharedFloat maxFollowDis;

  TreeStatus onUpdate() override {
    CardActor* player = m_bTree->IsFollowPlayer() ? Tools::GetCurCampPlayer(m_actor->attrCompCamp()) : nullptr;
    return Answer(player && player->StateType != ActorStateType::Dead &&
                  Tools::GetDisToTarget(m_actor, player) > OrElse(maxFollowDis, m_bTree->m_maxFollowDis()));
  }
};

}  // namespace

void registerTargetTasks() {
  Declare<SearchTarget>("SearchTarget")
      .field("m_targetType", &SearchTarget::m_targetType)
      .field("m_tableType", &SearchTarget::m_tableType)
      .field("m_monsterID", &SearchTarget::m_monsterID)
      .field("m_forceToRefresh", &SearchTarget::m_forceToRefresh);
  Declare<SearchHasTargetObject>("SearchHasTargetObject")
      .field("targetType", &SearchHasTargetObject::targetType)
      .field("TargetID", &SearchHasTargetObject::TargetID)
      .field("Radius", &SearchHasTargetObject::Radius)
      .field("Quality", &SearchHasTargetObject::Quality)
      .field("operation", &SearchHasTargetObject::operation);
  Declare<HasTarget>("HasTarget");
  Declare<CheckTargetIsDead>("CheckTargetIsDead").field("monsterID", &CheckTargetIsDead::monsterID);
  Declare<CheckTargetActorState>("CheckTargetActorState").field("stateType", &CheckTargetActorState::stateType);
  Declare<Shout>("Shout").field("shoutDistance", &Shout::shoutDistance);
  Declare<BroadcastSign>("BroadcastSign")
      .field("scopeType", &BroadcastSign::scopeType)
      .field("targetType", &BroadcastSign::targetType)
      .field("sign", &BroadcastSign::sign)
      .field("existTime", &BroadcastSign::existTime)
      .field("paramX", &BroadcastSign::paramX)
      .field("paramZ", &BroadcastSign::paramZ)
      .field("offsetX", &BroadcastSign::offsetX)
      .field("offsetZ", &BroadcastSign::offsetZ)
      .field("offsetAngle", &BroadcastSign::offsetAngle);
  Declare<AddSign>("AddSign").field("addSign", &AddSign::addSign).field("stayTime", &AddSign::stayTime);
  Declare<HasSign>("HasSign").field("sign", &HasSign::sign);
  Declare<CheckCampActorNum>("CheckCampActorNum")
      .field("campType", &CheckCampActorNum::campType)
      .field("number", &CheckCampActorNum::number)
      .field("operation", &CheckCampActorNum::operation);
  Declare<CheckHeroJoinAttack>("CheckHeroJoinAttack").field("checkTime", &CheckHeroJoinAttack::checkTime);
  Declare<CheckScoreValue>("CheckScoreValue").field("paramX", &CheckScoreValue::paramX);
  Declare<FollowCardEnter>("FollowCardEnter");
  Declare<CanFollowPlayer>("CanFollowPlayer").field("maxFollowDis", &CanFollowPlayer::maxFollowDis);
}

}  // namespace brelm::tasks
