#include "ui/widgets/tabs/BrelmUIButton.h"

#include "core/tools/BrelmTools/Scene.h"
#include "engine/physics/BoxCollider.h"
#include "engine/ui/controls/UiButton.h"
#include "engine/ui/widgets/UiWidget.h"
#include "ui/events/UIBrEventTigger.h"

namespace brelm {

void BrelmUIButton::Equip() {
  BrelmTools::GetOrAddComponent<UIBrEventTigger>(object());
  CalcBoxSize(*BrelmTools::GetOrAddComponent<BoxCollider>(object()));
  if (m_needScale) {
    BrelmTools::GetOrAddComponent<UiButton>(object());
  } else {
    destroyNow(object()->component<UiButton>());
  }
}

void BrelmUIButton::CalcBoxSize(BoxCollider& box) const {
  const auto widgets = object()->componentsInChildren<UiWidget>();
  if (!widgets.empty()) box.size = {};
  for (const auto& widget : widgets) box.size = Vector3::max(box.size, Vector3(widget->localRect().size()));
}

}  // namespace brelm
