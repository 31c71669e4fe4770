#include <gmock/gmock.h>

#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "engine/device/FileStore.h"
#include "engine/testing/TestStage.h"
#include "view/audio/wav/WavFadeHelper.h"
#include "view/audio/wav/WavScissorHelper.h"

namespace brelm {

namespace {

struct Wav : testing::Test {
  /// Ten seconds at ten samples a second, every byte the same.
  void write(int bits, int channels, char level) const {
    WavFile(path).WriteWavFile({bits, channels, 10}, std::string(bits / 8 * channels * 100, level));
  }

  TestStage stage;
  std::string path = FileStore::folder(FileStore::Folder::Persistent) + "/sound.wav";
};

TEST_F(Wav, TheLastSecondsOfAStereoFileFadeToSilence) {
  write(16, 2, 0x10);
  WavFadeHelper(path).FadeAtEndSec(FadeMode::FadeOut, 3);
  std::string samples = WavFile(path).AudioDataBytes();
  EXPECT_EQ(samples.find_first_not_of(0x10), 7 * 40 + 2);
  EXPECT_EQ(samples.back(), 0);

  write(8, 1, static_cast<char>(228));
  WavFadeHelper(path).FadeAtFirstSec(FadeMode::FadeIn, 2);
  samples = WavFile(path).AudioDataBytes();
  EXPECT_THAT((std::vector<uint8_t>{uint8_t(samples[0]), uint8_t(samples[10]), uint8_t(samples[20])}),
              testing::ElementsAre(128, 178, 228));
  EXPECT_TRUE(WavFadeHelper(path).FadeAtSec(FadeMode::FadeIn, -5, INT64_MAX));
}

TEST_F(Wav, ACutIsSavedOrTellsWhyNot) {
  write(16, 2, 1);
  std::string error;
  EXPECT_EQ(WavScissorHelper::GetWavFileScissor(path, 2, 5, error, true, path + "2").value_or("").size(), 120);
  EXPECT_EQ(WavFile(path + "2").PlayTime(), 3);
  EXPECT_THAT(TestStage::takeErrors(), testing::ElementsAre("posB = 80 posE = 200 posL = 120"));
  EXPECT_FALSE(WavScissorHelper::GetWavFileScissor(path, 2, 11, error, false, path));
  EXPECT_EQ(error, "结束截取时间[11]大于音频文件播放时间[10]!");
}

TEST_F(Wav, CutAndRandomFilesGiveAnError) {
  write(16, 1, 1);
  const std::string whole = FileStore::read(path);
  std::vector<std::string> bad{std::string(whole).replace(34, 1, 1, 4), std::string(whole).replace(22, 1, 1, 0)};
  for (size_t size = 1; size < whole.size(); size += 7) {
    bad.push_back(whole.substr(0, size));
    std::ranges::generate(bad.emplace_back(size, 0), [] { return static_cast<char>(Random::range(0, 256)); });
  }
  for (const std::string& bytes : bad) {
    std::string error;
    EXPECT_FALSE(WavScissorHelper::GetWavDataScissor(bytes, 0, 0, error));
    EXPECT_NE(error, "");
    FileStore::write(path, bytes);
    EXPECT_THROW(WavFadeHelper(path).FadeAtFirstSec(FadeMode::FadeIn, 1), FormatError);
    EXPECT_EQ(FileStore::read(path), bytes);
  }
}

}  // namespace

}  // namespace brelm
