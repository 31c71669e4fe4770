/*
 * Enters the map, puts one texture widget on the window root and gives tests short Lua calls that
 * show models there. The views answer through callbacks: `note` collects the names in the Lua
 * table `shown`, and awaitShown() waits for them, joins them and starts a new table. Meanwhile
 * lent() tells which templates are in use, and drag() plays a finger that starts in the middle of
 * the screen. begin() has to come first, since awaitShown() and the short calls rely on what its
 * script defines.
 */
#pragma once
#include <set>
#include "Ground.h"

#include "client/MapStage.h"
#include "core/settings/LayerConstants.h"
#include "engine/device/DeviceFacts.h"
#include "engine/physics/BoxCollider.h"
#include "engine/render/surfaces/RenderTexture.h"
#include "engine/script/ScriptTable.h"
#include "engine/ui/widgets/UiPanel.h"
#include "engine/ui/widgets/UiTexture.h"
#include "resources/ResourceMgr.h"
#include "resources/instances/GBInstanceComponent.h"
#include "resources/instances/PrefabLoaderManager.h"
#include "ui/BrelmWindowMgr.h"

namespace brelm {

/// The client in the yard, with a texture widget in the middle of the screen. Scripts know it as `widget`, the registry
/// of views as `views`, and have short ways to ask for each kind of view; `shown` collects what the callbacks get.
struct ViewStage : MapStage, testing::Test {
  void begin() {
    enter();
    widget = addWidget("widget");
    // `at`, `zero` and `one` are locals that the functions hold on to. The rest is global, because
    // later scripts run on their own and could not see locals of this one. A callback without a
    // model is noted as 'none', so that it still counts for awaitShown().
    script(R"(
      views, shown = classes.Brelm3DUIRendererMgr.Instance, {}
      local at = classes.Vector3
      local zero, one = at(0, 0, 0), at(1, 1, 1)
      flat = classes.Vector2(0, 0)
      function note(model) shown[#shown + 1] = model and model.name or 'none' end
      function showHero(id, o)
        o = o or {}
        views:Create3DView_Hero(o.on or widget, 'hero_ui_view_root', true, o.click, id, '', o.pose or 0, o.shadow or 1,
          o.shadowParams, o.weapon or 0, 1, false, 0, o.flag, at(1, 0, 1), zero, 2, o.background, flat, flat, o.done or note, o.extras)
      end
      function showRider(id, genes)
        views:Create3DView_HeroWithMount(widget, 'mount_ui_view_root', true, nil, id, true, '', 3, genes, at(0, 130, 0), one, 1,
          nil, at(0, 1.6, -7), zero, 0.3, 30, 30, 0, 1, false, 0, '', zero, zero, 1, nil, flat, flat, note, nil)
      end
      function showMount(genes)
        views:Create3DView_Mount(widget, 'mount_ui_view_root', genes, at(0, 90, 0), one, at(0, 1, -7), zero, 0.3, 30, 30, nil,
          flat, flat, note, nil)
      end
      function showWeapons(first, second, box)
        views:Create3DView_Weapon(widget, 101, first, second, '', '', 7, true, box, box ~= nil, nil, flat, flat, note)
      end
      function showMonster(name) views:Create3DView_Monster(widget, 'monster_ui_view_root', name, true, note) end
    )");
  }

  // The transform becomes a Lua global under the node's name, so a name such as `views` or `shown`
  // would replace what the scripts of begin() need.
  static Ptr<Transform> addNode(const std::string& name, const Ptr<Transform>& parent) {
    const Ptr<SceneObject> object = SceneObject::create(name, parent);
    object->setLayer(LayerConstants::BrelmUI());
    CLuaSys::Instance()->Global()->set(name, object->transform());
    return object->transform();
  }

  static Ptr<Transform> addWidget(const std::string& name) {
    const Ptr<Transform> node = addNode(name, BrelmWindowMgr::Instance()->m_windowRootTrans);
    node->object()->addComponent<UiTexture>()->setSize(400, 500);
    node->object()->component<UiTexture>()->depth = 1;
    node->object()->addComponent<BoxCollider>()->size = {400, 500, 0};
    node->object()->addComponent<UiPanel>()->depth = 90000;
    return node;
  }

  /// Runs until a callback has come, and tells what all have got since the last time.
  std::string awaitShown() {
    // The first callback ends the waiting, and the short run after it lets others that are close
    // behind get into the same answer. `note` looks `shown` up by name at each call, so it writes
    // to the new table after the swap.
    runUntil([] { return script("return #shown").integer() > 0; }, 5);
    run(0.3);
    return script("local all = table.concat(shown, ' '); shown = {}; return all").text();
  }

  /// The templates of all instances that are in use, and not inside one that is parked.
  static std::multiset<std::string> lent() {
    // A multiset, so that two instances of one template count as two.
    std::multiset<std::string> paths;
    for (const auto& mark : SceneObject::findComponents<GBInstanceComponent>(true)) {
      const std::string& root = mark->transform()->root()->object()->name();
      if (mark->GetInstanceObj() && root != "Recycled Resources" && root != "anim_using_root")
        paths.insert(mark->GetInstanceObj()->m_ResourcePrefabPath);
    }
    return paths;
  }

  static Vector2 middle() {
    return Vector2(static_cast<float>(DeviceFacts::current().screenWidth),
                   static_cast<float>(DeviceFacts::current().screenHeight)) /
           2;
  }

  // Each touch gets a frame of its own. With a way of 100 and five steps the finger is at 20, 40,
  // 60, 80 and 100, and it is lifted at 100, so the release adds no movement.
  void drag(const Vector2& way, int steps = 5) {
    Input::touch(0, TouchPhase::Began, middle()), frame();
    for (int i = 1; i <= steps; ++i)
      Input::touch(0, TouchPhase::Moved, middle() + way * (static_cast<float>(i) / static_cast<float>(steps))), frame();
    Input::touch(0, TouchPhase::Ended, middle() + way), frame();
  }

  Ptr<Transform> widget;
};

}  // namespace brelm
