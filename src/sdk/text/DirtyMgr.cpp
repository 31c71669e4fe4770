/*
 * Sends a text to the service as signed JSON and turns the reply into callbacks. Both forms of
 * FixTxt go through askService, which has GetData build the body and GetAuthorization sign it, and
 * read the reply with firstResultIn. They differ in what follows: the first passes the text on to
 * SensitiveSys, the second reports the service's verdict directly.
 */
#include "sdk/text/DirtyMgr.h"

#include "core/files/JsonMgr.h"
#include "core/text/TextData.h"
#include "core/time/TimerSys.h"
#include "engine/data/Cipher.h"
#include "engine/data/Json.h"
#include "lua/CSCallLua.h"
#include "net/WWWRequest.h"
#include "sdk/channels/HalvernServices.h"
#include "sdk/text/BannedWordChecker.h"
#include "sdk/text/SensitiveSys.h"
#include "update/Version.h"

namespace brelm {
namespace {

constexpr int kCheckSeconds = 10, kNoServiceText = 10001906;
// The remainder is taken by one more than this, so a nonce runs from 0 up to and including it.
constexpr uint64_t kLargestNonce = 10'000'000'000;

/// What the service says of one text.
struct SensitiveResultData {
  int check_ret_ = 0, punish_type_ = 0;
  std::string result_text_;

  // Pairs outside these three are possible. For 1 and 3, say, the first FixTxt calls nobody back
  // and the second calls `failure`.
  bool isPassed() const { return check_ret_ == 0; }
  bool isRefused() const { return check_ret_ == 1 && punish_type_ == 1; }
  bool isPassedInPart() const { return check_ret_ == 1 && punish_type_ == 2; }
};

/// None when the service has not done its work.
std::optional<SensitiveResultData> firstResultIn(const std::string& reply) {
  try {
    const Json answer = Json::parse(reply);
    if (int error = 0; JsonMgr::TryGetJsonInt(answer, "err_code_", error) && error != 0) return {};
    // One label is sent per request, so the first result is the one that belongs to it.
    const Json& first = answer["text_result_list_"].items()[0];
    SensitiveResultData result{.result_text_ = JsonMgr::GetStrValue(first, "result_text_")};
    JsonMgr::TryGetJsonInt(first, "check_ret_", result.check_ret_);
    JsonMgr::TryGetJsonInt(first, "punish_type_", result.punish_type_);
    return result;
  } catch (const std::exception&) {
    return {};
  }
}

void askService(const std::string& label, const DirtyMgr::Settings& settings, const WWWRequest::ReadWWW& answered) {
  // Without complete settings no request goes out. The callback then runs before this returns,
  // with the same reply as a failed request.
  if (settings.url.empty() || settings.m_password.empty() || !settings.m_version) return answered(WWWRequest::kFailed);
  const WWWRequest::Headers headers{{"Content-Type", "application/json;charset=utf-8"}};
  WWWRequest::StartWWW(settings.url, answered, &headers, DirtyMgr::GetData({label}, settings), kCheckSeconds);
}

}  // namespace

DirtyMgr::Settings DirtyMgr::Settings::Current() {
  Settings settings{SkyvaneMgr::GetConfig("SENSITIVE_URL"), SkyvaneMgr::GetConfig("SENSITIVE_PASSWORD"),
                    SkyvaneMgr::Get_GAME_ID()};
  // Text that is no number leaves m_version empty, which askService treats as a missing setting.
  if (int version = 0; parseNumber(SkyvaneMgr::GetConfig("SENSITIVE_VERSION"), version)) settings.m_version = version;
  return settings;
}

bool DirtyMgr::CheckNeedCheckSensitive() { return Version::CheckIsHalvern(); }

std::string DirtyMgr::GetAuthorization(const Settings& settings) {
  uint64_t nonce = 0;
  std::memcpy(&nonce, Cipher::randomBytes(sizeof nonce).data(), sizeof nonce);
  const std::string message =
      concat(settings.m_app_id, "&", nonce % (kLargestNonce + 1), "&", TimerSys::Instance()->GetCurrentDateTime());
  // The message travels in the clear before the dot, and its HMAC, as 64 upper-case hex digits,
  // behind it. Both parts must come from the same `message`, since a second nonce or time would
  // not match the signature.
  return Cipher::base64(concat(message, ".", upperText(Cipher::hex(Cipher::hmacSha256(settings.m_password, message)))));
}

std::string DirtyMgr::GetData(const List<std::string>& labels, const Settings& settings) {
  Json texts = Json::list();
  for (const std::string& label : labels) texts.add(Json::object({{"text_", label}, {"text_scene_", 1}}));
  const Json head = Json::object({{"version_", settings.m_version.value_or(0)},
                                  {"app_id_", settings.m_app_id},
                                  {"authorization_", GetAuthorization(settings)}});
  return Json::object({{"busi_head_", head}, {"busi_data_", Json::object({{"text_list_", texts}})}}).write();
}

void DirtyMgr::FixTxt(const std::string& label, bool needFixLabel, const Accepted& success, const Verdict& failure,
                      const Settings& settings) {
  // Captures by value: the label and callbacks must outlive this call, as the reply can come
  // later.
  askService(label, settings, [=](const std::string& reply) {
    if (reply == WWWRequest::kFailed) return CSCallLua::AddHintTips(TextData::GetText(kNoServiceText));
    const auto result = firstResultIn(reply);
    if (!result) return;
    if (result->isPassed()) {
      if (success) SensitiveSys::CheckHere(label, needFixLabel, success, failure);
    } else if (result->isRefused() || result->isPassedInPart()) {
      // Works on the service's text, not on the label. With needFixLabel our own lists are then
      // applied to it; otherwise `failure` is called and the text is dropped.
      SensitiveSys::Reject(result->result_text_, needFixLabel, success, failure);
    }
  });
}

void DirtyMgr::FixTxt(const std::string& label, const Verdict& success, const Verdict& failure,
                      const Accepted& partPass, const Settings& settings) {
  const auto tell = [](const Verdict& verdict) {
    if (verdict) verdict();
  };
  if (!CheckNeedCheckSensitive()) return tell(success);
  askService(label, settings, [=](const std::string& reply) {
    const auto result = firstResultIn(reply);
    // Without a `partPass`, a text passed in part counts as a failure, as does a reply with no
    // usable result.
    if (result && result->isPassedInPart() && partPass) return partPass(result->result_text_);
    tell(result && result->isPassed() ? success : failure);
  });
}

}  // namespace brelm
