#pragma once

/// What lives in the room of ../content. It uses the layer as a game does, and knows no game.
namespace room {

/// Makes the layer and the classes of this folder known and opens the room, at the end of the next frame.
void open();

}  // namespace room
