#pragma once
#include "Output.h"

namespace schema {

/// Writes a header for each list in the folder and one table of all their names.
void writeEnumerations(const std::filesystem::path& folder, const Output& output);

}  // namespace schema
