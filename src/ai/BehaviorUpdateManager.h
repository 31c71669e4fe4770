#pragma once
#include <array>
#include <map>

#include "ai/IUpdateManagerUpdateable.h"
#include "core/pools/ObjectPool.h"
#include "core/systems/TSingleton.h"

namespace engine {
class SceneObject;
class TreeVariable;
template <class T>
class TreeVariableOf;
}  // namespace engine

namespace brelm {

/// Runs the behaviour trees of all actors, not all of them in every frame.
///
/// An AI's type says how many frames lie between two of its ticks and how many of that type may tick in one pass; who
/// finds the quota used up tries again in the next. Thirty AIs hold the regular type `Low`, the rest wait as `OutSide`
/// and move up when a slot is free or, near the hero, take that of a far one.
///
/// AIs are visited by ascending key. In a lockstep battle frames are the server's and no distance counts, so that all
/// clients tick the same trees in the same frames. An AI may register and unregister anybody during its own tick.
class BehaviorUpdateManager : public TSingleton<BehaviorUpdateManager> {
 public:
  BehaviorUpdateManager();
  ~BehaviorUpdateManager() override;

  /// Follows the frame rate. The passes do not go by it: each type has an interval of its own.
  static int& UPDATE_FRAME_INTERVAL() { return Shared().updateFrameInterval; }
  /// Whether the player's own cards may unleash Peerless by themselves. The scripts say so by an event.
  static bool CanUsePeerless() { return Shared().canUsePeerless; }

  void Init();
  void OnRelease();
  /// Empties the pools of trees.
  void LeaveScene();

  /// One pass: starts who is due, then gives every active AI its logic and, in its turn, a tick.
  void Update(VInt deltaTime);

  // ---- Registration. The object stays its owner's, who removes it before it goes. Unknown keys change nothing.

  /// An AI starts more than a second after its `m_initTime`, two in a pass; a card on auto battle starts with the next
  /// pass and ticks in every one.
  void AddUpdateObject(int key, BehaviorUpdateType type, IUpdateManagerUpdateable* obj, bool IsAutoBattleCard);
  void RemoveUpdateObject(int key, bool IsAutoBattleCard);
  /// Pauses an AI that has started.
  void SetUpdataEnable(int key, bool enable, bool isAutoBattle);
  /// For a while; only the type before the last change is remembered.
  void ChangeUpdateType(int key, BehaviorUpdateType type);
  void RevertUpdateType(int key);

  // ---- Scene objects that each carry an agent, a BrBehaviorTree

  Ptr<SceneObject> GetBehaviorObject();
  void StoreBehaviorObject(const Ptr<SceneObject>& object);

  /// A variable that all trees share, or none. Throws InvalidCast for one of another type.
  template <class T>
  static Ptr<TreeVariableOf<T>> GetGlobalVariable(const std::string& name) {
    const auto variable = FindGlobalVariable(name);
    const auto typed = as<TreeVariableOf<T>>(variable);
    if (variable && !typed) throwWrongBox(typeid(T).name(), variable.identity());
    return typed;
  }

 private:
  struct State {
    int updateFrameInterval = 2;
    bool canUsePeerless = true;
  };
  struct UpdateObject;
  using Table = std::map<int, Ptr<UpdateObject>>;

  static State& Shared() { return processState<State>(); }
  static Ptr<TreeVariable> FindGlobalVariable(const std::string& name);
  static void SetCanUsePeerless(const Ptr<Object>& param1, const Ptr<Object>& param2);
  Ptr<SceneObject> CreateAIBehavior() const;

  template <class Visitor>
  void Walk(const Table& table, Visitor visit);
  void Drop(Table& table, int key);
  void UpdateReadyStart();
  bool Start(UpdateObject& object, Table& waiting, Table& active);
  void Visit(UpdateObject& object, VInt deltaTime, int curFrame, VInt gameTime);
  void CheckChangeUpdateType(UpdateObject& object, int curFrame);
  void CheckChangeUpdateTypeLogic(UpdateObject& object, int curFrame);
  void Reclassify(UpdateObject& object, BehaviorUpdateType type, int lastFrame);

  Table m_readyStartList, m_updateObjectes, m_AutoBattleReadyDic, m_AutoBattleUpdateDic;
  /// Ticks of each type in this pass.
  std::array<int, static_cast<size_t>(BehaviorUpdateType::Num)> m_updatedNum{};
  /// How many of the slots of `Low` are taken.
  int m_normalUpdateNumber = 0;
  /// Keys of those that hold a slot far from the hero, the first to give it up in front.
  OrderedSet<int> m_canReplaceDic;
  List<Ptr<UpdateObject>> m_walked;
  Ptr<SceneObject> m_AIRoot;
  std::unique_ptr<ObjectPool<SceneObject>> m_AIBehaviorPool;
};

}  // namespace brelm
