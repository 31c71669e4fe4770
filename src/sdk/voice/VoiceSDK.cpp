/*
 * Ties a voice SDK to the game's frames and scene events, and keeps its rooms by name. Init makes
 * the registrations and OnRelease undoes them. Rooms come into being through GetOrAddRoom alone;
 * the lookups go through GetRoom and pass on a missing room as null, none or an empty table.
 */
#include "sdk/voice/VoiceSDK.h"

#include "core/events/EventSys.h"
#include "core/systems/SystemManager.h"
#include "lua/CLuaSys.h"
#include "sdk/device/NativeUtils.h"

namespace brelm {

bool VoiceSDK::Init() {
  ObserveScenes();
  SystemManager::Instance()->RegisterUpdate(bind(this, &VoiceSDK::Update));
  return true;
}

void VoiceSDK::ObserveScenes() {
  // The handlers are virtual, so these pointers to the base methods reach a subclass's overrides.
  EventSys::AddHandler(EEventType::ApplicationPause, bind(this, &VoiceSDK::HandleApplicationPause));
  EventSys::AddHandler(EEventType::BeginCreateScene, bind(this, &VoiceSDK::HandleBeginCreateScene));
  EventSys::AddHandler(EEventType::EnterMainMap, bind(this, &VoiceSDK::HandleEnterMainMap));
  EventSys::AddHandler(EEventType::LeaveMainMap, bind(this, &VoiceSDK::HandleLeaveMainMap));
}

void VoiceSDK::OnRelease() {
  m_callBacks = {};
  // Names the same object and method as the registration in Init.
  SystemManager::Instance()->UnRegisterUpdate(bind(this, &VoiceSDK::Update));
  EventSys::RemoveHander(this);
}

void VoiceSDK::ReqMicPermission(const Delegate<void()>& granted) { NativeUtils::ReqMicPermission(granted); }

Ptr<VoiceRoom> VoiceSDK::GetOrAddRoom(Text roomName) {
  // A new name gets an empty entry, filled through this reference. No null stays in the map, which
  // ClearAllRooms and RemoveMemberFromAllRooms rely on when they use each room untested.
  Ptr<VoiceRoom>& room = m_roomDict[roomName];
  if (!room) {
    room = make<VoiceRoom>(roomName);
    VoiceLogger::Debug("Creat a new room: ", roomName);
  }
  return room;
}

void VoiceSDK::ClearAllRooms() {
  for (const auto& [name, room] : m_roomDict) room->Clear();
}

void VoiceSDK::RemoveMemberFromAllRooms(int openID) {
  for (const auto& [name, room] : m_roomDict) room->RemoveMember(openID);
}

Ptr<VoiceRoomMember> VoiceSDK::GetRoomMember(Text roomName, int openID) const {
  VoiceLogger::Debug("GetRoomMember", roomName, " ", openID);
  const Ptr<VoiceRoom> room = GetRoom(roomName);
  return room ? room->GetMember(openID) : nullptr;
}

Ptr<VoiceRoomMember> VoiceSDK::GetRoomMemberByMemberID(Text roomName, int memberID) const {
  const Ptr<VoiceRoom> room = GetRoom(roomName);
  return room ? room->GetRoomMemberByMemberID(memberID) : nullptr;
}

std::optional<List<Ptr<VoiceRoomMember>>> VoiceSDK::GetRoomMembers(Text roomName) const {
  const Ptr<VoiceRoom> room = GetRoom(roomName);
  // None for an unknown room, as against an empty list for a room without members.
  if (!room) {
    VoiceLogger::Debug("GetRoomMembers fail, room ", roomName, " is not exist");
    return {};
  }
  auto members = room->GetAllMembers();
  VoiceLogger::Debug("GetRoomMembers count:", members.count());
  return members;
}

Ptr<ScriptTable> VoiceSDK::GetRoomMembersLuaTable(Text roomName) {
  const Ptr<ScriptTable> list = CLuaSys::Instance()->NewLuaTable();
  for (const auto& member : GetRoomMembers(roomName).value_or(List<Ptr<VoiceRoomMember>>())) {
    const Ptr<ScriptTable> entry = CLuaSys::Instance()->NewLuaTable();
    entry->set("rid", member->openID);
    entry->set("memberId", member->memberID);
    // Script lists count from 1: the first entry finds length 0 and goes to 1, the next to 2.
    list->set(list->length() + 1, entry);
  }
  return list;
}

}  // namespace brelm
