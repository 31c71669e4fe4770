#include "battle/idle/IdleBattlePlayerController.h"

#include "actors/equipment/WeaponAttach.h"
#include "combat/skills/combos/ActorSkill.h"
#include "combat/skills/combos/SkillSys.h"
#include "engine/animation/Animator.h"
#include "engine/base/Random.h"
#include "engine/effects/WeaponTrail.h"
#include "engine/scene/Clock.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "schema/tables/skill_display.h"
#include "schema/tables/skills.h"
#include "schema/tables/weapons.h"
#include "tables/TableHelper.h"

namespace brelm {

namespace {

constexpr char kIdleKeys[] = "AAAAAAA";
constexpr float kIdleFade = 0.1f;

/// The row that answers the key after those before it. Of equal priorities the first counts.
Ptr<ResCombo> comboForKey(const ActorSkill& skills, char key, std::string_view before) {
  constexpr int kInputKeyChain = 1;
  const NewSkillInfo* info = skills.m_skillDic().get(std::string(1, key));
  if (!info) return nullptr;
  const auto followsChain = [&](const Ptr<ResComboCondition>& condition) {
    return condition->type == kInputKeyChain && condition->strParam == before;
  };
  Ptr<ResCombo> pick;
  for (const auto& row : info->m_combos) {
    const bool counts = (key != 'A' && key != 'B') || std::ranges::any_of(row->condition, followsChain);
    if (counts && row->Priority > (pick ? pick->Priority : -1)) pick = row;
  }
  return pick;
}

}  // namespace

// ---- Life

void IdleBattlePlayerController::Init(const Ptr<MonsterWeaponAttch>& weapon, int cardID,
                                      const Ptr<IdleBattlePlayerConfig>& config) {
  m_animator = object()->component<Animator>();
  m_weaponAttach = weapon;
  m_cardID = cardID;
  ResetConfig(config);
  if (const auto row = TableHelper::GetResWeapon(weapon->m_weaponID)) {
    const auto skills = SkillSys::Instance()->GenActorSkill(row->set, /*isMonster=*/false, /*allSkillInCity=*/true);
    GetComboData(*skills, kIdleKeys);
    SkillSys::Instance()->RecycleActorSkill(skills);
  }
  Prepare();
  for (const auto& trail : object()->componentsInChildren<WeaponTrail>()) trail->forcesEnd = true;
}

void IdleBattlePlayerController::ResetConfig(const Ptr<IdleBattlePlayerConfig>& config) {
  m_config = config;
  transform()->setLocalPosition(config->m_pos);
  transform()->setLocalEulerAngles(config->m_euler);
}

void IdleBattlePlayerController::Release() {
  Prepare();
  for (const auto& [skill, items] : m_createdSkillData) {
    for (const auto& item : items) item->Release();
  }
  m_createdSkillData.clear();
  m_castingCombo = {};
  if (m_weaponAttach) m_weaponAttach->Release();
}

void IdleBattlePlayerController::GetComboData(const ActorSkill& skills, std::string_view keys) {
  for (size_t i = 0; i < keys.size(); ++i) {
    if (const auto row = comboForKey(skills, keys[i], keys.substr(0, i))) AddSkill(row->SkillID);
  }
}

void IdleBattlePlayerController::AddSkill(int skillID) {
  const auto skill = TableHelper::GetResSkill(skillID);
  const auto display = TableHelper::GetResSkillDisplay(skillID);
  if (!skill || !display) return;
  if (!m_createdSkillData.contains(skillID))
    m_createdSkillData.add(skillID, IdleBattleSkillEffectDataBase::InitData(*this, *display));
  m_castingCombo.m_skillList.add({skill->AnimName, idleThousandths(display->HardTime, 1),
                                  skill->AnimFusion == 1 ? 0 : kIdleFade, m_createdSkillData.at(skillID)});
}

Vector3 IdleBattlePlayerController::GetPosition() const { return transform()->localPosition(); }

Rotation IdleBattlePlayerController::GetRotation() const { return transform()->localRotation(); }

void IdleBattlePlayerController::PlayWeaponAnimation(const std::string& state) const {
  for (const auto& animator : m_weaponAttach->m_weaponAnimatorList) {
    if (animator) animator->play(state);
  }
}

// ---- States

void IdleBattlePlayerController::onFrame() {
  if (m_castingCombo.m_skillList.empty()) return;
  m_leftStateTime -= Clock::delta();
  UpdateSkillEffect();
  if (m_curState == IdleBattlePlayerState::Prepare) return OnNextComboSkill();
  if (m_leftStateTime > 0) return;
  if (m_curState == IdleBattlePlayerState::CastSkill) {
    m_castingCombo.NextCombo();
    m_castingCombo.IsComboEnd() ? Idle() : OnNextComboSkill();
  } else if (m_usingSkillEffectList.empty()) {
    Prepare();
  }
}

void IdleBattlePlayerController::Prepare() {
  m_curState = IdleBattlePlayerState::Prepare;
  m_castingCombo.Reset();
  for (; !m_usingSkillEffectList.empty(); m_usingSkillEffectList.pop_back())
    m_usingSkillEffectList.back()->EndExecute(*this);
}

void IdleBattlePlayerController::OnNextComboSkill() {
  const IdleBattleSkillData& skill = m_castingCombo.GetCurSkillData();
  m_curState = IdleBattlePlayerState::CastSkill;
  m_leftStateTime = skill.m_endTime;
  if (m_animator) {
    const bool fades = m_castingCombo.m_curSkillIdx > 0 && skill.m_crossFade > 0;
    fades ? m_animator->crossFade(skill.m_animaName, skill.m_crossFade) : m_animator->play(skill.m_animaName);
  }
  for (const auto& item : skill.m_effectDataList) {
    if (m_usingSkillEffectList.remove(item)) item->EndExecute(*this);
    item->Reset();
    m_usingSkillEffectList.add(item);
  }
  UpdateSkillEffect();
}

void IdleBattlePlayerController::Idle() {
  m_curState = IdleBattlePlayerState::Idle;
  m_leftStateTime = Random::range(m_config->m_idleTimeRange.x, m_config->m_idleTimeRange.y);
  if (m_animator) m_animator->crossFade("idle", kIdleFade);
  PlayWeaponAnimation("idle");
}

void IdleBattlePlayerController::UpdateSkillEffect() {
  for (int i = m_usingSkillEffectList.count() - 1; i >= 0; --i) {
    if (m_usingSkillEffectList[i]->Update(*this)) m_usingSkillEffectList.removeAt(i);
  }
}

}  // namespace brelm
