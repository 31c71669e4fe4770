/*
 * Keeps the list of presets, the chosen index and a separate copy of the values in force. Changes
 * made through current() don't reach the preset and are lost at the next choice.
 */
#include "engine/render/QualitySettings.h"

#include <algorithm>

#include "engine/base/Error.h"
#include "engine/base/ProcessState.h"

namespace engine {
namespace {

struct Quality {
  QualitySettings current;
  List<QualitySettings> presets{QualitySettings()};
  int preset = 0;
};

}  // namespace

QualitySettings& QualitySettings::current() { return processState<Quality>().current; }
int QualitySettings::preset() { return processState<Quality>().preset; }

void QualitySettings::setPresets(const List<QualitySettings>& presets) {
  if (presets.empty()) throw InvalidArgument("there must be a preset of quality settings");
  processState<Quality>().presets = presets;
  choose(0);
}

void QualitySettings::choose(int preset) {
  auto& quality = processState<Quality>();
  // With three presets, 5 becomes 2 and -1 becomes 0. This needs a list that isn't empty, which
  // setPresets insists on.
  quality.preset = std::clamp(preset, 0, quality.presets.count() - 1);
  quality.current = quality.presets[quality.preset];
}

}  // namespace engine
