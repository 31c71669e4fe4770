#pragma once

namespace brelm {

void registerViewEffects();

}  // namespace brelm
