#pragma once
#include <string>

#include "Ground.h"

namespace brelm {

/// Which servers the client speaks to, and its debug switches. The package ships them; the pre-configuration of a test
/// device and the update service's reply come later and win.
///
/// Written on the main thread during the start-up, read from any.
struct ClientConfig {
  static ClientConfig& Shared() { return processState<ClientConfig>(); }

  /// Takes the package's configuration file and job number. What is missing there stays as it is.
  void InitValue();
  /// Takes the servers of the update service's reply, "name:address:port;…". Names are kept in lower case; an entry
  /// that is malformed or names a server again is logged and skipped. Without a text the server list will come from the
  /// directory service.
  void InitReleaseValue(const std::string& servers);

  const std::string& GetNoticeUrl() const { return NOTICE_URL; }
  /// This is the developers' own build for iOS.
  bool IsBrelmIos() const;
  bool Debugger() const { return DEBUGGER == "1"; }
  bool NetDebugger() const { return NET_DEBUGGER == "1"; }

  /// The resource version of a fresh installation.
  std::string RESS_VERSION = "0";
  std::string TREVLY_APPID = "0000000000";

  // Update service and content server, each for release and for other builds.
  std::string UPDATE_URL = "UPDATE_URL", UPDATE_URL_BAK = "UPDATE_URL_BAK";
  std::string UPDATE_URL_TEST, UPDATE_URL_TEST_BAK;
  std::string CDN_DOWNLOAD_URL = "CDN_DOWNLOAD_URL", CDN_DOWNLOAD_URL_TEST = "CDN_DOWNLOAD_URL_TEST";
  std::string PROXY_URL = "PROXY_URL";
  std::string NOTICE_URL = "NOTICE_URL";
  /// Where logs go when the clients of a battle were found to differ, and the key for it.
  std::string LOG_BOT_URL, LOG_BOT_KEY;
  /// The key for the lists that developers send from the launcher.
  std::string LAUNCHER_BOT_KEY;
  /// Signs requests for the zones; and the public key, in Base64, of scripts that the game server sends.
  std::string DIR_APPKEY, CLIENT_SCRIPT_KEY;
  /// The service that knows which advertisement an installation on iOS came from.
  std::string ATTRIBUTION_URL;
  /// Identifiers of applications: the developers' own build for iOS, and the platform's messenger and chat on Android.
  std::string IOS_DEBUG_IDENTIFIER, ZUVO_PACKAGE, TALKORA_PACKAGE;
  /// The build's job number, a part of the addresses of the small package.
  std::string CDN_DOWNLOAD_NUM = "0";

  /// "1" switches logging on.
  std::string DEBUGGER = "0", NET_DEBUGGER = "0";

  /// Game servers by their lower-case names.
  OrderedMap<std::string, std::string> RELEASE_ADDR, RELEASE_IP;
  OrderedMap<std::string, int> RELEASE_PORT;
  /// Login services by lower-case login type.
  OrderedMap<std::string, std::string> LOGIN_URL;
  /// Release builds take their server list from the directory service.
  bool USE_HVDIR = false;
};

}  // namespace brelm
