#pragma once
#include "Ground.h"
#include "engine/scene/Component.h"

namespace brelm {

/// Measures that a template notes beside a list, for scripts that lay it out.
class BrelmScrollViewSpacer : public Component {
 public:
  int leftSpacer = 0, rightSpacer = 0, topSpacer = 0, bottomSpacer = 0, itemSpacer = 0;
  int itemWidth = 0, itemHeight = 0;
  int specialValue = 0;
};

}  // namespace brelm
