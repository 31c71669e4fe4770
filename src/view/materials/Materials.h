#pragma once

namespace brelm {

void registerMaterials();

}  // namespace brelm
