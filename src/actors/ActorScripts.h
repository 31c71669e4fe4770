#pragma once

namespace brelm {

void registerActorsForScripts();

}  // namespace brelm
