/*
 * Arranges items in lines one behind the other and keeps only the lines around the view filled.
 * CreateItem appends lines and fills those in reach; Update shifts the window of visible lines,
 * giving items back through one callback and asking for new ones through the other. Distances
 * along the scroll axis are measured from the start of the list, with y of the area and cell sizes
 * lying on that axis and x across it. A callback may clear the grid in the middle of a fill, which
 * m_generation reveals.
 */
#include "ui/lists/pooled/ScrollUIGrid.h"

#include <cmath>

#include "engine/scene/Transform.h"
#include "ui/lists/STweenerItem.h"

namespace brelm {

void ScrollUIGrid::Init(const Ptr<Transform>& rootTrans, const Vector2& viewSize, Arrangement arrangement,
                        const CreateItemCallBack& create, const ReturnItemCallBack& giveBack) {
  m_rootTrans = rootTrans;
  m_arrentment = arrangement;
  m_createCallBack = create;
  m_returnCallBack = giveBack;
  ResetAreaSize(viewSize);
}

void ScrollUIGrid::Clear() {
  // Tells a fill that is still running that its lines are gone. Items are not given back here, and
  // groups keep their entries with empty lists.
  ++m_generation;
  m_transLineLs.clear();
  m_itemCounts.clear();
  for (auto& [group, items] : m_groupDic) items.clear();
}

void ScrollUIGrid::RePosition() {
  m_currentCameraPos = 0;
  m_canSeeMin = m_canSeeMax = 0;
}

// ---- Lines and their items

void ScrollUIGrid::CreateItem(const std::string& name, int count, int group, bool needResetTween) {
  if (!m_itemSizeDic.contains(name)) return;
  const Vector2 cell = m_itemSizeDic.at(name);
  // An area of 640 takes three cells of 200, so ten items make lines of 3, 3, 3 and 1. A cell
  // wider than the area still gets a line.
  const int perLine = std::max(truncateTo<int>(m_areaSize.x / cell.x), 1);
  const float viewEnd = m_currentCameraPos + m_areaSize.y;

  for (int left = count; left > 0; left -= perLine) {
    const float start = GetBottomPos();
    const auto line = make<CPerLineData>();
    line->m_transName = name;
    line->m_cellSize = cell;
    line->m_linePos = start + cell.y / 2;
    line->m_lineIndex = m_transLineLs.count();
    line->m_group = group;
    line->m_lineNum = std::min(left, perLine);
    line->m_maxPerLine = perLine;
    // Counted for each template across calls: if ten items of this name exist, the new line starts
    // at index 10.
    line->m_firstIndex = m_itemCounts[name];
    m_itemCounts[name] += line->m_lineNum;
    m_transLineLs.add(line);

    // At the end of a list the margin already reaches over the next line, which would never enter it.
    if (m_needUnUseHide && start >= viewEnd && line->m_lineIndex > m_canSeeMax) continue;
    // Raised before the fill, because Update gives back only lines within the remembered window.
    m_canSeeMax = std::max(m_canSeeMax, line->m_lineIndex);
    // False means that a callback cleared the grid; the lines of this call no longer belong to it,
    // and m_onInitAllCall is not called.
    if (!FillLine(line->m_lineIndex, needResetTween)) return;
  }
  if (m_onInitAllCall) m_onInitAllCall();
}

bool ScrollUIGrid::FillLine(int index, bool needResetTween) {
  // The pointer is copied to keep the line alive if a callback clears the list. A line that has
  // items is left alone, so none is made twice.
  const Ptr<CPerLineData> line = m_transLineLs[index];
  if (!line->m_transLs.empty()) return true;
  for (int column = 0; column < line->m_lineNum; ++column) {
    if (!CreateLineItem(*line, column, needResetTween)) return false;
  }
  return true;
}

bool ScrollUIGrid::CreateLineItem(CPerLineData& line, int column, bool needResetTween) {
  const unsigned generation = m_generation;
  const auto item = m_createCallBack(line.m_transName, line.m_firstIndex + column, needResetTween, line.m_group);
  if (generation != m_generation) return false;
  // Without an item the column stays blank, and the rest of the line is still filled.
  if (!item) return true;

  if (item->parent() != m_rootTrans) item->setParent(m_rootTrans);
  // A short last line keeps the columns of a full one.
  const float across = line.m_cellSize.x * (static_cast<float>(column) - static_cast<float>(line.m_maxPerLine - 1) / 2);
  // Three cells of 200 sit at -200, 0 and 200 across; a single item in the last line sits at -200.
  item->setLocalPosition(IsVertical() ? Vector3(across, -line.m_linePos) : Vector3(line.m_linePos, -across));
  STweenerItem::Rebase(*item);
  line.m_transLs.add(item);
  m_groupDic[line.m_group].add(item);
  return true;
}

void ScrollUIGrid::EmptyLine(CPerLineData& line) {
  // The line is emptied before the callbacks run, which also marks it as due for filling when it
  // enters again.
  for (const auto& item : std::exchange(line.m_transLs, {})) {
    m_returnCallBack(line.m_transName, item);
    m_groupDic[line.m_group].remove(item);
  }
}

int ScrollUIGrid::LineAt(float distance) const {
  const auto found = std::partition_point(m_transLineLs.begin(), m_transLineLs.end(),
                                          [&](const Ptr<CPerLineData>& line) { return line->End() < distance; });
  return std::min(static_cast<int>(found - m_transLineLs.begin()), m_transLineLs.count() - 1);
}

void ScrollUIGrid::Update(float offset) {
  m_currentCameraPos = IsVertical() ? -offset : offset;
  // One line of margin on either side: with cells of 100, a view of 400 and a position of 250, the
  // window is 1 to 7. It may reach past both ends of the list, so the loops below bound their
  // indexes.
  const int min = LineAt(m_currentCameraPos) - 1, max = LineAt(m_currentCameraPos + m_areaSize.y) + 1;
  const int oldMin = std::exchange(m_canSeeMin, min), oldMax = std::exchange(m_canSeeMax, max);
  if (!m_needUnUseHide) return;

  // Lines leave first, so that those that enter get their items. Both go in the direction of the move.
  const int last = m_transLineLs.count() - 1;
  for (int i = std::max(oldMin, 0); i < min && i <= std::min(oldMax, last); ++i) EmptyLine(*m_transLineLs[i]);
  for (int i = std::min(oldMax, last); i > max && i >= std::max(oldMin, 0); --i) EmptyLine(*m_transLineLs[i]);
  for (int i = std::min({oldMin - 1, max, last}); i >= std::max(min, 0); --i) {
    if (!FillLine(i, true)) return;
  }
  for (int i = std::max({oldMax + 1, min, 0}); i <= std::min(max, last); ++i) {
    if (!FillLine(i, true)) return;
  }
}

// ---- Queries

List<Ptr<Transform>> ScrollUIGrid::PlacedItems() const {
  List<Ptr<Transform>> items;
  for (const auto& line : m_transLineLs) items.addRange(line->m_transLs);
  return items;
}

const ScrollUIGrid::CPerLineData* ScrollUIGrid::LineOf(const std::string& name, int number) const {
  for (const auto& line : m_transLineLs) {
    // Numbers count from 1 and m_firstIndex from 0, so a line with first index 3 and three items
    // holds numbers 4 to 6. The first line that reaches the number is the right one, as indexes of
    // a template ascend.
    if (line->m_firstIndex + line->m_lineNum >= number && line->m_transName == name) return line.get();
  }
  return nullptr;
}

float ScrollUIGrid::TargetOf(const CPerLineData* line, bool ignoreLimit) const {
  if (!line) return NAN;
  const float halfView = m_areaSize.y / 2;
  float middle = line->Start() + halfView;
  // With a view of 400 and a list of 1000, a line starting at 900 would put the middle at 1100; it
  // is held to 800. The inner maximum keeps the bounds in order for lists shorter than the view.
  if (!ignoreLimit) middle = std::clamp(middle, halfView, std::max(halfView, GetBottomPos() - halfView));
  return IsVertical() ? -middle : middle;
}

float ScrollUIGrid::GetItemPosByIndex(const std::string& name, int number) const {
  const CPerLineData* line = LineOf(name, number);
  return line ? line->m_linePos : 0;
}

float ScrollUIGrid::GetCameraPosByNameAndIndex(const std::string& name, int number, bool ignoreLimit) const {
  return TargetOf(LineOf(name, number), ignoreLimit);
}

float ScrollUIGrid::GetCameraPosByTrans(const Ptr<Transform>& item) const {
  for (int i = std::max(m_canSeeMin, 0); item && i < std::min(m_canSeeMax, m_transLineLs.count()); ++i) {
    if (m_transLineLs[i]->m_transLs.contains(item)) return TargetOf(m_transLineLs[i].get(), false);
  }
  return NAN;
}

// Also the place where the next line will start.
float ScrollUIGrid::GetBottomPos() const { return m_transLineLs.empty() ? 0 : m_transLineLs.back()->End(); }

}  // namespace brelm
