#include "sdk/account/BrSDKEncrypte.h"

#include "core/files/GlobalCrypto.h"
#include "core/logging/Debugger.h"
#include "core/settings/BrApplication.h"
#include "engine/data/Cipher.h"
#include "engine/device/FileStore.h"

namespace brelm {
namespace {

bool carriesLength(int headerLength) { return headerLength == 2 || headerLength == 4; }

void encipherFile(const std::string& path) { FileStore::write(path, BrSDKEncrypte::Encrypte(FileStore::read(path))); }

}  // namespace

std::string BrSDKEncrypte::Encrypte(std::string_view data, int headerLength) {
  const std::string whole = GlobalCrypto::Encrypte(data);
  if (carriesLength(headerLength)) return whole.substr(kHeaderLength - headerLength);
  return std::string(headerLength, '\0') + whole.substr(kHeaderLength);
}

std::string BrSDKEncrypte::Decrypte(std::string_view data, int headerLength) {
  if (std::ssize(data) < headerLength) throw FormatError("the channel configuration is shorter than its header");
  const int kept = carriesLength(headerLength) ? headerLength : 0;
  return GlobalCrypto::Decrypte(concat(std::string(kHeaderLength - kept, '\0'), data.substr(headerLength - kept)));
}

std::string BrSDKEncrypte::ParseHexString(std::string_view digits) { return Cipher::fromHex(digits); }
std::string BrSDKEncrypte::GameDataPath() { return BrApplication::streamingAssetsPath() + "/GameData.cf"; }

void BrSDKEncrypte::EncrypteGameData() { encipherFile(GameDataPath()); }
void BrSDKEncrypte::DecrypteGameData() { FileStore::write(GameDataPath(), Decrypte(FileStore::read(GameDataPath()))); }

void BrSDKEncrypte::JenkinsEncrypteGameData(const List<std::string>& arguments) {
  for (int i = 0; i + 1 < arguments.count(); ++i) {
    if (arguments[i] == "GameDataPath") encipherFile(arguments[i + 1]);
  }
}

bool BrSDKEncrypte::IsShowDebugLog() { return Shared().m_isShowDebugLog || Debugger::mEnableLog(); }

void BrSDKEncrypte::DebugLog(std::string_view text) {
  if (IsShowDebugLog()) Log::plain(text);
}

}  // namespace brelm
