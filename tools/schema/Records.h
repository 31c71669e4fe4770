#pragma once
#include <google/protobuf/descriptor.h>

#include <vector>

#include "Output.h"

namespace schema {

/// Writes for each schema file a header of plain structs and the tables of their fields.
void writeRecords(const std::vector<const google::protobuf::FileDescriptor*>& files, const Output& output);

}  // namespace schema
