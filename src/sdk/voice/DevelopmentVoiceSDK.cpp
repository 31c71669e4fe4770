/*
 * Copies the players of each room from the script table into m_preRoomMemberDict, replacing what
 * was noted for that room before.
 */
#include "sdk/voice/DevelopmentVoiceSDK.h"

namespace brelm {

void DevelopmentVoiceSDK::JoinSimpleRoom(Text, const OnMember&, const OnMemberEnterQuitCallBack&, const OnMember&,
                                         const OnSimpleRoomMemberVoiceCallBack&, const OnSpeakingCallBack&,
                                         Table roomTb) {
  if (!roomTb) return;
  roomTb->each([this](const Value& room, const Value& players) {
    if (room.kind() != Value::Kind::Text) return;
    VoiceLogger::LogError("name:", room.text());
    // Tested before the conversion below. The return leaves just this entry, so the other rooms
    // are still noted.
    if (Convert<List<int>>::fit(players) == Fit::No)
      return VoiceLogger::LogError("name:", room.text(), " openIDs == null");
    OrderedSet<int> openIDs;
    for (const int openID : Convert<List<int>>::from(players)) openIDs.add(openID);
    m_preRoomMemberDict[room.text()] = std::move(openIDs);
  });
}

}  // namespace brelm
