/*
 * Lays out a row of segments and shows as many as there are health points. InitMaxHp has to come
 * first, because it fills the list that SetHp switches on and off and that Clean destroys.
 */
#include "ui/hud/AbsoluteHpBar.h"

#include <utility>

#include "core/tools/BrelmTools/Scene.h"
#include "engine/ui/widgets/UiSprite.h"

namespace brelm {

AbsoluteHpBar::AbsoluteHpBar(const Ptr<Transform>& parent, const Ptr<Transform>& cell, int width)
    : m_hpParent(parent), m_hpCell(cell), totalWidth(static_cast<float>(width)) {}

void AbsoluteHpBar::InitMaxHp(int maxHp) {
  constexpr int kMostWithWideGaps = 10;
  const float gap = maxHp <= kMostWithWideGaps ? 2 : 1, count = static_cast<float>(maxHp);
  m_cellGoList.clear();
  for (int i = 0; i < maxHp; ++i) {
    // For a width of 88 and 10 points the gap is 2 and a segment is (88 - 18) / 10 = 7 wide. For
    // 20 points it is 3.45: the sprite gets 3, but the offsets use the unrounded value, so the
    // error does not add up along the row. With 0 points the loop never gets here to divide.
    const float width = (totalWidth - gap * (count - 1)) / count;
    const auto cell =
        i < m_hpParent->childCount() ? m_hpParent->child(i)->object() : m_hpCell->object()->clone(m_hpParent);
    if (const Ptr<UiSprite> sprite = cell->component<UiSprite>()) sprite->setWidth(static_cast<int>(width));
    BrelmTools::SetParent(cell->transform(), m_hpParent, {(width + gap) * static_cast<float>(i), 0, 0});
    m_cellGoList.add(cell);
  }
  for (int i = 0; i < m_hpParent->childCount(); ++i) BrelmTools::SetActive(m_hpParent->child(i), i < maxHp);
}

void AbsoluteHpBar::SetHp(int hp) {
  // A value of 0 or less hides the whole row, and one above the maximum shows all of it.
  for (int i = 0; i < m_cellGoList.count(); ++i) BrelmTools::SetActive(m_cellGoList[i], i < hp);
}

void AbsoluteHpBar::Clean() {
  for (const Ptr<SceneObject>& cell : std::exchange(m_cellGoList, {})) {
    // It would be the parent's child until the frame ends, and be taken for a segment again.
    if (cell) cell->transform()->setParent(nullptr);
    destroy(cell);
  }
}

}  // namespace brelm
