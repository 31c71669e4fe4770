#pragma once

#include "core/systems/TCoreSystem.h"
#include "sdk/voice/VoiceSDK.h"

namespace brelm {

/// The voice chat, for the scripts. It starts its SDK when the player first comes to the main city, and offers every
/// operation of that under its own name.
class VoiceSys : public TCoreSystem<VoiceSys> {
 public:
  static void Register();

  /// Tells a player who may not speak.
  void EnableRoomMicrophone(const std::string& roomName, bool enable, const VoiceSDK::OnStatus& done);

  void Init() override;
  void Release() override;
  void Dispose() override {}

 private:
  void OnInMainCity(const Ptr<Object>&, const Ptr<Object>&);
  template <auto operation, class R, class... A>
  R Forward(A... arguments) {
    return (*m_voiceSDK.*operation)(arguments...);
  }
  /// The SDK's operation as a method of this class.
  template <auto operation>
  static constexpr auto Forwarded() {
    return []<class R, class... A>(R (VoiceSDK::*)(A...)) { return &VoiceSys::Forward<operation, R, A...>; }(operation);
  }
  bool IsSupportMultiRoom() const { return m_voiceSDK->IsSupportMultiRoom(); }
  bool IsSupportAudit() const { return m_voiceSDK->IsSupportAudit(); }

  Ptr<VoiceSDK> m_voiceSDK;
  bool m_IsInit = false;
};

}  // namespace brelm
