#pragma once
#include <optional>

#include "ui/lists/pooled/BrelmScrollViewBase.h"

namespace brelm {

/// A long list whose entries differ in size and template, like the lines of a chat. Only those that touch the view
/// exist; each is measured by its box collider after it was filled, and stands edge to edge with its neighbours. The
/// head of the list is its top or left end.
class BrelmNewChatScrollView : public BrelmScrollViewBase {
 public:
  /// Names the template of an entry.
  using GetItemNameCallback = Delegate<std::string(int index)>;

  void SetGetItemNameCallback(const GetItemNameCallback& callback) { m_GetItemNameCallback = callback; }
  /// A reversed list begins with its last entry at the tail of the view.
  void SetIsReverse(bool isReverse) { m_isReverse = isReverse; }

  /// The list has so many entries now. It begins anew, with `dataIndex` at the head of the view unless it is reversed,
  /// when asked to and when its end is in view; a reader who has scrolled elsewhere stays there.
  void RefreshScroll(int count, bool reset, int dataIndex);
  /// Fills an entry again if it is shown. Those behind it make room for its new size; those before it do where what is
  /// under a finger, or the end that somebody reads, would run away.
  void RefreshItemByIndex(int index);

  /// Entries that are shorter than the view together always go to its start.
  Vector2 CaculateContrainRect(const Vector2& minRect, const Vector2& maxRect, const Vector2& minArea,
                               const Vector2& maxArea) override;
  /// Beyond the ends the content follows ever less, like a rubber band.
  Vector2 CaculateDragOffset(const Vector2& offset) override;

  void ClearUsedItems() override;
  void Release() override;
  void onFrame() override;
  void onLateFrame() override;

 private:
  enum class Vertex { Head, Tail };

  struct ChatItem {
    /// From the item's place to its top left corner, or its bottom right one.
    Vector2 GetVertexOffset(Vertex vertex) const;
    Vector2 GetVertexLocalPosition(Vertex vertex) const;
    void Move(const Vector2& way) const;

    Ptr<Transform> mTrans;
    Ptr<BoxCollider> mBoxCollider;
    std::string mItemName;
    int mIndex = 0;
  };

  /// How far an edge of the item lies beyond an edge of the view, outwards. Not by way of the world: in a window that
  /// grows from nothing all entries would seem to be in view.
  float Beyond(const ChatItem& item, Vertex itemEdge, Vertex viewEdge) const;
  bool CheckBottomItemOutView() const;
  /// All entries are shown.
  bool IsWhole() const { return m_ShowItemList.count() == m_ItemCount; }
  /// Where the entry under the finger stands; before them all for a finger beside the entries, none without a finger.
  std::optional<int> HeldPlace() const;
  void GoToEnd();
  void UpdateView(int dataIndex);
  /// Adds one item at that end; `firstIndex` where none is shown. Tells whether there was room and an entry for it.
  bool Grow(Vertex end, int firstIndex);
  std::optional<ChatItem> CreateChatItem(const std::string& itemName, int itemIndex);
  void RecycleChatItem(int place);

  GetItemNameCallback m_GetItemNameCallback;
  /// Consecutive entries, the head first.
  List<ChatItem> m_ShowItemList;
  int m_ItemCount = 0;
  /// Counts the refreshes: a script that is asked for an item may start one.
  unsigned m_generation = 0;
  bool m_isReverse = false, m_needResetBounds = false;
  /// An entry has pushed the end, which was in view, out of it, since what is under a finger stays where it is. Once
  /// the finger has gone without a pull the list goes there.
  bool m_leavesEnd = false;
};

}  // namespace brelm
