/*
 * Ties the fetch's views to the life of a framework window: following begins in InitView and stops
 * when the view is disabled. A finished fetch only shows a note, and the click on it reports the
 * end and closes the window.
 */
#include "update/launcher/SmallPkgDownloadWindow.h"

#include "engine/scene/Transform.h"

namespace brelm {
namespace {

constexpr int kTouchToGoOnText = 13, kFetchStoryText = 17;

}  // namespace

void SmallPkgDownloadWindow::OnCreate() {
  BrWindow::OnCreate();
  Attach(*transform(), Home::Framework);
  // Needs Attach before it, which sets the root for the lookup and the home that routes clicks
  // through Click.
  RegisterOnClick("finish", [this] { OnClickSkipVideo(); });
}

void SmallPkgDownloadWindow::InitView(const Ptr<Object>& parameters) {
  BrWindow::InitView(parameters);
  ShowStory(SmallPkgStringUtils::GetTextByID(kFetchStoryText));
  Follow(*this);
}

void SmallPkgDownloadWindow::OnDisableView() {
  BrWindow::OnDisableView();
  StopFollowing();
}

void SmallPkgDownloadWindow::onFrame() {
  if (m_visible) Poll();
}

void SmallPkgDownloadWindow::OnUnzipFinished() { ShowFinish(SmallPkgStringUtils::GetTextByID(kTouchToGoOnText)); }

void SmallPkgDownloadWindow::OnClickSkipVideo() {
  SmallPkgManager::Instance()->OnProcessFinish();
  DisableSelf();
}

}  // namespace brelm
