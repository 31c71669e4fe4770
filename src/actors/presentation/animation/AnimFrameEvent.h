#pragma once
#include "Ground.h"
#include "engine/scene/Component.h"

namespace brelm {

class ActorTransformCacher;
class BaseSceneActor;
class SceneActor;

/// Whose frames: those of the actor's weapon row, or of the mount's species row.
enum class EnumAnimFrameEventType { Actor = 0, Horse = 1 };

struct CAnimFrameEvent {
  std::string animName;
  /// A sound, or the number of a footstep that depends on the ground.
  std::string path;
  float frame = 0;
};

/// Footsteps and hoof beats: puts the sounds that the tables tie to frames into the clips of its model, and plays them.
/// Clips are shared and keep them. On a model that has none it destroys itself.
class AnimFrameEvent : public Component {
 public:
  static constexpr char FUNCTION_NAME_PlayAudio[] = "PlayAudio";

  /// Only for elites and above. `id` is the species of a mount.
  static void AddAnimFrameEventeComponent(const Ptr<SceneObject>& model, BaseSceneActor* actor,
                                          EnumAnimFrameEventType type = EnumAnimFrameEventType::Actor, int id = 0);
  static void AddAnimFrameEventeComponentForGhostEffect(const Ptr<SceneObject>& model);
  /// The component ends when the model goes back to its pool.
  static void DisposeAnimFrameEvent(const Ptr<SceneObject>&) {}
  static bool CheckIsElite(BaseSceneActor* actor);

  void Init(BaseSceneActor* actor, EnumAnimFrameEventType type, int id);
  void AddAnimationEvent();
  void PlayAnimFrameAudio(const std::string& sound);
  /// Takes all events out of the clips, not only these.
  void Dispose();
  void DestroySelf();

  void onEnable() override;

 private:
  List<CAnimFrameEvent> EventsOfRow() const;
  void ReplayCard() const;

  LifePtr<SceneActor> sceneActor;
  EnumAnimFrameEventType animFrameEventType = EnumAnimFrameEventType::Actor;
  int id = 0;
  bool m_addEvent = false;
  Ptr<ActorTransformCacher> actorTransformCacher;
};

}  // namespace brelm
