#include "sdk/account/BrSDKMgr.h"

#include "core/events/EventSys.h"
#include "core/settings/BrApplication.h"
#include "core/settings/Constants.h"
#include "engine/data/Cipher.h"
#include "engine/data/Json.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/SceneObject.h"
#include "sdk/LoginErrorType.h"
#include "sdk/account/BrSDKEncrypte.h"
#include "sdk/account/BrSDKPlatform.h"
#include "sdk/account/CHttp.h"

namespace brelm {
namespace {

/// In the order of eExtInfo.
constexpr std::array kRoleMembers = {"GameName", "OpenID",    "RoleID",      "RoleName", "RoleOldName",
                                     "RoleLev",  "ServerID",  "ZoneID",      "ZoneName", "Balance",
                                     "VipLev",   "PartyName", "CreateTimes", "ExtInfo"};

/// None after any failure.
std::optional<std::string> zonesIn(const std::string& reply) {
  if (reply == BrelmSDKTools::kNoAnswer || reply == CHttp::kFailed) return {};
  try {
    const Json answer = Json::parse(reply);
    if (!BrelmSDKTools::isJsonDataContainskey(answer, "result")) return {};
    if (answer["result"].plainText() == "0") return answer["msg"].plainText();
    Log::error(
        concat("LoginGetDirHttp:服务器验证返回失败", reply, "  url: ", BrelmSDKTools::GetPath(HttpType::m_getDir)));
  } catch (const std::exception& error) {
    EventSys::AddEventNow(EEventType::PlayerLoginFail, box(LoginErrorType::GET_DIR_FAIL));
    Log::error(concat("LoginGetDirHttp:获取异常", reply, " 异常信息: ", error.what()));
  }
  return {};
}

/// What a script hands to a login, and what its callback gets.
void registerLoginRecords() {
  registerEnum<eLoginInfo>("eLoginInfo", {"Login_Type"});
  using Data = BrelmTokenData;
  TypeBuilder<Data>("BrelmTokenData")
      .readOnly("m_eErrorCode", &Data::m_eErrorCode)
      .readOnly("m_strErrorInfo", &Data::m_strErrorInfo)
      .readOnly("m_strChannel", &Data::m_strChannel)
      .readOnly("m_strOpenID", &Data::m_strOpenID)
      .readOnly("m_strBrelmOpenID", &Data::m_strBrelmOpenID)
      .readOnly("m_strBrelmToken", &Data::m_strBrelmToken)
      .readOnly("m_strTime", &Data::m_strTime)
      .readOnly("m_strKeyIndex", &Data::m_strKeyIndex)
      .readOnly("m_brbindNum", &Data::m_brbindNum)
      .readOnly("m_strRoleInfo", &Data::m_strRoleInfo)
      .readOnly("m_strEncryptAppName", &Data::m_strEncryptAppName);
}

}  // namespace

void BrSDKMgr::Register() {
  registerLoginRecords();
  registerComponent<BrelmSDKTools>("BrelmSDKTools");
  registerComponent<BrSDKMgr>("BrSDKMgr")
      .method("LoginCallBack", &BrSDKMgr::LoginCallBack)
      .method("OnSwitchAccount", &BrSDKMgr::OnSwitchAccount)
      .method("SetAccountBinding", &BrSDKMgr::OnSetAccountBinding)
      .method("GuestUUIDCallBack", &BrSDKMgr::GuestUUIDCallBack)
      // It asks for a login that was held back, and none ever is.
      .function(
          "GuestPlayNow", +[] {})
      .method("PayCallBack", &BrSDKMgr::PayCallBack)
      .method("SetHttpType", &BrSDKMgr::SetHttpType);
}

const Ptr<BrSDKMgr>& BrSDKMgr::Instance() {
  Ptr<BrSDKMgr>& instance = Shared()._instance;
  if (!instance) instance = Tools().object()->addComponent<BrSDKMgr>();
  return instance;
}

void BrSDKMgr::InitBrSDK(bool isDebug) {
  BrSDKEncrypte::SetIsShowDebugLog(isDebug);
  const List<GameData>& channels = Tools().GetBrSDKGameDataList();
  if (channels.empty()) return Log::error("BrelmSDK:GameData没有配置渠道信息");
  const std::string saved = BrelmSDKTools::GetPlayerLoginType();
  saved.empty() ? Tools().UpdateGameDataConfigByType(channels[0].type) : ActivateChannelOf(saved);

  if (m_BrSDK) return;
  if (BrApplication::platform() == Platform::IPhone) {
    m_BrSDK = make<BrSDKiOS>();
  } else if (channels[0].type == BrSDKPlatform::GetPlatfromName(ePlatformChannel::debug)) {
    m_BrSDK = make<BrSDKDebug>();
  } else if (BrApplication::platform() == Platform::Android) {
    m_BrSDK = make<BrSDKAndroid>(Tools().GetGameDataConfigByType(GameDataConfig::ePackageName) + ".MainActivity");
  }
}

void BrSDKMgr::Destory() {
  if (IsEditor()) return;
  m_onPay = nullptr;
  m_onLogin = nullptr;
  m_onSwitchAccount = nullptr;
  m_onSetAccountBind = nullptr;
}

void BrSDKMgr::Dispose() {
  const Ptr<BrSDKMgr> self = std::exchange(Shared()._instance, nullptr);
  destroyNow(object());
}

void BrSDKMgr::ActivateChannelOf(Text loginType) {
  Tools().UpdateGameDataConfigByType(
      Tools().GetBrSDKGameDataInfoByType(BrSDKPlatform::GetGameDataKeyByLoginType(loginType)).type);
}

int BrSDKMgr::ConfiguredNumber(GameDataConfig kind) {
  const std::string text = Tools().GetGameDataConfigByType(kind);
  int number = 0;
  if (!parseNumber(text, number)) throw FormatError(concat("GameData.cf: the channel \"", text, "\" is no number"));
  return number;
}

bool BrSDKMgr::IsEditor() {
  return BrApplication::platform() == Platform::WindowsEditor || BrApplication::platform() == Platform::MacEditor;
}

std::string BrSDKMgr::NewGuid() {
  std::string guid = Cipher::hex(Cipher::randomBytes(16));
  for (const int dash : {8, 13, 18, 23}) guid.insert(dash, "-");
  return guid;
}

void BrSDKMgr::Request(HttpType kind, std::initializer_list<TokenStruct> parameters,
                       const BrelmSDKTools::ReadWWW& onReply) {
  Tools().CleanTokenStructData();
  for (const auto& [name, value, needCode] : parameters) Tools().UpdateGameDataInfoToken(name, value, needCode);
  Tools().StartWWWW(Tools().GetCurHttpInfoByType(kind, m_strLoginType), onReply);
}

void BrSDKMgr::GetDir(Text appName, uint32_t timeTrap, Text sign, const OnGetDirSucCallBack& success,
                      const OnGetDirFailCallBack& failure) {
  const std::string& testApp = Constants::Shared().m_pre_QVAppId;
  const auto answered = [=](Text reply) {
    if (const auto zones = zonesIn(reply)) {
      if (success) success(*zones);
    } else if (failure) {
      failure();
    }
  };
  Request(HttpType::m_getDir,
          {{"apps", testApp.empty() ? appName : testApp}, {"time", concat(timeTrap)}, {"sign", sign}, {"page", "1"}},
          answered);
}

void BrSDKMgr::Report(void (BrSDK::*operation)(Text), const RoleInfo& info) {
  if (IsEditor()) return;
  Json role;
  for (const auto& [key, value] : info) role.set(kRoleMembers.at(static_cast<size_t>(key)), value);
  (Device().*operation)(role.plainText());
}

void BrSDKMgr::ExitGame() {
  if (!IsEditor()) Device().ExitGame();
}

void BrSDKMgr::SetHttpType(Text number) {
  int kind = 0;
  if (!parseNumber(number, kind))
    return BrSDKEncrypte::DebugLog(concat("SetHttpType:", number, "is not a correct format"));
  m_eHttpCallBack = HttpType{kind};
  BrSDKEncrypte::DebugLog("SetHttpType:" + BrelmSDKTools::GetName(m_eHttpCallBack));
}

}  // namespace brelm
