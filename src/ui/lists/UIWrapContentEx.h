#pragma once
#include "Ground.h"
#include "engine/scene/Component.h"

namespace engine {
class UiWrapContent;
}

namespace brelm {

/// Makes the endless list beside it go round in `loopCnt` entries, and tells of a child only when it has to show
/// another one than before.
class UIWrapContentEx : public Component {
 public:
  /// Both numbers count from 1.
  using OnScrollCallback = Delegate<void(const Ptr<SceneObject>& child, int wrapIndex, int index)>;

  OnScrollCallback onScroll;
  /// The one on the same object unless set.
  Ptr<UiWrapContent> wrapContent;
  int loopCnt = 1;

  /// Any number wrapped into 1 to `count`. Throws InvalidArgument for a count below 1.
  static int FormatNum(int count, int number);

  void onWake() override;
  void onDestroy() override;

 private:
  void Report(const Ptr<SceneObject>& child, int wrapIndex, int realIndex);

  OrderedMap<Ptr<SceneObject>, int> objIndexList;
};

}  // namespace brelm
