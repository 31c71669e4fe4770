/*
 * Turns a route row or a bare position into a patrol point, scattering it when the row gives a
 * radius.
 */
#include "ai/PatrolPosData.h"

#include "actors/components/movement/MoveTypes.h"
#include "core/settings/Constants.h"
#include "math/random/RandomMgr.h"
#include "schema/tables/maps.h"

namespace brelm {

PatrolPosData::PatrolPosData(const VInt3& pos) : m_pos(pos), m_speedState(EMoveType::WalkForward) {}

PatrolPosData::PatrolPosData(const Ptr<ResCopyRouteNode>& row)
    : m_pos(row->posX, row->posY, row->posZ),
      m_rotY(row->rotY),
      m_waitTime(VInt(row->waitTime) * Constants::TIME_RATIO_VINT),
      m_speedState(row->speedState == 1 ? EMoveType::WalkForward : EMoveType::Run),
      m_loopType(row->loopType),
      m_resCopyRoute(row) {
  // Leaves before any draw, so such rows do not advance the generator.
  if (row->randomRadius <= 0) return;
  RandomMgr& chance = *RandomMgr::Instance();
  // The angle is drawn before the length; swapping them would change the points from the same
  // random sequence.
  const int angle = chance.GetRandom(0, 360, true);
  const VInt length = chance.GetRandom(VInt::zero, VInt(row->randomRadius) * Constants::VALUE_RATIO_VINT, true);
  m_pos += VInt3::forward.RotateY(angle) * length;
}

}  // namespace brelm
