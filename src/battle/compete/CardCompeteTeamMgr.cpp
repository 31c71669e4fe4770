#include "battle/compete/CardCompeteTeamMgr.h"
#include "battle/Fight.h"
#include "battle/teams/BattleTeamMgr.h"
#include "combat/buffs/ActorBuffAddEvent.h"
#include "core/time/LockStep.h"
#include "core/time/TimerSys.h"
#include "engine/base/SharedLogic.h"
#include "lua/calls/BossCalls.h"
#include "math/random/RandomMgr.h"
#include "net/lockstep/LockStepNetMsgLogic.h"
#include "net/lockstep/actions/LockStepData.h"
#include "schema/tables/battle_modes.h"

namespace brelm {

namespace {

constexpr int kEnterBuffConstant = 2183001, kFullRoomConstant = 2183002, kOwnerBuffConstant = 2183010;
constexpr int kBossTargetSecondsConstant = 2183020, kBoxSecondsConstant = 2183021;

/// The key of a text of the scripts, with the names that go into it.
void tip(const std::string& key, const CardCompeteTeam& first, const CardCompeteTeam* second = nullptr) {
  EventSys::AddEventNow(EEventType::BossRoomTips, box(key),
                        box(first.GetActorName() + (second ? "," + second->GetActorName() : "")));
}

int64_t ridOf(const CardCompeteTeam* team) { return team ? team->Rid : 0; }

CardCompeteTeam* leaderOrSelf(CardCompeteTeam* team) { return team && team->Leader ? team->Leader : team; }

std::string uniqueIDOf(const SceneActor* actor) { return actor ? concat(actor->m_uniqueID) : "null"; }

}  // namespace

void CardCompeteTeamMgr::OnEnter() {
  using Self = CardCompeteTeamMgr;
  OnLeave();
  const std::pair<EEventType, void (Self::*)(EventArg, EventArg)> handlers[] = {
      {EEventType::OnCreateTeamFightActors, &Self::OnPlayerCreated},
      {EEventType::OnPlayerOffLine, &Self::OnPlayerOffline},
      {EEventType::ActorCreate, &Self::OnMonsterCreate},
      {EEventType::ActorAttacked, &Self::OnActorAttacked},
      {EEventType::CardActorFallDown, &Self::OnCardActorFallDown},
      {EEventType::LockstepPlayerRevive, &Self::OnPlayerRebirth},
      {EEventType::SwitchCardSuccess, &Self::OnSwitchCard},
      {EEventType::OnPlayerCardDeadAll, &Self::OnPlayerDead},
      {EEventType::OnPVPBattleStart, &Self::OnBattleStart},
      {EEventType::NPCActorHpZero, &Self::OnNpcDead},
  };
  for (const auto& [event, handler] : handlers) EventSys::AddHandler(event, bind(this, handler));

  if (const int room = CSCallLua::BossRoomGetCurrentRoomId(); room > 0)
    m_room._currentBossRoomItem = Fight::Row<ResBossRoomList>(room);
  m_room._killTimes = CSCallLua::BossRoomGetKillTimes();
  const auto whole = [](int constant) { return static_cast<int>(ConstantsData::GetDoubleValue(constant)); };
  _playerEnterBuffId = whole(kEnterBuffConstant);
  _ownerBuffId = whole(kOwnerBuffConstant);
  _bossTargetDelta = whole(kBossTargetSecondsConstant);
  _pickBoxTime = whole(kBoxSecondsConstant);
  m_canEnterPlayerCount = whole(kFullRoomConstant);
}

void CardCompeteTeamMgr::OnLeave() {
  EventSys::RemoveHander(this);
  for (const auto& [key, box] : m_room.m_boxDic) box.RemoveEffect();
  m_room = {};
  m_lastSendEvtSec = -1;
}

void CardCompeteTeamMgr::UpdateLogic(VInt deltaTime) {
  if (std::exchange(m_room._hasOperation, false)) {
    SortPlayers();
    EventSys::AddEventNow(EEventType::BossRoomOperation);
  }
  const RoomState state = m_room.m_roomState;
  if (state != RoomState::Fight && state != RoomState::PickBox) return;
  m_room.m_battleTotalTime -= deltaTime;
  if (const int seconds = Fight::WholeSeconds(m_room.m_battleTotalTime);
      std::exchange(m_lastSendEvtSec, seconds) != seconds)
    EventSys::AddEventNow(EEventType::OnBossRoomTimeCountDown, box(seconds));
  if (m_room.m_battleTotalTime <= VInt::zero)
    ChangeRoomState(state == RoomState::Fight ? RoomState::PickBox : RoomState::GameOver);
}

void CardCompeteTeamMgr::SortPlayers() {
  // The order is for the window: who decides by the players brings his own.
  const SharedLogic::ForTheView onlySeen;
  const CardCompeteTeam* own = GetTeamByRid(Fight::LocalRid());
  if (!own) return;
  std::ranges::stable_partition(m_room.allPlayers, [&](int64_t rid) {
    const CardCompeteTeam* other = GetTeamByRid(rid);
    return other->TargetTeam() == own || own->TargetTeam() == other;
  });
}

// ---- Who is in the room

Ptr<CardCompeteTeam> CardCompeteTeamMgr::GetTeam(int64_t rid) {
  return make<CardCompeteTeam>(CardCompeteTeam::CardType::Card, rid, BattleTeamMgr::Instance()->GetMainCard(rid));
}

Ptr<CardCompeteTeam> CardCompeteTeamMgr::GetTeam(SceneActor& boss) {
  return make<CardCompeteTeam>(CardCompeteTeam::CardType::Boss, boss.m_SerialID, &boss);
}

void CardCompeteTeamMgr::OnPlayerCreated(EventArg rid, EventArg) {
  if (argNumber(rid)) OnCreateTeamFightCards(*argNumber(rid));
}

void CardCompeteTeamMgr::OnCreateTeamFightCards(int64_t rid) {
  if (!m_room.allPlayers.contains(rid)) m_room.allPlayers.add(rid);
  if (!GetTeamByRid(rid)) {
    CardActor* card = BattleTeamMgr::Instance()->GetMainCard(rid);
    m_room.ridTeamMap[rid] = GetTeam(rid);
    GetTeamByRid(rid)->SetActorCamp(CampType::GreenCamp);
    AddBuffToTarget(card, _playerEnterBuffId);
    AddRoomBuff(card);
    if (card && card->m_inviteRid > 0) OnCombineAction(rid, card->m_inviteRid);
  }
  EventSys::AddEventNow(EEventType::UpdatePlayUICardInfo);
  EventSys::AddEventNow(EEventType::BossRoomPlayerEnter, box(true), box(rid));
}

void CardCompeteTeamMgr::AddBuffToTarget(SceneActor* actor, int buffId, int count) {
  if (!actor || buffId == 0) return;
  actor->HandleAddTargetBuff({.m_targetActor = actor, .m_buffId = buffId, .m_buffStackCount = std::max(count - 1, 0)});
}

void CardCompeteTeamMgr::AddRoomBuff(SceneActor* actor) const {
  if (m_room._currentBossRoomItem) AddBuffToTarget(actor, m_room._currentBossRoomItem->roombuff);
}

void CardCompeteTeamMgr::OnMonsterCreate(EventArg actor, EventArg) {
  auto* monster = argAs<SceneActor>(actor);
  if (!monster || argAs<CardActor>(actor)) return;
  if (!m_room.bossTeam) m_room.bossTeam = GetTeam(*monster);
  const int kills = m_room._killTimes;
  if (kills == 0 || !m_room._currentBossRoomItem) return;
  const int buff = kills < 0 ? m_room._currentBossRoomItem->debuffID : m_room._currentBossRoomItem->buffID;
  TimerSys::Instance()->AddFrameEvtByLeftFrame(weakly(monster,
                                                      [=](int) {
                                                        AddBuffToTarget(monster, buff, std::abs(kills));
                                                        EventSys::AddEvent(EEventType::UpdateTarget);
                                                      }),
                                               1);
}

void CardCompeteTeamMgr::OnPlayerOffline(EventArg rid, EventArg) {
  CardCompeteTeam* team = GetTeamByRid(argNumber(rid).value_or(0));
  if (!team) return;
  RemoveAllTarget(*team);
  if (team->HasLocalCombiner()) tip("CancelCombine", *team);
  team->SetTargetTeam(nullptr);
  team->ClearAllMember();
  if (team->Leader && team->Leader->IsLocal()) tip("CancelBeCombine", *team);
  team->CancelCombine();
  if (team == BossOwner()) {
    SetBossOwner(nullptr);
    EventSys::AddEventNow(EEventType::BossRoomOwnerChange);
  }
  m_room.allPlayers.remove(team->Rid);
  EventSys::AddEventNow(EEventType::BossRoomPlayerEnter, box(false), box(team->Rid));
}

// ---- What the players want

void CardCompeteTeamMgr::SendBossRoomOperation(int eType, int64_t opPlayer, int64_t targetPlayer) {
  LockStepNetMsgLogic::SendClientAction(static_cast<LockStepActionType>(eType),
                                        LockStepBossRoomFrameData(opPlayer, targetPlayer));
}

void CardCompeteTeamMgr::SendBossRoomPickUpBox(int box_serial_id) {
  SendBossRoomOperation(static_cast<int>(LockStepActionType::ePlayer_PickUpBox), Fight::LocalRid(), box_serial_id);
}

void CardCompeteTeamMgr::SendRebirthPlayer() {
  if (const SceneActor* hero = Fight::Hero())
    BattleTeamMgr::Instance()->RequestRevivePlayerCard(Fight::LocalRid(), 0, hero->GetViewPosition(),
                                                       hero->GetViewForward());
}

std::optional<CardCompeteTeamMgr::Pair> CardCompeteTeamMgr::PairOf(int64_t own, int64_t other) const {
  CardCompeteTeam *first = GetTeamByRid(own), *second = GetTeamByRid(other);
  // A wish may cross with the news that the other has left.
  const bool areBothHere = m_room.allPlayers.contains(own) && m_room.allPlayers.contains(other);
  if (m_room.m_roomState != RoomState::Fight || !first || !second || first == second || !areBothHere ||
      first->IsEliminated || second->IsEliminated)
    return std::nullopt;
  return Pair{*first, *second};
}

void CardCompeteTeamMgr::OnCombineAction(int64_t opPlayer, int64_t beCombiner) {
  const auto pair = PairOf(opPlayer, beCombiner);
  if (!pair) return;
  auto& [own, other] = *pair;
  if (&own == BossOwner() || other.TargetTeam() == &own || own.Leader == &other) return;
  if (own.Leader && own.Leader == other.Leader) {
    if (own.IsLocal()) tip("HasCombineOther", other, own.Leader);
    return;
  }
  own.CancelCombine();
  if (own.HasLocalCombiner()) tip("LeadIsNull", own);
  own.ClearAllMember();
  own.CombineOther(&other);
  m_room._hasOperation = true;
  if (own.IsLocal()) tip("CombineOther", other);
  if (other.IsLocal()) tip("BeCombine", own);
}

void CardCompeteTeamMgr::OnCancelCombineAction(int64_t opPlayer, int64_t beCombiner) {
  const auto pair = PairOf(opPlayer, beCombiner);
  if (!pair || pair->own.Leader != &pair->other) return;
  auto& [own, other] = *pair;
  own.CancelCombine();
  m_room._hasOperation = true;
  if (own.IsLocal()) tip("CancelCombine", other);
  if (other.IsLocal()) tip("CancelBeCombine", own);
}

void CardCompeteTeamMgr::OnAttackAction(int64_t attacker, int64_t beAttacker) {
  const auto pair = PairOf(attacker, beAttacker);
  if (!pair) return;
  auto& [own, other] = *pair;
  own.CancelCombine();
  if (own.IsYourCombiner(&other)) {
    other.CancelCombine();
    if (other.IsLocal()) tip("CancelCombine", own);
    if (own.IsLocal()) tip("AttackYouCancelCombine", other);
  }
  own.SetTargetTeam(&other);
  m_room._hasOperation = true;
  const bool isInGuild = IsSameGuild(attacker, beAttacker);
  if (other.IsLocal()) tip(isInGuild ? "BeAttackByGuild" : "BeAttack", own);
  if (own.IsLocal()) tip(isInGuild ? "AttackOtherByGuild" : "AttackOther", other);
  if (IsMyLeader(attacker)) tip("CombineAttackOther", own, &other);
}

void CardCompeteTeamMgr::OnCancelAttackAction(int64_t attacker, int64_t beAttacker) {
  const auto pair = PairOf(attacker, beAttacker);
  if (!pair || pair->own.TargetTeam() != &pair->other || pair->own.Leader) return;
  auto& [own, other] = *pair;
  own.SetTargetTeam(nullptr);
  m_room._hasOperation = true;
  if (own.IsLocal()) tip("CancelAttack", other);
  if (IsMyLeader(attacker)) tip("CombineCancelAttack", own, &other);
}

// ---- The fight

void CardCompeteTeamMgr::SetBossOwner(CardCompeteTeam* owner) {
  m_room._bossOwner = owner;
  if (owner) AddBuffToTarget(owner->Actor, _ownerBuffId);
}

void CardCompeteTeamMgr::RemoveAllTarget(const CardCompeteTeam& target) {
  for (const auto& [rid, team] : m_room.ridTeamMap) {
    if (team->TargetTeam() == &target) team->SetTargetTeam(nullptr);
  }
}

void CardCompeteTeamMgr::OnActorAttacked(EventArg attacker, EventArg attacked) {
  auto* card = argAs<CardActor>(attacker);
  if (!card || argAs<CardActor>(attacked)) return;
  UpdateBossTarget(card);
  if (BossOwner() || !TeamOf(card)) return;
  SetBossOwner(leaderOrSelf(TeamOf(card)));
  EventSys::AddEventNow(EEventType::BossRoomOwnerChange);
  LockStep::Log(" CardCompeteOnAtk target:", uniqueIDOf(BossOwner()->Actor), " attacker:", card->m_uniqueID);
}

void CardCompeteTeamMgr::UpdateBossTarget(CardActor* attacker) {
  if (!m_room.bossTarget) m_room.bossTarget = attacker;
  if (m_room.bossTarget == attacker) m_room.preAttackTime = Fight::Time();
}

SceneActor* CardCompeteTeamMgr::GetCurrentTarget() {
  if (m_room.preAttackTime == VInt::zero) return nullptr;
  if (Fight::Time() - m_room.preAttackTime < _bossTargetDelta) return m_room.bossTarget;
  List<int64_t> candidates = m_room.allPlayers;
  candidates.removeIf([this](int64_t rid) { return IsEliminate(rid); });
  if (candidates.empty()) return nullptr;
  candidates.sort();
  int index = RandomMgr::Instance()->GetRandom(0, candidates.count() - 1, true);
  if (m_room.bossTarget && m_room.bossTarget->Rid() == candidates[index]) index = (index + 1) % candidates.count();
  m_room.preAttackTime = Fight::Time();
  return m_room.bossTarget = dynamic_cast<CardActor*>(static_cast<SceneActor*>(GetTeamByRid(candidates[index])->Actor));
}

void CardCompeteTeamMgr::OnCardActorFallDown(EventArg killer, EventArg fallen) {
  CardCompeteTeam *team = TeamOf(fallen.get()), *victor = TeamOf(killer.get());
  const auto* by = argAs<SceneActor>(killer);
  if (!team) return;
  RemoveAllTarget(*team);
  if (team == BossOwner()) {
    SetBossOwner(leaderOrSelf(victor));
    EventSys::AddEventNow(EEventType::BossRoomOwnerChange);
    LockStep::Log("CardCompeteOnFallDown target:",
                  uniqueIDOf(BossOwner() ? static_cast<SceneActor*>(BossOwner()->Actor) : nullptr),
                  " killer:", uniqueIDOf(by));
  }
  m_room._hasOperation = true;
  if (team->IsLocal()) {
    ++m_room._rebirthCount;
    EventSys::AddEvent(EEventType::BossRoomPlayerFallDown, box(true), box(by ? by->name : std::string()));
  }
  if (victor && victor->IsLocal())
    EventSys::AddEventNow(EEventType::BossRoomTips, box(std::string("KillOther")), box(team->Rid));
}

void CardCompeteTeamMgr::OnPlayerRebirth(EventArg card, EventArg) {
  CardCompeteTeam* team = TeamOf(card.get());
  if (!team) return;
  team->Actor = argAs<CardActor>(card);
  team->SetActorCamp(CampType::GreenCamp);
  if (team->IsEliminated) return;
  AddRoomBuff(team->Actor);
  EventSys::AddEventNow(EEventType::BossRoomPlayerFallDown, box(false), box(team->Rid));
}

void CardCompeteTeamMgr::OnSwitchCard(EventArg leaving, EventArg incoming) {
  const auto* former = argAs<CardActor>(leaving);
  auto* card = argAs<CardActor>(incoming);
  CardCompeteTeam* team = card ? TeamOf(card) : nullptr;
  if (!team || !former) return;
  team->Actor = card;
  team->SetActorCamp(former->attrCompCamp());
  if (m_room.bossTarget == former) m_room.bossTarget = card;
}

void CardCompeteTeamMgr::OnPlayerDead(EventArg player, EventArg) {
  const int64_t rid = argNumber(player).value_or(0);
  if (rid < 1 || m_room.m_outPlayers.contains(rid)) return;
  m_room.m_outPlayers.add(rid);
  CardCompeteTeam* team = GetTeamByRid(rid);
  if (team) team->PlayerFail();

  List<int64_t> survivors = m_room.allPlayers;
  survivors.removeIf([this](int64_t one) { return m_room.m_outPlayers.contains(one); });
  if (m_room.allPlayers.count() == m_canEnterPlayerCount && survivors.count() == 1) {
    SetBossOwner(GetTeamByRid(survivors[0]));
    ChangeRoomState(RoomState::PickBox);
  }
  if (team) tip("PlayerDead", *team);
  if (team && team->IsLocal()) EventSys::AddEventNow(EEventType::BossRoomTips, box(std::string("PlayerAllDeadReport")));
}

// ---- Questions

CardCompeteTeam* CardCompeteTeamMgr::GetTeamByRid(int64_t rid) const {
  return m_room.ridTeamMap.valueOr(rid, nullptr).get();
}

CardCompeteTeam* CardCompeteTeamMgr::TeamOf(const Object* actor) const {
  const auto* card = dynamic_cast<const CardActor*>(actor);
  return card ? GetTeamByRid(card->Rid()) : nullptr;
}

SceneActor* CardCompeteTeamMgr::GetTargetByRid(int64_t rid) const {
  const CardCompeteTeam* team = GetTeamByRid(rid);
  return team && !team->IsEliminated && m_room.m_roomState == RoomState::Fight ? team->Target() : nullptr;
}

SceneActor* CardCompeteTeamMgr::GetTargetByActor(SceneActor* actor) {
  const auto* card = dynamic_cast<CardActor*>(actor);
  return card ? GetTargetByRid(card->Rid()) : GetCurrentTarget();
}

bool CardCompeteTeamMgr::CheckIsEnemy(SceneActor* actor, SceneActor* checkActor, bool) const {
  const CardCompeteTeam* team = dynamic_cast<CardActor*>(actor) ? TeamOf(actor) : BossOwner();
  return team && checkActor && team->Target() == checkActor;
}

List<SceneActor*>& CardCompeteTeamMgr::GetTeamMemberByActor(SceneActor* actor, List<SceneActor*>& result) const {
  const auto add = [&](const CardCompeteTeam* team) {
    if (team && team->Actor) result.add(team->Actor);
  };
  const CardCompeteTeam* own = TeamOf(actor);
  add(dynamic_cast<CardActor*>(actor) ? own : BossOwner());
  if (own) std::ranges::for_each(own->MemberList, add);
  return result;
}

int64_t CardCompeteTeamMgr::GetCurTargetRid(int64_t playerRid) const {
  const CardCompeteTeam* team = GetTeamByRid(playerRid);
  return team ? ridOf(team->TargetTeam()) : 0;
}

int64_t CardCompeteTeamMgr::GetCombineRid(int64_t playerRid) const {
  const CardCompeteTeam* team = GetTeamByRid(playerRid);
  return team ? ridOf(team->Leader) : 0;
}

int64_t CardCompeteTeamMgr::GetBossOwnerRid() const { return ridOf(BossOwner()); }

bool CardCompeteTeamMgr::CheckIsCombineTarget(int64_t rid, int64_t targetRid) const {
  return targetRid != 0 && GetCurTargetRid(GetCombineRid(rid)) == targetRid;
}

bool CardCompeteTeamMgr::IsEliminate(int64_t rid) const { return GetTeamByRid(rid) && GetTeamByRid(rid)->IsEliminated; }

bool CardCompeteTeamMgr::IsMyLeader(int64_t rid) const {
  const SharedLogic::ForTheView onlyTold;
  return rid != 0 && GetCombineRid(Fight::LocalRid()) == rid;
}

float CardCompeteTeamMgr::GetOwnerBuffAdd() const {
  const Ptr<MonsterData> data = BossOwner() && BossOwner()->Actor ? BossOwner()->Actor->GetMonsterData() : nullptr;
  return data ? data->GetAttributeValue(CreatureAttributeType::MaxHP, CreatureAttributeValueType::BuffScale).scalar()
              : 0;
}

bool CardCompeteTeamMgr::IsSameGuild(int64_t opRid, int64_t targetRid) const {
  const auto guildOf = [this](int64_t rid) {
    const CardCompeteTeam* team = GetTeamByRid(rid);
    const auto* card = team ? dynamic_cast<CardActor*>(static_cast<SceneActor*>(team->Actor)) : nullptr;
    return card ? card->m_guildId : 0;
  };
  return guildOf(opRid) > 0 && guildOf(opRid) == guildOf(targetRid);
}

}  // namespace brelm
