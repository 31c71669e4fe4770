#include "core/start/IGameStart.h"

#include "engine/scene/SceneObject.h"

namespace brelm {

Ptr<SceneObject> IGameStart::GetGameObject() const { return nullptr; }

}  // namespace brelm
