#include "ui/windows/notices/ConsentWindows.h"

#include "core/settings/BrApplication.h"
#include "core/text/TextData.h"
#include "core/tools/BrelmTools/Format.h"
#include "engine/device/Preferences.h"
#include "engine/ui/layout/UiGrid.h"
#include "engine/ui/text/UiLabel.h"
#include "schema/tables/interface.h"
#include "sdk/SDKManager.h"
#include "tables/TableLoader.h"
#include "ui/BrelmUITools.h"
#include "ui/BrelmWindowMgr.h"

namespace brelm {
namespace {

constexpr char kAcceptedKey[] = "UserAgreementShow";
constexpr int kProtocolLinksText = 11041410, kProtocolText = 11041414;
constexpr int kAgreementTitleText = 11041417, kAgreementText = 11041418;
/// Rows below the first are for all devices, those below the second for Android, the rest for iOS.
constexpr int kFirstAndroidRow = 10, kFirstIosRow = 20;
constexpr Vector3 kIconPlace{-4, 60, 0};

std::string linkTo(const MaybeText& url, int textId) {
  return BrelmTools::GetHyperlinkText(url, TextData::GetText(textId));
}
std::string policyLink() { return linkTo(SDKManager::GetPrivacyUserUrl(), 11041411); }
std::string guideLink() { return linkTo(SDKManager::GetPrivacyGuideUrl(), 11041412); }
std::string childrenLink() { return linkTo(SDKManager::GetPrivacyChildrenUrl(), 11041413); }
std::string sharingLink() { return linkTo(SDKManager::GetThirdPartyUrl(), 11041437); }

void showConsentText(const Ptr<Transform>& node, const char* nameInLog, const std::string& text) {
  if (!node) return Log::error(concat(nameInLog, " is nil"));
  const Ptr<UiLabel> label = node->object()->component<UiLabel>();
  if (!label) return Log::error("label is nil");
  label->setText(text);
}

}  // namespace

void ConsentWindow::InitView(const Ptr<Object>& parameters) {
  BrWindow::InitView(parameters);
  using Action = Delegate<void()>;
  if (parameters) m_action = holds<Action>(parameters) ? unbox<Action>(parameters) : Convert<Action>::from(parameters);
  SetCurWindowInfo();
}

void ConsentWindow::HandleWidgetClick(const Ptr<SceneObject>& gb, const Ptr<UIEventData>&) {
  if (IsRefusal(gb->name())) return SDKManager::QuitGame();
  if (gb->name() != "btn_ok") return;
  const Delegate<void()> action = m_action;
  BrelmWindowMgr::Instance()->SetWindowStatus(m_windowName, false);
  OnClickBtnOk(action);
}

void ConsentWindow::Release() {
  m_action = nullptr;
  BrWindow::Release();
}

// ---- The user agreement

void UserProtocolPrivacyUIWindow::SetCurWindowInfo() {
  showConsentText(GetTrans("animation_ui_root/Center/Desc"), "m_descTrans", TextData::GetText(kProtocolText));
  showConsentText(GetTrans("animation_ui_root/Center/LabelBtnRoot/TipsLabel"), "m_tipsLabelTrans",
                  TextData::GetText(kProtocolLinksText, {policyLink(), guideLink(), childrenLink(), sharingLink()}));
}

void UserProtocolPrivacyUIWindow::OnClickBtnOk(const Delegate<void()>& action) {
  if (Preferences::integer(kAcceptedKey) == 0) {
    BrelmWindowMgr::Instance()->SetWindowStatus("UserAgreementPrivacyProtectionUIWindow", true, 0, box(action), nullptr,
                                                /*isSync=*/true);
  } else if (action) {
    action();
  }
}

// ---- What is used of the device

void UserAgreementPrivacyProtectionUIWindow::SetCurWindowInfo() {
  const Node grid = GetTrans("animation_ui_root/CenterGrid");
  SetActive("animation_ui_root/Center", false);
  SetActive(grid, true);
  if (grid) SetPrivateInfo(grid);
  showConsentText(GetTrans("animation_ui_root/Title"), "m_titleTrans", TextData::GetText(kAgreementTitleText));
  showConsentText(GetTrans("animation_ui_root/Desc"), "m_descTrans",
                  TextData::GetText(kAgreementText, {policyLink(), guideLink(), sharingLink()}));
}

List<Ptr<ResPrivate>> UserAgreementPrivacyProtectionUIWindow::GetPrivateData() {
  List<Ptr<ResPrivate>> rows;
  for (const auto& row : TableLoader::Instance()->GetTable<ResPrivateList>()) {
    const Platform meant = row->enumType < kFirstIosRow ? Platform::Android : Platform::IPhone;
    if (row->enumType < kFirstAndroidRow || BrApplication::platform() == meant) rows.add(row);
  }
  return rows;
}

void UserAgreementPrivacyProtectionUIWindow::SetPrivateInfo(const Node& grid) {
  const List<Ptr<ResPrivate>> rows = GetPrivateData();
  for (int i = 0; i < grid->childCount(); ++i) {
    SetActive(grid->child(i), i < rows.count());
    if (i < rows.count()) InitItemCall(grid->child(i), *rows[i]);
  }
  BrelmUITools::RepositionGrid(grid->object()->component<UiGrid>(), /*now=*/true);
}

void UserAgreementPrivacyProtectionUIWindow::InitItemCall(const Node& trans, const ResPrivate& row) {
  const Node icons = row.texture.empty() ? nullptr : GetTrans("animation_ui_root/IconList");
  if (const Node icon = BrelmUITools::GetTransFast(icons, row.texture)) {
    icon->setParent(trans, false);
    icon->setLocalPosition(kIconPlace);
    SetActive(icon, true);
  }
  showConsentText(trans->find("Name"), "nameTrans", row.name);
  showConsentText(trans->find("Description"), "descriptionTrans", row.desc);
}

void UserAgreementPrivacyProtectionUIWindow::OnClickBtnOk(const Delegate<void()>& action) {
  Preferences::set(kAcceptedKey, 1);
  if (action) action();
}

}  // namespace brelm
