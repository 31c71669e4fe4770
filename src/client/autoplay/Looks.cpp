/*
 * Describes the present scene as lines of text that can be compared. Each Transform found gives a
 * line with its object's path and enabled components, and after these come the main camera, time,
 * pause and game state.
 */
#include "client/autoplay/Looks.h"

#include "actors/GameActorMgr.h"
#include "actors/SceneActor.h"
#include "core/start/GameRoot.h"
#include "core/states/GameStateMgr.h"
#include "core/time/TimeScaleSys.h"
#include "engine/media/AudioClip.h"
#include "engine/media/AudioSource.h"
#include "engine/render/Camera.h"
#include "engine/scene/Clock.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "resources/instances/GBInstanceComponent.h"

namespace brelm {
namespace {

std::string pathOf(const Transform& node) {
  // Climbs to the root first, so a Button in a Panel at the top gives /Panel/Button. Objects of
  // the same name under one parent give the same path.
  return concat(node.parent() ? pathOf(*node.parent()) : "", "/", node.object()->name());
}

std::string describe(const Component& component) {
  const std::string& name = component.componentClass().name();
  if (const auto* camera = dynamic_cast<const Camera*>(&component)) {
    return concat(name, " of ", camera->fieldOfView, " degrees, ", camera->near, " to ", camera->far, ", layers ",
                  camera->cullingMask, ", depth ", camera->depth, camera->target ? ", into a texture" : "");
  }
  if (const auto* source = dynamic_cast<const AudioSource*>(&component))
    return concat(name, source->isPlaying() ? " plays " + source->clip()->name() : " is silent");
  return name;
}

}  // namespace

List<std::string> describeLooks() {
  List<std::string> lines;
  for (const auto& node : SceneObject::findComponents<Transform>()) {
    std::string line = pathOf(*node);
    for (const auto& component : node->object()->components<Component>()) {
      // The Transform is passed over, having given the line its path, and so are components that
      // are switched off.
      const bool counts =
          component != node && component->enabled() && !dynamic_cast<const GBInstanceComponent*>(component.raw());
      if (counts) line += concat(", ", describe(*component));
    }
    lines.add(line);
  }
  const Ptr<Camera> main = Camera::main();
  lines.add(concat("the main camera is ", main ? pathOf(*main->transform()) : "none"));
  const SceneActor* hero = GameActorMgr::Instance()->GetHero();
  if (main && hero) {
    // Rounded to whole metres below, so 7.4 and 6.8 both read as 7 and slight differences rarely
    // show. The height is negative when the camera is below the hero.
    const Vector3 way = main->transform()->position() - hero->GetPosition();
    lines.add(
        concat("the camera is ", std::lround(way.length()), " m from the hero, ", std::lround(way.y), " m higher"));
  }
  lines.add(
      concat("time runs at ", Clock::timeScale(), " for ", static_cast<int>(TimeScaleSys::Instance()->ScaleType())));
  lines.add(GameRoot::Instance()->m_bePause() ? "the game is paused" : "the game goes on");
  lines.add(concat("the state is ", static_cast<int>(GameStateMgr::Instance()->GetCurStateType())));
  return lines;
}

}  // namespace brelm
