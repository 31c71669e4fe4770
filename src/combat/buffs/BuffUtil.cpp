#include "combat/buffs/BuffUtil.h"

#include <algorithm>

#include "actors/BaseSceneActor.h"
#include "actors/GameActorMgr.h"
#include "actors/SceneActor.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/data/MonsterData.h"
#include "actors/kinds/CardActor.h"
#include "combat/buffs/BuffKinds.h"
#include "combat/buffs/effects/BaseBuff.h"
#include "combat/damage/Fighter.h"
#include "combat/damage/reactions/DamageState.h"
#include "combat/damage/records/TableLists.h"
#include "combat/damage/records/Thousandths.h"
#include "map/MapDatas.h"
#include "math/VInt.h"
#include "math/VInt2.h"
#include "math/VInt3.h"
#include "math/random/RandomMgr.h"
#include "schema/enums/BuffEffectType.h"
#include "schema/tables/buffs.h"
#include "schema/tables/cards.h"
#include "tables/TableLoader.h"

namespace brelm {

CBuffArea::CBuffArea(const ResBuff& row) {
  if (!row.area) return;
  m_center = row.area->centerType;
  m_type = BuffAreaType{row.area->type};
  m_areaattr = {FromThousandths(ElementOrZero(row.area->attr, 0)), FromThousandths(ElementOrZero(row.area->attr, 1))};
}

namespace BuffUtil {
namespace {

/// Types of one family follow each other: this is the number within it, from 1.
int numberFrom(BuffTargetType first, BuffTargetType type) {
  return static_cast<int>(type) - static_cast<int>(first) + 1;
}

List<SceneActor*> candidates(SceneActor& owner, SceneActor& carrier, BuffTargetType type, const VInt3& center,
                             VInt radius) {
  using enum BuffTargetType;
  const GameActorMgr& actors = *GameActorMgr::Instance();
  if (type == BTT_Enemy) return actors.GetEnemys(&carrier);
  if (type == BTT_Friends) return actors.GetFriends(&carrier);
  if (type == BTT_AllCreature) return actors.GetAllActors();
  if (type >= BTT_MeleeFriends && type <= BTT_BossFriends)
    return actors.GetSceneActorByCampAndShape(&carrier, numberFrom(BTT_MeleeFriends, type));

  List<SceneActor*> found;
  if (type == BTT_FriendsExcludeSelf) {
    for (BaseSceneActor* near : MapDatas::Instance()->QueryMapActors(center, radius)) {
      auto* other = dynamic_cast<SceneActor*>(near);
      if (other && !other->Equals(&carrier) && actors.IsOnSideOf(carrier, *other)) found.add(other);
    }
  } else if (type >= BTT_MeleeMonster && type <= BTT_BossMonster) {
    for (SceneActor* enemy : actors.GetEnemys(&carrier)) {
      if (Fighter::ShapeOf(enemy) == numberFrom(BTT_MeleeMonster, type)) found.add(enemy);
    }
  } else if (const CardActor* card = Fighter::AsCard(&owner); card && type >= BTT_Wei && type <= BTT_Qun) {
    const auto state = TableLoader::Instance()->GetEntry<ResCardStateList>(card->m_cardID);
    if (state && state->team == numberFrom(BTT_Wei, type)) found.add(&owner);
  }
  return found;
}

bool CheckBuffTarget(const VInt3& center, const VInt3& forward, const SceneActor& actor, const CBuffArea& area) {
  if (!actor.IsInSight()) return false;
  if (area.m_type == BuffAreaType::BAT_Circle) return CheckIsInCircle(center, actor, area.m_areaattr.x);
  if (area.m_type == BuffAreaType::BAT_Rectangle) return CheckIsRectangleArea(center, forward, actor, area);
  return area.m_type == BuffAreaType::BAT_Sector && CheckIsInAngle(center, forward, actor, area);
}

/// Keeps a run of so many, from a place by chance.
void HandleTargetLimitSelect(List<SceneActor*>& targets, int count) {
  if (count < 1 || count >= targets.count()) return;
  const int start = RandomMgr::Instance()->GetRandom(0, targets.count() - count, true);
  targets.erase(targets.begin(), targets.begin() + start);
  targets.resize(count);
}

}  // namespace

bool IsInRate(VInt rate) {
  return rate >= VInt::Num1000 || RandomMgr::Instance()->GetRandom(VInt::zero, VInt::Num1000, true) <= rate;
}

bool IsBuffWorking(const ResBuffEffect* effect, const SceneActor* owner) {
  if (!effect) return true;
  const auto kind = static_cast<BuffEffectType>(effect->effectKind);
  if (kind == BuffEffectType::BUF_AttributionChange) return !Fighter::IsInvincible(owner);
  if (kind != BuffEffectType::BUF_Dizziness && kind != BuffEffectType::BUF_Frozen) return true;
  // The blow that has caused the reaction may bring them.
  const DamageState* state = DamageState::Of(owner);
  if (!state || state->EnterStateTime() == GameActorMgr::m_fActorBattleTime()) return true;
  return !state->IsFloating() && !(kind == BuffEffectType::BUF_Frozen && state->IsBeatenDown());
}

bool CheckIsInCircle(const VInt3& center, const SceneActor& target, VInt radius) {
  return target.moveComponent && target.moveComponent->GetDistanceToView(center) < radius;
}

bool CheckIsRectangleArea(const VInt3& position, const VInt3& forward, const SceneActor& target,
                          const CBuffArea& area) {
  if (!target.moveComponent) return false;
  const VInt3 right = position + forward.RotateY(90) * area.m_areaattr.x * VInt::PointFive;
  const VInt3 left = position + forward.RotateY(-90) * area.m_areaattr.x * VInt::PointFive;
  const VInt3 reach = forward * (area.m_areaattr.y + target.moveComponent->radius());
  return IsInRect(target.GetLogicPosition(), right + reach, left + reach, left, right);
}

bool CheckIsInAngle(const VInt3& position, const VInt3& forward, const SceneActor& target, const CBuffArea& area) {
  const VInt3 way = target.GetLogicPosition() - position;
  return target.moveComponent && way.Magnitude() < area.m_areaattr.x &&
         VInt(VInt3::Angle(way, forward)) < area.m_areaattr.y;
}

bool IsInRect(const VInt3& point, const VInt3& a, const VInt3& b, const VInt3& c, const VInt3& d) {
  const auto side = [&point](const VInt3& from, const VInt3& to) {
    return (point.x - to.x) * (from.z - to.z) - (from.x - to.x) * (point.z - to.z);
  };
  return side(a, b) * side(d, c) <= VInt::zero && side(d, a) * side(c, b) <= VInt::zero;
}

bool IfHasTargetBuffId(const List<Ptr<BaseBuff>>& effects, int buffId) {
  return std::ranges::any_of(effects, [buffId](const Ptr<BaseBuff>& effect) { return effect->m_id() == buffId; });
}

bool IfHasTargetBuffType(const List<Ptr<BaseBuff>>& effects, BuffEffectType kind) {
  return std::ranges::any_of(effects,
                             [kind](const Ptr<BaseBuff>& effect) { return effect->m_effectValueType() == kind; });
}

bool checkIsSpecialValue(int value, const SceneActor& target, BuffConditionType type) {
  const MonsterData* data = target.GetMonsterData().get();
  if (!data) return false;
  if (type == BuffConditionType::BCT_SpecialBody) return data->m_shape == value;
  if (type == BuffConditionType::BCT_SpecialCountry) return data->m_team == value;
  return type == BuffConditionType::BCT_SpecialHeroType && data->m_army == value;
}

void HandleArea(List<SceneActor*>& targets, SceneActor& owner, SceneActor& carrier, BuffTargetType type,
                const ResBuff& row) {
  const CBuffArea area(row);
  if (area.m_type != BuffAreaType::BAT_None) {
    const VInt3 forward = carrier.GetLogicForward();
    const VInt3 center = carrier.GetLogicPosition() + forward * FromThousandths(area.m_center);
    for (SceneActor* candidate : candidates(owner, carrier, type, center, area.m_areaattr.x)) {
      if (CheckBuffTarget(center, forward, *candidate, area)) targets.add(candidate);
    }
  } else if (area.m_areaattr == VInt2() && carrier.attributeComponent) {
    for (const auto& [serialID, enemy] : carrier.attributeComponent->m_attackedEnemyDic) {
      if (enemy) targets.add(enemy);
    }
  }
  HandleTargetLimitSelect(targets, row.effectamount);
}

}  // namespace BuffUtil

}  // namespace brelm
