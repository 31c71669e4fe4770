/*
 * Reads colours from hex digits, names or asset values and turns them back into bytes. The hex and
 * name forms are first brought to one number, RRGGBBAA, which `ofDigits` takes apart. `Convert`
 * accepts a boxed colour, a text or a list of numbers, and `fit` is to be asked before `from`.
 */
#include "engine/math/Color.h"

#include <charconv>

namespace engine {
namespace {

struct NamedColor {
  std::string_view name;
  uint32_t rgb;
};
constexpr NamedColor kNames[] = {
    {"aqua", 0x00FFFF},    {"black", 0x000000},  {"blue", 0x0000FF},   {"brown", 0xA52A2A}, {"cyan", 0x00FFFF},
    {"fuchsia", 0xFF00FF}, {"gray", 0x808080},   {"green", 0x008000},  {"grey", 0x808080},  {"lime", 0x00FF00},
    {"magenta", 0xFF00FF}, {"maroon", 0x800000}, {"navy", 0x000080},   {"olive", 0x808000}, {"orange", 0xFFA500},
    {"purple", 0x800080},  {"red", 0xFF0000},    {"silver", 0xC0C0C0}, {"teal", 0x008080},  {"white", 0xFFFFFF},
    {"yellow", 0xFFFF00},
};

Color ofDigits(uint32_t rgba) {
  return Color::fromBytes(static_cast<uint8_t>(rgba >> 24), static_cast<uint8_t>(rgba >> 16),
                          static_cast<uint8_t>(rgba >> 8), static_cast<uint8_t>(rgba));
}

bool parseDigits(std::string_view digits, Color& color) {
  uint32_t value = 0;
  const auto result = std::from_chars(digits.data(), digits.data() + digits.size(), value, 16);
  // Every character must have been a hex digit: parsing stops at the first other one, and more
  // digits than 32 bits hold give an error.
  if (digits.empty() || result.ec != std::errc() || result.ptr != digits.data() + digits.size()) return false;
  switch (digits.size()) {
    case 3:
      // Spreads the three digits so that times 0x11 doubles each: F80 becomes 0x0F0800, then
      // 0xFF8800, and with full cover 0xFF8800FF.
      value = (value & 0xF00) << 8 | (value & 0xF0) << 4 | (value & 0xF);
      color = ofDigits(value * 0x11 << 8 | 0xFF);
      return true;
    case 6:
      color = ofDigits(value << 8 | 0xFF);
      return true;
    case 8:
      color = ofDigits(value);
      return true;
    default:
      return false;
  }
}

// Holding the channel to 0..1 first keeps the cast within a byte; 0.5 gives 127.5 and rounds to
// 128.
uint8_t byteOf(float channel) { return static_cast<uint8_t>(std::nearbyint(clamp01(channel) * 255)); }

}  // namespace

bool Color::parse(std::string_view text, Color& color) {
  if (text.starts_with('#')) return parseDigits(text.substr(1), color);
  // The names in the table are lower case, so the text must be, too.
  const std::string name = lowerText(std::string(text));
  for (const NamedColor& known : kNames) {
    if (known.name != name) continue;
    color = ofDigits(known.rgb << 8 | 0xFF);
    return true;
  }
  return false;
}

std::array<uint8_t, 4> Color::bytes() const { return {byteOf(r), byteOf(g), byteOf(b), byteOf(a)}; }

Fit Convert<Color>::fit(const Value& value) {
  // Any text fits here; whether it names a colour shows in `from`, which throws if not.
  if (value.kind() == Value::Kind::Text) return Fit::Converted;
  if (value.kind() != Value::Kind::Object) return Fit::No;
  if (holds<Color>(value.object())) return Fit::Exact;
  return isNumberList(value, 3, 4) ? Fit::Converted : Fit::No;
}

Color Convert<Color>::from(const Value& value) {
  if (value.kind() == Value::Kind::Text) {
    Color color;
    if (!Color::parse(value.text(), color)) throw InvalidArgument(concat("no colour: ", value.text()));
    return color;
  }
  if (holds<Color>(value.object())) return unbox<Color>(value.object());
  // The last 1 stays when the list has three numbers, which makes the colour opaque.
  float n[4] = {0, 0, 0, 1};
  readNumberList(value, n, 3);
  return {n[0], n[1], n[2], n[3]};
}

}  // namespace engine
