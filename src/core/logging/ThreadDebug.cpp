/*
 * Carries log messages from other threads to the main thread. Log and LogError append to two
 * queues under one shared lock, and OnUpdate takes at most one message from each, so a burst is
 * written over several calls.
 */
#include "core/logging/ThreadDebug.h"

#include <deque>
#include <mutex>

#include "core/logging/FileLog.h"

namespace brelm {
namespace {

struct Waiting {
  std::mutex lock;
  std::deque<std::string> m_logList, m_errorList;
};

void push(std::deque<std::string> Waiting::* list, std::string_view message) {
  auto& waiting = processState<Waiting>();
  // Built before the lock is taken: the calls must be those of the logging thread, and others need
  // not wait meanwhile.
  std::string text = std::string(message) + FileLog::StackText();
  const std::lock_guard hold(waiting.lock);
  (waiting.*list).push_back(std::move(text));
}

std::string take(std::deque<std::string> Waiting::* list) {
  auto& waiting = processState<Waiting>();
  const std::lock_guard hold(waiting.lock);
  if ((waiting.*list).empty()) return {};
  std::string text = std::move((waiting.*list).front());
  (waiting.*list).pop_front();
  return text;
}

}  // namespace

void ThreadDebug::Log(std::string_view message) {
  if (!engine::Log::errorsOnly()) push(&Waiting::m_logList, message);
}
void ThreadDebug::LogError(std::string_view message) { push(&Waiting::m_errorList, message); }

void ThreadDebug::OnUpdate() {
  if (const std::string text = take(&Waiting::m_logList); !text.empty()) engine::Log::plain(text);
  if (const std::string text = take(&Waiting::m_errorList); !text.empty()) engine::Log::error(text);
}

}  // namespace brelm
