/*
 * Holds one mover's shape against others and turns each contact, a normal and a gap, into a
 * verdict, a bent move or a push. A Prepare call sets the mover and resets what its pass adds up,
 * each Append call brings in one shape through GetCollisionPair, and the closing Get, where a pass
 * has one, reads the result and lets go of the mover. The mover and the sums live in one shared
 * object, so a pass must end before another begins. Apart from that, Init loads two tables of
 * exported shapes that are looked up by id.
 */
#include "actors/components/collision/ActorColliderHelper.h"

#include "actors/GameActorMgr.h"
#include "actors/components/collision/ActorCollider.h"
#include "actors/components/collision/ShapeContact.h"
#include "core/time/LockStep.h"
#include "lua/CacheLuaVariable.h"
#include "map/collision/ColliderExportTool.h"

namespace brelm {
namespace {

/// The room that is left to a blocking actor, and how much more two players of one side leave.
constexpr VInt ms_moveAdd = VInt::Raw(500), ms_playerToPlayerBlockMoveDisScale = VInt::Raw(15000);
/// So much of a blocked move is always kept.
constexpr VInt ms_minMoveRatio = VInt::Raw(300);
/// From this overlap on even a move away is slowed.
constexpr VInt ms_disableForwardThreshold = VInt::Raw(-1000);
/// Up to this gap those who are no players are pushed.
constexpr VInt ms_shoveRaidusAdd = VInt::Raw(7000), ms_shoveRatioLimit = VInt::Raw(25000);

bool isShapeThere(const ActorColliderBase* shape, std::string_view operation, std::string_view name) {
  if (!shape) Log::error(concat("ActorColliderHelper::", operation, "() ", name, " is nil"));
  return shape;
}

// The mover takes the upper half and the other the lower, so 3 against 7 and 7 against 3 are
// separate entries. An id must fit into 32 bits, or the halves would run into each other.
uint64_t pairKey(const ActorColliderBase& mover, const ActorColliderBase& other) {
  return uint64_t{mover.m_instanceID} << 32 | other.m_instanceID;
}

}  // namespace

void ActorColliderHelper::Init() {
  m_monsterColliderInfoDic = ColliderExportTool::LoadColliderData("ColliderData/MonsterColliderData.bytes");
  m_bulletColliderInfoDic = ColliderExportTool::LoadColliderData("ColliderData/FlybulletColliderData.bytes");
}

// The table keeps the record. The caller gets a bare pointer, which it must neither free nor hold
// once Init has replaced the table.
const ColliderExportInfo* ActorColliderHelper::GetMonsterColliderInfo(int monsterID) const {
  return m_monsterColliderInfoDic.valueOr(monsterID, nullptr).get();
}

const ColliderExportInfo* ActorColliderHelper::GetBulletColliderInfo(int bulletID) const {
  return m_bulletColliderInfoDic.valueOr(bulletID, nullptr).get();
}

// ---- Pairs

bool ActorColliderHelper::CheckIsPVPFriendPlayer(const ActorColliderBase& other) const {
  // The mover is read without a check, so this may be asked only while one is set. Outside
  // lockstep, and in a card contest, the answer is no even for two players of one camp.
  return m_actorCollider->m_actorType == ActorType::Player && other.m_actorType == ActorType::Player &&
         m_actorCollider->m_campType == other.m_campType && LockStep::IsOn() &&
         !CacheLuaVariable::GetMapTypeState(MapKind::CARDCOMPETE);
}

// Looks for the pair itself, then for its reverse, and measures only when neither is known. The
// result is a copy, because a later call may clear the map.
ActorCollisionPair ActorColliderHelper::GetCollisionPair(const ActorColliderBase& other) {
  // The first question in a new frame throws out the pairs of the old one, whose gaps no longer
  // fit.
  if (const int frame = GameActorMgr::Instance()->m_gameFrame; std::exchange(m_lastClearFrame, frame) != frame) Clear();
  const ActorColliderBase& mover = *m_actorCollider;
  if (const auto known = m_currentPairs.find(pairKey(mover, other)); known != m_currentPairs.end())
    return known->second;

  // Only two circles share one measurement: seen from the other side the gap is the same and the
  // normal merely turns round. With any other shape the reverse is not looked up and contactOf is
  // asked again.
  const bool areCircles =
      mover.GetColliderType() == ActorColliderType::Sphere && other.GetColliderType() == ActorColliderType::Sphere;
  const auto reverse = areCircles ? m_currentPairs.find(pairKey(other, mover)) : m_currentPairs.end();
  const bool areFriends = CheckIsPVPFriendPlayer(other);
  const ActorCollisionPair pair =
      reverse != m_currentPairs.end()
          ? ActorCollisionPair{areFriends, -reverse->second.m_normal, reverse->second.m_collisionDis}
          : contactOf(mover, other, areFriends);
  return m_currentPairs[pairKey(mover, other)] = pair;
}

void ActorColliderHelper::PrepareMove(const ActorColliderBase* actorCollider, const VInt3& moveVec) {
  m_actorCollider = actorCollider;
  // Height is dropped here, so the moves handed back are flat too.
  m_moveVec = {moveVec.x, VInt::zero, moveVec.z};
  m_moveDis = m_moveVec.magnitude2D();
  // Nothing can be divided by a length of 0. The two directions below then still belong to an
  // earlier move and must not be used.
  if (m_moveDis <= VInt::zero) return;
  m_moveForward = m_moveVec / m_moveDis;
  // A quarter turn on the ground: a move of (3, 0, 4) has length 5, forward (0.6, 0, 0.8) and
  // right (0.8, 0, -0.6).
  m_moveRight = {m_moveForward.z, VInt::zero, -m_moveForward.x};
}

// ---- Moves of skills

void ActorColliderHelper::PrepareSkillMoveBlock(const ActorColliderBase* actorCollider, const VInt3& moveVec) {
  // No Get closes this pass, so the mover stays set until DisposeActorData or another Prepare
  // call.
  if (isShapeThere(actorCollider, "PrepareSkillMoveBlock", "actorCollider")) PrepareMove(actorCollider, moveVec);
}

bool ActorColliderHelper::AppendSkillMoveBlock(const ActorColliderBase* otherCollider) {
  if (!m_actorCollider || !isShapeThere(otherCollider, "AppendSkillMoveBlock", "otherCollider")) return false;
  if (CheckIsPVPFriendPlayer(*otherCollider)) return false;
  const ActorCollisionPair pair = GetCollisionPair(*otherCollider);
  const VInt approach = -VInt3::Dot2D(m_moveVec, pair.m_normal);
  // A move of 2 straight at a shape is blocked by a gap of 1.5 but not by one of 2. A move away
  // has a negative approach and passes, so an actor can leave an overlap.
  return approach > VInt::zero && pair.m_collisionDis < approach;
}

// ---- Walking around

void ActorColliderHelper::PrepareAvoidBlock(const ActorColliderBase* actorCollider, const VInt3& moveVec) {
  if (!isShapeThere(actorCollider, "PrepareAvoidBlock", "actorCollider")) return;
  m_isSideAgainst = m_haveFrontBlock = false;
  m_rightOffsetCoef = VInt::zero;
  // The share of the move ahead is a product and starts at 1; the side offset is a sum and starts
  // at 0.
  m_moveCoef = VInt::One;
  PrepareMove(actorCollider, moveVec);
}

void ActorColliderHelper::AppendAvoidBlock(const ActorColliderBase* otherCollider) {
  if (!m_actorCollider || !isShapeThere(otherCollider, "CheckAvoidActorBlock", "otherCollider")) return;
  // Without a length there is no valid direction, and CalculateAvoidBlock divides by it.
  if (m_moveDis > VInt::zero) CalculateAvoidBlock(GetCollisionPair(*otherCollider));
}

void ActorColliderHelper::CalculateAvoidBlock(const ActorCollisionPair& pair) {
  const VInt approach = -VInt3::Dot2D(m_moveVec, pair.m_normal), reach = VInt::Abs(approach), gap = pair.m_collisionDis;
  // The move ends before the outlines meet. An overlap gets past this line even when the move
  // leads away.
  if (gap >= reach) return;

  // What is taken from the move ahead goes to the side on which the way is free.
  const bool isFreeOnLeft = m_moveForward.z * pair.m_normal.x - m_moveForward.x * pair.m_normal.z < VInt::zero;
  // Below 0 means left along m_moveRight; dead ahead, where neither side is freer, the way goes
  // right. The size is the share of the move that runs along the normal: 1 head-on, close to 0 for
  // a graze.
  const VInt side = isFreeOnLeft ? -(reach / m_moveDis) : reach / m_moveDis;
  const VInt room = pair.m_isPlayerToPlayer ? ms_moveAdd * ms_playerToPlayerBlockMoveDisScale : ms_moveAdd;
  const VInt keep = VInt::Max(-ms_moveAdd, gap + room);
  // A move exactly along the outline would divide by 0. Its side is 0 as well, so it gets no
  // offset, and its ratio matters only in a deep overlap.
  const bool isAcross = reach == VInt::zero;
  const VInt base = isAcross ? VInt::zero : gap / reach;
  const VInt ratio = isAcross ? ms_minMoveRatio : VInt::Clamp(keep / reach, ms_minMoveRatio, VInt::One);
  // Head-on with a move of raw 2000, a gap of 1000 and a room of 500, keep is 1500, ratio 0.75 and
  // base 0.5, which gives a side offset of 500. A deeper overlap lowers base and so widens the
  // offset.
  const VInt offset = side * (ratio - base) * m_moveDis;

  m_rightOffsetCoef += offset;
  // Blockers multiply: two ratios of 0.5 leave 0.25 of the move ahead.
  if (approach > VInt::zero || gap < ms_disableForwardThreshold) m_moveCoef *= ratio;
  if (approach > VInt::zero) m_haveFrontBlock = true;
  if (m_rightOffsetCoef != VInt::zero && (m_rightOffsetCoef < VInt::zero) != (offset < VInt::zero))
    m_isSideAgainst = true;
}

VInt3 ActorColliderHelper::GetAvoidBlockMoveDelta() {
  if (!isShapeThere(m_actorCollider, "GetAvoidBlockPosition", "m_actorCollider")) return VInt3::zero;
  // Letting go here means that a second call without a new Prepare logs an error and returns zero.
  // The sums are still there for the lines below.
  DisposeActorData();
  // With nobody in front the flattened move is returned whole, whatever the others added to the
  // sums.
  if (!m_haveFrontBlock) return m_moveVec;
  // Several ratios multiplied can leave a tiny remainder; below 0.01 only the side offset is left.
  const VInt ahead = m_moveCoef < VInt::Num0_01 ? VInt::zero : m_moveCoef;
  return m_moveForward * m_moveDis * ahead +
         m_moveRight * (m_isSideAgainst ? m_rightOffsetCoef >> 1 : m_rightOffsetCoef);
}

// ---- Shoving

void ActorColliderHelper::PrepareShove(const ActorColliderBase* actorCollider, bool isPlayer) {
  if (!isShapeThere(actorCollider, "PrepareShove", "actorCollider")) return;
  m_actorCollider = actorCollider;
  m_isPlayer = isPlayer;
  m_shoveCnt = 0;
  m_shoveVec = VInt3::zero;
}

bool ActorColliderHelper::AppendShoveActor(const ActorColliderBase* otherCollider) {
  return m_actorCollider && isShapeThere(otherCollider, "AppendShoveActor", "otherCollider") &&
         CalculateShove(GetCollisionPair(*otherCollider));
}

/// The push grows with the square of the depth, and each further pusher counts for less.
bool ActorColliderHelper::CalculateShove(const ActorCollisionPair& pair) {
  // For others than players a gap of raw 5000 still gives a depth of 2000; for a player any gap
  // gives a negative depth and no push.
  const VInt depth = (m_isPlayer ? VInt::zero : ms_shoveRaidusAdd) - pair.m_collisionDis;
  if (depth < VInt::zero) return false;
  ++m_shoveCnt;
  // Two pushers of depth 1 add 1 and then 0.5, as long as the limit is not reached. The order of
  // the Append calls therefore matters when depths differ.
  m_shoveVec += pair.m_normal * (depth * VInt::Min(depth / m_shoveCnt, ms_shoveRatioLimit));
  return true;
}

VInt3 ActorColliderHelper::GetShoveMoveDelta() {
  DisposeActorData();
  return m_shoveVec;
}

}  // namespace brelm
