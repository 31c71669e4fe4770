/*
 * Finds the head and eye bones of a model by name and turns them towards a target. Init must run
 * again for a new model; UpdateLookAt then steers head and eyes by the frame time, and Close gives
 * them their pose back.
 */
#include "actors/presentation/model/ActorLookAtController.h"

#include "engine/scene/Clock.h"
#include "engine/scene/Transform.h"
#include "ui/BrelmUITools.h"
#include "view/effects/BoneLookAt.h"

namespace brelm {

namespace {

template <class LookAt>
Ptr<LookAt> lookAtOfBone(const Ptr<Transform>& root, const char* name) {
  const auto bone = BrelmUITools::GetTrans(root, name);
  if (!bone) return nullptr;
  const auto lookAt = make<LookAt>();
  lookAt->lookAtBone = bone;
  return lookAt;
}

}  // namespace

void ActorLookAtController::Init(const Ptr<Transform>& rootNode) {
  m_headLookAt = lookAtOfBone<HeadLookAt>(rootNode, "bone_RF_Head");
  // Init may be called again, and the eyes of the former model must not stay in the list.
  m_eyeLookAts.clear();
  for (const char* name : {"bone_F_L_EYE", "bone_F_R_EYE"}) {
    if (const auto eye = lookAtOfBone<EyeLookAt>(rootNode, name)) m_eyeLookAts.add(eye);
  }
}

void ActorLookAtController::UpdateLookAt(const Ptr<Transform>& targetNode) {
  const Vector3 target = targetNode->position();
  if (m_headLookAt) m_headLookAt->UpdateLookAt(target, Clock::delta());
  for (const auto& eye : m_eyeLookAts) {
    // The head goes first, because the eyes take over the state it has just reached. Without a
    // head bone they keep their own.
    if (m_headLookAt) eye->lookAtState = m_headLookAt->lookAtState;
    eye->UpdateLookAt(target, Clock::delta());
  }
}

void ActorLookAtController::Close() {
  if (m_headLookAt) m_headLookAt->RecoverPose();
  for (const auto& eye : m_eyeLookAts) eye->RecoverPose();
}

}  // namespace brelm
