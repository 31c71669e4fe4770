#pragma once
#include "Ground.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"

namespace engine {
class UiLabel;
}

namespace brelm {

/// Gives labels the texts of their ids. On the root of the interface it also measures the screen for the tools that
/// make templates, where no window manager runs.
class CreateUIScripts : public Component {
 public:
  /// The editor pretends to have a notch.
  bool IPHONE_X = false;

  /// Sets the label's text, unless the id stands for none, and answers with what the label says then.
  static std::string AutoSetLabelIDCB(int textID, const Ptr<UiLabel>& label);

  /// The way in the world from the middle of the screen to one of `UiAnchor::Side`, with the node's own offsets.
  static Vector3 GetAnchorPostion(int side, const Ptr<Transform>& trans, int screenWidth, int screenHeight,
                                  int iphoneXOffset);
  Vector3 GetAnchorPostion(int side, const Ptr<Transform>& trans) const;
  /// In the units of the interface.
  int GetScreenWidth() const { return ScreenWidthAt(GetScreenHeight()); }
  static int ScreenWidthAt(int screenHeight);
  int GetScreenHeight() const;
  int GetIphoneXOffset() const;
  /// For those tools, whenever they draw: fits the camera below it to the screen. The first one of the process also
  /// takes over the texts of labels and the places of anchors.
  void Preview();
};

}  // namespace brelm
