#pragma once
#include <string>

/// What lives in the room of content/showcase. It uses the layer as a game does.
namespace showcase {

/// Makes the layer and the classes of this folder known and opens the room, at the end of the next frame. Throws
/// IoError when the folder does not hold it.
void open(const std::string& content);

}  // namespace showcase
