#pragma once
#include <string>

#include "engine/math/Vector3.h"
#include "engine/scene/Routine.h"
#include "resources/ResourceMgr.h"
#include "resources/instances/LatePlace.h"

namespace brelm {

class SceneActor;

/// Effects that come, fly and go by themselves. For the eye only: they know no battle logic.
namespace BrelmTools {

/// How an effect enters the scene.
struct FxPlace {
  /// Seconds, whatever the time scale, until it goes back to its pool.
  float time = 0;
  LatePlace parent;
  /// In the parent's space if the effect belongs to it, else in the world.
  Vector3 position;
  bool belongsToParent = true;
  /// Without its parent the effect goes back at once.
  bool needsParent = false;
  bool playTween = false;
  Delegate<void(const Ptr<SceneObject>&)> initCallback;
  /// Called after the effect has gone.
  Delegate<void()> callback;
};
/// What all forms of AddFx do once the effect has been loaded. It gets its parent's layer, or that of effects.
void PlaceFx(const Ptr<InstanceObject>& instance, const FxPlace& place);

void AddFx(const std::string& name, float time, const Ptr<Transform>& parent, const Vector3& postion, bool playTween,
           RessType ressType, const Delegate<void()>& callback, bool needParent);
/// Hands the new effect over before its tweens play.
void AddFx(const std::string& name, float time, const Ptr<Transform>& parent, const Vector3& postion,
           const Delegate<void(const Ptr<SceneObject>&)>& initCallback, bool playTween, RessType ressType,
           const Delegate<void()>& callback);
/// In the variant for the present particle quality.
void AddFxInQualitySet(const std::string& name, float time, const Ptr<Transform>& parent, const Vector3& postion,
                       RessType ressType, const Delegate<void()>& callback, bool needParent);

// ---- Pick-up effects that fly to an actor. The end callback comes exactly once, also when the effect never shows.

void FxMoveToTarget(const Vector3& startPos, SceneActor* targetActor, const Delegate<void()>& moveEndCallback,
                    const std::string& fxName = "");
void FxMoveToTarget(SceneActor* startActor, SceneActor* targetActor, const Delegate<void()>& moveEndCallback,
                    const std::string& fxName = "");
/// The effect tells the quality of what was picked up, 1 to 6.
void FxMoveToTargetByQuality(SceneActor* startActor, SceneActor* targetActor, const Delegate<void()>& moveEndCallback,
                             int quality);
/// Lets an effect that has been loaded fly.
void StartFlight(const Ptr<SceneObject>& fxGo, const Vector3& startPos, SceneActor* targetActor,
                 const Delegate<void()>& moveEndCallback);
/// Moves all flying effects on. Once per frame.
void MoveUpdate();

/// Calls back after `times` frames and one. The label, the texts and `deltaTime` take no part in it.
Routine RandomText(const Ptr<Transform>& trans, const List<Ptr<Object>>& strList, int times, int deltaTime,
                   Delegate<void()> callback);
/// The same, run by the game root.
void StartRandomText(const Ptr<Transform>& trans, const List<Ptr<Object>>& strList, int times, int deltaTime,
                     const Delegate<void()>& callback);

}  // namespace BrelmTools
}  // namespace brelm
