/*
 * Lets scripts measure, shorten, colour and fill single widgets and react to their input. A
 * function looks up the component it wants on the node and calls its setter; SetSpriteColor and
 * SetUIProgressBar add a missing one, while SetSlider and its like work with what is there.
 * Results stay in the widgets and their materials, except for the drag handler that
 * SetSliderOnValueChange leaves with WindowEventLister. Some script names lead straight to methods
 * of BrelmUITools, BrelmEmojiMono and BrelmModelShowUtil.
 */
#include "core/tools/BrelmTools/Scene.h"
#include "engine/physics/BoxCollider.h"
#include "engine/render/surfaces/Material.h"
#include "engine/ui/controls/UiSlider.h"
#include "engine/ui/text/UiLabel.h"
#include "engine/ui/text/UiTypewriter.h"
#include "engine/ui/widgets/UiSprite.h"
#include "engine/ui/widgets/UiTexture.h"
#include "lua/interface/Families.h"
#include "lua/interface/ui/ComponentOf.h"
#include "ui/BrelmUITools.h"
#include "ui/events/WindowEventLister.h"
#include "ui/models/BrelmModelShowUtil.h"
#include "ui/widgets/text/BrelmEmojiMono.h"

/// Single widgets: their texts, colours, fills and colliders.
namespace brelm {

namespace {

namespace widgets {

Vector2 CalculatePrintedSize(const Ptr<UiLabel>& label, const std::string& text, int maxW, int fontSize) {
  // The style is a copy, so the label keeps its own width and font size. A maxW of -5 is taken as
  // 0, a fontSize of 0 as 1.
  UiTextStyle style = label->style();
  style.maxWidth = std::max(maxW, 0);
  style.fontSize = std::max(fontSize, 1);
  const UiTextLayout layout(text, style);
  return {layout.width(), layout.height()};
}

void WrapMoreLable(const Ptr<Transform>& trans) {
  constexpr int kDots = 3;
  const auto label = componentOf<UiLabel>(trans);
  std::string fitting;
  // wrap leaves in fitting the part of the text that has room, and true means that this was the
  // whole. Of a fitting part of 10 characters 7 are kept, so the dots end where it ended; with 3
  // or fewer nothing would be left before the dots, and the text stays as it is.
  if (label->wrap(label->text(), fitting) || textLength(fitting) <= kDots) return;
  label->setText(textPart(fitting, 0, textLength(fitting) - kDots) + "...");
}

void TypewriteOnfinish(const Ptr<UiTypewriter>& effect, const Delegate<WrapSys::TypewriteCB>& cb) {
  effect->onFinished->set(cb);
}

void SetAlpha(const Ptr<Transform>& trans, float alpha) {
  if (const auto widget = componentOf<UiWidget>(trans)) widget->setAlpha(alpha);
}

void SetDepth(const Ptr<Transform>& trans, int depth) {
  if (const auto widget = componentOf<UiWidget>(trans)) widget->depth = depth;
}

void SetSpriteColor(const Ptr<Transform>& trans, bool gray, float red, float green, float blue) {
  if (!trans) return;
  // The channels come as 0 to 255 and count just when gray is set: 51 becomes 0.2. Otherwise the
  // widget turns white whatever they hold.
  const Color color = gray ? Color(red / 255, green / 255, blue / 255) : Color::white;
  BrelmTools::GetOrAddComponent<UiWidget>(trans->object())->setColor(color);
}

Color GetColor(const std::string& colorStr) {
  Color color;
  Color::parse(colorStr, color);
  return color;
}

void SetSlider(const Ptr<Transform>& trans, float value) {
  // The first match wins, in the order slider, progress bar, filled sprite, filled texture. A
  // slider is itself a progress bar, so one setValue call serves both.
  const Ptr<UiProgressBar> slider = componentOf<UiSlider>(trans);
  if (const auto bar = slider ? slider : componentOf<UiProgressBar>(trans)) return bar->setValue(value);
  for (const auto& picture :
       {Ptr<UiPicture>(componentOf<UiSprite>(trans)), Ptr<UiPicture>(componentOf<UiTexture>(trans))}) {
    // A picture of another type is passed over, so a plain sprite does not keep the texture from
    // being filled.
    if (picture && picture->type() == UiPicture::Type::Filled) return picture->setFillAmount(value);
  }
}

void SetUIProgressBar(const Ptr<Transform>& trans, float value) {
  if (trans) BrelmTools::GetOrAddComponent<UiProgressBar>(trans->object())->setValue(value);
}

void SetSliderOnValueChange(const Ptr<Transform>& trans, const Ptr<Transform>& dragRoot,
                            const Delegate<WrapSys::OnValueChangeCb>& onValueChangeCb) {
  // The handler outlives this call and so captures by value. It looks the slider up at each drag
  // and reports its value at that moment, not the distance dragged.
  const auto onDrag = [trans, onValueChangeCb](const Ptr<SceneObject>&, const Vector2&, const Ptr<UIEventData>&) {
    if (const auto slider = componentOf<UiSlider>(trans); slider && onValueChangeCb) onValueChangeCb(slider->value());
  };
  WindowEventLister::Instance()->RegisterOnDrag(dragRoot->object(), onDrag);
}

void SetButtonBoxColliderEnable(const Ptr<Transform>& buttonTrans, bool enable) {
  if (const auto box = buttonTrans->object()->component<BoxCollider>()) box->setEnabled(enable);
}

void SetTexture(const Ptr<Transform>& trans, const std::string& iconName, const Delegate<void()>& callback,
                bool prefectSize, int priority, bool rightNow) {
  BrelmUITools::LoadUITexture(trans, iconName, prefectSize, callback, static_cast<JobPriority>(priority), rightNow);
}

void SetTextureUVRect(const Ptr<Transform>& trans, const Vector2& pos, const Vector2& size) {
  if (const auto texture = componentOf<UiTexture>(trans)) texture->setUvRect({pos, size});
}

void SetTextureBlendModel(const Ptr<UiTexture>& tex, bool needAlpha) {
  constexpr float kZero = 0, kOne = 1, kSourceAlpha = 5, kOneMinusSourceAlpha = 10;
  if (!tex) return;
  // The source factor weighs the texture, the destination factor what is already drawn: at alpha
  // 0.25 blending takes a quarter of the texture and three quarters of the background. Without it,
  // one and zero let the texture replace the background.
  tex->material()->setFloat("__SrcBlend", needAlpha ? kSourceAlpha : kOne);
  tex->material()->setFloat("__DestBlend", needAlpha ? kOneMinusSourceAlpha : kZero);
}

void ToggleModelUIShader(const Ptr<SceneObject>& targetGO, bool isUI) {
  BrelmModelShowUtil::ToggleModelUIShader(targetGO, isUI, /*isShadow=*/false, /*setCharacterLight=*/false,
                                          /*bTraverseSubNode=*/false);
}

}  // namespace widgets

}  // namespace

void registerWrapWidgets(WrapBuilder& wrapSys) {
  wrapSys.function("WidgetText_CalculatePrintedSize", &widgets::CalculatePrintedSize)
      .function("WrapMoreLable", &widgets::WrapMoreLable)
      .function("FormatChatEmojiID", &BrelmEmojiMono::FormatChatEmojiID)
      .function("TypewriteOnfinish", &widgets::TypewriteOnfinish);

  // The two GetColor functions differ by their arguments. The one with three numbers passes them
  // on undivided, unlike SetSpriteColor, which divides by 255.
  wrapSys.function("WidgetTools_SetAlpha", &widgets::SetAlpha)
      .function("SetPirmaryUIJoyStickAlpha", &BrelmUITools::SetAlpha)
      .function("SetDepth", &widgets::SetDepth)
      .function("SetSpriteScale", &BrelmUITools::SetSpriteScale)
      .function("SetSpriteOffest", &BrelmUITools::SetSpriteOffest, 0, 0)
      .function("SetGray", &BrelmUITools::SetWidgetGray, false, 0.0f)
      .function("SetSpriteColor", &widgets::SetSpriteColor)
      .function("GetColor", &widgets::GetColor)
      .function("GetColor", +[](float r, float g, float b) { return Color(r, g, b); });

  wrapSys.function("SetSlider", &widgets::SetSlider)
      .function("SetUIProgressBar", &widgets::SetUIProgressBar, 0.0f)
      .function("SetSliderOnValueChange", &widgets::SetSliderOnValueChange, nullptr)
      .function("SetClick", &BrelmUITools::SetClick)
      .function("SetButtonBoxColliderEnable", &widgets::SetButtonBoxColliderEnable);

  // The values belong to prefectSize, priority and rightNow, the parameters behind the callback.
  wrapSys.function("SetTexture", &widgets::SetTexture, false, JobPriority::UI_Normal, false)
      .function("SetTextureUVRect", &widgets::SetTextureUVRect)
      .function("SetTextureBlendModel", &widgets::SetTextureBlendModel)
      .function("SetModelGray", &BrelmModelShowUtil::SetModelGray)
      .function("ToggleModelUIShader", &widgets::ToggleModelUIShader);
}

}  // namespace brelm
