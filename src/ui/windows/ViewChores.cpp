/*
 * Finds a component on a node and changes it, directly or through BrelmUITools, without keeping
 * state of its own. The local templates do the finding: onNode looks at the node alone, onOrBelow
 * goes on to what lies below it, and both answer null for a null node. Which of them a chore uses
 * decides whether a widget on a child is reached, so swapping them changes what callers see.
 */
#include "ui/windows/ViewChores.h"

#include "engine/data/Cipher.h"
#include "engine/physics/Collider.h"
#include "engine/ui/controls/UiInputField.h"
#include "engine/ui/controls/UiSlider.h"
#include "engine/ui/layout/UiAnchor.h"
#include "engine/ui/text/UiLabel.h"
#include "engine/ui/widgets/UiSprite.h"
#include "engine/ui/widgets/UiTexture.h"
#include "ui/BrelmUITools.h"

namespace brelm {
namespace {

/// Just above what counts as not there.
constexpr float kHiddenAlpha = 0.0015f;

template <class T>
Ptr<T> onNode(const Ptr<Transform>& trans) {
  return trans ? trans->object()->component<T>() : nullptr;
}

template <class T>
Ptr<T> onOrBelow(const Ptr<Transform>& trans) {
  const Ptr<T> own = onNode<T>(trans);
  // The condition groups as own or no node, so a null node gives back null and is not followed any
  // further.
  return own || !trans ? own : trans->object()->componentInChildren<T>();
}

template <class Picture>
void fillPicture(const Ptr<Transform>& trans, float amount, bool mustActive) {
  // With mustActive, a node that is switched off keeps its old fill amount.
  if (!trans || (mustActive && !trans->object()->isActive())) return;
  if (const Ptr<Picture> picture = onOrBelow<Picture>(trans)) picture->setFillAmount(amount);
}

void switchColliders(const Ptr<Transform>& trans, bool inChildren, bool enabled) {
  // A null node takes the else branch even with inChildren; onNode answers null there, and nothing
  // happens.
  if (trans && inChildren) {
    for (const Ptr<Collider>& collider : trans->object()->componentsInChildren<Collider>())
      collider->setEnabled(enabled);
  } else if (const Ptr<Collider> collider = onNode<Collider>(trans)) {
    collider->setEnabled(enabled);
  }
}

}  // namespace

void ViewChores::SetUntouchable(const Node& trans, bool inchild) { switchColliders(trans, inchild, false); }
void ViewChores::Settouched(const Node& trans, bool inchild) { switchColliders(trans, inchild, true); }

// ---- Showing

void ViewChores::SetActive(const Node& trans, bool isActive, bool includeChild) {
  BrelmUITools::SetActive(trans, isActive, includeChild);
}

void ViewChores::Show(const Node& trans, bool isActive, bool includeChild) {
  BrelmUITools::Show(trans, isActive, includeChild);
}

void ViewChores::ShowByAlpha(const Node& trans, bool isActive) {
  // Showing sets full opacity, not the alpha from before the hiding.
  BrelmUITools::SetWidgetAlpha(onNode<UiWidget>(trans), isActive ? 1 : kHiddenAlpha);
}

void ViewChores::ShowChild(const Node& parent, const std::string& contain_name, bool show_or_hide) {
  if (!parent) return;
  for (const Node& child : parent->children()) {
    // Comparing the match with the flag switches every child one way or the other: for "tab" and
    // true, "tab1" goes on and "bg" off, and for false the reverse. An empty contain_name is found
    // in each name.
    if (child) SetActive(child, (child->object()->name().find(contain_name) != std::string::npos) == show_or_hide);
  }
}

void ViewChores::ShowChild(const Node& parent, const Node& childTrans, bool show_or_hide, const Node& except) {
  if (!parent) return;
  for (const Node& child : parent->children()) {
    // The child given as except keeps its state, unless it is childTrans itself. With a null
    // childTrans and true, the other children are all switched off.
    if (child == childTrans || child != except) SetActive(child, (child == childTrans) == show_or_hide);
  }
}

// ---- What widgets show

void ViewChores::SetLabel(const Node& trans, const std::string& txt) { BrelmUITools::SetLabel(trans, txt); }

bool ViewChores::LoadUISpriteNew(const Node& trans, const std::string& iconName, const std::string& atlasName,
                                 bool prefectSize) {
  return BrelmUITools::LoadUISpriteNew(trans, iconName, atlasName, prefectSize);
}

void ViewChores::LoadUITexture(const Node& trans, const std::string& iconName, bool prefectSize,
                               const Delegate<void()>& callback, JobPriority priority) {
  BrelmUITools::LoadUITexture(trans, iconName, prefectSize, callback, priority);
}

void ViewChores::SetFillSprite(const Node& trans, float fillValue, bool mustActive) {
  fillPicture<UiSprite>(trans, fillValue, mustActive);
}
void ViewChores::SetFillTexture(const Node& trans, float fillValue, bool mustActive) {
  fillPicture<UiTexture>(trans, fillValue, mustActive);
}

void ViewChores::SetProgressBar(const Node& trans, float value) {
  const Ptr<UiProgressBar> bar = onOrBelow<UiProgressBar>(trans);
  // Only a node that lacks a bar is reported; a null one passes silently. SetSlider does not look
  // below the node and logs nothing here.
  if (trans && !bar) Log::error("There is no progress bar in " + trans->object()->name());
  BrelmUITools::SetSlider(bar, value);
}

void ViewChores::SetSlider(const Node& trans, float value) {
  BrelmUITools::SetSlider(onNode<UiProgressBar>(trans), value);
}

// ---- Colours

void ViewChores::SetSpriteAlpha(const Node& trans, float alpha) {
  // Looks below the node too, unlike SetSpriteColor. An alpha of 51 becomes 0.2.
  BrelmUITools::SetWidgetAlpha(onOrBelow<UiSprite>(trans), alpha / 255);
}

void ViewChores::SetSpriteColor(const Node& trans, float r, float g, float b) {
  // The alpha goes to 1 as well, so a half-transparent widget turns opaque.
  BrelmUITools::SetWidgetColor(onNode<UiWidget>(trans), r / 255, g / 255, b / 255, 1);
}

void ViewChores::SetColor(const Node& trans, const std::string& colorStr, bool includeChildren) {
  // A null node goes this way even with includeChildren, so the loop below can rely on trans.
  if (!trans || !includeChildren) return BrelmUITools::SetWidgetColorByStr(onNode<UiWidget>(trans), colorStr);
  for (const Ptr<UiWidget>& widget : trans->object()->componentsInChildren<UiWidget>(true))
    BrelmUITools::SetWidgetColorByStr(widget, colorStr);
}

std::string ViewChores::GetColor(const Node& trans, bool isUpper) {
  const Ptr<UiWidget> widget = onNode<UiWidget>(trans);
  if (!widget) return "";
  const Color& color = widget->color();
  std::string bytes;
  // The cast cuts off the fraction: 0.5 gives 127.5, then 127, which is "7f". Clamping comes first
  // so that each channel fits a byte; 1.2 counts as 1 and gives "ff".
  for (const float channel : {color.r, color.g, color.b, color.a})
    bytes += static_cast<char>(static_cast<int>(clamp01(channel) * 255));
  return isUpper ? upperText(Cipher::hex(bytes)) : Cipher::hex(bytes);
}

void ViewChores::SetLabelGradientByColorStr(const Node& trans, const std::string& topColor,
                                            const std::string& bottomColor) {
  BrelmUITools::SetLabelGradientColorByStr(onNode<UiLabel>(trans), topColor, bottomColor);
}

// ---- Places

void ViewChores::SetPosRotationAndScale(const Node& trans, float posX, float posY, float posZ, float RotX, float RotY,
                                        float RotZ, float scale) {
  if (!trans) return;
  trans->setLocalPosition({posX, posY, posZ});
  trans->setLocalEulerAngles({RotX, RotY, RotZ});
  // One factor serves all three axes. Like the position and the angles, it is relative to the
  // parent.
  trans->setLocalScale(Vector3::one * scale);
}

void ViewChores::SetItemsCentered(const Node& parentTrans, float itemInterval, int itemNum, int dir,
                                  const Delegate<void(int, const Node&)>& cb) {
  if (!parentTrans) return;
  const List<Node> children = parentTrans->children();
  for (int i = 0; i < children.count(); ++i) {
    const bool isUsed = i < itemNum && children[i];
    // Shifts the row back by half its length, so that its middle lies on the parent: 3 items at an
    // interval of 100 go to -100, 0 and 100, and 4 go to -150, -50, 50 and 150. The length follows
    // itemNum even when there are fewer children, so 5 items with 3 children fill only -200, -100
    // and 0.
    const float way = (static_cast<float>(i) + (1 - static_cast<float>(itemNum)) * 0.5f) * itemInterval;
    // The sign turns for a column because y grows upwards: the first of those 3 items gets y 100
    // and stands at the top.
    if (isUsed) children[i]->setLocalPosition(dir == 0 ? Vector3(way, 0, 0) : Vector3(0, -way, 0));
    SetActive(children[i], isUsed);
    // Called last, once the child is placed and switched on, so the callback can still change
    // both. Children beyond itemNum do not get a call.
    if (isUsed && cb) cb(i, children[i]);
  }
}

void ViewChores::ScrollViewAnthorForceUpdate(const Node& trans) {
  // Runs the anchor's update within this call, so its result is there when the caller goes on.
  if (const Ptr<UiAnchor> anchor = onNode<UiAnchor>(trans)) anchor->update();
}

// ---- Input fields

Ptr<UiCallbacks::Entry> ViewChores::AddUIInputChangeCB(const Ptr<UiInputField>& input, const Delegate<void()>& cb,
                                                       bool oneShot) {
  if (!input) return nullptr;
  // The list is made when the first callback arrives. Without an input field there is no entry, so
  // callers must be ready for null.
  if (!input->onChange) input->onChange = make<UiCallbacks>();
  return input->onChange->add(cb, oneShot);
}

Ptr<UiCallbacks::Entry> ViewChores::AddUIInputSubmitCB(const Ptr<UiInputField>& input, const Delegate<void()>& cb,
                                                       bool oneShot) {
  if (!input) return nullptr;
  if (!input->onSubmitted) input->onSubmitted = make<UiCallbacks>();
  return input->onSubmitted->add(cb, oneShot);
}

void ViewChores::RemoveUIInputChangeCB(const Ptr<UiInputField>& input, const Delegate<void()>& cb) {
  // Without a list there is nothing to remove, and none is made for it.
  if (input && input->onChange) input->onChange->remove(cb);
}

void ViewChores::RemoveUIInputSubmitCB(const Ptr<UiInputField>& input, const Delegate<void()>& cb) {
  if (input && input->onSubmitted) input->onSubmitted->remove(cb);
}

}  // namespace brelm
