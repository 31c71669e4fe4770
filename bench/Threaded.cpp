#include <thread>

namespace {

/// The client has threads from its start-up on. Without one, the standard library counts references the cheap way and
/// comparisons with it say nothing.
[[maybe_unused]] const bool kHasHadAThread = (std::thread([] {}).join(), true);

}  // namespace
