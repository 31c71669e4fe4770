/*
 * Turns battle actions into compact datagrams and back. Pack writes an index, a protocol byte and
 * the action byte, then lets transferFields push the payload through a FieldWriter. UnPack takes
 * the action byte and hands the rest to UnPackAction, which tries the protobuf actions first, then
 * the server frame, then transferFields with a FieldReader. Since one function lays out both
 * directions, a change to it alters sending and receiving together. Player actions carry the role
 * index that _GetRoleIndex last published, so that method must run before the first of them is
 * packed.
 */
#include "net/lockstep/LSStream.h"

#include <algorithm>
#include <atomic>

#include "battle/teams/BattleContextMgr.h"
#include "core/logging/FileLog.h"
#include "net/lockstep/LEStream.h"
#include "net/lockstep/LockStepNetMsgLogic.h"
#include "net/sockets/NetHelper.h"
#include "records/Codec.h"
#include "schema/enums/CS_CMD.h"
#include "schema/wire/battle.h"
#include "schema/wire/boss_battles.h"
#include "schema/wire/envelope.h"
#include "schema/wire/guild_battles.h"
#include "schema/wire/shared_basics.h"
#include "sdk/account/CAccMgr.h"

namespace brelm {
namespace {

using Action = LockStepActionType;

constexpr uint8_t kMessageProtocol = 6;
/// What a datagram has before its message.
constexpr int kDatagramHead = 7;

// These actions arrive as a protobuf FrameAction instead of the field layout below. The list is
// consulted first, so an action named here does not reach transferFields when it is received.
constexpr Action kServerActions[] = {
    Action::ePlayer_Enter,       Action::ePlayer_Quit,      Action::eItem_Push,        Action::eItem_Delete,
    Action::eRefreshMonstr_Push, Action::eGuildWar_Exploit, Action::eSoldier_Generate, Action::eAllPlayer_Buff,
    Action::eBattle_Start,       Action::eBattle_Terminate, Action::eGuildBoss_hp,     Action::eGuildBossBuffUpdate,
    Action::eBoxItem_Push};

// _GetRoleIndex stores the index and FieldWriter::Role sends it. Being atomic, it can be stored
// and read on different threads; it is 0 until the first store.
struct PublishedRoleIndex {
  std::atomic<uint8_t> value = 0;
};

std::string actionName(int action) { return nameOf(static_cast<Action>(action)); }

/// A list whose count is a single byte.
struct ShortList {
  // A reference, so that the writer reads and the reader fills the record's own list. The reader
  // adds without clearing, which suffices because Record has just made the record.
  List<int64_t>& values;
};

struct FieldWriter {
  void Role() { out.PushByte(processState<PublishedRoleIndex>().value); }
  template <class T>
  T& Record(const Ptr<T>& record) {
    // The error ends in Pack, which logs it and returns no bytes.
    if (!record) throw InvalidArgument("its payload is missing");
    return *record;
  }

  void Field(bool value) { out.Push(value); }
  void Field(int32_t value) { out.PushInt32(value); }
  void Field(int64_t value) { out.PushInt64(value); }
  void Field(const MaybeText& text) { out.Push(std::string_view(text)); }
  void Field(const List<int64_t>& values) { out.Push(values); }
  void Field(const Ptr<Vector3N>& vector) { out.Push(Record(vector)); }
  void Field(ShortList list) {
    // The count must fit into one byte: 3 targets take 1 + 3 * 8 = 25 bytes, while 256 would be
    // written as the count 0.
    if (list.values.count() > UINT8_MAX) throw InvalidArgument(concat("it has ", list.values.count(), " targets"));
    out.PushByte(list.values.count());
    for (const int64_t value : list.values) Field(value);
  }

  OLEStream out;
};

struct FieldReader {
  void Role() { item.role_index = in.ReadByte(); }
  template <class T>
  T& Record(Ptr<T>& record) {
    return *(record = make<T>());
  }

  void Field(bool& value) { value = in.ReadBool(); }
  void Field(int32_t& value) { value = in.ReadInt32(); }
  void Field(int64_t& value) { value = in.ReadInt64(); }
  void Field(MaybeText& text) { text = in.ReadString(); }
  void Field(List<int64_t>& values) { in.Read(values); }
  void Field(Ptr<Vector3N>& vector) { in.Read(Record(vector)); }
  void Field(ShortList list) {
    for (int left = in.ReadByte(); left > 0; --left) list.values.add(in.ReadInt64());
  }

  ILEStream in;
  FrameSyncItem& item;
};

/// The layout of every action that clients send, once for both directions. False for other types.
template <class Stream>
bool transferFields(Stream& stream, Action type, FrameAction& info) {
  // The fold visits the fields from left to right, so the order of arguments in the cases is the
  // order on the wire. The type of a field picks its overload and with it the width, so changing
  // that type in the schema changes the message.
  const auto byAnybody = [&](auto&&... fields) { return (stream.Field(fields), ...), true; };
  // The role byte comes ahead of the fields. Actions that use byAnybody have no such byte, and
  // reading them leaves role_index untouched.
  const auto byPlayer = [&](auto&&... fields) { return stream.Role(), byAnybody(fields...); };
  switch (type) {
    case Action::ePlayer_MoveDir: {
      auto& r = stream.Record(info.move);
      return byPlayer(r.angle, r.PosX, r.PosZ, r.isMove);
    }
    case Action::ePlayer_Skill: {
      auto& r = stream.Record(info.playerSkill);
      return byPlayer(r.SkillKey, r.transID);
    }
    case Action::eplayer_RollUp: {
      auto& r = stream.Record(info.rollUp);
      return byPlayer(r.forwardX, r.forwardZ);
    }
    case Action::ePlayer_Dead: {
      auto& r = stream.Record(info.playerDead);
      return byPlayer(r.mid, r.killerUid, r.cardID, r.svrFrame);
    }
    case Action::ePlayer_Block: {
      auto& r = stream.Record(info.block);
      return byPlayer(r.isEnter, r.forwardX, r.forwardZ);
    }
    case Action::ePlayer_Revive: {
      auto& r = stream.Record(info.Revive);
      return byPlayer(r.index, r.maxHP, r.VecPos, r.VecForwor, r.rid);
    }
    case Action::ePlayer_SwitchCard: {
      auto& r = stream.Record(info.card);
      return byPlayer(r.nindex, r.strKey);
    }
    case Action::ePlayer_Trigger: {
      auto& r = stream.Record(info.trigger);
      return byPlayer(r.ReqItemID, r.lgCurID, r.nTriggerType, r.sParam);
    }
    case Action::ePlayer_FrameHashCode: {
      auto& r = stream.Record(info.frameHash);
      return byPlayer(r.frame, r.hashCode);
    }
    case Action::ePlayer_MoveCamera:
      // This value lies in FrameAction itself, so no record can be missing.
      return byPlayer(info.moveCamera);
    case Action::eplayer_AntiSkill:
      return byPlayer(stream.Record(info.antiSkill).isAntiSkill);
    case Action::eBattle_Surrender:
      // The role is the whole payload, which makes a datagram of 2 + 1 + 1 + 1 = 5 bytes with
      // index, protocol and action.
      return stream.Role(), true;
    case Action::eMonster_Dead: {
      auto& r = stream.Record(info.PVEDead);
      return byAnybody(r.mid, r.killerUid);
    }
    case Action::eMonster_Trap: {
      auto& r = stream.Record(info.trap);
      return byAnybody(ShortList{r.TargetID}, r.TrapID, r.isDestory, r.BuffID, r.isAddBuff);
    }
    case Action::eMonster_Generate: {
      auto& r = stream.Record(info.MonsterGen);
      return byAnybody(r.mid, r.redUid, r.redmonsterId, r.redLv, r.blueUid, r.bluemonsterId, r.blueLv, r.redPosX,
                       r.redPosZ, r.bluePosX, r.bluePosZ);
    }
    case Action::eBossRoom_AttackTarget:
    case Action::eBossRoomCancelAttack:
    case Action::eBossRoomCombine:
    case Action::eBossRoomCancelCombine:
    case Action::ePlayer_PickUpBox: {
      // The five actions share one record and one layout; the action byte alone tells them apart.
      auto& r = stream.Record(info.bossRoomOpData);
      return byAnybody(r.opPlayer, r.targetPlayer);
    }
    default:
      return false;
  }
}

}  // namespace

// ---- Sending

uint8_t LSStream::_GetRoleIndex() {
  const int64_t rid = CAccMgr::Instance()->RID;
  const Ptr<AreaDetailInfo> player = BattleContextMgr::Instance()->GetPlayerNetData(rid);
  if (!player) FileLog::Push("[error] My AreaDetailInfo is null:", rid);
  // An unknown player publishes 0, in place of whatever index was there before.
  return processState<PublishedRoleIndex>().value = player ? static_cast<uint8_t>(player->role_idx) : 0;
}

std::optional<std::string> LSStream::Pack(const Ptr<CSPackage>& pack, uint16_t index) {
  if (!pack || !pack->body || !pack->body->frameSync) {
    FileLog::Push("[error] UDP pack fail, body is null[idx]:", index);
    return std::nullopt;
  }
  const FrameSyncItem& item = *pack->body->frameSync;
  const auto type = static_cast<Action>(item.action);
  if (type == Action::ePlayer_Skill) LockStepNetMsgLogic::SendAttack();
  FieldWriter writer;
  writer.out.PushUInt16(index);
  writer.out.PushByte(kMessageProtocol);
  writer.out.PushByte(item.action);
  try {
    // An action such as the surrender needs no payload, so a missing info is replaced by an empty
    // one; actions that need a record then fail in Record. Data is called inside the try as well,
    // so a message that is too long is also logged and dropped.
    if (transferFields(writer, type, *(item.info ? item.info : make<FrameAction>()))) return writer.out.Data();
    FileLog::Push("[error] UDP pack unknown:", nameOf(type));
  } catch (const InvalidArgument& error) {
    // A count that had wrapped would be misread by every client.
    FileLog::Push("[error] UDP pack fail:", nameOf(type), error.what());
  }
  return std::nullopt;
}

// ---- Receiving

Ptr<SCPackage> LSStream::UnPack(std::string_view data, int offset, int length, int index) {
  if (!data.data()) {
    FileLog::Push("UDP unpack data('null') is invalid[idx]:", index);
    return nullptr;
  }
  // At least the action byte must be there. The sum is taken in 64 bits so that it cannot
  // overflow.
  if (offset < 0 || length < 1 || int64_t{offset} + length > std::ssize(data)) {
    FileLog::Push("UDP unpack data is invalid[idx,offset,len,dataLen]:", index, offset, length, data.size());
    return nullptr;
  }
  // The cast keeps bytes above 127 positive where char is signed: 0xC8 is 200, not -56.
  const int action = static_cast<uint8_t>(data[static_cast<size_t>(offset)]);
  // The action byte is taken off: offset 0 and length 5 leave four bytes from offset 1.
  const Ptr<FrameSyncItem> item = UnPackAction(action, data, offset + 1, length - 1);
  if (!item) {
    FileLog::Push("[error] UDP unpack action fail[act,index,len]:", actionName(action), index, length);
    return nullptr;
  }
  if (FileLog::Enable() && NetHelper::UDPLogEnable()) {
    FileLog::Push("UDP recv [act,idx,len,datalen]:", actionName(action), index, length + kDatagramHead, length - 1);
  }
  // A datagram brings no envelope, so one is built around the item, and UDP and TCP data reach the
  // receiver as the same type. The index serves the log and is not passed on.
  const auto push = make<SCPackage>();
  push->head = make<SCPackageHead>();
  push->head->cmd = static_cast<int32_t>(CS_CMD::SC_AREA_CMD_FRAME_SYNC_PUSH);
  push->body = make<SCPackageBody>();
  push->body->frameSyncItem = item;
  return push;
}

Ptr<FrameSyncItem> LSStream::UnPackAction(int action, std::string_view data, int offset, int length) {
  // Null means that the action is not in kServerActions. A server action that failed to decode
  // still gives an item, so its bytes are not tried against the field layout.
  if (const Ptr<FrameSyncItem> item = _R_Server(action, data, offset, length)) return item;
  const auto item = make<FrameSyncItem>();
  item->action = action;
  // A read beyond the window throws out of this method and out of UnPack, so the caller has to
  // catch it.
  FieldReader reader{ILEStream(data, offset, length), *item};
  if (static_cast<Action>(action) == Action::eSerevr_Frame) {
    reader.Field(item->frame);
    if (NetHelper::UDPLogEnable()) FileLog::Push("UDP recv eSerevr_Frame:", item->frame);
    return item;
  }
  if (transferFields(reader, static_cast<Action>(action), reader.Record(item->info))) return item;
  FileLog::Push("[error] UnPackAction action unknown:", actionName(action));
  return nullptr;
}

Ptr<FrameSyncItem> LSStream::_R_Server(int action, std::string_view data, int offset, int length) {
  if (std::ranges::count(kServerActions, static_cast<Action>(action)) == 0) return nullptr;
  const auto item = make<FrameSyncItem>();
  item->action = action;
  FileLog::Push("UDP begin Deserialize ProtoBuf:", actionName(action), data.size(), offset, length);
  try {
    // The window spans exactly length bytes, so this takes the whole remainder as one protobuf
    // message.
    item->info = decode<FrameAction>(ILEStream(data, offset, length).ReadBytes(length));
  } catch (const std::exception& error) {
    FileLog::PushF("[error] UDP ProtoBuf Deserialize[{0}] exception: {1}", actionName(action), error.what());
    FileLog::PushF("[error] UDP ProtoBuf Deserialize[{0}] fail[len]:{1}", actionName(action), length);
  }
  // After a failed decode the item has its action but no info, and UnPack still wraps it; whoever
  // handles the push must check info before using it.
  return item;
}

}  // namespace brelm
