#pragma once
#include "Ground.h"

namespace engine {
class SceneObject;
class Transform;
}  // namespace engine

namespace brelm {

class SceneProp;
struct ReqMapItem;

/// A new object below the parent of all props.
Ptr<Transform> makePropRoot(const std::string& name);

/// For props without an asset: a box of the point's place, turn and size that reports to the prop as long as it exists.
Ptr<SceneObject> makeTriggerBox(const Ptr<SceneProp>& prop, const Ptr<Transform>& parent, const std::string& name);

}  // namespace brelm
