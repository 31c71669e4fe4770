#include "ui/lists/BrelmHexagonGridView.h"

#include <cmath>

#include "core/events/EventSys.h"
#include "engine/device/Input.h"
#include "engine/physics/BoxCollider.h"
#include "ui/events/BrelmUIEventComponent.h"
#include "ui/windows/BaseUIViewComponent.h"

namespace brelm {

void BrelmHexagonGridView::Init(const Ptr<Transform>& scrollRoot, int baseIndex, int yMax, float baseInter,
                                const Vector2& baseCoord, float childScale) {
  if (yMax < 1) throw InvalidArgument(concat("a column cannot have ", yMax, " cells"));
  const auto box = scrollRoot->object()->component<BoxCollider>();
  box->setEnabled(false);
  m_scrollRoot = scrollRoot;
  m_rootTrans = scrollRoot->parent();
  m_baseIndex = baseIndex;
  m_yMax = yMax;
  m_baseInter = baseInter;
  m_baseCoord = baseCoord;
  if (childScale != 1) this->childScale = 0.5f;
  m_areaSize = {std::ceil(box->size.x), std::ceil(box->size.y)};
  BrelmUIEventComponent::CreatePress(scrollRoot->object()->componentInParents<BaseUIViewComponent>(), scrollRoot,
                                     box->size.xy(), weakly(this, &BrelmHexagonGridView::OnPress));
}

Vector4 BrelmHexagonGridView::GetCoord(int index) const {
  constexpr float kSqrt3 = 1.7320508f;
  const int64_t cell = int64_t{index} - m_baseIndex;
  auto column = static_cast<float>(cell / m_yMax), row = static_cast<float>(cell % m_yMax);
  // Each column lies half a cell higher than the one before; what would stand out at the top goes below the next.
  if (column / 2 + row > static_cast<float>(m_yMax - 1)) {
    column += 1;
    row -= static_cast<float>(m_yMax);
  }
  const Vector2 place = m_baseCoord + Vector2(kSqrt3 / 2 * column, column / 2 + row) * m_baseInter;
  return {place.x, place.y, column, row};
}

void BrelmHexagonGridView::OnDrag(const Ptr<SceneObject>&, const Vector2& delta) {
  if (m_CanDrog) Place(m_scrollRoot->localPosition() + Vector3(delta), childScale);
}

void BrelmHexagonGridView::onLateFrame() {
  constexpr int kFramesUntilZoomEnds = 5;
  if (!m_CanDrog || !m_scrollRoot || !m_rootTrans) return;
  if (m_isScaleChange) ++m_scaleChangeNum;

  const auto strokes = m_touches.Strokes();
  if (strokes.count() == 1) {
    const Vector3 way = m_rootTrans->toLocalPoint(strokes[0].now) - m_rootTrans->toLocalPoint(strokes[0].before);
    Place(m_scrollRoot->localPosition() + way, childScale);
  } else if (strokes.count() > 1) {
    const auto &a = strokes[0], &b = strokes[1];
    Zoom(TrackedTouches::PinchRatio(a, b).value_or(1), (a.before + b.before) / 2, (a.now + b.now) / 2);
  }

  if (const float wheel = Input::axis("Mouse ScrollWheel"); wheel != 0) {
    Zoom(wheel * MouseScrollSpped + 1, m_rootTrans->position(), m_rootTrans->position());
  } else if (m_isScaleChange && m_scaleChangeNum > kFramesUntilZoomEnds) {
    m_isScaleChange = false;
    EventSys::AddEventNow(EEventType::HexagonGrid_ScaleEnd);
  }
}

void BrelmHexagonGridView::Zoom(float ratio, const Vector3& from, const Vector3& to) {
  m_scaleChangeNum = 0;
  if (!std::exchange(m_isScaleChange, true)) EventSys::AddEventNow(EEventType::HexagonGrid_ScaleStart);

  const Vector3 anchor = m_scrollRoot->toLocalPoint(from), scale = m_scrollRoot->localScale();
  m_scrollRoot->setLocalScale(
      {std::clamp(scale.x * ratio, 1.0f, 2.0f), std::clamp(scale.y * ratio, 1.0f, 2.0f), scale.z});
  m_scrollRoot->setPosition(to - m_scrollRoot->toWorldVector(anchor));
  Place(m_scrollRoot->localPosition(), 1);
}

void BrelmHexagonGridView::Place(const Vector3& position, float limitScale) const {
  const Vector2 added = Vector2::max(m_scrollRoot->localScale().xy() - Vector2::one, {});
  const Vector2 limit = Vector2::scale(added, m_areaSize) * (limitScale / 2);
  m_scrollRoot->setLocalPosition(Vector3(Vector2::max(-limit, Vector2::min(position.xy(), limit)), position.z));
}

}  // namespace brelm
