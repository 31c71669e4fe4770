#pragma once
#include "core/systems/TCoreSystem.h"
#include "math/VInt.h"

namespace engine {
class SceneObject;
}

namespace brelm {

class BaseSceneActor;

/// The registry of all actors, and their clock.
class GameActorMgr : public TCoreSystem<GameActorMgr>, public IUpdateable {
 public:
  /// Seconds of game time: the battle's logic time on lockstep maps, elsewhere the scaled time of the frames.
  static VInt& m_fActorTime() { return processState<ActorClock>().time; }
  /// A place is remembered to which the hero returns in the main city.
  static bool& m_hasLastHeroMainCityPos() { return processState<ActorClock>().hasLastHeroMainCityPos; }

  /// Destroys all actors; the hero only if told.
  void ClearAll(bool heroToo);
  /// For all actors.
  void EnableAI(bool enable);
  /// The actor that owns the scene object, or none.
  Ptr<BaseSceneActor> GetActorByGameObject(const Ptr<SceneObject>& go);

  void Init() override;
  /// Moves the clock on. On lockstep maps the battle does that.
  void Update() override;

 private:
  struct ActorClock {
    VInt time;
    bool hasLastHeroMainCityPos = false;
  };
};

}  // namespace brelm
