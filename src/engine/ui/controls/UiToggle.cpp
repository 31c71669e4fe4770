#include "engine/ui/controls/UiToggle.h"

#include "engine/base/ProcessState.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/widgets/UiWidget.h"

namespace engine {
namespace {

struct Toggles {
  List<Ptr<UiToggle>> active;
};
List<Ptr<UiToggle>>& activeToggles() { return processState<Toggles>().active; }

}  // namespace

void UiToggle::onEnable() {
  const List<Ptr<UiToggle>>& active = activeToggles();
  // Another one may have been chosen while this one was away.
  const bool isLate = std::any_of(active.begin(), active.end(), [&](const Ptr<UiToggle>& other) {
    return other && other->group == group && other->value_;
  });
  if (group != 0 && isLate) setValue(false);
  activeToggles().add(this);
}
void UiToggle::onDisable() { activeToggles().remove(this); }

void UiToggle::onClick() {
  if (isActive() && (!value_ || group == 0 || canBeNone)) setValue(!value_);
}

void UiToggle::setValue(bool value) {
  if (value == value_) return;
  value_ = value;
  if (object() && !object()->isAsleep()) show();
  if (value && group != 0 && isActive()) {
    for (const Ptr<UiToggle>& other : List<Ptr<UiToggle>>(activeToggles())) {
      if (other != this && other->group == group) other->setValue(false);
    }
  }
  if (onChange) onChange->call();
}

void UiToggle::show() {
  if (mark) mark->setAlpha(value_ ? 1 : 0);
}

}  // namespace engine
