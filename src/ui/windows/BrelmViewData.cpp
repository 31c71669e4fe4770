/*
 * Fills the creation data of a view from its row in the window table; without a row the defaults
 * stay, and canDestory is true.
 */
#include "ui/windows/BrelmViewData.h"

#include "schema/tables/interface.h"
#include "ui/BrelmWindowMgr.h"

namespace brelm {

BrelmViewData::BrelmViewData(std::string name, bool isWindow, bool show, std::string node)
    : viewName(std::move(name)),
      isWinParent(isWindow),
      initShow(show),
      nodeName(std::move(node)),
      viewOption(BrelmViewOption::RessType_Never) {
  const Ptr<BrelmWindowMgr>& windows = BrelmWindowMgr::Instance();
  const Ptr<ResWindowConfig> row = windows->GetWindowConfigDic().valueOr(viewName, nullptr);
  if (!row) return;
  // A 0 in the table means not set, so RessType_Never and the layer -1 stay.
  if (row->viewOption != 0) viewOption = static_cast<BrelmViewOption>(row->viewOption);
  if (row->staticLayer != 0) staticLayer = row->staticLayer;
  canDestory = windows->WindowCanDestroy(viewName);
}

}  // namespace brelm
