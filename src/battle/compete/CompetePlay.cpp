#include "battle/compete/CompetePlay.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/animation/ActorAnimationComponent.h"
#include "actors/presentation/model/ActorMainModelComponent.h"
#include "actors/presentation/model/ActorTransformCacher.h"
#include "actors/states/StateEvents.h"
#include "ai/ActorBehaviorTools.h"
#include "battle/Fight.h"
#include "battle/triggers/kinds/staging/Staging.h"
#include "combat/damage/state/ActorPABodyComponent.h"
#include "combat/skills/combos/ActorComboComponent.h"
#include "combat/skills/combos/CCombo.h"
#include "core/settings/ConstantsData.h"
#include "core/time/TimeScaleSys.h"
#include "engine/animation/Animator.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "map/MapDatas.h"
#include "resources/ResourceMgr.h"
#include "resources/ResourcePathConst.h"
#include "resources/instances/InstanceObject.h"
#include "ui/BrelmUITools.h"
#include "view/audio/AudioSys.h"
#include "view/effects/LooseEffects.h"

namespace brelm {

namespace {

using ClashTuning = CompetePlay::Tuning;

constexpr std::pair<int, VInt ClashTuning::*> kClashThousandths[] = {
    {2008185, &ClashTuning::m_checkDistance},        {2008184, &ClashTuning::m_checkAngle},
    {2008191, &ClashTuning::m_playerInterval},       {2008190, &ClashTuning::m_monsterInterval},
    {2008180, &ClashTuning::m_hideAcotrRadius},      {2008188, &ClashTuning::m_actorAngularSpeed},
    {2008189, &ClashTuning::m_actorLinearSpeed},     {2008174, &ClashTuning::m_minEndTime},
    {2008181, &ClashTuning::m_maxEndTime},           {2008193, &ClashTuning::m_monsterAddValueInterval},
    {2008175, &ClashTuning::m_weakCoefficient},      {2008176, &ClashTuning::m_preponderanceCoefficient},
    {2008177, &ClashTuning::m_coefficientCrossTime}, {2008178, &ClashTuning::m_coefficientChangeStayTime},
    {2008198, &ClashTuning::m_criticalValueX},       {2008199, &ClashTuning::m_criticalValueY},
    {2008194, &ClashTuning::m_winnerInputTime},      {2008196, &ClashTuning::m_loserInputTime},
    {2008195, &ClashTuning::m_loserDamageTime},      {2008186, &ClashTuning::m_cameraAngularSpeed},
    {2008187, &ClashTuning::m_cameraLinearSpeed},    {2171305, &ClashTuning::m_cameraHighViewLinearSpeed},
    {2008197, &ClashTuning::m_cameraFollowRadius},   {2008173, &ClashTuning::m_cameraDecreasedHeight},
};
constexpr std::pair<int, int ClashTuning::*> kClashNumbers[] = {
    {2008182, &ClashTuning::m_maxWinValue},      {2008183, &ClashTuning::m_checkWinnerValue},
    {2008192, &ClashTuning::m_addValuePerClick}, {2007202, &ClashTuning::m_audioID},
    {2008171, &ClashTuning::m_winnerBuffID},     {2008172, &ClashTuning::m_loserBuffID},
};

/// The push is one animation that runs forwards or backwards, from its middle.
constexpr char kPush[] = "pinzhao_01", kPushSpeed[] = "USpeed";
constexpr int kPushLayer = 2;
constexpr float kPushMiddle = 0.5f;

Ptr<Animator> animatorOf(const SceneActor* actor) {
  return actor && actor->m_isInView() && actor->viewComponent ? actor->viewComponent->m_animationComponent->m_animator()
                                                              : nullptr;
}

void setPushSpeed(const Ptr<Animator>& animator, float speed) {
  if (animator) animator->setFloat(kPushSpeed, speed);
}

/// At half the actor's height.
void flashBefore(const SceneActor& actor, const VInt3& direction, VInt distance, const char* effect, float seconds) {
  if (!actor.viewComponent) return;
  const Vector3 place = actor.GetViewPosition() + (direction * distance).vec3() +
                        Vector3::up * (actor.viewComponent->m_mainModelComponent->height.scalar() / 2);
  BrelmTools::AddFxInQualitySet(effect, seconds, nullptr, place, RessType::RT_SkillItem, nullptr, false);
}

bool faces(const SceneActor& actor, const SceneActor& other) {
  return VInt(VInt3::Angle(actor.GetLogicForward(), other.GetLogicPosition() - actor.GetLogicPosition())) <
         CompetePlay::Shared().m_checkAngle;
}

bool isInClashWindow(const SceneActor& monster) {
  const Ptr<CCombo> combo = monster.StateType == ActorStateType::Skill && monster.comboComponent
                                ? monster.comboComponent->CurrCCombo()
                                : nullptr;
  return combo && combo->IsAPMFightTime();
}

void tellOutcome(SceneActor& actor, bool hasWon) {
  CompeteEvent& event = CompeteEvent::Default();
  event.m_start = false;
  event.m_winner = hasWon;
  actor.TryChangeState(event);
}

void giveBack(Ptr<InstanceObject>& instance) {
  if (instance) ResourceMgr::DestroyInstance(std::exchange(instance, nullptr));
}

}  // namespace

void CompetePlay::Init() {
  for (const auto& [id, value] : kClashThousandths) Shared().*value = ConstantsData::GetThousandthsVInt(id);
  for (const auto& [id, value] : kClashNumbers) Shared().*value = ConstantsData::GetIntValue(id);
  EventSys::AddHandler(EEventType::EndCreateScene, bind(this, &CompetePlay::HandleEndCreateScene));
}

void CompetePlay::Release() {
  EventSys::RemoveHander(this);
  Clear();
}

void CompetePlay::Clear() {
  m_competeCDDic.clear();
  m_hideActorList.clear();
  m_clash = {};
  ReleaseFxNode();
}

// ---- Finding a partner

bool CompetePlay::IsCoolingDown(const SceneActor& actor) const {
  return Fight::Time() < m_competeCDDic.valueOr(actor.m_SerialID, VInt::zero);
}

SceneActor* CompetePlay::SelectCompeteActor(SceneActor* hero) {
  if (!hero || m_state() || IsCoolingDown(*hero)) return nullptr;
  for (BaseSceneActor* near :
       MapDatas::Instance()->QueryMapActors(hero->GetLogicPosition(), Shared().m_checkDistance)) {
    auto* monster = dynamic_cast<SceneActor*>(near);
    if (monster == hero || !CheckCanEnterCompete(hero, monster)) continue;
    m_competeCDDic[hero->m_SerialID] = Fight::Time() + Shared().m_playerInterval;
    return monster;
  }
  return nullptr;
}

bool CompetePlay::CheckCanEnterCompete(SceneActor* hero, SceneActor* monster) {
  const MonsterData* data = hero && monster ? monster->GetMonsterData().get() : nullptr;
  if (!data || data->m_forceTrigger == VInt::zero || IsCoolingDown(*monster)) return false;
  if (VInt3::Distance(hero->GetLogicPosition(), monster->GetLogicPosition()) > Shared().m_checkDistance) return false;
  if (monster->StateType & (ActorStateType::Damage | ActorStateType::Dead)) return false;
  if (monster->attributeComponent->m_moveData.m_moveType() == EMoveType::FullSpeedRun) return false;
  if (!CheckForceTrigger(monster, *data) &&
      !(isInClashWindow(*monster) && faces(*hero, *monster) && faces(*monster, *hero)))
    return false;
  m_competeCDDic[monster->m_SerialID] = Fight::Time() + Shared().m_monsterInterval;
  return true;
}

bool CompetePlay::CheckForceTrigger(SceneActor* monster, const MonsterData& monsterData) {
  return monsterData.m_forceTrigger >= VInt::zero && monster->HPRatio() <= monsterData.m_forceTrigger;
}

// ---- The start

VInt CompetePlay::Values::PlayerShare() const {
  return player + monster == 0 ? VInt(0.5f) : VInt(player) / VInt(player + monster);
}

void CompetePlay::StartCompete(SceneActor* player, SceneActor* monster) {
  if (player->StateType != ActorStateType::Compete || monster->StateType != ActorStateType::Compete) {
    // Who has entered the state alone gets out of it by an outcome only.
    for (SceneActor* actor : {player, monster})
      actor->StateType == ActorStateType::Compete ? tellOutcome(*actor, false)
                                                  : ActorBehaviorTools::SetIdleState(actor);
    return;
  }
  Staging::EnableInput(false);
  if (monster->PABodyComponent) monster->PABodyComponent->PauseWeaknessPoint(true);
  m_clash = {.isRunning = true, .m_startTime = Fight::Time(), .m_player = player, .m_monster = monster};
  m_values = {.player = player->GetMonsterData()->m_APMInitialvalue,
              .monster = monster->GetMonsterData()->m_APMInitialvalue};
  m_values.m_monsterRealValue = m_values.monster;
  m_values.m_playerValueRatio = m_values.PlayerShare();
  SetActorMoveDis();
  HideRadiusActor(true);
  EventSys::AddEvent(EEventType::CompeteState, box(true));
  AudioSys::Instance()->PlayEffect(Shared().m_audioID, player->GetViewPosition());
  InitFxNode();
}

void CompetePlay::SetActorMoveDis() {
  SceneActor &player = *m_clash.m_player, &monster = *m_clash.m_monster;
  const VInt3 between = monster.GetLogicPosition() - player.GetLogicPosition(), toMonster = between.normalized();
  const VInt reach = player.GetMonsterData()->m_APMfightposition;
  // Below 0 when they are too close, and back off.
  const VInt step = (between.magnitude() - reach - monster.GetMonsterData()->m_APMfightposition) * VInt(0.5f);
  player.moveComponent->RotateDirection(toMonster, Shared().m_actorAngularSpeed);
  monster.moveComponent->RotateDirection(-toMonster, Shared().m_actorAngularSpeed);
  m_clash.m_moveDis = VInt::Max(step, -step);
  m_clash.m_playerMoveDir = step < VInt::zero ? -toMonster : toMonster;
  flashBefore(player, toMonster, reach + step, "fx_pinzhao_01_1", 1);
}

void CompetePlay::HideRadiusActor(bool hide) {
  if (hide) {
    for (BaseSceneActor* near :
         MapDatas::Instance()->QueryMapActors(m_clash.m_player->GetLogicPosition(), Shared().m_hideAcotrRadius)) {
      // Who is hidden already does not come back with the clash's end.
      if (!near->Equals(m_clash.m_player) && !near->Equals(m_clash.m_monster) && !near->IsForceHide())
        m_hideActorList.add(near);
    }
  }
  for (BaseSceneActor* bystander : m_hideActorList) {
    if (bystander) bystander->SetAcotrForceHide(hide);
  }
  if (!hide) m_hideActorList.clear();
}

void CompetePlay::InitFxNode() {
  if (!m_fxNodeInstance) {
    const std::string path =
        concat(ResourcePathConst::ENEMY_MONSTER_PATH, "monster_pinzhao_FxNode", ResourcePathConst::FILE_SUFFIX_PREFAB);
    ResourceMgr::CreateInstanceSync(path,
                                    [this](const Ptr<InstanceObject>& node, EventArg) { m_fxNodeInstance = node; });
  }
  const Ptr<SceneObject> node = m_fxNodeInstance ? m_fxNodeInstance->m_GameObject : nullptr;
  const Ptr<ActorDisplayComponent>& display = m_clash.m_player->viewComponent;
  if (!node || !display || !display->m_mainModelComponent->m_transCacher) return;
  m_fxNodeAni = node->componentInChildren<Animator>(true);
  Staging::Attach(node, display->m_mainModelComponent->m_transCacher->Root_node);
  ResourceMgr::CreateInstanceAsync(
      RessType::RT_SkillItem, "fx_pinzhao_01", weakly(this, [this, node](const Ptr<InstanceObject>& effect, EventArg) {
        if (!m_state() || m_fxInstance || !node) return ResourceMgr::DestroyInstance(effect);
        m_fxInstance = effect;
        Staging::Attach(effect->m_GameObject, BrelmUITools::GetTrans(node->transform(), "pinzhao_Fx"));
      }));
}

void CompetePlay::ReleaseFxNode() {
  m_fxNodeAni = nullptr;
  giveBack(m_fxInstance);
  giveBack(m_fxNodeInstance);
}

// ---- The push

void CompetePlay::StartBattle() {
  if (!m_state()) return;
  m_clash.m_startBattle = true;
  for (const Ptr<Animator>& animator : {animatorOf(m_clash.m_player), animatorOf(m_clash.m_monster)}) {
    if (animator && animator->layerCount() > kPushLayer) animator->play(kPush, kPushLayer, kPushMiddle);
  }
  if (m_fxNodeAni) m_fxNodeAni->play(kPush, 0, kPushMiddle);
  ChangeBattleForward(m_values.monster < m_values.player);
}

void CompetePlay::ChangeBattleForward(bool playerForward) {
  const float speed = playerForward ? 1 : -1;
  setPushSpeed(animatorOf(m_clash.m_player), speed);
  setPushSpeed(m_fxNodeAni, speed);
  setPushSpeed(animatorOf(m_clash.m_monster), -speed);
  m_clash.m_curTurnStayTime = VInt::zero;
}

void CompetePlay::AddPlayerValue() {
  if (m_state()) m_values.player += Shared().m_addValuePerClick;
}

void CompetePlay::Update() {
  if (!m_state()) return;
  if (!m_clash.m_player || !m_clash.m_monster) return ForceEndCompete();
  UpdateActorPosAndRotate(TimeScaleSys::DeltaTime());
  UpdateCompeteValue(TimeScaleSys::DeltaTime());
  if (CheckCompeteEnd()) EndCompete(ActorEndAction());
}

void CompetePlay::UpdateActorPosAndRotate(VInt deltaTime) {
  SceneActor &player = *m_clash.m_player, &monster = *m_clash.m_monster;
  if (m_clash.m_moveDis > VInt::zero) {
    const VInt step = VInt::Min(deltaTime * Shared().m_actorLinearSpeed, m_clash.m_moveDis);
    m_clash.m_moveDis -= step;
    player.SetPosition(player.GetViewPosition() + (m_clash.m_playerMoveDir * step).vec3());
    monster.SetPosition(monster.GetViewPosition() - (m_clash.m_playerMoveDir * step).vec3());
  } else if (!player.moveComponent->RotationComponent->isRotating() &&
             !monster.moveComponent->RotationComponent->isRotating()) {
    SetCameraAngle();
  }
}

void CompetePlay::SetCameraAngle() {
  const Ptr<SceneObject> camera = m_clash.m_hasSetCameraAngle ? nullptr : SceneObject::find("MainCameraGB");
  if (!camera) return;
  m_clash.m_hasSetCameraAngle = true;
  Vector3 forward = camera->transform()->forward(), right = m_clash.m_player->GetLogicRight().vec3();
  forward.y = right.y = 0;
  const float angle = Vector3::angle(forward, right) * (Vector3::cross(forward, right).y < 0 ? -1 : 1);
  EventSys::AddEventNow(EEventType::InputCameraMoveAngle, box(Vector3(angle, Shared().m_cameraFollowRadius.scalar(),
                                                                      Shared().m_cameraDecreasedHeight.scalar())));
}

void CompetePlay::UpdateCompeteValue(VInt deltaTime) {
  constexpr float kInBalance = 0.02f;
  constexpr VInt m_turnInterval = VInt::Raw(1000);
  const VInt factor =
      m_clash.growth.UpdateMonsterFrameAddCoefficient(Shared(), VInt::One - m_values.m_playerValueRatio, deltaTime);
  if (Shared().m_monsterAddValueInterval > VInt::zero)
    m_values.m_monsterRealValue += deltaTime / Shared().m_monsterAddValueInterval *
                                   VInt(m_clash.m_monster->GetMonsterData()->m_APMVincrements) * factor;
  m_values.monster = m_values.m_monsterRealValue.scalari();
  m_values.m_playerValueRatio = m_values.PlayerShare();

  // The animation follows the player's share, and trembles where it has caught up.
  const Ptr<Animator> animator = m_clash.m_startBattle ? animatorOf(m_clash.m_player) : nullptr;
  if (!animator || animator->layerCount() <= kPushLayer) return;
  const float ahead = m_values.m_playerValueRatio.scalar() - animator->currentState(kPushLayer).normalizedTime;
  if (std::abs(ahead) >= kInBalance) return ChangeBattleForward(ahead > 0);
  m_clash.m_curTurnStayTime += deltaTime;
  if (m_clash.m_curTurnStayTime >= m_turnInterval)
    ChangeBattleForward(m_clash.m_balancePlayerForward = !m_clash.m_balancePlayerForward);
}

// ---- The end

bool CompetePlay::CheckCompeteEnd() const {
  const VInt elapsed = Fight::Time() - m_clash.m_startTime;
  return elapsed >= Shared().m_minEndTime &&
         (elapsed > Shared().m_maxEndTime || std::max(m_values.player, m_values.monster) >= Shared().m_maxWinValue);
}

CompetePlay::Result CompetePlay::ActorEndAction() {
  SceneActor &player = *m_clash.m_player, &monster = *m_clash.m_monster;
  const int lead = m_values.player - m_values.monster;
  const bool isClear = std::abs(lead) > Shared().m_checkWinnerValue;
  const bool playerWins = lead > 0 && (isClear || m_values.player >= Shared().m_maxWinValue);
  const bool monsterWins = lead < 0 && (isClear || m_values.monster > Shared().m_maxWinValue);
  // Whoever leaves the state from here on ends no clash.
  m_clash.isRunning = false;
  if (playerWins) {
    if (monster.PABodyComponent)
      monster.PABodyComponent->UpdateHurtPABodyValue(monster.GetMonsterData()->m_currentPABodyValue(), false, false,
                                                     &player);
    ActorBehaviorTools::AddBuff(&player, Shared().m_winnerBuffID, &player);
    ActorBehaviorTools::AddBuff(&monster, Shared().m_loserBuffID, &player);
  }
  tellOutcome(player, playerWins);
  tellOutcome(monster, monsterWins);
  return playerWins ? Result::PlayerWins : monsterWins ? Result::MonsterWins : Result::Draw;
}

void CompetePlay::ForceEndCompete(const SceneActor* leaving) {
  if (!std::exchange(m_clash.isRunning, false)) return;
  // Only an outcome lets an actor out of the state.
  for (SceneActor* actor : {m_clash.m_player, m_clash.m_monster}) {
    if (actor && actor != leaving && actor->StateType == ActorStateType::Compete) tellOutcome(*actor, false);
  }
  EndCompete(Result::Draw);
}

void CompetePlay::EndCompete(Result result) {
  const Clash ended = std::exchange(m_clash, {});
  for (const Ptr<Animator>& animator : {animatorOf(ended.m_monster), animatorOf(ended.m_player)}) {
    setPushSpeed(animator, 1);
    if (animator && animator->layerCount() > kPushLayer) animator->play("idle", kPushLayer, 0);
  }
  if (ended.m_monster && ended.m_monster->PABodyComponent) ended.m_monster->PABodyComponent->PauseWeaknessPoint(false);
  if (const SceneActor* player = ended.m_player; player && player->m_isInView())
    flashBefore(*player, player->GetLogicForward(), player->GetMonsterData()->m_APMfightposition, "fx_pinzhao_02",
                1.5f);
  HideRadiusActor(false);
  if (m_fxNodeInstance && m_fxNodeInstance->m_GameObject)
    m_fxNodeInstance->m_GameObject->transform()->setParent(nullptr);
  giveBack(m_fxInstance);

  Staging::EnableInput(true);
  EventSys::AddEvent(EEventType::CompeteState, box(false), box(static_cast<int>(result)));
  EventSys::AddEventNow(EEventType::InputCameraMoveAngle, box(Vector3::zero));
}

}  // namespace brelm
