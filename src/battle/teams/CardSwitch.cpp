// How BattleTeamMgr switches and revives cards.
#include "actors/LockStepRoles.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/ActorController.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/animation/ActorAnimationComponent.h"
#include "actors/presentation/animation/AnimFrameEvent.h"
#include "ai/ActorBehaviorComponent.h"
#include "ai/ActorBehaviorTools.h"
#include "battle/Fight.h"
#include "battle/compete/AutoBattleSys.h"
#include "battle/statistics/FightInfoReportHelper.h"
#include "battle/teams/BattleContextMgr.h"
#include "battle/teams/BattleTeamMgr.h"
#include "combat/buffs/ActorBuffComponent.h"
#include "combat/damage/state/ActorCreatureComponent.h"
#include "combat/skills/CSkill.h"
#include "combat/skills/SkillKey.h"
#include "combat/skills/combos/ActorComboComponent.h"
#include "combat/skills/combos/CCombo.h"
#include "combat/skills/plays/SkillState.h"
#include "combat/skills/team/SyncPeerlessSys.h"
#include "core/text/TextData.h"
#include "core/time/LockStep.h"
#include "lua/calls/CardCalls.h"
#include "lua/calls/WindowCalls.h"
#include "map/MapDatas.h"
#include "map/MapTools.h"
#include "math/random/RandomMgr.h"
#include "net/lockstep/LockStepManager.h"
#include "net/lockstep/LockStepNetMsgLogic.h"
#include "net/lockstep/actions/LockStepData.h"
#include "net/lockstep/actions/PlayerActions.h"
#include "schema/tables/cards.h"
#include "view/input/FightInput.h"
#include "view/shadows/FollowPlayerOffset.h"

namespace brelm {

namespace {

constexpr int kTextOnMount = 10001719, kTextInCombineSkill = 10001720, kTextSwitched = 1111028;
constexpr int kSwitchBuffConstant = 2171400;
constexpr int kReviveByLot = 1;

bool isBusy(const CardActor& card) { return card.StateType & (ActorStateType::Skill | ActorStateType::Damage); }

bool isReady(BattleTeam& team, int cardID, bool ignoreCD) {
  if (Fight::Map().m_isPeakednessPVP || !Fight::HasHealth(team.GetCard(cardID))) return false;
  if (team.MainCard->viewComponent && team.MainCard->viewComponent->m_isDriving) return false;
  return ignoreCD || team.GetSwitchCD(cardID) <= Fight::Time();
}

bool refuseWithHint(int text) {
  CSCallLua::AddHintTips(TextData::GetText(text));
  return false;
}

/// What follows the hero, follows this card from now on.
void pointViewAt(CardActor& card) {
  FollowPlayerOffset::Shared().target = card.gameObject();
  EventSys::AddEvent(EEventType::MSG_ChangeCameraFollowTarget, card.viewComponent, box(false));
  EventSys::AddEventNow(EEventType::ChangeYunJingTarget);
  EventSys::AddEventNow(EEventType::Log_ToSwithCard, box(card.m_cardID));
  EventSys::AddEventNow(EEventType::UI_Msg_UpdatePlayerHP, &card, box(card.HPRatio().scalar()));
  if (const auto& action = LockStepManager::Instance()->m_switchCard) action->m_isPushSwitch = true;
}

void takeOverAsHero(CardActor& card) {
  MapTools::DestroyArrow();
  Fight::Actors().SetHero(&card);
  pointViewAt(card);
  EventSys::AddEvent(EEventType::EnableControllerInput, box(true));
  if (isOnMap(MapKind::PVP3V3, MapKind::GUILD_GBK3v3)) EventSys::AddEvent(EEventType::cameraActorBack);
}

/// The card has been fighting by itself: buttons and camera pick up where it is.
void showRunningCombo(CardActor& card) {
  const Ptr<CCombo> combo = card.comboComponent ? card.comboComponent->CurrCCombo() : nullptr;
  if (!combo) return;
  if (combo->m_triggerKey == SkillKey::SkillKeyA || combo->m_triggerKey == SkillKey::SkillKeyB) {
    EventSys::AddEventNow(EEventType::SkillCombo, box(card.comboComponent->m_curComboKeyInputChain()), combo);
  } else {
    EventSys::AddEventNow(EEventType::ClearSkillCombo);
  }
  if (card.StateType != ActorStateType::Skill || !combo->m_skill || !card.viewComponent) return;
  const float time = card.viewComponent->m_animationComponent->m_AnimationContext()->GetNormalizedTime();
  EventSys::AddEventNow(EEventType::SkillCameraAnim, box(combo->m_skill->m_cameraAnim), box(time));
}

/// Both cards are on the field.
void passControl(CardActor& leaving, CardActor& incoming) {
  if (leaving.behaviorComponent && incoming.behaviorComponent && leaving.behaviorComponent->IsHaveAttackTarget())
    incoming.behaviorComponent->SetAttackTarget(leaving.behaviorComponent->GetCurTarget());
  EventSys::AddEventNow(EEventType::CameraReset, box(false));
  EventSys::AddEventNow(EEventType::SkillCameraAnim, box(std::string()));
  if (leaving.attributeComponent->IsInPeerless) EventSys::AddEventNow(EEventType::MoveCamera_ToEnd, box(std::string()));
  MapTools::DestroyArrow();
  Fight::Actors().SetHero(&incoming);
  incoming.moveComponent->RotationComponent->SetRotaEnable(false);
  for (const CardActor* card : {&leaving, &incoming}) {
    if (card->behaviorComponent) card->behaviorComponent->MulitActorFightChangeAIBehavior();
  }
  pointViewAt(incoming);
  showRunningCombo(incoming);
}

}  // namespace

// ---- Whether a card may come in

bool BattleTeamMgr::UnInTeamCanSwitch(int cardID, bool ignoreCD, const BattleTeam& team) {
  return (ignoreCD || team.GetSwitchCD(cardID) <= Fight::Time()) && !isBusy(*team.MainCard);
}

bool BattleTeamMgr::CheckCanSwitchCard(int64_t rid, int cardID, bool ignoreCD, bool notInTeam) {
  BattleTeam* team = TeamOf(rid);
  if (!team || !team->MainCard) return false;
  if (notInTeam) return UnInTeamCanSwitch(cardID, ignoreCD, *team);
  if (!isReady(*team, cardID, ignoreCD)) return false;
  const CardActor& main = *team->MainCard;
  if (!Fight::Map().m_isMultiActorGame) return !isBusy(main);

  if (!team->GetCard(cardID)->IsInSight()) return false;
  if (main.viewComponent && main.viewComponent->m_isOnMount()) return refuseWithHint(kTextOnMount);
  if (Fight::IsInCombineSkill(&main)) return refuseWithHint(kTextInCombineSkill);
  return !(main.StateType & (ActorStateType::Climb | ActorStateType::Jump));
}

bool BattleTeamMgr::CheckCanSwitchSpecialCard(int64_t rid, int cardID) const {
  const BattleTeam* team = TeamOf(rid);
  return team && Fight::HasHealth(team->GetSpecialCard(cardID));
}

VInt BattleTeamMgr::GetSwitchCardCD(int cardID, int64_t rid) const {
  const BattleTeam* team = TeamOrLocal(rid);
  return team ? team->GetSwitchCD(cardID) - Fight::Time() : VInt::zero;
}

void BattleTeamMgr::ClearSwitchCD(int64_t rid, int cardID) {
  if (BattleTeam* team = TeamOf(rid)) team->SetSwitchCD(cardID, VInt::zero);
}

// ---- Asking for a switch

void BattleTeamMgr::BeginSwitch(int64_t rid, int cardID) {
  Fight::Map().m_isMultiActorGame ? MultiActorFightSwitchCard(rid, cardID) : SwitchCardLeaveBattle(rid, cardID);
}

bool BattleTeamMgr::TrySwitchCard(int64_t rid, int cardID, bool ignoreCD) {
  if (!CheckCanSwitchCard(rid, cardID, ignoreCD)) return false;
  if (Fight::IsLockStep()) {
    FightInput::Instance()->LockStepSwitchCard(GetCardIdx(rid, cardID), SkillKey::CallCard);
  } else {
    BeginSwitch(rid, cardID);
  }
  return true;
}

bool BattleTeamMgr::ComesAfterBlow(BattleTeam& team, int cardID) {
  if (Fight::IsLockStep() || Fight::Map().m_isMultiActorGame) return false;
  const CardActor* main = team.MainCard;
  return main && main->m_cardID != cardID && (isBusy(*main) || Fight::IsInCombineSkill(main)) &&
         isReady(team, cardID, /*ignoreCD=*/false);
}

bool BattleTeamMgr::CallCard(int cardID) {
  BattleTeam* team = TeamOf(Fight::LocalRid());
  if (!team) return false;
  const bool comesLater = ComesAfterBlow(*team, cardID);
  // One that cannot come sends nobody away who was called before.
  if (!comesLater && !TrySwitchCard(team->Rid, cardID)) return false;
  team->CalledCardID = comesLater ? cardID : 0;
  // A chain that plays by itself would go on.
  if (comesLater) team->MainCard->HandleAutoCastCombo(false, 0);
  return true;
}

bool BattleTeamMgr::IsCardCalled() const {
  const BattleTeam* team = TeamOf(Fight::LocalRid());
  return team && team->CalledCardID != 0;
}

void BattleTeamMgr::Update() {
  BattleTeam* team = TeamOf(Fight::LocalRid());
  if (!team || team->CalledCardID == 0 || ComesAfterBlow(*team, team->CalledCardID)) return;
  const int cardID = std::exchange(team->CalledCardID, 0);
  // Called twice, it has come already.
  if (team->MainCard && team->MainCard->m_cardID != cardID) TrySwitchCard(team->Rid, cardID);
}

bool BattleTeamMgr::TrySwitchCardByIdx(int64_t rid, int index, bool ignoreCD) {
  const CardActor* card = TeamOf(rid) ? GetCardByIdx(index, rid) : nullptr;
  if (!card || !CheckCanSwitchCard(rid, card->m_cardID, ignoreCD)) return false;
  BeginSwitch(rid, card->m_cardID);
  return true;
}

bool BattleTeamMgr::TrySwitchNextCard(int64_t rid) {
  const Ptr<BattleTeam> team = GetTeamData(rid);
  if (!team) return false;
  const int called = team->GetCardIdx(std::exchange(team->CalledCardID, 0));
  if (called > 0 && TrySwitchCardByIdx(rid, called, true)) return true;
  for (int index = 1; index < team->FightCards().count(); ++index) {
    if (TrySwitchCardByIdx(rid, index, true)) return true;
  }
  return false;
}

bool BattleTeamMgr::TrySwitchToSpecialCard(int64_t rid, int cardID) {
  if (!CheckCanSwitchSpecialCard(rid, cardID)) return false;
  EventSys::AddEventNow(EEventType::CameraReset);
  SwitchCardLeaveBattle(rid, cardID, {.isSpecial = true});
  return true;
}

void BattleTeamMgr::TrySwitchCameraFollowTarget1() {
  const BattleTeam* team = TeamOf(Fight::LocalRid());
  if (!team || Fight::IsAlive(team->MainCard)) return;
  for (int i = 1; i < team->FightCards().count(); ++i) {
    CardActor* card = team->FightCards()[i];
    if (Fight::HasHealth(card)) return EventSys::AddEventNow(EEventType::MSG_ChangeCameraFollowTarget, card);
  }
}

bool BattleTeamMgr::TrySwitchCardForce(CardTeamType teamType, int64_t rid, int cardID, bool ignoreCD) {
  if (m_waitingCardAttribRequest || !CheckCanSwitchCard(rid, cardID, ignoreCD, true)) return false;
  if (GetCardByCardID(cardID, rid)) {
    SwitchCardLeaveBattle(rid, cardID);
  } else if (teamType == CardTeamType::FreePracticeEnemyTeam) {
    BattleContextMgr::Instance()->CreateNewCardMonster(teamType, rid, cardID);
    SwitchCardLeaveBattle(rid, cardID);
  } else {
    FetchCard(teamType, rid, cardID, [=, this] {
      CreateCombineRelationCard(cardID, rid, teamType);
      SwitchCardLeaveBattle(rid, cardID);
    });
    return m_waitingCardAttribRequest;
  }
  return true;
}

void BattleTeamMgr::FetchCard(CardTeamType teamType, int64_t rid, int cardID, const Delegate<void()>& then) {
  m_waitingCardAttribRequest = true;
  const auto arrived = [=, this, lineUp = m_lineUp](bool hasCard) {
    if (lineUp != m_lineUp) return;
    m_waitingCardAttribRequest = false;
    if (!hasCard) return;
    BattleContextMgr::Instance()->CreateNewCardMonster(teamType, rid, cardID);
    then();
  };
  BattleContextMgr::Instance()->RequestSingleSelfCardAttribute(cardID, Fight::Map().m_currentGamePlayID,
                                                               weakly(this, [arrived] { arrived(true); }),
                                                               weakly(this, [arrived] { arrived(false); }));
}

void BattleTeamMgr::CreateCombineRelationCard(int cardID, int64_t rid, CardTeamType teamType) {
  const int skillID = CSCallLua::GetCombineSkillIDByCardID(cardID);
  if (skillID == 0) return;
  if (const auto relation = Fight::Row<ResCardRelationList>(skillID))
    FetchMissingCards(teamType, rid, relation->card, 0);
}

void BattleTeamMgr::FetchMissingCards(CardTeamType teamType, int64_t rid, const List<int>& cardIDs, int from) {
  for (int i = from; i < cardIDs.count() && !m_waitingCardAttribRequest; ++i) {
    if (GetCardByCardID(cardIDs[i], rid)) continue;
    return FetchCard(teamType, rid, cardIDs[i], [=, this] { FetchMissingCards(teamType, rid, cardIDs, i + 1); });
  }
}

// ---- The switch

void BattleTeamMgr::SwitchCardLeaveBattle(int64_t rid, int cardID, const BattleTeam::SwitchOptions& options) {
  BattleTeam* team = TeamOf(rid);
  if (!team || !team->MainCard) return;
  team->SetWillSwitchCard(cardID, options);
  CardActor& main = *team->MainCard;
  LockStep::Log(main.m_uniqueID, "  StartSwitchCard cardID:", cardID, " pos:", main.GetLogicPosition().ToString());
  if (main.StateType == ActorStateType::Dead) return SwitchCardEnterBattle(main.m_SerialID);
  if (main.m_ActorController) main.m_ActorController->CastSkill(SkillKey::CallCard);
  // Nobody asks for a revive a second time: a card that is too busy to step out goes without doing so.
  if (!options.isRevive || !team->GetWillSwitchCard() || SkillState::IsSteppingOut(&main)) return;
  SwitchCardEnterBattle(main.m_SerialID);
}

void BattleTeamMgr::SwitchCardEnterBattle(int64_t leavingSerialID) {
  const Ptr<BattleTeam> team = GetTeamDataByCard(leavingSerialID);
  if (!team || isOnMap(MapKind::ARENA)) return;
  CardActor *leaving = team->MainCard, *incoming = team->GetWillSwitchCard();
  if (!leaving || !incoming || !incoming->m_ActorController) return;
  const bool wasHero = LockStepRoles::IsHeroHere(leaving), isRevive = team->IsRevive();
  // Read now: a revived card is the one that leaves, and its time begins anew below.
  const int64_t timeOnField = Fight::MillisecondsInSight(*leaving);

  if (leaving->buffComponent) {
    leaving->buffComponent->HandleSwitchBuff(incoming);
    if (isRevive && incoming->buffComponent) incoming->buffComponent->ResetBirthBuff();
  }
  leaving->NotifyOutSight();
  leaving->ActorEnter(false);
  team->OnSwitchCard();
  incoming->NotifyInSight();
  incoming->ActorEnter(true);
  incoming->SetAcotrForceHide(false);
  Fight::SetInvincible(incoming, false);
  if (const auto model = incoming->gameObject()) AnimFrameEvent::AddAnimFrameEventeComponent(model, incoming);

  if (isRevive) {
    if (incoming->creatureComponent) incoming->creatureComponent->UpdateRevive();
    EventSys::AddEvent(EEventType::UI_Msg_ReviveSuccess, incoming, box(wasHero));
    EventSys::AddEvent(EEventType::UI_Msg_UpdatePlayerHP, incoming, box(1.0f));
  }
  EventSys::AddEvent(EEventType::OnPlayerCardEndFight, leaving, box(timeOnField));
  if (wasHero) takeOverAsHero(*incoming);
  // The guard recovers alike on all clients of a shared battle.
  if (wasHero || Fight::IsLockStep()) incoming->attributeComponent->RefreshSucBlock(false);
  if (incoming->m_ActorController) incoming->m_ActorController->CastSkill(SkillKey::CardEnter);
  EventSys::AddEventNow(EEventType::SwitchCardSuccess, leaving, incoming);
  LockStep::Log(incoming->m_uniqueID, "  EndSwitchCard pos:", incoming->GetLogicPosition().ToString());
}

void BattleTeamMgr::MultiActorFightSwitchCard(int64_t rid, int cardID) {
  const Ptr<BattleTeam> team = GetTeamData(rid);
  if (!team || SyncPeerlessSys::Instance()->m_isCastingSysncPeerless()) return;
  team->SetWillSwitchCard(cardID, {});
  CardActor *leaving = team->MainCard, *incoming = team->GetWillSwitchCard();
  if (!leaving || !Fight::HasHealth(incoming) || !incoming->m_ActorController) return;
  const bool wasHero = leaving->m_isHero();

  leaving->HandleAIEvent(true);
  if (!AutoBattleSys::Instance()->IsAutoState) incoming->HandleAIEvent(false);
  team->OnMulitActorFightSwitchCard();
  incoming->SetAcotrForceHide(false);
  if (wasHero) passControl(*leaving, *incoming);
  if (incoming->StateType & (ActorStateType::Move | ActorStateType::Block)) ActorBehaviorTools::SetIdleState(incoming);

  EventSys::AddEventNow(EEventType::SwitchCardSuccess, leaving, incoming);
  Fight::ShowHeadBar(leaving, true);
  Fight::ShowHeadBar(incoming, false);
  if (const int buff = ConstantsData::GetIntValue(kSwitchBuffConstant); buff != 0) Fight::AddBuff(incoming, buff);
  incoming->attributeComponent->RefreshSucBlock(false);
  EventSys::AddEvent(EEventType::UI_Msg_MultiActorSwitch, box(TextData::GetText(kTextSwitched)));
}

// ---- Reviving

void BattleTeamMgr::RequestRevivePlayerCard(int64_t rid, int index, const Vector3& position, const Vector3& forward) {
  if (rid == Fight::LocalRid()) StartLockStepReviveCard(index, position, forward);
}

void BattleTeamMgr::StartLockStepReviveCard(int index, const Vector3& position, const Vector3& forward) {
  const CardActor* card = GetCardByIdx(index);
  if (!card || !card->GetCreatureData()) return;
  const LockStepPlayerRevive action(index, card->GetCreatureData()->m_maxHP().scalarL(), position, forward);
  LockStepNetMsgLogic::SendClientAction(LockStepActionType::ePlayer_Revive, action);
}

void BattleTeamMgr::StartReviveCard(int64_t rid, int index, int64_t maxHP, VInt3 position, VInt3 forward) {
  CardActor *main = GetMainCard(rid), *card = GetCardByIdx(index, rid);
  if (!main || !card || !card->GetMonsterData()) return;
  MonsterData& data = *card->GetMonsterData();
  FightInfoReportHelper::Instance()->AddReportCardDataValue(FightInfoKey::MilitaryReliveCount, card->m_cardID, 1);
  if (maxHP < 1) {
    position = main->GetLogicPosition();
    forward = main->GetLogicForward();
    maxHP = data.m_maxHP().scalarL();
  }
  data.bPlayedDeadVoide = false;
  data.SetCurrentHP(maxHP);
  position.y = MapDatas::GetMapHeight(position);
  Fight::Place(*main, position, forward);
  EventSys::AddEvent(EEventType::LockstepPlayerRevive, card);
  SwitchCardLeaveBattle(TeamOrLocal(rid)->Rid, card->m_cardID, {.isRevive = true});
}

void BattleTeamMgr::StartReviveCardByType(int64_t rid, int64_t type) {
  const BattleTeam* team = TeamOrLocal(rid, 1);
  if (!team || team->FightCards().empty()) return;
  int index = 0;
  if (type == kReviveByLot) {
    index = RandomMgr::Instance()->GetRandom(0, team->FightCards().count(), true);
  } else {
    for (const CardActor* card : GetFightCards(team->Rid)) {
      if (const auto& data = card->GetCreatureData()) data->SetCurrentHPVint(data->m_maxHP());
    }
  }
  StartReviveCard(team->Rid, index, 0, VInt3::zero, VInt3::zero);
}

}  // namespace brelm
