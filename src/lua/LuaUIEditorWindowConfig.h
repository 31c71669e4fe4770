#pragma once
#include "Ground.h"
#include "engine/scene/Component.h"

namespace brelm {

/// What the editor's tool for script windows has noted on a window: its nodes by their use.
class LuaUIEditorWindowConfig : public Component {
 public:
  List<Ptr<Transform>> recrodNode_normalTrans, recordNode_btnTab, recordNode_scrollView, recordNode_scrollViewChildItem,
      recordNode_clickItem;
};

}  // namespace brelm
