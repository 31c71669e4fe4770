#pragma once
#include "actors/containers/ActorViewLists.h"

namespace brelm {

enum class ShowActorRuleEnum {
  MainCity = 0,
  Single = 1,
  SingleAllInSight = 2,
  CommonLockStep = 3,
  FivePlayer = 4,
  TwoPlayer = 5
};

/// Decides which actors of a map are shown. An actor is in view, ready to come into view, or only logic; a rule moves
/// it between these step by step, and keeps its marks in step with the lists.
///
/// The registry's view-sight container owns the rules and their lists, and takes a destroyed actor out of them.
class ShowActorRuleInterface : public Object {
 public:
  using Actors = List<BaseSceneActor*>;

  /// The only way to a rule: it reads its tuning once it has been constructed.
  static Ptr<ShowActorRuleInterface> Create(ShowActorRuleEnum kind);

  /// The lists must last until `Clear`.
  virtual void Init(ActorViewLists& inView, ActorViewLists& ready, ActorViewLists& viewTyped,
                    const ActorPolicies& policies, ActorViewLists& temporary,
                    const DestroyOnlyGameObjectDelegate& destroyDisplay);
  virtual void Clear();
  virtual void UpdateQualitySet() = 0;
  /// One step.
  virtual void Update() = 0;
  /// A card has been created. Only the rules for several players care.
  virtual void AddPlayer(BaseSceneActor*) {}

  // Each of these tells whether it has changed anything.
  bool AddActorToInViewActors(EnumActorViewType type, BaseSceneActor* actor);
  bool RemoveActorFromInViewActors(EnumActorViewType type, BaseSceneActor* actor);
  virtual bool AddActorToInViewActorsAndRemoveFromReady(EnumActorViewType type, BaseSceneActor* actor) = 0;
  virtual bool RemoveActorFromInViewAndReady(EnumActorViewType type, BaseSceneActor* actor) = 0;

  int GetInViewActorsNum() const;
  virtual bool IsMaxShowActorNum() const = 0;
  virtual bool CheckCanEnterViewOnNotInView(BaseSceneActor*) { return true; }
  /// Something so far above the viewer counts as high.
  virtual bool CheckHeightDifference(float height) const { return m_heightDis < height; }
  /// Squared.
  float SectorViewRadius() const { return m_sectorViewRadius; }

 protected:
  static constexpr std::array kLowestFirst{
      EnumActorViewType::Collection, EnumActorViewType::Monster, EnumActorViewType::Drop, EnumActorViewType::Effect,
      EnumActorViewType::Friend,     EnumActorViewType::Elite,   EnumActorViewType::Boss};
  static constexpr std::array kHighestFirst{
      EnumActorViewType::Boss, EnumActorViewType::Elite,   EnumActorViewType::Friend,    EnumActorViewType::Effect,
      EnumActorViewType::Drop, EnumActorViewType::Monster, EnumActorViewType::Collection};

  static int CountAll(const ActorViewLists& lists);
  virtual void InitParams() { InitSectorViewRadius(); }
  virtual void InitHeightParam();
  virtual void InitSectorViewRadius();
  /// The square of a constant that is given in thousandths.
  static float SquaredRadius(int constant);

  ActorViewLists* m_InViewActors = nullptr;
  ActorViewLists* m_ViewTypedActors = nullptr;
  float m_heightDis = 0;
  float m_sectorViewRadius = 0;
};

}  // namespace brelm
