#include "combat/buffs/conditions/AreaCondition.h"

#include <algorithm>

#include "actors/BaseSceneActor.h"
#include "actors/CampType.h"
#include "actors/GameActorMgr.h"
#include "actors/SceneActor.h"
#include "actors/kinds/NPCActor.h"
#include "combat/buffs/ActorBuffComponent.h"
#include "combat/buffs/Buff.h"
#include "combat/buffs/conditions/BuffConditionBase.h"
#include "combat/damage/Fighter.h"
#include "combat/damage/records/TableLists.h"
#include "combat/damage/records/Thousandths.h"
#include "map/MapDatas.h"
#include "map/collision/Collision2DUtil.h"
#include "math/VInt.h"
#include "math/VInt3.h"
#include "math/geometry/VRect.h"

namespace brelm {

AreaCondition::AreaCondition(const Buff& buff) : BuffConditionBase(buff) {
  if (m_isByNumOfActors) m_defaultStackCount = 0;
}

bool AreaCondition::Check() {
  const int count = CountActors();
  // Also when they are too few: the server may have confirmed an earlier count.
  if (m_isByNumOfActors) m_buffStackCount = count;
  return count >= m_num;
}

int AreaCondition::CountActors() const {
  constexpr int kSector = 0, kBox = 1;
  if (m_radiusParam.count() < 3 || (m_radiusParam[0] != kSector && m_radiusParam[0] != kBox)) return 0;
  const auto size = [this](int index) { return FromThousandths(ElementOrZero(m_radiusParam, index)); };
  const VInt3 forward = Target().GetLogicForward();
  const VInt3 direction = m_radiusParam.count() > 3 ? forward.RotateY(size(3).scalari()) : forward;
  const VInt3 center = Target().GetLogicPosition() + forward * size(4) + Target().GetLogicRight() * size(5);
  const bool isBox = m_radiusParam[0] == kBox;
  const VInt halfLength = size(1) >> 1, halfWidth = size(2) >> 1;

  const VRect bounds = isBox ? Collision2DUtil::GetObbRect(center, direction, halfWidth, halfLength)
                             : Collision2DUtil::GetSectorRect(center, size(1), direction, size(2) * 2);
  return static_cast<int>(
      std::ranges::count_if(MapDatas::Instance()->QueryMapActors(bounds), [&](BaseSceneActor* near) {
        auto* actor = dynamic_cast<SceneActor*>(near);
        if (!actor || CheckActorCanRemove(*actor)) return false;
        return isBox
                   ? Collision2DUtil::CheckPointObb(actor->GetLogicPosition(), center, direction, halfWidth, halfLength)
                   : Collision2DUtil::CheckPointSector(actor->GetLogicPosition(), center, size(1), direction, size(2));
      }));
}

bool AreaCondition::CheckTargetType(SceneActor& actor) const {
  if (m_target == Sort::StrongEnemy || m_target == Sort::StrongFriend) {
    const NPCActor* npc = Fighter::AsNpc(&actor);
    if (!Fighter::AsCard(&actor) && !(npc && npc->CheckIsEliteOrBoss())) return false;
  }
  const GameActorMgr& actors = *GameActorMgr::Instance();
  if (m_target == Sort::Enemy || m_target == Sort::StrongEnemy) return actors.IsPreyOf(Target(), actor);
  return (m_target != Sort::Friend && m_target != Sort::StrongFriend) || actors.IsOnSideOf(Target(), actor);
}

bool AreaCondition::CheckActorCanRemove(SceneActor& actor) const {
  if (!CheckTargetType(actor)) return true;
  if ((m_hpGreater > VInt::zero && actor.HPRatio() < m_hpGreater) ||
      (m_hpLess > VInt::zero && actor.HPRatio() > m_hpLess))
    return true;
  if (!actor.buffComponent) return false;
  const List<int>& types = actor.buffComponent->GetMasks().types;
  return (!m_buffType1.empty() && !SharesAny(m_buffType1, types)) ||
         !std::ranges::all_of(m_buffType2, [&types](int type) { return types.contains(type); });
}

}  // namespace brelm
