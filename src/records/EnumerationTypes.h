#pragma once
#include "engine/base/TypeRegistry.h"
#include "records/Enumeration.h"

namespace brelm {

/// Makes an enumeration of the schema known by its name, with its members as constants, to scripts and to EnumParser.
template <class E>
void registerEnumeration() {
  const Enumeration& enumeration = enumerationOf(E());
  engine::TypeBuilder<E> type{std::string(enumeration.name())};
  for (const auto& [name, value] : enumeration.members()) type.constant(std::string(name), static_cast<E>(value));
}

/// All of them.
void registerEnumerations();

}  // namespace brelm
