#pragma once
#include "client/MapStage.h"
#include "engine/render/Camera.h"
#include "engine/ui/text/UiLabel.h"
#include "engine/ui/widgets/UiPanel.h"
#include "ui/BrelmUILayerMgr.h"
#include "ui/BrelmUITools.h"
#include "ui/BrelmWindowMgr.h"
#include "ui/events/WindowEventLister.h"
#include "ui/windows/BrWindow.h"

namespace brelm {

/// The client, and a finger for its windows.
template <class Stage>
struct WithWindows : Stage {
  static BrelmWindowMgr& windows() { return *BrelmWindowMgr::Instance(); }
  static Ptr<BrWindow> window(const std::string& name) { return windows().GetWindow(name); }
  /// For the manager and the scripts alike.
  static bool isOpen(const std::string& name) { return window(name) && windows().CheckWindowOpen(name); }
  static bool isGone(const std::string& name) { return !window(name) && !windows().CheckWindowOpen(name); }

  static Ptr<Transform> node(const std::string& name, const std::string& path) {
    return BrelmUITools::GetTrans(window(name)->transform(), path);
  }
  static std::string text(const std::string& name, const std::string& path) {
    return node(name, path)->object()->template component<UiLabel>()->text();
  }
  static Vector2 placeOf(const Ptr<Transform>& node) {
    return windows().m_uicamera->worldToScreen(node->position()).xy();
  }

  void touch(TouchPhase phase, const Vector2& place) { Input::touch(0, phase, place), this->frame(); }
  void tap(const Vector2& place) { touch(TouchPhase::Began, place), touch(TouchPhase::Ended, place); }
  /// Not so soon after the last tap that it would not count.
  void tap(const std::string& name, const std::string& path) { this->run(0.35), tap(placeOf(node(name, path))); }
};

/// Templates of the sample game with scripts of the test's own, which note all that they go through.
struct WindowStage : WithWindows<MapStage>, testing::Test {
  /// A sheet that grows when it opens, a plain one on a higher layer, a band, and one that fills the screen.
  static constexpr char kSheet[] = "ResultWindow", kPopup[] = "Popupswindow", kBand[] = "BossShowUpWindow",
                        kFull[] = "LoginWindow";

  /// `on[name .. '.' .. step]` is what a script does besides.
  void begin(int mapId = kYard) {
    for (const char* name : {kSheet, kPopup, kBand, kFull}) {
      addScript(concat("Window.", name), concat("local name = '", name, "'", R"(
        heard, on = heard or {}, on or {}
        local module = {}
        for step in ('OnCreate InitView OnDisableView Release OnDestory HandleWidgetClick'):gmatch('%S+') do
          module[step] = function(self, first, ...)
            self.last = step
            heard[#heard + 1] = step .. (step == 'HandleWidgetClick' and ':' .. first.name or '')
            if on[name .. '.' .. step] then on[name .. '.' .. step](self, first, ...) end
          end
        end
        function module:CanButtonClick() return not isLocked end
        function module:Update()
          if self.last == 'OnCreate' then heard[#heard + 1] = 'Update' end
        end
        return module)"));
    }
    enter(mapId);
    script("heard, on = {}, {}");
  }
  static std::string takeHeard() { return script("local all = table.concat(heard, ' ') heard = {} return all").text(); }

  Ptr<BrWindow> open(const std::string& name, int state = 0) {
    windows().SetWindowStatus(name, true, state);
    if (!runUntil([&] { return window(name) != nullptr; }, 2)) giveUp("the window's load");
    return window(name);
  }
  static void close(const std::string& name) { windows().SetWindowStatus(name, false); }

  /// The button of the battle's window still leads to its question.
  bool touchesWork() {
    takeHeard();
    tap("PlayUIWindow", "leave");
    const bool asks = runUntil([] { return isOpen(kPopup); }, 1);
    close(kPopup), frame();
    takeHeard();
    return asks;
  }
};

}  // namespace brelm
