#pragma once
#include "actors/containers/ActorViewLists.h"
#include "actors/containers/BaseActorContainer.h"

namespace brelm {

class CardActor;
class SceneActor;
class ShowActorRuleInterface;
struct ActorInstanceCallbackParam;
enum class ShowActorRuleEnum;

/// Runs the actors' frame: the show rule of the map decides who is in view, every actor is updated, and the models are
/// brought to where the logic has moved them.
///
/// Any actor may be destroyed at any point of a pass; it is then left out. One that is created meanwhile comes with the
/// next pass. An error of one actor is logged, and the pass goes on.
class ActorViewSightContainer final : public BaseActorContainer {
 public:
  struct State {
    /// For the show rules; cleared with each new scene.
    bool m_pauseRefreshView = false;
  };
  static State& Shared() { return processState<State>(); }

  ActorViewSightContainer();
  ~ActorViewSightContainer() override;
  void Init() override;
  /// Empties the lists.
  void Clear() override;
  void Dispose() override;

  // ---- The rule
  static ShowActorRuleEnum GetCurrentSceneShowActorRuleType();
  void SetCurrentSceneShowActorRule();
  void SetRadius() { SetCurrentSceneShowActorRule(); }
  /// Nothing happens for a type that there is not.
  void SetPolicy(ActorType type, float sightR, float instR, float prepareR);
  const ActorManagePolicy& GetPolicy(ActorType type) const { return *m_Policies[type]; }
  void SetScenePolicy(int fightType, bool isShow);
  void SetScenePolicy(float sightValue);
  void ShowSpecifiedActors(const List<SceneActor*>& showList, float time);
  /// Rules for several players follow the view of each.
  void AddPlayer(CardActor* player);
  float SectorViewRadius() const;
  bool CheckHeightDifference(float dis) const;

  void UpdateActor(uint32_t updateFlag, VInt time);

  // ---- Coming and going
  /// On lockstep maps by ascending unique id, elsewhere at the end.
  void AddViewTypeActor(BaseSceneActor* actor);
  void RemoveViewTypeActor(EnumActorViewType type, BaseSceneActor* actor);
  /// Sets up the display side now, and brings an actor that is to be shown into sight.
  void DynamicInitOnCreate(BaseSceneActor* actor, bool isDynamic, bool isShow);
  /// Gives the actor the model that has come. False when it has left sight meanwhile, and the model has gone back.
  bool RefreshCreateSight(BaseSceneActor* actor, const ActorInstanceCallbackParam& actorParam,
                          const Ptr<InstanceObject>& instanceObject);
  static void DestroyOnlyGameObject(BaseSceneActor* actor);

  // ---- Questions
  /// Empty for a type that there is not.
  const List<BaseSceneActor*>& GetSceneActorsByViewType(EnumActorViewType type) const;
  const ActorViewLists& GetInViewActors() const { return m_InViewActors; }
  /// `idList` may be nullptr.
  BaseSceneActor* GetMonsterAround(float distance, const List<int>* idList, const List<int>& typeList) const;
  BaseSceneActor* GetViewActorByType(EnumActorViewType viewType, float distance, const List<int>* idList) const;

 private:
  template <class Visit>
  void Pass(const ActorViewLists& lists, Visit visit);
  void RefreshView(bool needUpdateLogic, VInt time);
  void SyncViewPositionAndRotation();
  void UpdateEnd();

  OrderedMap<ShowActorRuleEnum, Ptr<ShowActorRuleInterface>> m_showActorRuleDic;
  Ptr<ShowActorRuleInterface> m_showActorRule;
  bool m_isLockStep = false;
  /// Who is in sight runs logic, so the rule may only work in logic ticks.
  bool m_isLockStepMultiPlayerGame = false;
  ActorViewLists m_InViewActors, m_readyViewActors, m_ViewTypedActors, tempRemoveList;
  ActorPolicies m_Policies{};
  /// Seconds for which the rule rests.
  VInt m_viewStopUpdateTime;
  /// The list that a pass is walking, as it was at its beginning, with the number of each actor's life.
  List<std::pair<BaseSceneActor*, uint32_t>> m_walked;
};

}  // namespace brelm
