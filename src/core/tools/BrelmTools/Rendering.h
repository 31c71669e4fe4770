#pragma once
#include <string>

#include "Ground.h"

namespace engine {
class Animator;
class AnimatorController;
class Camera;
class SceneObject;
class Texture;
class Transform;
}  // namespace engine

/// Cameras, renderers, animators and tweens, for callers who do not know whether they are still there.
namespace brelm::BrelmTools {

/// A camera that passes touches on to widgets is asked in its new order from now on.
void SetCameraDepth(const Ptr<Camera>& cam, float depth);
/// Every light map of the scene shows this texture alone.
void SetMainCityLightingMap(const Ptr<Texture>& targetTexture);
/// Switches everything on the object and its parents that can be seen.
void HandleRendererState(const Ptr<SceneObject>& gb, bool state);
/// Deactivates the objects of all particle systems in the tree.
void HidePlayerPartilce(const Ptr<SceneObject>& target);

/// An override controller lets go of its base first.
void ReplaceAnimator(const Ptr<Animator>& animator, const Ptr<AnimatorController>& replace);
/// The first animator in the tree that has a clip with `checkName` in its name plays the state `playName`.
void PlayAnimate(const Ptr<SceneObject>& go, const std::string& checkName, const std::string& playName);

/// Moves the object from its parent's place to where the other is, in `du` seconds.
void AddTweenPosition(const Ptr<Transform>& trans, const Ptr<Transform>& toTrans, double du,
                      const Delegate<void()>& cb = nullptr);

}  // namespace brelm::BrelmTools
