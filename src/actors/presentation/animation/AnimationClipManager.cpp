#include "actors/presentation/animation/AnimationClipManager.h"

#include "engine/animation/AnimationClip.h"
#include "engine/animation/Animator.h"
#include "engine/animation/AnimatorController.h"

namespace brelm {

const OrderedSet<std::string>& AnimationClipManager::GetAnimationClipNames(const Ptr<Animator>& animator) {
  const Ptr<AnimatorController> controller = animator ? animator->controller() : nullptr;
  if (!controller) return m_none;
  if (const auto* known = m_animClipNameDic.get(controller->name())) return *known;
  OrderedSet<std::string>& names = m_animClipNameDic[controller->name()];
  for (const auto& clip : controller->clips()) {
    if (clip) names.add(clip->name());
  }
  return names;
}

}  // namespace brelm
