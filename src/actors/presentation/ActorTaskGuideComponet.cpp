#include "actors/presentation/ActorTaskGuideComponet.h"

#include "actors/GameActorMgr.h"
#include "actors/SceneActor.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/data/CreatureData.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/GuideRibbon.h"
#include "actors/presentation/model/ActorMainModelComponent.h"
#include "actors/states/ActorStateType.h"
#include "battle/statistics/CFightInfoSys.h"
#include "core/events/EventSys.h"
#include "core/settings/ConstantsData.h"
#include "core/states/GameState.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"
#include "map/MapDatas.h"
#include "map/MapPoint.h"
#include "resources/ResourceMgr.h"

namespace brelm {

namespace {

constexpr int kRibbonPatienceID = 901206, kCrowdSizeID = 2002007, kCrowdDistanceID = 2002008;
/// From this size on no crowd hides the guide.
constexpr float kEndlessCrowd = 120;
// Squared metres: after which the way is found anew, and within which a corner counts as reached.
constexpr float kRecalculateDis = 25, kCornerReached = 5;
constexpr float kUsualWalkingSpeed = 9;
// Places among the numbers of a minimap point, and what the first may say.
constexpr int kGoalKindAt = 3, kGoalMonsterAt = 5, kGoalIsMonster = 0, kGoalIsPlace = 1;

List<int> goalIDsOf(const std::string& text) {
  List<int> ids;
  for (const std::string& piece : splitText(text, ",")) {
    if (int id = 0; parseNumber(piece, id)) ids.add(id);
  }
  return ids;
}

float lengthOfPath(const List<Vector3>& path) {
  float length = 0;
  for (int i = 1; i < path.count(); ++i) length += Vector3::distance(path[i - 1], path[i]);
  return length;
}

}  // namespace

// ---- Life

void ActorTaskGuideComponet::InitData(const Ptr<CreateActorParam>&) {
  m_guide = {};
  if (m_OwnerActor->m_isHero()) GuideRibbon::Shared().Load();
  if (!std::exchange(m_isRegisterEvents, true))
    EventSys::AddHandler(EEventType::ShowTaskGuid, bind(this, &ActorTaskGuideComponet::HandleShowTaskGuid));
}

void ActorTaskGuideComponet::UnInitialize() {
  EventSys::RemoveHander(this);
  OnActorUnInst();
  SceneActorComponent::UnInitialize();
}

void ActorTaskGuideComponet::OnActorOutSight() {
  SetNavArrowActive(false);
  m_guide.endPosID = -1;
}

void ActorTaskGuideComponet::OnActorUnInst() {
  ResourceMgr::DestroyInstance(std::exchange(m_arrow, nullptr));
  m_isLoadingFxItem = m_guide.showsArrow = false;
  m_guide.endIDs.clear();
  m_guide.endPos = Vector3::zero;
  m_guide.endPosID = -1;
}

void ActorTaskGuideComponet::Update(float) {
  if (CheckCanShowTaskGuide()) {
    const bool isNewPath = CheckRecalculateNavgatePathPoint();
    if (m_guide.endPos != Vector3::zero || m_guide.direction) return ShowNavArrow(!CheckAndShowNavgateLine(isNewPath));
  }
  SetNavArrowActive(false);
  if (m_OwnerActor->m_isHero()) GuideRibbon::Shared().Show(false);
}

// ---- The goal

void ActorTaskGuideComponet::HandleTaskGuide(bool isEnable, bool isKeepNavPos, TaskGuideType type,
                                             const Vector3& paramVec, int paramInt, const std::string& paramStr) {
  m_guide.hasGoal = isEnable;
  m_guide.startPos = Vector3::zero;
  m_guide.direction.reset();
  if (!isKeepNavPos) m_guide.endIDs.clear();
  switch (type) {
    case TaskGuideType::Position:
      m_guide.endPos = paramVec;
      SetNavEndPosID(-1);
      break;
    case TaskGuideType::Direction:
      m_guide.direction = paramVec;
      break;
    case TaskGuideType::NavPositionID:
      ChangeGoalIDs(isEnable, !isEnable && paramInt < 1 ? m_guide.endIDs : List<int>{paramInt});
      if (isEnable) m_guide.endPos = GetClosestEndPosition();
      break;
    case TaskGuideType::NavPositionIDList:
      ChangeGoalIDs(isEnable, !isEnable && paramStr.empty() ? m_guide.endIDs : goalIDsOf(paramStr));
      if (isEnable || !paramStr.empty()) m_guide.endPos = GetClosestEndPosition();
      break;
    default:
      ChangeGoalIDs(false, List<int>(m_guide.endIDs));
  }
  GuideRibbon& ribbon = GuideRibbon::Shared();
  ribbon.ms_needShowNavLine = false;
  if (type != TaskGuideType::Direction && m_OwnerActor->m_isHero()) ribbon.ms_needCalcNavLinAppearTime = true;
}

void ActorTaskGuideComponet::ChangeGoalIDs(bool add, const List<int>& ids) {
  for (const int id : ids) add ? m_guide.endIDs.add(id) : void(m_guide.endIDs.remove(id));
  m_guide.hasGoal = add || !m_guide.endIDs.empty();
}

void ActorTaskGuideComponet::HandleShowTaskGuid(const Ptr<Object>& isVisible, const Ptr<Object>&) {
  m_guide.isVisible = toInt64(isVisible) != 0;
}

void ActorTaskGuideComponet::SetNavEndPosID(int id) {
  if (std::exchange(m_guide.endPosID, id) != id) EventSys::AddEvent(EEventType::SetGuideArrowEnable);
}

Vector3 ActorTaskGuideComponet::GetClosestEndPosition() {
  Vector3 closest;
  float least = std::numeric_limits<float>::infinity();
  int chosen = m_guide.endPosID;
  for (int i = m_guide.endIDs.count() - 1; i >= 0 && m_OwnerActor->CanExecuteLogic(); --i) {
    const auto place = GetNavPositionByNavID(m_guide.endIDs[i]);
    const float distance = place ? (*place - m_OwnerActor->GetPosition()).lengthSquared() : least;
    if (distance < least) std::tie(least, closest, chosen) = std::tuple(distance, *place, m_guide.endIDs[i]);
  }
  SetNavEndPosID(chosen);
  return closest;
}

std::optional<Vector3> ActorTaskGuideComponet::GetNavPositionByNavID(int id) {
  const auto point = MapDatas::Instance()->GetMiniPointByID(id);
  if (!point || point->m_customInts.count() <= kGoalKindAt) return std::nullopt;
  const auto& numbers = point->m_customInts;
  if (numbers[kGoalKindAt] == kGoalIsPlace) return vectorOf(point->m_position);
  if (numbers[kGoalKindAt] != kGoalIsMonster || numbers.count() <= kGoalMonsterAt) return std::nullopt;
  for (const SceneActor* monster : GameActorMgr::Instance()->GetActorsByMonsterID(numbers[kGoalMonsterAt])) {
    if (!monster->IsDead() && monster->pointType() != PointType::PT_BossCome) return monster->GetPosition();
  }
  return std::nullopt;
}

// ---- When it shows

bool ActorTaskGuideComponet::IsSteered() {
  return m_OwnerActor->m_isHero() || m_OwnerActor->viewComponent->m_isDriving;
}

bool ActorTaskGuideComponet::CheckCanShowTaskGuide() {
  const SceneActor& actor = *GetOwner();
  if (!m_guide.hasGoal || !m_guide.isVisible || m_guide.isArrowBoss || !IsSteered()) return false;
  if (actor.StateType == ActorStateType::Climb || actor.IsShield() || HasManyEnemiesNear()) return false;
  if (actor.attributeComponent->IsInPeerless || actor.attributeComponent->IsInCombineSkill) return false;
  if (CFightInfoSys::Instance()->getFightType() == FightType::TYPE_RogueLikeBattle) return true;
  using Level = GameState::ELevelStateType;
  const Level level = GameState::GetLevelStateType();
  return m_guide.hasGoal = level != Level::Level_Complete && level != Level::Level_WaitAccount;
}

bool ActorTaskGuideComponet::HasManyEnemiesNear() {
  const float crowd = ConstantsData::GetValue(kCrowdSizeID), reach = ConstantsData::GetValue(kCrowdDistanceID);
  const auto isNear = [&](const SceneActor* enemy) { return enemy->m_DistHeroSq <= reach * reach; };
  return crowd < kEndlessCrowd &&
         static_cast<float>(std::ranges::count_if(GameActorMgr::Instance()->GetEnemys(GetOwner()), isNear)) >= crowd;
}

/// Tells whether the way was found anew.
bool ActorTaskGuideComponet::CheckRecalculateNavgatePathPoint() {
  const Vector3 place = m_OwnerActor->GetPosition();
  const double now = GameActorMgr::m_fActorTime().scalarD();
  if (m_guide.nextFindPathSec >= now && (place - m_guide.startPos).lengthSquared() <= kRecalculateDis) return false;
  if (!m_guide.endIDs.empty()) m_guide.endPos = GetClosestEndPosition();
  if (m_guide.endPos == Vector3::zero) return false;

  m_guide.path = m_OwnerActor->moveComponent->CalculateNavPath(m_guide.endPos).value_or(List<Vector3>());
  m_guide.aim = 0;
  m_guide.startPos = place;
  m_guide.nextFindPathSec = now + 1;
  GuideRibbon& ribbon = GuideRibbon::Shared();
  if (!m_guide.path.empty() && std::exchange(ribbon.ms_needCalcNavLinAppearTime, false)) {
    const auto& creature = m_OwnerActor->GetCreatureData();
    const float speed = creature ? creature->m_moveSpeed().scalar() : kUsualWalkingSpeed;
    ribbon.ms_navLineAppearTime = now + lengthOfPath(m_guide.path) * ConstantsData::GetValue(kRibbonPatienceID) / speed;
  }
  return true;
}

bool ActorTaskGuideComponet::CheckAndShowNavgateLine(bool isNewPath) {
  GuideRibbon& ribbon = GuideRibbon::Shared();
  if (!ribbon.IsLoaded()) return false;
  const bool isDue = m_OwnerActor->viewComponent->m_isDriving ||
                     (!m_guide.direction && ribbon.ms_navLineAppearTime <= GameActorMgr::m_fActorTime().scalarD());
  const bool wasShown = std::exchange(ribbon.ms_needShowNavLine, isDue);
  ribbon.Show(isDue);
  if (isDue) wasShown && !isNewPath ? ribbon.EatUpTo(m_OwnerActor->GetPosition()) : ribbon.Generate(m_guide.path);
  return isDue;
}

// ---- The arrow

void ActorTaskGuideComponet::ShowNavArrow(bool show) {
  if (!show || (m_guide.path.empty() && !m_guide.direction)) return SetNavArrowActive(false);
  CheckInitFxItem();
  if (!m_arrow) return;
  const Vector3 place = m_OwnerActor->GetPosition(), way = GetNextPathPointPosition() - place;
  SetNavArrowActive(true);
  m_arrow->transform()->setPosition(place);
  m_arrow->transform()->setForward(m_guide.direction.value_or(Vector3(way.x, 0, way.z)));
}

void ActorTaskGuideComponet::SetNavArrowActive(bool active) {
  if (!m_arrow) return;
  m_arrow->setActive(active);
  if (std::exchange(m_guide.showsArrow, active) != active) EventSys::AddEvent(EEventType::SetGuideArrowEnable);
}

Vector3 ActorTaskGuideComponet::GetNextPathPointPosition() {
  const List<Vector3>& path = m_guide.path;
  if (path.empty()) return m_guide.endPos;
  if (m_guide.aim + 1 < path.count() &&
      (path[m_guide.aim] - m_OwnerActor->GetPosition()).lengthSquared() < kCornerReached)
    ++m_guide.aim;
  return path[m_guide.aim];
}

void ActorTaskGuideComponet::CheckInitFxItem() {
  if (m_arrow || std::exchange(m_isLoadingFxItem, true)) return;
  const auto arrive = [self = LifePtr<ActorTaskGuideComponet>(this)](const Ptr<SceneObject>& arrow,
                                                                     const Ptr<Object>&) {
    self&& std::exchange(self->m_isLoadingFxItem, false) ? self->FxItemInitCallback(arrow)
                                                         : ResourceMgr::DestroyInstance(arrow);
  };
  ResourceMgr::CreateInstanceAsync(RessType::RT_SkillItem, "fx_weicheng_zhiyin_01",
                                   ResourceMgr::ObjectParamCallback(arrive));
}

void ActorTaskGuideComponet::FxItemInitCallback(const Ptr<SceneObject>& arrow) {
  if (m_OwnerActor->GetState() <= EnumActorState::EAS_HasDestory) return ResourceMgr::DestroyInstance(arrow);
  m_arrow = arrow;
  const Ptr<Transform>& node = arrow->transform();
  node->setParent(nullptr);
  node->setPosition(m_OwnerActor->GetPosition());
  node->setLocalScale(m_OwnerActor->viewComponent->m_mainModelComponent->localScale());
  node->setLocalRotation(Rotation::identity);
  SceneSet::keep(arrow);
  SetNavArrowActive(m_guide.hasGoal);
}

}  // namespace brelm
