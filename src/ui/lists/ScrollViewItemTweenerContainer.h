#pragma once
#include "ui/lists/BrelmDynamicTweenParam.h"

namespace brelm {

/// The timings that stand beside a list, by plain occasion: for each the first that is for it.
class ScrollViewItemTweenerContainer {
 public:
  ScrollViewItemTweenerContainer() = default;
  explicit ScrollViewItemTweenerContainer(const SceneObject& list) {
    for (const int occasion : {Tween::Open, Tween::Close, Tween::Normal, Tween::Pause, Tween::Resume})
      m_dyTweenerParamsDic[occasion] = BrelmDynamicTweenParam::Find(list, occasion);
  }

  /// None for several occasions at once.
  Ptr<BrelmDynamicTweenParam> GetParamsByUseType(int useType) const {
    return m_dyTweenerParamsDic.valueOr(useType, nullptr);
  }

 private:
  OrderedMap<int, Ptr<BrelmDynamicTweenParam>> m_dyTweenerParamsDic;
};

}  // namespace brelm
