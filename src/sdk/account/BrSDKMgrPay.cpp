/*
 * Gets an order from the service before a payment and has the receipt checked after it. Pay and
 * PayToSDK put the callback into m_onPay and ask for the order; the device's outcome comes later
 * to PayCallBack, which reads m_onPay again and, for a receipt, asks the service. Each request
 * holds its own copy of the callback, so a later purchase does not redirect an earlier answer.
 */
#include "core/files/JsonMgr.h"
#include "core/text/TextData.h"
#include "engine/data/Json.h"
#include "sdk/account/BrSDKEncrypte.h"
#include "sdk/account/BrSDKMgr.h"

namespace brelm {
namespace {

constexpr int kNoOrderText = 11049111, kOrderRefusedText = 11049112;
constexpr char kOrderRefused[] = "-4";

/// Null for what is no JSON.
Json parsedOrNull(const std::string& text) {
  try {
    return Json::parse(text);
  } catch (const FormatError&) {
    return {};
  }
}

// A "success" carries the order id. "order is used" gives the default result as well, but without
// an id. A reply that is no JSON or lacks "result" ends as a failure.
BrelmPayData verifiedPayment(const std::string& reply, const std::string& product) {
  if (reply == BrelmSDKTools::kNoAnswer) {
    BrSDKEncrypte::DebugLog("BrelmSDK:登录SDK成功,验证连接超时" + reply);
    return {{eResultInfo::Result_SDK_Timeout, "验证连接超时"}};
  }
  const Json answer = parsedOrNull(reply);
  const std::string result = answer.has("result") ? answer["result"].plainText() : "faield";
  const std::string order = JsonMgr::GetStrValue(answer, "order_id");
  if (result == "success") {
    BrSDKEncrypte::DebugLog("BrelmSDK:支付成功消耗这个单：" + product);
    return {{}, order};
  }
  // It has been credited before.
  if (result == "order is used") return {};
  BrSDKEncrypte::DebugLog("BrelmSDK:支付失败" + reply);
  return {{eResultInfo::Result_Pay_Server_Fail, result}, order};
}

}  // namespace

void BrSDKMgr::Pay(Text productId, const OnPayCallBackHandler& onPay, Text custom, Text param) {
  // Must precede the request, which copies m_onPay as the one to tell when no order is made.
  m_onPay = onPay;
  GetPayOrderByProduct(productId, custom, param, [onPay](Text order) {
    if (onPay) onPay({{eResultInfo::Result_Success, "创建订单号成功"}, order});
  });
}

void BrSDKMgr::PayToSDK(Text productId, const OnPayCallBackHandler& onPay, Text custom, Text param) {
  m_onPay = onPay;
  // With no onOrder a created order passes in silence; m_onPay waits for PayCallBack.
  GetPayOrderByProduct(productId, custom, param, nullptr);
}

void BrSDKMgr::GetPayOrderByProduct(Text productId, Text custom, Text param, const Delegate<void(Text)>& onOrder) {
  const auto answered = [onOrder, onPay = m_onPay](Text reply) {
    // "msg" is JSON written as text inside the JSON reply, so it is parsed a second time. From
    // {"ret":"0","msg":"{\"url_params\":\"a=1\"}"} onOrder gets "a=1".
    const Json answer = parsedOrNull(reply), details = parsedOrNull(JsonMgr::GetStrValue(answer, "msg"));
    const std::string code = JsonMgr::GetStrValue(answer, "ret");
    if (code == "0" && details.has("url_params")) {
      if (onOrder) onOrder(details["url_params"].plainText());
    } else if (onPay) {
      BrSDKEncrypte::DebugLog("BrelmSDK:服务器创建订单失败:" + reply);
      // Code "-4" picks kOrderRefusedText. Everything else gets kNoOrderText, even a "0" whose
      // "msg" has no "url_params".
      onPay({{eResultInfo::Result_Create_Order_Fail,
              TextData::GetText(code == kOrderRefused ? kOrderRefusedText : kNoOrderText)}});
    }
  };
  Request(HttpType::m_nCreateOrder,
          {{"appid", GetBrSDKAppID()},
           {"channel", GetBrSDKPayChannelStr()},
           {"ver", m_strSDKVer},
           {"product_id", productId},
           {"custom", custom},
           {"param", param}},
          answered);
}

void BrSDKMgr::PayCallBack(Text result) {
  auto pieces = splitText(result, ";");
  // Counted before the resize, which lets a short text such as "0" be read up to pieces[3].
  // "1;1;r;p" has four pieces and fails, while "1;1;r;p;" has five and is checked.
  const bool hasEnough = pieces.size() >= 5;
  pieces.resize(4);
  const auto tell = [onPay = m_onPay](const BrelmPayData& data) {
    if (onPay) onPay(data);
  };
  if (pieces[0] == "0") return tell({{eResultInfo::Result_Pay_Cancel, "支付取消"}});
  if (pieces[0] != "1") return;
  if (pieces[1] == "2") return tell({});
  if (pieces[1] != "1") return;
  if (!hasEnough) {
    BrSDKEncrypte::DebugLog("BrelmSDK:充值成功，请至少返回5个参数");
    return tell({{eResultInfo::Result_Fail}});
  }
  // Only the receipt goes to the service; the product is kept for the log line of verifiedPayment.
  Request(
      HttpType::m_nPayInfo,
      {{"appid", GetBrSDKAppID()}, {"channel", GetBrSDKPayChannelStr()}, {"ver", m_strSDKVer}, {"param", pieces[2]}},
      [tell, product = pieces[3]](Text reply) { tell(verifiedPayment(reply, product)); });
}

}  // namespace brelm
