#pragma once

namespace brelm {

/// Makes the game's own widgets known to templates and scripts.
void registerWidgets();

/// The rooms of this folder. Only `registerWidgets` calls them.
void registerTabs();
void registerTextWidgets();
void registerUiEffects();
void registerPlacement();

}  // namespace brelm
