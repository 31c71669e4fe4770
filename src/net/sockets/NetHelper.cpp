/*
 * Resolves the endpoints that sockets connect to, looks for a free local port, and writes log
 * lines for messages in both directions. The file log gets a short line for a message; its
 * contents go to the debugger, and only while `NetDebugger` is on. Contents pass through
 * `ToJsonWithoutNull`, which prunes the JSON first. Failures of look-ups, port tables and decoding
 * are caught here and logged or noted, and the caller gets a fallback.
 */
#include "net/sockets/NetHelper.h"

#include <fstream>
#include <set>

#include "core/logging/Debugger.h"
#include "core/logging/FileLog.h"
#include "core/settings/BrApplication.h"
#include "core/settings/ClientConfig.h"
#include "engine/data/Cipher.h"
#include "engine/data/Json.h"
#include "engine/device/FileStore.h"
#include "engine/device/HostNames.h"
#include "net/Command.h"
#include "net/frames/EasyNetPack.h"
#include "records/Codec.h"
#include "records/Enumeration.h"
#include "records/RecordText.h"
#include "schema/enums/LockStepActionType.h"
#include "schema/wire/envelope.h"
#include "sdk/device/CustomiOSPlugin.h"

namespace brelm {
namespace {

constexpr int kLastPort = 65535;

/// The system lists its sockets one to a line, as "3: 0100007F:4E20 …".
std::set<int> portsInUse() {
  // The port is the hexadecimal part after the colon: 4E20 is 20000. A table that cannot be opened
  // yields no lines and adds nothing.
  std::set<int> ports;
  for (const char* table : {"tcp", "tcp6", "udp", "udp6"}) {
    std::ifstream lines(concat("/proc/net/", table));
    std::string line, number, local;
    // The column headings go first, or they would be read as a socket.
    std::getline(lines, line);
    while (lines >> number >> local && std::getline(lines, line))
      ports.insert(std::stoi(local.substr(local.find(':') + 1), nullptr, 16));
  }
  return ports;
}

// Both directions ask here, so the push that answers an area entry is listed beside the requests.
bool isSecret(int cmd) {
  return NetHelper::IsLoginCommand(cmd) || cmd == CS_CMD::CS_AREA_CMD_ENTER || cmd == CS_CMD::SC_AREA_CMD_ENTER_PUSH;
}

// Heartbeats are left out on either transport; the UDP switch does not touch TCP.
bool isLogged(std::string_view type, int cmd) {
  return cmd != CS_CMD::CS_PROXY_HEARTBEAT && (type != "UDP" || NetHelper::UDPLogEnable());
}

std::string previewOf(std::string_view bytes) {
  constexpr size_t kShown = 32;
  std::vector<std::string> digits;
  // One byte at a time, so that the join can put a space between the pairs.
  for (const char byte : bytes.substr(0, kShown)) digits.push_back(upperText(Cipher::hex({&byte, 1})));
  return FormatText("\n  Data预览(前{0}字节): {1}", digits.size(), joinText(digits, " ")) +
         (bytes.size() > kShown ? "..." : "");
}

/// What a request holds, with a note on whatever is odd about it.
std::string describeRequest(const EasyNetPack* pack) {
  if (!pack) return " [pack转EasyNetPack失败]";
  if (!pack->m_pack) return " [m_pack为null]";
  const CSPackage& request = *pack->m_pack;
  std::string content = NetHelper::ToJsonWithoutNull(request.body.get());
  std::string note = request.body && content.empty() ? " [body序列化后为空]" : "";
  if (request.data.empty()) return content + note;
  try {
    // Where there is raw data, its decoded body replaces the text taken from `request.body`. If
    // decoding fails or finds no body, the earlier text stays and the note says why.
    const Ptr<CSPackageBody> body = decode<CSPackage>(request.data)->body;
    if (!body) return content + note + " [反序列化成功但body为null]";
    content = NetHelper::ToJsonWithoutNull(body.get());
    if (content.empty()) note += " [body内容为空]";
  } catch (const std::exception& error) {
    note += concat(" [反序列化失败:", error.what(), "]", previewOf(request.data));
  }
  return content + note;
}

}  // namespace

Endpoint NetHelper::GetIPEndPoint(const std::string& host, const std::string& bakIp, int port,
                                  const std::atomic<bool>& isUnwanted) {
  const auto mapped = [&](const std::string& address) {
    return Endpoint(CustomiOSPlugin::getIPType(address, concat(port)), port);
  };
  // A literal address needs no look-up, so it cannot block.
  if (HostNames::isIPv4(host) || HostNames::isIPv6(host)) return mapped(host);
  List<std::string> addresses;
  try {
    addresses = HostNames::addressesOf(host, isUnwanted);
  } catch (const IoError& error) {
    FileLog::Push(error.what());
  }
  // The backup goes through the same mapping as a literal address; a resolved one is used as it
  // came. A failed look-up leaves the list empty and ends here too.
  return addresses.empty() ? mapped(bakIp) : Endpoint(addresses[0], port);
}

std::string NetHelper::GetLocalIP() {
  try {
    for (const std::string& address : HostNames::addressesOf(HostNames::own())) {
      if (HostNames::isIPv4(address)) return address;
    }
  } catch (const IoError& error) {
    FileLog::Push("GetLocalIP:", error.what());
  }
  return "";
}

int NetHelper::FindAvailablePort(int startPort) {
  if (BrApplication::platform() == Platform::IPhone) return startPort;
  try {
    const std::set<int> used = portsInUse();
    // With 20000 and 20001 in use, a start at 20000 gives 20002. A start above 65535 is brought
    // down to it, and 65535 is returned without a look at whether it is used.
    int port = std::min(startPort, kLastPort);
    while (port < kLastPort && used.contains(port)) ++port;
    return port;
  } catch (const std::exception& error) {
    FileLog::Push("FindAvailablePort Exception:", startPort, error.what());
    return startPort;
  }
}

bool NetHelper::IsLoginCommand(int cmd) {
  return cmd == CS_CMD::CS_PROXY_SELECT_SERVER || cmd == CS_CMD::CS_LOGIC_CMD_GET_ACC ||
         cmd == CS_CMD::CS_LOGIC_CMD_NEW_USER;
}

void NetHelper::LogRecv(std::string_view type, const EasyNetPack* pack, int index, size_t length, int refIndex) {
  if (!pack) {
    // Without a pack there is no command to judge by; 0 stands in, so that only the UDP switch
    // decides.
    if (isLogged(type, 0)) FileLog::Push(type, "recv pre [len,idx,ridx]:", length, index, refIndex);
    return;
  }
  if (!pack->m_sct || !pack->m_sct->head || !isLogged(type, pack->m_sct->head->cmd)) return;
  const SCPackageHead& head = *pack->m_sct->head;
  FileLog::Push(type, "recv", Command(head.cmd), "[seq,len,idx,ridx]:", head.seq, length, index, refIndex);
  if (!ClientConfig::Shared().NetDebugger()) return;
  // The line still appears for a secret message, with its contents left empty.
  const std::string content = isSecret(head.cmd) ? "" : ToJsonWithoutNull(pack->m_sct->body.get());
  Debugger::Log(FormatText("[下行] {0} : {1} 内容:{2}", type, Command(head.cmd), content));
}

void NetHelper::LogSend(std::string_view type, const EasyNetPack* pack, int cmd, int seq, int index, size_t length) {
  if (!isLogged(type, cmd)) return;
  FileLog::Push(type, "send:", Command(cmd), "[seq,idx,len]:", seq, index, length);
  // Checked before the contents are described, since that decodes and serializes the whole
  // request.
  if (!ClientConfig::Shared().NetDebugger()) return;
  Debugger::Log(
      FormatText("[上行] {0} : {1} 内容:{2}", type, Command(cmd), isSecret(cmd) ? "" : describeRequest(pack)));
}

void NetHelper::LogSendUDP(LockStepActionType action, int index, int length, int dataLength) {
  if (UDPLogEnable()) FileLog::Push("UDP send:", nameOf(action), "[idx,len,datalen]:", index, length, dataLength);
}

// Null and a failed conversion both give an empty text. `describeRequest` relies on that: an empty
// text for a body that exists is noted as odd.
std::string NetHelper::ToJsonWithoutNull(const Record* record) {
  if (!record) return "";
  try {
    Json json = toJson(*record);
    RemoveNullFields(json);
    return json.write();
  } catch (const std::exception& error) {
    Log::error(concat("ToJsonWithoutNull failed: ", error.what()));
    return "";
  }
}

// Works from the inside out, so that an object whose members all go is itself dropped by its
// parent. From {"a":null, "b":{"c":null}, "d":[null], "e":0}, a and b go, while d keeps its null
// item and e its zero. The outermost value stays, even when nothing is left in it.
void NetHelper::RemoveNullFields(Json& value) {
  if (value.isList()) {
    for (Json& item : value.items()) RemoveNullFields(item);
  }
  if (!value.isObject()) return;
  Json kept = Json::object();
  for (auto [name, member] : value.members()) {
    // Cleaned as a copy and collected in a new object, so nothing is removed from the members
    // while they are being walked.
    Json cleaned = member;
    RemoveNullFields(cleaned);
    const bool isHollow = cleaned.isNull() || ((cleaned.isList() || cleaned.isObject()) && cleaned.count() == 0);
    if (!isHollow) kept.set(name, std::move(cleaned));
  }
  value = std::move(kept);
}

}  // namespace brelm
