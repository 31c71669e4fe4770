#include "engine/animation/AnimatorController.h"

#include "engine/animation/AnimatorPlan.h"
#include "engine/assets/AssetText.h"

namespace engine {

AnimatorController::AnimatorController() = default;
AnimatorController::~AnimatorController() = default;

void AnimatorController::setBase(const Ptr<AnimatorController>& base) {
  for (const AnimatorController* one = base.raw(); one; one = one->base_.raw()) {
    if (one == this) throw InvalidArgument(concat("the controller \"", name(), "\" cannot be its own base"));
  }
  base_ = base;
  plan_ = nullptr;
}

const List<Ptr<AnimationClip>>& AnimatorController::clips() const { return plan()->clips; }

const Ptr<const AnimatorPlan>& AnimatorController::plan() const {
  if (!plan_.raw()) plan_ = AnimatorPlan::of(*this);
  return plan_;
}

void AnimatorController::readText(const TextNode& text) {
  setName(text.get("controller", name()));
  AssetText::fill(*this, text, {"controller"});
  plan_ = AnimatorPlan::of(*this);
}

}  // namespace engine
