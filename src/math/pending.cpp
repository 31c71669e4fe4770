/*
 * Gives radius 0 for whatever object comes, after a call to `pending`.
 */
#include "Ground.h"
#include "math/CharacterRadius.h"

namespace brelm {

float characterRadius(const engine::SceneObject&) {
  pending("CharacterController::radius");
  return 0;
}

}  // namespace brelm
