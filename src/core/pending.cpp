#include "core/BrelmTools/Rendering.h"
#include "core/MissingSystem.h"

namespace brelm {

void missingSystem(const std::string& name) { pending((name + "::" + name).c_str()); }

void BrelmTools::ReplaceAnimator(const Ptr<Animator>&, const Ptr<AnimatorController>&) {
  pending("Animator::setController");
}
void BrelmTools::PlayAnimate(const Ptr<SceneObject>&, const std::string&, const std::string&) {
  pending("Animator::play");
}

}  // namespace brelm
