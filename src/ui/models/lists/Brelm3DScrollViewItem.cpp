/*
 * Wraps one copy of the template that is used again and again for different entries, and keeps
 * track of the entry it was filled for and of how far its widgets are lifted.
 */
#include "ui/models/lists/Brelm3DScrollViewItem.h"

#include "core/tools/BrelmTools/Scene.h"
#include "engine/scene/Transform.h"
#include "engine/ui/widgets/UiWidget.h"
#include "resources/instances/LatePlace.h"
#include "ui/events/UIEventData.h"

namespace brelm {

Brelm3DScrollViewItem::Brelm3DScrollViewItem(const Ptr<Transform>& trans)
    : m_trans(trans), m_data(make<UIEventData>()), m_widgets(trans->object()->componentsInChildren<UiWidget>(true)) {}

Brelm3DScrollViewItem::~Brelm3DScrollViewItem() = default;

void Brelm3DScrollViewItem::Init(const Ptr<Transform>& parent, const Vector3& position, int index) {
  BrelmTools::SetParent(m_trans, parent, position);
  m_index = index;
  RevertDepth();
}

bool Brelm3DScrollViewItem::GetUse() const { return m_trans->object()->isActive(); }

void Brelm3DScrollViewItem::SetUse(bool use) {
  if (!use) {
    m_trans->object()->setName("unuse");
    RevertDepth();
    // No index equals -1, so the next filling counts as a new entry even if the index is the same
    // as before.
    m_filledFor = -1;
    TurnMark::Next(m_trans->object());
  }
  m_trans->object()->setActive(use);
}

void Brelm3DScrollViewItem::BeginEntry() {
  // Filling again for the same index starts no new turn; going from entry 3 to 4 does.
  if (std::exchange(m_filledFor, m_index) != m_index) TurnMark::Next(m_trans->object());
}

void Brelm3DScrollViewItem::SetDepth(int offset) {
  // Only the difference is applied, so offsets do not add up: 1000 and then 1250 adds 250, and 0
  // restores the widgets' own depths.
  const int change = offset - std::exchange(m_depthChanged, offset);
  for (const Ptr<UiWidget>& widget : m_widgets) {
    if (widget) widget->depth += change;
  }
}

void Brelm3DScrollViewItem::SetScale(float distance, float extent) {
  constexpr float kGrowth = 0.25f, kDepthPerScale = 1000;
  // 1.25 in the middle, 1.125 half an extent away, which lifts the widgets by 1125. An extent of 0
  // gives 1 without a division.
  const float scale = distance < extent ? 1 + (1 - distance / extent) * kGrowth : 1;
  m_trans->setLocalScale(Vector3::one * scale);
  SetDepth(static_cast<int>(scale * kDepthPerScale));
}

}  // namespace brelm
