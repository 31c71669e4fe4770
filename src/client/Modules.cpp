/*
 * Calls the registration functions of the modules one after another, the engine layer first and
 * the game's own modules after it, so that what the game builds on is known by then. The order of
 * the calls is all that is decided here; what gets registered is up to each module.
 */
#include "client/Modules.h"

#include "actors/Actors.h"
#include "ai/Ai.h"
#include "battle/Battle.h"
#include "combat/Combat.h"
#include "core/CoreModule.h"
#include "engine/animation/Animation.h"
#include "engine/assets/AssetStore.h"
#include "engine/effects/Effects.h"
#include "engine/math/Registration.h"
#include "engine/media/Media.h"
#include "engine/navigation/Navigation.h"
#include "engine/physics/Physics.h"
#include "engine/render/Render.h"
#include "engine/ui/Ui.h"
#include "lua/Lua.h"
#include "map/Map.h"
#include "math/Registration.h"
#include "net/Net.h"
#include "records/EnumerationTypes.h"
#include "records/RecordScripts.h"
#include "resources/Resources.h"
#include "sdk/Sdk.h"
#include "tables/Tables.h"
#include "ui/Ui.h"
#include "update/Update.h"
#include "view/View.h"

namespace brelm {

void registerModules() {
  // The layer; a class comes after those that it is derived from.
  engine::registerMath();
  engine::registerAssets();
  engine::registerPhysics();
  engine::registerNavigation();
  engine::registerRender();
  engine::registerAnimation();
  // Two functions have this name. The prefix picks the engine's; the plain `registerUi` further
  // down is the game's.
  engine::registerUi();
  engine::registerEffects();
  engine::registerMedia();

  // The game
  registerEnumerations();
  registerRecords();
  registerBattleMath();
  registerCore();
  registerTables();
  registerLua();
  registerResources();
  registerActors();
  registerCombat();
  registerAi();
  registerBattle();
  registerMap();
  registerUi();
  registerView();
  registerNet();
  registerSdk();
  registerUpdate();
}

}  // namespace brelm
