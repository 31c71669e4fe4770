#pragma once
#include "Ground.h"

namespace engine {
class ScriptTable;
}

namespace brelm {

/// A hero card as the scripts or the data tables know it, before there is an actor for it.
class CCard : public Object {
 public:
  explicit CCard(const Ptr<ScriptTable>& lTb);
};

}  // namespace brelm
