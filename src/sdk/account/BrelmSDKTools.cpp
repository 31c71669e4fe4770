/*
 * Holds the channel configuration, the parameters of a request, the service's addresses and the
 * player's saved way to log in. The configuration is read on first need, and
 * UpdateGameDataConfigByType copies one record into m_active, from which GetGameDataConfigByType
 * answers. Parameters gather in m_listTokenData and are turned into text in list order. Requests
 * run as routines that wait frame by frame and then hand the reply to their callback.
 */
#include "sdk/account/BrelmSDKTools.h"

#include "core/files/JsonMgr.h"
#include "core/settings/ClientConfig.h"
#include "engine/data/Cipher.h"
#include "engine/data/Json.h"
#include "engine/device/FileStore.h"
#include "engine/device/Preferences.h"
#include "engine/device/WebRequest.h"
#include "engine/scene/Clock.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"
#include "sdk/SDKManager.h"
#include "sdk/account/BrSDKEncrypte.h"
#include "sdk/account/BrelmTokenData.h"
#include "sdk/account/CHttp.h"

namespace brelm {
namespace {

// Saved choices and guest ids are found under these exact spellings; changing one would lose what
// players have stored.
constexpr char kLoginTypeKey[] = "BrSDK_LoginType", kGuestKey[] = "BrSDK_GusetID";
// Limits WWWCoroutine only. HttpCoroutine waits until CHttp calls back.
constexpr double kWebRequestSeconds = 10;

/// In the order of GameDataConfig.
constexpr struct {
  const char *kind, *member;
  std::string GameData::* field;
} kGameDataFields[] = {{"eGameID", "GameID", &GameData::GameID},
                       {"eType", "type", &GameData::type},
                       {"ePackageName", "PackageName", &GameData::PackageName},
                       {"eLoginChannel", "LoginChannelID", &GameData::LoginChannelID},
                       {"ePayChannel", "PayChannelID", &GameData::PayChannelID},
                       {"eVersionCode", "VersionCode", &GameData::VersionCode},
                       {"eVersionName", "VersionName", &GameData::VersionName}};

/// In the order of HttpType. The service names no paths for binding: those two are our own choice.
constexpr struct {
  const char *name, *path;
} kRequestKinds[] = {{"m_nLogin", "/login?"},
                     {"m_nCreateOrder", "/pay_order?"},
                     {"m_nPayInfo", "/pay/verify?"},
                     {"m_nBind", "/bind?"},
                     {"m_unBind", "/unbind?"},
                     {"m_productid", "/pay/product_id?"},
                     {"m_productlist", "/pay/product_list?"},
                     {"m_getDir", "/login_get_dir?"},
                     {"m_getFriendList", "/platform_friends?"},
                     {"m_getFriendDataList", "/platform_friends_role?"}};

auto* rowOf(HttpType kind) {
  // Kinds count from 1: kind 1 is row 0, "/login?". Kind 0 wraps round to the largest size_t and
  // so fails the range check like a kind that is too high.
  const size_t index = static_cast<size_t>(kind) - 1;
  return index < std::size(kRequestKinds) ? &kRequestKinds[index] : nullptr;
}

List<GameData> channelsIn(const std::string& text) {
  BrSDKEncrypte::DebugLog("BrelmSDK:GameData.cf:" + text);
  const Json file = Json::parse(text, "GameData.cf");
  List<GameData> channels;
  for (const Json& entry : file["BrSDK"].items()) {
    // The reference is used only until the next emplace_back, which may move the records.
    GameData& channel = channels.emplace_back();
    for (const auto& known : kGameDataFields) channel.*known.field = JsonMgr::GetStrValue(entry, known.member);
  }
  return channels;
}

}  // namespace

const Ptr<BrelmSDKTools>& BrelmSDKTools::Instance() {
  Ptr<BrelmSDKTools>& instance = Shared()._Instance;
  if (!instance) {
    instance = SceneObject::create(m_strCallBack)->addComponent<BrelmSDKTools>();
    SceneSet::keep(instance->object());
  }
  return instance;
}

// Unlike Instance, this creates nothing, so the caller must expect null.
Ptr<SceneObject> BrelmSDKTools::GetGameobjectRoot() {
  if (Shared()._Instance) return Shared()._Instance->object();
  Log::error(concat("BrelmSDK: there is no object ", m_strCallBack));
  return nullptr;
}

void BrelmSDKTools::onFrame() { CHttp::Update(); }

// ---- The channel configuration

std::optional<std::string> BrelmSDKTools::ReadFile(const std::string& path) {
  // An empty file still gives a value; only an absent one gives none.
  if (FileStore::isFile(path)) return FileStore::read(path);
  BrSDKEncrypte::DebugLog("BrSDK:GameData配置文件不存在");
  return {};
}

const List<GameData>& BrelmSDKTools::GetBrSDKGameDataList() {
  // Read once and then kept. The list is assigned only after the whole text has been parsed, so a
  // missing or broken file leaves it empty and is tried again at the next call.
  if (m_listBrSDKGameDate.empty()) {
    guard([this] {
      if (const auto bytes = ReadFile(BrSDKEncrypte::GameDataPath()))
        m_listBrSDKGameDate = channelsIn(BrSDKEncrypte::Decrypte(*bytes));
    });
  }
  return m_listBrSDKGameDate;
}

GameData BrelmSDKTools::GetBrSDKGameDataInfoByType(const std::string& key) {
  for (const GameData& channel : GetBrSDKGameDataList()) {
    // An empty or automatic key takes the first record of the file; otherwise the first one of
    // that type wins. An unknown type gives a default record, not an error.
    if (key.empty() || key == BrSDKParam::m_strLoginAuto || key == channel.type) return channel;
  }
  return {};
}

void BrelmSDKTools::UpdateGameDataConfigByType(const std::string& key) {
  // A repeated key keeps the active record as it is, so a change of m_tempLoginChannel takes
  // effect only when another key is chosen.
  if (key == m_strGameDataConfig) return;
  m_strGameDataConfig = key;
  m_active = GetBrSDKGameDataInfoByType(key);
  // Changes the copy in m_active; the record in the list keeps its configured channel.
  if (!m_tempLoginChannel.empty()) m_active->LoginChannelID = m_tempLoginChannel;
}

std::string BrelmSDKTools::GetGameDataConfigByType(GameDataConfig kind) const {
  // An unknown kind and a missing active record both give "", so a caller that needs a number must
  // be ready for an empty text.
  if (static_cast<size_t>(kind) >= std::size(kGameDataFields)) return "";
  const auto& known = kGameDataFields[static_cast<size_t>(kind)];
  if (m_active) return *m_active.*known.field;
  BrSDKEncrypte::DebugLog(concat("配置信息出错，没有配置这个字段类型:", known.kind));
  return "";
}

List<std::string> BrelmSDKTools::GetBrSDKChannelLabel() {
  List<std::string> types;
  for (const GameData& channel : GetBrSDKGameDataList()) types.add(channel.type);
  return types;
}

std::string BrelmSDKTools::GetBrSDKChannelLabelKey() {
  constexpr std::string_view kDeciding[] = {"google", "gamecenter", "facebook", "plix", "qv"};
  const List<std::string> types = GetBrSDKChannelLabel();
  // Goes by the order of the file and not by that of kDeciding: "vmk", "facebook", "google" gives
  // "facebook". Without a match the first type counts, and without records the label is empty.
  const auto deciding = std::ranges::find_first_of(types, kDeciding);
  const std::string label = deciding != types.end() ? *deciding : types.empty() ? "" : types[0];
  BrSDKEncrypte::DebugLog("BrSDK渠道:" + label);
  return label;
}

// ---- The parameters

void BrelmSDKTools::UpdateGameDataInfoToken(const std::string& name, const MaybeText& value, bool needCode) {
  // A missing value is reported but still takes its place in the list.
  if (value.isMissing()) Log::error(concat("BrSDKToken:", name, "Value为空"));
  m_listTokenData.add({name, value.str(), needCode});
}

std::string BrelmSDKTools::GetCurTokenDataByKey(const std::string& name) const {
  // The first entry of that name wins. An absent name and an empty value look the same to the
  // caller.
  const auto found = std::ranges::find(m_listTokenData, name, &TokenStruct::m_strName);
  return found == m_listTokenData.end() ? "" : found->m_strValue;
}

std::string BrelmSDKTools::GetTokenInfo() const {
  std::string query;
  for (int i = 0; i < m_listTokenData.count(); ++i) {
    const auto& [name, value, needCode] = m_listTokenData[i];
    // Parameters with empty values are left out. Only those marked needCode are escaped; the rest
    // must already be fit for an address.
    if (!value.empty()) query += concat(i > 0 ? "&" : "", name, "=", needCode ? HttpClient::escape(value) : value);
  }
  return query;
}

std::string BrelmSDKTools::GetTokenInfoValue() const {
  std::string values;
  // Values are joined without names or separators, so the order of the list decides the text: "1"
  // and "2" give "12".
  for (const TokenStruct& parameter : m_listTokenData) values += parameter.m_strValue;
  return values;
}

std::string BrelmSDKTools::GetTokenString(bool sort) {
  // Sorts the list itself, so GetTokenInfo and GetTokenInfoValue follow the new order from then
  // on. Names are compared by their first character alone.
  if (sort)
    m_listTokenData.sort(
        [](const TokenStruct& a, const TokenStruct& b) { return a.m_strName.compare(0, 1, b.m_strName, 0, 1) < 0; });
  std::string text;
  for (const auto& [name, value, needCode] : m_listTokenData) {
    // Each part begins with "&", the first one too, and nothing is escaped: a=1 and b=2 give
    // "&a=1&b=2".
    if (!value.empty()) text += concat("&", name, "=", value);
  }
  return text;
}

// ---- Addresses

std::string BrelmSDKTools::GetPath(HttpType kind) { return rowOf(kind) ? rowOf(kind)->path : ""; }
// A kind without a row is shown by its value, so a log line still tells which one it was.
std::string BrelmSDKTools::GetName(HttpType kind) { return rowOf(kind) ? rowOf(kind)->name : concat(kind); }

std::string BrelmSDKTools::GetCurHttpInfoByType(HttpType kind, const std::string& loginType) const {
  // The paths end in "?", ready for a query. The address is logged before GetHttpSplice has worked
  // on it.
  const std::string address = GetLoginUrl(loginType) + GetPath(kind);
  BrSDKEncrypte::DebugLog("Http==" + address);
  return GetHttpSplice(address);
}

std::string BrelmSDKTools::GetLoginUrl(const std::string& loginType) {
  // Tries the type as given and then the default entry. UpdateHttps stores its keys in lower case.
  for (const char* key : {loginType.c_str(), BrSDKParam::m_strDefault}) {
    if (const std::string* address = ClientConfig::Shared().LOGIN_URL.get(key)) return SDKManager::GetAddr(*address);
  }
  Log::error(concat("LoginType ", loginType, " is Not Found In LoginURLList"));
  return "";
}

void BrelmSDKTools::UpdateHttps(const std::string& table) {
  // An empty table keeps the present addresses. Any other replaces them all, even if some of its
  // entries turn out to be malformed.
  if (table.empty()) return;
  auto& addresses = ClientConfig::Shared().LOGIN_URL;
  addresses.clear();
  for (const std::string& entry : splitText(table, ";")) {
    if (const auto parts = splitText(entry, ":"); parts.size() == 4) {
      // The address holds two colons itself, hence four parts. "Key:a:b:c" is stored under "key"
      // as "a:b:c", cut after the first colon.
      addresses[lowerText(parts[0])] = entry.substr(parts[0].size() + 1);
    } else {
      Log::error("LoginURL Length Error: Length must be four when split the str with ':' " + entry);
    }
  }
}

// ---- Requests

void BrelmSDKTools::StartWWWW(const std::string& url, const ReadWWW& callBack) {
  if (!callBack) return Log::error("BrelmSDK:www回调为null");
  startRoutine(HttpCoroutine(url, callBack));
}

/// From the request's thread to the routine.
struct AccountAnswer {
  std::string text;
  std::atomic<bool> hasCome = false;
};

// Both parameters are taken by value, because the routine outlives the call that started it and
// references would dangle after the first wait.
Routine BrelmSDKTools::HttpCoroutine(std::string url, ReadWWW callBack) {
  // Shared by the routine and the request's callback, so it stays alive whichever of them ends
  // first.
  const auto answer = std::make_shared<AccountAnswer>();
  CHttp::CHttpRequest(url, [answer](const std::string& result) {
    answer->text = result;
    // Set after the text: the routine reads the text only once it has seen this flag, and the
    // atomic store makes the finished text visible to it.
    answer->hasCome = true;
  });
  while (!answer->hasCome) co_yield nextFrame;
  callBack(answer->text);
}

Routine BrelmSDKTools::WWWCoroutine(std::string url, ReadWWW callBack, MaybeText form) {
  const Ptr<WebRequest> request =
      WebRequest::start({.url = url, .method = form.isMissing() ? "GET" : "POST", .body = form.str()});
  const double end = Clock::realTime() + kWebRequestSeconds;
  while (!request->isDone() && Clock::realTime() < end) co_yield nextFrame;
  if (!request->error().empty()) Log::error("BrelmSDK:wwwInfo.error:" + request->error());
  // The callback is told in each case: an error or ten seconds without an end gives kNoAnswer,
  // which the readers of replies compare with before parsing.
  callBack(request->isDone() && request->error().empty() ? request->bytes() : kNoAnswer);
}

// ---- The player

void BrelmSDKTools::SetPlayerLoginType(const std::string& loginType) { Preferences::set(kLoginTypeKey, loginType); }
void BrelmSDKTools::ResetPlayerLoginType() { SetPlayerLoginType(BrSDKParam::m_strLoginAuto); }
void BrelmSDKTools::SetGuestLoginIDByGuid(const std::string& guestId) { Preferences::set(kGuestKey, guestId); }

std::string BrelmSDKTools::GetPlayerLoginType() {
  const std::string saved = Preferences::text(kLoginTypeKey);
  BrSDKEncrypte::DebugLog("当前玩家的登录模式:::BrelmSDK:strLoginType" + saved);
  return saved;
}

std::string BrelmSDKTools::GetPlayerFinishChooseLogin(const std::string& loginType) {
  if (loginType != BrSDKParam::m_strLoginAuto) {
    BrSDKEncrypte::DebugLog("BrelmSDK:玩家自主选择登录方式");
    return loginType;
  }
  const std::string saved = GetPlayerLoginType();
  // With nothing saved, as after an unbinding, the automatic type itself is returned.
  return saved.empty() ? loginType : saved;
}

std::string BrelmSDKTools::GetMD5Hash(const std::string& text) {
  // Empty text gives an empty result, not the hash of an empty text.
  return text.empty() ? "" : Cipher::hex(Cipher::md5(text));
}

bool BrelmSDKTools::isJsonDataContainskey(const Json& data, const std::string& key) {
  // Asks only for the presence of the key; its value is not looked at.
  if (data.members().contains(key)) return true;
  BrSDKEncrypte::DebugLog("Json不包含key值：" + key);
  return false;
}

}  // namespace brelm
