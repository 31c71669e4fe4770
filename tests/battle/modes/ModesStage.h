#pragma once
#include "client/MapStage.h"
#include "core/events/EventSys.h"
#include "engine/scene/Request.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "resources/ResourceMgr.h"
#include "resources/instances/InstanceObject.h"
#include "resources/instances/PrefabLoaderManager.h"

namespace brelm {

/// The main city, from which the side modes are entered.
struct ModesStage : MapStage {
  void enterCity() { enter(kCity); }

  static void send(EEventType event, const Ptr<Object>& first = nullptr, const Ptr<Object>& second = nullptr) {
    EventSys::AddEventNow(event, first, second);
  }

  /// Instances of that template which are out of the pool.
  static int lent(RessType type, const std::string& name) {
    return static_cast<int>(std::ranges::count_if(
        PrefabLoaderManager::Instance()->GetInstanceList(ResourceMgr::GetRessTypePath(type, name)),
        [](const auto& instance) { return instance->m_eState == InstanceObject::State::Instantiated; }));
  }
  static int lent(const std::string& mapElement) { return lent(RessType::RT_MapElement, mapElement); }

  /// The next request for a template has to wait for it again.
  void forgetTemplates() {
    PrefabLoaderManager::Instance()->ClearPool();
    frame();
    ResourceMgr::ClearNoUse();
  }

  /// The children that are switched on.
  static List<Ptr<Transform>> shownBelow(const std::string& path) {
    const Ptr<SceneObject> parent = SceneObject::find(path);
    List<Ptr<Transform>> shown = parent ? parent->transform()->children() : List<Ptr<Transform>>();
    shown.removeIf([](const Ptr<Transform>& child) { return !child->object() || !child->object()->isActive(); });
    return shown;
  }
};

}  // namespace brelm
