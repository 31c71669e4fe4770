#pragma once

namespace brelm {

/// Makes known by name what the start-up sets of the tables. Once per process.
void registerTables();

}  // namespace brelm
