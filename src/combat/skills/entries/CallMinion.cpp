#include "combat/skills/entries/CallMinion.h"

#include "actors/GameActorMgrHelper.h"
#include "actors/SceneActor.h"
#include "actors/components/ActorController.h"
#include "actors/data/MonsterCreatureTemplateMgr.h"
#include "actors/data/MonsterData.h"
#include "battle/statistics/CFightInfoSys.h"
#include "combat/buffs/ActorBuffAddEvent.h"
#include "combat/skills/CSkill.h"
#include "combat/skills/timeline/ActorFightLogicComponent.h"
#include "math/geometry/Vector3Util.h"
#include "schema/enums/PointType.h"
#include "schema/map/map_file.h"
#include "schema/tables/skill_display.h"

namespace brelm {

namespace {

/// The places of a call's parameters.
enum MinionNumber { kLeaveTime = 1, kMonster, kYaw, kBuff, kCopiesAttributes, kMinionNumbers };
enum MinionText { kFirstKey, kLeaveKey, kOffset };

std::string textOfCall(const ResCallMinion& row, MinionText place) {
  return place < row.StrParam.count() ? std::string(row.StrParam[place]) : "";
}

Ptr<ReqMapItem> minionPoint(const ResCallMinion& row, const VInt3& place, const VInt3& angles) {
  int32_t x = 0, z = 0;
  if (const std::vector<std::string> parts = splitText(textOfCall(row, kOffset), ","); parts.size() >= 2) {
    parseNumber(parts[0], x);
    parseNumber(parts[1], z);
  }
  const VInt3 offset = VInt3(Thousandths(x), 0.f, Thousandths(z)).RotateEuler(angles);

  const auto point = make<ReqMapItem>();
  point->m_pointType = static_cast<int>(PointType::PT_Monster);
  point->m_id = row.IntParam[kMonster];
  point->m_scale = Vector3Util::ResVector3(Vector3::one);
  point->m_position = Vector3Util::ResVector3((place + offset).vec3());
  point->m_rotation = Vector3Util::ResVector3((angles + VInt3(0, row.IntParam[kYaw], 0)).vec3());
  return point;
}

void copyAttributes(const Ptr<MonsterData>& from, const Ptr<MonsterData>& to) {
  if (!from || !to) return;
  constexpr int kLastCopied = 90;
  for (const AttributeTypeMapData& attribute : MonsterCreatureTemplateMgr::Instance()->GetAllAttribList()) {
    if (static_cast<int>(attribute.m_attribType) <= kLastCopied)
      to->SetValue(attribute.m_attribType, CreatureAttributeValueType::Original,
                   from->GetTotal(attribute.m_attribType));
  }
}

}  // namespace

CallMinionData::CallMinionData(const Ptr<ResCallMinion>& row)
    : EffectWindow(row->StartTime, row->EndTime), m_row(row) {}

void CallMinionHandle::InitByCombo(CSkill& skill, int, ActorFightLogicComponent& fightLogic) {
  // It belongs to no play.
  if (skill.m_callMinion && fightLogic.GetOwner()->GetSceneActorType() == ActorType::Player)
    Queue(*skill.m_callMinion->Clone(), EffectType::CallMinion, 0, fightLogic);
}

void CallMinionHandle::GetInScenesPosAndDir(const SceneActor& card, VInt3& pos, VInt3& dir) {
  pos = card.GetLogicPosition();
  dir = card.GetLogicForward();
}

void CallMinionHandle::Execute(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info) {
  const ResCallMinion& row = *static_cast<CallMinion&>(info).m_row;
  if (row.IntParam.count() < kMinionNumbers) return;
  SceneActor* caster = fightLogic.GetOwner();
  VInt3 place, forward;
  GetInScenesPosAndDir(*caster, place, forward);
  SceneActor* minion =
      GameActorMgrHelper::Instance()->InitNewMonster(minionPoint(row, place, caster->GetLogicEulerAngel()));
  if (!minion) return;

  minion->SetAttrCompCamp(caster->attrCompCamp());
  if (const int buff = row.IntParam[kBuff]; buff != 0)
    minion->HandleAddTargetBuff({.m_targetActor = minion, .m_sourceActor = caster, .m_buffId = buff});
  if (row.IntParam[kCopiesAttributes] == 1) copyAttributes(caster->GetMonsterData(), minion->GetMonsterData());
  if (!row.StrParam.empty() && minion->m_ActorController)
    minion->m_ActorController->CastSkill(textOfCall(row, kFirstKey), false, true);
  CFightInfoSys::Instance()->AddPetActor1(minion->m_SerialID, info.m_time.y - info.m_time.x,
                                          Milliseconds(row.IntParam[kLeaveTime]), textOfCall(row, kLeaveKey));
}

}  // namespace brelm
