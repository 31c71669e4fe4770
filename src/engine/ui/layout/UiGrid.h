#pragma once
#include "engine/ui/layout/UiLayout.h"

namespace engine {

/// Puts the children into cells of one size.
class UiGrid : public UiLayout {
 public:
  /// Cells run right and then down, or down and then right.
  enum class Arrangement { Horizontal, Vertical };
  Arrangement arrangement = Arrangement::Horizontal;
  /// Cells in a row, or in a column; 0 puts all of them into one.
  int perLine = 0;
  float cellWidth = 200, cellHeight = 200;

 protected:
  void place(const List<Ptr<Transform>>& children) override;
};

}  // namespace engine
