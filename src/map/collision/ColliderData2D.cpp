/*
 * Turns an engine collider or an exported record into a shape with an offset and a turn against
 * its root, moves it with its owner and tells which actors it meets. The base keeps the position,
 * a cached rectangle and two lists of serial ids, while circle and rectangle supply their sizes
 * and their test. One of the initialisers comes first, then UpdatePosition, as only there the
 * rectangle gets its direction in the world.
 */
#include "map/collision/ColliderData2D.h"

#include "actors/BaseSceneActor.h"
#include "actors/GameActorMgr.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/physics/SphereCollider.h"
#include "engine/scene/Transform.h"
#include "map/collision/ColliderExportInfo.h"
#include "map/collision/Collision2DUtil.h"

namespace brelm {

// ---- Any shape

void ColliderData2D::InitColiderInfo(const Ptr<Transform>& root, const Ptr<Collider>& collider) {
  const Ptr<Transform>& own = collider->transform();
  // Has to be known before OnInit runs, as the rectangle derives m_forward from it.
  m_rotateY = VInt(own->eulerAngles().y - root->eulerAngles().y);
  m_lifeTime = 0;
  m_lastCheckFrame = 0;
  m_firstCheckPos = m_needCalcBound = true;

  Matrix4 toRoot;
  // Each parent's placement goes on the left, so that a point passes through the collider's own
  // node first and the root's child last. The root's own placement stays out, since UpdatePosition
  // applies position and yaw.
  for (Ptr<Transform> node = own; node && node != root; node = node->parent())
    toRoot = Matrix4::placement(node->localPosition(), node->localRotation(), node->localScale()) * toRoot;
  m_offSetVector = VInt3(toRoot.point(OnInit(*collider, VInt3(own->scale()))));
  // Otherwise a remnant of rounding would make UpdatePosition take the offset for a real one, and
  // add its height too.
  for (VInt* offset : {&m_offSetVector.x, &m_offSetVector.z}) {
    if (VInt::Abs(*offset) <= VInt::Num0_01) *offset = 0;
  }
}

void ColliderData2D::InitColliderByExportData(const Ptr<ColliderExportInfo>& info, const Ptr<Transform>&) {
  m_lastCheckFrame = 0;
  m_firstCheckPos = m_needCalcBound = true;
  m_offSetVector = info->m_haveOffset
                       ? VInt3(VInt::Raw(info->m_offsetX), VInt::Raw(info->m_offsetY), VInt::Raw(info->m_offsetZ))
                       : VInt3::zero;
  m_rotateY = VInt::Raw(info->m_haveRotateY ? info->m_rotateY : 0);
  OnInitByExportData(*info);
}

void ColliderData2D::UpdatePosition(const VInt3& rootPos, VInt rootRotateY) {
  if (!m_firstCheckPos && rootPos == m_lastCheckRootPos && rootRotateY == m_lastCheckRootRotate) return;
  m_checkPos = rootPos;
  // An offset that only leads upwards does not count, and one that is turned loses its height.
  if (!m_offSetVector.IsEqualXZ(VInt3::zero))
    m_checkPos += rootRotateY == VInt::zero ? m_offSetVector : m_offSetVector.RotateY(rootRotateY.scalari());
  OnPositionChanged(rootRotateY);
  m_firstCheckPos = false;
  m_needCalcBound = true;
  m_lastCheckRootPos = rootPos;
  m_lastCheckRootRotate = rootRotateY;
}

const VRect& ColliderData2D::GetBound() {
  if (std::exchange(m_needCalcBound, false)) m_bound = CalculateBound();
  return m_bound;
}

bool ColliderData2D::IsIntersectActor(BaseSceneActor* actor, bool& isStay) {
  const bool intersects = actor && InteralIntersectActor(*actor);
  CheckSwithLastCollideActor();
  // Taking the id out leaves in the list those who have gone. If frame 7 finds 3 and 5, and frame
  // 8 only 5, then 5 stays and 3 remains for GetLastActors. A second call for 5 in frame 8 gives
  // `isStay` false, as its id is no longer there.
  isStay = intersects && m_lastCollideActor.remove(actor->m_SerialID);
  if (intersects && !m_curCollideActor.contains(actor->m_SerialID)) m_curCollideActor.add(actor->m_SerialID);
  return intersects;
}

// To be asked after the frame's last IsIntersectActor, as actors not yet tested still count as
// gone. It switches the lists itself, so that a frame without tests also reports who was inside.
const List<int64_t>& ColliderData2D::GetLastActors() {
  CheckSwithLastCollideActor();
  return m_lastCollideActor;
}

void ColliderData2D::CheckSwithLastCollideActor() {
  const int frame = GameActorMgr::Instance()->m_gameFrame;
  // Only the first call in a frame gets past this. Frames without a call do not count: if 10
  // follows 7, the list of 7 becomes the last one.
  if (std::exchange(m_lastCheckFrame, frame) == frame) return;
  m_lastCollideActor.swap(m_curCollideActor);
  m_curCollideActor.clear();
}

void ColliderData2D::Clear() {
  m_curCollideActor.clear();
  m_lastCollideActor.clear();
  m_lastCheckFrame = 0;
}

// ---- Circles

Vector3 ColliderCircleData2D::OnInit(const Collider& collider, const VInt3& scale) {
  const auto take = [&](const auto& round) {
    _raidus = VInt(round.radius) * scale.x;
    return round.center;
  };
  const auto* sphere = dynamic_cast<const SphereCollider*>(&collider);
  m_checkYDiff = sphere;
  if (sphere) return take(*sphere);
  if (const auto* capsule = dynamic_cast<const CapsuleCollider*>(&collider)) return take(*capsule);
  throw InvalidArgument("a circle is made of a sphere or a capsule");
}

void ColliderCircleData2D::OnInitByExportData(const ColliderExportInfo& info) {
  _raidus = VInt::Raw(info.m_param0);
  m_checkYDiff = true;
}

VRect ColliderCircleData2D::CalculateBound() const { return Collision2DUtil::GetCircleRect(m_checkPos, _raidus); }

bool ColliderCircleData2D::InteralIntersectActor(BaseSceneActor& actor) const {
  const VInt3 position = actor.GetLogicPosition();
  const VInt above = m_checkPos.y - position.y, halfRadius = _raidus >> 1;
  // With a radius of 1 the centre may lie from 0.5 below the actor's feet to 2.5 above them.
  if (m_checkYDiff && (above < -halfRadius || above > kActorHeight + halfRadius)) return false;
  return Collision2DUtil::CheckCircleCircle(m_checkPos, _raidus, position, actor.GetViewRadius());
}

// ---- Rectangles

Vector3 ColliderRectangleData2D::OnInit(const Collider& collider, const VInt3& scale) {
  const auto* box = dynamic_cast<const BoxCollider*>(&collider);
  if (!box) throw InvalidArgument("a rectangle is made of a box");
  m_forward = VInt3::forward.RotateY(m_rotateY.scalari());
  const VInt3 half = VInt3(box->size) * 0.5f * scale;
  m_halfSizeX = half.x;
  m_halfSizeY = half.y;
  m_halfSizeZ = half.z;
  return box->center;
}

void ColliderRectangleData2D::OnInitByExportData(const ColliderExportInfo& info) {
  m_forward = VInt3::forward.RotateY(m_rotateY.scalari());
  // The record has whole sizes. The shift drops an odd unit: 2501 becomes 1250.
  m_halfSizeX = VInt::Raw(info.m_param0 >> 1);
  m_halfSizeY = VInt::Raw(info.m_param1 >> 1);
  m_halfSizeZ = VInt::Raw(info.m_param2 >> 1);
}

VRect ColliderRectangleData2D::CalculateBound() const {
  return Collision2DUtil::GetObbRect(m_checkPos, m_checkForward, m_halfSizeX, m_halfSizeZ);
}

bool ColliderRectangleData2D::InteralIntersectActor(BaseSceneActor& actor) const {
  const VInt3 position = actor.GetLogicPosition();
  const VInt above = m_checkPos.y - position.y;
  if (above > m_halfSizeY + kActorHeight || above < -m_halfSizeY) return false;
  return Collision2DUtil::CheckCircleObb(position, actor.GetViewRadius(), m_checkPos, m_checkForward, m_halfSizeX,
                                         m_halfSizeZ);
}

}  // namespace brelm
