#include "ui/widgets/placement/WidgetSizeFit.h"

#include "engine/device/DeviceFacts.h"
#include "engine/ui/widgets/UiRoot.h"
#include "engine/ui/widgets/UiWidget.h"

namespace brelm {

void WidgetSizeFit::onEnable() {
  if (!uiRoot && !UiRoot::all().empty()) uiRoot = UiRoot::all()[0];
  CalcBgSize();
}

void WidgetSizeFit::CalcBgSize() const {
  constexpr int kBleed = 2;
  const DeviceFacts& device = DeviceFacts::current();
  if (!uiRoot || device.screenHeight <= 0) return;
  const int height = uiRoot->activeHeight();
  const int width = (height * device.screenWidth + device.screenHeight - 1) / device.screenHeight;
  for (const auto& widget : widgets) {
    if (widget) widget->setSize(width + kBleed, height + kBleed);
  }
}

bool WidgetSizeFit::AddWidget(const Ptr<UiWidget>& widget) {
  if (widgets.contains(widget)) return false;
  widgets.add(widget);
  return true;
}

}  // namespace brelm
