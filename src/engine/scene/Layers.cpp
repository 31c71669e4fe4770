#include "engine/scene/Layers.h"

#include <array>

#include "engine/base/Containers.h"
#include "engine/base/Error.h"
#include "engine/base/ProcessState.h"
#include "engine/base/Text.h"

namespace engine {
namespace {

struct LayerNames {
  std::array<std::string, Layers::kCount> names{"Default", "", "Ignore Raycast"};
};

}  // namespace

void Layers::load(std::string_view table) {
  LayerNames read{};
  read.names = {};
  int lineNumber = 0;
  for (const std::string& line : splitText(table, "\n")) {
    ++lineNumber;
    const std::string text = trimText(line);
    if (text.empty() || text.front() == '#') continue;
    const size_t blank = text.find_first_of(" \t");
    int32_t layer = -1;
    if (blank == std::string::npos || !parseNumber(text.substr(0, blank), layer) || layer < 0 || layer >= kCount) {
      throw FormatError(
          concat("layer table, line ", lineNumber, ": wanted a number from 0 to 31 and a name, found \"", text, "\""));
    }
    read.names[static_cast<size_t>(layer)] = trimText(text.substr(blank));
  }
  processState<LayerNames>() = read;
}

int Layers::number(std::string_view name) {
  const auto& names = processState<LayerNames>().names;
  for (size_t i = 0; i < names.size() && !name.empty(); ++i) {
    if (names[i] == name) return static_cast<int>(i);
  }
  return -1;
}

std::string Layers::name(int number) {
  if (number < 0 || number >= kCount) throwIndexOutOfRange(number, kCount);
  return processState<LayerNames>().names[static_cast<size_t>(number)];
}

uint32_t Layers::mask(std::initializer_list<std::string_view> names) {
  uint32_t bits = 0;
  for (const std::string_view name : names) {
    if (const int layer = number(name); layer >= 0) bits |= 1u << layer;
  }
  return bits;
}

}  // namespace engine
