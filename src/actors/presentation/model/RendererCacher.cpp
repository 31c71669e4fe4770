#include "actors/presentation/model/RendererCacher.h"

#include "engine/render/shapes/Renderer.h"
#include "engine/scene/SceneObject.h"

namespace brelm {

void WeaponTransformCacher::RefreshCachedTrans() {
  if (const auto renderer = object()->componentInChildren<Renderer>(true)) RendererComponent = renderer;
}

}  // namespace brelm
