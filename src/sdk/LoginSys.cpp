#include "sdk/LoginSys.h"

#include "core/events/EventSys.h"
#include "core/settings/BrApplication.h"
#include "core/settings/Constants.h"
#include "ui/BrelmUIManager.h"
#include "ui/windows/WindowTypes.h"
#include "update/RestartMgr.h"
#include "update/VersionUpdateManager.h"

namespace brelm {
namespace {

constexpr int kIntroMovie = 1;

}  // namespace

void LoginSys::InLogin(const Ptr<Object>&, const Ptr<Object>&) {
  EventSys::AddEventNow(EEventType::InLogin);
  if (RestartMgr::IsRestarted()) {
    // Whoever waits for the intro goes on as if it had been played.
    EventSys::AddEventNow(EEventType::Login_Movie_Start);
    EventSys::AddEventNow(EEventType::Login_Movie_End);
    VersionUpdateManager::Instance()->CloseVerUpdateUIWindow();
  } else if (BrApplication::platform() == Platform::WindowsEditor && Constants::GameStart_Instance().IsSkipStartAni()) {
    BrelmUIManager::Instance()->OpenUI(BrelmWindowName::LoginUIWindow, nullptr);
    VersionUpdateManager::Instance()->CloseVerUpdateUIWindow();
  } else if (std::exchange(m_needPlayMovie, false)) {
    EventSys::AddEventNow(EEventType::PlayMovie, box(kIntroMovie));
  } else {
    BrelmUIManager::Instance()->OpenUI(BrelmWindowName::LoginUIWindow, nullptr);
  }
}

void LoginSys::OutLogin() {
  BrelmUIManager::Instance()->CloseUI(BrelmWindowName::LoginUIWindow, /*playCloseTween=*/false);
}

}  // namespace brelm
