#pragma once

namespace brelm {

void registerInput();

}  // namespace brelm
