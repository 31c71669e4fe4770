#include "core/events/EventSys.h"
#include "core/logging/FileLog.h"
#include "core/time/TimerSys.h"
#include "schema/enums/CS_ERRNO.h"
#include "schema/wire/account.h"
#include "schema/wire/envelope.h"

// The server's time is asked for with a heartbeat: its answer was true half the time of its travel ago.
namespace brelm {
namespace {

/// None without a time: the clock would go back to 1970.
const SCHeartBeat* heartbeatOf(const Ptr<SCPackage>& msg) {
  const SCHeartBeat* heartbeat = msg && msg->body ? msg->body->heartbeat.get() : nullptr;
  return heartbeat && heartbeat->smtime != 0 ? heartbeat : nullptr;
}

void tellCorrection(int64_t smtime) { EventSys::AddEventNow(EEventType::ServerTimeCorrection, box(smtime)); }

}  // namespace

const Ptr<CSHeartBeat>& TimerSys::GetTimeHeart() {
  struct Heart {
    Ptr<CSHeartBeat> ms_heartbeat_p = make<CSHeartBeat>();
  };
  return processState<Heart>().ms_heartbeat_p;
}

void TimerSys::SendHeartPackage() {
  const double sendTime = GetLocalMilliseconds();
  const Ptr<TimerSys> self = this;
  m_sendHeart([self, sendTime](const Ptr<SCPackage>& msg) { self->OnHeartbeat(msg, sendTime); },
              [self](const Ptr<SCPackage>& msg) { self->OnHeartbeatFailed(msg); });
}

void TimerSys::OnHeartbeat(const Ptr<SCPackage>& msg, double sendTime) {
  const SCHeartBeat* heartbeat = heartbeatOf(msg);
  if (!heartbeat) return FileLog::Push("[error] CS_PROXY_HEARTBEAT ack body is null");
  const auto delay = static_cast<int64_t>((GetLocalMilliseconds() - sendTime) * 0.5);
  UpdateCurrentDataTime(heartbeat->smtime + delay);
  SetDelayTime(delay);
  tellCorrection(heartbeat->smtime);
}

void TimerSys::OnHeartbeatFailed(const Ptr<SCPackage>& msg) {
  constexpr const char* kFailed = "[error] CS_PROXY_HEARTBEAT fail: ";
  if (!msg || !msg->head) return FileLog::Push(concat(kFailed, "head is null"));
  const auto error = static_cast<CS_ERRNO>(msg->head->errno_);
  if (error == CS_ERRNO::COMMON_CLIENT_TIMEOUT_FAILCALLBACK) {
    return FileLog::Push(concat(kFailed, "COMMON_CLIENT_TIMEOUT_FAILCALLBACK"));
  }
  const SCHeartBeat* heartbeat = heartbeatOf(msg);
  if (!heartbeat) return FileLog::Push(concat(kFailed, "body is null"));
  UpdateCurrentDataTime(heartbeat->smtime);
  if (error == CS_ERRNO::COMMON_SERVER_TIME_ERROR) {
    return FileLog::Push(concat(kFailed, "COMMON_SERVER_TIME_ERROR"));
  }
  SetDelayTime(-1);
  tellCorrection(heartbeat->smtime);
}

void TimerSys::SetDelayTime(int64_t delayTime) {
  m_netDelayTime = delayTime;
  EventSys::AddEventNow(EEventType::SendNetDelayTime, box(delayTime));
}

}  // namespace brelm
