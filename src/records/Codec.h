#pragma once
#include "records/RecordClass.h"

/// Records as Protocol Buffers messages, for the server, the data tables and the map files.
///
/// Written are, in ascending order of their tags:
///  - an optional number, bool or text that differs from its initial value;
///  - an optional record or byte array that is there, also an empty one;
///  - a required number or bool, always; another required member if it is there;
///  - every element of a list by itself;
/// and last the fields that the schema does not know, as they came. Nothing that is missing makes writing or reading
/// fail. Reading accepts packed lists too; a field of another wire type than the schema's counts as unknown.
namespace brelm {

/// Records embedded in one another deeper than this are refused, on both ways.
constexpr int kDeepestRecord = 100;

/// Never changes the record: other threads may read it meanwhile. Throws InvalidArgument for one that is embedded too
/// deep, for instance in itself.
std::string encode(const Record& record);

/// Throws FormatError for bytes that are no such record.
Ptr<Record> decode(const RecordClass& type, std::string_view bytes);
template <class T>
Ptr<T> decode(std::string_view bytes) {
  return static_cast<T*>(decode(T::kType, bytes).raw());
}

}  // namespace brelm
