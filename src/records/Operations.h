#pragma once
#include <cstddef>
#include <span>

#include "records/RecordClass.h"

namespace brelm {

/// For the tables that are made from the schema.
template <class T>
constexpr RecordClass::Operations operationsOf() {
  return {[]() -> Record* { return new T; }};
}
template <class T>
constexpr RecordClass::Operations listOperationsOf() {
  return {[]() -> Record* { return new T; },
          [](void* list, Record* record) { static_cast<List<Ptr<T>>*>(list)->push_back(static_cast<T*>(record)); },
          [](const void* list) {
            const auto& records = *static_cast<const List<Ptr<T>>*>(list);
            static_assert(sizeof(Ptr<T>) == sizeof(Object*));
            return std::span(reinterpret_cast<Object* const*>(records.data()), records.size());
          }};
}

/// One list of types for each schema file.
extern const std::span<const std::span<const RecordClass* const>* const> kSchemaFiles;

}  // namespace brelm
