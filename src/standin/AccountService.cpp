/*
 * Answers the web requests for login, zones and orders, mostly with fixed replies; only the login
 * is computed, and its token is built so that nameInToken can read the name back without any
 * stored state.
 */
#include "standin/AccountService.h"

#include <ctime>

#include "engine/base/Error.h"
#include "engine/base/Text.h"
#include "engine/data/Cipher.h"
#include "engine/data/Json.h"

namespace standin {
namespace {

using engine::Json;

// Hex digits never include this character, so the first one found in a token is the border.
constexpr char kNameMark = '-';

WebServer::Reply logIn(const WebServer::Request& request) {
  // The developers' way to log in has the name in the app id.
  const std::string account = request.Parameter("openid") + "/" + request.Parameter("appid");
  // The hash covers openid and appid, the readable part only the appid: "ab" ends the token with
  // "-6162".
  const std::string token =
      engine::Cipher::hex(engine::Cipher::md5(account)) + kNameMark + engine::Cipher::hex(request.Parameter("appid"));
  // The roles travel as JSON text inside a string field, hence the separate write().
  const Json roles = Json::object({{"uid", account}, {"last", 1}, {"roles", Json::list()}});
  return {Json::object({{"result", "0"},
                        {"br_token", token},
                        {"role_info", roles.write()},
                        {"apps", "sample"},
                        {"ts", std::time(nullptr)}})
              .write()};
}

}  // namespace

std::string nameInToken(const std::string& token) {
  const size_t mark = token.find(kNameMark);
  try {
    return mark == std::string::npos ? "" : engine::Cipher::fromHex(token.substr(mark + 1));
  } catch (const engine::FormatError&) {
    // A tail that is not hex counts as a token without a name.
    return "";
  }
}

void serveAccounts(WebServer& web) {
  web.On("/login", &logIn);
  web.Put("/bind", R"({"result": "0"})");
  web.Put("/unbind", R"({"result": "0"})");
  web.Put(
      "/login_get_dir",
      R"({"result": "0", "msg": [{"zid": 1, "name": "Peach Garden", "status": 1, "corner": 2}, {"zid": 2, "name": "Red Cliffs", "status": 1, "corner": 3}]})");
  web.Put("/pay_order", R"({"ret": "0", "msg": "{\"url_params\": \"order-1\"}"})");
  web.Put("/pay/verify", R"({"result": "success", "order_id": "order-1"})");
}

}  // namespace standin
