#pragma once

#include "Ground.h"

namespace brelm {

struct VoiceRoomMember : Object {
  VoiceRoomMember(int openID, int memberID) : openID(openID), memberID(memberID) {}
  void EnableMic(bool enable) { enableMic = enable; }
  void EnableSpeaker(bool enable) { enableSpeaker = enable; }

  /// The player, and who that is to the voice service.
  const int openID, memberID;
  bool enableMic = false, enableSpeaker = false;
};

/// Who hears whom. Rooms and members are numbered from 1 through the whole run.
class VoiceRoom : public Object {
 public:
  explicit VoiceRoom(std::string name) : index(GetRoomCounter()), roomName(std::move(name)) {}

  static int GetRoomCounter() { return ++Shared().roomCounter; }
  static int GetMemberCounter() { return ++Shared().memberCounter; }

  /// Always a new member; but of a player who is here already the room keeps the old one.
  Ptr<VoiceRoomMember> AddMember(int openID);
  void RemoveMember(int openID);
  Ptr<VoiceRoomMember> GetMember(int openID) const { return memberDict.valueOr(openID, nullptr); }
  bool ContainsMember(int openID) const { return memberDict.contains(openID); }
  Ptr<VoiceRoomMember> GetRoomMemberByMemberID(int memberID) const;
  List<Ptr<VoiceRoomMember>> GetAllMembers() const;
  void Clear() { memberDict.clear(); }

  const int index;
  const std::string roomName;
  bool speakerEnabled = false, microphoneEnabled = false;

 private:
  struct State {
    int roomCounter = 0, memberCounter = 0;
  };
  static State& Shared() { return processState<State>(); }

  OrderedMap<int, Ptr<VoiceRoomMember>> memberDict;
};

/// The voice chat's lines in the log, each joined from its pieces.
class VoiceLogger {
 public:
  static void EnableDebug(bool enable) { processState<State>().isOn = enable; }
  static void Log(const auto&... pieces) { engine::Log::plain(concat(pieces...)); }
  static void LogError(const auto&... pieces) { engine::Log::error(concat(pieces...)); }
  /// For a developer who switches them on. They are errors, so that a device shows them.
  static void Debug(const auto&... pieces) {
    if (processState<State>().isOn) LogError(pieces...);
  }

 private:
  struct State {
    bool isOn = false;
  };
};

}  // namespace brelm
