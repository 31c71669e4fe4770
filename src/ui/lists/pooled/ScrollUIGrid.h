#pragma once
#include "Ground.h"
#include "engine/math/Vector2.h"
#include "ui/lists/ViewDirection.h"

namespace engine {
class Transform;
}

namespace brelm {

/// The layout of a grid list: lines of equal cells, one behind the other along the scroll axis. Only the lines in view
/// and one more on each side hold items; they are asked of the owner and given back to it as the view moves. What a
/// move costs does not depend on how many lines there are.
///
/// Sizes are kept as (across, along), places along the axis count from the start of the content. Queries count the
/// items of a template from 1, and 0 is the first as well.
class ScrollUIGrid {
 public:
  using Arrangement = ViewDirection;
  using CreateItemCallBack = Delegate<Ptr<Transform>(const std::string& name, int index, bool resetTween, int group)>;
  using ReturnItemCallBack = Delegate<void(const std::string& name, const Ptr<Transform>& item)>;
  using OnInitAllCall = Delegate<void()>;

  void Init(const Ptr<Transform>& rootTrans, const Vector2& viewSize, Arrangement arrangement,
            const CreateItemCallBack& create, const ReturnItemCallBack& giveBack);
  void ResetAreaSize(const Vector2& viewSize) { m_areaSize = AcrossAndAlong(viewSize); }
  /// The width and height of a template's cells.
  void AddItem(const std::string& name, const Vector2& cellSize) { m_itemSizeDic[name] = AcrossAndAlong(cellSize); }
  /// Off gives every line its items at once and for good.
  void SetNeedUnUseHide(bool recycles) { m_needUnUseHide = recycles; }
  /// Called after each `CreateItem`.
  void SetAllItemInitCallback(const OnInitAllCall& callback) { m_onInitAllCall = callback; }

  /// Appends lines for so many items; nothing for a template without a cell size.
  void CreateItem(const std::string& name, int count, int group, bool needResetTween);
  /// The view has moved: by the start position of the item root less its present one, on the axis.
  void Update(float offset);
  /// Forgets the lines. Their items are the owner's to take back.
  void Clear();
  /// After `Clear`: the view is at the start.
  void RePosition();

  /// Those that are placed, in the order of the layout.
  List<Ptr<Transform>> PlacedItems() const;
  /// Those of a group, in the order in which they were placed; nullptr for a group that never had any.
  const List<Ptr<Transform>>* GetGroupItems(int group) const { return m_groupDic.get(group); }
  /// The middle of the item's line; 0 when there is no such item.
  float GetItemPosByIndex(const std::string& name, int number) const;
  /// Where the middle of the view is, in the space of the item root, when the item's line stands at its start, as far
  /// as the ends of the content allow. Not a number when there is no such item.
  float GetCameraPosByNameAndIndex(const std::string& name, int number, bool ignoreLimit) const;
  float GetCameraPosByTrans(const Ptr<Transform>& item) const;

  /// Lengths along the axis: of the content, of a template's cell and of the view.
  float GetBottomPos() const;
  float GetItemSize(const std::string& name) const { return m_itemSizeDic.valueOr(name, {}).y; }
  float GetAreaSize() const { return m_areaSize.y; }

 private:
  /// A row of a vertical list or a column of a horizontal one, of one template.
  struct CPerLineData : Object {
    float Start() const { return m_linePos - m_cellSize.y / 2; }
    float End() const { return m_linePos + m_cellSize.y / 2; }

    std::string m_transName;
    /// Empty while the line is out of view.
    List<Ptr<Transform>> m_transLs;
    Vector2 m_cellSize;
    /// Its middle.
    float m_linePos = 0;
    int m_lineIndex = 0, m_group = 0;
    /// The index of its first item, how many it has, and how many would fit.
    int m_firstIndex = 0, m_lineNum = 0, m_maxPerLine = 1;
  };

  bool IsVertical() const { return m_arrentment == Arrangement::Vertical; }
  Vector2 AcrossAndAlong(const Vector2& size) const { return IsVertical() ? size : Vector2(size.y, size.x); }
  /// The last one beyond the end, and -1 without lines.
  int LineAt(float distance) const;
  const CPerLineData* LineOf(const std::string& name, int number) const;
  float TargetOf(const CPerLineData* line, bool ignoreLimit) const;

  /// False when a callback has cleared the grid meanwhile.
  bool FillLine(int index, bool needResetTween);
  bool CreateLineItem(CPerLineData& line, int column, bool needResetTween);
  void EmptyLine(CPerLineData& line);

  Ptr<Transform> m_rootTrans;
  CreateItemCallBack m_createCallBack;
  ReturnItemCallBack m_returnCallBack;
  OnInitAllCall m_onInitAllCall;
  Arrangement m_arrentment = Arrangement::Horizontal;
  Vector2 m_areaSize;
  bool m_needUnUseHide = true;
  OrderedMap<std::string, Vector2> m_itemSizeDic;

  List<Ptr<CPerLineData>> m_transLineLs;
  OrderedMap<std::string, int> m_itemCounts;
  OrderedMap<int, List<Ptr<Transform>>> m_groupDic;
  /// Counts the clearings.
  unsigned m_generation = 0;
  /// The first and last line that hold items; each may lie just outside the list.
  int m_canSeeMin = 0, m_canSeeMax = 0;
  float m_currentCameraPos = 0;
};

}  // namespace brelm
