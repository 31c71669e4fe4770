/*
 * Runs a fight of two camps over one stronghold: a countdown, revival after a wait, occupation and
 * resource, and the players' scores. Events change the round's data as cards enter, fall or quit,
 * and UpdateLogic moves the clocks forward each tick. Both work on m_round, which is replaced as a
 * whole to begin afresh, while m_prepareTime lives outside it. The camp with more cards inside
 * first fills the occupation progress and then gathers resource; a full resource sends the event
 * that ends the battle. Interface events follow the changes to the stronghold and the scores.
 */
#include "battle/flow/SceneBattlePvPComponent.h"
#include "battle/Fight.h"
#include "battle/flow/BattleConstants.h"
#include "battle/statistics/CFightInfoSys.h"
#include "battle/statistics/PVPFightInfoSys.h"
#include "battle/teams/BattleTeamMgr.h"
#include "engine/base/SharedLogic.h"
#include "lua/calls/PvpCalls.h"
#include "net/lockstep/LockStepBattleField.h"
#include "net/lockstep/LockStepManager.h"

namespace brelm {

namespace {

// The limit of both the occupation progress and a camp's resource.
constexpr int kFull = 100;
constexpr int kNotifyResource = 80;
/// Players score when the resource has grown by more than this, and when their damage has by this.
constexpr int kResourceScoreStep = 4;
constexpr int64_t kDamageScoreStep = 10000;

void tellPrepareTime(int seconds) { EventSys::AddEventNow(EEventType::UI_Msg_TimeCount, box(true), box(seconds)); }

}  // namespace

void SceneBattlePvPComponent::EnterLogic() {
  using Self = SceneBattlePvPComponent;
  EventSys::AddHandler(EEventType::SceneFinish, bind(this, &Self::HandleSceneFinish));
  EventSys::AddHandler(EEventType::PlayerEnterStronghold, bind(this, &Self::OnPlayerEnterStronghold));
  EventSys::AddHandler(EEventType::OnPVPBattleStart, bind(this, &Self::HandleBattleStart));
  EventSys::AddHandler(EEventType::CardActorFallDown, bind(this, &Self::HandlePlayerDeath));
  EventSys::AddHandler(EEventType::OnPlayerQuit, bind(this, &Self::HandlePlayerQuit));
  EventSys::AddHandler(EEventType::OnCreateTeamFightActors, bind(this, &Self::OnCreateTeamFightCards));
  EventSys::AddHandler(EEventType::OnPlayerDamageChange, bind(this, &Self::OnPlayerDamageChange));
  EventSys::AddHandler(EEventType::UI_Msg_GBKBattleInfoReset, bind(this, &Self::OnHandleGBKBattleInfoReset));

  m_defaultDeathTime = ConstantsData::GetIntValue(2092046);
  m_deathTimeAdd = ConstantsData::GetIntValue(2092054);
  m_resourceProgressAdd = ConstantsData::GetIntValue(2092044);
  m_ocupiesProgressAdd = ConstantsData::GetIntValue(2092041);
  m_strongHoldScoreCoef = ConstantsData::GetIntValue(2092057);
  m_killScoreCoef = ConstantsData::GetIntValue(2092056);
  m_damageScoreCoef = ConstantsData::GetIntValue(2092055);

  // Any value of zero or less keeps UpdateCountDown idle; HandleBattleStart sets the real time.
  m_prepareTime = VInt::negativeOne;
  m_round = {};
  m_strongHoldUpdateData->Clear();
  // The AI stays off through loading and preparation, until UpdateCountDown runs out and enables
  // it.
  Fight::EnableAI(false);
  BeginEntry();
  StartLoading();
  StartTicking();
}

void SceneBattlePvPComponent::InitGameScene() {
  // Only in the guild battle's waiting area do the cards not come from the server's frames.
  if (isOnMap(MapKind::GUILD_GBK3v3) && !Fight::IsLockStep()) return SceneModeComponent::InitGameScene();
  InitCamera();
  SetState(1, 1);
}

void SceneBattlePvPComponent::UpdateLogic(const VInt& deltaTime) {
  if (TakeStart()) {
    CheckGameState();
    // Init precedes the first Update of the same tick below.
    PVPFightInfoSys::Instance()->Init();
    AnnounceStart();
  }
  PVPFightInfoSys::Instance()->Update();
  UpdateCountDown(deltaTime);
  UpdateRevive(deltaTime);
  UpdateStrongholdResource(deltaTime);
}

void SceneBattlePvPComponent::OnHandleGBKBattleInfoReset(EventArg, EventArg) {
  // Clears the revive queue, stronghold, holder and scores together, so no part of the old round
  // can mix with the new one.
  m_round = {};
  m_strongHoldUpdateData->Clear();
  // The next round starts as the first did, with the next tick.
  if (Fight::IsLockStep() && isOnMap(MapKind::GUILD_GBK3v3) && m_loadProgress == 1) m_isLoadedPlayer = false;
}

void SceneBattlePvPComponent::Leave() {
  m_round = {};
  // Undoes the switch made on entry, since a player may leave before the countdown has enabled the
  // AI.
  Fight::EnableAI(true);
  if (const auto& notices = PVPFightInfoSys::InstanceIfExists()) notices->Clear();
  SceneModeComponent::Leave();
}

// ---- Before the fight

void SceneBattlePvPComponent::HandleBattleStart(EventArg, EventArg) {
  const int seconds = ConstantsData::GetIntValue(BattleConstants::kPrepareSeconds);
  m_prepareTime = seconds;
  if (seconds > 0) Fight::EnableAI(false);
  tellPrepareTime(seconds);
}

void SceneBattlePvPComponent::UpdateCountDown(VInt deltaTime) {
  // Besides skipping an idle countdown, this makes the closing steps below run once: after them
  // the time is zero or less, and the next tick returns here.
  if (m_prepareTime <= VInt::zero) return;
  m_prepareTime -= deltaTime;
  if (m_prepareTime > VInt::zero) {
    // Rounded up, so 2.3 seconds left show as 3, and zero is told only by the end itself. The
    // exchange limits the message to ticks where the whole second changes.
    const int seconds = m_prepareTime.ceilToInt();
    if (std::exchange(m_round.m_lastCountDownSec, seconds) != seconds) tellPrepareTime(seconds);
    return;
  }
  tellPrepareTime(0);
  Fight::EnableAI(true);
  CSCallLua::BattleFieldSys_SetBattleCountTimeStart(true);
  if (const auto& field = LockStepManager::Instance()->m_battleField) field->DestroyPvpDoors();
}

// ---- The dead

void SceneBattlePvPComponent::HandlePlayerDeath(EventArg killer, EventArg fallen) {
  const auto* card = argAs<CardActor>(fallen);
  if (!card) return;
  const int64_t rid = card->Rid();
  // A death without a killer is not counted.
  const int earlierDeaths = std::max(CFightInfoSys::Instance()->GetPlayerDeathCount(rid) - 1, 0);
  const VInt wait = m_defaultDeathTime + m_deathTimeAdd * earlierDeaths;
  List<PlayerReviveData>& queue = m_round.m_playerReviveWaitInfo;
  const auto queued = std::ranges::find(queue, rid, &PlayerReviveData::m_rid);
  // One entry per player: a further death while he waits restarts his time instead of queueing him
  // twice.
  if (queued == queue.end()) {
    queue.add({rid, wait});
  } else {
    queued->m_leftTime = wait;
  }
  // A fallen card no longer counts for its camp, which can change the holder at once.
  SetInStronghold(*card, false);
  if (const auto* winner = argAs<CardActor>(killer)) AddPlayerKillScore(winner->Rid());
}

void SceneBattlePvPComponent::UpdateRevive(VInt deltaTime) {
  List<PlayerReviveData>& queue = m_round.m_playerReviveWaitInfo;
  // Runs backwards so that a removal does not shift entries still to be visited. The min guards
  // against calls in the body that shorten the queue: if it is emptied at i = 2, the next index is
  // -1 and the loop ends.
  for (int i = queue.count() - 1; i >= 0; i = std::min(i, queue.count()) - 1) {
    queue[i].m_leftTime -= deltaTime;
    // Copied rather than referenced, because the entry is removed below while rid is still needed.
    const auto [rid, leftTime] = queue[i];
    if (leftTime > VInt::zero) {
      const SharedLogic::ForTheView onlySeen;
      const int seconds = leftTime.ceilToInt();
      if (rid == Fight::LocalRid() && std::exchange(m_round.m_lastReviveCountDownSec, seconds) != seconds)
        EventSys::AddEventNow(EEventType::UI_Msg_ReviveCountDown, box(seconds));
    } else if (const CardActor* card = BattleTeamMgr::Instance()->GetCardByIdx(0, rid)) {
      // Reached only when the player's card is found; without one the entry stays and is tried
      // again on the next tick.
      queue.removeAt(i);
      // After a fall the next card has become the first, and fights on.
      if (Fight::HasHealth(card)) continue;
      BattleTeamMgr::Instance()->StartReviveCard(rid, 0, card->GetCreatureData()->m_maxHP().scalarL(),
                                                 card->m_bornPosition,
                                                 VInt3::forward.RotateY(card->m_bornRotation.y.scalari()));
    }
  }
}

// ---- The stronghold

SceneBattlePvPComponent::StrongholdTeamOccupyData* SceneBattlePvPComponent::StrongholdOf(PvpCamp camp) {
  // Null for any other camp, which callers use to skip cards and holders without a side.
  if (camp == PvpCamp::Blue) return &m_round.m_blueTeamStrongholdData;
  return camp == PvpCamp::Red ? &m_round.m_redTeamStrongholdData : nullptr;
}

int SceneBattlePvPComponent::GetResourceScoreByCamp(PvpCamp camp) const {
  if (camp == PvpCamp::Blue) return m_round.m_blueTeamStrongholdData.m_curResource;
  return camp == PvpCamp::Red ? m_round.m_redTeamStrongholdData.m_curResource : 0;
}

void SceneBattlePvPComponent::OnPlayerEnterStronghold(EventArg card, EventArg isInside) {
  if (const auto* actor = argAs<CardActor>(card)) SetInStronghold(*actor, argFlag(isInside).value_or(false));
}

void SceneBattlePvPComponent::HandlePlayerQuit(EventArg rid, EventArg) {
  for (StrongholdTeamOccupyData* camp : {&m_round.m_blueTeamStrongholdData, &m_round.m_redTeamStrongholdData}) {
    for (const auto& [card, player] : camp->m_enterPlayers) {
      if (player == toInt64(rid)) camp->m_enterPlayers.remove(card);
    }
  }
  RefreshHolder();
}

void SceneBattlePvPComponent::SetInStronghold(const CardActor& card, bool isInside) {
  // Keyed by the card's unique id, so entering twice counts once and leaving without having
  // entered changes nothing.
  if (StrongholdTeamOccupyData* camp = StrongholdOf(card.pvpCamp)) {
    if (isInside) {
      camp->m_enterPlayers[card.m_uniqueID] = card.Rid();
    } else {
      camp->m_enterPlayers.remove(card.m_uniqueID);
    }
  }
  RefreshHolder();
}

void SceneBattlePvPComponent::RefreshHolder() {
  // Cards are compared, not players: 2 against 1 gives the camp with 2 the hold, and equal numbers
  // give it to nobody.
  const int lead =
      m_round.m_blueTeamStrongholdData.m_enterPlayers.count() - m_round.m_redTeamStrongholdData.m_enterPlayers.count();
  const PvpCamp holder = lead > 0 ? PvpCamp::Blue : lead < 0 ? PvpCamp::Red : PvpCamp::None;
  // Any change of holder, a tie included, discards the progress: if Blue is at 60 and a Red card
  // makes it 1 to 1, the next holder starts from 0. The resource already gathered stays with its
  // camp.
  if (std::exchange(m_round.m_holdOwner, holder) != holder) {
    m_round.m_occupiesProgress = 0;
    m_round.m_updateStrongHoldTime = VInt::zero;
  }
  SendUpdateStronghold();
}

void SceneBattlePvPComponent::UpdateStrongholdResource(VInt deltaTime) {
  StrongholdTeamOccupyData* holder = StrongholdOf(m_round.m_holdOwner);
  if (!holder) return;
  m_round.m_updateStrongHoldTime += deltaTime;
  if (m_round.m_updateStrongHoldTime < VInt::One) return;
  // Subtracting instead of zeroing keeps the remainder: 1.25 leaves 0.25 for the next second. At
  // most one step is taken per tick, so a long tick is caught up over the following ones.
  m_round.m_updateStrongHoldTime -= VInt::One;
  // The second that fills the progress gathers nothing yet; resource starts with the following
  // one.
  if (m_round.m_occupiesProgress < kFull) {
    m_round.m_occupiesProgress = std::min(kFull, m_round.m_occupiesProgress + m_ocupiesProgressAdd);
  } else {
    GatherResource(*holder);
  }
  SendUpdateStronghold();
}

void SceneBattlePvPComponent::GatherResource(StrongholdTeamOccupyData& holder) {
  holder.m_curResource += m_resourceProgressAdd;
  // Small gains are collected until they exceed the step. With 2 per second, gains of 2 and 4
  // wait, and the third second scores 6 at once.
  if (const int gain = holder.m_curResource - holder.m_lastCalcScoreResource; gain > kResourceScoreStep) {
    holder.m_lastCalcScoreResource = holder.m_curResource;
    AddPlayerStrongholdScore(m_round.m_holdOwner, gain);
  }
  if (holder.m_curResource >= kNotifyResource) holder.m_haveShownNotify = true;
  if (holder.m_curResource < kFull) return;
  // Capped before the event goes out, so a handler that asks for the camp's resource reads 100 and
  // no more.
  holder.m_curResource = kFull;
  EventSys::AddEventNow(EEventType::BattlePVP_Dungeon_End);
}

void SceneBattlePvPComponent::SendUpdateStronghold() {
  // The same object is refilled for each event, so a listener that wants to keep a moment's values
  // has to copy them.
  StrongHoldUpdateData& data = *m_strongHoldUpdateData;
  data.m_holdOwner = static_cast<int>(m_round.m_holdOwner);
  data.m_curHoldResource = GetResourceScoreByCamp(m_round.m_holdOwner);
  data.m_occupiesProgress = m_round.m_occupiesProgress;
  data.m_bluePlayerEnterCnt = m_round.m_blueTeamStrongholdData.m_enterPlayers.count();
  data.m_redPlayerEnterCnt = m_round.m_redTeamStrongholdData.m_enterPlayers.count();
  EventSys::AddEventNow(EEventType::UI_Msg_UpdatePVPStrongHold, m_strongHoldUpdateData);
}

// ---- Scores

void SceneBattlePvPComponent::OnCreateTeamFightCards(EventArg rid, EventArg actors) {
  const auto cards = argList<SceneActor*>(actors);
  if (!cards || cards->empty()) return;
  // The lookup creates the player's entry, and the kill, damage and stronghold scores go only to
  // players who have one. For a player already known it keeps his points, and the camp is set just
  // while it is still None.
  BattlePVP3V3ScoreData& score = m_round.m_playerScoreDic[toInt64(rid)];
  score.m_rid = toInt64(rid);
  const auto* first = dynamic_cast<const CardActor*>(cards->front());
  if (first && score.m_pvpCamp == PvpCamp::None) score.m_pvpCamp = first->pvpCamp;
  SendPlayerScore();
}

void SceneBattlePvPComponent::OnPlayerDamageChange(EventArg rid, EventArg total) {
  AddPlayerDamageScore(toInt64(rid), toInt64(total));
}

void SceneBattlePvPComponent::AddPlayerKillScore(int64_t rid) {
  BattlePVP3V3ScoreData* score = m_round.m_playerScoreDic.get(rid);
  if (!score) return;
  score->m_killScore += m_killScoreCoef;
  SendPlayerScore();
}

void SceneBattlePvPComponent::AddPlayerDamageScore(int64_t rid, int64_t total) {
  BattlePVP3V3ScoreData* score = m_round.m_playerScoreDic.get(rid);
  // Skips the update until the damage has grown by a full step since the last calculation: after
  // one at 25000, the next comes at 35000 or more.
  if (!score || total - score->m_lastCalcScoreDamage < kDamageScoreStep) return;
  // Computed from the whole total and assigned, not added, so rounding errors do not pile up. A
  // total of 25000 with a coefficient of 3 gives 7.5, which rounds to 8.
  score->m_damageScore = RoundHalfEven<int32_t>(static_cast<double>(total) * m_damageScoreCoef / kDamageScoreStep);
  score->m_lastCalcScoreDamage = total;
  SendPlayerScore();
}

void SceneBattlePvPComponent::AddPlayerStrongholdScore(PvpCamp camp, int resource) {
  for (auto& [rid, score] : m_round.m_playerScoreDic) {
    // Each player of the camp gets the full amount, whether or not his card stands in the
    // stronghold; it is not divided among them.
    if (score.m_pvpCamp == camp) score.m_strongholdScore += resource * m_strongHoldScoreCoef;
  }
  SendPlayerScore();
}

// The event carries no data: it tells that scores have changed, not whose.
void SceneBattlePvPComponent::SendPlayerScore() { EventSys::AddEventNow(EEventType::UI_Msg_Battle3V3ScoreChange); }

}  // namespace brelm
