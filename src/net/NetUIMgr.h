#pragma once
#include <string>

#include "Ground.h"

namespace brelm {

/// What the player waits for.
enum class NetLoadingType : int32_t { None, Login, Svr, TCP, UDP, Movie, Pay, Veyra, Queue };

/// The sign that the game waits for a server.
class NetUIMgr {
 public:
  /// The sign stays until nobody waits any more.
  static void ShowLoading(bool visible, NetLoadingType kind, int seq, bool needLabel = false,
                          const std::string& label = "");
  /// The popup that offers to connect again.
  static void ShowManual(bool visible, bool isUDP, int state, const Ptr<Object>& parameters);
  /// Nobody waits for this any more; None stands for everything.
  static void ClearLoading(NetLoadingType kind);
};

}  // namespace brelm
