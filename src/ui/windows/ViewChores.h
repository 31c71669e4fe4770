#pragma once
#include "engine/scene/Component.h"
#include "engine/ui/controls/UiCallbacks.h"
#include "resources/ResourceTypes.h"

namespace engine {
class UiInputField;
}

namespace brelm {

/// The small things that every view does with its widgets, and that need no view. A node that is none is passed over.
class ViewChores : public Component {
 public:
  using Node = Ptr<Transform>;

  // ---- Touching: the node's collider, or those of its whole tree
  static void SetUntouchable(const Node& trans, bool inchild);
  static void Settouched(const Node& trans, bool inchild);

  // ---- Showing
  static void SetActive(const Node& trans, bool isActive, bool includeChild = true);
  /// Hiding parks the node out of sight.
  static void Show(const Node& trans, bool isActive, bool includeChild = true);
  /// A widget that is hidden so can still be touched.
  static void ShowByAlpha(const Node& trans, bool isActive);
  /// The children with that in their names, or that one child, are switched this way and the others the other way.
  static void ShowChild(const Node& parent, const std::string& contain_name, bool show_or_hide);
  static void ShowChild(const Node& parent, const Node& childTrans, bool show_or_hide, const Node& except);

  // ---- What widgets show
  static void SetLabel(const Node& trans, const std::string& txt);
  static void SetLabel(const Node& trans, int number) { SetLabel(trans, concat(number)); }
  static bool LoadUISpriteNew(const Node& trans, const std::string& iconName, const std::string& atlasName,
                              bool prefectSize = false);
  static void LoadUITexture(const Node& trans, const std::string& iconName, bool prefectSize = false,
                            const Delegate<void()>& callback = nullptr, JobPriority priority = JobPriority::UI_Normal);
  /// Of the picture on the node, or the first below it.
  static void SetFillSprite(const Node& trans, float fillValue, bool mustActive = false);
  static void SetFillTexture(const Node& trans, float fillValue, bool mustActive = false);
  static void SetProgressBar(const Node& trans, float value);
  static void SetSlider(const Node& trans, float value);

  // ---- Colours: channels from 0 to 255, texts as in HTML. One that cannot be read changes nothing.
  static void SetSpriteAlpha(const Node& trans, float alpha);
  static void SetSpriteColor(const Node& trans, float r, float g, float b);
  static void SetColor(const Node& trans, const std::string& colorStr, bool includeChildren = false);
  /// "ff0000ff"; empty without a widget.
  static std::string GetColor(const Node& trans, bool isUpper = false);
  static void SetLabelGradientByColorStr(const Node& trans, const std::string& topColor,
                                         const std::string& bottomColor);

  // ---- Places
  static void SetPosRotationAndScale(const Node& trans, float posX, float posY, float posZ, float RotX, float RotY,
                                     float RotZ, float scale);
  /// Lines so many children up around the parent, across for `dir` 0 and downwards otherwise, and hides the rest.
  static void SetItemsCentered(const Node& parentTrans, float itemInterval, int itemNum, int dir = 0,
                               const Delegate<void(int index, const Node& child)>& cb = nullptr);
  static void ScrollViewAnthorForceUpdate(const Node& trans);

  // ---- Input fields
  static Ptr<UiCallbacks::Entry> AddUIInputChangeCB(const Ptr<UiInputField>& input, const Delegate<void()>& cb,
                                                    bool oneShot = false);
  static Ptr<UiCallbacks::Entry> AddUIInputSubmitCB(const Ptr<UiInputField>& input, const Delegate<void()>& cb,
                                                    bool oneShot = false);
  static void RemoveUIInputChangeCB(const Ptr<UiInputField>& input, const Delegate<void()>& cb);
  static void RemoveUIInputSubmitCB(const Ptr<UiInputField>& input, const Delegate<void()>& cb);

  /// A chore as a method, for those that scripts call on a view.
  template <auto chore, class... A>
  void AsMethod(A... arguments) {
    chore(arguments...);
  }
};

}  // namespace brelm
