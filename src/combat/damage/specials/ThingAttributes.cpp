#include "combat/damage/specials/ThingAttributes.h"

#include <string>
#include <utility>

#include "actors/BaseSceneActor.h"
#include "actors/GameActorMgr.h"
#include "actors/GameActorMgrHelper.h"
#include "actors/SceneActor.h"
#include "actors/components/movement/MoveTypes.h"
#include "actors/data/MonsterData.h"
#include "actors/data/MonsterTypeEnum.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/states/ActorStateType.h"
#include "ai/ActorBehaviorTools.h"
#include "ai/PatrolPosData.h"
#include "battle/FightType.h"
#include "battle/statistics/CFightInfoSys.h"
#include "combat/damage/DamageEvents.h"
#include "combat/damage/Fighter.h"
#include "combat/damage/records/Thousandths.h"
#include "combat/damage/specials/BaseSpecialAttr.h"
#include "combat/skills/timeline/ActorFightLogicComponent.h"
#include "core/events/EventSys.h"
#include "core/settings/Constants.h"
#include "core/settings/ConstantsData.h"
#include "core/time/LockStep.h"
#include "core/time/TimerSys.h"
#include "engine/animation/Animator.h"
#include "engine/math/Vector3.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "math/VInt.h"
#include "math/VInt3.h"
#include "resources/ResourceMgr.h"
#include "resources/ResourcePathConst.h"
#include "resources/ResourceTypes.h"
#include "resources/instances/InstanceObject.h"
#include "schema/enums/EEventType.h"
#include "schema/tables/monsters.h"
#include "view/audio/AudioSys.h"
#include "view/quality/QualitySys.h"

namespace brelm {
namespace {

VInt doorStayTime() { return ConstantsData::GetThousandthsVInt(2016047); }

/// The coins over an open box. They may arrive after they are over.
class BoxCoins : public Object {
 public:
  explicit BoxCoins(const Vector3& position) : m_position(position) {}

  void Show() {
    const std::string plain = ResourceMgr::GetRessTypePathWithoutSuffix(RessType::RT_SkillItem, "fx_jinbi");
    const InitializeInstanceCallback arrive = bind(this, &BoxCoins::OnLoaded);
    ResourceMgr::CreateInstanceAsync(
        QualitySys::ModifyResourceWithoutSuffixPathByQualitySet(QualityType::PlayerQuality, plain, false), arrive,
        nullptr, [plain, arrive](const std::string&, const Ptr<Object>&) {
          ResourceMgr::CreateInstanceAsync(plain + ResourcePathConst::FILE_SUFFIX_PREFAB, arrive);
        });
  }

  void End() {
    m_isOver = true;
    if (m_fx) ResourceMgr::DestroyInstance(std::exchange(m_fx, nullptr));
  }

 private:
  void OnLoaded(const Ptr<InstanceObject>& instance, const Ptr<Object>&) {
    if (!instance || !instance->m_GameObject) return;
    m_fx = instance;
    instance->m_GameObject->transform()->setParent(nullptr);
    instance->m_GameObject->transform()->setPosition(m_position);
    if (m_isOver) End();
  }

  const Vector3 m_position;
  Ptr<InstanceObject> m_fx;
  bool m_isOver = false;
};

void dropReward(SceneActor* chest) {
  if (!chest || !chest->GetMonsterData()) return;
  EventSys::AddEvent(EEventType::MonsterDrop, chest, chest->GetMonsterData());
  if (CFightInfoSys::Instance()->getFightType() == FightType::TYPE_RogueLikeBattle)
    EventSys::AddEvent(EEventType::RogueLikeBoxIsKill, box(chest->GetMonsterData()->m_ID));
}

}  // namespace

// ---- The stone

void StoneAttribute::AttrInit() {
  EventSys::AddHandler(EEventType::CGG_CHECK_NAV_SUCCESSFUL, bind(this, &StoneAttribute::OnNavEnd));
  if (m_md->m_nearSkillOrder.empty()) return;
  ActorBehaviorTools::PlayMonsterSkill(m_actor, m_md->m_type == MonsterTypeEnum::Door ? "A" : m_md->m_nearSkillOrder[0],
                                       true);
  TimerSys::Instance()->AddFrameEvtByLeftFrame(weakly(this, [this](int) { StartPatrol(); }), 1);
}

void StoneAttribute::StartPatrol() {
  if (!m_actor) return;
  List<VInt3> route;
  for (const Ptr<PatrolPosData>& point : ActorBehaviorTools::GetPatrolList(m_actor, m_md)) route.add(point->m_pos);
  if (!route.empty())
    ActorBehaviorTools::SetMutiPosNav(m_actor, route, Constants::DEFAULT_NAV_STOPPING_DISTANCE_VINT, EMoveType::Run);
}

void StoneAttribute::OnNavEnd(const Ptr<Object>&, const Ptr<Object>& actor) {
  SceneActor* stone = m_actor;
  if (!stone || !stone->Equals(as<BaseSceneActor>(actor).get())) return;
  const Delegate<void()> vanish =
      weakly(stone, [stone] { GameActorMgrHelper::Instance()->Destroy(stone->m_SerialID); });
  ActorBehaviorTools::SetIdleState(stone);
  if (!stone->viewComponent || !stone->viewComponent->m_isShow) return vanish();
  AudioSys::Instance()->PlayEffect("Hit/stone_broken", stone->GetLogicPosition().vec3());
  // The end of the animation comes in another tick on every client of a shared battle.
  if (LockStep::IsOn()) return vanish();
  if (stone->fightLogicComponent) stone->fightLogicComponent->RemoveEffect();
  PlayOnce("posui", vanish);
}

void StoneAttribute::OnRelease() { EventSys::RemoveHander(this); }

// ---- The door

void HingeDoorAttribute::AttrInit() {
  m_startTime.reset();
  m_isOpening = m_hasOpenBtn = false;
  EventSys::AddHandler(EEventType::UI_Msg_OpenDoor, bind(this, &HingeDoorAttribute::StartOpenDoorPregress));
}

void HingeDoorAttribute::OnInst() {
  constexpr std::pair<const char*, const char*> kNodesAndStates[] = {
      {"changjing@monster_jiguankaiqi", "monster_jiguankaiqi_attack"}, {"ChengDouZhiZhan_MEN", "open"}};
  if (!m_isOpening || !ModelRoot()) return;
  for (const auto& [name, state] : kNodesAndStates) {
    const Ptr<Transform> node = ModelRoot()->find(name);
    if (const Ptr<Animator> animator = node ? node->object()->component<Animator>() : nullptr) animator->play(state);
  }
}

void HingeDoorAttribute::StartOpenDoorPregress(const Ptr<Object>&, const Ptr<Object>&) {
  m_startTime = GameActorMgr::m_fActorTime();
  EventSys::AddEventNow(EEventType::UI_Msg_UpdateProgress, box(true), box(doorStayTime().scalar()));
}

void HingeDoorAttribute::Update(VInt) {
  if (m_isOpening) return;
  if (!m_startTime) {
    const float range = m_md->m_initAttackDistance.scalar();
    if (const bool isNear = m_actor->m_DistHeroSq <= range * range; isNear != m_hasOpenBtn) ShowButton(isNear);
  } else if (GameActorMgr::m_fActorTime() - *m_startTime > doorStayTime()) {
    m_isOpening = true;
    OnInst();
    ShowButton(false);
  } else if (!Fighter::IsInState(GameActorMgr::Instance()->GetHero(), ActorStateType::Idle)) {
    m_startTime.reset();
    EventSys::AddEventNow(EEventType::UI_Msg_UpdateProgress, box(false));
  }
}

void HingeDoorAttribute::ShowButton(bool show) {
  m_hasOpenBtn = show;
  EventSys::AddEventNow(EEventType::UI_Msg_ShowOpenDoorButton, box(show));
}

void HingeDoorAttribute::OnRelease() { EventSys::RemoveHander(this); }

// ---- The box

void RewardBoxAttribute::HandleAttacked(const HitEvent&) {
  constexpr float FX_ANIM_TIME = 2;
  if (std::exchange(m_alreadyAttacked, true)) return;
  PlayOnce("open", nullptr);
  if (m_md->resMonsterSoundData)
    AudioSys::Instance()->PlayEffect(m_md->resMonsterSoundData->deadvoise.str(), m_actor->GetPosition(), 1, nullptr, 1,
                                     AudioTemplateTypeEnum::BUFF);
  const Ptr<BoxCoins> coins = make<BoxCoins>(m_actor->GetLogicPosition().vec3() + Vector3::up * 0.1f);
  coins->Show();
  TimerSys::Instance()->AddTimerEventByLeftTime(
      [chest = m_actor, coins](int) {
        dropReward(chest);
        coins->End();
      },
      FX_ANIM_TIME, true);
}

void RewardBoxAttribute::OnRelease() {
  if (!std::exchange(m_alreadyAttacked, true)) dropReward(m_actor);
}

}  // namespace brelm
