#pragma once
#include "Ground.h"
#include "ui/models/lists/BrScrollViewMono.h"
#include "ui/models/lists/Brelm3DScrollViewData.h"

namespace brelm {

class UIScrollAnimationList;

/// Makes a carousel (`UIScrollAnimationList`) of an area that has a scroll view and a node "Grid". It gets its camera
/// only when the scripts call `InitCamera`.
class Brelm3DCenterScaleScrollView : public BrScrollViewMono {
 public:
  using ItemCallback = Delegate<void(const Ptr<Transform>& item, int index)>;

  Brelm3DCenterScaleScrollView();
  ~Brelm3DCenterScaleScrollView() override;

  static Ptr<Brelm3DCenterScaleScrollView> Create(const Ptr<Transform>& area, const Ptr<SceneObject>& itemGo,
                                                  const ItemCallback& initCB, ScrollViewShowType showType,
                                                  ViewDirection dir, const ItemCallback& onCenter,
                                                  const ItemCallback& onLastCenter, float scaleValue);
  /// Sets the carousel up with the template and callbacks that it was created with.
  void Init(const Ptr<Transform>& area, ViewDirection dir, float scaleValue);
  void OnRefresh(int count);
  void JumpToCenter(int index);
  void Release() override { m_data = {}; }

 private:
  struct Brelm3DCenterScaleScrollViewData {
    Ptr<SceneObject> m_itemGo;
    ItemCallback m_initCB, m_oncenterCB, m_lastOncenterCB;
  };

  Brelm3DCenterScaleScrollViewData m_data;
  Ptr<UIScrollAnimationList> scrollAni;
};

}  // namespace brelm
