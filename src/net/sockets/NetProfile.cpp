/*
 * Adds each length to the total, second and minute counters of its transport, layer and direction,
 * all under one lock. No timer runs: a window is logged by the first count after its end.
 */
#include "net/sockets/NetProfile.h"

#include "core/logging/FileLog.h"
#include "engine/scene/Clock.h"

namespace brelm {

void NetProfile::Count(size_t length, Transport transport, Layer layer, Way way) {
  if (!Enable()) return;
  const std::lock_guard lock(Shared().lock);
  Profile& profile = Shared().m_profiles[static_cast<int>(transport)][static_cast<int>(layer)][static_cast<int>(way)];
  const double now = Clock::realTime();
  // The first bytes start all three clocks; from time 0 the windows would seem long over.
  if (profile.total.m_length == 0) profile.total.m_time = profile.second.m_time = profile.minute.m_time = now;
  profile.total.m_length += length;

  const auto add = [&](DataInfo& window, int seconds, const char* name) {
    // A second begun at 10.0 and next counted at 13.5 is logged then, without the new length,
    // which opens a window at 13.5.
    if (now > window.m_time + seconds) {
      FileLog::PushF("{0}[{1}] {2} {3}: {4}", transport == Transport::TCP ? "TCP" : "UDP",
                     layer == Layer::Raw ? "raw" : "msg", name, way == Way::Out ? "sends" : "recvs", window.m_length);
      window = {0, now};
    }
    window.m_length += length;
  };
  add(profile.second, 1, "second");
  add(profile.minute, 60, "minute");
}

}  // namespace brelm
