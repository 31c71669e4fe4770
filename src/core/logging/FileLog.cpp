/*
 * Queues log entries from any thread and lets one writer thread put them into a file. Push,
 * reached through the enable switch, stamps an entry and starts the writer on first need; Run
 * opens the files and then loops over Take, which sleeps until an entry or a stop comes. One lock
 * guards the queue, stop and isWriting. Instance has to run first, because it sets the path and
 * the switch.
 */
#include "core/logging/FileLog.h"

#include <condition_variable>
#include <deque>
#include <fstream>
#include <mutex>
#include <optional>

#include "core/files/FilePathTool.h"
#include "core/settings/Constants.h"
#include "core/time/DateTime.h"
#include "engine/base/Threads.h"
#include "engine/device/FileStore.h"
#include "engine/scene/Clock.h"

namespace brelm {
namespace {

struct LogData {
  int64_t m_time;
  std::string m_text;
};

/// A new file of UTF-16 text.
class Utf16File {
 public:
  explicit Utf16File(const std::string& path) {
    // The byte order mark goes in first; the stream then appends behind it.
    FileStore::write(path, "\xFF\xFE");
    // Set before open, so that a failure to open throws too and ends in the catch of Run.
    m_stream.exceptions(std::ios::failbit | std::ios::badbit);
    m_stream.open(path, std::ios::binary | std::ios::app);
  }
  void Write(std::string_view text) {
    std::string bytes;
    for (const char16_t unit : toUtf16(text)) {
      bytes += static_cast<char>(unit);
      bytes += static_cast<char>(unit >> 8);
    }
    m_stream.write(bytes.data(), static_cast<std::streamsize>(bytes.size())).flush();
  }

 private:
  std::ofstream m_stream;
};

std::string timeText(int64_t ticks) {
  const DateTime time(ticks);
  return FormatText("{0}-{1:D02}-{2:D02} {3:D02}:{4:D02}:{5:D02}.{6:D03}   ", time.Year(), time.Month(), time.Day(),
                    time.Hour(), time.Minute(), time.Second(), time.Millisecond());
}

struct LogState {
  std::atomic<bool> enable{false};
  std::string path;
  std::mutex lock;
  std::condition_variable changed;
  bool stop = false;
  bool isWriting = false;
  std::deque<LogData> logs;
  FileLog log;
  // Declared last and so destroyed first, while the lock and the queue that Run uses still exist.
  std::unique_ptr<Worker> writer;

  ~LogState() { Stop(); }

  void Stop() {
    const std::lock_guard hold(lock);
    stop = true;
    changed.notify_one();
  }

  void Push(std::string text) {
    const std::lock_guard hold(lock);
    if (!isWriting) {
      // After a stop, a writer that still runs takes further entries, but no new one is started
      // until Start clears the flag.
      if (stop) return;
      isWriting = true;
      writer = std::make_unique<Worker>("FileLog", [this](const Worker&) { Run(); });
    }
    logs.push_back({Clock::localTicks(), std::move(text)});
    changed.notify_one();
  }

  void Run() {
    try {
      Utf16File file(path);
      // Whoever collects logs expects both files. Entries carry their calls in their own text.
      const Utf16File traces(path + ".log");
      while (const auto entry = Take()) file.Write(concat(timeText(entry->m_time), entry->m_text, "\r\n"));
    } catch (...) {
      const std::lock_guard hold(lock);
      enable = false;
      stop = true;
      isWriting = false;
      logs.clear();
    }
  }

  /// Waits for the next entry; none when the log has been stopped.
  std::optional<LogData> Take() {
    std::unique_lock hold(lock);
    changed.wait(hold, [this] { return stop || !logs.empty(); });
    // A stop does not discard the queue: two entries left are still handed out, and only the call
    // after them clears isWriting, under the lock, so the next Push knows that it needs a writer.
    isWriting = !logs.empty();
    if (!isWriting) return {};
    LogData entry = std::move(logs.front());
    logs.pop_front();
    return entry;
  }
};

}  // namespace

FileLog& FileLog::Instance() {
  auto& state = processState<LogState>();
  if (state.path.empty()) state.path = FilePathTool::CachePath() + "/FileLog.txt";
  state.enable = Constants::Shared().m_pre_EnableFileLog;
  return state.log;
}

bool FileLog::Enable() { return processState<LogState>().enable; }

void FileLog::Start() {
  auto& state = processState<LogState>();
  const std::lock_guard hold(state.lock);
  state.stop = false;
}

void FileLog::Stop() { processState<LogState>().Stop(); }

std::string FileLog::StackText() {
  std::string text;
  for (const std::string& frame : callStack(1)) text += "\r\n\t\t" + frame;
  return text;
}

void FileLog::_Push(std::string text) { processState<LogState>().Push(std::move(text)); }

}  // namespace brelm
