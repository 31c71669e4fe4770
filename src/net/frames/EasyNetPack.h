#pragma once

#include <optional>

#include "Ground.h"

namespace brelm {

struct CSPackage;
struct SCPackage;

/// Where things lie in a payload: command, sequence number and, on the way down, an error code; then the envelope.
struct PacketInfo {
  static constexpr size_t CmdOffset = 0, CmdLength = 4;
  static constexpr size_t SeqOffset = CmdOffset + CmdLength, SeqLength = 2;
  static constexpr size_t ErrorOffset = SeqOffset + SeqLength, ErrorLength = 4;
  static constexpr size_t HeadLength = ErrorOffset + ErrorLength, BodyOffset = HeadLength;
  static constexpr size_t CSHeadLength = ErrorOffset, CSBodyOffset = CSHeadLength;
  /// A payload that is nothing but command and sequence number.
  static constexpr size_t HeartLength = CSHeadLength;
};

/// A request as the framer wants it.
struct PackData {
  std::string bytePack;
  int nCMD = 0, nSeq = 0;
};

/// Tells who wants a reply: the scripts as bytes, the system as a record. Asked on the receive thread.
using CheckUnPackOptionsCallBack = Delegate<void(int cmd, int seq, bool& toLuaPB, bool& toCSPB)>;

/// One payload on its way out or in. It passes from thread to thread, and belongs to one at a time. Unpacking never
/// throws: what is too short gives no envelope, what cannot be decoded gives one with the error `kUndecodable`.
class EasyNetPack : public Object {
 public:
  static constexpr int kUndecodable = -100;

  explicit EasyNetPack(CheckUnPackOptionsCallBack options) : m_checkUnPackOptFunc(std::move(options)) {}
  explicit EasyNetPack(Ptr<CSPackage> request) : m_pack(std::move(request)) {}

  /// Bytes that a script has prepared go as they are.
  std::optional<PackData> PackMsg() const;
  /// `source` names the link in the log.
  void UnPack(std::string_view data, std::string_view source);
  void UnPackCS(std::string_view data, std::string_view source);
  void UnPackUDP(std::string_view data, int index);
  bool HasData() const { return bool(m_sct); }

  const Ptr<CSPackage> m_pack;
  Ptr<SCPackage> m_sct;
  Ptr<CSPackage> m_cst;

 private:
  CheckUnPackOptionsCallBack m_checkUnPackOptFunc;
};

/// Makes the codec for one received payload.
using GetPackCallBack = Delegate<Ptr<EasyNetPack>()>;

}  // namespace brelm
