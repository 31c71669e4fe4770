#pragma once
#include "lua/interface/Forward.h"

/// The families of `WrapSys` that only scripts call. Each is a file of that name, without a header of its own.
namespace brelm {

void registerWrapTime(WrapBuilder& wrapSys);
void registerWrapMedia(WrapBuilder& wrapSys);
void registerWrapScenes(WrapBuilder& wrapSys);
void registerWrapDispatcher(WrapBuilder& wrapSys);
void registerWrapBuild(WrapBuilder& wrapSys);
void registerWrapNetwork(WrapBuilder& wrapSys);
void registerWrapInstances(WrapBuilder& wrapSys);
void registerWrapCamera(WrapBuilder& wrapSys);
void registerWrapDebugTools(WrapBuilder& wrapSys);

// In ui/
void registerWrapWidgets(WrapBuilder& wrapSys);
void registerWrapTweens(WrapBuilder& wrapSys);
void registerWrapLayout(WrapBuilder& wrapSys);
void registerWrapWindows(WrapBuilder& wrapSys);

// In battle/
void registerWrapCards(WrapBuilder& wrapSys);
void registerWrapSkills(WrapBuilder& wrapSys);
void registerWrapActors(WrapBuilder& wrapSys);
void registerWrapSteering(WrapBuilder& wrapSys);
void registerWrapMonsters(WrapBuilder& wrapSys);
void registerWrapVehicles(WrapBuilder& wrapSys);
void registerWrapModes(WrapBuilder& wrapSys);
void registerWrapStatistics(WrapBuilder& wrapSys);
void registerWrapSideModes(WrapBuilder& wrapSys);
/// A small class of its own beside `WrapSys`.
void registerBattleWrapSys();

}  // namespace brelm
