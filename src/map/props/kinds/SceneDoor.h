#pragma once
#include "map/props/SceneProp.h"

namespace engine {
class BoxCollider;
}

namespace brelm {

/// Stands between two stages of a dungeon. The battle opens it when the stage is won; behind the first hero who walks
/// through, it shuts again and tells the battle. It keeps the map's blocked cells in step: those of the collision grid
/// on lockstep maps, those of the ground elsewhere.
class SceneDoor : public SceneProp {
 public:
  /// The `m_level` of a door's point.
  enum class Kind {
    Fence = 0,
    Boss = 1,
    Invisible = 2,
    LongSpikes = 3,
    ShortSpikes = 4,
    GhostFence = 5,
    GhostBoss = 6,
    /// Touching it wakes the boss; it does not end a stage.
    ActiveBoss = 7,
    /// A fence that shows nothing when it shuts.
    QuietFence = 8,
    /// Only stops.
    Stop = 9
  };

  using SceneProp::SceneProp;

  void OpenDoor();
  /// Takes it out of the way for good.
  void ClearDoor();
  /// Shuts it behind a hero of that player.
  void LevelDoor(int64_t rid);
  bool isPassed() const { return m_isPassed; }
  /// All of the loaded asset.
  const List<Ptr<Collider>>& m_allColliders();

  std::string resPath() const override;
  bool isUpdate() const override { return false; }
  bool CheckIsLogicCollider(const ScenePropTrigger&) const override { return true; }
  void HandleInTriggerLogic(SceneActor* actor, ScenePropTrigger& trigger) override;
  void HandleTriggerExitLogic(SceneActor* actor, ScenePropTrigger& trigger) override;
  void OnGameStateChange(const Ptr<GamePassState>& state) override;

  /// It hears of no more contacts.
  bool beClear = false;

 private:
  void OnLoadRes() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnUnLoadRes() override;

  Kind kind() const;
  bool StopsHero(const SceneActor& actor, const ScenePropTrigger& trigger) const;
  Ptr<SceneObject> Child(std::string_view name) const;
  void SetSolid(bool solid);
  void ShowFence(std::string_view name, bool show) const;
  void HideFences() const;
  void MoveSpikes(bool up) const;
  void ShowShutting(int64_t rid) const;
  void SetUpObstacle() const;
  void SetUpAirWall() const;
  void ShowAirWall(bool show) const;
  void RestoreTag() const;
  void UpdateGrid(bool open);

  Ptr<BoxCollider> m_collider;
  List<Ptr<Collider>> m_colliders;
  /// Whether the asset shows each.
  OrderedMap<std::string, bool> m_assetFences;
  bool m_isUnidirection = false, m_isPassed = false;
};

}  // namespace brelm
