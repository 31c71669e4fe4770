/*
 * Runs the slow start-up work on a worker thread: first a trial of the message codec, then the
 * banned words. Two flags shared by the process say that the work was begun and that it has ended.
 */
#include "core/start/CLoadThread.h"

#include <atomic>

#include "records/Codec.h"
#include "schema/enums/CS_CMD.h"
#include "schema/wire/envelope.h"
#include "sdk/text/BannedWordChecker.h"

namespace brelm {
namespace {

struct Progress {
  // Atomic because the loading thread writes them while others read.
  std::atomic<bool> m_hasInit{false}, m_tableLoadDone{false};
};

}  // namespace

void CLoadThread::Run() {
  m_thread = std::make_unique<Worker>("loading", [](const Worker&) { Main(); });
}

bool CLoadThread::CheckLoadFinished() const { return processState<Progress>().m_tableLoadDone; }

void CLoadThread::Main() {
  // `exchange` returns the old value, so one thread gets through even if several start together.
  if (processState<Progress>().m_hasInit.exchange(true)) return;
  guard(&BeginPack);
  BeginLoadTable();
}

void CLoadThread::BeginPack() {
  const auto request = make<CSPackageHead>();
  const auto response = make<SCPackageHead>();
  request->cmd = response->cmd = static_cast<int>(CS_CMD::CS_PROXY_SELECT_SERVER);
  encode(*request);
  encode(*make<CSPackageBody>());
  // The decoded results are dropped; the round trip itself is the point.
  decode<SCPackageHead>(encode(*response));
  decode<SCPackageBody>(encode(*make<SCPackageBody>()));
}

void CLoadThread::BeginLoadTable() {
  // The start-up waits for the flag: it is set whatever happened.
  guard(&BannedWordChecker::Init);
  processState<Progress>().m_tableLoadDone = true;
}

}  // namespace brelm
