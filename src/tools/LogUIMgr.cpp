/*
 * Puts an overlay with the latest log lines on the screen. The manager owns the scene object, and
 * the component on it listens to the log from waking until it is destroyed. Log lines and drawing
 * may meet on different threads, so both take the component's lock.
 */
#include "tools/LogUIMgr.h"

#include <deque>
#include <mutex>

#include "core/settings/Constants.h"
#include "core/settings/IGameStart.h"
#include "engine/device/DebugGui.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"

namespace brelm {

namespace {

/// Shows the last lines of the log, which may come from any thread.
class LogOverlay : public Component {
 public:
  void onWake() override { Log::addListener(engine::bind(this, &LogOverlay::OnLine)); }
  // Has to name the same object and method as onWake, since that pair is what identifies the
  // listener.
  void onDestroy() override { Log::removeListener(engine::bind(this, &LogOverlay::OnLine)); }

  void onDebugGui() override {
    // Drawing must not create the manager, so it asks only for one that exists.
    const auto& manager = LogUIMgr::InstanceIfExists();
    const DebugGui::Group window(DebugGui::Kind::Window, manager && manager->OpenAutoTest ? "Log (auto test)" : "Log");
    const std::lock_guard lock(m_lock);
    for (const std::string& line : m_lines) DebugGui::label(line);
  }

 private:
  void OnLine(const Log::Line& line) {
    constexpr size_t kLines = 20;
    const std::lock_guard lock(m_lock);
    m_lines.push_back(line.text);
    // With the 21st line the oldest one falls out.
    if (m_lines.size() > kLines) m_lines.pop_front();
  }

  std::mutex m_lock;
  std::deque<std::string> m_lines;
};

}  // namespace

void LogUIMgr::Init(const Ptr<Component>&, bool) {
  if (IsIntrannet() && !Constants::GameStart_Instance().DisableErrorBullet()) OpenLog();
}

void LogUIMgr::OpenLog() {
  if (m_overlay) return;
  m_overlay = SceneObject::create("LogUI");
  SceneSet::keep(m_overlay);
  m_overlay->addComponent<LogOverlay>();
  IsIntrannet() = true;
}

void LogUIMgr::Dispose() {
  // The member is emptied as well, so a later OpenLog builds a new overlay.
  destroy(std::exchange(m_overlay, nullptr));
  TSingleton::Dispose();
}

}  // namespace brelm
