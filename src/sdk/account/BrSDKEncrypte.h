#pragma once

#include "Ground.h"

namespace brelm {

/// The form of the channel configuration, and the account service's log for developers.
///
/// Key and cipher are those of all data files (GlobalCrypto); only the length in front may be of another size. With 4
/// or 2 bytes it is the plain length, big-endian; any other header is zeros and says that there is nothing.
class BrSDKEncrypte {
 public:
  static constexpr int kHeaderLength = 4;

  static std::string Encrypte(std::string_view data, int headerLength = kHeaderLength);
  /// Damaged data throw FormatError.
  static std::string Decrypte(std::string_view data, int headerLength = kHeaderLength);
  static std::string ParseHexString(std::string_view digits);
  static std::string GameDataPath();

  // ---- For preparing a build: they rewrite the file in place
  static void EncrypteGameData();
  static void DecrypteGameData();
  /// Every file that follows the word "GameDataPath" on the command line.
  static void JenkinsEncrypteGameData(const List<std::string>& arguments);

  // ---- From any thread
  static void DebugLog(std::string_view text);
  static bool IsShowDebugLog();
  static void SetIsShowDebugLog(bool show) { Shared().m_isShowDebugLog = show; }

 private:
  struct State {
    std::atomic<bool> m_isShowDebugLog = false;
  };
  static State& Shared() { return processState<State>(); }
};

}  // namespace brelm
