/*
 * Translates a way to log in into the name of a configuration record, and such a name back into a
 * way to log in. Both directions fall back to the automatic one when they find no match.
 */
#include "sdk/account/BrSDKPlatform.h"

#include "sdk/account/BrSDKEncrypte.h"
#include "sdk/account/BrelmTokenData.h"

namespace brelm {
namespace {

// Indexed by ePlatformChannel, so the order must match the enum. A new enumerator without a name
// here would leave a null pointer, from which no string may be made.
constexpr std::array<const char*, static_cast<size_t>(ePlatformChannel::platform_end)> m_strPlatformName = {
    "auto", "guest", "google", "facebook", "gamecenter", "vmk", "debug", "plix", "qv"};

// Two ways share vmk, so the way cannot be told from the record's name alone.
constexpr std::pair<const char*, ePlatformChannel> kChannelOfLogin[] = {
    {BrSDKParam::m_strLoginGoogle, ePlatformChannel::google},
    {BrSDKParam::m_strLoginFaceBook, ePlatformChannel::facebook},
    {BrSDKParam::m_strLoginGameCenter, ePlatformChannel::gamecenter},
    {BrSDKParam::m_strLoginGuest, ePlatformChannel::guest},
    {BrSDKParam::m_strLoginZuvo, ePlatformChannel::vmk},
    {BrSDKParam::m_strLoginTalkora, ePlatformChannel::vmk},
    {BrSDKParam::m_strDebug, ePlatformChannel::debug},
    {BrSDKParam::m_strPLIX, ePlatformChannel::plix},
    {BrSDKParam::m_strQV, ePlatformChannel::qv}};

}  // namespace

std::string BrSDKPlatform::GetPlatfromName(ePlatformChannel channel) {
  // A negative value turns into a huge index and fails the same check as platform_end does.
  const auto index = static_cast<size_t>(channel);
  if (index >= m_strPlatformName.size()) throwIndexOutOfRange(static_cast<int>(channel), m_strPlatformName.size());
  return m_strPlatformName[index];
}

std::string BrSDKPlatform::GetGameDataKeyByLoginType(const std::string& loginType) {
  const auto known = std::ranges::find_if(kChannelOfLogin, [&](const auto& pair) { return loginType == pair.first; });
  const std::string key = GetPlatfromName(known == std::end(kChannelOfLogin) ? ePlatformChannel::auto_ : known->second);
  BrSDKEncrypte::DebugLog("BrelmSDK:return strKey " + key);
  return key;
}

std::string BrSDKPlatform::GetBrSDKParamLogin(const std::string& key) {
  // Works for names from m_strPlatformName only while these four constants are spelt like them.
  const bool isLoginToo = key == BrSDKParam::m_strLoginGuest || key == BrSDKParam::m_strLoginGoogle ||
                          key == BrSDKParam::m_strLoginFaceBook || key == BrSDKParam::m_strLoginGameCenter;
  return isLoginToo ? key : BrSDKParam::m_strLoginAuto;
}

}  // namespace brelm
