#pragma once
#include <optional>

#include "Ground.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"
#include "engine/scene/EndsEvenUnwoken.h"

namespace engine {
class TweenPosition;
}

namespace brelm_resource {
struct ResUICommonTab;
}

namespace brelm {

class BrelmScrollView;
class UIEventData;

/// One tab, and the item that shows it; none while it is scrolled out of view.
struct BrelmCommonTabData {
  Ptr<brelm_resource::ResUICommonTab> m_res;
  Ptr<Transform> m_trans;
};

/// A vertical list of tabs, one for each row of the table ResUICommonTab that belongs to a window. Somewhere below it:
///
///   TabRoot           a panel, as large as the list
///   TabItem           a widget, with the labels "selected/label" and "unselected/label"
///   selectBox         slides to the chosen tab
///
/// A choice closes the content of all tabs, and then either calls the script or opens the tab's view in the window.
class BrelmCommonTab : public Component, public EndsEvenUnwoken {
 public:
  using InitCallBack = Delegate<void(const Ptr<Transform>& item, int tabID)>;
  /// Whether the row becomes a tab.
  using ActiveCallBack = Delegate<bool(int tabID)>;
  using ClickCallBack = Delegate<void(int tabID)>;

  /// Each callback may be none. Once it is set up, this only reads the rows again and ignores its arguments.
  void Init(const std::string& parentWindow, const InitCallBack& initCb, const ActiveCallBack& activeCb,
            const ClickCallBack& clickCb);
  /// From the next `Init` on the active callback alone decides, also for functions that the player has not opened.
  void SkipCheckOpenFunction() { m_skipOpenFunctionCheck = true; }
  /// Nothing for the chosen one. `isImmediately` spares the slide, `moveToTop` scrolls to it.
  void Select(int tabID, bool isImmediately, bool moveToTop);
  /// Fills the list anew.
  void Refresh();
  /// No tab is the chosen one, whatever is shown.
  void Clear() { m_curSelectTabID = -1; }
  /// The next `Init` sets it up anew.
  void Release();

  /// These two log an error when there is none, and answer 0 and nullptr.
  int GetFirstTabID() const;
  const BrelmCommonTabData* GetTabDataByID(int tabID) const;
  static int GetTabIDByClickName(std::string_view name);

  void onDestroy() override { Release(); }

 private:
  void SetTabsList();
  bool IsOffered(const brelm_resource::ResUICommonTab& row) const;
  void AddTabs();
  bool SetUpList();
  void SetSelectTween();
  void OnFillItem(const Ptr<Transform>& item, int index, int group);
  void OnClickItem(const Ptr<Transform>& clicked, int index, const Ptr<UIEventData>& data);
  void ShowChoice(const BrelmCommonTabData& tab, bool isImmediately);
  void CloseContent(const brelm_resource::ResUICommonTab& row) const;
  void OpenContent(const Ptr<brelm_resource::ResUICommonTab>& row);

  /// By their `sort`.
  List<BrelmCommonTabData> m_commonTabsLs;
  int m_curSelectTabID = -1;
  InitCallBack m_initCb;
  ActiveCallBack m_activeCb;
  ClickCallBack m_clickCb;
  std::string m_parentWindowName;
  bool m_skipOpenFunctionCheck = false, m_hasInit = false;
  Ptr<Transform> m_panelTrans, m_itemTrans;
  Ptr<TweenPosition> m_selectedTween;
  Vector3 m_boxScale = Vector3::one;
  Ptr<BrelmScrollView> m_scrollView;
  /// Where the template has "TabRoot".
  std::optional<float> m_panelHome;
  /// The frame event that is about to open a view.
  int m_openSeq = 0;
};

}  // namespace brelm
