/*
 * Fills labels from the text table and works out where anchored nodes sit. Preview joins the two:
 * its first call in the process installs them as callbacks of UiLabel and UiAnchor, the latter
 * through a weak reference to that component, and later calls only refit the camera. The sizes it
 * uses start from the active height of the UiRoot on the same object, and the width follows from
 * the device's proportions.
 */
#include "ui/widgets/text/CreateUIScripts.h"

#include <cmath>

#include "engine/base/ProcessState.h"
#include "engine/device/DeviceFacts.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/UiPlace.h"
#include "engine/ui/layout/UiAnchor.h"
#include "engine/ui/text/UiLabel.h"
#include "engine/ui/widgets/UiRoot.h"
#include "schema/tables/texts.h"
#include "tables/TableLoader.h"

namespace brelm {

std::string CreateUIScripts::AutoSetLabelIDCB(int textID, const Ptr<UiLabel>& label) {
  constexpr int kNoText = -10000;
  if (!label) return "";
  // Both 0 and -10000 leave the label alone, so its present text is the answer.
  if (textID != 0 && textID != kNoText) {
    const auto row = TableLoader::Instance()->GetEntry<ResTextList>(textID);
    // The table holds a line break as a backslash and an n, which become one real break here. An
    // id without a row shows up in the label itself.
    label->setText(row ? replaceText(row->text, "\\n", "\n") : concat("[NO Label]", textID));
  }
  return label->text();
}

Vector3 CreateUIScripts::GetAnchorPostion(int side, const Ptr<Transform>& trans, int screenWidth, int screenHeight,
                                          int iphoneXOffset) {
  if (!trans) return {};
  Vector2 place = UiAnchor::position(static_cast<UiAnchor::Side>(side), screenWidth, screenHeight, iphoneXOffset);
  if (const auto anchor = trans->object()->component<UiAnchor>()) {
    const Vector2 screen(static_cast<float>(screenWidth), static_cast<float>(screenHeight));
    const Vector2 way = Vector2::scale(anchor->relativeOffset, screen) + anchor->pixelOffset;
    // The node's own offset is rounded to whole units before it is added: 0.1 of a width of 1136
    // is 113.6 and counts as 114.
    place += Vector2(std::nearbyint(way.x), std::nearbyint(way.y));
  }
  return Vector3(place * UiPlace::atRest(trans.raw()).scale.x);
}

Vector3 CreateUIScripts::GetAnchorPostion(int side, const Ptr<Transform>& trans) const {
  return GetAnchorPostion(side, trans, GetScreenWidth(), GetScreenHeight(), GetIphoneXOffset());
}

int CreateUIScripts::GetScreenHeight() const { return object()->component<UiRoot>()->activeHeight(); }

int CreateUIScripts::ScreenWidthAt(int screenHeight) {
  const DeviceFacts& device = DeviceFacts::current();
  // The 1.0 keeps the division out of integers, where 1920 / 1080 would be 1. At a height of 640
  // that device gives 1137.8, so 1138.
  return truncateTo<int>(std::nearbyint(1.0 * device.screenWidth / device.screenHeight * screenHeight));
}

int CreateUIScripts::GetIphoneXOffset() const {
  constexpr int kNotch = 66;
  return IPHONE_X && DeviceFacts::current().isEditor() ? kNotch : 0;
}

void CreateUIScripts::Preview() {
  struct State {
    bool m_init = false;
  };
  if (!std::exchange(processState<State>().m_init, true)) {
    UiLabel::setTextCallback(&AutoSetLabelIDCB);
    UiAnchor::setPositionCallback(weakly(this, [this](UiAnchor::Side side, const Ptr<Transform>& trans) {
      return GetAnchorPostion(static_cast<int>(side), trans);
    }));
  }
  const auto root = object()->component<UiRoot>();
  // An active height of 1280 over a design height of 640 gives a size of 2.
  object()->componentInChildren<Camera>()->orthographicSize =
      static_cast<float>(root->activeHeight()) / static_cast<float>(root->designHeight());
}

}  // namespace brelm
