#pragma once
#include "engine/base/SharedLogic.h"
#include "engine/base/TypeRegistry.h"

namespace engine {

/// A field that holds something else on each client of a battle. Shared logic may write it, but not read it.
template <class T>
class LocalFact {
 public:
  void operator=(T value) { value_ = std::move(value); }
  operator const T&() const {
    SharedLogic::check("for a field that differs from client to client");
    return value_;
  }

 private:
  T value_{};
};

/// Scripts know it as the value itself.
template <class T>
struct Convert<LocalFact<T>> : Convert<T> {};
template <class T>
struct detail::FieldTypeOf<LocalFact<T>> : detail::FieldTypeOf<T> {};

}  // namespace engine
