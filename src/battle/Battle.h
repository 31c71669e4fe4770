#pragma once

namespace brelm {

/// Enters the core systems of this folder, and what scripts reach of it.
void registerBattle();
/// The base of all scene components, and the marker of states. Whoever registers a component calls it first; a second
/// call does nothing.
void registerSceneComponentBase();

// One for each room; `registerBattle` calls them.
void registerFlow();
void registerTriggers();
void registerStatistics();
void registerSideModes();

}  // namespace brelm
