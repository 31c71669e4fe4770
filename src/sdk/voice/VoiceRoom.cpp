/*
 * Keeps a room's members by player, and finds them by either of their two numbers.
 */
#include "sdk/voice/VoiceRoom.h"

namespace brelm {

Ptr<VoiceRoomMember> VoiceRoom::AddMember(int openID) {
  // Takes a number before the room is asked, so adding a player twice uses up two.
  const auto member = make<VoiceRoomMember>(openID, GetMemberCounter());
  if (memberDict.add(openID, member)) VoiceLogger::Debug("Room ", roomName, " add a new member: ", openID);
  return member;
}

void VoiceRoom::RemoveMember(int openID) {
  VoiceLogger::Debug("Room ", roomName, " remove member: ", openID);
  memberDict.remove(openID);
}

Ptr<VoiceRoomMember> VoiceRoom::GetRoomMemberByMemberID(int memberID) const {
  // The dictionary is keyed by openID, so a memberID takes a walk through all members.
  for (const auto& [openID, member] : memberDict) {
    if (member->memberID == memberID) return member;
  }
  return nullptr;
}

List<Ptr<VoiceRoomMember>> VoiceRoom::GetAllMembers() const {
  List<Ptr<VoiceRoomMember>> members;
  for (const auto& [openID, member] : memberDict) members.add(member);
  return members;
}

}  // namespace brelm
