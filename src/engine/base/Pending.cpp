/*
 * Notes each pending call twice under one lock: in a list that keeps the order but stops growing
 * at a limit, and in a map of counts that goes on.
 */
#include "engine/base/Pending.h"

#include <mutex>

#include "engine/base/Containers.h"
#include "engine/base/ProcessState.h"
#include "engine/base/Text.h"

namespace engine {
namespace {

struct PendingRecord {
  // Enough for the order of any test; a client that runs for hours keeps counting only.
  static constexpr size_t kKept = 10000;
  std::mutex lock;
  std::vector<std::string> calls;
  OrderedMap<std::string, int64_t> counts;
};

}  // namespace

void pending(const char* operation) {
  auto& record = processState<PendingRecord>();
  const std::lock_guard lock(record.lock);
  ++record.counts[operation];
  // Call 10001 is still counted but no longer listed, so the summary can show more calls than
  // pendingCalls returns.
  if (record.calls.size() < PendingRecord::kKept) record.calls.emplace_back(operation);
}

std::vector<std::string> pendingCalls() {
  auto& record = processState<PendingRecord>();
  const std::lock_guard lock(record.lock);
  // The copy is made before the lock is released.
  return record.calls;
}

void clearPendingCalls() {
  auto& record = processState<PendingRecord>();
  const std::lock_guard lock(record.lock);
  record.calls.clear();
  record.counts.clear();
}

std::string pendingSummary() {
  auto& record = processState<PendingRecord>();
  const std::lock_guard lock(record.lock);
  std::string text;
  // Two calls of "A::b" give the line "  A::b  x2".
  for (const auto& [operation, count] : record.counts) text += concat("  ", operation, "  x", count, "\n");
  return text;
}

}  // namespace engine
