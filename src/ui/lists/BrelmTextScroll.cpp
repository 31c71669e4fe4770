#include "ui/lists/BrelmTextScroll.h"

#include "core/tools/BrelmTools/Scene.h"
#include "engine/physics/BoxCollider.h"
#include "engine/ui/layout/UiDragScrollView.h"
#include "engine/ui/layout/UiScrollView.h"
#include "engine/ui/widgets/UiPanel.h"
#include "ui/BrelmUITools.h"

namespace brelm {

Ptr<BrelmTextScroll> BrelmTextScroll::InitScrollViewContent(const Ptr<SceneObject>& area,
                                                            const Ptr<Transform>& content) {
  const auto scroll = BrelmTools::GetOrAddComponent<BrelmTextScroll>(area);
  scroll->Init(content);
  return scroll;
}

void BrelmTextScroll::Init(const Ptr<Transform>& content) {
  try {
    // A text that is set up again begins where it did.
    RefreshPos();
    SetUp(content);
  } catch (const std::exception& error) {
    if (!object()) Log::error("BrelmTextScrollView is attaching no gameObject!");
    Log::error(error.what());
  }
}

void BrelmTextScroll::SetUp(const Ptr<Transform>& content) {
  constexpr int kDepth = 101;
  m_scrollviewRoot = transform();
  if (content->parent() != transform()) content->setParent(transform());

  m_panel = BrelmTools::GetOrAddComponent<UiPanel>(object());
  m_panel->depth = kDepth;
  if (const auto area = object()->component<BoxCollider>()) {
    m_panel->clip = UiPanel::Clip::Soft;
    m_panel->baseRegion = {0, 0, area->size.x, area->size.y};
    m_panel->keepsSoftEdgeFree = false;
    area->setEnabled(false);
  }
  m_panel->softness = {};

  const auto view = BrelmTools::GetOrAddComponent<UiScrollView>(object());
  view->movement = UiScrollView::Movement::Vertical;
  BrelmTools::GetOrAddComponent<UiDragScrollView>(content->object())->scrollView = view;

  // So that the widgets find their new panel.
  BrelmUITools::SetActive(object(), false);
  BrelmUITools::SetActive(object(), true);
  m_startPos = transform()->localPosition();
  m_panelOff = m_panel->clipOffset.y;
}

void BrelmTextScroll::RefreshPos() {
  if (!m_panel) return;
  if (const auto view = object()->component<UiScrollView>()) view->stop();
  transform()->setLocalPosition(m_startPos);
  m_panel->clipOffset.y = m_panelOff;
}

}  // namespace brelm
