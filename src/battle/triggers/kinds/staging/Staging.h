#pragma once
#include "battle/triggers/BaseSceneTrigger.h"
namespace engine {
class SceneObject;
class Transform;
}  // namespace engine

namespace brelm {

class InstanceObject;
class SceneActor;

/// What the triggers that put on a show have in common.
struct Staging {
  static constexpr char kBossWindow[] = "BossShowUpWindow";

  static void HidePlayUI(bool isHidden);
  static void EnableInput(bool isEnabled);
  static void SetWindow(const std::string& name, bool isOpen, int parameter);
  /// The hero of the player who sits here, for what a staging shows to him alone; may be none.
  static SceneActor* Viewer();
  static void HangCameraRigUnder(const SceneActor* actor);
  static bool IsAnyPlayerInCombineSkill();
  /// Whom a trigger means by the hero when it changes the fight. Each client of a lockstep battle has another, so
  /// there it means the main cards of all players.
  static List<SceneActor*> Heroes();

  /// The object itself if it has the name, else its descendant.
  static Ptr<Transform> Part(const Ptr<SceneObject>& object, std::string_view name);
  /// At the parent's origin, unturned and of its size.
  static void Attach(const Ptr<SceneObject>& object, const Ptr<Transform>& parent);
  static void EnsureShaderController(const Ptr<Transform>& model);
  /// The colliders of the one reach the map's collision: through its block, or a new one on the other.
  static void RefreshBlock(const Ptr<SceneObject>& object, const Ptr<SceneObject>& otherwise);
  /// Adds whom an earlier trigger has changed, and forgets them. Who changes the heroes back means them as well: by
  /// then others may be the heroes, and who has fallen may be revived.
  static List<SceneActor*> WithFormer(List<SceneActor*> heroes, List<LifePtr<SceneActor>>& former);
  /// The first of these monsters; for 0, or when there is none, the `Heroes` with the former ones.
  static List<SceneActor*> MonsterOrHeroes(int monsterID, List<LifePtr<SceneActor>>& former);

  /// Makes an instance of the prefab, which is named without its suffix: in the player's quality or, failing that,
  /// plain. One that comes after the trigger's visit is given back unseen.
  static void Load(BaseSceneTrigger& trigger, const std::string& path,
                   const Delegate<void(const Ptr<InstanceObject>&)>& use);
};

}  // namespace brelm
