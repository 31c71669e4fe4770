#pragma once

namespace engine {

/// Registers the classes of this folder, and has the panels rebuild in every frame.
void registerUi();

/// The two halves of it: what is shown, and what moves and answers. Only `registerUi` calls them.
void registerUiWidgets();
void registerUiControls();

}  // namespace engine
