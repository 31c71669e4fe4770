/*
 * Offers voice chat to scripts as a service and ties the SDK's life to events of the game. Init
 * creates the SDK object and subscribes to the main city event, and only that event starts the SDK
 * itself. The script methods reach m_voiceSDK directly, mostly through Forwarded, so Init has to
 * come before them. Release stops a started SDK but keeps the object, so the pair of start and
 * stop can repeat.
 */
#include "sdk/voice/VoiceSys.h"

#include "core/events/EventSys.h"
#include "core/systems/ByName.h"
#include "core/systems/RegisterSystem.h"
#include "core/text/TextData.h"
#include "lua/CSCallLua.h"
#include "sdk/voice/DevelopmentVoiceSDK.h"

namespace brelm {
namespace {

constexpr int kMicrophoneForbiddenText = 11041420;

}  // namespace

void VoiceSys::Register() {
  RegisterSystem<VoiceSys>();
  // The strings are the names that scripts call. They need not match the C++ names: GetRoomMembers
  // leads to GetRoomMembersLuaTable.
  registerService<VoiceSys, TCoreSystem>("VoiceSys")
      .method("Init", &VoiceSys::Init)
      .method("Release", &VoiceSys::Release)
      .method("Dispose", &VoiceSys::Dispose)
      .method("IsSupportMultiRoom", &VoiceSys::IsSupportMultiRoom)
      .method("IsSupportAudit", &VoiceSys::IsSupportAudit)
      .method("EnableRoomMicrophone", &VoiceSys::EnableRoomMicrophone)
      .method("ReqMicPermissions", Forwarded<&VoiceSDK::ReqMicPermission>())
      .method("GetRoomMembers", Forwarded<&VoiceSDK::GetRoomMembersLuaTable>())
      .method("JoinSimpleRoom", Forwarded<&VoiceSDK::JoinSimpleRoom>())
      .method("JoinMultiRoom", Forwarded<&VoiceSDK::JoinMultiRoom>())
      .method("QuitRoom", Forwarded<&VoiceSDK::QuitRoom>())
      .method("OpenMic", Forwarded<&VoiceSDK::OpenMic>())
      .method("CloseMic", Forwarded<&VoiceSDK::CloseMic>())
      .method("OpenSpeaker", Forwarded<&VoiceSDK::OpenSpeaker>())
      .method("CloseSpeaker", Forwarded<&VoiceSDK::CloseSpeaker>())
      .method("ForbidMemberVoice", Forwarded<&VoiceSDK::ForbidMemberVoice>())
      .method("IsSpeaking", Forwarded<&VoiceSDK::IsSpeaking>())
      .method("EnableRoomSpeaker", Forwarded<&VoiceSDK::EnableRoomSpeaker>())
      .method("SetReportPlayerCallback", Forwarded<&VoiceSDK::SetReportPlayerCallback>())
      .method("ReportPlayer", Forwarded<&VoiceSDK::ReportPlayer>())
      .method("ReportAllPlayer", Forwarded<&VoiceSDK::ReportAllPlayer>())
      .method("IsBannedMicrophone", Forwarded<&VoiceSDK::IsBannedMicrophone>())
      .method("StartRecording", Forwarded<&VoiceSDK::StartRecording>())
      .method("StopRecording", Forwarded<&VoiceSDK::StopRecording>())
      .method("PlayRecordedFile", Forwarded<&VoiceSDK::PlayRecordedFile>())
      .method("StopPlayFile", Forwarded<&VoiceSDK::StopPlayFile>())
      .method("SpeechToText", Forwarded<&VoiceSDK::SpeechToText>());
}

void VoiceSys::Init() {
  // A repeated Init keeps the SDK object that is already there, with its state.
  if (!m_voiceSDK) m_voiceSDK = make<DevelopmentVoiceSDK>();
  EventSys::AddHandler(EEventType::InMainCity, bind(this, &VoiceSys::OnInMainCity));
}

void VoiceSys::OnInMainCity(const Ptr<Object>&, const Ptr<Object>&) {
  // The exchange sets the flag and returns its old value, so later visits to the city start
  // nothing until Release has cleared it.
  if (!std::exchange(m_IsInit, true)) m_voiceSDK->Init();
}

void VoiceSys::Release() {
  // Before the first visit to the city the flag is false, and the SDK is left alone.
  if (std::exchange(m_IsInit, false)) m_voiceSDK->OnRelease();
}

void VoiceSys::EnableRoomMicrophone(const std::string& roomName, bool enable, const VoiceSDK::OnStatus& done) {
  // The hint depends on the returned error alone; done is handed to the SDK and not called here.
  if (m_voiceSDK->EnableRoomMicrophone(roomName, enable, done) == VoiceSDKError::IS_FORBIDDEN)
    CSCallLua::AddHintTips(TextData::GetText(kMicrophoneForbiddenText));
}

}  // namespace brelm
