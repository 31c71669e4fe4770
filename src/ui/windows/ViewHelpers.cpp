/*
 * Carries out what a view asks of its widgets: greying, showing, filling, colouring, placing and
 * input callbacks. Components are found through onNode, which looks at the node alone, or
 * onOrBelow, which goes on to its children when the node has none. Overloads that take a name
 * first turn it into a node with GetTrans. Greying keeps state between calls: widget colours go
 * into m_grayWidgetDic, while a label's effect colour and gradient are saved on the label itself,
 * and SetTransGray brings both back when called with gray false.
 */
#include "engine/data/Cipher.h"
#include "engine/physics/Collider.h"
#include "engine/ui/controls/UiInputField.h"
#include "engine/ui/controls/UiSlider.h"
#include "engine/ui/layout/UiAnchor.h"
#include "engine/ui/text/UiLabel.h"
#include "engine/ui/widgets/UiSprite.h"
#include "engine/ui/widgets/UiTexture.h"
#include "ui/BrelmUITools.h"
#include "ui/windows/BaseUIViewComponent.h"

/// The small chores that every view does with its widgets.
namespace brelm {
namespace {

// kGrayEffect is also the mark of a grey label: GrayTree saves nothing from a label that has it,
// and RestoreTree touches only labels that have it.
constexpr Color kGrayEffect = Color::fromBytes(24, 24, 24), kGrayText = Color::fromBytes(161, 161, 161);
/// Just above what counts as not there.
constexpr float kHiddenAlpha = 0.0015f;

template <class T>
Ptr<T> onNode(const Ptr<Transform>& trans) {
  return trans ? trans->object()->component<T>() : nullptr;
}

template <class T>
Ptr<T> onOrBelow(const Ptr<Transform>& trans) {
  const Ptr<T> own = onNode<T>(trans);
  return own || !trans ? own : trans->object()->componentInChildren<T>();
}

template <class Picture>
void fillPicture(const Ptr<Transform>& trans, float amount, bool mustActive) {
  if (!trans || (mustActive && !trans->object()->isActive())) return;
  if (const Ptr<Picture> picture = onOrBelow<Picture>(trans)) picture->setFillAmount(amount);
}

void switchColliders(const Ptr<Transform>& trans, bool inChildren, bool enabled) {
  // A null node takes the second branch even with inChildren set, and onNode then gives null.
  if (trans && inChildren) {
    for (const Ptr<Collider>& collider : trans->object()->componentsInChildren<Collider>())
      collider->setEnabled(enabled);
  } else if (const Ptr<Collider> collider = onNode<Collider>(trans)) {
    collider->setEnabled(enabled);
  }
}

}  // namespace

// ---- Grey

void BaseUIViewComponent::SetGray(const std::string& transName, bool gray, bool Untouched, float colorSet) {
  SetGray(GetTrans(transName), gray, Untouched, colorSet);
}

void BaseUIViewComponent::SetGray(const Node& trans, bool gray, bool Untouched, float colorSet) {
  SetTransGray(trans, gray, Untouched, colorSet);
}

void BaseUIViewComponent::SetTransGray(const Node& trans, bool gray, bool Untouched, float colorSet) {
  if (!trans) return;
  // These are greyed even when the node itself is switched off, while GrayTree passes over widgets
  // that are.
  for (const Ptr<UiWidget>& widget : trans->object()->components<UiWidget>()) GrayWidget(widget, gray, colorSet);
  gray ? GrayTree(trans, Untouched, colorSet) : RestoreTree(trans);
  // The collider goes off only when both flags are set. Any other call turns it on, so greying
  // with Untouched false also enables a collider that was off before.
  switchColliders(trans, false, !(gray && Untouched));
}

void BaseUIViewComponent::GrayTree(const Node& trans, bool untouchable, float colorSet) {
  const Ptr<UiLabel> first = trans->object()->componentInChildren<UiLabel>();
  // Only a label that isn't grey yet is saved; a second greying would otherwise save kGrayEffect
  // as the colour to go back to.
  if (first && first->effectColor() != kGrayEffect) {
    first->savedEffectColor = first->effectColor();
    first->savedHasGradient = first->hasGradient();
    first->setEffectColor(kGrayEffect);
    first->setHasGradient(false);
  }
  for (const Ptr<UiWidget>& widget : trans->object()->componentsInChildren<UiWidget>(true)) {
    if (!widget->object()->activeSelf()) continue;
    // Every other label is the first of its own tree.
    const bool hasOwnTurn = as<UiLabel>(widget) && widget != first && widget->transform() != trans &&
                            widget->object()->name() != "_colorText";
    // A later label goes back through SetTransGray, which also greys its effect colour and sets
    // its collider. The comparison with trans ends the recursion: once the label's own node is
    // trans, its widget goes to GrayWidget. A later label named _colorText goes there too, so its
    // effect colour and gradient stay as they are.
    hasOwnTurn ? SetTransGray(widget->transform(), true, untouchable, colorSet) : GrayWidget(widget, true, colorSet);
  }
}

void BaseUIViewComponent::RestoreTree(const Node& trans) {
  for (const Ptr<UiLabel>& label : trans->object()->componentsInChildren<UiLabel>(true)) {
    // One that was never grey has saved nothing.
    if (label->effectColor() != kGrayEffect) continue;
    label->setEffectColor(label->savedEffectColor);
    label->setHasGradient(label->savedHasGradient);
  }
  // Unlike GrayTree this doesn't pass over switched-off widgets, as one may have been greyed
  // before it was switched off. The 0 is never read, because GrayWidget returns earlier when gray
  // is false.
  for (const Ptr<UiWidget>& widget : trans->object()->componentsInChildren<UiWidget>(true))
    GrayWidget(widget, false, 0);
}

void BaseUIViewComponent::GrayWidget(const Ptr<UiWidget>& widget, bool gray, float colorSet) {
  // Without this check a second greying would store the grey as the widget's real colour.
  if (widget->isGray == gray) return;
  // NOGRAY anywhere in the name keeps a widget out, unless m_grayWidgetDic holds a colour that
  // must still be given back.
  if (!m_grayWidgetDic.contains(widget) && widget->object()->name().find("NOGRAY") != std::string::npos) return;
  widget->isGray = gray;
  if (!gray) {
    // White is the fallback for a widget that is marked grey but has no colour in m_grayWidgetDic.
    widget->setColor(m_grayWidgetDic.valueOr(widget, Color::white));
    m_grayWidgetDic.remove(widget);
    return;
  }
  m_grayWidgetDic.add(widget, widget->color());
  const Ptr<UiLabel> label = as<UiLabel>(widget);
  if (label && label->bitmapFont()) label->symbolStyle = UiLabel::SymbolStyle::Colored;
  // colorSet runs from 0 for black to 255 for white, so 51 gives 0.2 on each channel. A label
  // without a bitmap font ignores it and takes kGrayText.
  const float level = colorSet / 255;
  widget->setColor(label && !label->bitmapFont() ? kGrayText : Color(level, level, level));
}

void BaseUIViewComponent::SetUntouchable(const Node& trans, bool inchild) { switchColliders(trans, inchild, false); }
void BaseUIViewComponent::Settouched(const Node& trans, bool inchild) { switchColliders(trans, inchild, true); }

// ---- Showing

void BaseUIViewComponent::SetActive(const std::string& transName, bool isActive, bool includeChild) {
  SetActive(GetTrans(transName), isActive, includeChild);
}
void BaseUIViewComponent::SetActive(const Node& trans, bool isActive, bool includeChild) {
  BrelmUITools::SetActive(trans, isActive, includeChild);
}

void BaseUIViewComponent::Show(const std::string& transName, bool isActive, bool includeChild) {
  Show(GetTrans(transName), isActive, includeChild);
}
void BaseUIViewComponent::Show(const Node& trans, bool isActive, bool includeChild) {
  BrelmUITools::Show(trans, isActive, includeChild);
}

void BaseUIViewComponent::ShowByAlpha(const Node& trans, bool isActive) {
  BrelmUITools::SetWidgetAlpha(onNode<UiWidget>(trans), isActive ? 1 : kHiddenAlpha);
}

void BaseUIViewComponent::ShowChild(const Node& parent, const std::string& contain_name, bool show_or_hide) {
  if (!parent) return;
  for (const Node& child : parent->children()) {
    // With show_or_hide true the matching children go on and the rest off; false swaps the two.
    // For children tab_1, tab_2 and bg and the text tab, true leaves both tabs on, and false
    // leaves only bg.
    if (child) SetActive(child, (child->object()->name().find(contain_name) != std::string::npos) == show_or_hide);
  }
}

void BaseUIViewComponent::ShowChild(const Node& parent, const Node& childTrans, bool show_or_hide, const Node& except) {
  if (!parent) return;
  for (const Node& child : parent->children()) {
    // Children other than childTrans get the opposite state, and except keeps the one it has. If
    // both are the same child, childTrans wins.
    if (child == childTrans || child != except) SetActive(child, (child == childTrans) == show_or_hide);
  }
}

// ---- What widgets show

void BaseUIViewComponent::SetLabel(const std::string& transName, const std::string& text) {
  SetLabel(GetTrans(transName), text);
}
void BaseUIViewComponent::SetLabel(const Node& trans, const std::string& txt) { BrelmUITools::SetLabel(trans, txt); }

bool BaseUIViewComponent::LoadUISpriteNew(const Node& trans, const std::string& iconName, const std::string& atlasName,
                                          bool prefectSize) {
  return BrelmUITools::LoadUISpriteNew(trans, iconName, atlasName, prefectSize);
}

void BaseUIViewComponent::LoadUITexture(const Node& trans, const std::string& iconName, bool prefectSize,
                                        const Delegate<void()>& callback, JobPriority priority) {
  BrelmUITools::LoadUITexture(trans, iconName, prefectSize, callback, priority);
}

void BaseUIViewComponent::SetFillSprite(const Node& trans, float fillValue, bool mustActive) {
  fillPicture<UiSprite>(trans, fillValue, mustActive);
}
void BaseUIViewComponent::SetFillTexture(const Node& trans, float fillValue, bool mustActive) {
  fillPicture<UiTexture>(trans, fillValue, mustActive);
}

void BaseUIViewComponent::SetProgressBar(const Node& trans, float value) {
  const Ptr<UiProgressBar> bar = onOrBelow<UiProgressBar>(trans);
  // SetSlider looks at the node alone and stays silent; here the children are searched too and a
  // missing bar is reported, though not for a null node.
  if (trans && !bar) Log::error("There is no progress bar in " + trans->object()->name());
  BrelmUITools::SetSlider(bar, value);
}

void BaseUIViewComponent::SetSlider(const Node& trans, float value) {
  BrelmUITools::SetSlider(onNode<UiProgressBar>(trans), value);
}

// ---- Colours

void BaseUIViewComponent::SetSpriteAlpha(const Node& trans, float alpha) {
  BrelmUITools::SetWidgetAlpha(onOrBelow<UiSprite>(trans), alpha / 255);
}

void BaseUIViewComponent::SetSpriteColor(const Node& trans, float r, float g, float b) {
  BrelmUITools::SetWidgetColor(onNode<UiWidget>(trans), r / 255, g / 255, b / 255, 1);
}

void BaseUIViewComponent::SetColor(const Node& trans, const std::string& colorStr, bool includeChildren) {
  if (!trans || !includeChildren) return BrelmUITools::SetWidgetColorByStr(onNode<UiWidget>(trans), colorStr);
  for (const Ptr<UiWidget>& widget : trans->object()->componentsInChildren<UiWidget>(true))
    BrelmUITools::SetWidgetColorByStr(widget, colorStr);
}

std::string BaseUIViewComponent::GetColor(const Node& trans, bool isUpper) {
  const Ptr<UiWidget> widget = onNode<UiWidget>(trans);
  if (!widget) return "";
  const Color& color = widget->color();
  std::string bytes;
  // Clamping keeps each product within one byte, and the cast cuts off the fraction: 1, 0.5, 0, 1
  // become 255, 127, 0, 255 and give ff7f00ff, or FF7F00FF with isUpper.
  for (const float channel : {color.r, color.g, color.b, color.a})
    bytes += static_cast<char>(static_cast<int>(clamp01(channel) * 255));
  return isUpper ? upperText(Cipher::hex(bytes)) : Cipher::hex(bytes);
}

void BaseUIViewComponent::SetLabelGradientByColorStr(const Node& trans, const std::string& topColor,
                                                     const std::string& bottomColor) {
  BrelmUITools::SetLabelGradientColorByStr(onNode<UiLabel>(trans), topColor, bottomColor);
}

// ---- Places

void BaseUIViewComponent::SetPosRotationAndScale(const Node& trans, float posX, float posY, float posZ, float RotX,
                                                 float RotY, float RotZ, float scale) {
  if (!trans) return;
  trans->setLocalPosition({posX, posY, posZ});
  trans->setLocalEulerAngles({RotX, RotY, RotZ});
  trans->setLocalScale(Vector3::one * scale);
}

void BaseUIViewComponent::SetItemsCentered(const Node& parentTrans, float itemInterval, int itemNum, int dir,
                                           const Delegate<void(int, const Node&)>& cb) {
  if (!parentTrans) return;
  const List<Node> children = parentTrans->children();
  for (int i = 0; i < children.count(); ++i) {
    const bool isUsed = i < itemNum && children[i];
    // Offsets spread evenly about 0: with itemInterval 100, three items get -100, 0 and 100, and
    // four get -150, -50, 50 and 150. The row is centred for itemNum even when there are fewer
    // children.
    const float way = (static_cast<float>(i) + (1 - static_cast<float>(itemNum)) * 0.5f) * itemInterval;
    // Down the y axis the sign turns, which puts the first item at the top for a positive
    // interval.
    if (isUsed) children[i]->setLocalPosition(dir == 0 ? Vector3(way, 0, 0) : Vector3(0, -way, 0));
    SetActive(children[i], isUsed);
    if (isUsed && cb) cb(i, children[i]);
  }
}

void BaseUIViewComponent::ScrollViewAnthorForceUpdate(const Node& trans) {
  if (const Ptr<UiAnchor> anchor = onNode<UiAnchor>(trans)) anchor->update();
}

// ---- Input fields

Ptr<UiCallbacks::Entry> BaseUIViewComponent::AddUIInputChangeCB(const Ptr<UiInputField>& input,
                                                                const Delegate<void()>& cb, bool oneShot) {
  if (!input) return nullptr;
  // The list is made with the first handler, which is why the Remove calls check it for null.
  if (!input->onChange) input->onChange = make<UiCallbacks>();
  return input->onChange->add(cb, oneShot);
}

Ptr<UiCallbacks::Entry> BaseUIViewComponent::AddUIInputSubmitCB(const Ptr<UiInputField>& input,
                                                                const Delegate<void()>& cb, bool oneShot) {
  if (!input) return nullptr;
  if (!input->onSubmitted) input->onSubmitted = make<UiCallbacks>();
  return input->onSubmitted->add(cb, oneShot);
}

void BaseUIViewComponent::RemoveUIInputChangeCB(const Ptr<UiInputField>& input, const Delegate<void()>& cb) {
  if (input && input->onChange) input->onChange->remove(cb);
}

void BaseUIViewComponent::RemoveUIInputSubmitCB(const Ptr<UiInputField>& input, const Delegate<void()>& cb) {
  if (input && input->onSubmitted) input->onSubmitted->remove(cb);
}

}  // namespace brelm
