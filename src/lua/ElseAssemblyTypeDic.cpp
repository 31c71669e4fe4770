#include "lua/ElseAssemblyTypeDic.h"

#include "engine/base/TypeRegistry.h"

namespace brelm {

const TypeInfo* ElseAssemblyTypeDic::GetType(std::string_view name) {
  constexpr std::string_view m_stringTypeDIc[] = {
      "UiInputField",          "UiLabel",     "UiAnchor", "UiWidget", "UiTypewriter", "UiPanel", "UiButton",
      "BrelmUIParticleFxClip", "BoxCollider",
  };
  const bool isKnown =
      std::find(std::begin(m_stringTypeDIc), std::end(m_stringTypeDIc), name) != std::end(m_stringTypeDIc);
  return isKnown ? TypeRegistry::find(name) : nullptr;
}

}  // namespace brelm
