#include "lua/interface/WrapSys.h"

#include "engine/script/Lenient.h"
#include "lua/interface/Families.h"

namespace brelm {

void WrapSys::Register() {
  WrapBuilder wrapSys("WrapSys");
  wrapSys.facet(make<Lenient>());
  WrapBasics::Register(wrapSys);
  WrapQuality::Register(wrapSys);
  registerWrapTime(wrapSys);
  registerWrapMedia(wrapSys);
  registerWrapScenes(wrapSys);
  registerWrapDispatcher(wrapSys);
  registerWrapWindows(wrapSys);
  registerWrapBuild(wrapSys);
  registerWrapNetwork(wrapSys);
  registerWrapInstances(wrapSys);
  registerWrapCamera(wrapSys);
  registerWrapDebugTools(wrapSys);

  registerWrapWidgets(wrapSys);
  registerWrapTweens(wrapSys);
  registerWrapLayout(wrapSys);

  registerWrapCards(wrapSys);
  registerWrapSkills(wrapSys);
  registerWrapActors(wrapSys);
  registerWrapSteering(wrapSys);
  registerWrapMonsters(wrapSys);
  registerWrapVehicles(wrapSys);
  registerWrapModes(wrapSys);
  registerWrapStatistics(wrapSys);
  registerWrapSideModes(wrapSys);
  registerBattleWrapSys();
}

}  // namespace brelm
