/*
 * Queues copies of outgoing packets and has a worker thread write them to a file as text. `OnSend`
 * filters and queues, and starts the writer if none runs; `Run` swaps the queue out and writes
 * without the lock, so that senders do not wait for the disk. `m_lock` guards the queue and
 * `m_isWriting` together, which lets both sides agree on whether a writer is still there.
 */
#include "net/sockets/NetListener.h"

#include <fstream>

#include "engine/data/Cipher.h"
#include "engine/device/FileStore.h"
#include "engine/scene/Clock.h"
#include "net/frames/NetBinary.h"
#include "net/sockets/NetHelper.h"

namespace brelm {
namespace {

std::string dumpPath() {
  const DateTime now(Clock::localTicks());
  const auto two = [](int value) { return paddedText(value, 2); };
  return concat(FileStore::folder(FileStore::Folder::Persistent), "/trvn_sd_", now.Year(), two(now.Month()),
                two(now.Day()), "_", two(now.Hour()), two(now.Minute()), two(now.Second()), ".txt");
}

}  // namespace

// A time before 1970 becomes 0; the cast would otherwise turn it into a huge number.
uint32_t NetListener::NetData::ToTime() const {
  return static_cast<uint32_t>(std::max<int64_t>(0, m_time.SecondsSince(DateTime::Epoch())));
}

// The bytes 0A FF sent at second 5 give "5,0AFF".
std::string NetListener::NetData::ToHex() const { return concat(ToTime(), ",", upperText(Cipher::hex(m_data)), "\n"); }

std::string NetListener::NetData::ToData() const {
  // Four bytes of length, four of time and one for the transport. The length counts itself: a
  // packet of 10 bytes is announced as 19.
  constexpr size_t kHead = 9;
  return NetBinaryWriter()
      .PushUInt32(static_cast<uint32_t>(m_data.size() + kHead))
      .PushUInt32(ToTime())
      .PushBool(m_isTcp)
      .PushData(m_data)
      .getBytes();
}

void NetListener::OnSend(Transport transport, int cmd, std::string_view packet) {
  const bool isTcp = transport == Transport::TCP;
  if (!Enable || !(isTcp ? TcpEnable : UdpEnable) || NetHelper::IsLoginCommand(cmd)) return;
  const std::lock_guard lock(m_lock);
  // The time is taken here, as the entry is made, so a line tells when the packet was queued and
  // not when it was written.
  m_datas.push_back({std::string(packet), isTcp});
  StartLocked();
}

void NetListener::Start() {
  const std::lock_guard lock(m_lock);
  StartLocked();
}

// The caller holds `m_lock`. A false `m_isWriting` means that an earlier `Run` has made its last
// pass, so its thread can be replaced.
void NetListener::StartLocked() {
  if (std::exchange(m_isWriting, true)) return;
  m_stop = false;
  m_thread = std::make_unique<Worker>("packet dump", [this](const Worker& worker) { Run(worker); });
}

void NetListener::Run(const Worker& worker) {
  std::ofstream file(dumpPath(), std::ios::binary);
  for (std::vector<NetData> batch;; batch.clear()) {
    {
      // The end is decided under the lock, or a packet that comes just then would be left behind.
      const std::lock_guard lock(m_lock);
      // The batch is empty at this point, so the queue starts afresh and the two vectors go on
      // reusing their memory.
      batch.swap(m_datas);
      // A stop takes effect only on a pass that finds the queue empty, so what was queued before
      // is still written.
      m_isWriting = !batch.empty() || !(m_stop || worker.shouldStop());
      if (!m_isWriting) return;
    }
    for (const NetData& data : batch) file << data.ToHex() << std::flush;
    if (batch.empty()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
}

}  // namespace brelm
