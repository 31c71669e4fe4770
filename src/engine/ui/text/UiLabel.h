#pragma once
#include <algorithm>
#include <optional>

#include "engine/ui/UiLookup.h"
#include "engine/ui/text/UiTextLayout.h"
#include "engine/ui/widgets/UiWidget.h"

namespace engine {

/// Shows text, in a dynamic font, a bitmap font, or without one.
class UiLabel : public UiWidget {
 public:
  /// What happens when text and widget differ in size: the font gets smaller until the text fits, the rest is cut off,
  /// or the widget takes the size of the text, in both directions or only in height.
  enum class Overflow { Shrink, Cut, ResizeFreely, ResizeHeight };
  enum class Effect { None, Shadow, Outline };
  enum class Alignment { Automatic, Left, Center, Right };
  enum class SymbolStyle { None, Normal, Colored };

  const std::string& text() const noexcept { return text_; }
  void setText(const std::string& text) { changeText(text_, text); }
  bool hasMarkup() const noexcept { return hasMarkup_; }
  void setHasMarkup(bool hasMarkup) { changeText(hasMarkup_, hasMarkup); }

  // ---- Text by id
  /// 0 and -10000 stand for none.
  int textId = 0;
  /// Whether the label asks for the text of its id when it wakes.
  bool needsInitText = true;
  /// Gives the text for an id; it may set the label's text itself.
  using TextOfId = Delegate<std::string(int id, const Ptr<UiLabel>& label)>;
  static void setTextCallback(const TextOfId& callback);

  // ---- Font
  /// The one that was set, else the one that the lookup knows by the name.
  const Ptr<Font>& font() const { return font_.get(UiLookup::current().font); }
  void setFont(const Ptr<Font>& font);
  const std::string& fontName() const noexcept { return font_.name(); }
  void setFontName(const std::string& name);
  /// Counts before the dynamic one.
  const Ptr<UiFont>& bitmapFont() const { return bitmapFont_.get(UiLookup::current().bitmapFont); }
  void setBitmapFont(const Ptr<UiFont>& font);
  const std::string& bitmapFontName() const noexcept { return bitmapFont_.name(); }
  void setBitmapFontName(const std::string& name);
  int fontSize() const noexcept { return fontSize_; }
  void setFontSize(int size) { changeText(fontSize_, std::max(size, 1)); }
  /// That of the bitmap font, or the label's own for a dynamic one.
  int defaultFontSize() const;
  /// Kept for who makes a label with a bitmap font grey.
  SymbolStyle symbolStyle = SymbolStyle::Normal;

  // ---- Lines
  float spacingX() const noexcept { return spacingX_; }
  void setSpacingX(float spacing) { changeText(spacingX_, spacing); }
  float spacingY() const noexcept { return spacingY_; }
  void setSpacingY(float spacing) { changeText(spacingY_, spacing); }
  /// 0 is no limit.
  int maxLines() const noexcept { return maxLines_; }
  void setMaxLines(int lines) { changeText(maxLines_, std::max(lines, 0)); }
  Overflow overflow() const noexcept { return overflow_; }
  void setOverflow(Overflow overflow) { changeText(overflow_, overflow); }
  /// Where lines end while the widget takes the width of the text; 0 is no limit.
  int overflowWidth() const noexcept { return overflowWidth_; }
  void setOverflowWidth(int width) { changeText(overflowWidth_, std::max(width, 0)); }
  /// Where lines end now; 0 is no limit.
  int wrapWidth() const { return overflow_ == Overflow::ResizeFreely ? overflowWidth_ : width(); }
  Alignment alignment() const noexcept { return alignment_; }
  void setAlignment(Alignment alignment) { change(alignment_, alignment); }

  // ---- Colours
  Effect effect() const noexcept { return effect_; }
  void setEffect(Effect effect) { change(effect_, effect); }
  const Color& effectColor() const noexcept { return effectColor_; }
  void setEffectColor(const Color& color) { change(effectColor_, color); }
  const Vector2& effectDistance() const noexcept { return effectDistance_; }
  void setEffectDistance(const Vector2& distance) { change(effectDistance_, distance); }
  bool hasGradient() const noexcept { return hasGradient_; }
  void setHasGradient(bool hasGradient) { change(hasGradient_, hasGradient); }
  const Color& gradientTop() const noexcept { return gradientTop_; }
  void setGradientTop(const Color& color) { change(gradientTop_, color); }
  const Color& gradientBottom() const noexcept { return gradientBottom_; }
  void setGradientBottom(const Color& color) { change(gradientBottom_, color); }
  /// What they were before the label was made grey: kept for who does that.
  Color savedEffectColor = Color::black;
  bool savedHasGradient = false;

  // ---- Measures
  /// The style in which the label sets its text, without limits of its own.
  UiTextStyle style() const;
  /// The text as it stands in the label now, its size, and the size of the font, which may have got smaller.
  const UiTextLayout& layout() const { return setting().layout; }
  Vector2 printedSize() const { return {layout().width(), layout().height()}; }
  int printedFontSize() const { return setting().fontSize; }
  /// The part of a text that fits into the label's width, its limit of lines and that height, and whether that is all
  /// of it.
  bool wrap(const std::string& text, std::string& fitting, int height) const;
  bool wrap(const std::string& text, std::string& fitting) const { return wrap(text, fitting, height()); }

  /// One character as it is drawn: its lower left corner in the label's space, and its cell.
  struct PlacedGlyph {
    char32_t character;
    Vector2 corner, size;
    uint8_t look;
    Color top, bottom;
  };
  std::vector<PlacedGlyph> placedGlyphs() const;
  /// How many characters are drawn, the first ones; -1 is all. The others keep their places.
  void setShownCharacters(int count) { change(shownCharacters_, count); }

  void setSize(int width, int height) override;
  Ptr<Texture> mainTexture() const override;
  Ptr<Material> material() const override;
  void fill(UiGeometry& geometry) override;
  void onWake() override;

 private:
  struct Setting {
    UiTextLayout layout;
    int fontSize;
  };
  const Setting& setting() const;
  Setting set() const;
  /// Sets a field that the setting of the text depends on.
  template <class T>
  void changeText(T& field, const std::type_identity_t<T>& value) {
    if (field == value) return;
    field = value;
    textChanged();
  }
  void textChanged();
  void addGlyph(UiGeometry& geometry, const PlacedGlyph& glyph, const Vector2& way) const;

  std::string text_;
  UiNamed<Font> font_;
  UiNamed<UiFont> bitmapFont_;
  int fontSize_ = 16, maxLines_ = 0, overflowWidth_ = 0, shownCharacters_ = -1;
  float spacingX_ = 0, spacingY_ = 0;
  bool hasMarkup_ = true, hasGradient_ = false;
  Overflow overflow_ = Overflow::Shrink;
  Alignment alignment_ = Alignment::Automatic;
  Effect effect_ = Effect::None;
  Color effectColor_ = Color::black, gradientTop_ = Color::white, gradientBottom_{0.7f, 0.7f, 0.7f};
  Vector2 effectDistance_{1, 1};
  mutable std::optional<Setting> setting_;
};

}  // namespace engine
