#include "ui/models/lists/Brelm3DCenterScaleScrollView.h"

#include "core/tools/BrelmTools/Scene.h"
#include "engine/physics/BoxCollider.h"
#include "engine/scene/Transform.h"
#include "engine/ui/layout/UiGrid.h"
#include "engine/ui/layout/UiScrollView.h"
#include "ui/BrelmUITools.h"
#include "ui/lists/UIScrollAnimationList.h"

namespace brelm {

Brelm3DCenterScaleScrollView::Brelm3DCenterScaleScrollView() = default;
Brelm3DCenterScaleScrollView::~Brelm3DCenterScaleScrollView() = default;

Ptr<Brelm3DCenterScaleScrollView> Brelm3DCenterScaleScrollView::Create(
    const Ptr<Transform>& area, const Ptr<SceneObject>& itemGo, const ItemCallback& initCB, ScrollViewShowType,
    ViewDirection dir, const ItemCallback& onCenter, const ItemCallback& onLastCenter, float scaleValue) {
  constexpr float kUsualCellWidth = 180, kCellShareOfItem = 0.7f;
  const Ptr<Transform> content = BrelmUITools::GetTrans(area, "Grid");
  if (!content) throw InvalidArgument("A carousel needs an area with a node \"Grid\"");
  const Ptr<BoxCollider> box = itemGo->component<BoxCollider>();
  UiGrid& grid = *BrelmTools::GetOrAddComponent<UiGrid>(content->object());
  grid.pivot = UiWidget::Pivot::Center;
  grid.arrangement = dir == ViewDirection::Horizontal ? UiGrid::Arrangement::Horizontal : UiGrid::Arrangement::Vertical;
  grid.cellWidth = box ? box->size.x * kCellShareOfItem : kUsualCellWidth;

  const auto carousel = area->object()->addComponent<Brelm3DCenterScaleScrollView>();
  carousel->m_data = {itemGo, initCB, onCenter, onLastCenter};
  carousel->Init(area, dir, scaleValue);
  return carousel;
}

void Brelm3DCenterScaleScrollView::Init(const Ptr<Transform>& area, ViewDirection dir, float scaleValue) {
  if (const Ptr<UiScrollView> scroll = area->object()->component<UiScrollView>())
    scroll->movement =
        dir == ViewDirection::Horizontal ? UiScrollView::Movement::Horizontal : UiScrollView::Movement::Vertical;
  if (!TakeArea(area)) return;
  scrollAni = BrelmTools::GetOrAddComponent<UIScrollAnimationList>(area->object());
  scrollAni->scaleValue = scaleValue;
  scrollAni->mItem = m_data.m_itemGo;
  scrollAni->grid = area->object()->component<UiGrid>();
  scrollAni->OnInit(m_data.m_initCB, m_data.m_oncenterCB, m_data.m_lastOncenterCB);
  InitLayer();
}

void Brelm3DCenterScaleScrollView::OnRefresh(int count) { scrollAni->OnRefresh(count, -1); }

void Brelm3DCenterScaleScrollView::JumpToCenter(int index) { scrollAni->JumpToCenter(index); }

}  // namespace brelm
