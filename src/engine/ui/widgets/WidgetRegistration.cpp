/*
 * Makes the interface classes known by name: their enumerations, plain value types and components,
 * with the fields, properties and methods reachable under each name. `registerUiWidgets` is the
 * way in and calls the groups in turn, so that a class registered with one of these classes as its
 * base comes after that base, such as `UiRect`, then `UiWidget`, then `UiPicture`, then
 * `UiSprite`. It then ties file endings to the classes that read them and puts the refresh of the
 * panels into the frame loop. The small file classes at the top turn a flat text into the nested
 * form that `Template` reads.
 */
#include "engine/assets/AssetKind.h"
#include "engine/assets/Template.h"
#include "engine/base/TextNode.h"
#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/Texture.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiState.h"
#include "engine/ui/text/Font.h"
#include "engine/ui/text/UiFont.h"
#include "engine/ui/text/UiTypewriter.h"
#include "engine/ui/widgets/UiAtlas.h"
#include "engine/ui/widgets/UiDrawCall.h"
#include "engine/ui/widgets/UiPanel.h"
#include "engine/ui/widgets/UiSprite.h"
#include "engine/ui/widgets/UiSpriteAnimation.h"
#include "engine/ui/widgets/UiTexture.h"

namespace engine {
namespace {

/// A file that says nothing but the fields of one component becomes a template with an object that has it.
class ComponentFile : public Template {
 public:
  // The pointer is kept as it is, without a copy of the text, so it must outlive the object; the
  // classes below pass string literals.
  explicit ComponentFile(const char* component) : component_(component) {}

 protected:
  // Wraps the text twice before the base reads it. For an atlas, a file with the fields a and b
  // becomes a map "components" with a list of one item, a map "UiAtlas" that holds a and b.
  void readText(const TextNode& text) override {
    // Makes a map with a single member. It takes over the file and line of the original text, so
    // the added levels still point to a real place in the file.
    const auto group = [&](std::string member, TextNode node) {
      TextNode map;
      map.kind = TextNode::Kind::Map;
      map.file = text.file;
      map.line = text.line;
      map.members.push_back({std::move(member), std::move(node)});
      return map;
    };
    TextNode list;
    list.kind = TextNode::Kind::List;
    list.items.push_back(group(component_, text));
    // The call names the base class, since a plain `readText` would be this override again and
    // would never end.
    Template::readText(group("components", list));
  }

 private:
  const char* component_;
};
// `AssetKind::add` is given the type and the file endings but no component name, so the name has
// to be fixed in a class of its own with a default constructor.
class AtlasFile : public ComponentFile {
 public:
  AtlasFile() : ComponentFile("UiAtlas") {}
};
class FontFile : public ComponentFile {
 public:
  FontFile() : ComponentFile("UiFont") {}
};

void registerEnumerations() {
  // The names are matched to the enumerators by position alone. The order differs from that of the
  // pivots below: "Left" is second here and fourth there, so one list can't stand in for the
  // other.
  registerEnum<UiAnchor::Side>(
      "UiAnchorSide", {"BottomLeft", "Left", "TopLeft", "Top", "TopRight", "Right", "BottomRight", "Bottom", "Center"});
  registerEnum<UiRect::Follow>("UiFollow", {"WhenEnabled", "Always"});
  // Has to keep the order of `UiWidget::Pivot`: "Center" is the fifth name here and the fifth
  // enumerator there, with the value 4. An enumerator added in the middle needs its name at the
  // same place, or all later names shift by one.
  registerEnum<UiWidget::Pivot>(
      "UiPivot", {"TopLeft", "Top", "TopRight", "Left", "Center", "Right", "BottomLeft", "Bottom", "BottomRight"});
  registerEnum<UiPicture::Type>("UiPictureType", {"Simple", "Sliced", "Tiled", "Filled"});
  registerEnum<UiPicture::Flip>("UiFlip", {"None", "Horizontal", "Vertical", "Both"});
  registerEnum<UiPicture::FillDirection>("UiFillDirection",
                                         {"Horizontal", "Vertical", "Radial90", "Radial180", "Radial360"});
  registerEnum<UiLabel::Overflow>("UiOverflow", {"Shrink", "Cut", "ResizeFreely", "ResizeHeight"});
  registerEnum<UiLabel::Effect>("UiLabelEffect", {"None", "Shadow", "Outline"});
  registerEnum<UiLabel::Alignment>("UiAlignment", {"Automatic", "Left", "Center", "Right"});
  registerEnum<UiLabel::SymbolStyle>("UiSymbolStyle", {"None", "Normal", "Colored"});
  // Each name comes with its own value here, so this list doesn't depend on the order or the
  // numbering of the enumerators.
  TypeBuilder<UiPanel::Clip>("UiClip")
      .constant("None", UiPanel::Clip::None)
      .constant("Texture", UiPanel::Clip::Texture)
      .constant("Soft", UiPanel::Clip::Soft);
}

// Adds three properties for one side: the name "left" gives "leftTarget", "leftRelative" and
// "leftAbsolute". The side is a template argument because a property takes plain member pointers,
// which leave no room for passing a side at the call.
template <UiRect::Side kSide>
void registerSide(ComponentBuilder<UiRect>& builder, const std::string& name) {
  builder.property(name + "Target", &UiRect::sideTarget<kSide>, &UiRect::setSideTarget<kSide>)
      .property(name + "Relative", &UiRect::sideRelative<kSide>, &UiRect::setSideRelative<kSide>)
      .property(name + "Absolute", &UiRect::sideAbsolute<kSide>, &UiRect::setSideAbsolute<kSide>);
}

void registerRects() {
  TypeBuilder<UiSideAnchor>("UiSideAnchor")
      .field("target", &UiSideAnchor::target)
      .field("relative", &UiSideAnchor::relative)
      .field("absolute", &UiSideAnchor::absolute);
  // The builder is kept in a variable so that `registerSide` can go on adding to the same
  // component below.
  auto rect = registerComponent<UiRect>("UiRect");
  // `alpha` is virtual, so this one registration also serves derived classes: on a `UiWidget` it
  // reads the opacity of the widget's colour. `finalAlpha` has no setter and can only be read. The
  // casts pick one overload each of `setAnchor` and `updateAnchors`, whose names alone would be
  // ambiguous.
  rect.property("alpha", &UiRect::alpha, &UiRect::setAlpha)
      .property("finalAlpha", &UiRect::finalAlpha)
      .field("follow", &UiRect::follow)
      .method("side", &UiRect::side)
      .method("setAnchor", static_cast<void (UiRect::*)(const Ptr<Transform>&)>(&UiRect::setAnchor))
      .method("updateAnchors", static_cast<void (UiRect::*)()>(&UiRect::updateAnchors))
      .method("updateNow", &UiRect::updateNow);
  // The four calls add twelve properties in all; the names have to begin in lower case to fit the
  // other members.
  registerSide<UiRect::Left>(rect, "left");
  registerSide<UiRect::Right>(rect, "right");
  registerSide<UiRect::Bottom>(rect, "bottom");
  registerSide<UiRect::Top>(rect, "top");

  // The members given with `field` are written in place, with no setter that could react;
  // `viewSize` is computed by a getter and can't be set.
  registerComponent<UiPanel, UiRect>("UiPanel")
      .field("depth", &UiPanel::depth)
      .field("clip", &UiPanel::clip)
      .field("baseRegion", &UiPanel::baseRegion)
      .field("clipOffset", &UiPanel::clipOffset)
      .field("softness", &UiPanel::softness)
      .field("keepsSoftEdgeFree", &UiPanel::keepsSoftEdgeFree)
      .field("clipTexture", &UiPanel::clipTexture)
      .property("viewSize", &UiPanel::viewSize);
  // Registered with its name alone, so none of its members can be reached by name.
  registerComponent<UiDrawCall>("UiDrawCall");

  // `safeAreaOffset` belongs to the class and not to one root, so setting it counts for all roots
  // at once.
  registerComponent<UiRoot>("UiRoot")
      .needs<UiPanel>()
      .property("designWidth", &UiRoot::designWidth, &UiRoot::setDesignWidth)
      .property("designHeight", &UiRoot::designHeight, &UiRoot::setDesignHeight)
      .property("activeHeight", &UiRoot::activeHeight)
      .staticProperty("safeAreaOffset", &UiRoot::safeAreaOffset, &UiRoot::setSafeAreaOffset);
  registerComponent<UiAnchor>("UiAnchor")
      .field("side", &UiAnchor::side)
      .field("relativeOffset", &UiAnchor::relativeOffset)
      .field("pixelOffset", &UiAnchor::pixelOffset)
      .method("update", &UiAnchor::update);
}

void registerWidget() {
  // Width and height both end in `setSize`, each passing the other along: setting a width of 50 on
  // a new widget calls `setSize(50, 100)`. The colour marks the widget as changed only if it
  // differs from the old one, while `depth`, `isGray` and `savedColor` are stored without any
  // mark. The opacity is missing here because it comes with `UiRect`.
  registerComponent<UiWidget, UiRect>("UiWidget")
      .property("pivot", &UiWidget::pivot, &UiWidget::setPivot)
      .property("width", &UiWidget::width, &UiWidget::setWidth)
      .property("height", &UiWidget::height, &UiWidget::setHeight)
      .property("color", &UiWidget::color, &UiWidget::setColor)
      .property("resizesCollider", &UiWidget::resizesCollider, &UiWidget::setResizesCollider)
      .field("depth", &UiWidget::depth)
      .field("isGray", &UiWidget::isGray)
      .field("savedColor", &UiWidget::savedColor)
      .property("isVisible", &UiWidget::isVisible)
      .method("makePixelPerfect", &UiWidget::makePixelPerfect)
      .method("markChanged", &UiWidget::markChanged);
}

void registerPictures() {
  // The gradient members are plain fields, unlike those of `UiLabel`, which go through setters.
  registerComponent<UiPicture, UiWidget>("UiPicture")
      .property("type", &UiPicture::type, &UiPicture::setType)
      .property("flip", &UiPicture::flip, &UiPicture::setFlip)
      .property("fillAmount", &UiPicture::fillAmount, &UiPicture::setFillAmount)
      .property("fillDirection", &UiPicture::fillDirection, &UiPicture::setFillDirection)
      .property("fillsInverted", &UiPicture::fillsInverted, &UiPicture::setFillsInverted)
      .field("hasGradient", &UiPicture::hasGradient)
      .field("gradientTop", &UiPicture::gradientTop)
      .field("gradientBottom", &UiPicture::gradientBottom);
  // The name "sprite" stands for the sprite's name, a text, and not for its data.
  registerComponent<UiSprite, UiPicture>("UiSprite")
      .property("atlasName", &UiSprite::atlasName, &UiSprite::setAtlasName)
      .property("atlas", &UiSprite::atlas, &UiSprite::setAtlas)
      .property("sprite", &UiSprite::spriteName, &UiSprite::setSpriteName);
  // The property is called "texture" but is served by `mainTexture`, which a plain `UiWidget` has
  // only as a getter.
  registerComponent<UiTexture, UiPicture>("UiTexture")
      .property("texture", &UiTexture::mainTexture, &UiTexture::setMainTexture)
      .field("textureName", &UiTexture::textureName)
      .property("material", &UiTexture::material, &UiTexture::setMaterial)
      .property("shader", &UiTexture::shader, &UiTexture::setShader)
      .property("uvRect", &UiTexture::uvRect, &UiTexture::setUvRect)
      .property("border", &UiTexture::border, &UiTexture::setBorder);

  TypeBuilder<UiSpriteData>("UiSpriteData")
      .field("name", &UiSpriteData::name)
      .field("x", &UiSpriteData::x)
      .field("y", &UiSpriteData::y)
      .field("width", &UiSpriteData::width)
      .field("height", &UiSpriteData::height)
      .field("borderLeft", &UiSpriteData::borderLeft)
      .field("borderRight", &UiSpriteData::borderRight)
      .field("borderTop", &UiSpriteData::borderTop)
      .field("borderBottom", &UiSpriteData::borderBottom);
  // These names are also what a file with the ending "atlas" may use at its top level, since
  // `AtlasFile` puts its content under this component. Renaming one here means changing those
  // files too.
  registerComponent<UiAtlas>("UiAtlas")
      .property("sprites", &UiAtlas::sprites, &UiAtlas::setSprites)
      .property("material", &UiAtlas::material, &UiAtlas::setMaterial)
      .property("texture", &UiAtlas::texture, &UiAtlas::setTexture)
      .field("pixelSize", &UiAtlas::pixelSize)
      .method("findSprite", &UiAtlas::sprite);
  registerComponent<UiSpriteAnimation>("UiSpriteAnimation")
      .field("framesPerSecond", &UiSpriteAnimation::framesPerSecond)
      .field("loops", &UiSpriteAnimation::loops)
      .field("isPixelPerfect", &UiSpriteAnimation::isPixelPerfect)
      .property("namePrefix", &UiSpriteAnimation::namePrefix, &UiSpriteAnimation::setNamePrefix)
      .property("frames", &UiSpriteAnimation::frames, &UiSpriteAnimation::setFrames);
}

void registerText() {
  // An asset and not a component: it is read from a font file, whereas `UiFont` below sits on an
  // object and lists its glyphs.
  TypeBuilder<Font>("Font").base<Asset>();
  TypeBuilder<UiFontGlyph>("UiFontGlyph")
      .field("x", &UiFontGlyph::x)
      .field("y", &UiFontGlyph::y)
      .field("width", &UiFontGlyph::width)
      .field("height", &UiFontGlyph::height)
      .field("offsetX", &UiFontGlyph::offsetX)
      .field("offsetY", &UiFontGlyph::offsetY)
      .field("advance", &UiFontGlyph::advance);
  // As with the atlas, these names are the top level of a file with the ending "font".
  registerComponent<UiFont>("UiFont")
      .field("size", &UiFont::size)
      .property("glyphs", &UiFont::glyphs, &UiFont::setGlyphs)
      .property("material", &UiFont::material, &UiFont::setMaterial)
      .property("texture", &UiFont::texture, &UiFont::setTexture);

  registerComponent<UiLabel, UiWidget>("UiLabel")
      .property("fontName", &UiLabel::fontName, &UiLabel::setFontName)
      .property("font", &UiLabel::font, &UiLabel::setFont)
      .property("bitmapFontName", &UiLabel::bitmapFontName, &UiLabel::setBitmapFontName)
      .property("bitmapFont", &UiLabel::bitmapFont, &UiLabel::setBitmapFont)
      .property("fontSize", &UiLabel::fontSize, &UiLabel::setFontSize)
      .field("symbolStyle", &UiLabel::symbolStyle)
      .property("hasMarkup", &UiLabel::hasMarkup, &UiLabel::setHasMarkup)
      .property("spacingX", &UiLabel::spacingX, &UiLabel::setSpacingX)
      .property("spacingY", &UiLabel::spacingY, &UiLabel::setSpacingY)
      .property("maxLines", &UiLabel::maxLines, &UiLabel::setMaxLines)
      .property("overflow", &UiLabel::overflow, &UiLabel::setOverflow)
      .property("overflowWidth", &UiLabel::overflowWidth, &UiLabel::setOverflowWidth)
      .property("alignment", &UiLabel::alignment, &UiLabel::setAlignment)
      .property("effect", &UiLabel::effect, &UiLabel::setEffect)
      .property("effectColor", &UiLabel::effectColor, &UiLabel::setEffectColor)
      .property("effectDistance", &UiLabel::effectDistance, &UiLabel::setEffectDistance)
      .property("hasGradient", &UiLabel::hasGradient, &UiLabel::setHasGradient)
      .property("gradientTop", &UiLabel::gradientTop, &UiLabel::setGradientTop)
      .property("gradientBottom", &UiLabel::gradientBottom, &UiLabel::setGradientBottom)
      .field("savedEffectColor", &UiLabel::savedEffectColor)
      .field("savedHasGradient", &UiLabel::savedHasGradient)
      .field("textId", &UiLabel::textId)
      .field("needsInitText", &UiLabel::needsInitText)
      .property("text", &UiLabel::text, &UiLabel::setText);
  registerComponent<UiTypewriter>("UiTypewriter")
      .field("charactersPerSecond", &UiTypewriter::charactersPerSecond)
      .method("restart", &UiTypewriter::restart)
      .method("finish", &UiTypewriter::finish);
}

}  // namespace

void registerUiWidgets() {
  registerEnumerations();
  registerRects();
  registerWidget();
  registerPictures();
  registerText();
  // The ending decides the reader: "font" is a text with the fields of a `UiFont`, while "ttf" and
  // "otf" both lead to `Font`.
  AssetKind::add<AtlasFile>({"atlas"});
  AssetKind::add<FontFile>({"font"});
  AssetKind::add<Font>({"ttf", "otf"});
  // The function is only handed over here; the frame loop calls it when it comes to the step for
  // panels.
  FrameLoop::add(FrameStep::Panels, &UiPanel::refreshAll);
}

}  // namespace engine
