#include "ui/lists/BrelmDynamicTweenParam.h"

#include "engine/scene/SceneObject.h"

namespace brelm {

void BrelmDynamicTweenParam::Apply(int index, Tween& tween) const {
  const TweenParam param = GetParam(index);
  const bool adds = paramUsage == ParamUsage::Add;
  tween.duration = param.duration + (adds ? tween.duration : 0);
  tween.delay = param.delay + (adds ? tween.delay : 0);
}

Ptr<BrelmDynamicTweenParam> BrelmDynamicTweenParam::Find(const SceneObject& list, int useType) {
  for (const auto& one : list.components<BrelmDynamicTweenParam>()) {
    if (one->useType & useType) return one;
  }
  return nullptr;
}

}  // namespace brelm
