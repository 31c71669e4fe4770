#pragma once

#include "standin/WebServer.h"

namespace standin {

/// The account service: it vouches for everybody, with a token that is the same for the same name, knows two zones,
/// and makes and accepts every order.
void serveAccounts(WebServer& web);

/// The game server hears of an account only by its token, so that carries the name. Empty for a token from elsewhere.
std::string nameInToken(const std::string& token);

}  // namespace standin
