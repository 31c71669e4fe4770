#pragma once
#include "Ground.h"

namespace brelm {

class SceneProp;
struct ReqMapItem;

class ScenePropFactory {
 public:
  /// A new prop for the point, not loaded yet. None for kinds of points that are no props.
  static Ptr<SceneProp> GetSceneProp(const Ptr<ReqMapItem>& item);
};

}  // namespace brelm
