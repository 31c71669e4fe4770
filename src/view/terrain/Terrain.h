#pragma once
namespace brelm {

void registerTerrain();

}  // namespace brelm
