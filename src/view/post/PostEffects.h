#pragma once
namespace brelm {

void registerPostEffects();

}  // namespace brelm
