#include "engine/ui/text/UiLabel.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/Texture.h"
#include "engine/ui/UiLookup.h"
#include "engine/ui/UiState.h"
#include "engine/ui/text/Font.h"
#include "engine/ui/text/UiFont.h"

namespace engine {

// ---- Fonts, and text that is known by its number

void UiLabel::setFont(const Ptr<Font>& font) {
  font_.set(font);
  textChanged();
}
void UiLabel::setFontName(const std::string& name) {
  font_.setName(name);
  textChanged();
}
void UiLabel::setBitmapFont(const Ptr<UiFont>& font) {
  bitmapFont_.set(font);
  textChanged();
}
void UiLabel::setBitmapFontName(const std::string& name) {
  bitmapFont_.setName(name);
  textChanged();
}

void UiLabel::setTextCallback(const TextOfId& callback) { UiState::get().textOfId = callback; }

void UiLabel::onWake() {
  const TextOfId callback = UiState::get().textOfId;
  if (callback && needsInitText && textId != 0 && textId != -10000) setText(callback(textId, this));
}

int UiLabel::defaultFontSize() const { return bitmapFont() ? bitmapFont()->size : fontSize_; }

// ---- Measures

UiTextStyle UiLabel::style() const {
  UiTextStyle style;
  if (bitmapFont()) {
    style.typeface = bitmapFont().get();
  } else if (font()) {
    style.typeface = font().get();
  }
  style.fontSize = fontSize_;
  style.spacingX = spacingX_;
  style.spacingY = spacingY_;
  style.hasMarkup = hasMarkup_;
  return style;
}

namespace {

/// How many lines of that style there is room for, as far as it allows them.
int linesIn(int height, const UiTextStyle& style) {
  const float line = static_cast<float>(style.fontSize) + style.spacingY;
  const int lines = line <= 0 ? 0 : truncateTo<int>((static_cast<float>(height) + style.spacingY) / line);
  return style.maxLines == 0 ? lines : std::min(lines, style.maxLines);
}

}  // namespace

UiLabel::Setting UiLabel::set() const {
  UiTextStyle style = this->style();
  style.maxLines = maxLines_;
  style.maxWidth = wrapWidth();
  if (overflow_ == Overflow::Cut) style.maxLines = std::max(linesIn(height(), style), 1);
  Setting whole{{text_, style}, style.fontSize};
  const auto fits = [&](const UiTextLayout& layout) {
    return layout.fits() && layout.height() <= static_cast<float>(height()) &&
           std::nearbyint(layout.width()) <= static_cast<float>(width());
  };
  if (overflow_ != Overflow::Shrink || fits(whole.layout)) return whole;
  // The largest size that fits lies between these two.
  int small = 1, large = fontSize_;
  while (large - small > 1) {
    style.fontSize = std::midpoint(small, large);
    (fits({text_, style}) ? small : large) = style.fontSize;
  }
  style.fontSize = small;
  return {{text_, style}, small};
}

const UiLabel::Setting& UiLabel::setting() const {
  if (!setting_) setting_ = set();
  return *setting_;
}

void UiLabel::textChanged() {
  setting_.reset();
  markChanged();
  if (overflow_ == Overflow::Shrink || overflow_ == Overflow::Cut) return;
  const int textWidth = truncateTo<int>(std::ceil(printedSize().x));
  const int textHeight = truncateTo<int>(std::ceil(printedSize().y));
  UiWidget::setSize(overflow_ == Overflow::ResizeFreely ? textWidth : width(), textHeight);
}

void UiLabel::setSize(int width, int height) {
  if (width == this->width() && height == this->height()) return;
  UiWidget::setSize(width, height);
  textChanged();
}

bool UiLabel::wrap(const std::string& text, std::string& fitting, int height) const {
  UiTextStyle style = this->style();
  style.maxWidth = width();
  style.maxLines = maxLines_;
  style.maxLines = linesIn(height, style);
  if (style.maxLines < 1) {
    fitting.clear();
    return text.empty();
  }
  const UiTextLayout layout(text, style);
  fitting = text.substr(0, layout.fitting());
  return layout.fits();
}

// ---- Drawing

std::vector<UiLabel::PlacedGlyph> UiLabel::placedGlyphs() const {
  const UiTextLayout& layout = this->layout();
  const Rect rect = localRect();
  const Vector2 pivot = pivotPoint();
  const float share = alignment_ == Alignment::Automatic ? pivot.x : (static_cast<float>(alignment_) - 1) / 2;
  const auto size = static_cast<float>(printedFontSize());
  const float top = rect.y + layout.height() + (rect.height - layout.height()) * pivot.y;
  const Color color = drawnColor();
  std::vector<PlacedGlyph> placed;
  const auto shown = static_cast<size_t>(shownCharacters_);
  for (const UiTextLayout::Glyph& glyph : layout.glyphs()) {
    if (placed.size() == shown) break;
    const float left = rect.x + (rect.width - layout.lineWidth(glyph.line)) * share;
    const float bottom = top - size - static_cast<float>(glyph.line) * (size + spacingY_);
    const Color own = color * glyph.color;
    placed.push_back({glyph.character,
                      {left + glyph.x, bottom},
                      {glyph.advance - spacingX_, size},
                      glyph.look,
                      hasGradient_ ? own * gradientTop_ : own,
                      hasGradient_ ? own * gradientBottom_ : own});
  }
  return placed;
}

Ptr<Texture> UiLabel::mainTexture() const { return bitmapFont() ? bitmapFont()->texture() : nullptr; }
Ptr<Material> UiLabel::material() const { return bitmapFont() ? bitmapFont()->material() : nullptr; }

/// A character of a dynamic font fills its cell; one of a bitmap font is its picture, where the font puts it.
void UiLabel::addGlyph(UiGeometry& geometry, const PlacedGlyph& glyph, const Vector2& way) const {
  Rect at(glyph.corner + way, glyph.size), uv(0, 0, 1, 1);
  if (const Ptr<UiFont>& font = bitmapFont()) {
    const Ptr<UiFontGlyph> picture = font->glyph(glyph.character);
    const Ptr<Texture> texture = font->texture();
    if (!picture || !texture) return;
    const float scale = glyph.size.y / static_cast<float>(font->size);
    const auto width = static_cast<float>(picture->width), height = static_cast<float>(picture->height);
    at = {at.x + static_cast<float>(picture->offsetX) * scale,
          at.y + glyph.size.y - (static_cast<float>(picture->offsetY) + height) * scale, width * scale, height * scale};
    const auto pageWidth = static_cast<float>(texture->width()), pageHeight = static_cast<float>(texture->height());
    uv = {static_cast<float>(picture->x) / pageWidth, 1 - (static_cast<float>(picture->y) + height) / pageHeight,
          width / pageWidth, height / pageHeight};
  }
  const bool isEffect = way != Vector2();
  const Color effect(effectColor_.r, effectColor_.g, effectColor_.b, effectColor_.a * glyph.top.a);
  const Color top = isEffect ? effect : glyph.top, bottom = isEffect ? effect : glyph.bottom;
  geometry.add({at.x, at.y, 0}, uv.min(), bottom);
  geometry.add({at.x, at.max().y, 0}, {uv.x, uv.max().y}, top);
  geometry.add({at.max().x, at.max().y, 0}, uv.max(), top);
  geometry.add({at.max().x, at.y, 0}, {uv.max().x, uv.y}, bottom);
}

void UiLabel::fill(UiGeometry& geometry) {
  const int first = geometry.count();
  const std::vector<PlacedGlyph> glyphs = placedGlyphs();
  const Vector2& far = effectDistance_;
  std::vector<Vector2> layers;
  if (effect_ != Effect::None) layers.push_back({far.x, -far.y});
  if (effect_ == Effect::Outline) layers.insert(layers.end(), {{-far.x, far.y}, {far.x, far.y}, {-far.x, -far.y}});
  layers.push_back({0, 0});
  for (const Vector2& way : layers) {
    for (const PlacedGlyph& glyph : glyphs) {
      if (glyph.character != ' ') addGlyph(geometry, glyph, way);
    }
  }
  if (geometry.count() > first) filled(geometry, first);
}

}  // namespace engine
