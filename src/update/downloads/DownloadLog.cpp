/*
 * Queues log lines under one lock and prints them later in the order they came.
 */
#include "update/downloads/DownloadLog.h"

#include "core/logging/Debugger.h"

namespace brelm {

void DownloadLog::AddLog(std::string line, Log::Kind kind) {
  if (kind != Log::Kind::Error && !Debugger::mEnableLog()) return;
  const std::lock_guard lock(Shared().m_logLock);
  Shared().m_logDatas.add({std::move(line), kind});
}

void DownloadLog::PrintLog() {
  std::unique_lock lock(Shared().m_logLock);
  const auto lines = std::exchange(Shared().m_logDatas, {});
  // Printing goes on outside the lock, so threads can add lines meanwhile; the next call prints
  // those.
  lock.unlock();
  for (const auto& [line, kind] : lines)
    (kind == Log::Kind::Error     ? Debugger::LogError
     : kind == Log::Kind::Warning ? Debugger::LogWarning
                                  : Debugger::Log)(line);
}

}  // namespace brelm
