#include "engine/physics/CharacterController.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "math/geometry/MathUtil.h"

namespace brelm {

// Apart from the rest of the class, so that only those who measure scene objects link the scene.
float MathUtil::Get2MonsterDis(const Ptr<SceneObject>& attacker, const Ptr<SceneObject>& defender) {
  if (attacker == nullptr || defender == nullptr) return 0;
  const Ptr<Transform>& place = defender->transform();
  const Ptr<CharacterController> body = defender->component<CharacterController>();
  return Get2DDistance(attacker->transform()->position(), place->position(), AxleType::y) -
         (body ? body->radius * place->localScale().z : 0);
}

}  // namespace brelm
