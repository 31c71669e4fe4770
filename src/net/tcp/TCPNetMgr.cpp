#include "net/tcp/TCPNetMgr.h"

#include "core/logging/Debugger.h"
#include "core/logging/FileLog.h"
#include "core/text/TextData.h"
#include "core/time/TimerSys.h"
#include "lua/CSCallLua.h"
#include "net/NetUIMgr.h"
#include "schema/tables/texts.h"
#include "schema/wire/envelope.h"
#include "tables/TableLoader.h"

namespace brelm {
namespace {

constexpr int kSequences = 65530;
constexpr int kNoConnectionText = 10001804, kSecondsBetweenHints = 8;

/// Whoever sent the request shows these in a way of their own.
constexpr CS_ERRNO exceptList[] = {CS_ERRNO::ERRNO_NO_CREATE_USER, CS_ERRNO::ERRNO_PAY_PAY_OS_TYPE_INVALID_IOS,
                                   CS_ERRNO::ERRNO_PAY_PAY_OS_TYPE_INVALID_ANDROID, CS_ERRNO::ERRNO_PAY_IS_TOURISTS};

void hintServerError(int cmd, CS_ERRNO error) {
  const auto row = as<ResErrorText>(TableLoader::Instance()->GetEntry(static_cast<int>(error), "ResErrorTextList"));
  if (!row || std::ranges::count(exceptList, error)) return;
  const std::string& text = row->errorText;
  CSCallLua::AddHintTips(error == CS_ERRNO::COMMON_DISPATCHER_PCALL_ERROR ? concat(text, "(Error:", cmd, ")") : text);
}

}  // namespace

bool TCPNetMgr::IsSpecialCMD(int cmd) {
  return cmd == CS_CMD::CS_PROXY_CMD_REPORT_CLIENT_LOG || cmd == CS_CMD::CS_PROXY_HEARTBEAT;
}

void TCPNetMgr::NetDebug(const std::string& log) const {
  if (isEnableDebug) Log::warning(log);
}

void TCPNetMgr::SendNetMsg(Command cmd, const Ptr<CSPackage>& csPkg, const NetMsgCallBack& dCallBack,
                           const NetMsgCallBack& failCallBack, bool canAbandon, Ptr<CNetSendOption> op, int seq) {
  if (!op) op = make<CNetSendOption>();
  op->m_hasRspMsg = dCallBack || failCallBack;
  op->m_canAbandon = canAbandon;
  const NetMsgCallBack wrapper = [dCallBack, failCallBack](const Ptr<SCPackage>& msg) {
    HandleNetErrInfo(msg, dCallBack, failCallBack);
  };
  const Ptr<Object> owner = dCallBack.target();
  if (CheckConnected()) return _SendMsg(cmd, csPkg, op, wrapper, seq, owner);

  // The city that a player is just leaving still tells where he stands.
  if (m_isLoggedOut) return;
  HintNoConnection(cmd);
  if (!canAbandon) AddReconnectCallBack(cmd, {[=, this] { _SendMsg(cmd, csPkg, op, wrapper, seq, owner); }, owner});
  // While the player is asked what to do about that, scripts that ask the server all the time begin no new attempts.
  if (IsSpecialCMD(cmd) || NetUIMgr::IsAsking()) return;
  FileLog::Push(std::string(73, '-'));
  FileLog::Push("Check AutoConnect OnSend:", cmd, canAbandon, m_waitPackDic.count());
  _CheckAutoConnect(/*force=*/true);
}

void TCPNetMgr::HintNoConnection(int cmd) {
  const double now = Clock::realTime();
  if (IsSpecialCMD(cmd) || cmd == CS_CMD::CS_AREA_CMD_FRAME_SYNC || m_hintTime > now) return;
  m_hintTime = now + kSecondsBetweenHints;
  CSCallLua::AddHintTips(TextData::GetText(kNoConnectionText));
}

void TCPNetMgr::_SendMsg(int cmd, const Ptr<CSPackage>& cspkg, const Ptr<CNetSendOption>& op,
                         const NetMsgCallBack& wrapper, int seq, const Ptr<Object>& parentTarget) {
  if (!CheckConnected()) return;
  // Even numbers from 2 on, so that a push, which has 0, never matches a request.
  int& counter = Shared().m_seq;
  if (seq == 0) seq = counter += 2;
  counter %= kSequences;

  const auto request = make<CSPackage>();
  request->head = make<CSPackageHead>();
  request->head->cmd = cmd;
  request->head->seq = seq;
  request->head->time = TimerSys::Instance()->GetCurDateTimeLocalLong();
  request->head->mask = op->m_hasRspMsg ? 0 : 1;
  if (cspkg) {
    request->body = cspkg->body;
    request->data = cspkg->data;
  }
  if (!op->m_hasRspMsg) return m_peer.Send(request);

  // Listed before it goes out: a quick answer would otherwise not be decoded, as one that nobody wants.
  const auto record = make<CDealerCBOP>(wrapper, op, request, parentTarget);
  {
    const std::lock_guard lock(m_tableLock);
    m_mapCallBack[seq] = record;
    if (!op->m_canAbandon) m_waitPackDic[seq] = record;
  }
  m_peer.Send(request);
  m_blockState.InputData(make<TransferStateInputMsg<CDealerCBOP>>(record));
}

void TCPNetMgr::HandleNetErrInfo(const Ptr<SCPackage>& msg, const NetMsgCallBack& dCallBack,
                                 const NetMsgCallBack& failCallBack) {
  const CS_ERRNO error{msg->head->errno_};
  if (error != CS_ERRNO::COMMON_SUCCESS) {
    guard([&] { hintServerError(msg->head->cmd, error); });
    FileLog::Push("recv error:", Command(msg->head->cmd), nameOf(error));
  }
  if (const NetMsgCallBack& callBack = error == CS_ERRNO::COMMON_SUCCESS ? dCallBack : failCallBack) callBack(msg);
}

void TCPNetMgr::LogicRecvPack(const Ptr<SCPackage>& msg) {
  if (!msg || !msg->head) return;
  const int cmd = msg->head->cmd, seq = msg->head->seq;
  // No error of a script may keep the request listed: it would time out and be sent a second time.
  if (m_registerLuaCMDDic.contains(cmd) && m_handleLuaSuccessCallBack) guard([&] { m_handleLuaSuccessCallBack(msg); });
  AnswerRequest(msg);
  NetUIMgr::ShowLoading(false, NetLoadingType::TCP, seq, true);
  m_blockState.InputData(make<TransferStateInputMsg<SCPackage>>(msg));
  ReciveCMD(cmd);
  NetBaseMgr::LogicRecvPack(msg);
}

void TCPNetMgr::AnswerRequest(const Ptr<SCPackage>& msg) {
  const SCPackageHead& head = *msg->head;
  const bool isFirstAnswer = m_mapCallBack.contains(head.seq);
  const Ptr<CDealerCBOP>* listed = (isFirstAnswer ? m_mapCallBack : m_waitPackDic).get(head.seq);
  if (!listed) return;
  const Ptr<CDealerCBOP> record = *listed;
  try {
    if (const int asked = record->m_req->head->cmd; isFirstAnswer && asked != head.cmd) {
      FileLog::Push("[error] recv msg ack cmd is error(req,ack,seq):", asked, head.cmd, head.seq);
      Log::error(
          FormatText("[Exception] recv msg ack cmd is error: req[{0}], ack[{1}], seq[{2}]", asked, head.cmd, head.seq));
    } else {
      // Who hears everything of this command has heard it.
      const bool isHeard = m_registerLuaCMDDic.contains(head.cmd);
      if (record->m_op->m_toLuaPB && !isHeard && m_handleLuaSuccessCallBack) m_handleLuaSuccessCallBack(msg);
      if (record->m_op->m_toCSPB) record->cb(msg);
    }
  } catch (const std::exception& error) {
    Log::error(concat("[Exception]", error.what()));
  }

  // The callback may have sent a new request under the same number.
  const auto strike = [&](Requests& table) {
    if (const Ptr<CDealerCBOP>* now = table.get(head.seq); now && *now == record) table.remove(head.seq);
  };
  const std::lock_guard lock(m_tableLock);
  strike(m_mapCallBack);
  // The server gave up waiting for one of its own parts: the true answer may still come.
  if (head.errno_ != CS_ERRNO::COMMON_CLIENT_TIMEOUT) strike(m_waitPackDic);
}

void TCPNetMgr::CheckUnPackOptions(int cmd, int seq, bool& toLuaPB, bool& toCSPB) {
  const std::lock_guard lock(m_tableLock);
  toCSPB = m_registerCSCMDDic.contains(cmd);
  toLuaPB = m_registerLuaCMDDic.contains(cmd);
  const Ptr<CDealerCBOP>* record = m_mapCallBack.get(seq);
  if (!record) record = m_waitPackDic.get(seq);
  if (!record) return;
  toLuaPB |= (*record)->m_op->m_toLuaPB;
  toCSPB |= (*record)->m_op->m_toCSPB;
}

void TCPNetMgr::RemoveHander(const Object* target) {
  NetBaseMgr::RemoveHander(target);
  List<int> marks;
  DropRequests([&](int seq, const CDealerCBOP& record) {
    if (record.EqualsTarget(target)) marks.add(seq);
    return record.EqualsTarget(target);
  });
  for (const int seq : marks) NetUIMgr::ShowLoading(false, NetLoadingType::TCP, seq, true);
  for (const auto& [cmd, action] : m_reConnectSucCallBack) {
    if (action.m_target.identity() == target) RemoveReconnectCallBack(cmd);
  }
}

}  // namespace brelm
