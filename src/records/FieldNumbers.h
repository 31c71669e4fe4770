#pragma once
#include "records/RecordClass.h"

namespace brelm {

/// Calls the function with a number of the type that the members of this kind have. Only for kinds of numbers.
template <class F>
decltype(auto) withNumber(RecordField::Kind kind, F&& function) {
  using Kind = RecordField::Kind;
  switch (kind) {
    case Kind::Int32:
      return function(int32_t());
    case Kind::Int64:
      return function(int64_t());
    case Kind::UInt32:
      return function(uint32_t());
    case Kind::Bool:
      return function(bool());
    case Kind::Float:
      return function(float());
    default:
      return function(double());
  }
}

}  // namespace brelm
