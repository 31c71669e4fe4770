#pragma once
#include <string>

#include "Ground.h"
#include "engine/base/Delegate.h"
#include "ui/lists/ViewDirection.h"

namespace engine {
class SceneObject;
class Transform;
}  // namespace engine

namespace brelm {

class UIEventData;

/// Where the first items of a list lie.
enum class ScrollViewShowType { Left, Right, Top, Bottom, Center };

/// Fills an item with the entry of that index, counted from 0.
using Brelm3DScrollViewItemInitCallBack =
    Delegate<void(const Ptr<Transform>& item, int index, const Ptr<UIEventData>& data)>;

/// What a 3D list is made of.
struct Brelm3DScrollViewData {
  /// Of the area in its view.
  std::string m_rootName;
  int m_itemNum = 0;
  Brelm3DScrollViewItemInitCallBack m_initCB;
  Ptr<SceneObject> m_itemGo;
  /// Items grow towards the middle; the list has no ends; its indices run upwards.
  bool m_needScale = false, m_isCircle = false, m_isReverse = false;
  ScrollViewShowType m_showType = ScrollViewShowType::Left;
  ViewDirection m_dir = ViewDirection::Horizontal;
  Delegate<void()> m_OnDragCB, m_OnDragStartCB, m_OnDragEndCB;
  /// The list has come to rest, or an entry was selected.
  Delegate<void()> m_RollStopCB;
};

}  // namespace brelm
