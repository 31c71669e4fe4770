/*
 * Carries the game's requests to the QV SDK as method calls on the Android activity. InitSDK ties
 * role reports to the event bus and wakes the SDK; once SetInitSucess has set the shared flag,
 * login, payment, reports and exit get through, and before that they return quietly. Pay keeps its
 * callback in process-wide state, because the SDK's answer comes later as a message.
 */
#include "sdk/channels/QVSDKMgr.h"

#include "core/events/EventSys.h"
#include "core/logging/Debugger.h"
#include "engine/device/DeviceActions.h"
#include "lua/CSCallLua.h"
#include "schema/tables/payment.h"
#include "sdk/ServersListMgr.h"
#include "sdk/account/CAccMgr.h"
#include "sdk/device/Native.h"
#include "sdk/device/SDKSys.h"
#include "tables/TableLoader.h"

namespace brelm {
namespace {

/// The item that the channel takes for the player's money.
constexpr int kBalanceItem = 10002;

// Logs before it calls, so the log shows what was asked even if the call throws. Arguments reach
// the native method in the order and with the types given here.
template <class... A>
void callLogged(const char* occasion, const char* method, const A&... arguments) {
  QVSDKMgr::Log(concat(occasion, " ", joinText({concat(arguments)...}, ";")));
  SDKSys::m_ajc()->call(method, arguments...);
}

// The kind is a template argument so that the lambda captures nothing; only then can the plus sign
// turn it into a plain function, one for each kind.
template <QVSDKMgr::Occasion kind>
void submitOn(EEventType event) {
  // A plain function, which the bus takes once however often it is offered.
  EventSys::AddHandler(event, +[](const Ptr<Object>&, const Ptr<Object>&) { QVSDKMgr::SubmitExtraData(kind); });
}

/// In hundredths of a yuan. A price level without a price stands for itself.
int amountOf(const brelm_resource::PayItem& item) {
  // The first level that matches wins. Rounding matters: a CNY of 0.29 times 100 falls just below
  // 29, and a bare cast would make it 28.
  for (const auto& level : TableLoader::Instance()->GetTable<ResPayLevelExchangeList>()) {
    if (level->KeyPriceLevel == static_cast<float>(item.money))
      return static_cast<int>(std::lround(level->CNY * 100.0));
  }
  return item.money;
}

}  // namespace

void QVSDKMgr::Log(const std::string& message) { Debugger::Log("QVSDKMgr: " + message); }

void QVSDKMgr::InitSDK() {
  submitOn<Occasion::SelectServer>(EEventType::DT_SelectServer);
  submitOn<Occasion::CreateRole>(EEventType::PlayerCreateSuc);
  submitOn<Occasion::EnterGame>(EEventType::DT_EnterGameSuc);
  submitOn<Occasion::LevelUp>(EEventType::PlayerLevelUp);
  submitOn<Occasion::DungeonStart>(EEventType::Dungeon_Start);
  submitOn<Occasion::DungeonEnd>(EEventType::Dungeon_End);
  // The application of another edition need not know the method.
  if (!CheckInitSuccess() && onAndroid()) guard([] { CallStatic("InitSDK", false); });
}

void QVSDKMgr::SetInitSucess(bool success) {
  Shared()._bInitSucess = success;
  Log(concat(" _bInitSucess=", success));
}

// InitSDK must pass false for the check, since the flag cannot be set before the SDK has been
// woken.
void QVSDKMgr::CallStatic(const std::string& method, bool bCheckInit) {
  if (bCheckInit && !CheckInitSuccess()) return;
  Log("CallStatic " + method);
  SDKSys::CallStatic(method);
}

void QVSDKMgr::OpenURL(const std::string& url) { DeviceActions::openAddress(url); }

void QVSDKMgr::SubmitExtraData(Occasion kind) {
  // The handlers are registered in every edition, so this test also keeps the role and zones from
  // being read where no SDK has started.
  if (!CheckInitSuccess()) return;
  const CAccMgr& role = *CAccMgr::Instance();
  const ServersListMgr& zones = *ServersListMgr::Instance();
  // The level goes as text here and the zone ID as it is; Pay does it the other way round.
  callLogged("SubmitExtraData", "recordUserRole", kind, concat(int64_t{role.RID}), role.Name, concat(role.Level),
             zones.GetCurServerZoneID(), zones.GetCurServerName().str(), CSCallLua::Backpack_GetItemNum(kBalanceItem),
             int64_t{role.GetRegisterRoleTime()}, int64_t{role.GetLastLvUpTime()});
}

void QVSDKMgr::Pay(const Purchase& purchase) {
  // Returning here leaves the purchase's callback unstored and uncalled, so a caller should ask
  // IsReady first. Past this point resPay must be set.
  if (!CheckInitSuccess()) return;
  const int amount = amountOf(*purchase.resPay);
  // Stored before the SDK is called, so that an answer finds it. A newer payment replaces the
  // callback of an earlier one.
  SetPayCallBack(purchase.payCb);
  const CAccMgr& role = *CAccMgr::Instance();
  const ServersListMgr& zones = *ServersListMgr::Instance();
  const std::string product = purchase.resPay->product_id;
  const std::string rid = concat(int64_t{role.RID});
  // Role 7001, PayIndex 3, product "p6", GlobalID 42 and amount 600 give "7001-3-p6-42-600*1".
  const std::string extension =
      concat(rid, "-", purchase.payParam.PayIndex, "-", product, "-", purchase.payParam.GlobalID, "-", amount, "*1");
  callLogged("Pay", "pay", zones.GetCurServerName().str(), concat(zones.GetCurServerZoneID()), role.Name,
             rid, role.Level, purchase.goodsDec, purchase.goodsName, product, amount,
             CSCallLua::Backpack_GetItemNum(kBalanceItem), 1, "1", extension);
}

void QVSDKMgr::ExitGame() {
  HandleExitGame();
  CallStatic("ExitGame", true);
}

std::string QVSDKMgr::GetOSLanguage() {
  if (!CheckInitSuccess()) return "";
  // Calls the activity directly, because CallStatic hands no answer back. An answer of none
  // becomes the empty text.
  const std::string language = nativeText(SDKSys::m_ajc()->call("GetOSLanguage"));
  Log("GetOSLanguage lang=" + language);
  return language;
}

}  // namespace brelm
