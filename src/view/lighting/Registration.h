#pragma once
namespace brelm {

void registerLighting();

}  // namespace brelm
