#pragma once
#include "engine/ui/layout/UiLayout.h"

namespace engine {

/// Puts the children into rows and columns that are as large as what they hold.
class UiTable : public UiLayout {
 public:
  /// 0 is one row.
  int columns = 0;
  /// Room between neighbouring cells.
  Vector2 padding;
  /// Where something lies in a cell that is larger.
  UiWidget::Pivot alignment = UiWidget::Pivot::TopLeft;
  /// Whether the widgets below a child count. Otherwise only its own does.
  bool measuresChildren = true;

 protected:
  void place(const List<Ptr<Transform>>& children) override;
};

}  // namespace engine
