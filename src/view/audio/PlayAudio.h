#pragma once
#include <string>

#include "Ground.h"
#include "engine/base/Containers.h"
#include "engine/base/ProcessState.h"
#include "engine/scene/Component.h"
#include "engine/ui/touch/UiEventReceiver.h"

namespace brelm {

/// The sounds of a control or a view. It only names them: the audio system and the windows play them.
class PlayAudio : public Component, public UiEventReceiver {
 public:
  /// What the list is for: a click, the view's music, a press, the view's opening.
  enum class AudioType { UIButton = 0, UIView = 1, UIPress = 2, UIViewAudio = 3, None = 4 };
  struct AudioPlayItem {
    std::string AudioName;
    /// Milliseconds.
    int DelayTime = 0;
  };
  struct State {
    Delegate<void(const Ptr<PlayAudio>& control, int audioId)> onPlayCallback;
  };
  static State& Shared() { return processState<State>(); }

  void onClick() override {
    if (Shared().onPlayCallback) Shared().onPlayCallback(this, audioId);
  }

  /// A row of the interface's sounds, played at every click.
  int audioId = 0;
  AudioType ClickType = AudioType::UIButton;
  List<AudioPlayItem> Audios;
};

}  // namespace brelm
