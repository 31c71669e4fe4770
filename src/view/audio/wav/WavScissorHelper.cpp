/*
 * Cuts a range of seconds out of WAV samples. The overload for bytes wraps them in a WavFile, the
 * one for paths first checks the source and the folder, and both hand over to the overload that
 * takes a WavFile, where the range is checked and the cut is made. Refusals leave through
 * refuseCut, as do exceptions thrown while reading or saving.
 */
#include "view/audio/wav/WavScissorHelper.h"

#include <filesystem>

#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/device/FileStore.h"

namespace brelm {

namespace {

// Its result converts to an empty Samples, so a caller sets the message and leaves in one
// statement.
std::nullopt_t refuseCut(std::string& error, std::string why) {
  error = std::move(why);
  return std::nullopt;
}

}  // namespace

WavScissorHelper::Samples WavScissorHelper::GetWavDataScissor(const std::string& wavData, int begin, int end,
                                                              std::string& error, bool save,
                                                              const std::string& destination) {
  if (wavData.empty()) return refuseCut(error, "wav数据为空!");
  WavFile source = WavFile::FromBytes(wavData);
  return GetWavFileScissor(source, begin, end, error, save, destination);
}

WavScissorHelper::Samples WavScissorHelper::GetWavFileScissor(const std::string& source, int begin, int end,
                                                              std::string& error, bool save,
                                                              const std::string& destination) {
  if (!FileStore::isFile(source)) return refuseCut(error, concat("源文件:[", source, "]不存在!"));
  const std::string folder = std::filesystem::path(destination).parent_path();
  if (!FileStore::isFolder(folder)) return refuseCut(error, concat("文件夹:[", folder, "]不存在!"));
  WavFile file(source);
  return GetWavFileScissor(file, begin, end, error, save, destination);
}

WavScissorHelper::Samples WavScissorHelper::GetWavFileScissor(WavFile& source, int begin, int end, std::string& error,
                                                              bool save, const std::string& destination) {
  // The caller may reuse the string, and after a success it must not hold an older message.
  error.clear();
  // Equal times are allowed and give an empty cut, not a refusal.
  if (begin < 0 || end < begin) return refuseCut(error, concat("截取时间[", begin, "][", end, "]有误!"));
  try {
    // PlayTime is in whole seconds, so a sound of 2.5 seconds can be cut up to 2 at most. It may
    // read the source, which is why it stands inside the try.
    if (source.PlayTime() < end)
      return refuseCut(error, concat("结束截取时间[", end, "]大于音频文件播放时间[", source.PlayTime(), "]!"));
    const WavFormat& format = source.GetWavFormat();
    // At 176400 bytes a second, the range from 1 to 3 starts at byte 176400 and is 352800 long.
    const int64_t first = format.ByteRate * begin, length = format.ByteRate * (end - begin);
    std::string samples = source.AudioDataBytes().substr(first, length);
    Log::error(concat("posB = ", first, " posE = ", first + length, " posL = ", length));
    // If saving throws, the caller gets no samples either, although the cut itself was made.
    if (save) WavFile(destination).WriteWavFile(format, samples);
    return samples;
  } catch (const std::exception& fault) {
    return refuseCut(error, fault.what());
  }
}

}  // namespace brelm
