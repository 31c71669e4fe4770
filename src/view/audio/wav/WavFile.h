#pragma once
#include <optional>
#include <string>

#include "Ground.h"

namespace brelm {

struct WavFormat {
  int BitsPerSample = 0, Channels = 0, SampleRate = 0;
  /// As the header of a file that was read has it; writing computes its own.
  int64_t ByteRate = 0;
};

/// Plain samples behind a header of 44 bytes. The source is read when something is first asked of it; that throws
/// IoError for a file that cannot be read, and FormatError for what is cut off or no such sound.
class WavFile {
 public:
  explicit WavFile(std::string filePath = "") : m_filePath(std::move(filePath)) {}
  static WavFile FromBytes(std::string wavData);

  const WavFormat& GetWavFormat();
  void SetWavFormat(const WavFormat& format) { m_wavFormat = format; }
  void SetWavFormat(int bitsPerSample, int channels, int sampleRate) {
    SetWavFormat({bitsPerSample, channels, sampleRate});
  }
  std::string& AudioDataBytes();
  void SetAudioDataBytes(std::string samples) { m_audioData = std::move(samples); }
  /// 0 unless it was read from a file.
  int64_t FileLength();
  void SetFileLength(int64_t length) { m_fileLength = length; }
  /// Whole seconds.
  int64_t PlayTime();

  /// In place of the file at its path.
  void WriteWavFile(std::string_view samples) { WriteWavFile(GetWavFormat(), samples); }
  void WriteWavFile(const WavFormat& format, std::string_view samples) const;

 private:
  void Read();

  std::string m_filePath;
  std::optional<std::string> m_wavData, m_audioData;
  std::optional<WavFormat> m_wavFormat;
  int64_t m_fileLength = 0;
};

}  // namespace brelm
