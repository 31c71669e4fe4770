/*
 * Lends a trigger's map point to the creation of actors: the constructor swaps the point's type
 * and remembers type, id and level, Create() makes an actor from the point as it then stands, and
 * the destructor writes the three back. Position and rotation are not remembered, so Move() lasts.
 */
#include "battle/triggers/kinds/monsters/BorrowedPoint.h"
#include "battle/Fight.h"

namespace brelm {

BorrowedPoint::BorrowedPoint(const Ptr<ReqMapItem>& point, PointType as)
    : m_point(point),
      m_type(std::exchange(point->m_pointType, static_cast<int>(as))),
      m_id(point->m_id),
      m_level(point->m_level) {}

BorrowedPoint::~BorrowedPoint() {
  std::tie(m_point->m_pointType, m_point->m_id, m_point->m_level) = std::tie(m_type, m_id, m_level);
}

SceneActor* BorrowedPoint::Create() const { return Fight::Creator().InitNewMonster(m_point); }

void BorrowedPoint::Move(ReqMapItem& point, std::string_view position, std::string_view rotation) {
  for (const auto& [text, vector] : {std::pair(position, &point.m_position), std::pair(rotation, &point.m_rotation)}) {
    const std::optional<Vector3> read = Fight::ParseVector(text);
    if (!read) continue;
    // A new vector replaces the old one, so whoever still holds the old one keeps its values.
    ReqVector3& record = *(*vector = make<ReqVector3>());
    std::tie(record.x, record.y, record.z) = std::tie(read->x, read->y, read->z);
  }
}

}  // namespace brelm
