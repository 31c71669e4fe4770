#pragma once
#include "core/systems/TSingleton.h"

namespace engine {
class Animator;
}

namespace brelm {

/// The names of the clips of each animator controller, by its name.
class AnimationClipManager : public TSingleton<AnimationClipManager> {
 public:
  /// Good until `Clear`. Empty for an animator without a controller.
  const OrderedSet<std::string>& GetAnimationClipNames(const Ptr<Animator>& animator);
  void Clear() { m_animClipNameDic.clear(); }

 private:
  OrderedMap<std::string, OrderedSet<std::string>> m_animClipNameDic;
  const OrderedSet<std::string> m_none;
};

}  // namespace brelm
