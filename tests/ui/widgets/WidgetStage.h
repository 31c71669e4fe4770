#pragma once
#include <gmock/gmock.h>

#include "client/ClientStage.h"
#include "core/settings/LayerConstants.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/assets/AssetStore.h"
#include "engine/assets/Template.h"
#include "engine/device/Input.h"
#include "lua/CLuaSys.h"
#include "ui/BrelmUITools.h"
#include "ui/BrelmWindowMgr.h"

namespace brelm {

/// The client with nothing on its screen but what a test puts there. Places count in units from the middle.
///
/// Scripts have `node(path)`, `part(path, class)`, `W` for WrapSys, and `note(...)`, which `notes` reads back. A test
/// fails if errors are left in the log at its end.
struct WidgetStage : ClientStage {
  ~WidgetStage() { EXPECT_THAT(TestStage::takeErrors(), testing::IsEmpty()); }

  /// Makes the nodes, which are written as the children of a template, in place of the former ones. Without `open`
  /// there are neither scripts nor touches.
  void show(const std::string& children) {
    if (root) destroyNow(root->object());
    const std::string path = concat("test/nodes", ++shown, ".prefab");
    AssetStore::addFile(path, "object: Test\ncomponents: [{UiPanel: {}}]\nchildren:\n" + children);
    root = AssetStore::load<Template>(path)->create(screen)->transform();
    root->object()->setName("Test");
    BrelmTools::SetLayerRecursive(root, LayerConstants::BrelmUI());
  }

  void open(const std::string& children) {
    if (!screen) {
      if (!start()) throw InvalidOperation("the client does not start");
      run(1);
      screen = BrelmWindowMgr::Instance()->m_uiRootTrans;
      BrelmWindowMgr::Instance()->m_windowRootTrans->object()->setActive(false);
      script(R"(
        W = classes.WrapSys
        function node(path) return classes.SceneObject.find('Test').transform:find(path) end
        function part(path, class) return node(path).object:component(class) end
        noted = {}
        function note(...)
          local words = table.pack(...)
          for i = 1, words.n do words[i] = tostring(words[i]) end
          noted[#noted + 1] = table.concat(words, ':')
        end)");
    }
    show(children);
    notes();
  }

  static Value script(const std::string& chunk) { return CLuaSys::Instance()->DoString(chunk); }
  /// What scripts have noted since the last time, separated by blanks.
  static std::string notes() { return script("local all = table.concat(noted, ' ') noted = {} return all").text(); }

  Ptr<Transform> node(std::string_view path) const { return BrelmUITools::GetTrans(root, path); }
  template <class T>
  Ptr<T> part(std::string_view path) const {
    return node(path)->object()->template component<T>();
  }
  Vector2 placeOf(std::string_view path) const { return root->toLocalPoint(node(path)->position()).xy(); }
  bool isShown(std::string_view path) const { return node(path)->object()->isActive(); }

  void run(double seconds) { stage.frames(static_cast<int>(seconds / 0.02)); }
  void touch(TouchPhase phase, const Vector2& place, int finger = 0) {
    Input::touch(finger, phase, place + Vector2(667, 375));
    stage.frame();
  }
  /// Long enough after the last one to count.
  void tap(const Vector2& place) {
    stage.frame(1);
    touch(TouchPhase::Began, place);
    touch(TouchPhase::Ended, place);
  }
  /// What follows the finger goes that way: the move that only shows it to be a drag comes on top. The finger stays
  /// down.
  Vector2 pull(const Vector2& from, const Vector2& way, int steps = 5) {
    touch(TouchPhase::Began, from);
    Vector2 place = from + way.normalized() * 30;
    touch(TouchPhase::Moved, place);
    for (int i = 0; i < steps; ++i) touch(TouchPhase::Moved, place += way / static_cast<float>(steps));
    return place;
  }
  /// The same, rests so that there is no momentum, and lets go.
  void drag(const Vector2& from, const Vector2& way) {
    const Vector2 end = pull(from, way);
    stage.frames(2, 1);
    touch(TouchPhase::Ended, end);
  }

  Ptr<Transform> screen, root;
  int shown = 0;
};

MATCHER_P3(IsAt, x, y, tolerance, "") {
  *result_listener << "it is at " << arg.x << ", " << arg.y;
  return std::abs(arg.x - static_cast<float>(x)) <= tolerance && std::abs(arg.y - static_cast<float>(y)) <= tolerance;
}
inline auto IsAt(double x, double y) { return IsAt(x, y, 0.01); }

}  // namespace brelm
