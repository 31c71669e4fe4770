#include "engine/ui/text/Font.h"

#include "engine/base/Text.h"
#include "engine/base/TextNode.h"

namespace engine {
namespace {

/// The last character of the scripts that are written narrow.
constexpr char32_t kLastNarrow = 0x2E7F;

class StandardTypeface : public Typeface {
 public:
  float advance(char32_t character, int fontSize) const override {
    return static_cast<float>(fontSize) * (character <= kLastNarrow ? 0.5f : 1.0f);
  }
};

}  // namespace

const Typeface& Typeface::standard() {
  static const StandardTypeface typeface;
  return typeface;
}

float Font::advance(char32_t character, int fontSize) const {
  const auto found = advances_.find(character);
  if (found == advances_.end()) return standard().advance(character, fontSize);
  return found->second * static_cast<float>(fontSize);
}

void Font::readBytes(const std::string& bytes) {
  if (bytes.find('\0') == std::string::npos) Asset::readBytes(bytes);
}

void Font::readText(const TextNode& text) {
  if (text.isNone()) return;
  const auto size = text.get<float>("size", 1);
  if (size <= 0) text.at("size").fail("a font has a size above 0");
  const TextNode* advances = text.find("advances");
  if (!advances) return;
  for (const auto& [name, width] : advances->members) {
    size_t position = 0;
    const char32_t character = name.empty() ? 0 : nextCharacter(name, position);
    if (name.empty() || position != name.size()) width.fail("an advance stands behind a single character");
    setAdvance(character, width.as<float>() / size);
  }
}

}  // namespace engine
