/*
 * Shows the state of the fetch and passes the player's answers back to its manager. Follow
 * subscribes to state changes, resets the views and then replays the current state. Each change
 * goes through OnSwitchProgressState, which picks the progress view, a dialog or the finish, while
 * Poll moves the bar between changes. A dialog button holds a pointer to a manager method, whose
 * effects come back as further state changes.
 */
#include "update/launcher/SmallPkgViews.h"

#include "core/events/EventSys.h"
#include "engine/scene/Engine.h"

namespace brelm {
namespace {

constexpr char kFetchBar[] = "loading/progressSliderTrans", kFetchLabel[] = "loading/progressInfoLeft",
               kFetchDialog[] = "popupsWindow";

// Numbers of launcher texts. Names without a value count on from the one before, so UseCarrier is
// 7, Unpacking 12 and TryAgain 16. A name put in between shifts those after it up to the next
// explicit value.
enum FetchText {
  CheckingFiles = 1,
  NoticeTitle,
  NoSpace,
  GiveUp,
  OnCarrier,
  Quit,
  UseCarrier,
  FetchFigures,
  NowOnCarrier = 10,
  GoOnWithCarrier,
  Unpacking,
  FailureTitle = 14,
  FetchFailed,
  TryAgain
};

std::string withSize(int text, int64_t bytes) {
  return SmallPkgStringUtils::GetTextByID(text, {SmallPkgStringUtils::ConvertToSizeString(bytes)});
}

}  // namespace

std::string SmallPkgStringUtils::ConvertToSizeString(int64_t bytes) {
  const double kilobytes = bytes / 1024.0, megabytes = kilobytes / 1024;
  // Rounded up below one kilobyte and cut down above it: 1 byte gives "1KB", and so do 1536 bytes.
  // Cutting keeps 1048575 bytes at "1023KB", where rounding would give "1024KB".
  if (kilobytes < 1024) return concat(static_cast<int>(kilobytes < 1 ? std::ceil(kilobytes) : kilobytes), "KB");
  return megabytes < 1024 ? fixedText(megabytes, 1) + "MB" : fixedText(megabytes / 1024, 1) + "GB";
}

void SmallPkgViews::Follow(Component& window) {
  // Kept in a member because StopFollowing has to hand the same callback back to remove it.
  m_follower = weakly(&window, [this](const Ptr<Object>& state, const Ptr<Object>&) {
    OnSwitchProgressState(unbox<ProcessState>(state));
  });
  EventSys::AddHandler(EEventType::SmallPkgProcessStateChange, m_follower);
  m_resourceCheckProgress = 0;
  // Clears what an earlier state may have left open. If the replayed state is None, the loading
  // view with the checking text is what remains.
  for (const char* view : {"loading", "finish", kFetchDialog}) Show(view, false);
  ShowProgress(CheckingFiles);
  // The fetch has not waited for this first frame.
  OnSwitchProgressState(SmallPkgManager::Instance()->State());
}

void SmallPkgViews::StopFollowing() {
  // The member is emptied as it is handed over, so a second call does nothing.
  if (m_follower)
    EventSys::RemoveHandleByEventType(EEventType::SmallPkgProcessStateChange, std::exchange(m_follower, nullptr));
}

void SmallPkgViews::Poll() {
  const SmallPkgManager& fetch = *SmallPkgManager::Instance();
  if (fetch.State() == ProcessState::ResourceInfoChecking) {
    // No figure of the check is read here. The bar creeps by 0.01 a frame and stops at 0.99 after
    // about 99 frames, so it does not look full while the check still runs.
    SetSlider(kFetchBar, m_resourceCheckProgress = std::min(m_resourceCheckProgress + 0.01f, 0.99f));
  } else if (fetch.State() == ProcessState::Unzipping) {
    SetSlider(kFetchBar, fetch.UnzipProgress());
  } else if (fetch.State() == ProcessState::Downloading) {
    UpdateDownloadProgress(fetch.DownloadedSize(), fetch.TotalSize(), fetch.DownloadSpeed());
  }
}

void SmallPkgViews::UpdateDownloadProgress(int64_t done, int64_t total, int speed) {
  using Utils = SmallPkgStringUtils;
  SetSlider(kFetchBar, Fraction(done, total));
  SetLabel(kFetchLabel,
           Utils::GetTextByID(FetchFigures, {Utils::ConvertToSizeString(done), Utils::ConvertToSizeString(total),
                                             Utils::ConvertToSpeedString(speed)}));
}

void SmallPkgViews::OnSwitchProgressState(ProcessState state) {
  const SmallPkgManager& fetch = *SmallPkgManager::Instance();
  const Answer allowCarrier = &SmallPkgManager::StartDownloadResourcePkgThroughCarrierNetwork;
  switch (state) {
    case ProcessState::None:
      return;
    case ProcessState::ResourceInfoChecking:
      SetSlider(kFetchBar, m_resourceCheckProgress = 0);
      return ShowProgress(CheckingFiles);
    case ProcessState::DiskSpaceNotEnough:
      for (const char* view : {"loading", "finish"}) Show(view, false);
      return ShowSingleBtn(NoticeTitle, withSize(NoSpace, fetch.needSpace), GiveUp, nullptr);
    case ProcessState::ConfirmDownload:
      // The check is over, so the bar jumps to full from wherever its steps had got to.
      SetSlider(kFetchBar, m_resourceCheckProgress = 1);
      return ShowMultiBtn(NoticeTitle, withSize(OnCarrier, fetch.readyDownloadSize), UseCarrier, allowCarrier);
    case ProcessState::Downloading:
      Show("loading");
      // Zeros stand in until the next Poll reads the manager's figures.
      return UpdateDownloadProgress(0, fetch.TotalSize(), 0);
    case ProcessState::Unzipping:
      return ShowProgress(Unpacking);
    case ProcessState::Finished:
      return OnUnzipFinished();
    case ProcessState::DownloadFail:
      return ShowSingleBtn(FailureTitle, SmallPkgStringUtils::GetTextByID(FetchFailed), TryAgain,
                           &SmallPkgManager::StartDownloadResourcePkg);
    case ProcessState::DownloadPause:
      return ShowMultiBtn(NoticeTitle, withSize(NowOnCarrier, fetch.TotalSize()), GoOnWithCarrier, allowCarrier);
    // A failed check offers quitting beside the retry, while a failed download offers the retry
    // alone.
    case ProcessState::ResourceInfoCheckError:
      return ShowMultiBtn(FailureTitle, SmallPkgStringUtils::GetTextByID(FetchFailed), TryAgain,
                          &SmallPkgManager::StartCheckResource);
  }
}

void SmallPkgViews::ShowProgress(int text) {
  Show("loading");
  SetLabel(kFetchLabel, SmallPkgStringUtils::GetTextByID(text));
}

void SmallPkgViews::ShowDialog(int title, const std::string& message, bool hasChoice) {
  Show(kFetchDialog);
  SetLabel("title", SmallPkgStringUtils::GetTextByID(title));
  SetLabel("content", message);
  Show("singleBtns", !hasChoice);
  Show("multiBtns", hasChoice);
}

void SmallPkgViews::SetButton(const std::string& button, int text, Answer answer) {
  SetLabel(button + "/label", SmallPkgStringUtils::GetTextByID(text));
  RegisterOnClick(button, [this, answer] {
    if (!answer) return Engine::quit();
    // Hidden before the call: the manager may change state at once and open the next dialog, which
    // would otherwise be hidden again.
    Show(kFetchDialog, false);
    (*SmallPkgManager::Instance().*answer)();
  });
}

void SmallPkgViews::ShowSingleBtn(int title, const std::string& message, int text, Answer answer) {
  ShowDialog(title, message, /*hasChoice=*/false);
  // Blue quits and yellow carries an answer. Both are set each time, since the other may still be
  // showing from an earlier dialog.
  Show("btnBlue", !answer);
  Show("btnYellow", answer != nullptr);
  SetButton(answer ? "btnYellow" : "btnBlue", text, answer);
}

void SmallPkgViews::ShowMultiBtn(int title, const std::string& message, int text, Answer answer) {
  ShowDialog(title, message, /*hasChoice=*/true);
  SetButton("btnLeft", Quit, nullptr);
  SetButton("btnRight", text, answer);
}

void SmallPkgViews::ShowFinish(const std::string& note) {
  SetSlider(kFetchBar, 1);
  Show("loading", false);
  Show("finish");
  SetLabel("finish/Label", note);
}

}  // namespace brelm
