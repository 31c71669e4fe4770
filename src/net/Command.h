#pragma once

#include "Ground.h"
#include "records/Enumeration.h"
#include "schema/enums/CS_CMD.h"
#include "schema/enums/CS_ERRNO.h"

namespace brelm {

/// A command of the protocol by its name, or any number that scripts and server agree on. Logs show its name.
struct Command {
  constexpr Command(CS_CMD named) : id(static_cast<int32_t>(named)) {}
  constexpr Command(int32_t number) : id(number) {}
  constexpr operator int32_t() const { return id; }
  std::string ToString() const { return nameOf(CS_CMD{id}); }

  int32_t id;
};

// Envelopes carry plain numbers.
constexpr bool operator==(int32_t number, CS_CMD named) { return number == static_cast<int32_t>(named); }
constexpr bool operator==(int32_t number, CS_ERRNO named) { return number == static_cast<int32_t>(named); }

}  // namespace brelm
