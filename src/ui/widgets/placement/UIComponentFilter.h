#pragma once
#include "Ground.h"
#include "engine/scene/Component.h"

namespace brelm {

/// Tells the tool that writes scripts for windows what a node is. In the running game it does nothing.
class UIComponentFilter : public Component {
 public:
  enum class BrelmUIExportNodeType {
    NormalNode,
    GroupNode,
    ParentNode,
    ScrollViewNode,
    ScrollItemNode,
    ItemNode,
    VariableScrollNode
  };

  /// The classes of the components that the script gets.
  List<std::string> m_exportComponentList;
  /// Of a list: its items, and the class that is written for them.
  List<Ptr<UIComponentFilter>> srollViewItemList;
  std::string scrollViewItemClassName, scrollViewItemClassPath;
  bool isExportLua = true;
  BrelmUIExportNodeType nodeType = BrelmUIExportNodeType::NormalNode;
  int groupCount = 0;
  std::string groupName;

  /// The classes that could be exported, and whether each is.
  OrderedMap<std::string, bool> GetComponentNames() const;
  void ChangeExportComponents(const List<std::string>& names) { m_exportComponentList = names; }
  /// The exported ones, ready to stand between two quotes as a list of texts.
  std::string GetGetComponentNameStr() const { return joinText(m_exportComponentList, "\", \""); }
  /// Takes both from the children: their number, and the first one's name without its digits.
  void GetGroupNameAndCount();
};

}  // namespace brelm
