#pragma once
#include <vector>

#include "engine/base/ProcessState.h"
#include "engine/math/Vector3.h"
#include "engine/ui/layout/UiAnchor.h"
#include "engine/ui/text/UiLabel.h"
#include "engine/ui/widgets/UiRoot.h"

namespace engine {

/// What all rectangles of the process share. Inner part of this folder.
struct UiState {
  static UiState& get() { return processState<UiState>(); }

  uint64_t created = 0;
  /// Numbers the looks at the tree of rectangles: what one look has found out is not computed twice in it.
  uint64_t look = 0;

  List<Ptr<UiRoot>> roots;
  /// All that are switched on; a refresh sorts them.
  std::vector<UiPanel*> panels;
  /// Rectangles with no other above them.
  std::vector<UiRect*> tops;
  /// Widgets that were switched on since the last refresh, or have no panel.
  std::vector<UiWidget*> homeless;
  /// Rectangles that have a side to follow something with.
  std::vector<UiRect*> anchored;
  std::vector<UiAnchor*> anchors;

  int safeAreaOffset = 0;
  int screenWidth = 0, screenHeight = 0;
  UiAnchor::PositionOf anchorPosition;
  UiLabel::TextOfId textOfId;

  /// The parent of everything that panels draw with.
  Ptr<SceneObject> draws;
  /// Where hidden nodes belong.
  OrderedMap<Ptr<Transform>, Vector3> homes;
};

}  // namespace engine
