/*
 * Keeps one waiting window open for as long as something waits, and opens or closes the popup.
 * Waits are marked by kind and sequence number in m_openSeq, so requests can overlap without
 * closing each other's window. ShowManual clears these marks, whichever way it goes to its end.
 */
#include "net/NetUIMgr.h"

#include "core/logging/FileLog.h"
#include "core/settings/Constants.h"
#include "engine/device/Preferences.h"
#include "lua/CLuaSys.h"
#include "ui/BrelmUIManager.h"

namespace brelm {
namespace {

constexpr char kWaitWindow[] = "NetLoadingUICtrl", kPopupWindow[] = "NetPopupsCtrl";
// Indexed by the number of the NetLoadingType, so the order must follow that enum.
constexpr const char* kLoadingNames[] = {"None", "Login", "Svr", "TCP", "UDP", "Movie", "Pay", "Veyra", "Queue"};

// The network is there before the windows are, and after them.
void openNetWindow(const char* name, const Ptr<ScriptTable>& parameters) {
  if (BrelmUIManager::IsInstance()) BrelmUIManager::Instance()->OpenUI(name, parameters);
}
void closeNetWindow(const char* name) {
  if (BrelmUIManager::IsInstance()) BrelmUIManager::Instance()->CloseUI(name);
}

}  // namespace

void NetUIMgr::ShowLoading(bool visible, NetLoadingType kind, int seq, bool needLabel, const std::string& label) {
  auto& marks = Shared().m_openSeq;
  if (!visible) {
    const auto found = marks.find(kind);
    // Hiding a wait that was never marked, or hiding it twice, changes nothing.
    if (found == marks.end() || !found->second.erase(seq)) return;
    if (found->second.empty()) marks.erase(found);
    // With 1 and 2 marked, hiding 1 leaves the window open and hiding 2 closes it.
    if (marks.empty()) closeNetWindow(kWaitWindow);
    return;
  }
  // A repeated request stops here, so the window keeps its first label.
  if (!marks[kind].insert(seq).second) return;
  const Ptr<ScriptTable> parameters = CLuaSys::NewTableIfRunning();
  if (!parameters) return;
  parameters->set("labelType", needLabel ? 0 : 1);
  parameters->set("labelText", label);
  const auto number = static_cast<size_t>(kind);
  // A kind beyond the table shows its number instead of reading past the end.
  if (!Constants::RELEASE())
    parameters->set("EditorText", number < std::size(kLoadingNames) ? kLoadingNames[number] : concat(kind));
  openNetWindow(kWaitWindow, parameters);
}

void NetUIMgr::ClearLoading(NetLoadingType kind) {
  auto& marks = Shared().m_openSeq;
  std::erase_if(marks, [&](const auto& entry) { return kind == NetLoadingType::None || entry.first == kind; });
  if (marks.empty()) closeNetWindow(kWaitWindow);
}

void NetUIMgr::ShowManual(bool visible, bool isUDP, int, const Ptr<ScriptTable>& parameters) {
  FileLog::Push("NetUIMgr.ShowManual:", visible, isUDP);
  if (Preferences::integer("BanPush") != 1) {
    // This return skips the clearing below, so hiding the popup leaves the waiting marks alone.
    if (!visible) return closeNetWindow(kPopupWindow);
    openNetWindow(kPopupWindow, parameters);
  }
  ClearLoading(NetLoadingType::None);
}

bool NetUIMgr::IsAsking() { return BrelmUIManager::IsInstance() && BrelmUIManager::Instance()->IsUIOpen(kPopupWindow); }

}  // namespace brelm
