#pragma once
#include "Ground.h"
#include "engine/scene/SceneObject.h"

namespace brelm {

/// An effect of the interface, made at once below the parent. None without a parent, or if there is no such effect.
Ptr<SceneObject> AddFxSync(const std::string& fxName, const Ptr<Transform>& parentTrans, bool resetName);
/// Makes the effect of a dropped card fit for a window: below the parent, without its glow and its motion.
void ShowCardAtRest(const Ptr<SceneObject>& piece, const Ptr<Transform>& parent);

}  // namespace brelm
