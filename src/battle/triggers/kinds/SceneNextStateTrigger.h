#pragma once
#include "battle/triggers/BaseSceneTrigger.h"

namespace brelm {

class SceneNextStateTrigger : public BaseSceneTrigger {
 public:
  void SetStateExecute();
};

}  // namespace brelm
