#pragma once
#include <string>

#include "Ground.h"

namespace brelm {

class SceneActor;

/// All of an actor that fights change and must put back, by name: who does nothing and carries no buff is as he was
/// when he was new. Gauges such as health are not among it.
OrderedMap<std::string, std::string> portraitOf(SceneActor& actor);

/// Whoever stands in a list of the registry and should not: he is gone from the map, or dead and among those who can be
/// attacked. Empty when all is well.
std::string findStrayActors();

}  // namespace brelm
