#pragma once

#include "standin/WebServer.h"

namespace standin {

/// The account service: it vouches for everybody, with a token that is the same for the same name, knows two zones,
/// and makes and accepts every order.
void serveAccounts(WebServer& web);

}  // namespace standin
