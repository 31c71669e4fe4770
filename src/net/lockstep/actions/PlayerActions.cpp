#include "net/lockstep/actions/PlayerActions.h"

#include <cmath>
#include <limits>

#include "actors/GameActorMgr.h"
#include "actors/LockStepRoles.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/ActorController.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/data/CreatureData.h"
#include "actors/kinds/CardActor.h"
#include "actors/states/StateEvents.h"
#include "battle/teams/BattleTeamMgr.h"
#include "combat/buffs/ActorBuffComponent.h"
#include "combat/damage/state/ActorCreatureComponent.h"
#include "combat/skills/combos/ActorAutoCastComboComponent.h"
#include "combat/skills/combos/ActorComboComponent.h"
#include "core/events/EventSys.h"
#include "core/time/LockStep.h"
#include "engine/base/Log.h"
#include "engine/base/SharedLogic.h"
#include "engine/math/Trigonometry.h"
#include "engine/scene/Clock.h"
#include "lua/CacheLuaVariable.h"
#include "lua/calls/WindowCalls.h"
#include "map/MapDatas.h"
#include "net/lockstep/LockStepManager.h"
#include "net/lockstep/LockStepNetMsgLogic.h"
#include "net/lockstep/actions/ActionMessage.h"
#include "schema/wire/boss_battles.h"
#include "schema/wire/guild_battles.h"
#include "schema/wire/shared_basics.h"
#include "sdk/account/CAccMgr.h"
#include "tools/LogUIMgr.h"

namespace brelm {
namespace {

constexpr int kNoDirection = 185;
/// After so many other reports of our own the timed one counts as lost.
constexpr int kMostUnmatchedReports = 30;
constexpr int kFramesForASwitch = 17;
/// Tells the cards of one player apart in one key.
constexpr int64_t kCardsPerPlayer = 10000;

/// Which reports are our own matters to the view alone.
bool isLocalPlayer(int64_t rid) {
  const SharedLogic::ForTheView onlySeen;
  return rid == CAccMgr::Instance()->RID;
}

/// None for a player whom nobody knows.
CardActor* mainCardOfPlayer(int64_t rid) { return rid > 0 ? BattleTeamMgr::Instance()->GetMainCard(rid) : nullptr; }
CardActor* actingCard(const LockStepActionData& info) {
  return info.SCItem ? mainCardOfPlayer(info.SCItem->rid) : nullptr;
}

int32_t roundedForWire(float units) { return RoundHalfEven<int32_t>(units * VIntConst::FloatPrecision); }

Ptr<Vector3N> truncatedForWire(const Vector3& vector) {
  const auto cut = make<Vector3N>();
  cut->x = truncateTo<int32_t>(vector.x * VIntConst::FloatPrecision);
  cut->y = truncateTo<int32_t>(vector.y * VIntConst::FloatPrecision);
  cut->z = truncateTo<int32_t>(vector.z * VIntConst::FloatPrecision);
  return cut;
}

VInt3 vectorFromWire(const Ptr<Vector3N>& raw) {
  return raw ? VInt3{VInt::Raw(raw->x), VInt::Raw(raw->y), VInt::Raw(raw->z)} : VInt3::zero;
}

VInt3 directionFromWire(int32_t x, int32_t z) {
  return VInt3(Vector3{VInt::Raw(x).scalar(), 0, VInt::Raw(z).scalar()});
}

}  // namespace

// ---- Moving

int LockStepMoveDir::GetFaceAngleByDir(const Vector3& dir) {
  constexpr float kRadian = 57.29578f;
  if (dir.lengthSquared() < 1e-10f) return kNoDirection;
  return static_cast<int>(std::floor(static_cast<float>(arcTangent(dir.x, dir.z)) * kRadian / ANGLE_SCALE));
}

Vector3 LockStepMoveDir::GetFaceDirByAngle(int angle) {
  const double degrees = static_cast<double>(ANGLE_SCALE) * angle;
  if (degrees > 360) return Vector3::zero;
  // Not the library's sine: every machine must come to the same direction.
  const SinCos direction = sinCosOfDegrees(degrees);
  return {static_cast<float>(direction.sin), 0, static_cast<float>(direction.cos)};
}

Ptr<CSPackageBody> LockStepMoveDir::GetActionString(const LockStepData& info, LockStepActionType eType) {
  const auto& wish = wishAs<LockStepMoveDirData>(info);
  const ActionMessage message(eType, &FrameAction::move);
  message->angle = GetFaceAngleByDir(wish.m_vecMoveDir);
  message->PosX = roundedForWire(wish.m_offset.x);
  message->PosZ = roundedForWire(wish.m_offset.z);
  message->isMove = wish.m_isMove;
  if (wish.m_isMove) m_stopSentOn = message->angle == kNoDirection ? LockStepNetMsgLogic::ConnectNumber() : -1;
  if (!std::exchange(m_isWaitingRequest, true)) {
    m_checkFaildCnt = 0;
    m_checkPosX = message->PosX;
    m_checkPosZ = message->PosZ;
    m_checkRequestSendSec = Clock::realTime();
  }
  return message.body;
}

void LockStepMoveDir::RefreshAction(const LockStepActionData& info, int) {
  CheckMoveRequestDelay(info);
  CardActor* card = actingCard(info);
  const auto report = payloadOf(info, &FrameAction::move);
  if (!report || !card || !card->m_ActorController) return;
  const bool isOwn = isLocalPlayer(info.SCItem->rid);
  const VInt3 dir(GetFaceDirByAngle(report->angle));
  const bool isStop = dir == VInt3::zero;
  if (report->isMove) isStop ? m_movingPlayers.remove(info.SCItem->rid) : m_movingPlayers.add(info.SCItem->rid);
  if (!isStop) {
    ActorMoveComponent& move = *card->moveComponent;
    VInt3 place{VInt::Raw(report->PosX), VInt::zero, VInt::Raw(report->PosZ)};
    place.y = MapDatas::GetMapHeight(place);
    // Nobody has seen him go there. Our own card is ahead of its reports.
    const bool isReplay = isOwn ? LockStepNetMsgLogic::IsInStartingPhase() : LockStepNetMsgLogic::IsCatchingUp();
    move.RotationComponent->SetLockStepForward(dir);
    move.PositionComponent->SetLogicPosition(place, false);
    if (isReplay) move.PositionComponent->SetPostion(place.vec3(), false);
    if (isReplay || (!isOwn && !report->isMove && !LockStepRoles::IsHeroHere(card)))
      move.SetForword(card->GetLogicForward().vec3());
  }
  // The view of our own card has been there already.
  if (isOwn) return;
  if (report->isMove && !isStop) card->m_ActorController->Move(dir);
  if (report->isMove && isStop && card->StateType != ActorStateType::Block) card->TryChangeState(IdleEvent::Default());
  m_playerMoveDelay[info.SCItem->rid] = isStop ? std::numeric_limits<float>::max() : Clock::realTime();
}

void LockStepMoveDir::CheckMoveRequestDelay(const LockStepActionData& info) {
  const auto report = payloadOf(info, &FrameAction::move);
  if (!m_isWaitingRequest || !report || !isLocalPlayer(info.SCItem->rid)) return;
  const bool isTimedOne = report->PosX == m_checkPosX && report->PosZ == m_checkPosZ;
  if (isTimedOne) m_moveRequestDelay = static_cast<float>(Clock::realTime() - m_checkRequestSendSec);
  m_isWaitingRequest = !isTimedOne && ++m_checkFaildCnt < kMostUnmatchedReports;
}

float LockStepMoveDir::GetCurrentMoveRequestDelay(int64_t rid) const {
  const double now = Clock::realTime();
  return static_cast<float>(now - (isLocalPlayer(rid) ? m_checkRequestSendSec : m_playerMoveDelay.valueOr(rid, now)));
}

bool LockStepMoveDir::IsMoving(int64_t rid) {
  const auto* move =
      dynamic_cast<const LockStepMoveDir*>(LockStepManager::Instance()->GetAction(LockStepActionType::ePlayer_MoveDir));
  return move && move->m_movingPlayers.contains(rid);
}

void LockStepMoveDir::BeginSprint(const CardActor& card) {
  if (LockStepRoles::StateOf(card) == ActorStateType::Move) m_sprinters.add(card.Rid());
}

void LockStepMoveDir::UpdateLogic(int) {
  for (const int64_t rid : m_sprinters) {
    const CardActor* card = mainCardOfPlayer(rid);
    if (!card || LockStepRoles::StateOf(*card) != ActorStateType::Move) m_sprinters.remove(rid);
  }
}

bool LockStepMoveDir::OwesStop(int64_t rid) const {
  return m_movingPlayers.contains(rid) && m_stopSentOn != LockStepNetMsgLogic::ConnectNumber();
}

void LockStepMoveDir::Release() {
  m_movingPlayers.clear();
  m_sprinters.clear();
  m_stopSentOn = -1;
  m_isWaitingRequest = false;
  m_moveRequestDelay = DEFAULT_DELAY;
  m_playerMoveDelay.clear();
}

// ---- Skills

Ptr<CSPackageBody> LockStepSkill::GetActionString(const LockStepData& info, LockStepActionType eType) {
  const auto& wish = wishAs<LockStepSkillData>(info);
  const ActionMessage message(eType, &FrameAction::playerSkill);
  message->SkillKey = wish.m_strSkillKey;
  message->transID = wish.m_data;
  LockStepNetMsgLogic::BeginSendAttack();
  return message.body;
}

void LockStepSkill::RefreshAction(const LockStepActionData& info, int) {
  const auto skill = payloadOf(info, &FrameAction::playerSkill);
  if (!skill) return;
  if (isLocalPlayer(info.SCItem->rid)) LockStepNetMsgLogic::OnRunAttack();
  const CardActor* card = actingCard(info);
  if (!card || !card->comboComponent) return;
  if (card->autoCastComboComponent) card->autoCastComboComponent->OnKeyArrived();
  std::string key = skill->SkillKey;
  // The attack out of a full-speed run: the sender has seen that it was one.
  if (key == "P") {
    card->comboComponent->SetForcePassMoveStateCheck();
    key = "A";
  }
  LockStep::Log(card->m_uniqueID, " LockStepSkill key:", key);
  card->comboComponent->PushComboByInputKey(key, false, false, box(skill->transID));
}

// ---- Rolling and guarding

Ptr<CSPackageBody> LockStepRollUp::GetActionString(const LockStepData& info, LockStepActionType eType) {
  const Vector3& dir = wishAs<LockStepRollUpData>(info).m_VecMoveDir;
  const ActionMessage message(eType, &FrameAction::rollUp);
  message->forwardX = roundedForWire(dir.x);
  message->forwardZ = roundedForWire(dir.z);
  return message.body;
}

void LockStepRollUp::RefreshAction(const LockStepActionData& info, int) {
  CardActor* card = actingCard(info);
  const auto roll = payloadOf(info, &FrameAction::rollUp);
  if (!roll || !card) return;
  RollUpEvent& event = RollUpEvent::Default();
  event.m_moveDir = directionFromWire(roll->forwardX, roll->forwardZ);
  card->TryChangeState(event);
}

Ptr<CSPackageBody> LockStepBlock::GetActionString(const LockStepData& info, LockStepActionType eType) {
  const auto& wish = wishAs<LockStepBlockData>(info);
  const ActionMessage message(eType, &FrameAction::block);
  message->isEnter = wish.m_isEnter;
  message->forwardX = roundedForWire(wish.m_vecMoveDir.x);
  message->forwardZ = roundedForWire(wish.m_vecMoveDir.z);
  return message.body;
}

void LockStepBlock::RefreshAction(const LockStepActionData& info, int) {
  const CardActor* card = actingCard(info);
  const auto block = payloadOf(info, &FrameAction::block);
  if (!block || !card || !card->m_ActorController) return;
  card->m_ActorController->SendBlockEvent(directionFromWire(block->forwardX, block->forwardZ), block->isEnter);
}

Ptr<CSPackageBody> LockStepAntiSkill::GetActionString(const LockStepData& info, LockStepActionType eType) {
  const ActionMessage message(eType, &FrameAction::antiSkill);
  message->isAntiSkill = wishAs<LockStepAntiData>(info).m_isAntiSkill;
  return message.body;
}

void LockStepAntiSkill::RefreshAction(const LockStepActionData& info, int) {
  const CardActor* card = actingCard(info);
  const auto stance = payloadOf(info, &FrameAction::antiSkill);
  if (stance && card) card->attributeComponent->SetIsAntiSkill(stance->isAntiSkill);
}

// ---- Death and revival

Ptr<CSPackageBody> LockStepPlayerDead::GetActionString(const LockStepData& info, LockStepActionType eType) {
  const auto& wish = wishAs<LockStepMonsterDeadData>(info);
  const ActionMessage message(eType, &FrameAction::playerDead);
  message->mid = wish.m_mid;
  message->killerUid = wish.m_killerUid;
  message->cardID = wish.m_cardID;
  message->svrFrame = LockStep::ServerFrame();
  return message.body;
}

void LockStepPlayerDead::RefreshAction(const LockStepActionData& info, int) {
  const auto death = payloadOf(info, &FrameAction::playerDead);
  if (!death) return;
  const int64_t rid = death->mid;
  LockStep::Log(rid, "  RecvDead() cardID:", death->cardID);
  // There all of a player's cards fight at once.
  const bool isByCard = CacheLuaVariable::Shared().m_isPeakednessPVP && rid > 0;
  CardActor* card = isByCard ? BattleTeamMgr::Instance()->GetCardByCardID(death->cardID, rid) : mainCardOfPlayer(rid);
  if (!card) return Log::plain(concat("lockstep player dead no actor ", rid));
  if (card->m_cardID != death->cardID) {
    return Log::plain(concat("lockstep player dead different cardID   ", card->m_cardID, " ", death->cardID));
  }
  const int64_t key = isByCard ? rid * kCardsPerPlayer + death->cardID : rid;
  if (const int* last = m_lastDeadFrameDic.get(key); last && *last >= death->svrFrame) {
    return Log::plain(concat("lockstep player dead already executed dead ", *last, " ", death->svrFrame));
  }
  m_lastDeadFrameDic[key] = death->svrFrame;

  card->GetCreatureData()->SetCurrentHP(0);
  if (LockStepRoles::IsHeroHere(card)) EventSys::AddEventNow(EEventType::UI_Msg_UpdatePlayerHP, card, box(0.f));
  if (card->StateType == ActorStateType::Dead) return;
  auto* killer = dynamic_cast<SceneActor*>(GameActorMgr::Instance()->GetLockStepActorByUniqueID(death->killerUid));
  card->TryChangeState(DeadEvent::Forced(killer));
  if (card->creatureComponent) card->creatureComponent->HandleCountKillMsg(killer, nullptr);
}

Ptr<CSPackageBody> LockStepRevive::GetActionString(const LockStepData& info, LockStepActionType eType) {
  const auto& wish = wishAs<LockStepPlayerRevive>(info);
  const ActionMessage message(eType, &FrameAction::Revive);
  message->index = wish.m_nIndex;
  message->maxHP = wish.m_lgMaxHP;
  message->VecPos = truncatedForWire(wish.m_vecPosition);
  message->VecForwor = truncatedForWire(wish.m_vecForword);
  message->rid = CAccMgr::Instance()->RID;
  return message.body;
}

void LockStepRevive::RefreshAction(const LockStepActionData& info, int frame) {
  const auto revival = payloadOf(info, &FrameAction::Revive);
  if (!revival || !mainCardOfPlayer(revival->rid)) return;
  LockStep::Log(frame, "  ", revival->rid, "  RecvRevive() cardID:", revival->index, "\n");
  BattleTeamMgr::Instance()->StartReviveCard(revival->rid, revival->index, revival->maxHP,
                                             vectorFromWire(revival->VecPos), vectorFromWire(revival->VecForwor));
}

// ---- Cards

Ptr<CSPackageBody> LockStepSwitchCard::GetActionString(const LockStepData& info, LockStepActionType eType) {
  const auto& wish = wishAs<LockStepSwitchCardData>(info);
  const ActionMessage message(eType, &FrameAction::card);
  message->nindex = wish.m_nCardIndex;
  message->strKey = wish.m_strSkillKey;
  m_nSwitchBeginFrame = LockStep::ServerFrame();
  return message.body;
}

void LockStepSwitchCard::RefreshAction(const LockStepActionData& info, int frame) {
  const auto wanted = payloadOf(info, &FrameAction::card);
  const auto& teams = BattleTeamMgr::Instance();
  if (!wanted || info.SCItem->rid <= 0 || teams->GetFightCards(info.SCItem->rid).empty()) return;
  if (teams->TrySwitchCardByIdx(info.SCItem->rid, wanted->nindex, /*ignoreCD=*/true)) {
    m_nSwitchBeginFrame = frame;
  } else if (const SharedLogic::ForTheView onlyHere; info.SCItem->rid == CAccMgr::Instance()->RID) {
    // Nobody comes for whom the player's keys would wait.
    m_isPushSwitch = true;
  }
}

void LockStepSwitchCard::UpdateView(int) {
  if (LockStep::ServerFrame() - m_nSwitchBeginFrame > kFramesForASwitch) m_isPushSwitch = true;
}

void LockStepSwitchCard::Release() {
  m_isPushSwitch = true;
  m_nSwitchBeginFrame = 0;
}

Ptr<CSPackageBody> LockStepMonsterGenerate::GetActionString(const LockStepData& info, LockStepActionType eType) {
  const auto& wish = wishAs<LockStepMonsterGenerateData>(info);
  const ActionMessage message(eType, &FrameAction::MonsterGen);
  message->mid = wish.m_mid;
  message->redUid = wish.m_redUid;
  message->redmonsterId = wish.m_redMonsterId;
  message->redLv = wish.m_redLv;
  message->blueUid = wish.m_blueUid;
  return message.body;
}

void LockStepMonsterGenerate::RefreshAction(const LockStepActionData& info, int) {
  const auto change = payloadOf(info, &FrameAction::MonsterGen);
  if (!change) return;
  const CardActor* card =
      change->redUid > 0 ? BattleTeamMgr::Instance()->GetCardByCardID(static_cast<int>(change->mid), change->redUid)
                         : nullptr;
  if (card && change->redmonsterId == LockStepMonsterGenerateData::FULL_SPEED_RUN) {
    // The player may have stopped since he asked.
    LockStepManager::Instance()->m_move->BeginSprint(*card);
    ActorMoveComponentData& run = card->attributeComponent->m_moveData;
    if (run.m_moveType() == EMoveType::Run) run.TransitToFullSpeedRun();
  }
  if (card && card->buffComponent && change->redmonsterId == LockStepMonsterGenerateData::BUFF_AREA_REACHED &&
      change->blueUid == 1)
    card->buffComponent->ConfirmArea(change->redLv);
  LockStep::Log(change->redUid, "  LockStepMonsterGenerate() cardID:", change->mid);
}

// ---- The battle

Ptr<CSPackageBody> LockStepSurrender::GetActionString(const LockStepData&, LockStepActionType eType) {
  return newActionBody(eType);
}

void LockStepSurrender::RefreshAction(const LockStepActionData& info, int) {
  if (info.SCItem) EventSys::AddEventNow(EEventType::UI_Msg_PlayerGiveUp, box(info.SCItem->rid));
}

Ptr<CSPackageBody> LockStepFrameHashCode::GetActionString(const LockStepData& info, LockStepActionType eType) {
  const auto& wish = wishAs<LockStepFrameHashCodeData>(info);
  const ActionMessage message(eType, &FrameAction::frameHash);
  message->frame = wish.m_frame;
  message->hashCode = wish.m_hashCode;
  return message.body;
}

void LockStepFrameHashCode::RefreshAction(const LockStepActionData& info, int) {
  const auto hash = payloadOf(info, &FrameAction::frameHash);
  if (!hash || !m_needCheck || !LogUIMgr::IsIntrannet()) return;
  if (m_frameHashDic.valueOr(hash->frame, hash->hashCode) == hash->hashCode) {
    m_frameHashDic[hash->frame] = hash->hashCode;
    return LockStep::Log("FrameHash frame:", hash->frame, " hash:", hash->hashCode);
  }
  m_needCheck = false;
  LockStepManager::Instance()->MarkSyncLost();
  CSCallLua::ShowPopupsWindow("", "检测到不同步，退出玩法后将自动上传日志", nullptr);
}

void LockStepFrameHashCode::Release() {
  m_frameHashDic.clear();
  m_needCheck = true;
}

}  // namespace brelm
