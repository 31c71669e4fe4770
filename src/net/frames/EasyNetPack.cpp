/*
 * Converts payloads between bytes and envelopes. PackMsg gives the bytes of a request; UnPack and
 * UnPackCS read the fixed head themselves, decode the body where wanted, and write command and
 * sequence number from the head into the envelope. UnPackUDP leaves the work to LSStream. Results
 * land in m_sct or m_cst, which stay as they were when the payload is too short.
 */
#include "net/frames/EasyNetPack.h"

#include "core/files/WireBytes.h"
#include "core/logging/Debugger.h"
#include "core/logging/FileLog.h"
#include "core/settings/ClientConfig.h"
#include "net/lockstep/LSStream.h"
#include "records/Codec.h"
#include "records/Enumeration.h"
#include "schema/enums/CS_CMD.h"
#include "schema/enums/CS_ERRNO.h"
#include "schema/wire/envelope.h"

namespace brelm {
namespace {

/// None when the bytes are no such envelope; the log then tells why, in the format given.
template <class Envelope>
Ptr<Envelope> decodeEnvelope(std::string_view bytes, int cmd, std::string_view failure) {
  try {
    return decode<Envelope>(bytes);
  } catch (const std::exception& error) {
    Log::error(FormatText(failure, cmd, error.what()));
    return nullptr;
  }
}

}  // namespace

std::optional<PackData> EasyNetPack::PackMsg() const {
  // A pack made for receiving has no request and gives nothing. A request must have its head set,
  // for cmd and seq are read from it even when prepared bytes go out.
  if (!m_pack) return {};
  return PackData{m_pack->data.isMissing() ? encode(*m_pack) : m_pack->data.str(), m_pack->head->cmd,
                  m_pack->head->seq};
}

void EasyNetPack::UnPack(std::string_view data, std::string_view source) {
  if (data.empty()) return Log::error(FormatText("unpack data[{0}] is invalid", source));
  if (data.size() < PacketInfo::HeartLength) return;
  const int cmd = readLittleEndian<int32_t>(data, PacketInfo::CmdOffset);
  const int seq = readLittleEndian<uint16_t>(data, PacketInfo::SeqOffset);
  // Six to nine bytes hold command and sequence number but no whole error code, so the error
  // counts as 0.
  int error = data.size() < PacketInfo::HeadLength ? 0 : readLittleEndian<int32_t>(data, PacketInfo::ErrorOffset);
  if (error != 0) FileLog::PushF("TCP recv {0} error: {1}", nameOf(CS_CMD{cmd}), nameOf(CS_ERRNO{error}));

  bool toLuaPB = false, toCSPB = false;
  if (m_checkUnPackOptFunc) m_checkUnPackOptFunc(cmd, seq, toLuaPB, toCSPB);

  Ptr<SCPackage> package;
  if (data.size() > PacketInfo::BodyOffset) {
    const std::string_view body = data.substr(PacketInfo::BodyOffset);
    const bool isDebugged = ClientConfig::Shared().NetDebugger();
    if (toCSPB || isDebugged) {
      package = decodeEnvelope<SCPackage>(body, cmd, "ProtoBuf Deserialize[{0}] exception: {1}");
      // An error code that came in the head is kept in favour of this one.
      if (!package && error == 0) error = kUndecodable;
    }
    // If no record is wanted, the body stays undecoded in data. If decoding failed, the bytes are
    // kept only while debugging; otherwise the package made below has none.
    if (!package && (isDebugged || !toCSPB)) package = make<SCPackage>();
    if (package) package->data = std::string(body);
  }
  if (!package) {
    package = make<SCPackage>();
    if (toCSPB && FileLog::Enable())
      FileLog::Push(source, "cmd[", nameOf(CS_CMD{cmd}), "] seq[", seq, "] is not pack data");
  }
  // The frame's word counts, whatever the envelope says.
  if (!package->head) package->head = make<SCPackageHead>();
  package->head->cmd = cmd;
  package->head->seq = seq;
  package->head->errno_ = error;
  m_sct = std::move(package);
}

void EasyNetPack::UnPackCS(std::string_view data, std::string_view source) {
  if (data.empty()) return Log::error(FormatText("unpack cs data[{0}] is invalid", source));
  if (data.size() < PacketInfo::CSHeadLength) return;
  const int cmd = readLittleEndian<int32_t>(data, PacketInfo::CmdOffset);
  const int seq = readLittleEndian<uint16_t>(data, PacketInfo::SeqOffset);
  // With exactly six bytes this is an empty view, and the envelope gets nothing but its head.
  const std::string_view body = data.substr(PacketInfo::CSBodyOffset);
  m_cst = body.empty() ? nullptr : decodeEnvelope<CSPackage>(body, cmd, "CS ProtoBuf Deserialize[{0}] exception: {1}");
  if (!m_cst) {
    m_cst = make<CSPackage>();
    Debugger::Log(concat("cmd[", cmd, "] seq[", seq, "] is not cs upack data"));
  }
  if (!m_cst->head) m_cst->head = make<CSPackageHead>();
  m_cst->head->cmd = cmd;
  m_cst->head->seq = seq;
}

void EasyNetPack::UnPackUDP(std::string_view data, int index) {
  // A datagram that ends within a field makes LSStream throw; guard stops that here, and m_sct
  // keeps its former value.
  guard([&] { m_sct = LSStream::UnPack(data, 0, static_cast<int>(data.size()), index); });
}

}  // namespace brelm
