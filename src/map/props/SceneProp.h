#pragma once
#include "Ground.h"
#include "engine/math/Vector3.h"

namespace engine {
class Collider;
class SceneObject;
}  // namespace engine

namespace brelm {

class GamePassState;
class InstanceObject;
class SceneActor;
class ScenePropTrigger;
struct ReqMapItem;

/// What a map point becomes while its map runs: a door, an area, a mark. A prop loads one asset, puts it at the point,
/// and hears of those who touch its triggers: from the physics or, if it wants, from battle logic.
///
///   nothing --LoadRes--> hidden --Enable--> shown, and back with Disable and UnLoadRes
///
/// Triggers report only while the prop is shown. A prop without an asset stays at nothing.
class SceneProp : public Object {
 public:
  enum class LoadLevel { Nothing = 0, Hidden = 1, Shown = 2 };

  explicit SceneProp(Ptr<ReqMapItem> item);

  void Init() { Enable(); }
  /// Loads first if need be.
  void Enable();
  /// Has it loaded and hidden.
  void LoadRes();
  void Disable();
  void UnLoadRes();

  const Ptr<ReqMapItem>& reqItem() const { return m_reqItem; }
  /// The loaded asset, or none.
  Ptr<SceneObject> gameObject() const;
  // Of the loaded asset, else of the map point
  virtual Vector3 position() const;
  virtual Vector3 forward() const { return Turned(Vector3::forward); }
  virtual Vector3 right() const { return Turned(Vector3::right); }
  Vector3 scale() const;
  /// That of its collider, else 2.
  float height() const;

  // ---- What a kind is

  /// Empty when it has no asset.
  virtual std::string resPath() const = 0;
  /// It wants `Update` every frame.
  virtual bool isUpdate() const = 0;
  virtual void Update() {}
  /// Before each of its logic triggers looks around.
  virtual void UpdateLogic() {}
  /// The trigger is one of battle logic. Asked once, when it is bound.
  virtual bool CheckIsLogicCollider(const ScenePropTrigger&) const { return false; }
  /// The trigger is to look around in this tick: while the battle is at the point's stage and wave.
  virtual bool CanUpdateLogic(const ScenePropTrigger&) const { return IsActiveInCurState(); }
  virtual void OnGameStateChange(const Ptr<GamePassState>&) {}
  virtual void BeforeUnLoadScene() {}

  // ---- Contacts of the physics
  virtual void HandleTriggerEnter(const Ptr<Collider>& other, const Ptr<SceneObject>& trigger) {
    HandleInTrigger(other, trigger);
  }
  virtual void HandleTriggerExit(const Ptr<Collider>& /*other*/, const Ptr<SceneObject>& /*trigger*/) {}
  virtual void HandleTriggerStay(const Ptr<Collider>& /*other*/, const Ptr<SceneObject>& /*trigger*/) {}
  virtual void HandleInTrigger(const Ptr<Collider>& /*other*/, const Ptr<SceneObject>& /*trigger*/) {}

  // ---- Contacts of battle logic
  virtual void HandleTriggerEnterLogic(SceneActor* actor, ScenePropTrigger& trigger) {
    HandleInTriggerLogic(actor, trigger);
  }
  virtual void HandleTriggerExitLogic(SceneActor*, ScenePropTrigger&) {}
  virtual void HandleTriggerStayLogic(SceneActor*, ScenePropTrigger&) {}
  virtual void HandleInTriggerLogic(SceneActor*, ScenePropTrigger&) {}

  /// Where the assets of props lie.
  static std::string MapElement(std::string_view name);

 protected:
  /// Three against three, of guilds or not.
  static bool IsTeamArena();

  virtual void OnLoadRes() {}
  virtual void OnEnable();
  /// Both end all that the prop observes.
  virtual void OnDisable();
  virtual void OnUnLoadRes();

  /// Gives the loaded asset the point's place, turn and scale.
  void PlaceAtPoint() const;
  /// The collider of the object reports to this prop, until it is hidden or unloaded.
  void AddTrigger(const Ptr<SceneObject>& object, bool updatePos = false);
  bool IsActiveInCurState(bool allowLater = false) const;
  /// Whom the collider belongs to, or nullptr.
  static SceneActor* ActorOf(const Ptr<Collider>& collider);

  const Ptr<ReqMapItem> m_reqItem;
  Ptr<InstanceObject> m_instance;

 private:
  void CreateInstance(bool show);
  void _CreateActorInstanceCallback(const Ptr<InstanceObject>& instance, bool show);
  void RemoveTriggers();
  Vector3 Turned(const Vector3& axis) const;

  LoadLevel m_loadLevel = LoadLevel::Nothing;
  bool m_isLoading = false;
  List<Ptr<ScenePropTrigger>> m_triggers;
};

}  // namespace brelm
