#pragma once
#include "Ground.h"
#include "engine/ui/tweens/Tween.h"

namespace brelm {

/// In seconds.
struct TweenParam {
  float duration = 0.2f, delay = 0;
};

/// Stands beside a list and times the tweens of its items, one after the other.
class BrelmDynamicTweenParam : public Component {
 public:
  enum class ParamUsage { Overwrite, Add };

  /// The occasions that it is for, as bits of Tween::UseType.
  int useType = Tween::Open;
  ParamUsage paramUsage = ParamUsage::Overwrite;
  /// By the place of the item; the last one serves all further items.
  List<TweenParam> paramList;

  TweenParam GetParam(int index) const {
    return paramList.empty() ? TweenParam() : paramList[std::clamp(index, 0, paramList.count() - 1)];
  }
  /// Times a tween of the item at that place.
  void Apply(int index, Tween& tween) const;
  /// The first one on the object that is for one of these occasions, or none.
  static Ptr<BrelmDynamicTweenParam> Find(const SceneObject& list, int useType);
};

}  // namespace brelm
