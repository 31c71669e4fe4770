#pragma once
#include "Ground.h"

namespace brelm {

/// What a widget carries for whoever handles its events.
class UIEventData : public Object {
 public:
  int64_t IntParam = 0;
  MaybeText StrParam;
  Ptr<Object> ObjParam;
};

}  // namespace brelm
