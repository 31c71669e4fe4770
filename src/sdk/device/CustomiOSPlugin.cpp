/*
 * Reaches the native iOS plug-in and keeps what must outlast a call: the microphone callback and
 * the count of failed requests in process state, the user agent and the attribution record in the
 * preferences. For the attribution, ReqASAJsonStr sends the device's token, SaveASAJsonStr stores
 * the reply unparsed, and GetIADInfo reads it anew on each call.
 */
#include "sdk/device/CustomiOSPlugin.h"

#include "core/settings/ClientConfig.h"
#include "core/time/DateTime.h"
#include "engine/data/Json.h"
#include "engine/device/Preferences.h"
#include "net/WWWRequest.h"
#include "schema/wire/account.h"
#include "sdk/device/Native.h"

namespace brelm {
namespace {

// What earlier runs saved lies under these names, so renaming one would lose it.
constexpr char m_asaPFJsonKey[] = "IOS_ASA_JSON", m_asaPFErrorCode[] = "IOS_ASA_ERROR_CODE",
               m_asaPFTimerKey[] = "IOS_ASA_TIMER";
constexpr char m_User_Agent_Key[] = "IOS_USER_AGENT";
constexpr int kAttributionAttempts = 3, kAttributionSeconds = 5;

/// The service has named its members in two ways over the years. Of two that are both there the second counts.
void readAttribution(const Json& record, IADInfo& info) {
  // The field's type picks the conversion, and a member that is absent leaves the field at its
  // default.
  const auto read = [&]<class Field>(Field& field, const char* key, const char* laterKey = "") {
    const Json* member = record.has(laterKey) ? record.find(laterKey) : record.find(key);
    if (!member) return;
    // Must come before the integral case, since bool counts as an integral type too. Any spelling
    // of "true" in upper or lower case is true, all else false.
    if constexpr (std::is_same_v<Field, bool>) {
      field = lowerText(member->plainText()) == "true";
    } else if constexpr (std::is_integral_v<Field>) {
      parseNumber(member->plainText(), field);
    } else {
      field = member->plainText();
    }
  };
  // The order of the two keys decides which wins: "iad-attribution" beats "attribution", but
  // "orgId" beats "iad-org-id".
  read(info.attribution, "attribution", "iad-attribution");
  read(info.org_name, "iad-org-name");
  read(info.org_id, "iad-org-id", "orgId");
  read(info.campaign_id, "campaignId", "iad-campaign-id");
  read(info.campaign_name, "iad-campaign-name");
  read(info.click_date, "iad-click-date", "clickDate");
  read(info.purchase_date, "iad-purchase-date");
  read(info.conversion_date, "iad-conversion-date");
  read(info.conversion_type, "iad-conversion-type", "conversionType");
  read(info.adgroup_id, "iad-adgroup-id", "adGroupId");
  read(info.adgroup_name, "iad-adgroup-name");
  read(info.country_or_region, "iad-country-or-region", "countryOrRegion");
  read(info.keyword, "iad-keyword");
  read(info.keyword_id, "iad-keyword-id", "keywordId");
  read(info.keyword_matchtype, "iad-keyword-matchtype");
  read(info.creativeset_id, "iad-creativeset-id", "creativeSetId");
  read(info.creativeset_name, "iad-creativeset-name");
}

}  // namespace

Ptr<NativeObject> CustomiOSPlugin::Plugin() {
  // Off the iPhone the class is not even looked up. A null result makes Ask give its fallback.
  if (!onIPhone()) return nullptr;
  try {
    return NativeBridge::classOf("CustomiOSPlugin");
  } catch (const KeyMissing&) {
    return nullptr;
  }
}

bool CustomiOSPlugin::PushIsOpen() {
  if (!Plugin()) Log::error("iOS PushIsOpen");
  return Ask(false, "PushIsOpen").boolean();
}

void CustomiOSPlugin::ReqMicPermission(const Delegate<void()>& granted) {
  // Kept only where a plug-in can answer, and before the request, so that even an immediate answer
  // finds it. A second request replaces the first callback.
  if (Plugin()) Shared().m_micCb = granted;
  Ask({}, "ReqMicPermission");
}

void CustomiOSPlugin::ReqMicPermissionCB() {
  // The slot is emptied before the call, so the callback runs once at most and may itself ask
  // again without losing the new one.
  if (const auto granted = std::exchange(Shared().m_micCb, nullptr)) granted();
}

std::string CustomiOSPlugin::getIPType(Text serverIp, Text serverPort) {
  std::vector<std::string> pieces;
  // If the lookup throws, the pieces stay empty and the server's own address is used. "A&&ipv6"
  // gives "A", while "A&&ipv4" gives serverIp.
  guard([&] { pieces = splitText(GetIPv6(serverIp, serverPort), "&&"); });
  return pieces.size() >= 2 && pieces[1] == "ipv6" ? pieces[0] : serverIp;
}

void CustomiOSPlugin::SetUserAgent(Text userAgent) { Preferences::set(m_User_Agent_Key, userAgent); }
std::string CustomiOSPlugin::GetUserAgent() { return Preferences::text(m_User_Agent_Key); }

void CustomiOSPlugin::ReqASAJsonStr(Text token) {
  // The token is captured by copy, as the reply can come after the caller's text is gone.
  const auto answered = [token](Text reply) {
    if (reply != WWWRequest::kFailed) return SaveASAJsonStr(reply, "");
    // Failures one and two send the request again, the third only logs. The count is not set back,
    // so a later call gets a single try.
    ++Shared().m_ASACountTimer < kAttributionAttempts ? ReqASAJsonStr(token) : Log::error("Request ASA Fail");
  };
  // An exception while starting the request is logged, but neither counted nor tried again.
  try {
    const WWWRequest::Headers headers{{"Content-Type", "application/json"}, {"Accept", "application/json"}};
    WWWRequest::StartWWW(ClientConfig::Shared().ATTRIBUTION_URL + "/api/v1/", answered, &headers, token,
                         kAttributionSeconds);
  } catch (const std::exception& error) {
    Log::error(concat("Request ASA Exception : ", error.what()));
  }
}

void CustomiOSPlugin::SaveASAJsonStr(Text record, Text error) {
  // Read once, so that month, day and year belong to the same moment. The fifth of March is saved
  // as "03/05/", the year and a fixed midnight.
  const DateTime today = DateTime::Now();
  Preferences::set(m_asaPFJsonKey, record);
  Preferences::set(m_asaPFErrorCode, error);
  Preferences::set(m_asaPFTimerKey, concat(paddedText(today.Month(), 2), "/", paddedText(today.Day(), 2), "/",
                                           today.Year(), " 00:00:00"));
}

Ptr<IADInfo> CustomiOSPlugin::GetIADInfo() {
  const auto info = make<IADInfo>();
  // With nothing saved the defaults stand. If reading breaks off midway, the fields already filled
  // remain.
  if (const std::string record = Preferences::text(m_asaPFJsonKey); !record.empty())
    guard([&] { readAttribution(Json::parse(record, "the saved attribution"), *info); });
  // Read apart from the record, so a saved error code is reported even without one.
  parseNumber(Preferences::text(m_asaPFErrorCode), info->attributionerror);
  return info;
}

}  // namespace brelm
