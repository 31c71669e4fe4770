/*
 * Registers the tweens and the cut-out pictures with their fields, then calls the registration of
 * each other group of widgets. The strings are the names under which templates and scripts find a
 * class or field, so renaming a member in C++ must leave them as they are.
 */
#include "ui/widgets/Widgets.h"

#include "engine/scene/ComponentClass.h"
#include "ui/widgets/CustomFills.h"
#include "ui/widgets/Tweens.h"

namespace brelm {

namespace {

// Needs a `T` with members `from` and `to`: the number tweens inherit theirs, `TweenActive` has
// its own of type bool. The builder is returned so that a caller can add further fields, as is
// done with `go`.
template <class T>
TypeBuilder<T> registerOwnTween(const char* name) {
  return registerComponent<T, Tween>(name).field("from", &T::from).field("to", &T::to);
}

void registerFills() {
  registerComponent<CustomSprite, UiSprite>("CustomSprite")
      .field("radius", &CustomSprite::radius)
      .field("segment", &CustomSprite::segment)
      .field("radiusRotate", &CustomSprite::radiusRotate)
      .field("offset", &CustomSprite::offset)
      .field("m_fillAmount", &CustomSprite::m_fillAmount);
  registerEnum<CustomTexture::ShapeType>("CustomTextureShapeType", {"Rect", "Circle"});
  // The offset is a property here, so that a write passes through `SetOffset`. That of
  // `CustomSprite` is a plain field and needs `markChanged` after a write.
  registerComponent<CustomTexture, UiTexture>("CustomTexture")
      .field("shapeType", &CustomTexture::shapeType)
      .field("customSize", &CustomTexture::customSize)
      .field("radius", &CustomTexture::radius)
      .field("segment", &CustomTexture::segment)
      .field("radiusRotate", &CustomTexture::radiusRotate)
      .field("rectOffset", &CustomTexture::rectOffset)
      .property("offset", &CustomTexture::offset, &CustomTexture::SetOffset);
}

}  // namespace

void registerWidgets() {
  registerOwnTween<TweenFloat>("TweenFloat");
  registerOwnTween<TweenScore>("TweenScore");
  registerOwnTween<TweenSlider>("TweenSlider");
  registerOwnTween<TweenActive>("TweenActive").field("go", &TweenActive::go);
  registerFills();
  registerTabs();
  registerTextWidgets();
  registerUiEffects();
  registerPlacement();
}

}  // namespace brelm
