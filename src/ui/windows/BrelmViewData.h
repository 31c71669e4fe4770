#pragma once
#include "ui/windows/WindowTypes.h"

namespace brelm {

/// What a view or window is created from.
struct BrelmViewData : Object {
  BrelmViewData() = default;
  /// Adds what the window table says about the name.
  BrelmViewData(std::string viewName, bool isWinParent, bool initShow, std::string nodeName = "");

  /// The view's object takes this name.
  std::string viewName;
  /// It is a window.
  bool isWinParent = false;
  /// It is shown when its window opens.
  bool initShow = false;
  std::string nodeName;
  int depth = -1;
  BrelmViewOption viewOption{};
  /// -1 for none.
  int staticLayer = -1;
  bool canDestory = true;
  /// Server time in milliseconds at which a hidden window is released; 0 while it does not wait for that.
  int64_t destoryTime = 0;
};

}  // namespace brelm
