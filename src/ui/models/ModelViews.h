#pragma once
#include "Ground.h"

namespace brelm {

/// Makes the views of models and the 3D lists known to templates and scripts.
void registerModelViews();

}  // namespace brelm
