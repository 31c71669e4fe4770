/*
 * Gives the default answer, no root object; the header only declares `SceneObject`.
 */
#include "core/settings/IGameStart.h"

#include "engine/scene/SceneObject.h"

namespace brelm {

Ptr<SceneObject> IGameStart::GetGameObject() const { return nullptr; }

}  // namespace brelm
