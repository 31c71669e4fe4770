#pragma once
#include "Ground.h"

namespace brelm {

/// Notes for the developers' statistics which resources the game uses. Only in the editor.
class ResoureceRecord {
 public:
  struct State {
    /// Each path once, in the order of first use.
    OrderedSet<std::string> used;
    /// Those that were asked for outside a map's preloading.
    OrderedSet<std::string> notPreloaded;
    bool canRecordMap = false;
  };
  static State& Shared() { return processState<State>(); }

  static void Record(const std::string& path);
  /// Off while a map's resources are loaded ahead.
  static void SetRecordMap(bool canRecord) { Shared().canRecordMap = canRecord; }
};

}  // namespace brelm
