#pragma once
#include "Ground.h"
#include "engine/animation/Timeline.h"
#include "engine/animation/TimelineBehaviour.h"

namespace engine {
class UiLabel;
}  // namespace engine

namespace brelm {

/// A clip of a scripted scene that asks the scripts, through `DllBridge`, to show a line.
class TextPlayableBehaviour : public TimelineBehaviour {
 public:
  void onPlay() override;
  /// The label "Text" of the scene's "Canvas", unless there is one already.
  void FindTextContent();

  int TextId = 0;
  Ptr<UiLabel> subText;
};

class TextPlayableAssert : public TimelineClip {
 public:
  Ptr<TimelineBehaviour> createBehaviour(const Ptr<SceneObject>& director) override;

  int textId = 0;
  /// A note for the author.
  std::string content;
};

class TextPlayableTrack : public TimelineTrack {};

}  // namespace brelm
