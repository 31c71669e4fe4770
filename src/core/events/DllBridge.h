#pragma once
#include <string>

#include "Ground.h"

namespace brelm {

/// What scripts put behind the clips of a timeline: text, sound and skipping. An empty callback never takes the place
/// of a real one; readers test for an empty one before they call.
class DllBridge {
 public:
  using TextCallback = Delegate<void(int textId)>;
  using AudioCallback = Delegate<void(const std::string& audioId)>;
  using SkipCallback = Delegate<void(bool)>;
  using LabelCallback = Delegate<std::string(int label)>;

  static void InjectionTextCallback(const TextCallback& callback);
  static void InjectionAudioCallback(const AudioCallback& callback);
  static void InjectionSkipCallback(const SkipCallback& callback);
  /// The look-up of label texts, for scripts.
  static void InjectorGetTextForLabel(const LabelCallback& callback);

  static const TextCallback& TextPlayableCallback();
  static const AudioCallback& AudioPlayableCallback();
  static const SkipCallback& SkipPlayableCallback();
  static const LabelCallback& GetTextForLabel();
};

}  // namespace brelm
