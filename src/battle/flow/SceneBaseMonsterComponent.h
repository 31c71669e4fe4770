#pragma once
#include "battle/BaseSceneComponent.h"
#include "battle/GamePassState.h"
#include "core/events/EventArg.h"

namespace brelm {

class FollowCamera;
struct ReqMap;

/// The flow of a map's battle, whatever its mode. It groups the map's points by state (pass and batch), knows which
/// state is the current one and how far the map has loaded, and sets up the fight camera.
///
/// Each mode derives from it; everybody reaches the current one as `CacheLuaVariable::Shared().m_monsterComponent`.
class SceneBaseMonsterComponent : public BaseSceneComponent {
 public:
  using MapItems = List<Ptr<ReqMapItem>>;

  void PreEnter() override;
  void Enter() override;
  void Leave() override;
  void Release() override;
  bool isUpdate() const override { return true; }

  /// The map is ready when this is exactly 1.
  float loadingProgress() const { return m_loadProgress; }
  /// Adds to the progress while that is below `maxValue`.
  void UpdateLoadingProgress(float maxValue, float addValue);
  Ptr<ReqMap> m_reqmap() const;

  // ---- States

  /// It moves on in place: take a copy to remember a moment.
  virtual Ptr<GamePassState> getCurrentState() const { return m_state; }
  /// Only the modes that have stages move; here these write the trigger log at most.
  virtual void NextState();
  virtual void NextPass();
  virtual void SkipState(int, int) {}
  /// The victory stands, though it may not be announced yet, or the player has been told that he has failed.
  virtual bool IsDecided() const { return false; }
  /// He has been told that he has lost: nobody is left to fight.
  virtual void NoteDefeat() {}
  /// Throws KeyMissing for a state that the map does not have.
  const MapItems& MapItemsAtState(const Ptr<GamePassState>& state) const;
  /// Where a guide points: the state's first monster, else its last door or trigger collider, else none.
  virtual Ptr<ReqMapItem> ArrowTarget() const;

  // ---- Monsters drawn from libraries

  /// Gives the state's points monsters of their own quality from the state's library, and answers with those points
  /// that have one.
  MapItems GetRandomBossItems(const Ptr<GamePassState>& state);
  /// The rows that a library takes when it is not random.
  void SetBossRandomIDlist(const List<int>& ids) { m_bossRandomIDlist = ids; }
  static int32_t GetRandomSeed();

  // ---- Steps of the modes

  /// The opening scene is over and the fight begins.
  virtual void InSceneOver();
  virtual void HandlePlayerFall(EventArg actor, EventArg);
  void InitMapData();
  void InitGameData();
  /// Camera, first state and, outside lockstep, the player's cards.
  virtual void InitGameScene();
  void InitCamera();
  void SetFightCamera();
  void SetFightCameraData(const Ptr<ReqMapItem>& item, const Ptr<FollowCamera>& camera);

  Ptr<GamePassState> m_state = make<GamePassState>(1, 1);

 protected:
  /// All points of one state.
  struct Stage {
    int pass, batch;
    MapItems items;
    /// Their ids as the map file has them: a draw overwrites those of the points.
    List<int> fileIds;
  };

  /// Its place in `m_stateList`, or -1.
  int IndexOfState(const GamePassState& state) const;
  void SetState(int pass, int batch);

  /// Ascending.
  List<Stage> m_stateList;
  float m_loadProgress = 0;
  List<int> m_bossRandomIDlist;
};

}  // namespace brelm
