/*
 * Follows the fetch from its start and, once unpacking is finished, reports the end and has itself
 * closed without waiting for a click.
 */
#include "update/launcher/SmallPkgDownloadUIWindow.h"

#include "core/logging/Debugger.h"
#include "engine/scene/Transform.h"
#include "update/launcher/Launcher.h"

namespace brelm {

void SmallPkgDownloadUIWindow::onStart() {
  // Follow already looks up objects by path, so the root must be set before it.
  Attach(*transform());
  Follow(*this);
}

void SmallPkgDownloadUIWindow::OnUnzipFinished() {
  constexpr int kAllThereText = 18;
  const std::string note = SmallPkgStringUtils::GetTextByID(kAllThereText);
  ShowFinish(note);
  Debugger::Log("[SmallPkgDownloadUIWindow] GetTextByID(18) = " + note);
  SmallPkgManager::Instance()->OnProcessFinish();
  Launcher::CloseSmallPkgDownloadUIWindow();
}

}  // namespace brelm
