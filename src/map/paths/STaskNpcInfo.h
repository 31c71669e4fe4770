#pragma once
#include "Ground.h"

namespace brelm {

/// The wish to walk to an NPC and talk.
class STaskNpcInfo : public Object {
 public:
  /// The kinds of talk that the client tells apart.
  enum TalkType { Task = 2, Tap = 3, AmongWindows = 6, WithoutCamera = 7, CameraOnly = 8 };

  STaskNpcInfo() = default;
  STaskNpcInfo(int npcID, int taskID, int talkID, int type, bool click)
      : nNpcID(npcID), nTaskID(taskID), nTalkID(talkID), nType(type), bClick(click) {}
  static Ptr<STaskNpcInfo> Creator(int npcID, int taskID, int talkID, int type, bool click) {
    return make<STaskNpcInfo>(npcID, taskID, talkID, type, click);
  }

  int nNpcID = -1, nTaskID = -1, nTalkID = 0, nType = Tap;
  /// The player has tapped the NPC.
  bool bClick = false;
};

}  // namespace brelm
