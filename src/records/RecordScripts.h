#pragma once

namespace brelm {

/// Opens the members of every record to scripts under the names of the schema: `row.ID`, `reply.items[0].count`. A list
/// is read in place, counts from 0 and has a `Count`; only single members can be written.
void registerRecords();

}  // namespace brelm
