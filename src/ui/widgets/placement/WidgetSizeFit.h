#pragma once
#include "Ground.h"
#include "engine/scene/Component.h"

namespace engine {
class UiRoot;
class UiWidget;
}  // namespace engine

namespace brelm {

/// Stretches backgrounds over the whole screen and a unit beyond each edge, whenever it is switched on.
class WidgetSizeFit : public Component {
 public:
  List<Ptr<UiWidget>> widgets;
  /// The first there is, unless set.
  Ptr<UiRoot> uiRoot;

  void CalcBgSize() const;
  /// Tells whether it is new. Its size stays for now.
  bool AddWidget(const Ptr<UiWidget>& widget);

  void onEnable() override;
};

}  // namespace brelm
