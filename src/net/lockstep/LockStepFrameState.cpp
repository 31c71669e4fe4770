#include <array>

#include "core/logging/FileLog.h"
#include "core/time/LockStep.h"
#include "net/CNetSys.h"
#include "net/lockstep/LEStream.h"
#include "net/lockstep/LSStream.h"
#include "net/lockstep/LockStepEnterBattle.h"
#include "net/lockstep/LockStepManager.h"
#include "net/lockstep/LockStepNetMgr.h"
#include "net/lockstep/LockStepNetMsgLogic.h"
#include "schema/enums/CS_CMD.h"
#include "schema/wire/battle.h"
#include "schema/wire/envelope.h"

namespace brelm {

// The frames that a client has missed: asked for, unpacked, and merged with what has come live meanwhile.

namespace {

constexpr uint8_t kFrameSeparator = 0xFF;
/// The server keeps frames in runs of this length, and answers from the beginning of one.
constexpr int kFramesPerRun = 30;

void appendToFrame(FrameDataSyncItem& frame, const Ptr<FrameSyncItem>& item) {
  item->frame = static_cast<int32_t>(frame.seq);
  item->index = frame.list.count();
  frame.list.add(item);
}

}  // namespace

void LockStepNetMsgLogic::_GetFrameState() {
  if (!LockStepNetMgr::Instance()->CheckConnected()) return;
  const int64_t seq = std::max(1, GetCurServerFrame());
  const auto body = make<CSPackageBody>();
  body->frameStateGet = make<CSFrameStateGet>();
  body->frameStateGet->seq = seq;
  FileLog::Push("CS_AREA_CMD_FRAME_STATE_GET req(start frame):", seq, GetCurServerFrame());
  const auto onReply = [this, seq, connect = m_connectNumber](const Ptr<SCPackage>& msg) {
    if (connect == m_connectNumber) OnFrameState(msg, seq);
  };
  const auto onFailure = [this, connect = m_connectNumber](const Ptr<SCPackage>&) {
    if (connect == m_connectNumber) OnFrameStateFailed();
  };
  CNetSys::SendNetMsg(static_cast<int32_t>(CS_CMD::CS_AREA_CMD_FRAME_STATE_GET), body, weakly(this, onReply),
                      weakly(this, onFailure), /*canAbandon=*/true, nullptr);
}

void LockStepNetMsgLogic::OnFrameState(const Ptr<SCPackage>& msg, int64_t seq) {
  LockStep::Current().stage = ENLockStepStage::StateSync;
  FileLog::Push("CS_AREA_CMD_FRAME_STATE_GET ack" + std::string(88, '-'));
  Frames frames;
  try {
    if (msg && msg->body && msg->body->syncFrameState)
      frames = _UnPackStateFrames(msg->body->syncFrameState->frames, seq);
  } catch (const std::exception& error) {
    FileLog::Push("[error] _UnPackStateFrames exception:", error.what());
    return OnFrameStateFailed();
  }
  m_connectStage = LSConnectStage::Finish;
  LockStep::Current().stage = ENLockStepStage::Run;
  _SyncFrameState(frames);
}

void LockStepNetMsgLogic::OnFrameStateFailed() {
  FileLog::Push("CS_AREA_CMD_FRAME_STATE_GET fail, close connect");
  LockStepNetMgr::Instance()->OnDisconnect();
  m_connectStage = LSConnectStage::UnSync;
}

LockStepNetMsgLogic::Frames LockStepNetMsgLogic::_UnPackStateFrames(std::string_view blob, int64_t seq) {
  FileLog::Push("_UnPackStateFrames Begin:");
  const int64_t base = std::max<int64_t>(0, seq - 1) / kFramesPerRun * kFramesPerRun;
  Frames frames;
  for (ILEStream in(blob); !in.IsAtEnd();) {
    const uint8_t type = in.ReadByte();
    if (type == kFrameSeparator) {
      if (!frames.empty()) {
        const auto marker = make<FrameSyncItem>();
        marker->action = static_cast<int32_t>(LockStepActionType::eSerevr_Frame);
        appendToFrame(*frames.back(), marker);
      }
      frames.add(make<FrameDataSyncItem>());
      frames.back()->seq = base + frames.count();
      continue;
    }
    if (frames.empty()) throw FormatError("An action comes before the first frame");
    const int length = in.ReadUInt16();
    if (const Ptr<FrameSyncItem> item = LSStream::UnPackAction(type, in.ReadBytes(length), 0, length)) {
      appendToFrame(*frames.back(), item);
    } else {
      FileLog::Push("[error] _UnPackStateFrames action is null", nameOf(static_cast<LockStepActionType>(type)),
                    blob.size());
    }
  }
  FileLog::Push("_UnPackStateFrames End(sframe,tframe):", base + 1, frames.count() > 1 ? frames.back()->seq - 1 : 0);
  return frames;
}

/// What has come both ways goes into the queue once, since that takes nothing that is not behind its last item.
void LockStepNetMsgLogic::_SyncFrameState(const Frames& frames) {
  FileLog::Push("_SyncFrameState begin" + std::string(81, '-'));
  FileLog::Push("begin:", m_recvFrame, m_recvIndex, m_runFrame, m_runIndex, "Finish",
                LockStepManager::Instance()->m_EnterMap->IsEnterFinish());
  FileLog::Push("CS_AREA_CMD_FRAME_STATE_GET frame count:", frames.count());
  for (const Ptr<FrameDataSyncItem>& frame : frames) {
    for (; !m_TempActions.empty() && m_TempActions.front()->frame < frame->seq; m_TempActions.pop_front()) {
      _OnFrameSync(m_TempActions.front());
    }
    for (const Ptr<FrameSyncItem>& item : frame->list) _OnFrameSync(item);
  }
  for (const Ptr<FrameSyncItem>& item : std::exchange(m_TempActions, {})) _OnFrameSync(item);
}

}  // namespace brelm
