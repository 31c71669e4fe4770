#pragma once
#include "core/states/BaseGameState.h"
#include "core/systems/TCoreSystem.h"

namespace brelm {

struct ReqMap;

/// Owns the top-level state of the game. A change is asked for with the event `ChangeGameState`, the new state and, for
/// battle maps and the main city, the name of the map:
///
///   EventSys::AddEventNow(EEventType::ChangeGameState, box(EGameStateType::MainCityState), box("zhucheng"));
///
/// The loading system switches the scenes; on its way it lets the old state leave and at the end the new one enter.
/// Until then the old state counts.
class GameStateMgr : public TCoreSystem<GameStateMgr>, public IUpdateable {
 public:
  EGameStateType GetCurStateType() const { return m_curGameState; }
  bool CheckNowIsInFight() const { return m_curGameState == EGameStateType::GameState; }
  /// Whether the game cannot go on without its server.
  bool CheckNeedNet() const { return true; }
  /// The object of the state; none for states without one.
  Ptr<BaseGameState> GetState(EGameStateType state) const;
  /// Of the scene that was loaded or is being loaded last.
  const std::string& ScenceName() const { return m_sceneName; }

  /// Begins a change. Without a scene for it the present state goes on, and the answer is false.
  bool ChangeStateForce(EGameStateType state, const std::string& mapName = "");

  // ---- Called by the loading system during a change, in this order
  void ClearProgress();
  void BeforeUnLoadScene();
  void LeaveLastState();

  // ---- Map files
  /// None when there is no such file. Throws FormatError when it is damaged.
  static Ptr<ReqMap> LoadMapFile(const std::string& mapName);
  /// The scene of a map, without its folders and extension.
  static void CheckSplitFile(const ReqMap& map, std::string& sceneName);

  // ---- Called by the system manager
  void Init() override;
  void Update() override;
  void Release() override;

 private:
  void StartLoad();
  void OnRelease();
  template <class State>
  void AddGameState();
  void HandleEvent(const Ptr<Object>& state, const Ptr<Object>& mapName);
  void HandleLoginOut(const Ptr<Object>& param1, const Ptr<Object>& param2);
  std::string GetSceneNameByState(EGameStateType state, const std::string& mapName) const;
  /// Makes the map the current one and answers with its scene.
  std::string EnterMap(const std::string& mapName) const;
  void EnterState(EGameStateType state);
  void ClearResourceWhenNoLeaveState();
  void ResetGameStates();

  List<Ptr<BaseGameState>> m_gameStateList;
  EGameStateType m_curGameState = EGameStateType::StateNone;
  /// The state that was left last, if it has an object.
  Ptr<BaseGameState> m_leaveState;
  std::string m_sceneName;
  bool m_needLeaveClear = false;
  /// The present state has; its first error is in the log.
  bool m_hasFailed = false;
};

}  // namespace brelm
