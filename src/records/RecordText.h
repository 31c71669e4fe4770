#pragma once
#include "engine/base/TextNode.h"
#include "engine/data/Json.h"
#include "records/RecordClass.h"

namespace brelm {

/// The record as people read it: the members that would also be written to a file or the server, with the names of the
/// schema.
Json toJson(const Record& record);

/// A record from readable text, YAML or JSON. What has no place in it, an unknown member or a value of another type,
/// throws FormatError with file, line and name.
Ptr<Record> fromText(const RecordClass& type, const TextNode& text);

}  // namespace brelm
