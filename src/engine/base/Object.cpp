/*
 * Deletes objects at their last release and marks, per thread, the memory `make` is filling.
 */
#include "engine/base/Object.h"

namespace engine {

void Object::release() const noexcept {
  if (references_.fetch_sub(1, std::memory_order_acq_rel) == 1) delete this;
}

namespace detail {

Birth::Birth(size_t size) : memory_(::operator new(size)), outer_(cradle) {
  cradle = {reinterpret_cast<uintptr_t>(memory_), size};
}

Birth::~Birth() {
  // An outer `make` may still be converting arguments and needs its own range back.
  cradle = outer_;
  ::operator delete(memory_);
}

}  // namespace detail
}  // namespace engine
