/*
 * Defines what the game asks of a voice SDK and holds the state its implementations share. A
 * subclass supplies recording, playback and talking; rooms and members are kept here, as are the
 * delegates that outlast a single call. Init comes first, since it registers for frames and scene
 * events, and OnRelease ends that. Outcomes go to the scripts as the status strings of
 * VoiceSDKError.
 */
#pragma once
#include <optional>

#include "engine/script/ScriptTable.h"
#include "sdk/voice/VoiceRoom.h"

namespace brelm {

/// What the callbacks of a voice SDK tell the scripts.
struct VoiceSDKError {
  static constexpr char SUCCESS[] = "success", FAIL[] = "fail", ERROR[] = "error", MSG_IS_RECORDING[] = "isRecording";
  static constexpr char ROOM_JOIN_ALREADY_IN[] = "room_join_already_in", ROOM_QUIT_FAIL[] = "room_quit_fail";
  static constexpr char ROOM_JOIN_SUCCESS[] = "join_success", ROOM_QUIT_SUCCESS[] = "quit_success";
  static constexpr char ROOM_QUITE[] = "quiet", ROOM_SPEAK[] = "speak", ROOM_SPEAKING[] = "speaking";
  static constexpr char REPORT_BAN_MIC[] = "ban_mic", REPORT_SUCCESS[] = "report_suc", REPORT_FAIL[] = "report_fail";
  static constexpr char REPORT_SEND_SUCCESS[] = "send_report_suc", REPORT_SEND_FAIL[] = "send_report_fail";
  static constexpr char REPORT_NOTHING_TO_REPORT[] = "nothing_report", REPORT_UNINITIALIZED[] = "report_not_init";
  static constexpr char REPORT_SEND_CD_FINISH[] = "send_report_cd_finish",
                        REPORT_IS_REPORTING[] = "report_is_reporting";
  static constexpr char REPORT_NOT_SUPPORT[] = "report_not_support", IS_FORBIDDEN[] = "is_forbidden";
};

/// What carries the players' voices: rooms in which they talk, and messages that they record. It brings the bookkeeping
/// of rooms along. Main thread only.
class VoiceSDK : public Object {
 public:
  using Text = const std::string&;
  using Table = const Ptr<ScriptTable>&;
  using Param = const Ptr<Object>&;
  using OnStatus = Delegate<void(Text status)>;
  using OnMember = Delegate<void(Text roomName, int memberId, Text status)>;
  using OnMemberEnterQuitCallBack = Delegate<void(Text roomName, int memberId, int rid, Text status)>;
  using OnSimpleRoomMemberVoiceCallBack = Delegate<void(Table membersList)>;
  using OnSpeakingCallBack = Delegate<void(bool isSpeaking)>;
  using OnUploadCallBack = Delegate<void(Text status, Text fileId, Text seconds)>;
  using OnSpeechToTextCallBack = Delegate<void(Text status, Text fileId, Text result)>;

  /// Hears of scenes and frames from now on, until its release.
  virtual bool Init();
  // Neither Init nor OnRelease of this class calls these two, so a subclass that needs them has to
  // see to the call.
  virtual void RegisterSDKCallback() {}
  virtual void UnRegisterSDKCallback() {}
  // Runs with the frames only if the base Init has registered it; an override of Init that leaves
  // that out gets no calls.
  virtual void Update() {}
  virtual void OnRelease();
  // Both flags are false until a subclass sets them.
  bool IsSupportMultiRoom() const { return m_isSupportMultiRoom; }
  bool IsSupportAudit() const { return m_isSupportAudit; }
  virtual void ReqMicPermission(const Delegate<void()>& granted);

  // ---- Messages
  virtual void StartRecording(const OnStatus& started) = 0;
  // Takes two delegates because stopping and uploading end separately. `uploaded` gets a file id,
  // which is what PlayRecordedFile and SpeechToText ask for.
  virtual void StopRecording(const OnStatus& stopped, const OnUploadCallBack& uploaded) = 0;
  virtual void PlayRecordedFile(Text fileId, const OnStatus& played, const OnStatus& downloaded) = 0;
  virtual void StopPlayFile(const OnStatus& stopped) = 0;
  virtual void SpeechToText(Text fileId, const OnSpeechToTextCallBack& done) = 0;

  // ---- Talking. `roomTb` has the players of each room by its name.
  virtual void OpenMic(const OnStatus& done) = 0;
  virtual void CloseMic(const OnStatus& done) = 0;
  virtual void OpenSpeaker(const OnStatus& done) = 0;
  virtual void CloseSpeaker(const OnStatus& done) = 0;
  virtual void JoinSimpleRoom(Text roomName, const OnMember& joined, const OnMemberEnterQuitCallBack& enterQuit,
                              const OnMember& statusUpdate, const OnSimpleRoomMemberVoiceCallBack& voices,
                              const OnSpeakingCallBack& speaking, Table roomTb) = 0;
  // Here `voices` reports one member of a named room at a time, while JoinSimpleRoom's hands over
  // a table of members. CallBacks therefore has a field for each kind.
  virtual void JoinMultiRoom(Text teamRoomName, Text mainRoomName, const OnMember& joined,
                             const OnMemberEnterQuitCallBack& enterQuit, const OnMember& statusUpdate,
                             const OnMember& voices, const OnSpeakingCallBack& speaking, Table roomTb) = 0;
  virtual void QuitRoom(Text roomName, const OnMember& done) = 0;
  virtual void ForbidMemberVoice(int member, bool enable, Text roomName, const OnStatus& done) = 0;
  virtual bool IsSpeaking() { return false; }
  virtual std::string EnableRoomMicrophone(Text roomName, bool enable, const OnStatus& done) = 0;
  virtual std::string EnableRoomSpeaker(Text roomName, bool enable, const OnStatus& done) = 0;
  /// A list of {rid, memberId}; an empty one for an unknown room.
  virtual Ptr<ScriptTable> GetRoomMembersLuaTable(Text roomName);

  // ---- Complaints
  virtual void SetReportPlayerCallback(const OnStatus& callBack) { m_callBacks.m_reportCallBack = callBack; }
  // Has no delegate of its own: an outcome can only go to the one given to
  // SetReportPlayerCallback, which should be set first.
  virtual void ReportPlayer(int openID) = 0;
  virtual void ReportAllPlayer() = 0;
  virtual bool IsBannedMicrophone() { return false; }

  // ---- The bookkeeping. What is not there is none.
  Ptr<VoiceRoom> GetOrAddRoom(Text roomName);
  // Adds nothing for an unknown name, unlike GetOrAddRoom.
  Ptr<VoiceRoom> GetRoom(Text roomName) const { return m_roomDict.valueOr(roomName, nullptr); }
  // Forgets the room with its members. Adding the same name later makes a new room with a higher
  // index.
  bool RemoveRoom(Text roomName) { return m_roomDict.remove(roomName); }
  /// The rooms stay.
  void ClearAllRooms();
  // Creates the room if need be. For a player already in it, the returned member is not the one
  // the room keeps, so switches set on it do not show in the room.
  Ptr<VoiceRoomMember> AddRoomMember(Text roomName, int openID) { return GetOrAddRoom(roomName)->AddMember(openID); }
  void RemoveMemberFromAllRooms(int openID);
  Ptr<VoiceRoomMember> GetRoomMember(Text roomName, int openID) const;
  Ptr<VoiceRoomMember> GetRoomMemberByMemberID(Text roomName, int memberID) const;
  std::optional<List<Ptr<VoiceRoomMember>>> GetRoomMembers(Text roomName) const;

 protected:
  // Separate from Init so that a subclass can have the scene events without the updates, as
  // DevelopmentVoiceSDK does.
  void ObserveScenes();
  // Empty rather than pure, so a subclass overrides just the events it cares about.
  virtual void HandleApplicationPause(Param, Param) {}
  virtual void HandleBeginCreateScene(Param, Param) {}
  virtual void HandleEnterMainMap(Param, Param) {}
  virtual void HandleLeaveMainMap(Param, Param) {}

  // Kept in one struct so that OnRelease can drop them all with a single assignment; a delegate
  // added here is covered too.
  struct CallBacks {
    OnStatus m_reportCallBack;
    OnMember m_onJoinCallBack, m_onQuitCallBack, m_onStatusUpdateCallBack, m_onMultiRoomMemberVoiceCallBack;
    OnMemberEnterQuitCallBack m_onMemberEnterQuitCallBack;
    OnSimpleRoomMemberVoiceCallBack m_onSimpleRoomMemberVoiceCallBack;
    OnSpeakingCallBack m_onSpeakingCallBack;
  } m_callBacks;
  bool m_isSupportMultiRoom = false, m_isSupportAudit = false;

 private:
  // Rooms by their roomName. Private, so subclasses too must go through GetOrAddRoom, which keeps
  // null entries out.
  OrderedMap<std::string, Ptr<VoiceRoom>> m_roomDict;
};

}  // namespace brelm
