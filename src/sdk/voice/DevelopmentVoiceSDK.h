/*
 * Stands in for a voice SDK where no sound is needed, by overriding the operations with empty
 * bodies. JoinSimpleRoom is the exception and fills m_preRoomMemberDict. Init subscribes to the
 * scene events, whose handlers write a log line each.
 */
#pragma once

#include "sdk/voice/VoiceSDK.h"

namespace brelm {

/// Carries no voice and never calls back. It notes who was meant to be in a room, and logs the changes of scene.
class DevelopmentVoiceSDK : public VoiceSDK {
 public:
  // Calls ObserveScenes without the base Init, so Update is not registered to run with the frames.
  bool Init() override { return ObserveScenes(), true; }
  void OnRelease() override {}

  void StartRecording(const OnStatus&) override {}
  void StopRecording(const OnStatus&, const OnUploadCallBack&) override {}
  void PlayRecordedFile(Text, const OnStatus&, const OnStatus&) override {}
  void StopPlayFile(const OnStatus&) override {}
  void SpeechToText(Text, const OnSpeechToTextCallBack&) override {}
  void OpenMic(const OnStatus&) override {}
  void CloseMic(const OnStatus&) override {}
  void OpenSpeaker(const OnStatus&) override {}
  void CloseSpeaker(const OnStatus&) override {}
  void JoinSimpleRoom(Text, const OnMember&, const OnMemberEnterQuitCallBack&, const OnMember&,
                      const OnSimpleRoomMemberVoiceCallBack&, const OnSpeakingCallBack&, Table roomTb) override;
  // Unlike JoinSimpleRoom, notes nobody.
  void JoinMultiRoom(Text, Text, const OnMember&, const OnMemberEnterQuitCallBack&, const OnMember&, const OnMember&,
                     const OnSpeakingCallBack&, Table) override {}
  void QuitRoom(Text, const OnMember&) override {}
  void ForbidMemberVoice(int, bool, Text, const OnStatus&) override {}
  std::string EnableRoomMicrophone(Text, bool, const OnStatus&) override { return ""; }
  std::string EnableRoomSpeaker(Text, bool, const OnStatus&) override { return ""; }
  // Drops the delegate, where the base class would store it in m_callBacks.
  void SetReportPlayerCallback(const OnStatus&) override {}
  void ReportPlayer(int) override {}
  void ReportAllPlayer() override {}

  // Players by room name. This is apart from the base class's rooms: JoinSimpleRoom adds nothing
  // there, so GetRoomMembers does not learn of these players.
  OrderedMap<std::string, OrderedSet<int>> m_preRoomMemberDict;

 protected:
  void HandleApplicationPause(Param, Param) override { VoiceLogger::Log("HandleApplicationPause"); }
  void HandleBeginCreateScene(Param, Param) override { VoiceLogger::Log("HandleBeginCreateScene"); }
  void HandleEnterMainMap(Param, Param) override { VoiceLogger::Log("HandleEnterMainMap"); }
  void HandleLeaveMainMap(Param, Param) override { VoiceLogger::Log("HandleLeaveMainMap"); }
};

}  // namespace brelm
