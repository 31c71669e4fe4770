#pragma once
#include "battle/display/ShowActorRuleInterface.h"

namespace brelm {

/// Shows whatever the registry puts into view, without a budget. It only keeps the distances to the hero fresh.
class CommonLockStepShowActorRule : public ShowActorRuleInterface {
 public:
  void UpdateQualitySet() override {}
  void Update() override { RefreshActorsDistOnLockStep(); }
  bool IsMaxShowActorNum() const override { return false; }
  bool AddActorToInViewActorsAndRemoveFromReady(EnumActorViewType type, BaseSceneActor* actor) override {
    return AddActorToInViewActors(type, actor);
  }
  bool RemoveActorFromInViewAndReady(EnumActorViewType type, BaseSceneActor* actor) override {
    return RemoveActorFromInViewActors(type, actor);
  }

 private:
  void RefreshActorsDistOnLockStep();
};

}  // namespace brelm
