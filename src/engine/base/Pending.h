#pragma once
#include <string>
#include <vector>

namespace engine {

/// Called by an operation whose part of the house is not built yet: "Class::operation". Nothing happens but that the
/// call is noted.
void pending(const char* operation);

/// All pending calls since the start or the last clear, in their order.
std::vector<std::string> pendingCalls();
void clearPendingCalls();
/// One line for each pending operation with the number of its calls; empty when none was called.
std::string pendingSummary();

}  // namespace engine
