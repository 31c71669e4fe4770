/*
 * Plays the server of a lockstep battle by defining the client's network methods itself, so that
 * requests end up in a queue in this process. The client's regular call of `UpdateStateMachine`
 * empties that queue, which delivers replies and frame messages in order. Actions are also
 * recorded by frame, so that a client whose link was down can ask for what it missed. The stage
 * drives both sides: it closes a server frame and then renders the time that belongs to it.
 */
#include "lockstep/LoopbackBattle.h"

#include "battle/teams/BattleContextMgr.h"
#include "battle/teams/BattleTeamMgr.h"
#include "engine/script/ScriptTable.h"
#include "net/CNetSys.h"
#include "net/NetUIMgr.h"
#include "net/lockstep/LEStream.h"
#include "net/lockstep/LSStream.h"
#include "net/lockstep/LockStepEnterBattle.h"
#include "net/lockstep/actions/LockStepAction.h"
#include "net/tcp/TCPNetMgr.h"
#include "net/udp/UDPNetMgr.h"
#include "records/Codec.h"
#include "schema/enums/CS_CMD.h"
#include "schema/enums/CardTeamType.h"
#include "schema/wire/envelope.h"
#include "schema/wire/shared_cards.h"

namespace brelm {
namespace {

LoopbackBattle& loopback() { return LoopbackBattle::Shared(); }

// The link is tested twice, on sending and on arrival, so a message still under way when the link
// falls is lost, as on a real line.
void deliver(const std::string& message) {
  if (!loopback().isLinkUp) return;
  loopback().underWay.push_back([message] {
    if (loopback().isLinkUp) loopback().onFrameSync(LSStream::UnPack(message, 0, static_cast<int>(message.size()), 0));
  });
}

/// Without the head that the link replaces.
std::string messageOf(const Ptr<CSPackage>& pack) { return LSStream::Pack(pack, 0).value().substr(3); }

std::string framesFrom(int64_t seq) {
  OLEStream blob;
  // Starts at the beginning of the block of 30 that holds the wanted frame: for 45, 44 / 30 * 30 =
  // 30, the index of frame 31. The client thus may receive frames it already has. The open frame
  // is included.
  for (auto frame = static_cast<size_t>((seq - 1) / 30 * 30); frame < loopback().frames.size(); ++frame) {
    blob.PushByte(0xFF);
    for (const std::string& message : loopback().frames[frame]) {
      // The type byte is written by itself and not counted in the length, so a message must have
      // at least that byte.
      const int length = static_cast<int>(message.size()) - 1;
      blob.PushByte(message[0]);
      blob.PushUInt16(static_cast<uint16_t>(length));
      blob.Push(message, 1, length);
    }
  }
  return blob.Data();
}

Ptr<cardItem> serversCard(int id) {
  const Ptr<cardItem> card = BattleContextMgr::CreateNewCardItem(CardTeamType::MainTeam, id);
  // Health, attack, defence, guard, and what that regains in a second.
  for (const auto& [attribute, value] : {std::pair(1, 20000), {2, 30}, {3, 10}, {15, 100}, {16, 10}}) {
    card->attrs.add(make<FightAttr>());
    card->attrs.back()->id = attribute;
    card->attrs.back()->val = value;
  }
  return card;
}

void answer(const Ptr<CSPackageBody>& request, const NetMsgCallBack& accepted, const NetMsgCallBack& refused) {
  const auto reply = make<SCPackage>();
  reply->head = make<SCPackageHead>();
  // The code alone picks the callback at the end; the body is filled in for a refusal as well.
  reply->head->errno_ = static_cast<int>(loopback().refusal);
  reply->body = make<SCPackageBody>();
  if (request->areaEnter) {
    // Refused entries count too, so a test can see repeated attempts.
    ++loopback().entries;
    const auto area = reply->body->areaEnterPush = make<SCAreaEnterPush>();
    area->udp_addr = make<UDPAddr>();
    area->area_id = request->areaEnter->aid;
    area->seed = LoopbackBattle::kSeed;
  } else {
    reply->body->syncFrameState = make<SCSyncFrameState>();
    // The exchange empties the forged state as it is used, so the next request gets the true
    // frames again.
    reply->body->syncFrameState->frames =
        std::exchange(loopback().forgedState, std::nullopt).value_or(framesFrom(request->frameStateGet->seq));
  }
  (reply->head->errno_ == 0 ? accepted : refused)(reply);
}

}  // namespace

// ---- The server

void LoopbackBattle::add(const std::string& message) {
  // Recorded before it is sent, and also while the link is down: that is how a missed action can
  // be fetched later.
  frames.back().push_back(message);
  deliver(message);
}

void LoopbackBattle::add(LockStepActionType type, const FrameAction& info) {
  add(static_cast<char>(type) + encode(info));
}

void LoopbackBattle::addAs(int roleIndex, LockStepActionType type, const LockStepData& data) {
  const auto pack = make<CSPackage>();
  // The client's own action class builds the bytes, so they have the form in which a client sends
  // them. Only the role index, the byte after the type, is then replaced by that of the other
  // player.
  pack->body = LockStepManager::Instance()->GetAction(type)->GetActionString(data, type);
  std::string message = messageOf(pack);
  message.at(1) = static_cast<char>(roleIndex);
  add(message);
}

void LoopbackBattle::closeFrame() {
  OLEStream marker;
  marker.PushByte(static_cast<int>(LockStepActionType::eSerevr_Frame));
  // The marker carries the number of the frame being closed, so it must be written before the next
  // one is opened. It is not recorded, since `framesFrom` separates the frames by itself.
  marker.PushInt32(openFrame());
  deliver(marker.Data());
  frames.emplace_back();
}

// ---- In place of the sockets

bool CNetSys::CheckConnected() { return true; }

Ptr<TCPNetMgr> CNetSys::LogicNetMgr() {
  const auto connection = make<TCPNetMgr>();
  connection->LoginStep = ENLoginStep::Finish;
  return connection;
}

void CNetSys::SendNetMsg(Command, const Ptr<CSPackageBody>& body, const NetMsgCallBack& accepted,
                         const NetMsgCallBack& refused, bool, const Ptr<CNetSendOption>&, int32_t) {
  // Requests of other kinds get no answer. The closure copies the body and both callbacks, which
  // must last until the next update.
  if (body && (body->areaEnter || body->frameStateGet))
    loopback().underWay.push_back([=] { answer(body, accepted, refused); });
}

void NetUIMgr::ShowManual(bool, bool, int, const Ptr<ScriptTable>& parameters) { loopback().popup = parameters; }

void UDPNetMgr::UpdateStateMachine() {
  // The queue is taken out whole before it is run. What an arrival queues in turn waits for the
  // next update and does not disturb the loop.
  for (const auto& arrival : std::exchange(loopback().underWay, {})) arrival();
}

void UDPNetMgr::ConnectPvpSuccess(const SCAreaEnterPush&) {
  // Set before the link comes up, since the first frame message may arrive right after that.
  loopback().onFrameSync = [this](const Ptr<SCPackage>& push) { LogicRecvPack(push); };
  LockStepNetMsgLogic::Instance()->PreConnect();
  // The link comes up one update later, and `acceptsLink` is read only then. Its value becomes the
  // state of the link and the answer to the client in one step.
  loopback().underWay.push_back(
      [] { LockStepNetMgr::Instance()->OnConnected(loopback().isLinkUp = loopback().acceptsLink); });
}

bool UDPNetMgr::CheckConnected() const { return loopback().isLinkUp; }
void UDPPeerNew::Close() { loopback().isLinkUp = false; }

void UDPNetMgr::SendNetMsg(const Ptr<CSPackage>& pack) {
  loopback().sent.push_back(messageOf(pack));
  // What the client sends goes into the open frame and comes back to it from there, like the
  // actions of the other player. It is noted in `sent` even if it is not relayed.
  if (loopback().relaysClient) loopback().add(loopback().sent.back());
}

// ---- The stage

LockStepStage::~LockStepStage() {
  // The server is shared and outlives the stage, while queued calls and the popup refer to this
  // client. They are dropped before the base class is destroyed.
  server.underWay.clear();
  server.popup = nullptr;
}

void LockStepStage::connect() {
  if (state() == EGameStateType::StateNone && !start()) throw InvalidOperation("The client has not started");
  const std::string player = isSecondPlayer ? concat(kOtherRid, ", 2") : concat(kOwnRid, ", 1");
  // The player's id and camp are put in front as locals of the script. The replaced team check
  // lets only this player's own id count as team.
  script(concat("local area, map = ", LoopbackBattle::kArea, ", ", map, "; local rid, camp = ", player) + R"(
    Account.PlayAlone(rid)
    function BattleFieldSys:CheckIsTeamByRid(player) return player == rid end
    WrapSys.ReqEnterFrameAsyncArea(area, {x = 0, y = 0, z = 0}, function() MapManager.EnterMap(map) end, false, nil, camp, 0))");
  if (!runUntil([] { return LockStepManager::Instance()->m_EnterMap->IsEnterFinish(); })) {
    throw InvalidOperation("The arena has not loaded\n" + joinText(TestStage::takeErrors(), "\n"));
  }
}

void LockStepStage::admitPlayers() {
  // Both arrivals and the start go into the same open frame, the start last, so that the players
  // are known when the battle begins. The team matches the camp given in `connect`: index 0 is 1,
  // index 1 is 2.
  for (const int index : {kOwnIndex, kOtherIndex}) {
    FrameAction arrival;
    const auto player = arrival.playerEnter = make<AreaDetailInfo>();
    player->rid = index == kOwnIndex ? kOwnRid : kOtherRid;
    player->name = concat("Player ", index);
    player->role_idx = index;
    player->team = index + 1;
    player->cur_cid = kSpearman;
    for (const int card : {kSpearman, kSwordsman}) player->cards.add(serversCard(card));
    server.add(LockStepActionType::ePlayer_Enter, arrival);
  }
  FrameAction beginning;
  beginning.time = 300;
  server.add(LockStepActionType::eBattle_Start, beginning);
}

void LockStepStage::enterDuel() {
  connect();
  admitPlayers();
  const auto isShown = [](const CardActor* card) { return card && card->gameObject(); };
  // Actors can exist before their models do, hence the question about the game object. Past server
  // frame 600 the wait ends with the errors collected so far.
  while (!isShown(hero()) || !isShown(other()) || ranFrame() < 10) {
    if (server.openFrame() > 600)
      throw InvalidOperation("The players have not come\n" + joinText(TestStage::takeErrors(), "\n"));
    tick();
  }
}

void LockStepStage::tick(int count) {
  for (; count > 0; --count) {
    server.closeFrame();
    // Rendered frames are owed in fractions, and the rest is carried over, also between calls: at
    // half a frame for each server frame, every second one renders. The limit is just below 1
    // because sums of fractions fall short; ten times 0.1 gives slightly less than 1.
    for (owed_ += framesPerSecond * kFrame; owed_ > 0.999; --owed_) stage.frame(1 / framesPerSecond);
  }
}

CardActor* LockStepStage::other() { return BattleTeamMgr::Instance()->GetMainCard(kOtherRid); }

}  // namespace brelm
