#pragma once

namespace brelm {

void registerHud();

}  // namespace brelm
