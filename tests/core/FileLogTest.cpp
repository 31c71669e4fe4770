/*
 * Checks the log file by reading it back, and the way messages of another thread reach the frame
 * loop. A file test switches the log on, pushes entries that finish with "end", and lets written
 * stop the log and decode the file. That closing entry is what written waits for.
 */
#include "core/logging/FileLog.h"

#include <gmock/gmock.h>

#include <thread>

#include "core/files/FilePathTool.h"
#include "core/logging/ThreadDebug.h"
#include "core/settings/Constants.h"
#include "core/time/DateTime.h"
#include "engine/device/FileStore.h"
#include "engine/scene/Clock.h"
#include "engine/testing/TestStage.h"

using namespace brelm;
using testing::ElementsAre;
using testing::StartsWith;

namespace {

struct FileLogTest : testing::Test {
  /// Waits for the writer and gives what it wrote, as UTF-8.
  std::string written() {
    log.Stop();
    const std::string path = FilePathTool::CachePath() + "/FileLog.txt";
    std::string bytes;
    // Polls for up to 2000 rounds of a millisecond, as the file may lag behind Stop. The awaited
    // ending is "end\r\n" in two-byte units; the explicit size of 10 keeps the zero bytes in the
    // string.
    for (int i = 0; i < 2000 && !bytes.ends_with(std::string("e\0n\0d\0\r\0\n\0", 10)); ++i) {
      bytes = FileStore::tryRead(path).value_or("");
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    EXPECT_THAT(bytes, StartsWith("\xFF\xFE"));
    std::u16string text;
    for (size_t i = 2; i + 1 < bytes.size(); i += 2) {
      // Low byte first. Without the casts a byte from 0x80 up could be sign-extended and spoil the
      // other half of the unit.
      text += static_cast<char16_t>(static_cast<uint8_t>(bytes[i]) | static_cast<uint8_t>(bytes[i + 1]) << 8);
    }
    return toUtf8(text);
  }
  TestStage stage;
  FileLog& log = FileLog::Instance();
};

TEST_F(FileLogTest, StaysSilentUntilItIsSwitchedOn) {
  FileLog::Push("nothing");
  // The writer takes entries in their order: had it got the first, that would stand before this one.
  Constants::Shared().m_pre_EnableFileLog = true;
  FileLog::Instance();
  FileLog::Push("end");
  EXPECT_THAT(written(), testing::Not(testing::HasSubstr("nothing")));
}

TEST_F(FileLogTest, WritesEntriesInTheirOrder) {
  Constants::Shared().m_pre_EnableFileLog = true;
  FileLog::Instance();
  Clock::setZoneOffset(0);
  // 1709622489 seconds are 2024-03-05 07:08:09 UTC, and the 4 milliseconds become .004.
  Clock::setUtcTicks(DateTime::FromUnixTime(1709622489).Ticks() + 4 * DateTime::kTicksPerMillisecond);
  FileLog::Push("𝄞 one text");
  FileLog::Push(1, Ptr<Object>(), "two");
  FileLog::PushF("{0:D3}", 7);
  FileLog::Push("end");
  const std::string time = "2024-03-05 07:08:09.004   ";
  EXPECT_EQ(written(), time + "𝄞 one text\r\n" + time + "1 null two\r\n" + time + "007\r\n" + time + "end\r\n");
}

TEST(ThreadDebug, SpreadsMessagesOverFrames) {
  TestStage stage;
  // The join puts all three messages in place before the first frame. That frame hands out one
  // plain message and the error, so "message 1" waits for the second.
  std::thread([] {
    for (int i = 0; i < 2; ++i) ThreadDebug::Log(concat("message ", i));
    ThreadDebug::LogError("error");
  }).join();
  const auto perFrame = [] {
    ThreadDebug::OnUpdate();
    std::vector<std::string> lines;
    for (const Log::Line& line : TestStage::takeLog()) lines.push_back(line.text.substr(0, line.text.find('\r')));
    return lines;
  };
  EXPECT_THAT(perFrame(), ElementsAre("message 0", "error"));
  EXPECT_THAT(perFrame(), ElementsAre("message 1"));
  EXPECT_THAT(perFrame(), ElementsAre());
  Log::setErrorsOnly(true);
  // The filter counts at the moment of logging: lifting it before the next frame does not bring
  // this message back.
  ThreadDebug::Log("unheard");
  Log::setErrorsOnly(false);
  EXPECT_THAT(perFrame(), ElementsAre());
}

}  // namespace
