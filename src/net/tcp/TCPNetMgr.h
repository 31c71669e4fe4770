#pragma once
#include "engine/base/Ptr.h"

namespace brelm {

enum class ENLoginStep { UnConnected, Connecting, Connected, Auth, GetDir, SelectServer, GetAcc, GetData, Finish };

/// A connection to the game server.
class TCPNetMgr : public Object {
 public:
  ENLoginStep LoginStep = ENLoginStep::UnConnected;
};

}  // namespace brelm
