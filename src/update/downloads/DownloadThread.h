#pragma once
#include <condition_variable>
#include <optional>

#include "Ground.h"
#include "engine/base/Threads.h"
#include "engine/device/HttpClient.h"

namespace brelm {

/// How the work on a block stands. It never ends in `ReloadMax` or the last two.
enum class DownLoadTaskLoadExceptionType {
  None,
  Success,
  UnsupportedRange,
  Fail,
  SizeError,
  ReloadMax,
  Exception,
  Pause,
  Interrupt,
  BreakContinue
};

/// Fetches one block of a file on a thread of its own, from where the block's file ends. A link that breaks is tried
/// again for as long as this object lives; a server that refuses is not. It calls nobody and takes no lock of others:
/// its owner looks at it, and may end it at any moment without waiting for the network.
class DownloadThread {
 public:
  using Result = DownLoadTaskLoadExceptionType;
  struct Block {
    /// Where it comes from, where it goes, and what the log calls its file.
    std::string url, path, fileName;
    int index;
    /// The last belongs to it.
    int64_t m_bytesBegin, m_bytesEnd;
  };

  /// What comes over the network is added to `traffic`.
  DownloadThread(Block block, std::atomic<int64_t>& traffic);
  ~DownloadThread();

  static const char* NameOf(Result result);
  /// With the limits that all requests of downloads have.
  static HttpRequest RequestFor(const std::string& url, int64_t firstByte, int64_t lastByte);

  /// `None` while it works.
  Result Outcome() const { return m_result; }
  /// In the block's file, of whichever run.
  int64_t BytesPresent() const { return m_present; }
  int Index() const { return m_block.index; }

 private:
  int64_t Length() const { return m_block.m_bytesEnd - m_block.m_bytesBegin + 1; }
  void Run();
  /// One try.
  Result Download(bool isReload);
  Result Resume();
  Result DownLoadHandle();
  void Receive();
  Result Compare();
  /// False when the work is to end.
  bool Rest();
  /// A line of the log, which names the block before the details and the file after them.
  template <class... Details>
  std::string Line(const char* what, const Details&... details) const {
    return concat("[DownloadThread] ", what, " - Block:", Index(), details..., ", File:", m_block.fileName);
  }

  const Block m_block;
  std::atomic<int64_t>& m_traffic;
  std::atomic<int64_t> m_present = 0;
  std::atomic<Result> m_result = Result::None;

  /// Guards the two below.
  std::mutex m_lock;
  bool m_isStop = false;
  std::optional<HttpClient> m_request;
  std::condition_variable m_stopped;
  /// Last, so that it ends before the rest goes.
  Worker m_thread;
};

}  // namespace brelm
