#pragma once
#include "engine/scene/Component.h"

namespace room {
using namespace engine;

/// Opens as long as somebody is in its trigger.
class Door : public Component {
 public:
  void onTriggerEnter(const Ptr<Collider>& other) override;
  void onTriggerExit(const Ptr<Collider>& other) override;

 private:
  void count(int comers);
  int near_ = 0;
};

}  // namespace room
