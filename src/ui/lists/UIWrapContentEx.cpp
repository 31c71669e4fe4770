/*
 * Maps the positions of a wrapping list, shifted to count from 1, onto loopCnt entries, and
 * remembers each child's last entry so that repeats are not passed on.
 */
#include "ui/lists/UIWrapContentEx.h"

#include "core/tools/BrelmTools/Scene.h"
#include "engine/ui/layout/UiWrapContent.h"
#include "resources/instances/LatePlace.h"

namespace brelm {

int UIWrapContentEx::FormatNum(int count, int number) {
  // With 5 entries, 7 gives 2, while 5 and 0 both give 5; -1 leaves a rest of -1 and gives 4.
  if (count < 1) throw InvalidArgument(concat("a list cannot go round in ", count, " entries"));
  const int rest = number % count;
  return rest > 0 ? rest : rest + count;
}

void UIWrapContentEx::onWake() {
  if (!wrapContent) wrapContent = BrelmTools::GetOrAddComponent<UiWrapContent>(object());
  wrapContent->onInitializeItem = [self = Ptr<UIWrapContentEx>(this)](const Ptr<SceneObject>& child, int wrap,
                                                                      int real) {
    if (self) self->Report(child, wrap + 1, real + 1);
  };
}

void UIWrapContentEx::onDestroy() {
  onScroll = nullptr;
  wrapContent = nullptr;
  objIndexList.clear();
}

void UIWrapContentEx::Report(const Ptr<SceneObject>& child, int wrapIndex, int realIndex) {
  if (!onScroll) return;
  const int index = FormatNum(loopCnt, realIndex);
  // A new child starts at 0, which FormatNum never returns, so its first report gets through.
  if (std::exchange(objIndexList[child], index) == index) return;
  TurnMark::Next(child);
  onScroll(child, wrapIndex, index);
}

}  // namespace brelm
