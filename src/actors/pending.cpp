#include "actors/SceneActor.h"

namespace brelm {

Vector3 BaseSceneActor::GetPosition(bool) const {
  pending("BaseSceneActor::GetPosition");
  return {};
}

}  // namespace brelm
