#pragma once
#include "standin/GameServer.h"

namespace standin {

/// The main city: everybody owns one horse, and is remembered as riding it or not; each hears where the others walk.
void serveCity(GameServer& game);

}  // namespace standin
