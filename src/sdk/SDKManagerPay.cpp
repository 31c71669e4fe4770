/*
 * Carries a purchase from the product table to its result. Pay looks up the product and puts up
 * the wait sign, CheckCanBuy asks the game server for permission, and PayAllowed then hands the
 * purchase to the channel, or to the game server where there is no channel. Refusals and server
 * answers end in endPayment, which reports the result and takes the sign down.
 */
#include "core/logging/Debugger.h"
#include "core/text/TextData.h"
#include "core/time/TimerSys.h"
#include "lua/CSCallLua.h"
#include "net/CNetSys.h"
#include "net/NetUIMgr.h"
#include "schema/tables/payment.h"
#include "schema/tables/texts.h"
#include "schema/wire/account.h"
#include "schema/wire/envelope.h"
#include "schema/wire/shops.h"
#include "sdk/SDKManager.h"
#include "sdk/account/BrSDKMgr.h"
#include "tables/TableLoader.h"

namespace brelm {
namespace {

constexpr int kNotPaidText = 11049104, kPaidText = 11049105, kPayNoticeTitle = 10001915;
/// A channel's own screens may stay open for long.
constexpr float kPayWaitSeconds = 10;
/// Refusals that a passing hint would not explain.
constexpr CS_ERRNO kExplainedRefusals[] = {CS_ERRNO::ERRNO_PAY_PAY_OS_TYPE_INVALID_IOS,
                                           CS_ERRNO::ERRNO_PAY_PAY_OS_TYPE_INVALID_ANDROID,
                                           CS_ERRNO::ERRNO_PAY_IS_TOURISTS};

void showPayWait(bool visible) { NetUIMgr::ShowLoading(visible, NetLoadingType::Pay, 0); }

void endPayment(const PayCallBackDelegate& payCb, bool isPaid) {
  // The callback may be empty; the sign is taken down all the same.
  if (payCb) guard([&] { payCb(isPaid); });
  showPayWait(false);
}

void explainRefusal(int error) {
  // Other refusals open no window here, but the caller still learns of them through its callback.
  if (!std::ranges::count(kExplainedRefusals, CS_ERRNO{error})) return;
  // Without a row for the error the window shows the bare number.
  const Ptr<ResErrorText> row = TableLoader::Instance()->GetEntry<ResErrorTextList>(error);
  CSCallLua::ShowPopupsWindow(TextData::GetText(kPayNoticeTitle), row ? row->errorText.str() : concat(error),
                              [] { CSCallLua::AddHintTips(TextData::GetText(kNotPaidText)); });
}

}  // namespace

int SDKManager::GetPayChannel() { return BrSDKMgr::Instance()->GetBrSDKPayChannelID(); }

void SDKManager::Pay(int payId, Text goodsName, Text goodsDec, bool isFirstCharge, const PayCallBackDelegate& payCb) {
  const auto key = make<PayID>();
  key->id = payId;
  key->channel = GetPayChannel();
  // As errors, so that the logs of release builds have them.
  Log::error(concat("GetPayChannel(): ", key->channel));
  Log::error(concat("Pay Product ID is ", payId, " and channel is ", key->channel));
  // The key is both id and channel, so the same product needs a row for each channel that sells
  // it.
  const auto row = TableLoader::Instance()->GetEntry<ResPayList>(*key);
  if (!row)
    return CSCallLua::AddHintTips(
        concat("Pay Product Error ID is ", payId, " and channel is ", key->channel, ", Check the table pay.xls"));

  showPayWait(true);
  // This ends only the sign. The payment goes on, and its callback can still come later.
  TimerSys::Instance()->AddTimerEventByLeftTime([](int) { showPayWait(false); }, kPayWaitSeconds,
                                                /*ignoreTimeScale=*/true);
  // Captures copies, because the answer comes after Pay has returned and the caller's texts may be
  // gone by then.
  CheckCanBuy(payId, [=](const PayExtraInfo& verdict) {
    verdict.CanBuy ? PayAllowed({payId, goodsName, goodsDec, isFirstCharge, payCb, verdict, row})
                   : endPayment(payCb, false);
  });
}

void SDKManager::PayAllowed(const Purchase& purchase) {
  if (HasChannel()) {
    Log::error(concat("Pay in CheckCanBuy", purchase.payId, purchase.goodsName, purchase.goodsDec));
    // A channel that takes the purchase becomes responsible for its ending; otherwise it ends here
    // as not paid.
    if (!AskChannel([&](SDKBaseMgr& channel) { channel.Pay(purchase); })) endPayment(purchase.payCb, false);
    return;
  }
  const auto body = make<CSPackageBody>();
  body->gmExecute = make<CSGMExecute>();
  body->gmExecute->cmd = "gm_recharge";
  // Product 12 on channel 3 gives "12 3".
  body->gmExecute->args = concat(purchase.payId, " ", GetPayChannel());
  // The outer lambda is used up at once and may capture by reference. The handler it returns
  // outlives the purchase, so it keeps its own copy of the callback.
  const auto answered = [&](bool isPaid) {
    return [isPaid, payCb = purchase.payCb](const Ptr<SCPackage>&) {
      CSCallLua::AddHintTips(TextData::GetText(isPaid ? kPaidText : kNotPaidText));
      endPayment(payCb, isPaid);
    };
  };
  CNetSys::SendNetMsg(CS_CMD::CS_LOGIC_CMD_GM_EXECUTE, body, answered(true), answered(false), /*canAbandon=*/true);
}

void SDKManager::CheckCanBuy(int payId, const Delegate<void(const PayExtraInfo&)>& canBuyCB) {
  const auto body = make<CSPackageBody>();
  body->recharCharBuy = make<CSRechargeCanBuy>();
  body->recharCharBuy->id = payId;
  body->recharCharBuy->pay_channel = GetPayChannel();
  const auto allowed = [canBuyCB](const Ptr<SCPackage>& msg) {
    if (!canBuyCB) return;
    // A reply without the expected part is answered with the same empty PayExtraInfo as a refusal.
    if (!msg->body || !msg->body->rechargeCanBuy) return canBuyCB({});
    const SCRechargeCanBuy& reply = *msg->body->rechargeCanBuy;
    canBuyCB({.CanBuy = true, .PayIndex = reply.pay_index, .GlobalID = reply.gid, .Msg = reply.order_ret});
  };
  const auto refused = [canBuyCB](const Ptr<SCPackage>& msg) {
    // Without a callback a refusal is not explained to the player either.
    if (!canBuyCB) return;
    explainRefusal(msg->head->errno_);
    canBuyCB({});
  };
  CNetSys::SendNetMsg(CS_CMD::CS_LOGIC_CMD_RECHARGE_CAN_BUY, body, allowed, refused, /*canAbandon=*/false);
}

}  // namespace brelm
