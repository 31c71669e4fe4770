/*
 * Watches over requests that have been sent and not yet answered. m_mapCallBack lists by sequence
 * number those that wait on the present link, while m_waitPackDic holds those that can go out
 * again after a new login. A small state machine goes from normal to wait1 when something is sent,
 * and to wait2 once a request is overdue; there each tick looks for timeouts. What may be
 * abandoned then fails through a made-up answer, and the rest is marked, the link is given up, and
 * RetryLoginSuccess later runs the resends.
 */
#include "core/logging/Debugger.h"
#include "core/logging/FileLog.h"
#include "core/states/GameStateMgr.h"
#include "net/NetUIMgr.h"
#include "net/tcp/TCPNetMgr.h"
#include "schema/wire/envelope.h"
#include "sdk/account/CAccMgr.h"

namespace brelm {
namespace {

bool hasWaited(const CDealerCBOP& record, int milliseconds) {
  // The clock counts in seconds and the limits in milliseconds: a limit of 1500 has passed once
  // more than 1.5 seconds have gone by.
  return Clock::realTime() > record.m_sendTime + milliseconds / 1000.0;
}

/// Every new link begins with requests of its own for these.
bool opensTheLink(int cmd) { return cmd == CS_CMD::CS_PROXY_SELECT_SERVER || cmd == CS_CMD::CS_LOGIC_CMD_GET_ACC; }

}  // namespace

void TCPNetMgr::_BlockStateInit() {
  using enum EBLOCKSTATE;
  // Wraps a test without arguments into the form that the state machine calls. The states and the
  // input are not needed by these tests.
  const auto when = [](auto test) {
    return [test](EBLOCKSTATE, const TransferStateInput&, EBLOCKSTATE) { return test(); };
  };
  const auto sent = make<TransferStateInputMsg<CDealerCBOP>>();
  const auto received = make<TransferStateInputMsg<SCPackage>>();
  const auto nothingWaits = when([this] { return _OnBlockRecvIsNull(); });

  m_blockState.m_transfer = [this](EBLOCKSTATE previous, EBLOCKSTATE current) {
    // Looked up at each change of state, so the callback can be set or replaced after this setup.
    if (m_blockPostTransferCallBack) m_blockPostTransferCallBack(previous, current);
  };
  m_blockState.AddTransfer(normal, sent, wait1);
  m_blockState.AddTransfer(wait1, BlockStateInputTick, wait2, when([this] { return _BlockWait1Tick(); }));
  // The test does the work and then answers false, so the state stays wait2 and the timeouts are
  // looked at again on the next tick.
  m_blockState.AddTransfer(wait2, BlockStateInputTick, wait2, when([this] { return _ReconnectWhenBlock(), false; }));
  m_blockState.AddTransfer(wait2, received, normal, nothingWaits);
  m_blockState.AddTransfer(wait2, received, wait1, when([this] { return _BlockRecvIsTime(); }));
  m_blockState.AddTransfer(wait1, received, normal, nothingWaits);
  // Here too the test is used for its effect: whatever the state, the table is emptied and the
  // change to normal allowed.
  m_blockState.AddTransferAll(BlockStateInputForceReset, normal, when([this] { return ClearCallBacks(), true; }));
}

void TCPNetMgr::ClearCallBacks() {
  // Declared before the lock and so destroyed after it is released: the records, with all that
  // their callbacks hold, do not die under the lock.
  Requests dropped;
  const std::lock_guard lock(m_tableLock);
  std::swap(dropped, m_mapCallBack);
}

/// Tells whether a request is overdue.
bool TCPNetMgr::_BlockWait1Tick() {
  for (const auto& [seq, record] : m_mapCallBack) {
    const CNetSendOption& op = *record->m_op;
    // Already set aside for the next login, so it cannot be overdue on this link.
    if (record->m_isAddWaitQueue) continue;
    if (!CheckConnected() && !op.m_canAbandon) {
      // It does not age while there is no link.
      record->m_sendTime = Clock::realTime();
      continue;
    }
    // A negative m_startBlock means no early warning, only the timeout. With -1 and 5000 a request
    // is overdue after 5 seconds; with 1500 it is after 1.5, and the loading sign may appear.
    if (op.m_startBlock < 0 && hasWaited(*record, op.m_timeout)) return true;
    if (op.m_startBlock <= 0 || !hasWaited(*record, op.m_startBlock)) continue;

    const Command cmd = record->m_req->head->cmd;
    FileLog::Push("TCP wait recv ack:", cmd, "\n\tkey:", seq, "canAbandon:", op.m_canAbandon,
                  "needNet:", GameStateMgr::Instance()->CheckNeedNet());
    // The player need not wait for a request that may be abandoned, so no loading sign is shown
    // for it.
    if (op.m_canAbandon) return true;
    Debugger::Log(concat("_BlockWait1Tick: ", cmd, ":", seq));
    NetUIMgr::ShowLoading(true, NetLoadingType::TCP, seq);
    return true;
  }
  return false;
}

void TCPNetMgr::_ReconnectWhenBlock() {
  // Failure callbacks send and withdraw requests.
  std::vector<int> numbers;
  // Only the numbers are copied, and each is looked up again below, because a callback may have
  // withdrawn a later request in the meantime.
  for (const auto& [seq, record] : m_mapCallBack) numbers.push_back(seq);

  for (auto seq = numbers.begin(); seq != numbers.end(); ++seq) {
    const Ptr<CDealerCBOP>* listed = m_mapCallBack.get(*seq);
    if (!listed) continue;
    // Holds the record while its failure is delivered, since that may take it out of the table.
    const Ptr<CDealerCBOP> record = *listed;
    if (record->m_isAddWaitQueue || !hasWaited(*record, record->m_op->m_timeout) || CAccMgr::Instance()->m_isKickedOff)
      continue;
    if (record->m_op->m_canAbandon) {
      FailByTimeOut(*record->m_req);
      continue;
    }
    // Without a link it waits for the next login.
    if (!CheckConnected()) continue;
    // The link counts as dead, for this request and for all that came after it.
    for (; seq != numbers.end(); ++seq) {
      const Ptr<CDealerCBOP>* waiting = m_waitPackDic.get(*seq);
      // Not kept for sending again, so there is nothing to schedule.
      if (!waiting) continue;
      FileLog::PushF("tcp time out cmd:{0}" + std::string(71, '-'), (*waiting)->m_req->head->cmd);
      ScheduleResend(**waiting, "_ReconnectWhenBlock");
    }
    return ResetAutoConnect();
  }
}

// Lets a timeout take the same way as a real answer. Command and sequence number are copied from
// the request so that the answer is matched to it, and only the error code tells the two apart.
void TCPNetMgr::FailByTimeOut(const CSPackage& request) {
  const auto answer = make<SCPackage>();
  answer->head = make<SCPackageHead>();
  answer->head->cmd = request.head->cmd;
  answer->head->seq = request.head->seq;
  answer->head->errno_ = static_cast<int>(CS_ERRNO::COMMON_CLIENT_TIMEOUT_FAILCALLBACK);
  LogicRecvPack(answer);
}

bool TCPNetMgr::_OnBlockRecvIsNull() {
  // Not a mere test: when nothing waits any more, it also takes away the loading sign.
  if (!m_mapCallBack.empty()) return false;
  NetUIMgr::ClearLoading(NetLoadingType::TCP);
  return true;
}

bool TCPNetMgr::_BlockRecvIsTime() const {
  for (const auto& [seq, record] : m_mapCallBack) {
    if (record->m_op->m_startBlock > 0 && !hasWaited(*record, record->m_op->m_startBlock)) return false;
  }
  return true;
}

void TCPNetMgr::AddReconnectCallBack(int cmd, ReconnectPara reconnectPara) {
  FileLog::Push("AddReconnectCallBack Impl:", cmd);
  // The first action for a command stays; later ones are ignored until the table has been run or
  // cleared.
  if (!m_reConnectSucCallBack.contains(cmd)) m_reConnectSucCallBack[cmd] = std::move(reconnectPara);
}

void TCPNetMgr::ScheduleResend(CDealerCBOP& record, const char* reason) {
  const int cmd = record.m_req->head->cmd, seq = record.m_req->head->seq;
  // The mark keeps the request from timing out again while the link is being rebuilt. ReSendMsg
  // takes it off.
  record.m_isAddWaitQueue = true;
  if (m_reConnectSucCallBack.contains(cmd)) return;
  FileLog::Push(concat(reason, ".AddReconnectCallBack:"), cmd);
  // Captures the sequence number and not the record, so a request withdrawn before the login is no
  // longer found and not sent. The reason is kept as a bare pointer and has to be a string
  // literal.
  const auto resend = [=, this] {
    FileLog::Push(concat(reason, ".ReSendMsg:"), cmd, seq);
    ReSendMsg(seq);
  };
  AddReconnectCallBack(cmd, {resend, record.m_cbTarget});
}

void TCPNetMgr::DropOpeningRequests() {
  DropRequests([](int, const CDealerCBOP& record) { return opensTheLink(record.m_req->head->cmd); });
  RemoveReconnectCallBack(Command(CS_CMD::CS_PROXY_SELECT_SERVER));
}

/// After a re-login nothing that the old link carried will be answered: what may not be abandoned is to go out again.
void TCPNetMgr::HandleMapCallBack() {
  // Comes first, so that the requests which opened the old link are not scheduled below.
  DropOpeningRequests();
  for (const auto& [seq, record] : m_waitPackDic) {
    if (!record->m_isAddWaitQueue && !CAccMgr::Instance()->m_isKickedOff) ScheduleResend(*record, "HandleMapCallBack");
  }
  // The old entries go now; each resend puts its own record back when RetryLoginSuccess runs it.
  ClearCallBacks();
}

void TCPNetMgr::ReSendMsg(int seq) {
  const Ptr<CDealerCBOP>* listed = m_waitPackDic.get(seq);
  if (!listed || !CheckConnected() || opensTheLink((*listed)->m_req->head->cmd)) return;
  const Ptr<CDealerCBOP> record = *listed;
  FileLog::Push("tpc resend:", record->m_req->head->cmd, seq);
  // The time spent without a link must not count, or the request would be overdue as soon as it is
  // sent.
  record->m_sendTime = Clock::realTime();
  record->m_isAddWaitQueue = false;
  {
    // Listed before it is sent, so that even a very quick answer finds its record.
    const std::lock_guard lock(m_tableLock);
    m_mapCallBack[seq] = record;
  }
  m_peer.Send(record->m_req);
}

}  // namespace brelm
