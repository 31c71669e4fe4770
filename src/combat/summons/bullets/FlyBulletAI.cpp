#include "combat/summons/bullets/FlyBulletAI.h"

#include "actors/GameActorMgr.h"
#include "actors/SceneActor.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/presentation/effects/ActorEffectController.h"
#include "ai/ActorBehaviorTools.h"
#include "combat/damage/records/CAttackedInfo.h"
#include "combat/damage/records/CDamageInfo.h"
#include "combat/damage/records/TableLists.h"
#include "combat/damage/records/Thousandths.h"
#include "combat/skills/CSkill.h"
#include "combat/skills/combos/ActorComboComponent.h"
#include "combat/skills/combos/AttackComboMgr.h"
#include "combat/skills/combos/CCombo.h"
#include "combat/skills/plays/SkillState.h"
#include "combat/skills/timeline/ActorFightLogicComponent.h"
#include "combat/summons/SummonItemManager.h"
#include "combat/summons/bullets/BulletDamageMgr.h"
#include "combat/summons/bullets/BulletRowText.h"
#include "combat/summons/bullets/FlyBullet.h"
#include "core/time/LockStep.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/animation/Animator.h"
#include "engine/effects/TrailRenderer.h"
#include "map/MapDatas.h"
#include "map/collision/GroundQueries.h"
#include "map/collision/MapCollision.h"
#include "resources/ResourceMgr.h"
#include "resources/instances/InstanceObject.h"
#include "schema/tables/bullets.h"
#include "schema/tables/skill_display.h"
#include "schema/tables/skills.h"
#include "tables/TableHelper.h"
#include "tables/TableLoader.h"
#include "view/effects/LooseEffects.h"

namespace brelm {
namespace {

constexpr char kBulletWarningMarker[] = "Warning_Circle";
constexpr VInt kShortestEndFx = VInt::One, kShortestHitFx = VInt::Raw(5000);

VInt3 bulletOffsetOf(std::string_view text) {
  const List<int> numbers = ParseBulletNumbers(text);
  return VInt3(ElementOrZero(numbers, 0), ElementOrZero(numbers, 1), ElementOrZero(numbers, 2)) *
         Constants::VALUE_RATIO;
}

ScopeType bulletScopeOf(int column) {
  return column == 1 ? ScopeType::Sector : column == 2 ? ScopeType::Rectangle : ScopeType::Circle;
}

FlyBulletAI* bulletAIOf(const Ptr<SummonItem>& item) {
  return item ? dynamic_cast<FlyBulletAI*>(item->m_ai.get()) : nullptr;
}

void showBulletFx(const std::string& name, VInt seconds, const Vector3& position) {
  if (!name.empty())
    BrelmTools::AddFxInQualitySet(name, seconds.scalar(), nullptr, position, RessType::RT_SkillItem, nullptr, false);
}

}  // namespace

FlyBulletAI::FlyBulletAI() = default;
FlyBulletAI::~FlyBulletAI() = default;

// ---- The shot

void FlyBulletAI::Init() {
  static_cast<BulletFlight&>(*this) = BulletFlight();
  m_resSkillDisplay = TableHelper::GetResSkillDisplay(m_config.m_skillID);
  m_initTime = GameActorMgr::m_fActorTime();
  InitData();
  m_forward = ReferenceForward();
  SetTargetAndEndPos();
  InitStartPos();
}

void FlyBulletAI::InitData() {
  m_bulletEffect = TableLoader::Instance()->GetEntry<ResBulletEffectList>(BulletID());
  const ResBulletEffect& row = *m_bulletEffect;
  InitDuration(row.lifttime);
  m_launchOffset = bulletOffsetOf(row.shotposition);
  m_hitPosOffset = bulletOffsetOf(row.targetpoint);
  const List<int> angles = ParseBulletNumbers(row.shotangle);
  m_launchAngle = {ElementOrZero(angles, 0), ElementOrZero(angles, 1)};
  m_speed = FromThousandthsAsFloat(row.bulletspeed);
  m_gravity = VInt(-row.downspeedfix) * Constants::VALUE_RATIO;
  m_followPosition = row.followmode == 1 || row.followmode == 3;
  m_followRotation = row.followmode == 2 || row.followmode == 3;
  m_attackmutex = row.attackmutex == 0;
  m_startActorPos = ReferencePosition();
  m_startEulerAngel = SummonerPose().euler;
  InitAttackedInfo();
}

VInt3 FlyBulletAI::ReferencePosition() {
  return m_config.m_exchangePos != VInt3::zero ? m_config.m_exchangePos : SummonerPose().position;
}

VInt3 FlyBulletAI::ReferenceForward() {
  return m_config.m_exchangeForward != VInt3::zero ? m_config.m_exchangeForward : SummonerPose().forward;
}

List<SceneActor*> FlyBulletAI::InitTargetList() {
  const ResBulletEffect& row = *m_bulletEffect;
  const ScopeType scope = bulletScopeOf(row.scopeType);
  uint32_t filter = 0;
  for (const int value : ParseBulletNumbers(row.targetselect)) filter |= 1u << ((value - 1) & 31);
  if (filter == 0 || row.scopeParam.count() < (scope == ScopeType::Circle ? 1 : 2)) return {};

  const VInt3 centre = ReferencePosition();
  const std::array sizes = {row.scopeParam[0], ElementOrZero(row.scopeParam, 1)};
  List<SceneActor*> inScope;
  for (BaseSceneActor* found : ActorBehaviorTools::GetScopeActors(centre, ReferenceForward(), scope, sizes)) {
    if (auto* actor = dynamic_cast<SceneActor*>(found); actor && !actor->IsDead()) inScope.add(actor);
  }
  if (inScope.empty()) return {};
  return GameActorMgr::Instance()->GetTargetList(m_actor(), inScope, static_cast<int>(filter), true);
}

SceneActor* FlyBulletAI::InitTargetActor(const List<SceneActor*>& candidates) const {
  const auto* volley =
      m_config.m_groupTargetMutex ? SummonItemManager::Instance()->GetSummonGroupByID(m_config.m_groupID) : nullptr;
  if (volley && volley->count() >= candidates.count()) return nullptr;
  for (SceneActor* candidate : candidates) {
    const auto aimsAtIt = [&](const Ptr<SummonItem>& item) {
      const FlyBulletAI* other = bulletAIOf(item);
      return other && other->TargetActor() == candidate;
    };
    if (!volley || std::ranges::none_of(*volley, aimsAtIt)) return candidate;
  }
  return nullptr;
}

SceneActor* FlyBulletAI::TargetActor() const { return m_targetActor.get(); }

void FlyBulletAI::SetTargetAndEndPos() {
  m_endPos = ReferencePosition() + m_forward * 10.0f;
  m_targetActor = InitTargetActor(InitTargetList());
  m_hadTarget = TargetActor() != nullptr;
  SetEndPos();
}

void FlyBulletAI::SetEndPos() {
  if (const SceneActor* target = TargetActor())
    m_endPos = target->GetLogicPosition() + m_hitPosOffset.RotateEuler(target->GetLogicEulerAngel());
}

void FlyBulletAI::InitStartPos() {
  const VInt3 reference = ReferencePosition();
  m_logicPos = m_startPos = reference + m_launchOffset.RotateEuler(SummonerPose().euler);
}

// ---- Damage entries

Ptr<CCombo> FlyBulletAI::PlayingComboOf(const SceneActor& actor) {
  const auto* skill = dynamic_cast<const SkillState*>(actor.ActiveState());
  const Ptr<CCombo> combo = skill ? skill->CurrentCombo() : nullptr;
  return combo && combo->m_initFrame >= 0 ? combo : nullptr;
}

/// The skill's own attacks, whose damage records carry what the shooter's equipment has made of them.
List<Ptr<CAttackedInfo>> FlyBulletAI::ComboAttacks() {
  const SceneActor& shooter = *m_actor();
  const Ptr<CCombo> current = shooter.fightLogicComponent ? shooter.fightLogicComponent->CurCombo() : nullptr;
  if (current && current->m_skill && current->m_skill->m_id == m_config.m_skillID) {
    m_comboFrame = current->m_initFrame;
    return current->m_skill->m_attckedInfoList;
  }
  const Ptr<CCombo> lent =
      shooter.comboComponent ? shooter.comboComponent->GetComboBySkillID(m_config.m_skillID, true) : nullptr;
  if (!lent) return {};
  List<Ptr<CAttackedInfo>> attacks;
  if (lent->m_skill) attacks = lent->m_skill->m_attckedInfoList;
  AttackComboMgr::Instance()->Store(lent);
  return attacks;
}

Ptr<HitSet> FlyBulletAI::SharedHitSet(Status status) const {
  const ResBulletEffect& row = *m_bulletEffect;
  if (status != Flying && row.difrentattackmutex == 0) return m_hitSets[Flying];
  const SummonItemManager& manager = *SummonItemManager::Instance();
  if (m_config.m_groupMutex) {
    if (const FlyBulletAI* first = bulletAIOf(manager.GetSummonByGroupID(m_config.m_groupID)))
      return first->m_hitSets[Flying];
  }
  if (row.bulletTagMutex == 1) {
    if (const FlyBulletAI* first = bulletAIOf(manager.GetBulletByTag(SummonerID(), row.bulletTag)))
      return first->m_hitSets[status];
  }
  return m_hitSets[status];
}

void FlyBulletAI::InitAttackedInfo() {
  for (Ptr<HitSet>& set : m_hitSets) set = make<HitSet>();
  const Ptr<ResSkill> skill = TableHelper::GetResSkill(m_config.m_skillID);
  if (!skill) return;
  const List<Ptr<CAttackedInfo>> comboAttacks = ComboAttacks();
  const int damageSeq = CAttackedInfo::GenDamageSeq();
  const ResBulletEffect& row = *m_bulletEffect;
  const int numbers[] = {row.flyattackindex, row.hitattackindex, row.endattackindex};

  for (const Status status : {Flying, Hit, End}) {
    const int index = numbers[status] - 1;
    if (index < 0 || index >= m_resSkillDisplay->Attack.count()) continue;
    const ResAttackInfo& attack = *m_resSkillDisplay->Attack[index];
    const auto info = make<CAttackedInfo>();
    info->m_dmgSeq = damageSeq;
    info->m_skillSeq = m_config.m_skillSeq;
    info->m_skillId = m_config.m_skillID;
    info->m_skillNumber = m_config.m_skillNumber;
    info->m_attackedInfoid = attack.ID;
    info->m_skillPri = skill->skillPRI;
    const Ptr<CAttackedInfo> ofCombo = ElementOrZero(comboAttacks, index);
    info->m_attInfo = ofCombo ? ofCombo->m_attInfo : make<CDamageInfo>(attack.ID, m_config.m_skillLevel);
    const int end = ElementOrZero(attack.Time, 1);
    info->m_time = {FromThousandths(ElementOrZero(attack.Time, 0)), end < 0 ? VInt::MaxValue : FromThousandths(end)};
    info->m_DamageIndex = index;
    info->m_repeatTime = attack.RepeatTime;
    info->m_damageType = skill->DamageType;
    info->m_bulletAttack = true;
    info->m_damageCenterType = DamageCenterType{row.bulletcenter};
    info->m_DefenserCreatureDataList = m_hitSets[status] = SharedHitSet(status);
    m_attinfos[status] = info;
  }
}

Ptr<CAttackedInfo> FlyBulletAI::GetAtttedInfo() {
  const SceneActor* shooter = m_actor();
  const Ptr<CAttackedInfo>& info = m_attinfos[m_bulletStatus];
  if (!shooter || !info) return nullptr;
  info->m_attacker = shooter->attributeComponent.get();
  if (!m_attackmutex) {
    info->OnRepeat();
  } else if (const Ptr<CCombo> combo = PlayingComboOf(*shooter); combo && combo->m_initFrame == m_comboFrame) {
    // Whom the combo's own blow has hit is not hit again by its bullet.
    for (const Ptr<CAttackedInfo>& blow : combo->m_skill->m_attckedInfoList) {
      if (blow && blow->m_DamageIndex == info->m_DamageIndex && blow->m_DefenserCreatureDataList)
        info->m_DefenserCreatureDataList->AddAll(*blow->m_DefenserCreatureDataList);
    }
  }
  return info;
}

VInt FlyBulletAI::AddDamage(const Ptr<CAttackedInfo>& info, const VInt3& damagePos) {
  if (!info) return VInt::zero;
  info->m_FxShowPosition = damagePos;
  return BulletDamageMgr::Instance()->AddDamage(info, *this, damagePos);
}

void FlyBulletAI::UpdateDamage(bool lifeEndAfterThisDamage) {
  const Ptr<CAttackedInfo> info = GetAtttedInfo();
  if (lifeEndAfterThisDamage) {
    m_endTimeAfterFx = AddDamage(info, m_logicPos);
    return;
  }
  for (const VInt3& pos : m_tempFramePosList) AddDamage(info, pos);
}

void FlyBulletAI::StartAttack() {
  m_attackTime = GameActorMgr::m_fActorTime();
  UpdateDamage(false);
}

// ---- The flight

void FlyBulletAI::InitLogic() {
  if (!m_actor() || !m_actor()->CanExecuteLogic()) return OnTimeUp();
  InitTargetLogic();
  m_forward = ReferenceForward();
  m_moveDir = VInt3(m_endPos.x - m_startPos.x, VInt::zero, m_endPos.z - m_startPos.z).normalized();
  m_startTime = GameActorMgr::m_fActorTime();
}

void FlyBulletAI::UpdateLogic(VInt deltaTime, int) {
  const VInt now = GameActorMgr::m_fActorTime(), age = now - m_initTime;
  if (m_endTimeAfterFx && now >= *m_endTimeAfterFx) return EndAtOnce();
  if (m_isStop) return;
  if (!m_isLogicInit) {
    if (age < FromThousandthsAsFloat(m_bulletEffect->bulletburndelay)) return;
    const LifePtr<FlyBulletAI> life = this;
    InitLogic();
    if (!life || m_isStop) return;
    m_isLogicInit = true;
  }
  if (!m_item->m_endUpdateCollider() && age >= FromThousandthsAsFloat(m_bulletEffect->effecttime))
    m_item->m_needUpdateCollider = true;
  if (IsTimeUp()) return OnTimeUp();
  UpdateWarning();
  if (m_attackTime && now - *m_attackTime >= FromThousandthsAsFloat(m_bulletEffect->flyattackinterval)) StartAttack();
  Move(deltaTime);
}

void FlyBulletAI::Move(VInt deltaTime) {
  const LifePtr<FlyBulletAI> life = this;
  UpdateBulletPos(deltaTime);
  if (!life || m_isStop || m_bulletEffect->destroykind == 0 || m_bulletEffect->destroykind == 1) return;
  if (const std::optional<VInt3> hit = CheckRayHitGroundOrBuilding()) {
    m_logicPos = *hit;
    static_cast<FlyBullet*>(m_item)->OnCollideBuildingOrGround();
  }
}

std::optional<VInt3> FlyBulletAI::CheckRayHitGroundOrBuilding() const {
  if (const VInt ground = MapDatas::GetMapHeight(m_logicPos); ground >= m_logicPos.y)
    return VInt3(m_lastLogicPos.x, ground + VInt::Raw(100), m_lastLogicPos.z);
  const bool isBlocked =
      LockStep::IsOn() ? MapCollision::Instance()->Check(m_logicPos, m_lastLogicPos) : IsStoppedByWalls();
  return isBlocked ? std::optional(m_lastLogicPos) : std::nullopt;
}

/// The map knows where there are no walls at all. But it marks the cells beside them too, and knows no heights: there
/// the walls themselves tell.
bool FlyBulletAI::IsStoppedByWalls() const {
  // The bow of a shooter who faces a wall reaches into it, or through a thin one: his shot comes from himself.
  const VInt3 from =
      m_lastLogicPos == m_startPos ? VInt3(m_startActorPos.x, m_startPos.y, m_startActorPos.z) : m_lastLogicPos;
  if (!MapDatas::CheckColliderArea(from, m_logicPos)) return false;
  const Vector3 start = from.vec3(), end = m_logicPos.vec3();
  // Back as well, for who stands in a wall.
  return BrelmTools::IsWallBetween(start, end) || BrelmTools::IsWallBetween(end, start);
}

VInt3 FlyBulletAI::GetOffsetEndPos(const VInt3& offset, bool rotateWithStartAngel) {
  if (!m_followRotation) return m_followPosition ? GetOffsetFollowPosition(offset) : GetNormalOffsetEndPos(offset);
  const VInt3 pivot = m_followPosition ? ReferencePosition() : m_startActorPos;
  const VInt3 euler = SummonerPose().euler;
  if (!rotateWithStartAngel) return pivot + (offset + m_launchOffset).RotateEuler(euler);
  return pivot + offset.RotateEuler(euler - m_startEulerAngel) + m_launchOffset.RotateEuler(euler);
}

VInt3 FlyBulletAI::GetOffsetFollowPosition(const VInt3& offset) {
  return m_startPos + offset + (m_followPosition ? ReferencePosition() - m_startActorPos : VInt3::zero);
}

void FlyBulletAI::AddSplitPos(const VInt3& pos) {
  if (!m_tempFramePosList.contains(pos)) m_tempFramePosList.add(pos);
}

// ---- Ends

bool FlyBulletAI::DisappearsAtActors() const {
  return m_bulletEffect->destroykind == 1 || m_bulletEffect->destroykind == 3;
}
bool FlyBulletAI::DisappearsAtGround() const {
  return m_bulletEffect->destroykind == 2 || m_bulletEffect->destroykind == 3;
}

void FlyBulletAI::OnCollideDisapear(bool collideActor) {
  m_bulletStatus = Flying;
  if (collideActor) UpdateDamage(false);
  BrelmTools::SetActive(m_flyFxTrans, false);
  BrelmTools::SetActive(m_target, false);
  m_isStop = true;
  const VInt stayTime = VInt::Max(kShortestHitFx, FromThousandths(m_bulletEffect->bulletHitFxRemainTime));
  showBulletFx(m_bulletEffect->bullethitfx, stayTime, m_logicPos.vec3());
  m_bulletStatus = Hit;
  UpdateDamage(true);
}

void FlyBulletAI::OnTimeUp() {
  if (std::exchange(m_isStop, true)) return;
  BrelmTools::SetActive(m_flyFxTrans, false);
  m_bulletStatus = End;
  UpdateDamage(true);
  AddDisappearFx();
}

void FlyBulletAI::AddDisappearFx() {
  const VInt stayTime = VInt::Max(kShortestEndFx, FromThousandths(m_bulletEffect->endlasttime));
  if (m_target) showBulletFx(m_bulletEffect->bulletendfx, stayTime, GetPosition());
}

void FlyBulletAI::EndAtOnce() { m_item->BaseLiefEnd(true); }

void FlyBulletAI::ClearAttackedInfo() {
  const auto& manager = SummonItemManager::InstanceIfExists();
  const auto* volley = manager && m_config.m_groupMutex ? manager->GetSummonGroupByID(m_config.m_groupID) : nullptr;
  const bool isStillShared = volley && volley->count() > 1;
  for (Ptr<HitSet>& set : m_hitSets) {
    if (!isStillShared) set->Clear();
    set = nullptr;
  }
}

void FlyBulletAI::ReSet() {
  SummonAI::ReSet();
  ClearAttackedInfo();
  if (const auto marker = std::exchange(m_warningInstance, nullptr)) marker->SetDestroyTime(VInt::zero);
  static_cast<BulletFlight&>(*this) = BulletFlight();
}

// ---- What is seen

void FlyBulletAI::SetTarget(const Ptr<SceneObject>& target) {
  SummonAI::SetTarget(target);
  if (!target) return;
  m_flyFxTrans = target->transform()->find(m_bulletEffect->bulletflyfx);
  m_trailRender = target->componentInChildren<TrailRenderer>(true);
  if (m_isLogicInit && !m_isStop) return InitTargetLogic();
  BrelmTools::SetActive(m_flyFxTrans, false);
  if (m_trailRender) m_trailRender->setEnabled(false);
  BrelmTools::SetActive(target, false);
}

void FlyBulletAI::InitTargetLogic() {
  if (!m_target) return;
  // In its place first, or the trail would begin where the model was last used.
  m_target->transform()->setParent(nullptr);
  m_target->transform()->setPosition(m_logicPos.vec3());
  BrelmTools::SetActive(m_target, true);
  BrelmTools::SetActive(m_flyFxTrans, true);
  if (!m_trailRender) return;
  m_trailRender->setEnabled(true);
  m_trailRender->clear();
}

bool FlyBulletAI::FacesItsWay() const { return m_bulletEffect->bulletdirection == 0; }

void FlyBulletAI::Update(float deltaTime) {
  SummonAI::Update(deltaTime);
  if (!m_target) return;
  m_target->transform()->setPosition(m_logicPos.vec3());
  if (FacesItsWay() && m_forward != VInt3::zero) m_target->transform()->setForward(m_forward.vec3());
}

void FlyBulletAI::UpdateWarning() {
  const Ptr<TargetAreaFx>& marker = m_bulletEffect->targetAreaFx;
  if (m_hasWarned || !marker || marker->Range <= 0) return;
  if (GameActorMgr::m_fActorTime() - m_initTime <= FromThousandths(marker->DelayTime)) return;
  const std::optional<Vector3> place = InitWarningPos();
  if (!place) return;
  m_hasWarned = true;
  const Ptr<InstanceObject> instance = ResourceMgr::CreateInstance(RessType::RT_MapElement, kBulletWarningMarker);
  const Ptr<SceneObject> circle = instance ? instance->m_GameObject : nullptr;
  if (!circle) return;

  const float range = FromThousandths(marker->Range).scalar();
  const VInt remainTime = FromThousandths(marker->RemainTime);
  circle->transform()->setParent(nullptr);
  circle->transform()->setPosition(*place);
  circle->transform()->setLocalScale({range, 1, range});
  const Ptr<ActorEffectController> effect = BrelmTools::GetOrAddComponent<ActorEffectController>(circle);
  effect->Init({.instance = instance, .destroyTime = remainTime});
  const Ptr<Animator> animator = circle->componentInChildren<Animator>();
  if (animator && remainTime > VInt::zero) animator->speed = 1 / remainTime.scalar();
  m_warningInstance = effect.get();
  // A marker that has run out goes back to its pool: the bullet's end must not take it from its next user.
  effect->DisbaleCallBack += weakly(this, [this](ActorEffectController*) { m_warningInstance = nullptr; });
}

}  // namespace brelm
