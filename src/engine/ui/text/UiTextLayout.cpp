#include "engine/ui/text/UiTextLayout.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Text.h"

namespace engine {
namespace {

/// What the markup has switched on so far.
class Markup {
 public:
  /// Reads the markup that begins here; how many bytes it takes, or 0 if this is plain text.
  size_t read(std::string_view text) {
    const size_t end = text.find(']');
    if (end == std::string_view::npos || end < 2 || end > 9) return 0;
    return apply(text.substr(1, end - 1)) ? end + 1 : 0;
  }
  uint8_t look() const { return look_; }
  Color color() const { return colors_.empty() ? Color::white : colors_.back(); }

 private:
  bool apply(std::string_view tag) {
    static constexpr std::string_view kLooks = "bius";
    const bool isEnd = tag.size() == 2 && tag[0] == '/';
    const size_t look = tag.size() == 1 || isEnd ? kLooks.find(tag.back()) : std::string_view::npos;
    if (look != std::string_view::npos) {
      const auto bit = static_cast<uint8_t>(1 << look);
      look_ = static_cast<uint8_t>(isEnd ? look_ & ~bit : look_ | bit);
      return true;
    }
    if (tag == "-") {
      if (!colors_.empty()) colors_.pop_back();
      return true;
    }
    Color color;
    if ((tag.size() != 6 && tag.size() != 8) || !Color::parse(concat("#", tag), color)) return false;
    colors_.push_back(color);
    return true;
  }

  uint8_t look_ = 0;
  std::vector<Color> colors_;
};

}  // namespace

UiTextLayout::UiTextLayout(std::string_view text, const UiTextStyle& style) : style_(style), lineWidths_(1) {
  Markup markup;
  const auto beginLine = [&] {
    fits_ = style.maxLines == 0 || lineCount() < style.maxLines;
    if (fits_) lineWidths_.push_back(0);
    return fits_;
  };
  for (size_t position = 0; position < text.size(); fitting_ = position) {
    if (style.hasMarkup && text[position] == '[') {
      if (const size_t length = markup.read(text.substr(position))) {
        position += length;
        continue;
      }
    }
    const char32_t character = nextCharacter(text, position);
    if (character == '\n' && !beginLine()) return;
    if (character < 32) continue;
    const float advance = style.typeface->advance(character, style.fontSize) + style.spacingX;
    const bool isFirst = glyphs_.empty() || glyphs_.back().line != lineCount() - 1;
    const bool isPast =
        style.maxWidth > 0 && std::nearbyint(lineWidths_.back() + advance) > static_cast<float>(style.maxWidth);
    if (isPast && !isFirst && !beginLine()) return;
    glyphs_.push_back({character, lineCount() - 1, lineWidths_.back(), advance, markup.look(), markup.color()});
    lineWidths_.back() += advance;
  }
}

float UiTextLayout::width() const { return *std::max_element(lineWidths_.begin(), lineWidths_.end()); }

float UiTextLayout::height() const {
  const auto lines = static_cast<float>(lineCount());
  return lines * static_cast<float>(style_.fontSize) + (lines - 1) * style_.spacingY;
}

}  // namespace engine
