#pragma once

#include <mutex>

#include "Ground.h"

namespace brelm {

/// The log of everything that works beside the frames during an update: any thread adds lines, the main thread prints
/// them. While the developer's log is off only errors are kept.
class DownloadLog {
 public:
  template <class... Pieces>
  static void Info(const Pieces&... pieces) {
    AddLog(concat(pieces...), Log::Kind::Plain);
  }
  template <class... Pieces>
  static void Warning(const Pieces&... pieces) {
    AddLog(concat(pieces...), Log::Kind::Warning);
  }
  template <class... Pieces>
  static void Error(const Pieces&... pieces) {
    AddLog(concat(pieces...), Log::Kind::Error);
  }
  static void PrintLog();

 private:
  struct State {
    std::mutex m_logLock;
    List<std::pair<std::string, Log::Kind>> m_logDatas;
  };
  static State& Shared() { return processState<State>(); }

  static void AddLog(std::string line, Log::Kind kind);
};

}  // namespace brelm
